#pragma once

#include "engine/data/enums.h"

namespace game {

// The networks that provide advertisements, which players watch for a reward.
DESCRIBED_ENUM(AdProvider, VideoNetwork, Google)

DESCRIBED_ENUM(AdPlacementID, Invalid = -1, BattleRewards, RuneGenerator, DailyGacha, DailySpin, DailyShopItem)

}  // namespace game
