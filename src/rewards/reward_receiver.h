#pragma once
// Hands every reward to the systems that know what to do with its kind.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "rewards/reward_data.h"

namespace game {

class RewardReceiver final : public MonoSingleton<RewardReceiver> {
public:
    void RegisterTypes() {}  // before the first reward

    static void ApplyReward(const RewardData& reward) { NOT_BUILT("rewards aren't applied"); }

    DESCRIBE(RewardReceiver)
};

// Take the rewards that change the player's records. The data layer makes one of each.
class CurrencyRewardHandler final : public engine::Component {};
class PlayerRewardHandler final : public engine::Component {};

}  // namespace game
