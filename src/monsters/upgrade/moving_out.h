#pragma once
// What the player reads about creatures that leave for good.

#include <memory>
#include <vector>

#include "engine/ui/text.h"

namespace game {

class MonsterData;
struct RewardData;

// Names the leaving creature that is the greatest loss. Hides the text if that creature would be easy to replace.
void NameGreatestLoss(const engine::Ref<engine::Text>& text, const std::vector<std::shared_ptr<MonsterData>>& leaving,
                      const char* words = "LOC_UPGRADE_SURE_RARE");

// Tells the player that the runes of creatures that have left are in the bag. Does nothing if `returned` has no runes.
void SayRunesStayed(const std::vector<RewardData>& returned);

}  // namespace game
