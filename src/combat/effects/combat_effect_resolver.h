#pragma once
// The one way by which an effect reaches whom it is for, and by which lasting modifiers act again.

#include <span>
#include <vector>

#include "combat/effects/combat_modifier.h"
#include "core/base/singleton.h"

namespace game {

class CombatantBase;

class CombatEffectResolver final : public MonoSingleton<CombatEffectResolver> {
public:
    // An effect without a record does nothing. `maxModifiers`: only the first ones; -1: all.
    void AddCombatEffect(EffectType effectType, int effectLevel, float valueModifier, int maxModifiers);
    void AddCombatEffect(const CombatEffectData& effectData, int effectLevel, float valueModifier, int maxModifiers);

    void ExecuteLifetimePhaseReapplication(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase);
    void ExecuteLifetimePhaseReapplication(std::span<const engine::Ref<CombatantBase>> recipients,
                                           ModifierLifetimePhase phase);
    std::vector<ICombatModifierBase*> GetAllCurrentLifetimeModifiers(const IComModifierRecipientBase* recipient) const;
    void ClearLifetimeModifiers(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase,
                                bool includePersistent, bool removeModifierEffects);
    void ClearLifetimeModifiers(std::span<const engine::Ref<CombatantBase>> recipients, ModifierLifetimePhase phase,
                                bool includePersistent, bool removeModifierEffects);

    void RegisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient);
    void UnregisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient);

    DESCRIBE(CombatEffectResolver)
};

}  // namespace game
