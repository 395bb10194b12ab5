#pragma once
// The server's side of the stash: rewards that the player has earned but not yet claimed. Until a reward expires, it is
// claimed where it was earned, for example on the screen of its quest. After that it shows up in the stash. Only
// rewards with a time limit are removed from there.

#include "data/messages/records.h"
#include "data/messages/rewards.h"
#include "data/records/pending_rewards_data.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerPendingRewards final
    : public ServerClass<DevServerPendingRewards, MUserPendingRewards, MClaimPendingReward, MClaimAllPendingRewards> {
public:
    static std::string GetNewPID() { return PendingRewardsData::NewPID(); }

    // Adds rewards to the stash and tells the client.
    static engine::Async<void> StashIt(PlayerRecords player, RecordList<PendingRewardsData> pendingRewardList);

    // Both return whether anything has changed. The first removes rewards whose time in the stash is over. The second
    // merges all coins in the stash into one reward, likewise gems and some older currencies. Rewards with a message
    // aren't merged.
    using Stash = SerialisableDataList<PendingRewardsData>;
    static bool RemoveExpiredRewards(Stash& stash);
    static bool MergeExpiredRewards(Stash& stash);

    DESCRIBE(DevServerPendingRewards)

private:
    Reply<MUserPendingRewards> Serve(MUserPendingRewards::CMsg request, PlayerRecords player) override;
    Reply<MClaimPendingReward> Serve(MClaimPendingReward::CMsg request, PlayerRecords player) override;
    Reply<MClaimAllPendingRewards> Serve(MClaimAllPendingRewards::CMsg request, PlayerRecords player) override;

    static bool MergeRewards(int type, Stash& stash);
};

}  // namespace game
