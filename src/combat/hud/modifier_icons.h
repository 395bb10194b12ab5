#pragma once
// The small signs of what lasts: on a creature's tab, with the turns that are left; and in a row of its own, what the
// player has brought along for the whole battle.

#include <string>
#include <vector>

#include "combat/effects/combat_modifier.h"
#include "content/tables/player_effects_data_table.h"
#include "engine/anim/animator.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

// One place of the row. It stands for some kinds of modifiers, and shows the one that came last.
class CombatModifierIcon final : public engine::Component {
public:
    std::vector<ModifierType> Modifiers;
    engine::Sprite BuffSprite, DebuffSprite;
    engine::Ref<engine::Image> IconImage;
    engine::Ref<engine::Animator> IconAnimator;
    std::string IntroClip = "intro";
    engine::Ref<engine::Text> LifetimeText;

    bool IsActive = false;
    engine::Ref<const ICombatModifierBase> LinkedMod;
    int Lifetime() const { return _Lifetime; }
    void SetLifetime(int turns);  // -1: without end
    void UpdateLifetime();
    void PlayIntroAnim();
    void ResetAnim();
    void Show(bool shown);

    DESCRIBE(CombatModifierIcon, base(Component),
             fields(Modifiers, BuffSprite, DebuffSprite, IconImage, IconAnimator, IntroClip, LifetimeText))

private:
    int _Lifetime = -1;
};

class CombatModifierIconControl final : public engine::Component {
public:
    std::vector<engine::Ref<CombatModifierIcon>> Icons;  // as they stand in the row: what ends first comes first
    int MaxShownIcons = 5;

    void ActivateIcon(const ICombatModifierBase& modifier);  // only lasting ones have an icon
    void DeactivateIcon(ModifierType modifierType);
    void UpdateFromCombatant(IComModifierRecipientBase* combatant);
    void UpdateIconLifetimes();
    void Reset();

    DESCRIBE(CombatModifierIconControl, base(Component), fields(Icons, MaxShownIcons))

private:
    CombatModifierIcon* IconOf(ModifierType type);
    void Arrange();

    engine::OrderedMap<ModifierType, engine::Ref<CombatModifierIcon>> IconModifierPairs;  // the first one that lists it
};

// What works for the player in this battle: effects that he had before it began.
class ConsumableModifierIconControl final : public engine::Component {
public:
    struct IconModifierPair {
        PlayerEffect::EffectType Type = PlayerEffect::EffectType::Invalid;
        engine::Sprite Sprite;
        DESCRIBE(ConsumableModifierIconControl::IconModifierPair, fields(Type, Sprite))
    };
    std::vector<engine::Ref<engine::Animator>> IconAnimators;  // one for each place; its first child has the picture
    std::vector<IconModifierPair> IconPairs;

    void ActivateIcon(const PlayerEffect& effect);
    void ClearAll();

    DESCRIBE(ConsumableModifierIconControl, base(Component), fields(IconAnimators, IconPairs))

private:
    int InUseIndex = 0;
};

}  // namespace game
