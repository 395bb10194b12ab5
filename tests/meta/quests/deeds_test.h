#pragma once
// Fixture for quests and achievements: an experienced player in the whole game, whose actions are counted as in play.

#include <utility>
#include <vector>

#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_quest_data.h"
#include "data/rules/stats.h"
#include "game_test.h"
#include "online/orvane_accounts.h"

namespace game {

class DeedsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        ASSERT_TRUE(RunUntil([] {
            const DataLayer& data = *DataLayer::Instance();
            return data.DataLoadFinished<PlayerQuestData>() && data.DataLoadFinished<PlayerAchievementData>() &&
                   data.DataLoadFinished<PendingRewardsData>();
        }));
    }
    static void Log(StatType type, int value, std::vector<Stats::ParamBase> details = {}) {
        Stats::LogStat(OrvaneAccounts::UserID(), type, value, std::move(details));
    }
};

}  // namespace game
