#pragma once
// A creature's tab: its portrait, health, shield and special, and icons for its modifiers. The tab of the creature on
// the field is large. A tap on another tab of the player's team calls that creature in.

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

// Shows how much a creature was healed. Further healing is added while the number is still visible.
class TagTabHealNumbers final : public engine::Component {
public:
    TagTabHealNumber HealNumber;
    engine::Ref<engine::Animator> GlowFX;
    int TotalValue = 0;
    void PlayTagTabHealFX(int value);

    DESCRIBE(TagTabHealNumbers, base(Component), fields(HealNumber, GlowFX))
};

// Returns the level, or "?" if no creature of a player can reach it. Enemies may exceed the highest level of their
// species.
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
    engine::Color GetMonsterElementColor(ElementType element) const;  // white if the tab has no colour for it

    engine::Routine TransitionIn();  // also enables its button
    engine::Routine TransitionOut();
    State AnimState = State::Idle;   // Transition while the tab slides, otherwise Idle
    State CurrentState = State::In;  // In or Out; while the tab slides, where it will be
    void Enable();                   // does nothing during auto-play, while blocks are held, or for a fallen creature
    void Disable();

    void CombatantKO();
    void CombatantRevive();
    bool CombatantKnockedOut = false;
    // Knocked-out creatures show none of these marks.
    void EnableElementalAdvantage(bool enable);
    void EnableHighlight(bool enable);
    void EnableSpecialReady(bool enable);

    void ShowHealFX(int healValue);
    void ShowMonsterInfo();  // opens the panel with its modifiers

    // Any of these may be null.
    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Button> Button;
    engine::Ref<engine::Image> CardType, Background, Portrait, ElementIcon, ElementIcon2, ElementAdvantage, GradeIcon;
    engine::Ref<engine::Object> SpecialReady, KnockedOut;
    engine::Ref<AttributeBar> Health, Shield, Special;
    engine::Ref<CombatModifierIconControl> IconControl;
    engine::Ref<ParticleArrivalVFX> ParticleArrivalEffect;
    engine::Ref<engine::Text> Name, Level, RarityText;
    engine::Ref<engine::Object> RarityIcon;  // has a child for each star
    engine::Ref<engine::Object> HighlightObj;
    engine::Ref<engine::Image> AdvantageFX, Flare;  // tinted with the element's colour
    std::vector<engine::Color> ElementColors;       // dark, light, fire, earth, water
    engine::Ref<TagTabHealNumbers> HealFX;
    engine::Ref<CombatantBase> Combatant;

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(CombatTagTab, base(Component),
             fields(Animator, Button, Portrait, ElementIcon, ElementAdvantage, SpecialReady, KnockedOut, Health, Shield,
                    Special, IconControl, ParticleArrivalEffect, Name, Level, HighlightObj, Flare, ElementColors,
                    HealFX),
             optional(CardType, Background, ElementIcon2, GradeIcon, RarityText, RarityIcon, AdvantageFX),
             method(ShowMonsterInfo))

private:
    engine::Routine Slide(State to, const char* trigger, const char* other, SoundEvent sound);
    void ShowUnlessKnockedOut(engine::Object* mark, bool shown) const;
};

// Starts sliding a tab in or out. Does nothing for null and for hidden tabs.
void SlideTab(CombatTagTab* tab, engine::Routine (CombatTagTab::*slide)());

// Belongs on those states of a tab's animator in which the tab doesn't move, and tells the tab about them.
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
