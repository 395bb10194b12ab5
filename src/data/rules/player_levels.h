#pragma once
// Experience and levels of players and creatures, and how keys recharge. Client and server use the same rules.

#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

class ContentMonsterData;
class MonsterData;
class UserData;
class UserKeyData;

namespace UtilityMethods {

// ---- Players ----

// Adds experience, and raises the level as often as it suffices. No-op at the highest level.
void ApplyXPToUser(UserData& userData, int xpAmount);
// Returns the rewards of all levels that `xpAddition` would reach. Call this before ApplyXPToUser.
std::vector<RewardData> GetLevelUpRewards(const UserData& userData, int xpAddition);

// For a progress bar: the experience needed for each level reached, and for the next. A creature's bar starts at 0.
std::vector<float> GetPlayerXPLevelsForXPAddition(int currentLevel, int currentXP, int xpAdded);
std::vector<float> GetMonsterXPLevelsForXPAddition(const MonsterData& data, int xpAdded);

// ---- Creatures ----

// Returns the experience that a creature needs for its next level; -1 for an unknown species. Rarities count from 1.
int CalculateRequiredXP(unsigned pid, int level, int rarity, const ContentMonsterData* data = nullptr);

// ---- Keys ----

// Returns the seconds between two recharges at the player's level. A booster shortens them.
int GetKeyRechargeRate(const UserData& userData, bool isBoosted);

struct RechargedKeys {
    int accumulatedKeys = 0;
    double lastRechargeTime = 0;  // when the next key began to recharge; server time
};
// `rate`: seconds between two recharges.
RechargedKeys CalculateAccumulatedKeys(const UserKeyData& keyData, const UserData& userData, int rate);

// Whether the player can open the chest of a battle, with a key or with a booster.
bool HasKeys();

}  // namespace UtilityMethods
}  // namespace game
