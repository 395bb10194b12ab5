#pragma once
// A creature's tab: its portrait with health, shield and special, and the marks of what is at work on it. The one of
// the creature on the field is large, the others call theirs in.

#include <vector>

#include "combat/hud/attribute_bar.h"
#include "combat/hud/modifier_icons.h"
#include "combat/hud/particle_arrival.h"
#include "content/types/vocabulary.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"

namespace game {

class CombatantBase;
class MonsterData;
DESCRIBED_ENUM(TagTabState, In, Out, Idle, Transition)

// One number that floats over a tab.
struct TagTabHealNumber {
    engine::Ref<engine::Text> TextBox;
    engine::Ref<engine::Animator> Anim;
    DESCRIBE(TagTabHealNumber, fields(TextBox, Anim))
};

// How much the creature was healed; more of it, while the number is up, adds to it.
class TagTabHealNumbers final : public engine::Component {
public:
    TagTabHealNumber HealNumber;
    engine::Ref<engine::Animator> GlowFX;
    int TotalValue = 0;
    void PlayTagTabHealFX(int value);

    DESCRIBE(TagTabHealNumbers, base(Component), fields(HealNumber, GlowFX))
};

// "?" for levels that no creature of a player can reach. Enemies may be above the highest level of their own kind.
std::string LevelWords(const MonsterData& monster);

class CombatTagTab final : public engine::Component {
public:
    using State = TagTabState;

    void SetCombatant(CombatantBase* combatant);
    void SetElement(ElementType element);
    void SetRarity(ContentRarity rarity);
    void SetPortraitSprite(const engine::Sprite& sprite);
    void SetBackgroundSprite(const engine::Sprite& sprite);
    void SetElementIcon(const engine::Sprite& sprite);
    engine::Color GetMonsterElementColor(ElementType element) const;  // white for those without one

    engine::Routine TransitionIn();  // and it can be tapped
    engine::Routine TransitionOut();
    State AnimState = State::Idle;  // as its animator is
    State CurrentState = State::In;
    void Enable();  // unless the player can't tag now
    void Disable();

    void CombatantKO();
    void CombatantRevive();
    bool CombatantKnockedOut = false;
    // None of these shows on one that is knocked out.
    void EnableElementalAdvantage(bool enable);
    void EnableHighlight(bool enable);
    void EnableSpecialReady(bool enable);

    void ShowHealFX(int healValue);
    void ShowMonsterInfo();  // what is at work on it

    // Any of these may be missing.
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Button> Button;
    engine::Ref<engine::Image> CardType, Background, Portrait, ElementIcon, ElementIcon2, ElementAdvantage, GradeIcon;
    engine::Ref<engine::Object> SpecialReady, KnockedOut;
    engine::Ref<AttributeBar> Health, Shield, Special;
    engine::Ref<CombatModifierIconControl> IconControl;
    engine::Ref<ParticleArrivalVFX> ParticleArrivalEffect;
    engine::Ref<engine::Text> Name, Level, RarityText;
    engine::Ref<engine::Object> RarityIcon;  // with a star for each rank
    engine::Ref<engine::Object> HighlightObj;
    engine::Ref<engine::Image> AdvantageFX, Flare;  // tinted with the element's colour
    std::vector<engine::Color> ElementColors;       // dark, light, fire, earth, water
    engine::Ref<TagTabHealNumbers> HealFX;
    engine::Ref<CombatantBase> Combatant;

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(CombatTagTab, base(Component),
             fields(Animator, Button, CardType, Background, Portrait, ElementIcon, ElementIcon2, ElementAdvantage,
                    GradeIcon, SpecialReady, KnockedOut, Health, Shield, Special, IconControl, ParticleArrivalEffect,
                    Name, Level, RarityText, RarityIcon, HighlightObj, AdvantageFX, Flare, ElementColors, HealFX),
             method(ShowMonsterInfo))

private:
    engine::Routine Slide(State to, const char* trigger, const char* other, SoundEvent sound);
    void ShowUnlessKnockedOut(engine::Object* mark, bool shown) const;
};

// Brings a tab in or takes it away, if there is one that shows.
void SlideTab(CombatTagTab* tab, engine::Routine (CombatTagTab::*slide)());

// On the tab's animator, for each of the states in which it rests.
class TagTabAnimationEvents final : public engine::StateHook {
public:
    engine::Ref<CombatTagTab> OwningTagTab;
    void OnStateEnter(engine::Animator& animator) override { Tell(animator, TagTabState::Idle); }
    void OnStateExit(engine::Animator& animator) override { Tell(animator, TagTabState::Transition); }

    DESCRIBE(TagTabAnimationEvents, base(engine::StateHook))

private:
    void Tell(const engine::Animator& animator, TagTabState state);
};

}  // namespace game
