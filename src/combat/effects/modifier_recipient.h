#pragma once
// Whom modifiers can reach: creatures, and the board. A class says in its base list which scopes it answers to; a
// listener registers by that alone (see core/base/listeners.h).
//
//   class CombatantBase
//       : public ListenerHandlerComponent<ICombatModifierRecipient<CombatantModifierBase, ModifierScope::Self>, ...>

#include "content/types/modifier_type.h"

namespace game {

class ICombatModifierBase;

class IComModifierRecipientBase {
public:
    virtual ~IComModifierRecipientBase() = default;
    virtual bool CheckApplicationConditions(ModifierScope scope) = 0;  // takes a new one now
    virtual bool CheckReapplicationConditions() = 0;                   // a lasting one may act now
    virtual void ModifierAdded(ICombatModifierBase& modifier) {}
    virtual void InstantModifierApplied(ICombatModifierBase& modifier) {}
    virtual void LifetimeModifierApplied(ICombatModifierBase& modifier) {}
    virtual void ModifierDepleted(ModifierType type) {}  // the last of its kind is over
};

namespace modifier_recipients {
void Register(ModifierScope scope, IComModifierRecipientBase* recipient);
void Unregister(ModifierScope scope, IComModifierRecipientBase* recipient);
}  // namespace modifier_recipients

// T: the base of the modifiers that it takes; the scope alone says that, too. Whoever names this in its base list is an
// IComModifierRecipientBase as well.
template <class T, ModifierScope scope>
class ICombatModifierRecipient {
public:
    virtual ~ICombatModifierRecipient() = default;
    static void Register(ICombatModifierRecipient* recipient) {
        modifier_recipients::Register(scope, dynamic_cast<IComModifierRecipientBase*>(recipient));
    }
    static void Remove(ICombatModifierRecipient* recipient) {
        modifier_recipients::Unregister(scope, dynamic_cast<IComModifierRecipientBase*>(recipient));
    }
};

}  // namespace game
