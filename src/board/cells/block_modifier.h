#pragma once
// Effects of the fight that act on the board: some blocks fall more often, or count for more; or the whole board
// changes at once.

#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_modifier.h"

namespace game {

class BlockModifier : public CombatModifierBaseGeneric<DropCollectionSystem> {
public:
    using CombatModifierBaseGeneric::CombatModifierBaseGeneric;

protected:
    // Chances and strengths are added as they are, also those in per cent; values of another kind do nothing.
    bool IsPlainValue() const {
        return ValueType == ModifierValueType::Number || ValueType == ModifierValueType::Percentage;
    }
};

}  // namespace game
