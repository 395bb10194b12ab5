/*
 * Checks that described enums turn names into values and back, including gaps, negative and
 * repeated values, and flags that combine.
 */
#include "engine/data/enums.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Shop {
    enum class Kind : uint8_t { Gold = 3, Gems, Keys = 255 };
    enum Old { First, Second };
};
DESCRIBE_ENUM(Shop::Kind, Gold, Gems, Keys)
DESCRIBE_ENUM(Shop::Old, First, Second)

enum class Sides { None = 0, Left = 1, Right = 2, Both = 3 };
DESCRIBE_FLAGS(Sides, None, Left, Right, Both)

// Has names that the macro itself might use, and values that are written in different ways.
DESCRIBED_ENUM(Level, Info, values, name = 7, Low = -3, Lower, Bits = 1 << 4, Same = name, EngineEnd)

}  // namespace

TEST(Enums, DescribedEnumKnowsNamesAndValuesOfItsMembers) {
    EXPECT_EQ(EnumOf<Level>().Name(), "Level");
    for (Level level : EnumValues<Level>()) {
        EXPECT_EQ(ParseEnum<Level>(EnumName(level)), level);
    }
    // A member without a value is one more than the member before: Lower is -2 after -3, and
    // EngineEnd is 8 after Same, which is 7.
    EXPECT_EQ(EnumOf<Level>().Values(), (std::vector<int64_t>{0, 1, 7, -3, -2, 16, 7, 8}));
    EXPECT_EQ(int(Level::EngineEnd), 8);
    // Two members share the value 7; the first one gives the name.
    EXPECT_EQ(EnumName(Level::Same), "name");
}

TEST(Enums, NamesAndValuesConvertIntoEachOther) {
    EXPECT_EQ(EnumName(Shop::Kind::Gems), "Gems");
    EXPECT_EQ(EnumName(Shop::Kind(9)), "");
    EXPECT_EQ(EnumName(Shop::Second), "Second");
    EXPECT_EQ(ParseEnum("Keys", Shop::Kind::Gold), Shop::Kind::Keys);
    // Case matters, so the fallback is returned.
    EXPECT_EQ(ParseEnum("keys", Shop::Kind::Gold), Shop::Kind::Gold);
    EXPECT_FALSE(ParseEnum<Shop::Kind>(""));
    int sum = 0;
    for (Shop::Kind kind : EnumValues<Shop::Kind>()) sum += int(kind);
    EXPECT_EQ(sum, 3 + 4 + 255);
}

TEST(Enums, FlagsCombine) {
    EXPECT_EQ(Sides::Left | Sides::Right, Sides::Both);
    EXPECT_EQ(EnumOf<Sides>().Text(3), "Both");
    // Bit 4 has no name, so the whole value is written as a number.
    EXPECT_EQ(EnumOf<Sides>().Text(7), "7");
    EXPECT_EQ(ParseEnum<Sides>("Left, Right"), Sides::Both);
    // One unknown name spoils the whole text; Left isn't returned alone.
    EXPECT_EQ(ParseEnum<Sides>("Left, Up"), std::nullopt);
}
