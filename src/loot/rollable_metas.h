#pragma once
// Tags on objects of the game's loot tables.

#include "content/types/vocabulary.h"
#include "loot/rollable_object.h"

namespace game {

// The rarity under which screens list the object's chance.
class PercentageChanceMeta final : public RollableMetaDataBase {
public:
    ContentRarity Rarity{};
    DESCRIBE(PercentageChanceMeta, base(RollableMetaDataBase), fields(Rarity))
};

// A price of the object in the daily shop. If there are two, Offer::Add (data/rules/shop_utilities.cpp) chooses one.
class DailyStoreItemRollableMetaData final : public RollableMetaDataBase {
public:
    int CostType = 0;  // a ZXObjectType
    int CostValue = 0;
    DESCRIBE(DailyStoreItemRollableMetaData, base(RollableMetaDataBase), fields(CostType, CostValue))
};

// If the object is drawn, the battle's chest is a lucky one. Has no effect in tables for the first win.
class LuckyChestRollableMetaData final : public RollableMetaDataBase {
    DESCRIBE(LuckyChestRollableMetaData, base(RollableMetaDataBase))
};

}  // namespace game
