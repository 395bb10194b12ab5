// Around a battle: standing up again for gems, what the player takes along, and more rewards for watching an ad.

#include <algorithm>

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "data/records/user_currency_data.h"
#include "data/util/object_type.h"
#include "data/util/stats.h"
#include "engine/base/contains.h"
#include "server/battle/dev_server_battle.h"
#include "server/battle/won_battle.h"
#include "server/core/dev_server_rewards.h"

namespace game {

using Kind = ZXObjectType;

Reply<MReviveAttempt> DevServerBattle::Serve(MReviveAttempt::CMsg, PlayerRecords player) {
    const int cost = Global::GConfig->ReviveCost;
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    if (purse->HardCurrency < cost) throw Refusal(ErrorType::InsufficientCurrency);
    co_return MReviveAttempt::SMsg{
        .Results = {co_await DevServerRewards::ApplyReward(
            player,
            {.RewardType = Kind::HardCurrency, .Quantity = -cost, .TrackingSource = RewardSourceType::Revive})}};
}

Reply<MEquippedConsumables> DevServerBattle::Serve(MEquippedConsumables::CMsg request, PlayerRecords player) {
    (co_await player.LoadData<UserData>())->EquippedConsumables = request.ConsumablePIDs;
}

namespace {

// Only some kinds come from ads; tokens always do, unless the battle has given one already.
void KeepWhatAdsGive(Rewards& rewards, bool tokens) {
    const std::vector<std::string>& kinds = Global::GConfig->AdEffectedRewardTypes;
    std::erase_if(rewards, [&](const RewardData& reward) {
        return reward.RewardType != Kind::MonsterToken && !engine::Contains(kinds, Kind::ToString(reward.RewardType));
    });
    if (const RewardData* token = tokens ? nullptr : FindReward(rewards, Kind::MonsterToken))
        rewards.erase(rewards.begin() + (token - rewards.data()));
}

}  // namespace

// A seed is good for one ad.
Reply<MBattleRewardAd> DevServerBattle::Serve(MBattleRewardAd::CMsg request, PlayerRecords player) {
    co_await engine::Until(WonBattle::TablesAreLoaded);
    const int seed = GetCachedBattleRewardSeed(request.UserID, true);
    if (seed < 0) {
        engine::LogError("no reward seed for this user!");
        co_return MBattleRewardAd::SMsg{};
    }
    Rewards rewards;
    if (const auto entry = BattlesDataTable::Instance()->GetEntry(request.BattleID)) {
        const WonBattle battle(entry, request.DifficultyTier, request.UserDisplayedRating,
                               co_await player.LoadData<UserData>());
        engine::Random chance(seed);
        rewards = UtilityMethods::GetRewardsFromBattleRollableTable(battle.CommonTable(),
                                                                    battle.HowToRoll(RewardSourceType::Battle, &chance))
                      .Rewards;
        if (RewardData* stones = request.CanDoubleManaStone ? FindReward(rewards, Kind::ManaStone) : nullptr)
            stones->Quantity *= 2;
        KeepWhatAdsGive(rewards, request.CanGetMonsterToken);
    }
    player.AfterPush([user = request.UserID] { Stats::LogStat(user, StatType::AddWatched, 1); });
    co_return MBattleRewardAd::SMsg{
        .BattleAdRewards = co_await DevServerRewards::ApplyRewards(player, std::move(rewards)), .Success = true};
}

}  // namespace game
