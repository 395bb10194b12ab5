#pragma once
// The server's side of the stash: rewards that the player has earned and not yet taken. Until a reward expires, the
// screen that it belongs to claims it, a quest for example. After that it lies in the stash for everybody to see, and
// one day it is gone.

#include "data/messages/records.h"
#include "data/messages/rewards.h"
#include "data/records/pending_rewards_data.h"
#include "engine/base/cipher.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerPendingRewards final
    : public ServerClass<DevServerPendingRewards, MUserPendingRewards, MClaimPendingReward, MClaimAllPendingRewards> {
public:
    static std::string GetNewPID() { return engine::NewGuid(); }

    // Adds them and tells the client.
    static engine::Async<void> StashIt(PlayerRecords player, RecordList<PendingRewardsData> pendingRewardList);

    // Both tell whether anything has changed. Expired currencies of one kind can become one reward.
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
