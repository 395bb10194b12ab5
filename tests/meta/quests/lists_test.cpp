// The screen with quests and achievements, as a player uses it, with the quests that ship.
#include "content/tables/quest_objective_data_table.h"
#include "content/types/object_type.h"
#include "engine/ui/finger.h"
#include "meta/quests/achievements_menu.h"
#include "meta/quests/deeds_test.h"
#include "meta/quests/quest_achievement_system.h"
#include "meta/quests/quest_list.h"
#include "meta/quests/quest_objective_constants.h"
#include "notify/ig_notification_system.h"
#include "online/server_wait.h"
#include "rewards/chests/chests.h"

namespace game {

// Completes daily quests and achievements by logging the stats they count, then checks that the
// screen, the badge counts and the player's purse agree about the rewards. Today() asks for the
// list anew at each call, so tests call it again after the state has changed. DoQuests() brings
// quests from InProgress to CompleteReward, and collecting comes after that. Expected balances are
// worked out with CoinsIn() before the tap, so that Coins() is compared with what was promised.
class ListsTest : public DeedsTest {
protected:
    static std::vector<Quest> Today() { return Quest::OfList(QuestGroupType::Daily); }
    // Completes this many of today's quests. The headline doesn't count, and is completed with the last of them.
    static void DoQuests(int count) {
        for (const Quest& quest : Today()) {
            // The conditions run from left to right, so count goes down only for a quest that is
            // still in progress. After DoQuests(2), a call of DoQuests(9) passes over the two
            // finished ones and completes up to nine others.
            if (quest.IsHeadline() || quest.State() != QuestPanelState::InProgress || count-- <= 0) continue;
            // Logs the whole CompletionAmount and not just what is left, so a quest with some
            // progress is completed too. The tier goes along as a qualifier, because the objective
            // names one.
            Log(*QuestObjectiveConstants::StatMapping.Find(quest.Objective->QuestType),
                quest.Objective->CompletionAmount, {Stats::Tier(quest.Objective->BattleTier)});
        }
        RunUntilCalm();
    }
    static int Coins() { return DataLayer::Instance()->UserCurrencyData->SoftCurrency; }
    static int CoinsIn(const std::vector<RewardData>& rewards) {
        int coins = 0;
        for (const RewardData& reward : rewards)
            if (reward.RewardType == ZXObjectType::SoftCurrency) coins += reward.Quantity;
        return coins;
    }
};

TEST_F(ListsTest, TheListPromisesWhatTheServerGives) {
    const auto text = [](const std::vector<RewardData>& rewards) {
        std::string all;
        for (const RewardData& reward : rewards)
            all += std::to_string(reward.RewardType) + "/" + std::to_string(reward.ObjectId) + "x" +
                   std::to_string(reward.Quantity) + " ";
        return all;
    };
    std::map<std::string, int> seen;
    PlayerQuestData record;
    const Quest first = Today().front();
    // Only the PID and the expiry are filled in, so the roll has to get by on these two and the
    // objective.
    record.PID = first.Record->PID;
    // A thousand expiries, one day apart, stand for a thousand days. One reward that was never
    // drawn would leave seen at 8.
    for (int day = 0; day < 1000; ++day) {
        record.Expiry = *first.Record->Expiry + day * 86400.0;
        const std::string promised = text(RollQuestRewards(record, *first.Objective));
        // Rolling twice with the same record must give the same text. Otherwise the reward could
        // change between the promise in the list and the payment.
        ASSERT_EQ(promised, text(RollQuestRewards(record, *first.Objective)));
        ++seen[promised];
    }
    EXPECT_EQ(seen.size(), 9u) << "coins, and one of nine other rewards";

    std::map<unsigned, std::string> promised;
    for (const Quest& quest : Today()) promised[quest.Record->PID] = text(quest.Rewards());
    DoQuests(9);
    for (const Quest& quest : Today()) {
        EXPECT_EQ(quest.State(), QuestPanelState::CompleteReward);
        EXPECT_EQ(text(quest.Rewards()), promised[quest.Record->PID]);
    }
}

TEST_F(ListsTest, QuestWithAnUnreadableRewardHidesNoOtherQuest) {
    for (const auto& list : QuestObjectiveDataTable::Instance()->LoadedEntries())
        list->objectives.back().Reward = {.Reward = "Key,many"};
    Open<State::Quest>();
    EXPECT_EQ(engine::Object::FindAll<QuestPanel>().size(), Today().size() - 1)
        << "each quest but the headline must have a row";
}

TEST_F(ListsTest, OneTapCollectsSeveralRewardsExactlyOnce) {
    DoQuests(2);
    EXPECT_EQ(AchievementsMenu::GetDailyNotifyCount(), 2);
    const auto headline = [] {
        const std::vector<Quest> today = Today();
        return *std::ranges::find_if(today, &Quest::IsHeadline);
    };
    EXPECT_EQ(headline().Progress(), 2);
    EXPECT_EQ(headline().Target(), int(Today().size()) - 1);
    int expected = Coins();
    for (const Quest& quest : Today())
        if (quest.State() == QuestPanelState::CompleteReward) expected += CoinsIn(quest.Rewards());

    Open<State::Quest>();
    // Rewards wait on the daily page here, and the screen opens there. In
    // AchievementsPayEachStepOnce it opens on the other page.
    EXPECT_EQ(QuestAchievementSystem::Instance()->ContentComponent->CurrentPage,
              AchievementsCurrentPage::PageDailyQuests);
    RunUntilCalm();
    TakePicture("lists_waiting");
    for (const QuestPanel* row : engine::Object::FindAll<QuestPanel>())
        if (const Quest& quest = row->Data(); quest.State() == QuestPanelState::InProgress)
            EXPECT_EQ(row->GetObject()->Part<engine::Text>("ToDo/Way/Label").Content(),
                      std::to_string(quest.Progress()) + "/" + std::to_string(quest.Target()));
    Press("FetchAll");
    engine::Finger::Tap("FetchAll");  // a second tap right away must not pay again
    RunUntilCalm();
    TakePicture("lists_fetching");
    ASSERT_TRUE(RunUntil([] { return AchievementsMenu::GetDailyNotifyCount() == 0; }));
    RunUntilCalm();
    // Equality catches both a lost reward and one that was paid twice.
    EXPECT_EQ(Coins(), expected);
    EXPECT_FALSE(ServerWait::Showing());
    RunUntilCalm();
    TakePicture("lists_fetched");

    // Once all quests are done, the chest can be opened.
    DoQuests(9);
    RunUntilCalm();
    TakePicture("lists_all_done");
    Press("FetchAll");
    // One reward may be left after this, the headline's chest, which opens with the next press.
    ASSERT_TRUE(RunUntil([] { return AchievementsMenu::GetDailyNotifyCount() <= 1; }));
    RunUntilCalm();
    TakePicture("lists_chest");
    // Read after the quests' own rewards were collected, so that the difference of 5 below comes
    // from the chest.
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    Press("FetchAll");
    engine::Loop::RunFrames(200);  // until the chest asks for a tap
    TakePicture("lists_chest_opens");
    // At most 60 rounds of 20 frames, 1200 in all. The loop ends as soon as the gems arrive, and
    // if they don't, the check below fails instead of the test hanging.
    for (int taps = 0; taps < 60 && DataLayer::Instance()->UserCurrencyData->HardCurrency == gems; ++taps) {
        if (Chests* chest = ChestSystem::Instance()->ChestsRef()) chest->GoOn();
        engine::Loop::RunFrames(20);
    }
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 5);
    RunUntilCalm();
    TakePicture("lists_over");
    EXPECT_EQ(AchievementsMenu::GetDailyNotifyCount(), 0);
}

TEST_F(ListsTest, MidnightBringsANewListAndKeepsUncollectedRewards) {
    DoQuests(2);
    const auto is_lit = [] {
        return IGNotificationSystem::Instance()->IsNotificationActive(IGNType::AchievementUnlocked);
    };
    EXPECT_TRUE(is_lit());
    const std::vector<Quest> yesterday = Today();
    AdvanceTo(engine::DateTime::FromSeconds(TimerManager::StartOfDay()).AddDays(1));
    ASSERT_TRUE(RunUntil([&] {
        const std::vector<Quest> today = Today();
        // The list may be empty while the new one is on its way, so front() is read only after
        // that check. A later expiry tells the new list from the old one.
        return !today.empty() && *today.front().Record->Expiry > *yesterday.front().Record->Expiry;
    }));
    EXPECT_FALSE(is_lit()) << "the badge must not count yesterday's rewards";
    Open<State::Quest>();
    RunUntilCalm();
    TakePicture("lists_new_day");
    EXPECT_EQ(AchievementsMenu::GetDailyNotifyCount(), 0);
    for (const Quest& quest : yesterday) EXPECT_EQ(quest.Record->Expired(), true);
    const auto& stash = DataLayer::Instance()->PendingRewards.List();
    const auto is_left = [](const auto& reward) { return reward->IsExpired() && !reward->IsToBeRemoved(); };
    // Two quests were completed, and a quest gives coins and one other reward, which makes 2 x 2 =
    // 4. Other expired rewards may lie there too.
    EXPECT_GE(std::ranges::count_if(stash, is_left), 4) << "yesterday's rewards must be in Lost Property";
}

TEST_F(ListsTest, AchievementsPayEachStepOnce) {
    Log(StatType::DefeatMonster, 70, {Stats::Element(ElementType::Fire)});
    Log(StatType::CraftRune, 1);
    RunUntilCalm();
    EXPECT_EQ(AchievementsMenu::GetAchievementNotifyCount(), 3);
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    Open<State::Quest>();
    EXPECT_EQ(QuestAchievementSystem::Instance()->ContentComponent->CurrentPage,
              AchievementsCurrentPage::PageAchievements);
    RunUntilCalm();
    TakePicture("deeds_waiting");
    EXPECT_TRUE(engine::Finger::CanTap(engine::Object::Find("Fetch"))) << "rewards must be at the top of the list";
    QuestAchievementSystem::Instance()->ContentComponent->ClaimAll();
    // No frame runs between the two calls. The three waiting steps pay 5 + 10 + 5 = 20 gems, and
    // paying them again would give 40.
    QuestAchievementSystem::Instance()->ContentComponent->ClaimAll();
    RunUntilCalm();
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 5 + 10 + 5);
    EXPECT_EQ(AchievementsMenu::GetAchievementNotifyCount(), 0);
    RunUntilCalm();
    TakePicture("deeds_fetched");
}

TEST(ErrandKinds, AllHaveAStatThatCountsThem) {
    for (const QuestType kind : engine::EnumValues<QuestType>())
        EXPECT_TRUE(QuestObjectiveConstants::StatMapping.Find(kind))
            << engine::EnumName(kind) << " could never be completed";
}

}  // namespace game
