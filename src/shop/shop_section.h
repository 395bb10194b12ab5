#pragma once

#include "engine/data/enums.h"

namespace game {

// The sections of the market. Links to the market can name one.
DESCRIBED_ENUM(ShopSection, None = -1, SoftCurrency, HardCurrency, DailyStore, Bundles, Gacha, Faction, Fuel, Eggs,
               DailySpin, Keys, WildTokens)

}  // namespace game
