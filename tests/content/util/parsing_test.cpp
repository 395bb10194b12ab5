/*
 * Checks how texts from content tables become enums, lists, conditions and typed values, and then
 * a set of general helpers for lists, remainders, hashes, file names, the command line and
 * geometry. Lists drop the pieces they can't read, whereas a dictionary value that is present but
 * unreadable throws.
 */
#include "content/util/parsing.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "content/types/sound_event.h"
#include "content/util/helpers.h"
#include "engine/platform/device.h"

using namespace game;
using namespace game::UtilityMethods;

TEST(Parsing, EnumNamesMustMatchExactly) {
    EXPECT_EQ(ParseEnum("Fire", ElementType::None), ElementType::Fire);
    // The number of an enum value isn't accepted as its name, and whatever can't be read gives the
    // fallback.
    for (const char* text : {"", "fire", "2"}) EXPECT_EQ(ParseEnum(text, ElementType::None), ElementType::None) << text;
}

TEST(Parsing, ListsSkipInvalidPieces) {
    EXPECT_EQ(SplitToStrings("a,,b,", ','), (std::vector<std::string>{"a", "b"}));
    // 4000000000 is too large for a signed int but fits an unsigned one; -2 is dropped instead of
    // wrapping round to a large number.
    EXPECT_EQ(SplitToUInts("1,-2,4000000000", ','), (std::vector<unsigned>{1, 4000000000}));
    // A space after the separator does no harm, and exponents are read: -1e2 is -100.
    EXPECT_EQ(SplitToFloats("0.5; -1e2;x", ';'), (std::vector<float>{0.5f, -100}));
    EXPECT_EQ(SplitToSoundEvents("BtnAlt|Invalid|x|MusHub", '|'),
              (std::vector<SoundEvent>{SoundEvent::BtnAlt, SoundEvent::MusHub}));
    // Fuel is a retired kind whose name can't be parsed, so it is skipped like an unknown name.
    EXPECT_EQ(SplitToLootTypes("Key|Fuel|Egg", '|'), (std::vector<int>{26, 35}));
    EXPECT_EQ(ListToString(std::vector<int>{1, 2, 3}, '|'), "1|2|3");
    EXPECT_EQ(ListToString(std::vector<std::string>{"a"}, '|'), "a");
    EXPECT_EQ(ListToString(std::vector<float>{}, '|'), "");
}

TEST(Parsing, ConditionsCompareAValueOrLookForItInAList) {
    using enum ConditionalOperator;
    EXPECT_TRUE(CheckConditional(6, 5, GreaterThan));
    EXPECT_TRUE(CheckConditional(5, 5, LessThanOrEqual));
    EXPECT_FALSE(CheckConditional(5, 5, NotEqual));
    // For a single value, Contains means the same as Equals.
    EXPECT_TRUE(CheckConditional(5, 5, Contains));
    const std::vector<int> list{1, 2};
    EXPECT_TRUE(CheckConditionalList(list, 2, Contains));
    EXPECT_TRUE(CheckConditionalList(list, 3, DoesntContain));
    // The list does hold 2, but Equals doesn't search a list, so the answer is false.
    EXPECT_FALSE(CheckConditionalList(list, 2, Equals));
}

TEST(Parsing, DictionaryValuesMayBeStoredAsTexts) {
    // The value of "f" doesn't fit into 32 bits, which is why it is read as a long below.
    const engine::Json row = {{"a", "12"}, {"b", 12}, {"c", "TRUE"}, {"d", 0.5}, {"e", "x"}, {"f", 9000000000}};
    EXPECT_EQ(GetIntValueFromDictionary(row, "a", 0), 12);
    EXPECT_EQ(GetStringValueFromDictionary(row, "b", ""), "12");
    EXPECT_TRUE(GetBoolValueFromDictionary(row, "c", false));
    EXPECT_EQ(GetFloatValueFromDictionary(row, "d", 0), 0.5f);
    EXPECT_EQ(GetLongValueFromDictionary(row, "f", 0), 9000000000);
    EXPECT_EQ(GetUintValueFromDictionary(row, "absent", 7), 7u);
    // The default 7 stands in for an absent key, not for a value that can't be read.
    EXPECT_THROW(GetIntValueFromDictionary(row, "e", 7), std::invalid_argument);
}

TEST(Helpers, AddUniqueSkipsDuplicatesAndArraySwapChecksIndices) {
    std::vector<int> list{1, 2};
    EXPECT_EQ(AddUnique(list, 2), 2);
    EXPECT_EQ(AddUnique(list, 3), 3);
    ArraySwap(list, 0, 2);
    EXPECT_EQ(list, (std::vector<int>{3, 2, 1}));
    // Index 3 is one past the end of the three items.
    EXPECT_THROW(ArraySwap(list, 0, 3), std::out_of_range);
}

TEST(Helpers, TheRemainderTakesTheSignOfTheDivisor) {
    // The operator % gives -7 % 3 = -1, so the divisor is added: -1 + 3 = 2. For 1 and -3 it is 1
    // - 3 = -2.
    EXPECT_EQ(TrueModulus(-7, 3), 2);
    EXPECT_EQ(TrueModulus(1, -3), -2);
    EXPECT_EQ(TrueModulus(6, 3), 0);
}

TEST(Helpers, HashesAndPlayerIdsHaveTheExpectedForm) {
    EXPECT_EQ(To32BitFnv1aHash("", true), FnvConstants::FnvOffset32);
    EXPECT_EQ(To32BitFnv1aHash("a", false), 0xe40c292cu);
    // The letter is hashed as one character of value 0xFF, not as its two UTF-8 bytes. A character
    // above 0xFF, such as the euro sign below, throws.
    EXPECT_EQ(To32BitFnv1aHash("ÿ", false), (FnvConstants::FnvOffset32 ^ 0xFF) * FnvConstants::FnvPrime32);
    // With true, the hash is multiplied once more before the character is mixed in; the empty text
    // above shows that nothing is multiplied without a character.
    EXPECT_EQ(To32BitFnv1aHash("a", true),
              ((FnvConstants::FnvOffset32 * FnvConstants::FnvPrime32) ^ 'a') * FnvConstants::FnvPrime32);
    EXPECT_THROW(To32BitFnv1aHash("€", false), std::overflow_error);
    // The text is cut in the middle and each half is reversed: "abc" and "de" become "cba" and
    // "ed". With an odd length the first half is the longer one.
    EXPECT_EQ(Hack_EncryptID("abcde"), "cbaed");
    EXPECT_EQ(Hack_EncryptID("abcd"), "badc");
    EXPECT_EQ(TruncateFilename("a/b/c.json"), "c.json");
    EXPECT_EQ(TruncateFilename("c.json"), "c.json");
}

TEST(Helpers, CommandLineParameterFollowsItsKey) {
    engine::Device().command_line = {"play", "--level", "3", "--last"};
    EXPECT_EQ(ExtractParameterFromCommandLineArgs("--level"), "3");
    // A key at the very end has no value after it and counts as absent.
    EXPECT_FALSE(ExtractParameterFromCommandLineArgs("--last"));
    EXPECT_FALSE(ExtractParameterFromCommandLineArgs("--other"));
    // The device is shared, so the arguments must not remain for later tests.
    engine::Device().command_line.clear();
}

TEST(Helpers, NearestPointIsProjectedOntoTheLine) {
    // The second argument is a direction, not a second point, and its length of 5 doesn't matter:
    // the offset (3, 3, 2) has the part 3 along x, which gives (3, 1, 0).
    EXPECT_EQ(NearestPointOnLine({0, 1, 0}, {5, 0, 0}, {3, 4, 2}), engine::Vec3(3, 1, 0));
}
