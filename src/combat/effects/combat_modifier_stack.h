#pragma once
// The lasting modifiers of one kind on one recipient. Each time that their moment of a turn comes round, those act that
// may, and all of them get a turn older.

#include <memory>
#include <vector>

#include "combat/effects/combat_modifier.h"

namespace game {

class CombatModifierStackBase {
public:
    using List = std::vector<std::shared_ptr<ICombatModifierBase>>;

    // The kind of stack that the modifier asks for, with the modifier in it. Null when it doesn't stack.
    static std::shared_ptr<CombatModifierStackBase> Make(std::shared_ptr<ICombatModifierBase> modifier);
    virtual ~CombatModifierStackBase() = default;

    const List& Modifiers() const { return ModifiersList; }  // the strongest active one first
    virtual void GetCurrentActiveModifiers(List& list) const = 0;

    void AddModifier(std::shared_ptr<ICombatModifierBase> modifier);
    void SortStack();
    void ApplyStack();
    void ClearStack(bool includePersistent, bool removeModifierEffects);
    void RemoveModifiers(bool includePersistent);  // takes back what they did; they stay
    void End(const List& over);                    // those of them that are here, and what they did

protected:
    virtual void SortStackInternal() {}

    List ModifiersList;  // a new one at each change: a modifier that acts can change it
    ModifierType StoredModifierType = ModifierType::Invalid;
    engine::Ref<IComModifierRecipientBase> StackOwner;

private:
    bool Holds(const ICombatModifierBase& modifier) const;
    void ReportDepleted();
};

// Only the strongest one acts.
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
