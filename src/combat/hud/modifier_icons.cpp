/*
 * Keeps a row of modifier icons in step with the modifiers on a creature, and fills a separate row
 * for boosters. In the first row, activation finds the icon by modifier type, links it to the
 * modifier and arranges the row again; later updates read the remaining turns through that link.
 * UpdateFromCombatant clears the row and activates it again from the current modifiers. The
 * booster row has no links or sorting: each effect with a picture takes the next place.
 */
#include "combat/hud/modifier_icons.h"

#include <algorithm>

#include "combat/effects/combat_effect_resolver.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CombatModifierIcon)
REGISTER(CombatModifierIconControl)
REGISTER(ConsumableModifierIconControl)

// ---- One icon ----

void CombatModifierIcon::SetLifetime(int turns) {
    _Lifetime = turns;
    if (LifetimeText) LifetimeText->SetContent(turns == -1 ? "" : engine::ToText(turns));
}

// Changes only the number on the icon. The order of the row stays as it is until the next Arrange.
void CombatModifierIcon::UpdateLifetime() {
    if (LinkedMod) SetLifetime(LinkedMod->CurrentLifetime);
}

void CombatModifierIcon::PlayIntroAnim() {
    if (IconAnimator) IconAnimator->Play(IntroClip);
}

void CombatModifierIcon::ResetAnim() {
    if (IconAnimator) IconAnimator->Reset();
}

void CombatModifierIcon::Show(bool shown) {
    GetObject()->SetActive(shown);
    if (LifetimeText) LifetimeText->GetObject()->SetActive(shown);
}

// ---- The row ----

CombatModifierIcon* CombatModifierIconControl::IconOf(ModifierType type) {
    // Filled on first use, which comes before Arrange first sorts Icons. TryAdd keeps the first
    // entry, so a type listed by two icons belongs to the one that came first in the original
    // order.
    if (IconModifierPairs.Empty())
        for (const auto& icon : Icons)
            for (const ModifierType listed : icon->Modifiers) IconModifierPairs.TryAdd(listed, icon);
    const auto* icon = IconModifierPairs.Find(type);
    return icon ? icon->Get() : nullptr;
}

void CombatModifierIconControl::ActivateIcon(const ICombatModifierBase& modifier) {
    if (!modifier.HasLifetime()) return;
    if (CombatModifierIcon* icon = IconOf(modifier.InstanceEnumType)) {
        // A value of exactly zero gets the debuff picture.
        if (icon->IconImage) icon->IconImage->SetSprite(modifier.Value() > 0 ? icon->BuffSprite : icon->DebuffSprite);
        icon->SetLifetime(modifier.CurrentLifetime);
        icon->IsActive = true;
        icon->LinkedMod = &modifier;
    }
    Arrange();
}

void CombatModifierIconControl::Arrange() {
    // False sorts before true, so active icons come first, and among them those with a limited
    // lifetime. Active icons with 3, -1 and 1 turns end up as 1, 3, -1, followed by the inactive
    // ones. Ties keep their order.
    std::ranges::stable_sort(Icons, {}, [](const engine::Ref<CombatModifierIcon>& icon) {
        return std::tuple(!icon->IsActive, icon->Lifetime() == -1, icon->Lifetime());
    });
    int place = 0;
    for (const auto& icon : Icons) {
        // Moving each icon to the end in turn leaves the objects in the same order as Icons.
        icon->GetObject()->SetSiblingIndex(INT_MAX);
        const bool shown = place++ < MaxShownIcons && icon->IsActive;
        icon->Show(shown);
        if (shown) icon->PlayIntroAnim();
    }
}

void CombatModifierIconControl::DeactivateIcon(ModifierType modifierType) {
    CombatModifierIcon* icon = IconOf(modifierType);
    if (!icon) return;
    icon->IsActive = false;
    icon->Show(false);
    icon->GetObject()->SetSiblingIndex(INT_MAX);
    icon->ResetAnim();
    icon->LinkedMod = nullptr;
}

void CombatModifierIconControl::UpdateFromCombatant(IComModifierRecipientBase* combatant) {
    Reset();
    for (const ICombatModifierBase* modifier :
         CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(combatant))
        ActivateIcon(*modifier);
}

void CombatModifierIconControl::Reset() {
    for (const auto& icon : Icons) {
        icon->IsActive = false;
        icon->Show(false);
        icon->ResetAnim();
    }
}

void CombatModifierIconControl::UpdateIconLifetimes() {
    // Inactive icons are skipped because their LinkedMod may still be set after Reset.
    for (const auto& icon : Icons)
        if (icon->IsActive) icon->UpdateLifetime();
}

// ---- Boosters ----

void ConsumableModifierIconControl::ActivateIcon(const PlayerEffect& effect) {
    // An effect without a picture, or one that comes after the last place is taken, is dropped
    // before InUseIndex moves on.
    const auto pair = std::ranges::find(IconPairs, effect.Type, &IconModifierPair::Type);
    if (pair == IconPairs.end() || IconAnimators.size() < 2 || size_t(InUseIndex) >= IconAnimators.size()) return;
    engine::Animator& icon = *IconAnimators[size_t(InUseIndex++)];
    icon.GetObject()->Children().at(0)->Get<engine::Image>()->SetSprite(pair->Sprite);
    icon.GetObject()->SetActive(true);
    icon.SetEnabled(true);
    icon.Trigger("EffectIn");
}

void ConsumableModifierIconControl::ClearAll() {
    for (const auto& icon : IconAnimators) icon->GetObject()->SetActive(false);
}

}  // namespace game
