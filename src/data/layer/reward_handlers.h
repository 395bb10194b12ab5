#pragma once
// Handlers that apply rewards to the player's records. The data layer creates one of each.

#include "core/base/listeners.h"
#include "data/layer/reward_receiver.h"

namespace game {

class CurrencyRewardHandler final
    : public ListenerHandlerComponent<
          IRewardHandler<RewardBooster, RewardSoftCurrency, RewardTrophy, RewardHardCurrency, RewardFactionToken,
                         RewardRaidTicket, RewardSeasonalBoost, RewardSeasonalSummon, RewardConsumable, RewardManaStone,
                         RewardRune, RewardEgg, RewardNewGachaTicket, RewardMonsterToken, RewardGachaTicket>> {
public:
    void OnRewardReceived(const RewardData& data) override;
};

class PlayerRewardHandler final
    : public ListenerHandlerComponent<IRewardHandler<RewardPlayerXP, RewardKey, RewardKeyLimit>> {
public:
    void OnRewardReceived(const RewardData& data) override;
};

}  // namespace game
