#pragma once

#include "engine/data/enums.h"

namespace game {

// Who brings the advertisements that players watch for a reward.
DESCRIBED_ENUM(AdProvider, VideoNetwork, Google)

// Where in the game they are offered.
DESCRIBED_ENUM(AdPlacementID, Invalid = -1, BattleRewards, RuneGenerator, DailyGacha, DailySpin, DailyShopItem)

}  // namespace game
