/*
 * Sets up a battle, controls its pause and speed, shows its screens and takes it down again.
 * TakeTeams() must come before StartFlow(), which registers the teams with the flow and then
 * starts it. WireScreens() connects the buttons, the switches and the board, and LeaveBattle()
 * removes those listeners and gives back the camera, the clock and the sound. Pausing and battle
 * speed both act on the one engine clock, so whoever changes one must keep the other in mind. Many
 * of the screens and controls are optional, and a battle without them simply skips the steps that
 * need them.
 */
#include "combat/system/combat_system_base.h"

#include "battle/battle_loader.h"
#include "battle/battle_place.h"
#include "battle/battle_sound.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/bundles/sprite_atlas_late_binder.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battle_table_entry.h"
#include "content/util/extension_methods.h"
#include "content/util/object_extensions.h"
#include "core/curtain.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "engine/base/random.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "navigation/state_manager.h"
#include "online/clock/timer_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(CombatSystemBase)

// ---- Set-up ----

void CombatSystemBase::Begin() {
    // Read while time runs normally. SetCombatTimeScale() multiplies this value at every change of
    // speed, so a step that had already been scaled would make all later ones wrong.
    BaseFixedTimeStep = engine::Clock::PhysicsStep();
    CombatStartTime = TimerManager::Now();
    Initialised = true;
}

engine::Routine CombatSystemBase::Initialise(std::optional<FriendlingOptionData>) {
    Begin();
    co_return;
}

engine::Routine CombatSystemBase::Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                             std::optional<FriendlingOptionData>) {
    if (!BattleLoader::IsNull()) DifficultyTier = BattleLoader::Instance()->DifficultyTier;
    // Without an entry, the battle doesn't count as one on the main path.
    IsMainPathBattle = battleEntry && ExtensionMethods::IsMainNode(battleEntry->BattleType);
    Begin();
    co_return;
}

void CombatSystemBase::TakeScreens() {
    if (CombatVisualFXSystem::Existing()) CombatVisualFXSystem::ForceInitSingleton();
    if (PostBattleScreenObj) PostBattleScreen = PostBattleScreenObj->Get<IPostBattleScreen>();
    if (PostBattleScreen) {
        // The root is found by its name, so the child must be called "Root". CanPause() and
        // HideVictoryScreen() work with this object.
        PostBattleScreen->Root = PostBattleScreenObj->Child("Root");
        PostBattleScreen->Preload();
        SetShown(PostBattleScreen->Root, false);
    }
    if (RoundBannerScreenObj) RoundBanner = RoundBannerScreenObj->Get<IRoundBanner>();
}

// Finds both teams among the children of this object and keeps the flow under two pointers, one
// typed and one as the base class. Only the missing player team is reported here, since the lines
// after it need that team. StartFlow() reports a missing opponent.
void CombatSystemBase::TakeTeams(TagTeamCombatFlow* flow, std::optional<FriendlingOptionData> friendlingOption) {
    CombatFlow = TypedCombatFlow = flow;
    PlayerTeam = GetObject()->GetInChildren<PlayerTagTeam>(true);
    OpponentTeam = GetObject()->GetInChildren<AITagTeam>(true);
    if (!PlayerTeam) {
        engine::LogError("Combat System requires a LeftTeam");
        return;
    }
    PlayerTeam->SetFriendling(std::move(friendlingOption));
    PlayerTeam->TeamTaggedEvent.Add(this, &CombatSystemBase::HandleTeamTagged);
}

// Leaves without starting the flow unless both teams were found.
engine::Routine CombatSystemBase::StartFlow() {
    if (!OpponentTeam) engine::LogError("Combat System requires a RightTeam");
    if (!PlayerTeam || !OpponentTeam) co_return;
    CombatFlow->RegisterLeftTeam(PlayerTeam);
    CombatFlow->RegisterRightTeam(OpponentTeam);
    // Added before Initialise(), so that a completion raised during the set-up isn't missed.
    CombatFlow->CombatFlowCompleteEvent.Add(this, &CombatSystemBase::CombatSequenceComplete);
    co_await CombatFlow->Initialise();
}

// A team without combatants counts as missing.
bool CombatSystemBase::HasBothTeams() const {
    return PlayerTeam && OpponentTeam && !PlayerTeam->Combatants.empty() && !OpponentTeam->Combatants.empty();
}

engine::Routine CombatSystemBase::LoadBackground() {
    if (!BackgroundTransform) co_return;
    // The atlas is awaited before the picture is shown, so that its sprites are there when the
    // background appears.
    if (!CombatBGAtlasName.empty()) co_await SpriteAtlasLateBinder::Instance()->ForceLoadAtlasAsync(CombatBGAtlasName);
    co_await ShowPlace(BackgroundTransform, CombatBGAssetName, CombatBGBundleName);
}

// Adds up the destroyed blocks by type: events with 3 and then 2 blocks of one type leave 5. Both
// the counts and the board's listeners are cleared first, so calling this again starts from zero
// and counts nothing twice. The clearing also drops listeners that others have added to the event.
void CombatSystemBase::ListenToBoard() {
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    BlocksDestroyed.Clear();
    if (!board || !board->GameBoardInstance) return;
    board->GameBoardInstance->BlocksDestroyedEvent.Clear();
    board->GameBoardInstance->BlocksDestroyedEvent.Add(
        this,
        [this](DropGameBoard*, const DropGameBoard::BlocksDestroyedArgs& e) { BlocksDestroyed[e.Type] += e.Count; });
}

void CombatSystemBase::WireScreens() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    if (Specials && Specials->SpecialButton)
        Specials->SpecialButton->Clicked.Add(this, &CombatSystemBase::SpecialActivated);
    ListenToBoard();
    // Show the switches as the player left them last time. They take effect only with the first move.
    if (AutoPlayToggle) AutoPlayToggle->SetQuietly(AutoPlayEnable());
    if (SpeedUpToggle) {
        // Set quietly and before the listener is added, so that showing the stored choice doesn't
        // already speed up the battle.
        SpeedUpToggle->SetQuietly(SpeedUpEnable());
        SpeedUpToggle->Changed.Add(this, &CombatSystemBase::BattleSpeedToggle);
    }
    if (BattleUICamera && !StateManager::IsNull()) {
        // Kept so that LeaveBattle() can put the former camera back.
        OldUICamera = StateManager::Instance()->CurrentUICamera;
        StateManager::Instance()->CurrentUICamera = BattleUICamera;
    }
    if (GameHelp) ExtensionMethods::LocaliseAllTexts(GameHelp);
    if (!engine::Device().has_focus) OnFocus(false);  // the window has lost focus while the battle was loading
    if (ConsumableActivationPanel) ConsumableActivationPanel->Initialise();
    SetConsumablesEnabled(false);  // until the player's first turn begins
    if (ConsumableSelectPopup) ConsumableSelectPopup->Initialise();
    if (ConsumableIconControl)
        for (const auto& effect : user.GetEffectsByScope(PlayerEffect::EffectScope::Battle))
            if (effect->PlayerEffect()) ConsumableIconControl->ActivateIcon(*effect->PlayerEffect());
    if (CurrentModifierPanel) CurrentModifierPanel->PreloadDescriptionPrefabs();
    for (const auto& [button, side] : {std::pair(LeftPlayerCombatEffectButton, CombatOrientation::Left),
                                       std::pair(RightPlayerCombatEffectButton, CombatOrientation::Right)})
        if (button) button->Clicked.Add(this, [this, side = side] { ShowCurrentCombatModifiers(side); });
}

// Ends the battle's hold on everything that outlives it. The flow's tasks stop first, then clock,
// sound and camera return to normal, then the listeners go, and only after that are the teams torn
// down.
void CombatSystemBase::LeaveBattle() {
    if (CombatFlow) CombatFlow->StopAllTasks();  // the teams are about to be destroyed
    Paused = false;
    // Goes through SetCombatTimeScale() rather than the clock alone, so that the physics step is
    // reset along with the speed.
    SetCombatTimeScale(1);
    ZXAudioManager::ResumeAllSound();
    if (OldUICamera && !StateManager::IsNull()) StateManager::Instance()->CurrentUICamera = OldUICamera;
    // Removes just this object's listener and leaves those of others. The buttons below are
    // cleared completely.
    if (CombatFlow) CombatFlow->CombatFlowCompleteEvent.RemoveAll(this);
    if (PlayerTeam) PlayerTeam->TeamTaggedEvent.RemoveAll(this);
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (board && board->GameBoardInstance) board->GameBoardInstance->BlocksDestroyedEvent.RemoveAll(this);
    for (const auto& button : {LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton})
        if (button) button->Clicked.RemoveAll();
    if (SpeedUpToggle) SpeedUpToggle->Changed.RemoveAll();
    if (Specials && Specials->SpecialButton) Specials->SpecialButton->Clicked.RemoveAll();
    if (ConsumableActivationPanel) ConsumableActivationPanel->Teardown();
    if (ConsumableSelectPopup) ConsumableSelectPopup->Teardown();
    if (RewardsDrawer) RewardsDrawer->TearDown();
    TearDownTeams();
    // Without a background there is nothing to return.
    if (!BackgroundTransform || CombatBGAssetName.empty()) return;
    if (!CombatBGAtlasName.empty()) SpriteAtlasLateBinder::Instance()->ForceUnloadAtlas(CombatBGAtlasName);
    DataLoader::ReturnAsset(CombatBGAssetName, true, false, false);
}

void CombatSystemBase::TearDownTeams() {
    for (TagTeam* team : {LeftTeam(), RightTeam()})
        if (team) team->TearDown();
}

engine::Object* CombatSystemBase::GetLeftAnchor() const {
    return PlayerTeam ? PlayerTeam->GetObject() : nullptr;
}

engine::Object* CombatSystemBase::GetRightAnchor() const {
    return OpponentTeam ? OpponentTeam->GetObject() : nullptr;
}

// Passes the player team's event on with its original sender, so listeners can subscribe to the
// battle instead of the team.
void CombatSystemBase::HandleTeamTagged(TagTeam* sender, const TagTeam::TeamTagEventArgs& e) {
    TeamTagEvent.Raise(sender, e);
}

// Time must run normally again, however the battle was left.
void CombatSystemBase::OnSingletonDestroy() {
    if (Initialised) SetCombatTimeScale(1);
    ListenerHandlerSingleton::OnSingletonDestroy();
}

// Moves on to the next round and returns false when there is none. The index counts from 0: with
// three rounds, going from 1 to 2 shows the banner as round 3 of 3 and returns true. The next call
// reaches 3, stops the music and returns false.
bool CombatSystemBase::SetNextRound() {
    if (++CurrentRoundIndex >= RoundCount()) {
        ZXAudioManager::StopBattleMusic();
        return false;
    }
    if (RoundBanner) RoundBanner->SetRoundNumber(CurrentRoundIndex + 1, RoundCount());
    // A banner left from the last round would otherwise keep CanPause() false and the option
    // buttons hidden.
    if (PlayerTeam->KOBanner && PlayerTeam->KOBanner->Showing) PlayerTeam->KOBanner->HideKOBanner();
    return true;
}

engine::Routine CombatSystemBase::PlayRoundBanner() {
    co_await engine::NextFrame();
}

engine::Routine CombatSystemBase::PlayBannerExit() {
    if (RoundBanner) co_await RoundBanner->PlayBannerExitAnimation();
}

// ---- Pause, speed, leaving ----

bool CombatSystemBase::CanPause() const {
    // Checks the whole hierarchy, so a screen that is active itself but sits under a hidden parent
    // doesn't count as shown.
    const auto is_shown = [](const engine::Object* object) { return object && object->ActiveInHierarchy(); };
    if (Curtain::IsAnyDown()) return false;
    if (TypedCombatFlow && TypedCombatFlow->IsOver) return false;
    if (DefeatScreenComponent && is_shown(DefeatScreenComponent->GetObject())) return false;
    if (PostBattleScreen && is_shown(PostBattleScreen->Root)) return false;
    if (PlayerTeam && PlayerTeam->KOBanner && PlayerTeam->KOBanner->Showing) return false;
    // An open pause screen isn't among these conditions. That is why Pause() can open it and still
    // have PauseNoPopup() succeed.
    return !is_shown(GameHelp);
}

void CombatSystemBase::Pause() {
    if (!PauseScreen || !CanPause()) return;
    ExtensionMethods::LocaliseAllTexts(PauseScreen);
    if (CurrentModifierPanel) CurrentModifierPanel->ShowPanel(false);
    PauseScreen->SetActive(true);
    // Stops the clock and the sound. It asks CanPause() once more, because it can also be called
    // without the pause screen.
    PauseNoPopup();
}

void CombatSystemBase::PauseNoPopup() {
    if (!CanPause()) return;
    Paused = true;
    // Sets the scale alone. The physics step keeps its value, as it does in SetCombatTimeScale()
    // when the scale is 0.
    engine::Clock::SetScale(0);
    ZXAudioManager::PauseAllSound();
}

void CombatSystemBase::Unpause() {
    if (!PauseScreen) return;
    PauseScreen->SetActive(false);
    Paused = false;
    engine::Clock::SetScale(1);
    ZXAudioManager::ResumeAllSound();
    // Pausing has overwritten the speed with 0, so it is taken from the switch again: 2 if the
    // switch is on, otherwise 1. The pitch follows.
    ToggleBattleSpeed(SpeedUpToggle && SpeedUpToggle->IsOn());
}

// With a base step of 0.02, double speed gives a step of 0.04, which still passes in 0.02 seconds
// of real time. A scale of 0 leaves the step alone, because a step of 0 would be useless to
// physics.
void CombatSystemBase::SetCombatTimeScale(float scale) {
    engine::Clock::SetScale(scale);
    // Keep the number of physics steps per frame the same at any speed.
    if (BaseFixedTimeStep > 0 && scale > 0) engine::Clock::SetPhysicsStep(BaseFixedTimeStep * scale);
}

// Changes clock and pitch but doesn't store the choice, so Unpause() can use it freely.
// BattleSpeedToggle() stores it as well.
void CombatSystemBase::ToggleBattleSpeed(bool speedUp) {
    SetCombatTimeScale(speedUp ? 2 : 1);
    ZXAudioManager::SetGroupPitch(SoundGroup::Battle, speedUp ? 1.498f : 1);
    ZXAudioManager::SetGroupPitch(SoundGroup::Monsters, speedUp ? 1.335f : 1);
    ZXAudioManager::SetGroupPitch(SoundGroup::Music, speedUp ? 1.335f : 1);
}

void CombatSystemBase::BattleSpeedToggle(bool speedUp) {
    ToggleBattleSpeed(speedUp);
    SetSpeedUpEnable(speedUp);
}

void CombatSystemBase::SetBattleSpeed(float speed) {
    SetCombatTimeScale(speed);
    // The pitch rises more slowly than the speed: 2 gives 0.9 / 2 + 1 = 1.45, and 1.1 gives
    // exactly 1. The speed must not be 0, because it is the divisor.
    SetPitch((speed - 1.1f) / speed + 1);
}

void CombatSystemBase::SetPitch(float pitch) {
    for (const SoundGroup group : {SoundGroup::Battle, SoundGroup::Monsters, SoundGroup::Music})
        ZXAudioManager::SetGroupPitch(group, pitch);
}

// Pauses when the window is minimised, so that the player finds the battle as they left it. If that wasn't possible,
// pauses when the window is restored.
void CombatSystemBase::OnPause(bool) {
    Pause();
}

void CombatSystemBase::OnFocus(bool focused) {
    // Ends a wait from an earlier loss of focus, so at most one runs at a time. Regaining the
    // focus cancels the wait, but it doesn't close a pause screen that is already open.
    pausing_.Stop();
    if (!focused) pausing_ = Start(PauseOncePossible());
}

engine::Routine CombatSystemBase::PauseOncePossible() {
    while (!CanPause()) co_await engine::NextFrame();
    Pause();
}

bool CombatSystemBase::AutoPlayEnable() const {
    // Only a stored 1 means on.
    return engine::Preferences::GetInt(AutoPlayStatusKey) == 1;
}

void CombatSystemBase::SetAutoPlayEnable(bool enable) {
    engine::Preferences::SetInt(AutoPlayStatusKey, enable);
}

bool CombatSystemBase::SpeedUpEnable() const {
    return engine::Preferences::GetInt(SpeedUpStatusKey) == 1;
}

void CombatSystemBase::SetSpeedUpEnable(bool enable) {
    engine::Preferences::SetInt(SpeedUpStatusKey, enable);
}

void CombatSystemBase::DisableAutoPlay() {
    SetAutoPlayEnable(false);
    SetSpeedUpEnable(false);
    if (AutoPlayToggle) AutoPlayToggle->SetQuietly(false);  // a normal change would also toggle the board's AutoPlay
    // Changed the normal way, unlike the switch above, so that BattleSpeedToggle() hears of it and
    // brings clock and pitch back to normal.
    if (SpeedUpToggle) SpeedUpToggle->SetIsOn(false);
}

// With a surrender screen, the player is asked first. Without one, the battle ends at once.
void CombatSystemBase::TryEndBattle() {
    if (SurrenderScreenComponent)
        SurrenderScreenComponent->GetObject()->SetActive(true);
    else
        EndBattle();
}

void CombatSystemBase::HideSurrenderScreen() {
    if (SurrenderScreenComponent) SurrenderScreenComponent->GetObject()->SetActive(false);
}

void CombatSystemBase::EndBattle() {
    // Set before the screen is hidden, so that anything reacting to the hiding can already see the
    // decision.
    if (SurrenderScreenComponent) SurrenderScreenComponent->IsSurrenderPressed = true;
    HideSurrenderScreen();
    SetShown(PauseScreen, false);
    if (TypedCombatFlow) TypedCombatFlow->EndBattle();
}

void CombatSystemBase::SetAutoPlayToggleEnabled(bool enabled) {
    if (AutoPlayToggle) AutoPlayToggle->SetInteractable(enabled);
}

void CombatSystemBase::SetSpeedToggleEnabled(bool enabled) {
    if (SpeedUpToggle) SpeedUpToggle->SetInteractable(enabled);
}

// Speaks to the AutoPlayButton on the same object, whereas SetAutoPlayToggleEnabled() changes the
// toggle itself.
void CombatSystemBase::AutoplayInteractable(bool interactable) {
    if (!AutoPlayToggle) return;
    if (auto* button = AutoPlayToggle->GetObject()->Get<AutoPlayButton>()) button->Interactable(interactable);
}

// Items act on the team whose turn it is. In the enemy's turn, the player would heal the enemy.
void CombatSystemBase::SetConsumablesEnabled(bool enabled) {
    // Without a flow this is false, so the items are disabled. Disabling works at any time, but
    // enabling works only in the player's move.
    const bool is_players_move = CombatFlow && CombatFlow->WaitForPlayerCollectionProcess;
    if (ConsumableActivationPanel) ConsumableActivationPanel->SetEnabled(enabled && is_players_move);
}

// ---- Screens ----

void CombatSystemBase::ShowDefeatScreen() {
    if (!DefeatScreenComponent) return;
    SetCombatTimeScale(1);  // the player may have fought at double speed
    SetPitch(1);
    PlaySfxMusicDefeat();
    PlayBattleSound(SoundEvent::DefeatBanner);
    // Shown before the hint is chosen, so a screen without a hint text, or a game without hints,
    // still appears.
    DefeatScreenComponent->GetObject()->SetActive(true);
    engine::Text* hint = DefeatScreenComponent->HintText;
    if (!hint) return;
    const LocalisationManager& texts = *LocalisationManager::Convert();
    const std::vector<std::string> hints = texts.GetKeysThatContain("HINT_BATTLE_");
    hint->GetObject()->SetActive(!hints.empty());
    // Choosing at random needs at least one entry.
    if (hints.empty()) return;
    const std::string& chosen = hints[size_t(engine::RandomInt(0, int(hints.size())))];
    // If the chosen key has no text, the hint stays empty.
    hint->SetContent(texts.LocaliseTextFromId(chosen).value_or(""));
}

void CombatSystemBase::HideDefeatScreen() {
    if (!DefeatScreenComponent) return;
    DefeatScreenComponent->GetObject()->SetActive(false);
    // Without a board system there is no input to switch on again, and hiding the screen is all
    // that remains.
    if (CollectionSystemBase::IsNull()) return;
    if (IGameController* input = CollectionSystemBase::Instance()->InputController) input->SetIsEnabled(true);
}

void CombatSystemBase::HideVictoryScreen() {
    if (PostBattleScreen && PostBattleScreen->Root) PostBattleScreen->Root->SetActive(false);
}

void CombatSystemBase::SetPauseButonEnabled(bool enabled) {
    if (PauseButton) PauseButton->SetInteractable(enabled);
}

void CombatSystemBase::PlayBigHitEffects() {
    for (const engine::Ref<engine::Animator>& animator : ShakeAnimators) {
        if (!animator) continue;
        animator->Trigger("CriticalHit");
        animator->Trigger("ui_shake");
    }
}

void CombatSystemBase::PlaySfxMusicDefeat() {
    // Stopped first, so that the battle music doesn't play over the defeat tune.
    ZXAudioManager::StopBattleMusic();
    PlayBattleSound(SoundEvent::MusDefeat);
}

void CombatSystemBase::PlaySfxMusicVictory() {
    ZXAudioManager::StopBattleMusic();
    PlayBattleSound(SoundEvent::MusVictory);
}

// ---- Panels and pages over the fight ----

void CombatSystemBase::ShowModifiers(const CombatantBase* combatant) {
    if (!CurrentModifierPanel || !IsLoaded()) return;  // not during a dialogue before the first move
    if (combatant) {
        CurrentModifierPanel->AddModifierDescriptions(CombatEffectResolver::Instance()->GetActiveModifiers(*combatant));
        CurrentModifierPanel->SetCombatant(combatant->MonsterData, combatant->PlayerTeam);
    } else {
        // An empty list replaces the descriptions of the creature shown before, which would
        // otherwise still be there.
        CurrentModifierPanel->AddModifierDescriptions({});
    }
    CurrentModifierPanel->ShowPanel(true);
}

void CombatSystemBase::ShowCurrentCombatModifiers(CombatOrientation orientation) {
    // An orientation other than left or right gives no team, and the panel then opens empty.
    const TagTeam* team = orientation == CombatOrientation::Left    ? LeftTeam()
                          : orientation == CombatOrientation::Right ? RightTeam()
                                                                    : nullptr;
    ShowModifiers(team ? team->CurrentCombatant.Get() : nullptr);
}

void CombatSystemBase::ShowSelectedCombatModifiers(CombatantBase* combatantBase) {
    ShowModifiers(combatantBase);
}

void CombatSystemBase::ShowGameHelp() {
    // Puts the page back to its starting position, wherever the player had scrolled to the last
    // time.
    if (GameHelpScroll) GameHelpScroll->SetNormalizedPosition({0, 1});
    SetShown(GameHelp, true);
}

void CombatSystemBase::HideGameHelp() {
    SetShown(GameHelp, false);
}

void CombatSystemBase::ShowElementGuidePopup() {
    if (!IsLoaded()) return;
    // Gives None for a missing team or one without a current creature, so the guide can open even
    // then.
    const auto element = [](const TeamBase* team) {
        return team && team->CurrentCombatant ? team->CurrentCombatant->CombatantElement : ElementType::None;
    };
    auto* guide = ElementGuidePopup ? ElementGuidePopup->GetInChildren<game::ElementGuide>(true) : nullptr;
    if (guide && CombatFlow) guide->InitElementGuide(element(CombatFlow->LeftTeam), element(CombatFlow->RightTeam));
    SetShown(ElementGuidePopup, true);
    PlayBattleSound(SoundEvent::Tooltip);
    ElementGuideOpened.Raise();
}

void CombatSystemBase::HideElementGuidePopup() {
    // Does nothing unless the popup is open, so ElementGuideClosed isn't raised for a guide that
    // was already closed.
    if (!ElementGuidePopup || !ElementGuidePopup->ActiveSelf()) return;
    ElementGuidePopup->SetActive(false);
    ElementGuideClosed.Raise();
}

}  // namespace game
