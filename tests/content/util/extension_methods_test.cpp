/*
 * Checks the small helpers for numbers, texts, bytes, bits, elements, lists and addresses, mainly
 * at their limits. The common rule is that input out of range is clamped, skipped or answered with
 * a fixed value rather than causing an error. The shuffle is the one case that needs shared state,
 * the random generator, and seeds it first.
 */
#include "content/util/extension_methods.h"

#include <gtest/gtest.h>

#include "data/records/monster_init_data.h"

using namespace game;
using namespace game::ExtensionMethods;

TEST(ExtensionMethods, RemapStaysInTheTargetRange) {
    EXPECT_EQ(Remap(5, 0, 10, 100, 200), 150);
    EXPECT_EQ(Remap(-3, 0, 10, 100, 200), 100);
    // The target range may run backwards: 15 is clamped to the end of the source range, and that
    // end maps to 100.
    EXPECT_EQ(Remap(15, 0, 10, 200, 100), 100);
    // An empty source range gives the start of the target range, because dividing by its length of
    // 0 must be avoided.
    EXPECT_EQ(Remap(7, 3, 3, 100, 200), 100);
}

TEST(ExtensionMethods, LettersAreNumberedFromTwentySeven) {
    EXPECT_EQ(LetterToNumber('A'), 27);
    EXPECT_EQ(LetterToNumber('Z'), 52);
}

TEST(ExtensionMethods, SplitsAtBarsAndSkipsInvalidPieces) {
    EXPECT_EQ(SplitToStrings("a||b"), (std::vector<std::string>{"a", "b"}));
    // The invalid piece is left out, not replaced by 0, so the 3 moves to index 1 and positions no
    // longer match the text.
    EXPECT_EQ(SplitToInts("1|x|3"), (std::vector<int>{1, 3}));
}

TEST(ExtensionMethods, ExtractIsLimitedToTheAvailableBytes) {
    const std::vector<std::uint8_t> bytes{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    using Bytes = std::vector<std::uint8_t>;
    EXPECT_EQ(Extract(bytes, 8, 5), (Bytes{8, 9}));
    // The start is clamped to the last index, 9, which leaves one byte. With start 8 above, the
    // count of 5 is cut to the two bytes left.
    EXPECT_EQ(Extract(bytes, 12, 5), Bytes{9});
    EXPECT_EQ(Extract(bytes, -1, 1), Bytes{0});
    EXPECT_EQ(Extract(bytes, 2, -1), Bytes{});
    EXPECT_EQ(Extract({}, 0, 1), Bytes{});
}

TEST(ExtensionMethods, BitsBeyondTheEndAreClearUntilSet) {
    BitArray bits(8);
    EXPECT_EQ(GetHighestSetBit(bits), -1);
    bits[7] = true;
    EXPECT_TRUE(GetBitSafe(bits, 7));
    EXPECT_FALSE(GetBitSafe(bits, 8));
    // Setting a bit beyond the end enlarges the array to index + 1, here 21, and the new bits in
    // between stay clear. Reading beyond the end, as above, answers false.
    SetBitSafe(bits, 20);
    EXPECT_EQ(bits.size(), 21u);
    EXPECT_EQ(GetHighestSetBit(bits), 20);
    EXPECT_EQ(GetNumBitSet(bits), 2);
}

TEST(ExtensionMethods, EachElementExceptInertHasAStrongerAndAWeakerOne) {
    using enum ElementType;
    // The first entry names std::tuple so that the type of the list can be deduced; the others can
    // then be plain braces. Light and Dark aren't mirrored by their partners: Water is weaker than
    // Light, but Water's own neighbours are Earth and Fire.
    for (const auto& [element, stronger, weaker] : {std::tuple(Light, Dark, Water),
                                                    {Dark, Water, Light},
                                                    {Fire, Water, Earth},
                                                    {Earth, Fire, Water},
                                                    {Water, Earth, Fire},
                                                    {Inert, None, None}}) {
        EXPECT_EQ(GetStrongerElement(element), stronger) << int(element);
        EXPECT_EQ(GetWeakerElement(element), weaker) << int(element);
    }
    // The damage table and these functions agree about fire, earth and water.
    for (ElementType element : {ElementType::Fire, ElementType::Earth, ElementType::Water}) {
        // The first argument is the element to compare with: IsStrongerElement(Fire, Water) is
        // true because Water is the stronger one for Fire.
        EXPECT_TRUE(IsStrongerElement(element, GetStrongerElement(element)));
        EXPECT_TRUE(IsWeakerElement(element, GetWeakerElement(element)));
    }
    EXPECT_FALSE(IsStrongerElement(ElementType::Inert, ElementType::Water));
    EXPECT_TRUE(IsMainNode(BattleType::Boss));
    EXPECT_FALSE(IsMainNode(BattleType::Side) || IsSideNode(BattleType::Invalid));
}

TEST(ExtensionMethods, AClonedListSharesNothing) {
    const std::vector<std::shared_ptr<MonsterInitData>> monsters{std::make_shared<MonsterInitData>(), nullptr};
    const auto clones = Clone(monsters);
    // Changing the original after cloning shows that the clone owns its own object; a null entry
    // stays null and keeps its place.
    monsters[0]->lvl = 7;
    EXPECT_EQ(clones[0]->lvl, 0);
    EXPECT_EQ(clones[1], nullptr);
}

TEST(ExtensionMethods, ShufflePutsEachItemAtEachPlaceEquallyOften) {
    // A fixed seed makes the counts below repeatable.
    engine::SeedSharedRandom(5);
    std::vector<std::vector<int>> hits(3, std::vector<int>(3));
    // Each of 3 items should be at each of 3 places in a third of 3000 shuffles, so 1000 times.
    // The standard deviation is about 26, so a tolerance of 120 passes chance but not a biased
    // shuffle.
    for (int i = 0; i < 3000; ++i) {
        std::vector<int> list{0, 1, 2};
        RandomSort(list);
        for (size_t place = 0; place < 3; ++place) ++hits[place].at(size_t(list[place]));
    }
    for (const auto& place : hits)
        for (int count : place) EXPECT_NEAR(count, 1000, 120);
}

TEST(ExtensionMethods, EachAddressIsDifferentToBypassCaches) {
    const std::string url = URLAntiCacheRandomizer("https://a/b.json");
    // The address has 16 characters and "?p=" adds 3, so the changing value starts at 19 and is 14
    // characters long.
    EXPECT_EQ(url.substr(0, 19), "https://a/b.json?p=");
    EXPECT_EQ(url.size(), 19u + 14);
    EXPECT_NE(url, URLAntiCacheRandomizer("https://a/b.json"));
}
