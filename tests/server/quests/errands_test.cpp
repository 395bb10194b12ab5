// Tests of the shipped quests and achievements.
#include "content/catalogue/achievements.h"
#include "content/tables/quest_objective_data_table.h"
#include "core/base/dispatcher.h"
#include "data/messages/rewards.h"
#include "engine/base/text.h"
#include "meta/quests/deeds_test.h"
#include "meta/quests/quest_objective_constants.h"
#include "online/orvane_accounts.h"
#include "server/quests/dev_server_quests.h"
#include "server/server_test.h"

namespace game {

// Logs deeds of the player and checks how they move quests and achievements forward and which
// rewards follow. Do turns the objective of a quest into the matching statistic and logs as much
// as it requires. The server handles deeds over several frames, so the tests run the loop before
// they look at progress. Rewards of quests wait in PendingRewards, where Waiting counts them by
// quest, while achievements are claimed with a message.
class ErrandsTest : public DeedsTest {
protected:
    // Does everything that the quest requires.
    static void Do(const QuestObjective& objective) {
        Log(*QuestObjectiveConstants::StatMapping.Find(objective.QuestType), objective.CompletionAmount,
            {Stats::Tier(objective.BattleTier)});
    }
    static int Waiting(unsigned owner) {
        int rewards = 0;
        for (const auto& reward : DataLayer::Instance()->PendingRewards.List()) rewards += reward->OwnerID == owner;
        return rewards;
    }
};

TEST_F(ErrandsTest, EachDailyQuestIsCompletedAndRewardedOnce) {
    const auto& quests = DataLayer::Instance()->PlayerQuests;
    ASSERT_GT(quests.Count(), 8) << "there are daily and weekly quests";
    const auto& table = *QuestObjectiveDataTable::Instance();
    std::vector<unsigned> daily;
    for (const auto& quest : quests.List())
        if (quest->Type == QuestGroupType::Daily) daily.push_back(quest->PID);
    ASSERT_EQ(daily.size(), 5u);
    const auto is_headline = [&](unsigned pid) { return table.GetQuest(int(pid))->QuestType == QuestType::Completion; };
    // The headline quest has the type Completion and advances when other quests are completed.
    // Both results are dereferenced unchecked, so the daily quests must include one of this type
    // and one of another.
    const unsigned headline = *std::ranges::find_if(daily, is_headline),
                   first = *std::ranges::find_if_not(daily, is_headline);
    Do(*table.GetQuest(int(first)));
    ASSERT_TRUE(RunUntil([&] { return quests.Find(first)->Complete(); }));
    // The loop stopped as soon as the first quest was complete, and no frame has run since. The
    // headline must therefore have advanced by then, not some frames later.
    EXPECT_EQ(quests.Find(headline)->Progress, 1) << "otherwise the chest would be lost if the player left now";
    for (const unsigned pid : daily) {
        if (pid == first) continue;
        const QuestObjective& objective = *table.GetQuest(int(pid));
        // The headline is not logged directly; the other four quests must complete it.
        if (objective.QuestType == QuestType::Completion) continue;
        EXPECT_FALSE(quests.Find(pid)->Complete());
        Do(objective);
        Do(objective);  // more than is required, in the same frame
    }
    RunUntilCalm();
    for (const unsigned pid : daily) {
        EXPECT_TRUE(quests.Find(pid)->Complete()) << table.GetQuest(int(pid))->DescriptionLoc;
        EXPECT_GE(Waiting(pid), 2) << "there are coins and another reward";
        // The upper limit shows that the surplus deeds did not pay a second time.
        EXPECT_LE(Waiting(pid), 3);
    }
}

TEST_F(ErrandsTest, DeedsOfABattleCountForQuestsAndAchievements) {
    Stats::LogStats(OrvaneAccounts::UserID(),
                    {{OrvaneAccounts::UserID(), StatType::DefeatMonster, 700, {Stats::Element(ElementType::Fire)}},
                     {OrvaneAccounts::UserID(), StatType::UseSpecial, 30, {}}});
    // The deeds are only queued at this point, and the flag must drop again once they have been
    // worked through.
    EXPECT_TRUE(DevServerQuests::ProcessingBatched());
    RunUntilCalm();
    EXPECT_FALSE(DevServerQuests::ProcessingBatched());

    // One achievement is only almost complete.
    const ContentAchievementData* nearly = nullptr;
    // Takes the first fitting achievement. Its threshold must be above 1, because one less is
    // logged next: a threshold of 10 would get 9 and stay incomplete.
    for (const auto& [pid, goal] : ContentLayer::GetTableContents<ContentAchievementData>())
        if (goal->_StatType == StatType::UpgradeMonster && goal->_Parameters.empty() && goal->Threshold > 1 && !nearly)
            nearly = &*goal;
    ASSERT_TRUE(nearly);
    Log(StatType::UpgradeMonster, nearly->Threshold - 1);
    RunUntilCalm();

    int finished = 0;
    std::vector<unsigned> reached;
    for (const auto& quest : DataLayer::Instance()->PlayerQuests.List()) finished += quest->Complete();
    EXPECT_GE(finished, 2) << "the weekly quests for defeated creatures and special attacks must be complete";
    for (const auto& own : DataLayer::Instance()->PlayerAchievements.List()) {
        const auto* goal = ContentLayer::GetDataObject<ContentAchievementData>(own->PID);
        ASSERT_TRUE(goal);
        // Only fire creatures were defeated. An achievement for another element must have no
        // record here, since any record of this type is expected to stand at 700.
        if (goal->_StatType == StatType::DefeatMonster)
            EXPECT_EQ(own->Progress, 700) << "achievements for other elements make no progress";
        // Completed quests are deeds too, so this progress must equal the number of quests counted
        // above.
        if (goal->_StatType == StatType::QuestComplete) EXPECT_EQ(own->Progress, finished);
        if (own->Complete()) reached.push_back(own->PID);
    }
    EXPECT_GE(reached.size(), 4u);

    auto& claimed =
        *engine::Object::Create("Client", *engine::Scene::Boot())->Add<Received<MAchievementClaimRewards>>();
    // Adds two ids that must earn nothing: the achievement that is one step short, and 7. With
    // four reached, six are requested and four are paid.
    reached.insert(reached.end(), {nearly->PID, 7u});
    // The second request goes out before the first is answered. Both must get a reply, but only
    // the first may carry rewards.
    for (int twice = 0; twice < 2; ++twice)
        Dispatcher::Send(
            MAchievementClaimRewards::CMsg{.UserID = OrvaneAccounts::UserID(), .AchievementPIDs = reached});
    ASSERT_TRUE(RunUntil([&] { return claimed.Messages.size() == 2; }));
    EXPECT_EQ(claimed.Messages[0].AchievementPIDs.size(), reached.size() - 2);
    EXPECT_EQ(claimed.Messages[0].Rewards.size(), reached.size() - 2);
    for (const RewardData& reward : claimed.Messages[0].Rewards)
        EXPECT_FALSE(engine::Contains(reward.TrackingSourceData, "{0}")) << "analytics.log names the achievement";
    EXPECT_TRUE(claimed.Messages[1].Rewards.empty());
}

}  // namespace game
