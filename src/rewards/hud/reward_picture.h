#pragma once
// What stands for a reward wherever only a picture of it is shown, and how much of it the player has.

#include "engine/draw/sprite.h"

namespace game {

class ContentMonsterData;
struct RewardData;

engine::Sprite PictureOfReward(const RewardData& reward, int amount = 1);  // more of something may look like more
unsigned IconItemOfReward(const RewardData& reward);  // by which the table of icons tells it from others of its kind
const ContentMonsterData* CreatureOfReward(const RewardData& reward);  // null when it brings none
int RarityOfReward(const RewardData& reward);  // 0 to 4; what the catalogue doesn't know any more is plain
int HeldOfReward(const RewardData& reward);    // how many the player has; of experience and the like: how much he got

}  // namespace game
