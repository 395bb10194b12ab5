/*
 * Checks the stash, where rewards wait until the player claims them. The tests fill it through the
 * server's own functions and then send requests to page through it or to claim from it. Whether a
 * reward can be claimed, and how, depends on its expiry and removal times compared with the clock,
 * which the tests move by hand. The main rule is that a reward is at each moment either in the
 * stash or in the purse, even if the game is killed.
 */
#include "content/types/object_type.h"
#include "data/rules/reward_strings.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/server_test.h"
#include "services/local/tree.h"

namespace game {

using Kind = ZXObjectType;

class StashTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        SetTime(1000);
    }
    static void SetTime(double now) { TimerManager::InternalManager::Instance()->CurrentTime = now; }

    // The defaults describe a reward that has expired, since 0 lies before the clock's 1000, and
    // so can be claimed by its id. A removal time of 0 means that it is never removed.
    struct Entry {
        int coins = 1;
        double expires = 0;
        unsigned owner = 0;
        double removed = 0;
        std::string message = {};
    };
    static std::shared_ptr<PendingRewardsData> Make(const Entry& entry) {
        auto pending = std::make_shared<PendingRewardsData>();
        pending->PID = DevServerPendingRewards::GetNewPID();
        pending->OwnerID = entry.owner;
        pending->Message = entry.message;
        pending->SetPendingReward({.RewardType = Kind::SoftCurrency,
                                   .Quantity = entry.coins,
                                   .ExpirationTime = entry.expires,
                                   .RemovalTime = entry.removed,
                                   .TrackingSource = RewardSourceType::Quest});
        return pending;
    }
    // Adds rewards to the player's stash, and returns their ids.
    std::vector<std::string> Stash(const std::vector<Entry>& entries) {
        RecordList<PendingRewardsData> pending;
        for (const Entry& entry : entries) pending.push_back(Make(entry));
        const PlayerRecords player(user);
        Wait(DevServerPendingRewards::StashIt(player, pending));
        Wait(player.PushData());
        std::vector<std::string> ids;
        // The ids are in the order of the entries, so a test can refer to a reward by its index.
        for (const auto& entry : pending) ids.push_back(entry->PID);
        return ids;
    }
    int Coins() const { return Stored("user_currency").value("_SoftCurrency", 0); }
};

TEST_F(StashTest, TheStashIsSentInPagesWithoutRemovedRewards) {
    auto& news = Listen<MPendingRewardUpdate>();
    std::vector<Entry> entries(12);
    // Its removal time of 900 has already passed at 1000, so this thirteenth reward is never sent.
    entries.push_back({.removed = 900});
    Stash(entries);
    Stash({{}});
    // The second update holds just the reward added by the second call, not the whole stash.
    EXPECT_EQ(engine::FromJson<SerialisableDataList<PendingRewardsData>>(news.Messages.at(1).Data)->DataList.size(),
              1u);

    std::string pages;
    for (int index : {0, 5, 10, 15}) {
        const auto page = Ask<MUserPendingRewards>({.Index = index});
        const auto list = engine::FromJson<SerialisableDataList<PendingRewardsData>>(page.Data);
        pages += std::to_string(list->DataList.size()) + (page.IsLastMessage ? "! " : " ");
    }
    // 12 + 1 = 13 rewards make pages of 5, 5 and 3. An index past the end gives an empty page that
    // is also marked as the last.
    EXPECT_EQ(pages, "5 5 3! 0! ");
    EXPECT_EQ(Stored("user_pending_rewards").size(), 13u);
}

// The first reward is due for removal while the pages are being sent.
TEST_F(StashTest, NoRewardIsSkippedBetweenTwoPages) {
    const std::vector<std::string> ids = Stash({{.removed = 1005}, {}, {}, {}, {}, {}, {}});
    std::vector<std::string> known;
    for (int index : {0, 5}) {
        const auto page = Ask<MUserPendingRewards>({.Index = index});
        const auto list = engine::FromJson<SerialisableDataList<PendingRewardsData>>(page.Data);
        for (const auto& reward : list->DataList) known.push_back(reward->PID);
        // The clock passes 1005 after the first page. If the first reward were removed now, the
        // others would move up by one, and index 5 would skip the sixth reward.
        SetTime(1010);
    }
    EXPECT_EQ(known, ids);
    // Without an index the paging starts afresh, and now the reward that is overdue can go: 7 - 1
    // = 6.
    Ask<MUserPendingRewards>({});
    EXPECT_EQ(Stored("user_pending_rewards").size(), 6u);
}

TEST_F(StashTest, ARewardIsClaimedThroughItsOwnerUntilItExpires) {
    // The amounts are powers of ten, so the sum of the coins tells which rewards have been paid.
    const auto ids = Stash({{.coins = 1, .expires = 2000, .owner = 7},
                            {.coins = 10, .expires = 2000, .owner = 8},
                            {.coins = 100, .expires = 2000, .owner = 9},
                            {.coins = 1000, .expires = 500, .owner = 7}});
    const auto by_id = [&](const std::string& id) {
        return Ask<MClaimPendingReward>({.RequestingExpiredRewards = true, .PendingRewardIDs = {id}}).Results.size();
    };
    const auto by_owner = [&](unsigned owner, RewardSourceType source) {
        return Ask<MClaimPendingReward>({.RewardOwnerID = owner, .RewardSource = source}).Results.size();
    };
    EXPECT_EQ(by_id(ids[0]), 0u) << "the reward hasn't expired yet";
    EXPECT_EQ(by_owner(7, RewardSourceType::Shop), 0u);
    // Owner 7 has two rewards, but the one that expired at 500 can't be claimed this way any more,
    // only by its id.
    EXPECT_EQ(by_owner(7, RewardSourceType::Quest), 1u);
    EXPECT_EQ(by_owner(7, RewardSourceType::Quest), 0u);
    EXPECT_EQ(Coins(), 1);
    EXPECT_EQ(by_id(ids[3]), 1u);
    EXPECT_EQ(Coins(), 1001);
    const auto all = Ask<MClaimAllPendingRewards>({.RewardOwnerIDs = {8, 9}, .RewardSource = RewardSourceType::Quest});
    // Both owners are served by one request: 1001 + 10 + 100 = 1111 coins.
    EXPECT_EQ(all.PendingRewardPIDsToRemove, std::vector<std::string>({ids[1], ids[2]}));
    EXPECT_EQ(Coins(), 1111);
}

TEST_F(StashTest, ARewardIsNeverLostOrGivenTwice) {
    std::vector<std::string> ids = Stash(std::vector<Entry>(10));
    // What the cloud would contain if the game were killed now.
    const auto total = [&] {
        // The tree is read at once, without running the loop, so the check sees the state between
        // two steps. Each reward is worth one coin, which is why coins and waiting rewards can be
        // added up.
        const auto purse = services::tree::Get("records/DEV/user_currency/" + user + "/_SoftCurrency");
        const auto stash = services::tree::Get("records/DEV/user_pending_rewards/" + user);
        return (purse ? purse->get<int>() : 0) + int(stash ? stash->size() : 0);
    };
    for (const std::string& id : ids)
        Send<MClaimPendingReward>({.RequestingExpiredRewards = true, .PendingRewardIDs = {id}});
    while (Dispatcher::Instance()->IsServerBusy()) {
        engine::Loop::Step();
        // The sum is checked after each step. Paying first would show 11 for a moment, and
        // removing first would show 9, so both have to be stored in one write.
        ASSERT_EQ(total(), 10);
    }
    EXPECT_EQ(Coins(), 10);

    // Now the game is killed in the middle of a request.
    ids = Stash({{}});
    Send<MClaimPendingReward>({.RequestingExpiredRewards = true, .PendingRewardIDs = ids});
    Restart();
    SetTime(1000);
    EXPECT_EQ(total(), 11);
    // The claim is repeated as a client might do after a restart. Whether or not the first one got
    // through, the player must end up with 10 + 1 coins.
    Ask<MClaimPendingReward>({.RequestingExpiredRewards = true, .PendingRewardIDs = ids});
    EXPECT_EQ(Coins(), 11);
}

TEST_F(StashTest, ExpiredCoinsAreMergedIntoOneReward) {
    DevServerPendingRewards::Stash stash;
    for (const Entry& entry : {Entry{.coins = 10}, Entry{.coins = 20}, Entry{.coins = 5, .message = "for you"},
                               Entry{.coins = 7, .expires = 2000}, Entry{.coins = 30}})
        stash.Add(Make(entry));
    const std::string first = stash.DataList[0]->PID;
    // Only expired rewards without a message are merged: 10 + 20 + 30 = 60. The one with a message
    // and the one that is valid until 2000 stay as they are. The merged reward keeps the first
    // one's id, but stands at the end.
    EXPECT_TRUE(DevServerPendingRewards::MergeExpiredRewards(stash));
    ASSERT_EQ(stash.DataList.size(), 3u);
    EXPECT_EQ(stash.DataList[2]->PID, first);
    EXPECT_EQ(stash.DataList[2]->PendingReward.Quantity, 60);
}

}  // namespace game
