// Creatures, incubators, achievements and drafts, as they are stored.

#include "data/records/monster_init_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_tb_draft_data.h"
#include "engine/core/engine_test.h"

#include <nlohmann/json.hpp>

using namespace game;

class ListRecordsTest : public EngineTest {};

// A new creature starts at grade 1, not 0. The expected text also fixes the order of the fields.
TEST_F(ListRecordsTest, NewCreatureIsStoredWithAllFields) {
    MonsterInitData monster;
    EXPECT_EQ(engine::ToJson(monster),
              R"({"_mid":0,"_tid":0,"_lvl":0,"_grd":1,"_rune_1":0,"_rune_2":0,"_rune_3":0,"_plus":false,)"
              R"("_locked":false,"_eft":0.0,"_bgo":"","_bst":0.0,"_bst_hth":0.0,"_bst_abt":0.0})");
    // Just these four fields are given; the others may be absent. The tid comes as text and is
    // converted to a number.
    EXPECT_TRUE(monster.FromDBDictionary({{"_mid", 7}, {"_tid", "1042"}, {"_lvl", 3}, {"_grd", 0}}, ""));
    EXPECT_EQ(monster.tid, 1042u);
    EXPECT_EQ(monster.DBKey(), "7");
    // Without "_grd" the row is refused as a whole: mid stays 7 although the row had a valid 8.
    EXPECT_FALSE(monster.FromDBDictionary({{"_mid", 8}, {"_tid", 1}, {"_lvl", 3}}, ""));
    EXPECT_EQ(monster.mid, 7);
}

TEST_F(ListRecordsTest, IncubatorWithoutAStoredEggIsEmpty) {
    PlayerIncubatorData incubator;
    // The row has no "_EggPID", which is accepted and means that the incubator is free.
    EXPECT_TRUE(incubator.FromDBDictionary({{"_PID", "5"}, {"_ID", 1}, {"_EndTime", 60}}, ""));
    EXPECT_FALSE(incubator.InUse());
    incubator.EggPID = 9;
    EXPECT_EQ(incubator.ToDBDictionary()["_EggPID"], 9);
}

TEST_F(ListRecordsTest, AchievementIsCompleteAtItsThresholdOrOnceClaimed) {
    auto& table = ContentLayer::Instance()->AddTable<ContentAchievementData>();
    table.Add(4).Threshold = 10;
    PlayerAchievementData achievement;
    achievement.PID = 4;
    achievement.Progress = 9;
    EXPECT_FALSE(achievement.Complete());
    achievement.Progress = 10;
    EXPECT_TRUE(achievement.Complete());
    // Without its content there is no threshold to reach, so progress 10 no longer counts.
    // RewardsCollected is enough by itself.
    table.ContentData.Clear();
    EXPECT_FALSE(achievement.Complete());
    achievement.RewardsCollected = true;
    EXPECT_TRUE(achievement.Complete());
}

TEST_F(ListRecordsTest, DraftStoresItsChallengesAsOneText) {
    PlayerTBDraftData draft;
    draft.PID = 3;
    draft.CompletedPIDS = {12, 15};
    engine::Json row = draft.ToDBDictionary();
    // Each PID is followed by a bar, the last one too, so a reader must not take the end of the
    // text for another entry.
    EXPECT_EQ(row["_CompletedPIDS"], "12|15|");
    // A row without an expiry is still valid and gets a huge end time, so the draft practically
    // never ends. The list of challenges, however, is required.
    row.erase("_Expiry");

    PlayerTBDraftData read;
    EXPECT_TRUE(read.FromDBDictionary(row, "3"));
    EXPECT_EQ(*read.CompletedPIDS, (std::vector{12u, 15u}));
    EXPECT_GT(read.Expiry, 1e300);
    row.erase("_CompletedPIDS");
    EXPECT_FALSE(read.FromDBDictionary(row, "3"));
}
