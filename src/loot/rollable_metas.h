#pragma once
// Tags on objects of the game's loot tables.

#include "content/types/vocabulary.h"
#include "loot/rollable_object.h"

namespace game {

// The rarity under which screens list its chance.
class PercentageChanceMeta final : public RollableMetaDataBase {
public:
    ContentRarity Rarity{};
    DESCRIBE(PercentageChanceMeta, base(RollableMetaDataBase), fields(Rarity))
};

// What it costs in the daily shop.
class DailyStoreItemRollableMetaData final : public RollableMetaDataBase {
public:
    int CostType = 0;  // a ZXObjectType
    int CostValue = 0;
    DESCRIBE(DailyStoreItemRollableMetaData, base(RollableMetaDataBase), fields(CostType, CostValue))
};

// Drawing it makes the chest of a battle a lucky one.
class LuckyChestRollableMetaData final : public RollableMetaDataBase {
    DESCRIBE(LuckyChestRollableMetaData, base(RollableMetaDataBase))
};

// Says why something can drop only today, or only at this battle. Its card shows the text when it is tapped.
class ReasonRollableMetaData final : public RollableMetaDataBase {
public:
    std::string Text;  // its id
    DESCRIBE(ReasonRollableMetaData, base(RollableMetaDataBase), fields(Text))
};

}  // namespace game
