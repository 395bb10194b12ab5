/*
 * Passes each reward to the handlers registered for its type, and can first merge rewards into
 * sums. Handlers are kept in an array indexed by type, and ApplyReward raises the event at that
 * index. Merging marks the rewards that went into a sum, and ApplyReward skips those, so a list
 * that holds both the parts and their sum is counted once.
 */
#include "data/layer/reward_receiver.h"

#include "engine/base/contains.h"
#include "engine/base/log.h"

namespace game {

SYSTEM(RewardReceiver)

// ---- Handlers ----

void RewardReceiver::RegisterRewardListener(int type, IHandlerBaseRewards* handler) {
    // An invalid type throws here, because at() checks the index.
    RemoveRewardListener(type, handler);  // so that a handler is never registered twice
    RewardHandlers.at(size_t(type)).Add(handler, &IHandlerBaseRewards::OnRewardReceived);
}
void RewardReceiver::RemoveRewardListener(int type, IHandlerBaseRewards* handler) {
    RewardHandlers.at(size_t(type)).Remove(handler, &IHandlerBaseRewards::OnRewardReceived);
}

void RewardReceiver::ApplyRewards(const std::vector<RewardData>& rewards) {
    for (const RewardData& reward : rewards) ApplyReward(reward);
}

void RewardReceiver::ApplyReward(const RewardData& reward) {
    if (reward.HasBeenMerged || reward.RewardType == ZXObjectType::Ignore || IsNull()) return;
    const bool is_money =
        reward.RewardType == ZXObjectType::SoftCurrency || reward.RewardType == ZXObjectType::HardCurrency;
    // The missing source is only logged; the reward is still applied.
    if (is_money && reward.TrackingSource == RewardSourceType::Invalid)
        engine::LogError("Tracking reward source empty for soft or hard currency");
    Instance()->BroadcastReward(reward);
}

void RewardReceiver::BroadcastReward(const RewardData& reward) const {
    // A negative type becomes a huge number when cast to size_t, so this one comparison rejects it
    // too.
    if (size_t(reward.RewardType) < RewardHandlers.size()) RewardHandlers[size_t(reward.RewardType)].Raise(reward);
}

// ---- Merging ----

namespace {

// The sum keeps the first source that is known.
void Add(RewardData& sum, RewardData& reward) {
    sum.Quantity += reward.Quantity;
    if (sum.TrackingSource == RewardSourceType::Invalid) sum.TrackingSource = reward.TrackingSource;
    if (sum.TrackingSourceData.empty()) sum.TrackingSourceData = reward.TrackingSourceData;
    reward.HasBeenMerged = true;
}

template <class T>
void AddUnique(std::vector<T>& list, T value) {
    if (!engine::Contains(list, value)) list.push_back(value);
}

}  // namespace

// Rewards of 5 and 10 are marked as merged, and a new one of 15 is appended. The sum is appended
// after the loop because push_back could invalidate the references in it. If the sum is 0 or less,
// the parts stay marked and nothing replaces them.
void RewardReceiver::MergeRewards(int type, std::vector<RewardData>& rewards) {
    RewardData sum = {.RewardType = type};
    for (RewardData& reward : rewards) {
        if (reward.RewardType != type || reward.HasBeenMerged) continue;
        Add(sum, reward);
        // The last reward decides the booster, whereas the first known source is kept.
        sum.AppliedBoosterType = reward.AppliedBoosterType;
    }
    if (sum.Quantity > 0) rewards.push_back(sum);
}

void RewardReceiver::MergeRewardsPerObjectID(int type, unsigned objectID, std::vector<RewardData>& rewards) {
    RewardData sum = {.RewardType = type, .ObjectId = objectID};
    for (RewardData& reward : rewards) {
        if (reward.RewardType != type || reward.ObjectId != objectID || reward.HasBeenMerged) continue;
        Add(sum, reward);
        sum.RewardMetaData = reward.RewardMetaData;
        sum.RemovalTime = reward.RemovalTime;
        sum.RemovalSpan = reward.RemovalSpan;
    }
    if (sum.Quantity > 0) rewards.push_back(sum);
}

std::vector<RewardData> RewardReceiver::MergeRewardsByObjectID(std::vector<RewardData> rewards, int rewardTypeToMerge) {
    const auto drop_merged = [&] { std::erase_if(rewards, [](const auto& reward) { return reward.HasBeenMerged; }); };
    drop_merged();
    std::vector<int> types;
    std::vector<unsigned> ids;
    // Types and ids are collected first, because merging appends to the list.
    for (const RewardData& reward : rewards) {
        if (rewardTypeToMerge != ZXObjectType::Ignore && reward.RewardType != rewardTypeToMerge) continue;
        AddUnique(types, reward.RewardType);
        AddUnique(ids, reward.ObjectId);
    }
    // Tries each type with each id. A pair that doesn't occur has a sum of 0 and adds nothing.
    // Quantities of 2 and 3 for id 7 and 1 for id 9 become 5 and 1.
    for (const int type : types)
        for (const unsigned id : ids) MergeRewardsPerObjectID(type, id, rewards);
    drop_merged();
    return rewards;
}

}  // namespace game
