#pragma once

#include "engine/data/enums.h"

namespace game {

// The shelves of the market. Whoever leads there names one.
DESCRIBED_ENUM(ShopSection, None = -1, SoftCurrency, HardCurrency, DailyStore, Bundles, Gacha, Faction, Fuel, Eggs,
               DailySpin, Keys, WildTokens)

}  // namespace game
