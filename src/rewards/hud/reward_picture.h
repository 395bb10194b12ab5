#pragma once
// The picture of a reward for places that don't show a whole card, and how much of it the player has.

#include "engine/draw/sprite.h"

namespace game {

class ContentMonsterData;
struct RewardData;

engine::Sprite PictureOfReward(const RewardData& reward, int amount = 1);  // larger amounts may have another picture
unsigned IconItemOfReward(const RewardData& reward);  // the id under which CurrencyIconTable has its icon
const ContentMonsterData* MonsterOfReward(const RewardData& reward);  // null if it contains none
int RarityOfReward(const RewardData& reward);  // 0 to 4; 0 for an item that isn't in the catalogue
// Returns how many the player has. For creatures, keys, experience and stamina, returns the reward's quantity instead.
int HeldOfReward(const RewardData& reward);

}  // namespace game
