#pragma once
// A condition of a modifier: it acts only while all of them hold.

#include "combat/modifier_type.h"

namespace game {

class ICombatModifierBase;

class CombatModifierMatchBase {
public:
    CombatModifierMatchBase(ICombatModifierBase& owner, game::ModifierMatchType type, game::ModifierMatchScope scope,
                            game::ModifierMatchOperator op)
        : OwningModifier(owner), ModifierMatchType(type), ModifierMatchScope(scope), ModifierMatchOperator(op) {}
    virtual ~CombatModifierMatchBase() = default;

    virtual void CacheRecipient() = 0;
    virtual bool ModifierMatchPassed() = 0;
    virtual void UpdateMatchValue() {}

    ICombatModifierBase& OwningModifier;
    game::ModifierMatchType ModifierMatchType;
    game::ModifierMatchScope ModifierMatchScope;
    game::ModifierMatchOperator ModifierMatchOperator;
};

}  // namespace game
