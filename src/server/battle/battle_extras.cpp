// Requests around a battle: a revival for gems, the items that the player takes along, and rewards for an ad.

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_currency_data.h"
#include "data/rules/shop_rules.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "loot/loot_time.h"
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

// Gives the common rewards of the last battle again, but only the kinds that ads double. If the battle gave no token,
// the ad may still give one. The seed is deleted, so there is only one ad for each battle.
Reply<MBattleRewardAd> DevServerBattle::Serve(MBattleRewardAd::CMsg request, PlayerRecords player) {
    co_await engine::Until(WonBattle::TablesAreLoaded);
    const int seed = GetCachedBattleRewardSeed(request.UserID, true);
    if (seed < 0) {
        engine::LogError("no reward seed for this user!");
        co_return MBattleRewardAd::SMsg{};
    }
    Rewards rewards = std::exchange(last_spoils_[request.UserID], {});
    const std::vector<std::string>& kinds = Global::GConfig->AdEffectedRewardTypes;
    std::erase_if(rewards, [&](const RewardData& reward) {
        return reward.RewardType == Kind::MonsterToken || !engine::Contains(kinds, Kind::ToString(reward.RewardType));
    });
    const auto entry = BattlesDataTable::Instance()->GetEntry(request.BattleID);
    if (entry && request.CanGetMonsterToken) {
        const WonBattle battle(entry, request.DifficultyTier, request.UserDisplayedRating,
                               co_await player.LoadData<UserData>());
        const LootTime then(begun_[request.UserID]);
        engine::Random chance(seed);
        Rewards more = UtilityMethods::GetRewardsFromBattleRollableTable(
                           battle.CommonTable(), battle.HowToRoll(RewardSourceType::Battle, &chance))
                           .Rewards;
        if (const RewardData* token = FindReward(more, Kind::MonsterToken); token && battle.GivesToken(*token))
            rewards.push_back(*token);
    }
    player.AfterPush([user = request.UserID] { Stats::LogStat(user, StatType::AddWatched, 1); });
    co_return MBattleRewardAd::SMsg{
        .BattleAdRewards = co_await DevServerRewards::ApplyRewards(player, std::move(rewards)), .Success = true};
}

}  // namespace game
