#pragma once
// The kinds of modifiers. What each does to a creature is in modifier_kinds.cpp; those for the board are in
// board/cells/block_modifier.h.

#include <memory>

#include "content/types/modifier_type.h"

namespace game {

class ICombatModifierBase;
struct CombatModifierInstanceData;

// Creates the modifier for a record, whose BaseData must not be null.
std::unique_ptr<ICombatModifierBase> MakeModifier(const CombatModifierInstanceData& record);

// Whether modifiers of this type act on the board rather than on creatures.
bool IsBoardModifier(ModifierType type);

}  // namespace game
