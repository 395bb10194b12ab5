#pragma once
// Recipients of modifiers: creatures and the board. A class names the scopes that it belongs to in its base list.
// ListenerHandlerComponent (core/base/listeners.h) registers creatures for them; the board registers itself.
//
//   class CombatantBase
//       : public ListenerHandlerComponent<ICombatModifierRecipient<CombatantModifierBase, ModifierScope::Self>, ...>

#include "content/types/modifier_type.h"

namespace game {

class ICombatModifierBase;

class IComModifierRecipientBase {
public:
    virtual ~IComModifierRecipientBase() = default;
    virtual bool CheckApplicationConditions(ModifierScope scope) = 0;  // whether it accepts a new modifier now
    virtual bool CheckReapplicationConditions() = 0;                   // whether its lasting modifiers may act now
    virtual void ModifierAdded(ICombatModifierBase& modifier) {}
    virtual void InstantModifierApplied(ICombatModifierBase& modifier) {}
    virtual void LifetimeModifierApplied(ICombatModifierBase& modifier) {}
    // Called when the lifetime of a modifier of this type is over, even if others remain. If modifiers are removed
    // earlier, it is only called if none remain.
    virtual void ModifierDepleted(ModifierType type) {}
};

namespace modifier_recipients {
void Register(ModifierScope scope, IComModifierRecipientBase* recipient);
void Unregister(ModifierScope scope, IComModifierRecipientBase* recipient);
}  // namespace modifier_recipients

// T: the base class of the modifiers that the recipient takes. It is only documentation, as the scope implies it. A
// class that derives from this must also derive from IComModifierRecipientBase.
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
