#pragma once
// The server's side of the stash: rewards that the player has earned but not yet claimed. Until a reward expires, it is
// claimed where it was earned, for example on the screen of its quest. After that it shows up in the stash, until it is
// removed for good.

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

    // Adds rewards to the stash and tells the client.
    static engine::Async<void> StashIt(PlayerRecords player, RecordList<PendingRewardsData> pendingRewardList);

    // Both return whether anything has changed. Merging turns expired rewards of the same currency into one, except for
    // those with a message.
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
