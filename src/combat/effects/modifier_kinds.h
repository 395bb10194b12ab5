#pragma once
// The kinds of modifiers: what each of them does to a creature or to the board.

#include <memory>

#include "content/types/modifier_type.h"

namespace game {

class ICombatModifierBase;
struct CombatModifierInstanceData;

// By the row of its type, which must be there.
std::unique_ptr<ICombatModifierBase> MakeModifier(const CombatModifierInstanceData& record);

// It acts on the board; all others on creatures.
bool IsBoardModifier(ModifierType type);

}  // namespace game
