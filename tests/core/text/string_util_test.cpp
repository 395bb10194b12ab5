/*
 * Checks that text building skips missing parts, and that a format asking for more values than it
 * gets returns an empty text and logs one error.
 */
#include "core/text/string_util.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

using namespace game;

TEST(StringUtil, JoinsTextsAndSkipsMissingOnes) {
    const std::optional<std::string> missing;
    EXPECT_EQ(StringUtil::BuildString("a", missing, "c", 7), "ac7");
    EXPECT_EQ(StringUtil::BuildString(StringUtil::BuildString("a", "b"), "c"), "abc");
    // A capital begins a new word, but a digit stays with the one before it.
    EXPECT_EQ(StringUtil::CamelCaseToUnderscores("MonsterMaxLevel2"), "monster_max_level2");
}

TEST(StringUtil, AFormatThatCannotBeFilledIsEmptyAndReported) {
    engine::LogCapture log;
    EXPECT_EQ(StringUtil::BuildStringFormat("{1}-{0}", "x", "y"), "y-x");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    EXPECT_EQ(StringUtil::BuildStringFormat("{1}", "x"), "");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}
