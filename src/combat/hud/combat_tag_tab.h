#pragma once
// A creature's tab: its portrait with health, shield and special, and the marks of what is at work on it. The one of
// the creature on the field is large, the others call theirs in.

#include "board/fx/procedural_anim_pool.h"
#include "combat/effects/combat_modifier.h"
#include "combat/hud/particle_arrival.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class CombatantBase;
DESCRIBED_ENUM(TagTabState, In, Out, Idle, Transition)

class AttributeBar final : public engine::Component {
public:
    engine::Ref<engine::Text> Value;
    engine::Ref<engine::Image> Background;
    int Max() const { return max_; }
    void SetMax(int max);
    int Current() const { return current_; }
    void SetCurrent(int current);  // 0 to the maximum
    void Initialise(int current, int max);

    DESCRIBE(AttributeBar, base(Component), fields(Value, Background))

private:
    int max_ = 0, current_ = 0;
};

class CombatModifierIconControl final : public engine::Component {
public:
    void ActivateIcon(const ICombatModifierBase& modifier);
    void DeactivateIcon(ModifierType modifierType);
    void UpdateFromCombatant(IComModifierRecipientBase* combatant);
    void UpdateIconLifetimes();

    DESCRIBE(CombatModifierIconControl, base(Component))
};

class CombatTagTab final : public engine::Component {
public:
    using State = TagTabState;
    engine::Ref<AttributeBar> Health, Special, Shield;
    engine::Ref<CombatModifierIconControl> IconControl;
    engine::Ref<engine::Button> Button;
    engine::Ref<ParticleArrivalVFX> ParticleArrivalEffect;
    State AnimState = State::Idle;

    void SetCombatant(CombatantBase* combatant);
    engine::Routine TransitionIn();
    engine::Routine TransitionOut();
    void EnableElementalAdvantage(bool enable);
    void ShowHealFX(int healValue);
    void CombatantKO();
    void CombatantRevive();

    DESCRIBE(CombatTagTab, base(Component), fields(Health, Special, Shield, IconControl, Button, ParticleArrivalEffect))
};

}  // namespace game
