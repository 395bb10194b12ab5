#pragma once
// The lasting modifiers of one type on one recipient. Whenever their phase comes, such as the start of a turn or a hit,
// the active ones act. Then the lifetimes of all go down by one, except for those that last the whole battle.

#include <memory>
#include <vector>

#include "combat/effects/combat_modifier.h"

namespace game {

class CombatModifierStackBase {
public:
    using List = std::vector<std::shared_ptr<ICombatModifierBase>>;

    // Returns a new stack of the kind that the modifier asks for, with the modifier in it. Null if its StackType is
    // Invalid.
    static std::shared_ptr<CombatModifierStackBase> Make(std::shared_ptr<ICombatModifierBase> modifier);
    virtual ~CombatModifierStackBase() = default;

    const List& Modifiers() const { return ModifiersList; }  // the active one with the highest value first
    virtual void GetCurrentActiveModifiers(List& list) const = 0;

    void AddModifier(std::shared_ptr<ICombatModifierBase> modifier);
    void SortStack();
    void ApplyStack();
    void ClearStack(bool includePersistent, bool removeModifierEffects);
    void RemoveModifiers(bool includePersistent);  // undoes the modifiers' last changes, but keeps them in the stack
    void End(const List& ended);  // removes those of `ended` that are in this stack, and undoes their last changes

protected:
    virtual void SortStackInternal() {}

    List ModifiersList;  // a modifier that acts may change this list, so loop over a copy
    ModifierType StoredModifierType = ModifierType::Invalid;
    engine::Ref<IComModifierRecipientBase> StackOwner;

private:
    bool Holds(const ICombatModifierBase& modifier) const;
    void ReportDepleted();
};

// Only the active modifier with the highest value acts.
class CombatModifierStackHighest final : public CombatModifierStackBase {
public:
    void GetCurrentActiveModifiers(List& list) const override;

protected:
    void SortStackInternal() override;
};

class CombatModifierStackAll final : public CombatModifierStackBase {
public:
    void GetCurrentActiveModifiers(List& list) const override;
};

}  // namespace game
