#pragma once
// Rewards that change the player's records. The data layer makes one of each handler.

#include "core/base/listeners.h"
#include "data/layer/reward_receiver.h"

namespace game {

// Whatever he holds in some number: coins, stones, runes, tokens, tickets, trophies, boosters.
class CurrencyRewardHandler final
    : public ListenerHandlerComponent<
          IRewardHandler<RewardBooster, RewardSoftCurrency, RewardTrophy, RewardHardCurrency, RewardFactionToken,
                         RewardRaidTicket, RewardSeasonalBoost, RewardSeasonalSummon, RewardConsumable, RewardManaStone,
                         RewardRune, RewardEgg, RewardNewGachaTicket, RewardMonsterToken, RewardGachaTicket>> {
public:
    void OnRewardReceived(const RewardData& data) override;
};

// Experience and keys.
class PlayerRewardHandler final
    : public ListenerHandlerComponent<IRewardHandler<RewardPlayerXP, RewardKey, RewardKeyLimit>> {
public:
    void OnRewardReceived(const RewardData& data) override;
};

}  // namespace game
