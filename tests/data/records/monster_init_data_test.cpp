/*
 * Creature records are read from database rows, whose numbers may come as texts, and copied
 * without their observers. A row is taken completely or not at all. The rules fixture supplies the
 * content in which rune and species ids are looked up.
 */
#include "data/records/monster_init_data.h"

#include <nlohmann/json.hpp>

#include "content/catalogue/items.h"
#include "data/rules/rules_test.h"

using namespace game;

namespace {
using MonsterInitDataTest = RulesTest;
}

TEST_F(MonsterInitDataTest, RowsCanHaveNumbersAsTexts) {
    MonsterInitData monster;
    const engine::Json fresh = monster.ToDBDictionary();
    EXPECT_EQ(fresh["_grd"], 1);
    EXPECT_EQ(fresh["_tid"], "0");
    EXPECT_EQ(fresh["_rune_2"], "0");

    // The tid is above 2147483647, so it needs an unsigned type. In the second row the level 4.6
    // is rounded to 5, not cut to 4.
    for (const char* row : {R"({"_mid":7,"_tid":"3104215533","_lvl":5,"_grd":2})",
                            R"({"_mid":"7","_tid":3104215533,"_lvl":4.6,"_grd":"2","_plus":"False","_bst":"0"})"}) {
        MonsterInitData read;
        ASSERT_TRUE(read.FromDBDictionary(engine::Json::parse(row), "")) << row;
        EXPECT_EQ(read.DBKey(), "7");
        EXPECT_EQ(read.tid, 3104215533u);
        EXPECT_EQ(read.lvl, 5);
        EXPECT_EQ(read.grd, 2);
        EXPECT_FALSE(read.IsShiny || read.IsBoosted());
    }
    monster.lvl = 9;
    EXPECT_FALSE(monster.FromDBDictionary(engine::Json::parse(R"({"_mid":7,"_tid":1,"_lvl":5})"), ""));
    EXPECT_EQ(monster.lvl, 9);
}

TEST_F(MonsterInitDataTest, ChangesOfACopyDontReachObservers) {
    const auto monster = std::make_shared<MonsterInitData>();
    auto* observer = Observe(*monster);
    const ContentRuneData& rune = Add<ContentRuneData>(40);
    monster->rune_2 = 40;
    monster->rune_3 = 41;  // no such rune
    // Drops the names noted for the two rune changes, so that the check below sees just what the
    // copy causes.
    observer->Heard();
    const auto copy = monster->Copy();
    copy->lvl = 30;
    EXPECT_EQ(observer->Heard(), "");
    // Slot 1 holds 0 and slot 3 an unknown rune; both give null, and the positions are kept.
    EXPECT_EQ(copy->Runes(), (std::array<const ContentRuneData*, 3>{nullptr, &rune, nullptr}));
    EXPECT_EQ(copy->Content(), nullptr);
}
