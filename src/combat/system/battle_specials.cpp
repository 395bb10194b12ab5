// How specials and consumables are used and shown.

#include "battle/battle_sound.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/system/combat_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/stats.h"
#include "engine/anim/motion.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"
#include "online/orvane_accounts.h"
#include "ui/zx_audio_manager.h"

namespace game {

namespace {

// The sounds around a special: PreSpecialAudio() plays the first before the blow and
// PostSpecialAudio() the second after it. Both stay Invalid for a type without a special, such as
// Inactive.
struct Jingles {
    SoundEvent before = SoundEvent::Invalid, after = SoundEvent::Invalid;
};

Jingles JinglesOf(SpecialType type) {
    switch (type) {
        case SpecialType::Protagonist:
            return {SoundEvent::MusSpecialProActivate, SoundEvent::MusSpecialProImpact};
        case SpecialType::Monster:
            return {SoundEvent::MusSpecialMonActivate, SoundEvent::MusSpecialMonImpact};
        case SpecialType::Opponent:
            return {SoundEvent::MusSpecialOppActivate, SoundEvent::MusSpecialOppImpact};
        default:
            return {};
    }
}

// Places outside the team and empty slots are skipped, so the result can be shorter than the list
// of places. In a full team of three, the places {0, 3, -1} give just the first member. A place
// listed twice gives its member twice.
std::vector<CombatantBase*> MembersAt(const TeamBase& team, const std::vector<int>& places) {
    std::vector<CombatantBase*> members;
    for (const int place : places)
        if (place >= 0 && place < int(team.Combatants.size()) && team.Combatants[size_t(place)])
            members.push_back(team.Combatants[size_t(place)]);
    return members;
}

}  // namespace

// ---- Using a special ----

// The button knows which special is ready. A battle without graphics has no button, so this looks at the fight itself.
SpecialType CombatSystemBase::CurrentSpecial() const {
    if (Specials) return Specials->CurrentType;
    const TeamBase* team = TypedCombatFlow ? TypedCombatFlow->CurrentTeam() : nullptr;
    // Invalid means that no team is at turn. Inactive, further down, means that there is a team
    // but its creature has no special ready.
    if (!team) return SpecialType::Invalid;
    const bool is_arena = Global::BattleMode == BattleModeType::PvP;
    // The protagonist's special comes before the creature's when both are ready. In the arena it
    // is passed over, and the creature decides.
    if (team == PlayerTeam && TypedCombatFlow->ProtagonistSpecialActivated && !is_arena)
        return SpecialType::Protagonist;
    if (!team->CurrentCombatant || !team->CurrentCombatant->CanUseSpecial()) return SpecialType::Inactive;
    return team == PlayerTeam ? SpecialType::Monster : SpecialType::Opponent;
}

bool CombatSystemBase::IsPlayerSwitching() const {
    return PlayerTeam && PlayerTeam->IsSwitching();
}

// WireScreens() ties this to a click on the special button. The work is split by type: a
// creature's special sets a flag and lets the board go on at once, while the protagonist's runs as
// a routine first and lets the board go on from its callback.
void CombatSystemBase::SpecialActivated() {
    if (IsPlayerSwitching()) return;
    // Asked once, before anything changes, so that the check and both branches below work with the
    // same answer.
    const SpecialType type = CurrentSpecial();
    const bool is_players = type == SpecialType::Monster || type == SpecialType::Protagonist;
    // A special hides the tabs. Before the turn has begun, they would stay hidden, and the player may need them to
    // replace a fallen creature.
    if (!is_players || !TypedCombatFlow->WaitForPlayerCollectionProcess || !TypedCombatFlow->HasTurnBegun) return;
    if (Specials) {
        Specials->SetButtonInteractable(false);
        Specials->Activate();
    }
    if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance()) {
        board->ClearHints();
        board->CallOffAutoPlay();  // the special takes the whole turn
    }
    TypedCombatFlow->HideAllTagTabs();
    if (type == SpecialType::Monster) {
        Stats::LogStat(OrvaneAccounts::UserID(), StatType::UseSpecial, 1);
        TagTeamCombatFlow::CloseBoard();
        PlayBattleSound(SoundEvent::SpecialActivateMonster);
        // Set before ForceProcess(), so that the flag is already in place for the processing which
        // that call starts.
        if (PlayerTeam->CurrentCombatant) PlayerTeam->CurrentCombatant->SpecialActivated = true;
        ForceProcess();
        AddBoardEvent(BoardEvent::MonsterSpecial, 1);
        MonsterSpecialUsedEvent.Raise();
    } else if (type == SpecialType::Protagonist) {
        TagTeamCombatFlow::CloseBoard();
        PlayBattleSound(SoundEvent::SpecialActivateProtagonist);
        PlayBattleSound(SoundEvent::PlayerSpecial);
        PlayerSpecialUsedEvent.Raise();
        // The lambda is handed to the routine, which decides when to call it. Until then neither
        // the board event nor ForceProcess() happens, so the turn doesn't move on ahead of the
        // special.
        TypedCombatFlow->Start(TypedCombatFlow->PerformProtagnoistSpecial([this] {
            AddBoardEvent(BoardEvent::PlayerSpecial, 1);
            ForceProcess();
        }));
    }
}

// ---- Showing a special ----

engine::Routine CombatSystemBase::PrepareForSpecial(SpecialType specialType) {
    // The fight is covered in steps: listeners are told, the UI and the effects are hidden, the
    // music gives way to the jingle for one second, and then the black bars appear with the name
    // and figure. ReturnFromSpecial() undoes the hiding of the UI, and OnSpecialAction() brings
    // back the effects.
    PrepareForSpecialEvent.Raise();
    HideUIForSpecial();
    if (!CombatVisualFXSystem::IsNull()) CombatVisualFXSystem::Instance()->SetEffectVisibility(false);
    co_await PreSpecialAudio();
    // Asked again after the wait, because the effects system may have gone during that second.
    if (CombatVisualFXSystem::IsNull()) co_return;
    if (specialType == SpecialType::Protagonist) {
        const bool is_male = DataLayer::Instance()->UserGameData->gender == Gender::Male;
        CombatVisualFXSystem::Instance()->ShowBlackBars(ElementType::None,
                                                        engine::ToUpper(LocaliseOr("PROTAGONIST_SPECIAL_NAME")),
                                                        is_male ? "keeper_clay" : "keeper_jade", false);
        co_return;
    }
    const TeamBase* team = CombatFlow ? CombatFlow->CurrentTeam() : nullptr;
    const CombatantBase* combatant = team ? team->CurrentCombatant.Get() : nullptr;
    if (!combatant || !combatant->MonsterData || !combatant->MonsterData->BaseData) co_return;
    // The text key is built from the creature's ID: an ID of "abc" looks up "abc_special_name".
    const std::string name = LocaliseOr(combatant->MonsterData->BaseData->MonsterID + "_special_name");
    // The last argument is true for a special of the enemy team. The protagonist's call above
    // passes a plain false, because that special belongs to the player.
    CombatVisualFXSystem::Instance()->ShowBlackBars(
        combatant->CombatantElement, engine::ToUpper(name),
        MonsterFactory::GetFigure(*combatant->MonsterData->BaseData, combatant->MonsterData->Grade),
        team != PlayerTeam);
}

// Takes one second in all: 0.2 seconds while the battle music fades, then 0.8 seconds for the
// jingle. PrepareForSpecial() waits for the whole of it before it shows the black bars.
engine::Routine CombatSystemBase::PreSpecialAudio() {
    constexpr float kFadeSeconds = 0.2f;
    ZXAudioManager::PauseBattleMusic(kFadeSeconds);
    // Arms OnSpecialAction() again. Without this, the blow of a second special in the same battle
    // would be ignored.
    SpecialActionHandled = false;
    co_await engine::Seconds(kFadeSeconds);
    // Remembered in a member, because PostSpecialAudio() has to stop this very sound later.
    SpecialBGM = JinglesOf(CurrentSpecial()).before;
    PlayBattleSound(SpecialBGM);
    co_await engine::Seconds(1 - kFadeSeconds);
}

void CombatSystemBase::OnSpecialAction() {
    if (SpecialActionHandled) return;  // only the first of several blows counts
    SpecialActionHandled = true;
    // Runs on its own, so the effects below become visible without waiting for the sound.
    Start(PostSpecialAudio());
    if (!CombatVisualFXSystem::IsNull()) CombatVisualFXSystem::Instance()->SetEffectVisibility(true);
}

// Outside the arena the impact sound starts, 0.25 seconds pass, and the battle music is told to
// resume with the same 0.25. In the arena both values are 0.5.
engine::Routine CombatSystemBase::PostSpecialAudio() {
    const bool is_arena = Global::BattleMode == BattleModeType::PvP;  // the music there returns more slowly
    const float pause = is_arena ? 0.5f : 0.25f;
    PlayBattleSound(JinglesOf(CurrentSpecial()).after);
    ZXAudioManager::Stop(SpecialBGM, is_arena ? 0.1f : 0.5f);
    co_await engine::Seconds(pause);
    ZXAudioManager::ResumeBattleMusic(pause);
}

void CombatSystemBase::ReturnFromSpecial() {
    ReturnFromSpecialEvent.Raise();
    ShowUIAfterSpecial();
}

// Hides or shows everything around the fight. With false, all of it goes. With true, some parts
// still depend on their own conditions, so a call with true doesn't promise that each part is
// visible.
void CombatSystemBase::ShowAround(bool shown) {
    if (RewardsDrawer) RewardsDrawer->GetObject()->SetActive(shown);
    // The flag becomes the alpha value: 1 when shown, 0 when hidden.
    for (const auto& group : {Team1UI, Team2UI, ConsumableUI})
        if (group) group->SetAlpha(shown);
    for (const auto& object : {RoundInfo, ElementGuide})
        if (object) object->SetActive(shown);
    if (ConsumableActivationPanel) ConsumableActivationPanel->SetVisible(shown && AreConsumablesAllowed());
    for (const auto& button : {LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton})
        if (button) button->SetInteractable(shown);
    // While the knock-out banner shows, the option buttons and the turn indicator stay hidden even
    // if the rest returns.
    const bool is_anybody_down = PlayerTeam && PlayerTeam->KOBanner && PlayerTeam->KOBanner->Showing;
    if (OptionButtons) OptionButtons->SetActive(shown && CanShowOptionButtons && !is_anybody_down);
    if (Specials) Specials->SetButtonVisible(shown);
    engine::Motion::Fade(TurnIndicator, shown && !is_anybody_down, 0.15f);
}

void CombatSystemBase::HideUIForSpecial() {
    ShowAround(false);
    HideGameHelp();
    TagTeamCombatFlow::CloseSigns();
    // The marks are switched off on both sides here. ShowUIAfterSpecial() works them out again
    // with MarkAdvantages().
    for (const TagTeam* team : {LeftTeam(), RightTeam()})
        if (team && team->PrimaryTagTab) team->PrimaryTagTab->EnableElementalAdvantage(false);
}

void CombatSystemBase::ShowUIAfterSpecial() {
    if (TypedCombatFlow) TypedCombatFlow->ShowPrimaryTagTabs();
    // Once the fight is over this passes false, so the UI stays hidden after a last special.
    // Without a flow it is shown.
    ShowAround(!TypedCombatFlow || !TypedCombatFlow->IsOver);
    // One call for each direction, since each team is marked against the other.
    TagTeamCombatFlow::MarkAdvantages(LeftTeam(), RightTeam());
    TagTeamCombatFlow::MarkAdvantages(RightTeam(), LeftTeam());
    if (!CombatVisualFXSystem::IsNull()) CombatVisualFXSystem::Instance()->HideBlackBars();
}

// ---- Called by tutorials and consumables ----

void CombatSystemBase::ProtagonistSpecial() {
    if (!TypedCombatFlow) return;
    // Set before the check below, because CurrentSpecial() reads this flag in a battle without a
    // button.
    TypedCombatFlow->ProtagonistSpecialActivated = true;
    TypedCombatFlow->CheckForSpecialActivation(true);
}

// The percentage is a fraction of what each creature needs: 0.5 with a SpecialRequired of 40 sets
// 20. Indices without a creature are ignored.
void CombatSystemBase::ForceSpecialAmount(float percentage, const std::vector<int>& indices) {
    if (!TypedCombatFlow || !PlayerTeam) return;
    for (CombatantBase* combatant : MembersAt(*PlayerTeam, indices))
        combatant->SetCurrentSpecial(engine::ToInt(float(combatant->SpecialRequired) * percentage));
    TypedCombatFlow->CheckForSpecialActivation(true);
}

void CombatSystemBase::ForceDamageAmount(float damage, const std::vector<int>& indices) {
    if (!TypedCombatFlow || !PlayerTeam) return;
    for (CombatantBase* combatant : MembersAt(*PlayerTeam, indices))
        combatant->TakeDamage(damage, 1, FlyingNumberType::Basic, false, ElementType::None);
    if (Global::BattleMode == BattleModeType::PvP) TypedCombatFlow->CheckForSpecialActivation(true);
}

// ---- Consumables ----

void CombatSystemBase::TriggerConsumable(unsigned pid) {
    Start(RunConsumable(pid));
    // Raised without waiting for the routine, which may still spend many frames on the animation
    // before the item takes effect.
    BattleBoosterUsed.Raise();
}

// Runs one item from its animation to its effect. An unknown pid ends it before anything has been
// changed.
engine::Routine CombatSystemBase::RunConsumable(unsigned pid) {
    const auto* item = ContentLayer::GetDataObject<ContentConsumableData>(pid);
    if (!item) co_return;
    // The list is looked up afresh at each use, because the board may disappear while this routine
    // waits. It is null without a board.
    const auto actors = [] {
        DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
        return board && board->GameBoardInstance ? &board->GameBoardInstance->ConsumableActors : nullptr;
    };
    // Entered as an actor for as long as the item works, and taken out again below.
    if (actors()) actors()->push_back(this);
    SetConsumablesEnabled(false);
    if (Specials) Specials->SetButtonInteractable(false);  // a special would end the turn before the item has worked
    while (IsPlayerSwitching()) co_await engine::NextFrame();
    PlayBattleSound(item->ActivationSFXEvent);
    if (ItemActivationAnim) {
        ItemActivationAnim->StartItemFX(item->ActivationTextTop, item->ActivationTextBottom, pid);
        while (ItemActivationAnim && !ItemActivationAnim->AnimWaitFinished) co_await engine::NextFrame();
    }
    CombatEffectResolver::Instance()->AddCombatEffect(item->CombatEffect, 0, 1, -1);
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    // With auto-play on, the items stay disabled. SetConsumablesEnabled() also refuses outside the
    // player's move.
    SetConsumablesEnabled(!board || !board->AutoPlay);
    if (actors()) {
        // Removes a single entry. If two items overlap, the other one's entry stays until that
        // item is done too.
        const auto actor = std::ranges::find(*actors(), static_cast<const void*>(this));
        if (actor != actors()->end()) actors()->erase(actor);
    }
    // The special button was disabled above, and the item may have changed what is ready, so this
    // is worked out anew.
    if (TypedCombatFlow) TypedCombatFlow->CheckForSpecialActivation(true);
}

}  // namespace game
