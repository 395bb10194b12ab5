#pragma once
// Icons of lasting modifiers on a creature's tab, with the turns left, and a separate row with icons of boosters.

#include <string>
#include <vector>

#include "combat/effects/combat_modifier.h"
#include "content/tables/player_effects_data_table.h"
#include "engine/anim/animator.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

// An icon in the row. It can stand for several types of modifiers, and shows the latest one.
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
    void SetLifetime(int turns);  // -1: the whole battle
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
    std::vector<engine::Ref<CombatModifierIcon>> Icons;  // in the order of the row: those that end sooner come first
    int MaxShownIcons = 5;

    void ActivateIcon(const ICombatModifierBase& modifier);  // only lasting modifiers have an icon
    void DeactivateIcon(ModifierType modifierType);
    void UpdateFromCombatant(IComModifierRecipientBase* combatant);
    void UpdateIconLifetimes();
    void Reset();

    DESCRIBE(CombatModifierIconControl, base(Component), fields(Icons, MaxShownIcons))

private:
    CombatModifierIcon* IconOf(ModifierType type);
    void Arrange();

    // For each type of modifier, the first icon that lists it.
    engine::OrderedMap<ModifierType, engine::Ref<CombatModifierIcon>> IconModifierPairs;
};

// Icons of boosters: effects on the player that were active before the battle began.
class ConsumableModifierIconControl final : public engine::Component {
public:
    struct IconModifierPair {
        PlayerEffect::EffectType Type = PlayerEffect::EffectType::Invalid;
        engine::Sprite Sprite;
        DESCRIBE(ConsumableModifierIconControl::IconModifierPair, fields(Type, Sprite))
    };
    std::vector<engine::Ref<engine::Animator>> IconAnimators;  // one for each place; the first child has the picture
    std::vector<IconModifierPair> IconPairs;

    void ActivateIcon(const PlayerEffect& effect);
    void ClearAll();

    DESCRIBE(ConsumableModifierIconControl, base(Component), fields(IconAnimators, IconPairs))

private:
    int InUseIndex = 0;
};

}  // namespace game
