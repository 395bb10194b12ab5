/*
 * Drives the signs and controls around a battle, largely by sending triggers and flags to
 * animators and by showing or hiding widgets. The button for specials keeps state: SetSpecial()
 * stores a trigger and a creature, later calls replay or mute that trigger, and Update() follows
 * the creature's charge. The banner for fallen creatures and the auto-play switch also change the
 * running battle, and leave that part out if there is none.
 */
#include "combat/hud/battle_controls.h"

#include "battle/battle_sound.h"
#include "board/system/drop_collection_system.h"
#include "bodies/limbs.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/global.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "engine/anim/motion.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(BattleSpecials)
REGISTER(TurnIndicator)
REGISTER(KnockedOutBanner)
REGISTER(ElementGuide)
REGISTER(AutoPlayButton)

// ---- Specials ----

namespace {

// IsReady() compares pointers with kInactive, not text. A trigger that is stored as the ready
// special must therefore be one of these constants, not a string with the same letters from
// elsewhere.
constexpr const char *kProtagonist = "ProtagonistSpecial", *kMonster = "MonsterSpecial", *kOpponent = "EnemySpecial",
                     *kInactive = "Disabled", *kActivate = "Activate";

}  // namespace

void BattleSpecials::SetSpecial(SpecialType type, CombatantBase* combatant, bool opponent, bool interactable) {
    // A negative x scale mirrors the picture, so one sprite serves both sides.
    if (SpecialImage) SpecialImage->GetObject()->SetLocalScale({opponent ? -1.0f : 1.0f, 1, 1});
    CurrentType = type;
    combatant_ = combatant;

    // These defaults already fit two cases: a creature's special changes only the trigger, and an
    // inactive one keeps both.
    const engine::Sprite* icon = &MonsterSpecialIcon;
    const char* trigger = kInactive;
    switch (type) {
        case SpecialType::Protagonist:
            icon = &ProtagonistSpecialIcon;
            trigger = kProtagonist;
            break;
        case SpecialType::Monster:
            trigger = kMonster;
            break;
        case SpecialType::Opponent:
            icon = &OpponentSpecialIcon;
            trigger = kOpponent;
            break;
        case SpecialType::Inactive:
            break;
        default:
            return;
    }
    if (SpecialIcon) SpecialIcon->SetSprite(*icon);
    // Without a creature, both sprites stay empty and are still assigned below, so that the
    // picture of an earlier special doesn't linger.
    engine::Sprite picture, background;
    if (type == SpecialType::Protagonist) {
        const bool female = DataLayer::Instance()->UserGameData->gender == Gender::Female;
        picture = female ? FemaleSpecialImage : MaleSpecialImage;
        // Paint the Keeper now, so that the picture is ready when the special begins.
        bodies::LimbsOf(female ? "keeper_jade" : "keeper_clay");
        background = MonsterFactory::Instance()->GetMonsterElementBackground(ElementType::None);
    } else if (combatant) {
        picture = combatant->MonsterData->Thumbnail();
        background = MonsterFactory::Instance()->GetMonsterElementBackground(combatant->CombatantElement);
    }
    if (SpecialImage) SpecialImage->SetSprite(picture);
    if (SpecialBGImage) SpecialBGImage->SetSprite(background);
    Trigger(trigger);
    // Must be stored before the next call, because SetButtonInteractable() asks IsReady(), which
    // reads it. In the other order, the button would follow the previous special.
    CurrentReadySpecial = trigger;
    SetButtonInteractable(interactable);
}

void BattleSpecials::Trigger(const char* trigger) {
    if (SpecialAnimator) SpecialAnimator->Trigger(trigger);
}

bool BattleSpecials::IsReady() const {
    return CurrentReadySpecial && CurrentReadySpecial != kInactive;
}

void BattleSpecials::SetButtonInteractable(bool interactable) {
    if (SpecialButton) SpecialButton->SetInteractable(interactable && IsReady());
}

bool BattleSpecials::CanActivateSpecial() const {
    return SpecialButton && SpecialButton->Interactable() && CurrentType != SpecialType::Inactive;
}

void BattleSpecials::SetButtonVisible(bool visible) {
    GetObject()->SetActive(visible);
}

// Hides the whole object, not just the button. SetSpecial() doesn't show it again; that takes a
// call of SetButtonVisible(true).
void BattleSpecials::Activate() {
    Trigger(kActivate);
    SetButtonVisible(false);
}

void BattleSpecials::ActivateFx() {
    if (!IsReady()) return;
    Trigger(CurrentReadySpecial);
    SetButtonInteractable(true);
}

// Mutes the animation but keeps CurrentReadySpecial, which is how ActivateFx() can later replay
// the same trigger without another SetSpecial().
void BattleSpecials::DeactivateFx() {
    if (IsReady()) Trigger(kInactive);
    SetButtonInteractable(false);
}

float BattleSpecials::ChargeOf(const CombatantBase& combatant) {
    const int needed = combatant.SpecialRequired;
    // With 3 of 4 points this gives 0.75, and with 5 of 4 it is clamped to 1. The casts prevent an
    // integer division, which would give 0 until the charge is full. A creature that needs no
    // points counts as empty, which also avoids dividing by zero.
    return needed > 0 ? engine::Clamp01(float(combatant.CurrentSpecial()) / float(needed)) : 0;
}

void BattleSpecials::Update() {
    // For the protagonist's special there may be no creature; the ring then keeps its last fill.
    if (!Charge || !combatant_) return;
    const float charge = ChargeOf(*combatant_);
    if (charge != Charge->FillAmount()) Charge->SetFillAmount(charge);
}

// ---- Turn indicator ----

void TurnIndicator::SetPlayerTurn() {
    if (TurnAnimator) TurnAnimator->Trigger("PlayerTurn");
}

void TurnIndicator::SetEnemyTurn(bool enemyTurn) {
    if (TurnAnimator) TurnAnimator->SetBool("EnemyTurn", enemyTurn);
}

// The argument's type picks the overload: SetEnemyTurn(true) sets the flag until further notice,
// SetEnemyTurn(1.5f) clears it after 1.5 seconds. Pass a real float, since an int or a double
// would be ambiguous.
void TurnIndicator::SetEnemyTurn(float time) {
    SetEnemyTurn(true);
    InvokeLater(time, [this] { DisableTurn(); });
}

void TurnIndicator::DisableTurn() {
    SetEnemyTurn(false);
}

void TurnIndicator::PlayEnemyTurnFeedBack() {
    if (TurnAnimator) TurnAnimator->Trigger("EnemyTurnShake");
}

void TurnIndicator::Vanish() {
    DisableTurn();
    // Sends the trigger only if the animator isn't in its resting state yet, so repeated calls do
    // no more than clear the flag.
    if (TurnAnimator && !TurnAnimator->IsIn("Nobody")) TurnAnimator->Trigger("Leave");
}

// ---- Fallen creatures ----

void KnockedOutBanner::ShowKOBanner(const std::string& MonsterName) {
    if (MonsterNameUI) MonsterNameUI->SetContent(engine::ToUpper(MonsterName));
    if (KOAnims) KOAnims->SetBool("State", true);
    Showing = true;
    PlayBattleSound(SoundEvent::KOBanner);
    if (!ToolTipManager::IsNull()) ToolTipManager::Instance()->CloseIfShowing();  // it would cover the name
    // The banner itself works without a battle; everything below needs one.
    if (CombatSystemBase::IsNull()) return;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    battle.HideGameHelp();
    if (battle.OptionButtons) battle.OptionButtons->SetActive(false);
    battle.SetPauseButonEnabled(false);  // the arena's pause button isn't in OptionButtons, and stays visible
    // The player must choose who takes over, whosever turn it is. Fade out other glowing parts, so that only the tabs
    // of the possible creatures glow.
    engine::Motion::Fade(battle.TurnIndicator, 0, 0.15f);
    engine::Motion::Fade(battle.Specials, 0, 0.15f);
}

// Takes back what ShowKOBanner() did to the battle, except that the help and the tooltip stay
// closed.
void KnockedOutBanner::HideKOBanner() {
    if (KOAnims) KOAnims->SetBool("State", false);
    Showing = false;
    if (CombatSystemBase::IsNull()) return;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    engine::Motion::Fade(battle.TurnIndicator, 1, 0.15f);
    engine::Motion::Fade(battle.Specials, 1, 0.15f);
    // The last knock-out can end the fight, and then the pause button must stay off. Without a
    // combat flow, the fight counts as still running.
    battle.SetPauseButonEnabled(!battle.TypedCombatFlow || !battle.TypedCombatFlow->IsOver);
    if (battle.OptionButtons)
        battle.OptionButtons->SetActive(Global::BattleMode == BattleModeType::Regular && battle.CanShowOptionButtons);
}

// ---- Which element beats which ----

void ElementGuide::InitElementGuide(ElementType first, ElementType second) {
    // First puts the whole ring into its dim state, so that highlights from an earlier pair don't
    // remain. An icon with fewer than two children is handled by the upper limit of the loop.
    for (const auto& icon : ElementIcons)
        for (size_t i = 0; i < std::min<size_t>(2, icon->GetObject()->Children().size()); ++i)
            icon->GetObject()->Children()[i]->SetActive(false);
    for (const auto& arrow : ElementArrows) {
        arrow->SetColor({0.5f, 0.5f, 0.5f, 0.5f});
        if (!arrow->GetObject()->Children().empty()) arrow->GetObject()->Children()[0]->SetActive(false);
    }
    for (const ElementType element : {first, second})
        if (size_t(element) < ElementIcons.size()) ElementIcons[size_t(element)]->SetColor({});
    // Asks in both directions, because either element may beat the other, or each the other.
    Check(first, second);
    Check(second, first);
}

void ElementGuide::Check(ElementType element, ElementType other) {
    if (!ExtensionMethods::IsStrongerElement(other, element)) return;  // `element` does no extra damage to `other`
    // The element's number is the index into all four lists: fire, third in the order, lights up
    // the entries at index 2. Each list is checked by itself, so a shorter one just shows less.
    const size_t place = size_t(element);
    if (place < RingFX.size()) RingFX[place]->SetActive(true);
    if (place < Glows.size()) Glows[place]->SetActive(true);
    if (place < ElementArrows.size()) ElementArrows[place]->SetColor({});
    if (place < ElementArrowGlows.size()) ElementArrowGlows[place]->GetObject()->SetActive(true);
}

// ---- Auto-play ----

void AutoPlayButton::Interactable(bool interactable) {
    if (AutoPlayToggle) AutoPlayToggle->SetInteractable(interactable);
}

// Runs after the toggle has flipped. If it now shows on while the board is off, the two differ and
// the board is switched; if both are off, nothing is left to do there. Either way, the toggle, the
// battle and the speed-up then follow the board's state, not the tap.
void AutoPlayButton::ToggleAutoPlay() {
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board) return;
    // Before the first move, the toggle can be on although the board isn't on auto-play yet. If the player then
    // switches the toggle off, the board needs no change.
    const bool is_done = AutoPlayToggle && AutoPlayToggle->IsOn() == board->AutoPlay;
    const bool on = is_done ? board->AutoPlay : board->ToggleAutoPlay();
    if (AutoPlayToggle) AutoPlayToggle->SetQuietly(on);
    if (CombatSystemBase::IsNull()) return;
    CombatSystemBase& battle = *CombatSystemBase::Instance();
    battle.SetAutoPlayEnable(on);
    if (battle.SpeedUpToggle) battle.SpeedUpToggle->SetIsOn(on);
    // In PvP, switching off also clears both stored settings. Switching on stores nothing here.
    if (Global::BattleMode == BattleModeType::PvP && !on)
        for (const char* key_of_story : {"AutoPlayStatus", "SpeedUpStatus"})
            engine::Preferences::SetInt(key_of_story, 0);
}

}  // namespace game
