/*
 * Turns experience into levels and elapsed time into keys, using the player levels table and the
 * global config. Experience is held as progress within the current level, so each function that
 * spends it takes off one requirement after another while the rest still covers the next. Only
 * ApplyXPToUser changes the user; the others return what they work out. The interval from
 * GetKeyRechargeRate is the rate that CalculateAccumulatedKeys divides the elapsed time by.
 */
#include "data/rules/player_levels.h"

#include <algorithm>
#include <cmath>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/player_levels_data_table.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/reward_strings.h"
#include "data/rules/shop_rules.h"
#include "engine/base/number.h"
#include "online/clock/timer_manager.h"

namespace game::UtilityMethods {
namespace {

const PlayerLevelsDataTableEntry& LevelRow(int level) {
    if (const auto* row = PlayerLevelsDataTable::Instance()->Nearest(level)) return *row;
    throw std::out_of_range("There are no player levels");
}

int RequiredXP(int level) {
    return LevelRow(level).RequiredXP;
}

int MaxLevel() {
    return Global::GConfig->MaxPlayerLevel;
}

}  // namespace

void ApplyXPToUser(UserData& userData, int xpAmount) {
    if (userData.IsMaxPlayerLevel()) return;
    int xp = userData.xp + xpAmount;
    while (!userData.IsMaxPlayerLevel()) {
        userData.xp = xp;
        userData.rxp = RequiredXP(userData.lvl + 1);
        if (userData.rxp > xp) return;
        // The rest counts towards the following level. With requirements of 100 and 150, 80 held
        // and 200 added, 280 becomes 180, then 30, two levels up.
        xp -= userData.rxp;
        userData.lvl += 1;
    }
    // Reached only when this call arrives at the highest level; experience beyond it is dropped.
    userData.xp = 0;
    userData.rxp = 1;
}

std::vector<RewardData> GetLevelUpRewards(const UserData& userData, int xpAddition) {
    std::vector<RewardData> rewards;
    int level = userData.lvl;
    int xp = userData.xp + xpAddition;
    // Repeats the steps of ApplyXPToUser on copies. It starts from the stored level and progress,
    // so after ApplyXPToUser it would count from the wrong place.
    while (level < MaxLevel() && xp >= RequiredXP(level + 1)) {
        xp -= RequiredXP(++level);
        std::ranges::move(GetRewardsFromString(LevelRow(level).Rewards, RewardSourceType::LevelUp),
                          std::back_inserter(rewards));
    }
    return rewards;
}

std::vector<float> GetPlayerXPLevelsForXPAddition(int currentLevel, int currentXP, int xpAdded) {
    if (currentLevel >= MaxLevel()) return {0};
    std::vector<float> levels;
    int xp = currentXP + xpAdded;
    for (int level = currentLevel + 1;; ++level) {
        const int required = RequiredXP(level);
        levels.push_back(float(required));
        if (required > xp || level >= MaxLevel()) return levels;
        xp -= required;
    }
}

std::vector<float> GetMonsterXPLevelsForXPAddition(const MonsterData& data, int xpAdded) {
    std::vector<float> levels;
    for (int level = data.Level;; ++level) {
        // CalculateRequiredXP counts rarities from 1, hence the + 1. An unknown species yields -1,
        // which ends the loop with an empty list.
        const int required = CalculateRequiredXP(data.TID, level, int(*data.Rarity) + 1);
        if (required <= 0) return levels;  // such levels use up no XP, so the loop would never end
        levels.push_back(float(required));
        if (required > xpAdded) return levels;
        xpAdded -= required;
    }
}

int CalculateRequiredXP(unsigned pid, int level, int rarity, const ContentMonsterData* data) {
    if (!data) data = ContentLayer::GetDataObject<ContentMonsterData>(pid);
    if (!data) return -1;
    const GlobalConfig& config = *Global::GConfig;
    const int place = std::clamp(rarity, config.RarityMin, config.RarityMax) - 1;
    // Grows with the sum 1 + 2 + ... + level: at level 4, a base of 20 and a factor of 1.5, (16 +
    // 4) * 0.5 * 20 * 1.5 = 300.
    return engine::FloorToInt(float(level * level + level) * 0.5f * data->BaseRequiredXP *
                              config.XPRarityFactors.at(size_t(place)));
}

int GetKeyRechargeRate(const UserData& userData, bool isBoosted) {
    const int rate =
        engine::ToInt(Global::GConfig->KeyRegenMod.GetValue(userData) * float(LevelRow(userData.lvl).KeyRechargeRate));
    if (!isBoosted) return rate;
    return engine::CeilToInt(GetActivateBoosterEffectValue(BoosterType::KeysRefillTime2x) * float(rate));
}

RechargedKeys CalculateAccumulatedKeys(const UserKeyData& keyData, const UserData& userData, int rate) {
    rate = std::max(rate, 1);
    const double now = TimerManager::GetTime();
    const double elapsed = keyData.lkrt >= 1 ? now - double(keyData.lkrt) : 0;
    const auto intervals = engine::FloorToInt<std::int64_t>(elapsed / rate);
    const int capacity = Global::GConfig->KeyCapacity.GetValue(userData);

    // Keeps the part of an interval that has already passed. With a rate of 600 and 1500 seconds
    // elapsed, two intervals are complete and the next began 300 seconds ago.
    RechargedKeys keys{keyData.keys, now - std::fmod(elapsed, rate)};
    if (intervals > 0 && keys.accumulatedKeys < capacity) {
        const std::int64_t recharged = keys.accumulatedKeys + LevelRow(userData.lvl).KeyRechargeAmount * intervals;
        // The check above ensures that the lower bound is below the capacity, as std::clamp needs.
        // A count already at or over the capacity stays as it is.
        keys.accumulatedKeys = int(std::clamp<std::int64_t>(recharged, keys.accumulatedKeys, capacity));
    }
    return keys;
}

bool HasKeys() {
    const DataLayer& data = *DataLayer::Instance();
    return data.UserBoosterData->IsBoosterActivated(BoosterType::EndlessKeys) || data.UserKeyData->keys > 0;
}

}  // namespace game::UtilityMethods
