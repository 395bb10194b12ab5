#include "combat/effects/combat_effect_resolver.h"

#include "combat/team/combatant_base.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

SYSTEM(CombatEffectResolver)

void CombatEffectResolver::AddCombatEffect(EffectType effectType, int effectLevel, float valueModifier,
                                           int maxModifiers) {
    NOT_BUILT("battles");
}

void CombatEffectResolver::AddCombatEffect(const CombatEffectData& effectData, int effectLevel, float valueModifier,
                                           int maxModifiers) {
    NOT_BUILT("battles");
}

void CombatEffectResolver::ExecuteLifetimePhaseReapplication(IComModifierRecipientBase* recipient,
                                                             ModifierLifetimePhase phase) {
    NOT_BUILT("battles");
}

void CombatEffectResolver::ExecuteLifetimePhaseReapplication(std::span<const engine::Ref<CombatantBase>> recipients,
                                                             ModifierLifetimePhase phase) {
    NOT_BUILT("battles");
}

std::vector<ICombatModifierBase*> CombatEffectResolver::GetAllCurrentLifetimeModifiers(
    const IComModifierRecipientBase* recipient) const {
    NOT_BUILT("battles");
    return {};
}

void CombatEffectResolver::ClearLifetimeModifiers(IComModifierRecipientBase* recipient, ModifierLifetimePhase phase,
                                                  bool includePersistent, bool removeModifierEffects) {
    NOT_BUILT("battles");
}

void CombatEffectResolver::ClearLifetimeModifiers(std::span<const engine::Ref<CombatantBase>> recipients,
                                                  ModifierLifetimePhase phase, bool includePersistent,
                                                  bool removeModifierEffects) {
    NOT_BUILT("battles");
}

void CombatEffectResolver::RegisterCombatModifierRecipient(ModifierScope scope, IComModifierRecipientBase* recipient) {
    NOT_BUILT("battles");
}

void CombatEffectResolver::UnregisterCombatModifierRecipient(ModifierScope scope,
                                                             IComModifierRecipientBase* recipient) {
    NOT_BUILT("battles");
}

void modifier_recipients::Register(ModifierScope scope, IComModifierRecipientBase* recipient) {
    if (auto* resolver = CombatEffectResolver::Instance()) resolver->RegisterCombatModifierRecipient(scope, recipient);
}

void modifier_recipients::Unregister(ModifierScope scope, IComModifierRecipientBase* recipient) {
    if (!CombatEffectResolver::IsNull())
        CombatEffectResolver::Instance()->UnregisterCombatModifierRecipient(scope, recipient);
}

}  // namespace game
