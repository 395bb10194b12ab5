/*
 * Checks how rewards and prices are applied to a player's records. Each test passes a list of
 * RewardData through Apply, which loads the records, changes them and pushes them, and then looks
 * at the store. Creatures and incubators come back with the ids they were given, while a creature
 * without room ends up in the stash. The tests depend on the clock, the global configuration and
 * the content tables, which SetUp prepares.
 */
#include "server/core/dev_server_rewards.h"

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "data/messages/rewards.h"
#include "data/records/user_currency_data.h"
#include "data/rules/reward_strings.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/server_test.h"

namespace game {

using Kind = ZXObjectType;

class RewardsTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        auto& species = ContentLayer::Instance()->AddTable<ContentMonsterData>();
        for (const unsigned pid : {3u, 4u}) species.Add(pid);
        TimerManager::InternalManager::Instance()->CurrentTime = 1000;
        // The configuration is global, so each test gets a new one; otherwise a storage limit set
        // by one test would affect the next.
        Global::GConfig = std::make_shared<GlobalConfig>();
        Global::GConfig->KeyCapacity.Base = 5;
    }

    // Applies the rewards in one transaction. The returned list matters, because the ids of new
    // items are filled in there.
    std::vector<RewardData> Apply(std::vector<RewardData> rewards) {
        const PlayerRecords player(user);
        rewards = Wait(DevServerRewards::ApplyRewards(player, std::move(rewards)));
        Wait(player.PushData());
        return rewards;
    }
    // Packs the given species into a single reward. The quantity stays 1 however many creatures
    // the metadata holds.
    static RewardData Monsters(std::vector<unsigned> species) {
        SerialisableDataList<MonsterInitData> list;
        for (const unsigned pid : species) list.Add(UtilityMethods::GenerateMonsterInitialistionData(pid, 1, 0, false));
        return {.RewardType = Kind::Monster, .Quantity = 1, .RewardMetaData = engine::ToJson(list)};
    }
    // Lists the ids in the order of the reward's creatures, each followed by a space, such as "1 2
    // ".
    static std::string Ids(const RewardData& reward) {
        std::string ids;
        const auto list = engine::FromJson<SerialisableDataList<MonsterInitData>>(reward.RewardMetaData);
        for (const auto& monster : list->DataList) ids += std::to_string(monster->mid) + " ";
        return ids;
    }
};

TEST_F(RewardsTest, RewardsAndPricesChangeAmountsAndCounts) {
    Apply({{.RewardType = Kind::SoftCurrency, .Quantity = 30},
           {.RewardType = Kind::SoftCurrency, .Quantity = -50},
           {.RewardType = Kind::RaidTicket, .Quantity = 2},
           {.RewardType = Kind::Egg, .Quantity = 3, .ObjectId = 7},
           {.RewardType = Kind::Egg, .Quantity = -1, .ObjectId = 7},
           {.RewardType = Kind::Rune, .Quantity = -1, .ObjectId = 8},
           {.RewardType = Kind::MonsterToken, .Quantity = 4, .ObjectId = 9},
           {.RewardType = Kind::MonsterToken, .Quantity = 1, .ObjectId = UserCurrencyData::GetWCTokenPID({})},
           {.RewardType = Kind::GachaTicket, .Quantity = 1, .ObjectId = 1},
           {.RewardType = Kind::GachaTicket, .Quantity = -9, .ObjectId = 1},
           {.RewardType = Kind::Booster, .Quantity = 2, .ObjectId = 5},
           {.RewardType = Kind::KeyLimit, .Quantity = 2},
           {.RewardType = 4711, .Quantity = 2}});
    const engine::Json purse = Stored("user_currency");
    // 30 - 50 = -20: a price is subtracted even if the balance doesn't cover it.
    EXPECT_EQ(purse["_SoftCurrency"], -20);
    EXPECT_EQ(purse["_RaidTicket"], 2);
    // Item 7 ends at 3 - 1 = 2. Item 8 was never owned, so taking one away leaves no entry, not
    // even a negative one.
    EXPECT_EQ(purse["_SubData"].dump(), R"([{"PID":7,"Count":2}])");
    EXPECT_EQ(purse["_MonsterTokens"].size(), 2u);
    // 1 - 9 falls below zero, which removes the entry.
    EXPECT_TRUE(purse["_GachaTickets"].empty());
    EXPECT_EQ(Stored("user_booster_data")["_Boosters"].dump(), R"([{"PID":5,"Count":2}])");
    // The token for creature 9 also marks it as seen, in bit 9. The other token sets no bit.
    EXPECT_EQ(Stored("user_data")["_encyclopediaSeenData"], engine::Json::array({1 << 9}));
}

TEST_F(RewardsTest, IncubatorsAndCreaturesGetTheNextIds) {
    const RewardData incubators = {.RewardType = Kind::Incubator, .Quantity = 2, .ObjectId = 6};
    EXPECT_EQ(Apply({incubators})[0].RewardMetaData, R"({"DataList":[0,1]})");
    // The first call took 0 and 1. Here the first reward gets 2 and 3 and the second 4 and 5, so
    // ids given earlier in the same transaction count as well.
    EXPECT_EQ(Apply({incubators, incubators})[1].RewardMetaData, R"({"DataList":[4,5]})");

    const auto first = Apply({Monsters({3}), Monsters({4, 3})});
    EXPECT_EQ(Ids(first[0]), "0 ");
    EXPECT_EQ(Ids(first[1]), "1 2 ");
    RewardData single = Monsters({3});
    // The metadata may also be one creature instead of a list, and comes back in the same form.
    single.RewardMetaData = engine::ToJson(*UtilityMethods::GenerateMonsterInitialistionData(3, 1, 0, false));
    EXPECT_EQ(engine::FromJson<MonsterInitData>(Apply({single})[0].RewardMetaData)->mid, 3);
    EXPECT_EQ(Stored("user_monster_collection").size(), 4u);
    EXPECT_EQ(Stored("user_data")["_monster_count"], 4);
    // Four creatures of two species set just two bits, 3 and 4.
    EXPECT_EQ(Stored("user_data")["_encyclopediaOwnedData"], engine::Json::array({1 << 3 | 1 << 4}));
}

TEST_F(RewardsTest, ACreatureGoesToTheStashIfTheCollectionIsFull) {
    Global::GConfig->MonsterStorageLimit = 1;
    auto& news = Listen<MPendingRewardUpdate>();
    // With a limit of 1, creature 3 fills the collection, creature 4 goes to the stash, and the
    // pair is added regardless: 1 + 2 = 3.
    Apply({Monsters({3}), Monsters({4}), Monsters({4, 4})});
    EXPECT_EQ(Stored("user_monster_collection").size(), 3u) << "several creatures in one reward are always added";
    ASSERT_EQ(news.Messages.size(), 1u);
    const engine::Json stash = Stored("user_pending_rewards");
    ASSERT_EQ(stash.size(), 1u);
    EXPECT_EQ((*stash.begin())["_Message"], "LOC_MONSTERCOLLECTIONFULL_TITLE");

    // The creature can be claimed as soon as there is room.
    Global::GConfig->MonsterStorageLimit = 9;
    const auto claim =
        Ask<MClaimPendingReward>({.RequestingExpiredRewards = true, .PendingRewardIDs = {stash.begin().key()}});
    EXPECT_EQ(claim.Results.size(), 1u);
    EXPECT_EQ(Stored("user_monster_collection").size(), 4u);
    // Claiming the last reward leaves no stash record at all.
    EXPECT_TRUE(Stored("user_pending_rewards").is_null());
}

TEST_F(RewardsTest, AnInvalidCreatureEndsTheGameButOtherRewardsArrive) {
    auto& refusals = Listen<MDBAccessError>();
    // The creature has no metadata and comes first, so the currency arrives only if the error
    // doesn't stop the loop or the push.
    Apply({{.RewardType = Kind::Monster, .Quantity = 1}, {.RewardType = Kind::HardCurrency, .Quantity = 3}});
    EXPECT_EQ(refusals.Messages.at(0).Error, ErrorType::InvalidMonsterReward);
    // The rewards were applied directly and not by a request, so there is no message to name.
    EXPECT_EQ(refusals.Messages.at(0).MessageID, "undefined");
    EXPECT_EQ(Stored("user_currency")["_HardCurrency"], 3);
}

TEST_F(RewardsTest, RechargingStartsWithTheFirstMissingKey) {
    auto& resets = Listen<MKeyRefreshReset>();
    const RewardData spent_key = {.RewardType = Kind::Key, .Quantity = -1};
    // The capacity is 5. Going from 0 to 6 and back to 5 leaves the player full, so nothing has to
    // recharge.
    Apply({{.RewardType = Kind::Key, .Quantity = 6}, spent_key});
    EXPECT_TRUE(resets.Messages.empty()) << "the player still has all the keys they can hold";
    // 5 - 1 = 4 is the first count below the capacity and starts the timer. The next key, from 4
    // to 3, must not start it again, or the progress made so far would be lost.
    Apply({spent_key});
    EXPECT_EQ(resets.Messages.size(), 1u);
    Apply({spent_key});
    EXPECT_EQ(resets.Messages.size(), 1u);
    EXPECT_EQ(Stored("user_keys")["_keys"], 3);
}

TEST_F(RewardsTest, TrophiesNeverFallBelowTheMinimumOfTheLeague) {
    ContentLeagueData& league = ContentLayer::Instance()->AddTable<ContentLeagueData>().Add(2);
    league.MinTrophies = 100;
    Store("user_pvp_data", "_currentLeaguePID", 2);
    // 120 - 50 = 70 is below the league's minimum, so the result is raised to 100.
    Apply({{.RewardType = Kind::Trophy, .Quantity = 120}, {.RewardType = Kind::Trophy, .Quantity = -50}});
    EXPECT_EQ(Stored("user_pvp_data")["_trophies"], 100);
}

}  // namespace game
