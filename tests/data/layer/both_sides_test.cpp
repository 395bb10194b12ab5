// The server and the client apply each reward to their own copy of the player's records. The copies must stay equal.
#include <random>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "data/layer/reward_receiver.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/reward_strings.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "server/core/dev_server_rewards.h"

using namespace game;

namespace {

using Kind = ZXObjectType;

class BothSidesTest : public GameTest {
protected:
    template <class T>
    static T Wait(engine::Async<T> work) {
        // Requests finish over several frames, so the loop has to run before the result can be
        // read.
        EXPECT_TRUE(RunUntil([&] { return work.IsDone(); }));
        return work.Result();
    }

    // Both ends can come up, and `from` must not exceed `to`.
    int Pick(int from, int to) { return std::uniform_int_distribution(from, to)(chance_); }

    RewardData AnyReward() {
        // Braces evaluate their values in order, so the type is drawn before the quantity, and the
        // fixed seed repeats the same draws.
        RewardData reward = {.RewardType = Pick(Kind::Ignore, Kind::NewGachaTicket),
                             .Quantity = Pick(0, 20),
                             .TrackingSource = RewardSourceType::Quest};
        // One reward in three takes away instead of giving, so both sides must also agree when a
        // player has less than is taken.
        if (Pick(0, 2) == 0) reward.Quantity *= -1;
        const auto& species = ContentLayer::GetTable<ContentMonsterData>()->GetBaseDataList();
        const unsigned pid = species[size_t(Pick(0, int(species.size()) - 1))]->PID;
        switch (reward.RewardType) {
            case Kind::MonsterToken:
                // Four tokens in five belong to a species; for the fifth, `GetWCTokenPID` gives
                // the id for a random rarity from 0 to 4.
                reward.ObjectId = Pick(0, 4) ? pid : UserCurrencyData::GetWCTokenPID(ContentRarity(Pick(0, 4)));
                break;
            case Kind::Monster: {
                const auto monster = UtilityMethods::GenerateMonsterInitialistionData(pid, Pick(1, 20), 0, false);
                SerialisableDataList<MonsterInitData> list;
                // A count of 2 puts the same creature into the list twice.
                for (int count = Pick(0, 2); count > 0; --count) list.Add(monster);  // 0: one creature, no list
                reward.RewardMetaData = list.DataList.empty() ? engine::ToJson(*monster) : engine::ToJson(list);
                break;
            }
            case Kind::Incubator:  // left out, since this test doesn't compare the records of nests
                reward.RewardType = Kind::Ignore;
                break;
            default:
                reward.ObjectId = unsigned(Pick(1, 9));
        }
        return reward;
    }

    template <class T>
    void ExpectAlike(const T& here, const PlayerRecords& server) {
        // Compares the stored form, so a value that isn't written to JSON can differ unnoticed.
        EXPECT_EQ(engine::ToJson(here), engine::ToJson(*Wait(server.LoadData<T>())));
    }

private:
    std::mt19937 chance_{7};
};

}  // namespace

TEST_F(BothSidesTest, ClientAndServerRecordsAreEqualAfterAThousandRewards) {
    StartGame();
    // So low a limit is soon reached, and later creatures have to go to the stash on both sides.
    Global::GConfig->MonsterStorageLimit = 20;
    DataLayer& records = *DataLayer::Instance();
    const PlayerRecords server(OrvaneAccounts::UserID());
    for (int round = 0; round < 100; ++round) {
        std::vector<RewardData> rewards;
        for (int i = 0; i < 10; ++i) rewards.push_back(AnyReward());
        // The client applies the list that the server returns, not the one drawn here, so whatever
        // the server fills in or changes reaches both copies.
        rewards = Wait(DevServerRewards::ApplyRewards(server, std::move(rewards)));
        Wait(server.PushData());
        RewardReceiver::ApplyRewards(rewards);
    }

    ExpectAlike(*records.UserGameData, server);
    ExpectAlike(*records.UserCurrencyData, server);
    ExpectAlike(*records.UserBoosterData, server);
    ExpectAlike(*records.UserKeyData, server);
    EXPECT_EQ(*records.PvPData->Trophies, *Wait(server.LoadData<UserPvPData>())->Trophies);
    const auto stored = Wait(server.LoadData<MonsterInitData>())->DataList;
    EXPECT_GE(stored.size(), 20u);
    EXPECT_GT(records.PendingRewards.Count(), 0) << "creatures without room are in the stash";
    // The loop below walks through the server's creatures, so an extra one on the client would
    // show up in the counts alone.
    ASSERT_EQ(stored.size(), size_t(records.PlayerMonsterInitData.Count()));
    for (const auto& monster : stored)
        EXPECT_EQ(engine::ToJson(*monster), engine::ToJson(*records.PlayerMonsterInitData[monster->mid]));
}
