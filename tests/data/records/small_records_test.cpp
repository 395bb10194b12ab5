// Keys, boosters, events, subscriptions, quests, houses, generators, counters, the stash and the inbox.

#include <nlohmann/json.hpp>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "data/layer/data_layer.h"
#include "data/records/faction_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/records/record_test.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_message.h"

using namespace game;

using SmallRecordsTest = RecordTest;

// Expects that a record is written exactly as it was read.
template <class T>
static void ExpectSameText(const std::string& text) {
    // The record must exist before it is dereferenced, so a text that can't be read ends the
    // helper here.
    const auto record = RecordFromJson<T>(text);
    ASSERT_TRUE(record);
    EXPECT_EQ(engine::ToJson(*record), text);
}

// The comparison is by text, so the order of fields and the form of numbers matter as well:
// 63800000000 and 63800000000.0 are different here.
TEST_F(SmallRecordsTest, StoredRecordsAreWrittenAsTheyWereRead) {
    // The PID doesn't fit into a signed 32-bit number, and the completed flag is stored as 1
    // instead of true. The same text is used again below inside an event, which must write its
    // nested quests in the same form.
    const std::string quest = R"({"_PID":4000000000,"_Progress":2,"_Expiry":63800000000.0,"_Type":1,"_Completed":1})";
    ExpectSameText<UserKeyData>(R"({"_keys":3,"_key_l":5,"_lkrt":63800000000})");
    ExpectSameText<PlayerQuestData>(quest);
    ExpectSameText<UserBoosterData>(
        R"({"_Boosters":[{"PID":8,"Count":2}],"_ActiveBoosters":[{"PID":9,"ExpirationTime":63800000000.5}]})");
    ExpectSameText<UserChallengeEventData>(
        R"({"_ActiveChallengeEvent":7,"_CompletedChallengeEvents":[5,6],"_CompletedChallengeEventChallenges":[1],)"
        R"("_IgnoredChallengeTasks":[],"_ChallengeQuests":[)" +
        quest + "]}");
    ExpectSameText<UserDailySubscriptionData>(
        R"({"_dailySubscriptions":[{"_PID":1,"_purchaseTime":1.0,"_subscriptionEndTime":2.5}]})");
    ExpectSameText<UserMessage>(
        R"({"_ID":"a","_Subject":"Hi","_Message":"","_Read":true,"_Urgent":false,"_TimeStamp":1262277040001,)"
        R"("_ShowReply":true})");
    ExpectSameText<PendingRewardsData>(
        R"({"_PID":"a-b","_OwnerID":4000000000,"_Message":"LOC_X","PendingReward":{"RewardType":3,"Quantity":50,)"
        R"("ObjectId":0,"ExpirationTime":1.0,"RemovalTime":0.0,"RemovalSpan":0.0,"RewardMetaData":"",)"
        R"("TrackingSource":34,"TrackingSourceData":""}})");
    ExpectSameText<PlayerGeneratorData>(R"({"_ID":1,"_PID":2,"_EndTime":3.0})");
    ExpectSameText<PlayerPAUConversionData>(R"({"_Condition":5,"_Value":499})");
}

TEST_F(SmallRecordsTest, CompleteRowsAreReadAndOthersAreRefused) {
    PlayerQuestData quest;
    quest.PID = 4000000000;
    quest.Completed = true;
    EXPECT_EQ(quest.DBKey(), "4000000000");
    engine::Json row = quest.ToDBDictionary();
    // Rows differ from the JSON above in the PID, which is written as text.
    EXPECT_EQ(row.dump(), R"({"_PID":"4000000000","_Progress":0,"_Expiry":0.0,"_Type":0,"_Completed":1})");
    row["_Progress"] = "7";  // rows can have numbers as texts
    // The quest takes its PID from the row and ignores the key "5" that is passed along.
    EXPECT_TRUE(quest.FromDBDictionary(row, "5"));
    EXPECT_EQ(quest.Progress, 7);
    EXPECT_EQ(quest.PID, 4000000000);
    row.erase("_Completed");
    // The new progress makes a partial read visible: the row without "_Completed" is refused, and
    // the quest must keep 7 instead of taking 8.
    row["_Progress"] = 8;
    EXPECT_FALSE(quest.FromDBDictionary(row, "5"));
    EXPECT_EQ(quest.Progress, 7);

    UserMessage message;
    row = message.ToDBDictionary();
    // Unlike the quest, a message gets its id from the key.
    EXPECT_TRUE(message.FromDBDictionary(row, "key"));
    EXPECT_EQ(message.DBKey(), "key");

    PlayerPAUConversionData counter;
    counter.Condition = PAUConversionCondition::CompletedBattle;
    // Rows store the condition by its name, while the JSON text above has it as a number. Renaming
    // an enum value would therefore change what stored rows mean.
    EXPECT_EQ(counter.ToDBDictionary().dump(), R"({"_Condition":"CompletedBattle","_Value":0})");
    EXPECT_TRUE(counter.FromDBDictionary({{"_Condition", "TotalRealMoneySpent"}, {"_Value", 3}}, ""));
    EXPECT_EQ(counter.Condition, PAUConversionCondition::TotalRealMoneySpent);
    // An unknown name doesn't refuse the row: the condition becomes Invalid, and the value is
    // still read.
    EXPECT_TRUE(counter.FromDBDictionary({{"_Condition", "Forgotten"}, {"_Value", 4}}, ""));
    EXPECT_EQ(counter.Condition, PAUConversionCondition::Invalid);
    EXPECT_EQ(counter.Value, 4);
}

TEST_F(SmallRecordsTest, StashRowReplacesTheWholeReward) {
    PendingRewardsData stash;
    // These old values are there to be overwritten: neither may survive the row that is read
    // below.
    stash.PendingReward.RemovalTime = 5;
    stash.Message = "old";
    engine::Json row = PendingRewardsData().ToDBDictionary();
    EXPECT_EQ(row["PendingReward"]["ObjectId"], "0");
    // With the field gone from the row, RemovalTime must become 0 and not keep the old 5, because
    // the reward is replaced and not merged.
    row["PendingReward"].erase("RemovalTime");
    row["PendingReward"]["Quantity"] = 3;
    row.erase("_Message");
    EXPECT_TRUE(stash.FromDBDictionary(row, "id"));
    EXPECT_EQ(stash.PendingReward.Quantity, 3);
    EXPECT_EQ(stash.PendingReward.RemovalTime, 0);
    // The PID comes from the key, and a row without a message leaves an empty one, so the joined
    // text is just "id".
    EXPECT_EQ(*stash.PID + *stash.Message, "id");

    // A reward that isn't an object refuses the row, and the quantity of the earlier read remains.
    row["PendingReward"] = 1;
    EXPECT_FALSE(stash.FromDBDictionary(row, "other"));
    EXPECT_EQ(stash.PendingReward.Quantity, 3);

    SetTime(100);
    // Clears the mark first, so that the pending write below can come from SetPendingReward alone.
    stash.ClearDirty();
    // At time 100 a reward that expires at 100 is still valid, but the removal was due at 40 + 59
    // = 99.
    stash.SetPendingReward({.ExpirationTime = 100, .RemovalTime = 40, .RemovalSpan = 59});
    EXPECT_TRUE(stash.IsPendingWrite());
    EXPECT_FALSE(stash.IsExpired());
    EXPECT_TRUE(stash.IsToBeRemoved());
    // Zeros mean that no removal is planned; otherwise 0 + 0 would be long past at time 100.
    stash.SetPendingReward({});
    EXPECT_FALSE(stash.IsToBeRemoved());
}

// Registers a group of quests in both places of the table: the list of groups with their type and
// PIDs, and the objectives under the PID of the group as text. Each objective gets an amount of
// 10.
void AddQuests(QuestGroupType type, std::vector<std::pair<int, QuestType>> quests) {
    QuestObjectiveDataTable& table = *QuestObjectiveDataTable::Instance();
    auto group = std::make_shared<QuestObjectiveGroupMeta>();
    auto entry = std::make_shared<QuestObjectiveGroup>();
    group->type = type;
    // Counting the groups gives each a PID of its own, 100 for the first and 101 for the next.
    // Both halves must have the same one.
    group->PID = entry->PID = 100 + int(table.LoadedGroups.size());
    for (const auto& [pid, quest_type] : quests) {
        group->PIDs.push_back(pid);
        entry->objectives.push_back({.PID = pid, .QuestType = quest_type, .CompletionAmount = 10});
    }
    table.LoadedGroups.push_back(group);
    table.Entries[engine::ToText(group->PID)] = entry;
}

TEST_F(SmallRecordsTest, CompletionQuestNeedsAllOthersOfItsGroupType) {
    AddQuests(QuestGroupType::Daily,
              {{1, QuestType::Completion}, {2, QuestType::DailySpin}, {3, QuestType::DailySpin}});
    AddQuests(QuestGroupType::Daily, {{4, QuestType::DailySpin}});
    AddQuests(QuestGroupType::Weekly, {{5, QuestType::DailySpin}});
    RecordList<PlayerQuestData> quests;
    // Quest 6 has a record but no objective in the table.
    for (unsigned pid : {1, 2, 3, 4, 5, 6}) {
        quests.push_back(std::make_shared<PlayerQuestData>());
        quests.back()->PID = pid;
        quests.back()->Progress = 2;
    }
    PlayerQuestData& completion = *quests[0];
    EXPECT_FALSE(completion.Complete(quests));  // it needs three others: 2, 3 and 4
    // The three quests come from two Daily groups, while the Weekly quest 5 doesn't count. The
    // amount of 10 in the objective plays no part for this type, since 3 is enough.
    completion.Progress = 3;
    EXPECT_TRUE(completion.Complete(quests));

    // An empty list must not pass as "no others left to do".
    EXPECT_FALSE(completion.Complete({}));
    EXPECT_FALSE(completion.Complete());  // the data layer has no quests yet
    DataLayer* layer = DataLayer::Instance();
    for (const auto& quest : quests) layer->PlayerQuests.Add(quest->PID, quest);
    EXPECT_FALSE(completion.Complete());  // the data layer has quests, but is still loading
    // The argument-free overload trusts the quests of the data layer once their loading is marked
    // as finished. Before that, the number of others could still be too low.
    layer->LoadMetaData[typeid(PlayerQuestData)].Finished = true;
    EXPECT_TRUE(completion.Complete());

    EXPECT_FALSE(quests[1]->Complete());
    // An ordinary quest compares its progress with the amount in its objective, 10.
    quests[1]->Progress = 10;
    EXPECT_TRUE(quests[1]->Complete());
    EXPECT_FALSE(quests[5]->Complete());  // there is no such quest any more
    // The stored flag is enough even without an objective.
    quests[5]->Completed = true;
    EXPECT_TRUE(quests[5]->Complete());
}

TEST_F(SmallRecordsTest, QuestsAndGeneratorsEndAfterTheirEndTime) {
    PlayerQuestData quest;
    PlayerGeneratorData generator;
    quest.Expiry = 100;
    generator.EndTime = 100;
    SetTime(100);
    // The end time itself still belongs to the running period: nothing remains, but neither has
    // ended before 101.
    EXPECT_FALSE(quest.Expired() || generator.Finished());
    EXPECT_EQ(quest.TimeRemaining() + generator.TimeRemaining(), 0);
    SetTime(101);
    EXPECT_TRUE(quest.Expired() && generator.Finished());
}

TEST_F(SmallRecordsTest, ExpiredBoostersStayUntilRemoved) {
    ContentBoosterData& content = ContentLayer::Instance()->AddTable<ContentBoosterData>().Add(7);
    content.Type = BoosterType::EndlessKeys;
    content.TimeInSeconds = 60;
    UserBoosterData boosters;
    auto* observer = Observe(boosters);
    boosters.AddBooster(7, 2);
    EXPECT_TRUE(boosters.HasSufficientBooster(2, 7));
    // Taking 3 out of 2 leaves 0, not -1. Afterwards not even a need of 0 is met, so callers can't
    // use a need of 0 as a check that passes without boosters.
    boosters.RemoveBooster(7, 3);
    EXPECT_EQ(boosters.GetBoosterCount(7), 0);
    EXPECT_FALSE(boosters.HasSufficientBooster(0, 7));

    SetTime(1000);
    boosters.AddActiveBooster(7);
    EXPECT_TRUE(boosters.IsBoosterActivated(7) && boosters.IsBoosterActivated(BoosterType::EndlessKeys));
    // The booster was activated at 1000 for 60 seconds. Unlike a quest, it has already ended at
    // 1060 itself.
    SetTime(1060);
    // The ended entry blocks a new activation: its expiry stays 1060 instead of moving to 1120. It
    // has to be removed first, as done below.
    boosters.AddActiveBooster(7);
    EXPECT_FALSE(boosters.IsBoosterActivated(7));
    EXPECT_EQ(boosters.GetExpiryTimeOfActiveBooster(7), 1060);
    boosters.RemoveActiveBooster(7);
    boosters.AddActiveBooster(7);
    EXPECT_TRUE(boosters.IsBoosterActivated(7));
    // Four calls have touched the active boosters, but "Activated" is heard twice.
    EXPECT_EQ(observer->Heard(), "Boosters Boosters Activated Boosters Activated Boosters ");
}

TEST_F(SmallRecordsTest, BothHousesWinASeasonThatEndsInATie) {
    FactionData standings;
    // Each season maps a house to its score. Houses 1 and 2 share the best score of 12, and nobody
    // wins a season that isn't listed.
    standings.Seasons = {{"2027March", {{1, 12}, {2, 12}, {3, 11}}}};
    EXPECT_TRUE(standings.WonSeason(1, "2027March") && standings.WonSeason(2, "2027March"));
    EXPECT_FALSE(standings.WonSeason(3, "2027March") || standings.WonSeason(1, "2027April"));
}

TEST_F(SmallRecordsTest, FirstOfTwoSubscriptionsCounts) {
    UserDailySubscriptionData data;
    SetTime(100);
    // The values are the PID, the time of purchase and the end. At time 100 the first has ended
    // and the second still runs.
    data.AddSubscription({1, 0, 50});
    data.AddSubscription({1, 60, 150});
    // An exact duplicate isn't added again, so the size stays 2.
    data.AddSubscription({1, 60, 150});
    EXPECT_EQ(data.DailySubscriptions.size(), 2u);
    EXPECT_TRUE(data.HaveSubsciption(1));
    // The lookup stops at the first entry with this PID, which ended at 50. Removing it takes away
    // just that one and uncovers the second.
    EXPECT_FALSE(data.IsSubsciptionActive(1));
    EXPECT_TRUE(data.RemoveSubscription(1));
    EXPECT_TRUE(data.IsSubsciptionActive(1));
    EXPECT_FALSE(data.RemoveSubscription(2));
    EXPECT_EQ(data.GetActiveSubscription(2), nullptr);
}
