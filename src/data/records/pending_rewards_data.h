#pragma once
// A reward that the player hasn't received yet. Until it expires, it waits where they won it, for example at a quest;
// after that, in the stash.

#include "content/catalogue/reward_data.h"
#include "core/record/data_object.h"

namespace game {

class PendingRewardsData final : public ListDataObject<PendingRewardsData> {
public:
    Property<std::string> PID{this, "PID"};
    Property<unsigned> OwnerID{this, "OwnerID"};     // PID of what gave it, a quest for example; 0: none
    Property<std::string> Message{this, "Message"};  // a text or the id of one
    RewardData PendingReward;

    // After a restart, the stash is sorted by these ids. They come from the shared generator, which trials seed:
    // otherwise a simulated player would find another order in each run, and play differently from there on.
    static std::string NewPID();

    void SetPendingReward(RewardData data) {  // without telling observers
        PendingReward = std::move(data);
        SetDirty();
    }
    bool IsExpired() const { return PendingReward.IsExpired(); }
    bool IsToBeRemoved() const { return PendingReward.IsToBeRemoved(); }

    std::string DBKey() const override { return PID; }
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;

    DESCRIBE(PendingRewardsData, required(PID, "_PID"), required(OwnerID, "_OwnerID"), stored(Message, "_Message"),
             required(PendingReward))
};

}  // namespace game
