#pragma once
// Experience and levels, of players and of creatures, and the keys that come back with time. Client and server count
// with the same rules.

#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

class ContentMonsterData;
class MonsterData;
class UserData;
class UserKeyData;

namespace UtilityMethods {

// ---- Players ----

// Raises the level as often as it is enough for. At the highest level nothing changes any more.
void ApplyXPToUser(UserData& userData, int xpAmount);
// Of all levels that so much experience would reach. Ask before applying it.
std::vector<RewardData> GetLevelUpRewards(const UserData& userData, int xpAddition);

// For a bar that fills: what each level needs that it passes through. Of a creature the experience starts at 0.
std::vector<float> GetPlayerXPLevelsForXPAddition(int currentLevel, int currentXP, int xpAdded);
std::vector<float> GetMonsterXPLevelsForXPAddition(const MonsterData& data, int xpAdded);

// ---- Creatures ----

// What a creature needs at a level. Rarities count from 1. -1 when there is no such species.
int CalculateRequiredXP(unsigned pid, int level, int rarity, const ContentMonsterData* data = nullptr);

// ---- Keys ----

// Seconds from key to key at the player's level. A booster makes them fewer.
int GetKeyRechargeRate(const UserData& userData, bool isBoosted);

struct RechargedKeys {
    int accumulatedKeys = 0;
    double lastRechargeTime = 0;  // game time; what has passed towards the next key stays counted
};
// `rate`: seconds from key to key.
RechargedKeys CalculateAccumulatedKeys(const UserKeyData& keyData, const UserData& userData, int rate);

// Whether the player can open a battle.
bool HasKeys();

}  // namespace UtilityMethods
}  // namespace game
