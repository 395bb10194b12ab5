/*
 * Turns a reward definition into actual rewards. GetRewards parses the text or rolls the table,
 * depending on RewardType, and then sets the expiry of whatever came out, so both ways follow the
 * same expiry rules. Tables come from the manager that the caller names or, without one, from a
 * search through a fixed list of managers.
 */
#include "loot/reward_container.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/reward_strings.h"
#include "loot/rollable_managers.h"
#include "online/clock/timer_manager.h"

namespace game {

std::vector<RewardData> RewardContainer::GetRewards(const RollArguments& roll, const RollableManager* manager) const {
    std::vector<RewardData> rewards;
    if (RewardType == game::RewardType::RewardString) {
        // Don't cache the parsed rewards: some are left out for some players, such as tokens of a house.
        rewards = UtilityMethods::GetRewardsFromString(Reward, roll.rewardSource, roll.rewardSourceData);
    } else if (RewardType == game::RewardType::Rollable) {
        rewards = UtilityMethods::GetRewardsFromRollableTable(Table(manager).get(), roll).Rewards;
    }
    ApplyExpiryTimes(rewards, expiryOverrideData);
    return rewards;
}

std::vector<RewardData> RewardContainer::GetRewards(RewardSourceType rewardSource,
                                                    const std::string& rewardSourceData) const {
    // The other roll arguments keep their defaults, and without a manager the table is searched
    // for in all the listed ones.
    return GetRewards({.rewardSource = rewardSource, .rewardSourceData = rewardSourceData});
}

std::string RewardContainer::GetChestName(const RollableManager* manager) const {
    if (RewardType == game::RewardType::RewardString) return RewardChest;
    const auto table = RewardType == game::RewardType::Rollable ? Table(manager) : nullptr;
    return table ? UtilityMethods::GetChestNameFromRollableTable(*table) : "";
}

void RewardContainer::ApplyExpiryTimes(std::vector<RewardData>& rewards,
                                       const std::optional<ExpiryOverrideData>& override) {
    for (RewardData& reward : rewards) {
        // An override wins over the setting for the kind, even if it says that the reward can't
        // expire. With neither, the default rule applies, and its CanExpire is false.
        ExpiryOverrideData rule = override.value_or(ExpiryOverrideData());
        const auto* usual = Global::GConfig->CurrencyExpireConfigs.Find(reward.RewardType);
        if (!override && usual) rule = {usual->CanExpire, usual->ExpiryTime};
        // RemovalTime is the start of the period and RemovalSpan its length: an ExpiryTime of
        // 86400 gives the current time and 86400. The start comes from the real clock, not from
        // LootTime, so a long battle doesn't shorten the period. Without expiry both become 0,
        // whatever they held before.
        reward.RemovalTime = rule.CanExpire ? TimerManager::GetTime() : 0;
        reward.RemovalSpan = rule.CanExpire ? rule.ExpiryTime : 0;
    }
}

std::shared_ptr<RollableTable> RewardContainer::FindRollableTable(const std::string& tableID) {
    const RollableManager* managers[] = {
        TeamBuildingRollableManager::Instance(),     BattleRewardsRollableManager::Instance(),
        DailySpinRewardsRollableManager::Instance(), EggHatchingRollableManager::Instance(),
        GachaRewardsRollableManager::Instance(),     GeneratorRollableManager::Instance(),
        MonthlyBundlesRollableManager::Instance(),   ObjectivesRollableManager::Instance(),
        SeasonalEventRollableManager::Instance(),    ShopDailyItemsRollableManager::Instance()};
    // The order decides if two managers have a table of the same name: the first in the list wins.
    for (const RollableManager* manager : managers)
        if (auto table = manager->GetTable(tableID)) return table;
    return nullptr;
}

std::shared_ptr<RollableTable> RewardContainer::Table(const RollableManager* manager) const {
    // A given manager is the only one asked. If it lacks the table, the result is null and the
    // others aren't searched.
    return manager ? manager->GetTable(Reward) : FindRollableTable(Reward);
}

}  // namespace game
