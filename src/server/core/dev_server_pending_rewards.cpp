/*
 * Shows the player's stash in pages, and pays out rewards from it. The two handlers for claims
 * only decide which entries are meant; ClaimStashed takes these out of the list, has
 * DevServerRewards apply them, and returns what the reply needs. The functions for other parts of
 * the server add, remove or merge entries of the same list. Changes are made in the loaded
 * records, and nothing here saves them explicitly.
 */
#include "server/core/dev_server_pending_rewards.h"

#include "content/types/object_type.h"
#include "data/rules/reward_strings.h"
#include "engine/base/contains.h"
#include "online/analytics_system.h"
#include "server/core/dev_server_rewards.h"
#include "server/core/pages.h"

namespace game {

SERVER_CLASS(DevServerPendingRewards)

namespace {

using Entry = std::shared_ptr<PendingRewardsData>;

// Both lists have the same order: ids[i] is the stash entry from which rewards[i] came.
// ApplyRewards keeps the order and the number of rewards.
struct Claim {
    std::vector<std::string> ids;
    std::vector<RewardData> rewards;
};

// The stash may have only the species of a creature. This generates the rest.
void CompleteMonster(RewardData& reward) {
    // A creature that already has metadata stays as it is. Generating it again would give the
    // player another one than the stash holds.
    if (reward.RewardType != ZXObjectType::Monster || !reward.RewardMetaData.empty()) return;
    SerialisableDataList<MonsterInitData> monsters;
    if (const auto monster = UtilityMethods::GenerateMonsterInitialistionData(reward.ObjectId, 1, 0, false))
        monsters.Add(monster);
    // Even a single creature is written as a list, which is one of the two forms that AddMonster
    // reads.
    reward.RewardMetaData = engine::ToJson(monsters);
}

// Claims the rewards for which `is_claimed` is true, unless their time in the stash is over. They leave the stash and
// reach the player in the same write.
engine::Async<Claim> ClaimStashed(PlayerRecords player, std::function<bool(const PendingRewardsData&)> is_claimed) {
    const auto stash = co_await player.LoadData<PendingRewardsData>();
    Claim claim;
    std::erase_if(stash->DataList, [&](const Entry& entry) {
        // Entries whose time is over stay in the list here, even if the request names them.
        // RemoveExpiredRewards takes them out.
        if (entry->IsToBeRemoved() || !is_claimed(*entry)) return false;
        claim.ids.push_back(entry->PID);
        // This completes the copy in the claim, not the entry, which is erased right after.
        CompleteMonster(claim.rewards.emplace_back(entry->PendingReward));
        return true;
    });
    // The rewards are applied after erase_if has finished, because this can add to the stash: if
    // the collection is full, AddMonster stashes a single creature again, as a new entry. The
    // claimed id is gone all the same.
    claim.rewards = co_await DevServerRewards::ApplyRewards(player, std::move(claim.rewards));
    co_return claim;
}

}  // namespace

Reply<MUserPendingRewards> DevServerPendingRewards::Serve(MUserPendingRewards::CMsg request, PlayerRecords player) {
    const auto stash = co_await player.LoadData<PendingRewardsData>();
    // Only before the first page: otherwise the remaining rewards move up, and the next page skips some of them.
    if (request.Index == 0) RemoveExpiredRewards(*stash);
    co_return PageOf<MUserPendingRewards>(*stash, request.Index);
}

Reply<MClaimPendingReward> DevServerPendingRewards::Serve(MClaimPendingReward::CMsg request, PlayerRecords player) {
    Claim claim = co_await ClaimStashed(player, [request](const PendingRewardsData& entry) {
        // An expired reward is claimed by its id. One that hasn't expired is claimed by owner and
        // source, and the ids in the request are ignored, so a single request can pay out several
        // entries.
        if (request.RequestingExpiredRewards)
            return entry.IsExpired() && engine::Contains(request.PendingRewardIDs, *entry.PID);
        return !entry.IsExpired() && entry.OwnerID == request.RewardOwnerID &&
               entry.PendingReward.TrackingSource == request.RewardSource;
    });
    co_return MClaimPendingReward::SMsg{.PendingRewardPIDsToRemove = std::move(claim.ids),
                                        .Results = std::move(claim.rewards),
                                        .RewardOwnerID = request.RewardOwnerID};
}

Reply<MClaimAllPendingRewards> DevServerPendingRewards::Serve(MClaimAllPendingRewards::CMsg request,
                                                              PlayerRecords player) {
    // The lambda has its own copy of the request, so the owners can be moved into the reply below.
    // Expired entries are left out even if their owner is listed: they are claimed by id.
    Claim claim = co_await ClaimStashed(player, [request](const PendingRewardsData& entry) {
        return !entry.IsExpired() && engine::Contains(request.RewardOwnerIDs, *entry.OwnerID) &&
               entry.PendingReward.TrackingSource == request.RewardSource;
    });
    co_return MClaimAllPendingRewards::SMsg{.PendingRewardPIDsToRemove = std::move(claim.ids),
                                            .Results = std::move(claim.rewards),
                                            .RewardOwnerIDs = std::move(request.RewardOwnerIDs)};
}

// ---- For other parts of the server ----

engine::Async<void> DevServerPendingRewards::StashIt(PlayerRecords player, RecordList<PendingRewardsData> entries) {
    const auto stash = co_await player.LoadData<PendingRewardsData>();
    stash->AddRange(entries);
    // The client gets only the new entries, not the whole stash. The list is moved into the
    // message, so it must be added to the stash before.
    player.Send(MPendingRewardUpdate::SMsg{.Data = engine::ToJson(Stash(std::move(entries)))});
}

bool DevServerPendingRewards::RemoveExpiredRewards(Stash& stash) {
    // The number of erased entries becomes the result: true if there was at least one.
    return std::erase_if(stash.DataList, [](const Entry& entry) {
        if (!entry->IsExpired() || !entry->IsToBeRemoved()) return false;
        AnalyticsSystem::TrackItemExpired(entry->PendingReward);
        return true;
    });
}

bool DevServerPendingRewards::MergeExpiredRewards(Stash& stash) {
    bool any = false;
    for (const int type : {ZXObjectType::SoftCurrency, ZXObjectType::HardCurrency, ZXObjectType::SocialCurrency,
                           ZXObjectType::GachaTicket, ZXObjectType::GachaHidden})
        any |= MergeRewards(type, stash);
    return any;
}

// The merged reward keeps the id of the first one, and with it that row of the database.
bool DevServerPendingRewards::MergeRewards(int type, Stash& stash) {
    // For example, two expired rewards of 100 and 50 coins become one of 150. Rewards that can
    // still be claimed where they were earned stay separate, and so do those with a message, which
    // would be lost in the sum.
    const auto merged = NewRecord<PendingRewardsData>();
    RewardData sum = {.RewardType = type, .TrackingSource = RewardSourceType::Stash};
    const bool any = std::erase_if(stash.DataList, [&](const Entry& entry) {
        if (entry->PendingReward.RewardType != type || !entry->IsExpired() || entry->IsToBeRemoved() ||
            !entry->Message->empty())
            return false;
        if (merged->PID->empty()) merged->PID = *entry->PID;
        sum.Quantity += entry->PendingReward.Quantity;
        return true;
    });
    merged->SetPendingReward(sum);
    // If nothing matched, the sum is 0 and the empty record is dropped.
    if (sum.Quantity > 0) stash.Add(merged);
    return any;
}

}  // namespace game
