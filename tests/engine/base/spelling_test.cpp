/*
 * Checks the hint for a mistyped name: it names a similar known one, whatever the case of the
 * letters, and is empty if none is close.
 */
#include "engine/base/spelling.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Spelling, FindsTheNameThatWasMeant) {
    const std::vector<std::string> names = {"DropWeight", "DropEnabled", "Value", "PID"};
    const auto meant = [&](std::string_view written) { return DidYouMean(written, names); };
    EXPECT_EQ(meant("DropWieght"), "; did you mean \"DropWeight\"?");
    EXPECT_EQ(meant("dropweight"), "; did you mean \"DropWeight\"?");
    EXPECT_EQ(meant("Valu"), "; did you mean \"Value\"?");
    // Two swapped letters are close enough even in a short name.
    EXPECT_EQ(meant("PDI"), "; did you mean \"PID\"?");
    EXPECT_EQ(meant("Colour"), "");
    EXPECT_EQ(meant(""), "");
}

}  // namespace
}  // namespace engine
