/*
 * Runs a battle between two teams as a chain of passes, each with a half for the player and then
 * one for the enemy. Initialise() loads and links the teams and starts the first pass, which waits
 * for HasBegun. OnCombatFlowComplete() ends a pass and starts the next; CurrentTurn, carried over
 * between them, decides whether the player's half runs or is skipped. Each half goes through
 * preparation, modifiers, blocks from the board and attack, with checks for a lost team in
 * between. The routine learns that the board is done by polling flags such as
 * WaitForPlayerCollectionProcess once a frame.
 */
#include "combat/system/tag_team_combat_flow.h"

#include "battle/battle_challenge.h"
#include "battle/battle_sound.h"
#include "board/ai/drop_opponent_collector.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/system/combat_system_base.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "engine/scene/reference.h"
#include "navigation/busy.h"
#include "online/clock/timer_manager.h"

namespace game {

REGISTER(TagTeamCombatFlow)

namespace {

// The effect depends on the player's gender, looked up at each call. Callers must allow for null.
const CombatEffectData* ProtagonistSpecial() {
    const bool is_male = DataLayer::Instance()->UserGameData->gender == Gender::Male;
    return CombatEffectsDataTable::GetEffectData(is_male ? EffectType::ProtagonistSpecialMale
                                                         : EffectType::ProtagonistSpecialFemale);
}

}  // namespace

// Without a board this is false, as if the player had control.
bool TagTeamCombatFlow::IsAutoPlaying() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board && board->AutoPlay;
}

// A missing team or an empty place on the field counts as not knocked out, so loops that wait on
// this end in that case too.
bool TagTeamCombatFlow::IsKnockedOut(const TeamBase* team) {
    return team && team->CurrentCombatant && team->CurrentCombatant->IsKnockedOut();
}

// Also true while the creature is still on its way to a knock-out. Use this to keep a creature
// from acting or being attacked, and IsKnockedOut() to decide on a replacement.
bool TagTeamCombatFlow::IsFalling(const TeamBase* team) {
    return IsKnockedOut(team) || (team && team->CurrentCombatant && team->CurrentCombatant->IsGoingKO);
}

// ---- Set-up ----

engine::Routine TagTeamCombatFlow::Initialise() {
    // A second call returns at once, even while the first is still loading. Its return therefore
    // doesn't mean that the teams are ready; Initialised does.
    if (Initialised || Initialising) co_return;
    Initialising = true;
    SetInitialTeamOrder();
    // Both teams are started before the wait, so they load side by side and the loop below lasts
    // only as long as the slower one.
    PlayerTeam->Start(PlayerTeam->Initialise());
    EnemyTeam->Start(EnemyTeam->Initialise());
    while (!PlayerTeam->Initialised || !EnemyTeam->Initialised) co_await engine::NextFrame();

    // Each team hears of the other's switches. The links are made only now that both teams have
    // finished their own set-up.
    PlayerTeam->TeamTaggedEvent.Add(EnemyTeam.Get(), &TagTeam::OpposingTeamTagOccured);
    EnemyTeam->TeamTaggedEvent.Add(PlayerTeam.Get(), &TagTeam::OpposingTeamTagOccured);
    PlayerTeam->SetOpposingTeam(EnemyTeam);
    EnemyTeam->SetOpposingTeam(PlayerTeam);
    // Only the player's team is listened to here, because a switch changes which special the
    // player can be offered.
    PlayerTeam->TeamTaggedEvent.Add(this, &TagTeamCombatFlow::TeamTagOccured);

    // Without the effects system nothing is hooked up, and PerformProtagnoistSpecial() applies the
    // special itself.
    if (!CombatVisualFXSystem::IsNull()) {
        CombatVisualFXSystem& effects = *CombatVisualFXSystem::Instance();
        const CombatEffectData* special = ProtagonistSpecial();
        if (special && !special->Animation.empty()) {
            co_await effects.LoadBattleEffectAsync(special->Animation, CombatOrientation::Left);
            // The blow lands when the clip raises its event, not when the special starts. The
            // effect has to be loaded before it can be hooked.
            effects.HookIntoAnimationEvents(special->Animation, CombatOrientation::Left, this,
                                            [this](engine::ClipEvent event) { HandleProtagonistSpecialEvent(event); });
        }
        for (const char* effect :
             {"fx_item_shield", "fx_item_health", "fx_item_stats", "fx_item_cleanse", "fx_status_stun"})
            co_await effects.LoadBattleEffectAsync(effect, CombatOrientation::Left);
    }
    CheckForSpecialActivation(true);
    HasTurnBegun = false;
    // This pass idles until HasBegun is set and the battle isn't paused.
    RunBattleSequence();
    CurrentTurn = eTurn::Player;
    Initialised = true;
}

// ---- The sequence of turns ----

// Whether the player holds a block, which disables other controls until it is put back. Quick players take one before
// their turn has properly begun: then the start of the turn mustn't enable these controls.
static bool HasTakenBlock() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board && !board->IsEnemyMove && board->Controller() && board->Controller()->HasStartedMove();
}

void TagTeamCombatFlow::RunBattleSequence() {
    BattleSequenceCoroutine = Start(RunBattleSequenceCoroutine());
}

// Keep the turn in this one routine. To end a round or the battle, CheckTeamLoss stops this routine, and continues on
// its own. A routine that is awaited here isn't stopped with it, and would carry on with the turn.
engine::Routine TagTeamCombatFlow::RunBattleSequenceCoroutine() {
    while (!HasBegun || CombatSystemBase::Instance()->Paused) co_await engine::NextFrame();
    // Set before anything below that works on the current team.
    ActiveTeamIndex = 0;
    StartOfTurn();
    const engine::Ref<CombatSystemBase> system = CombatSystemBase::Instance();

    if (CurrentTurn == eTurn::Player) {
        if (!IsAutoPlaying()) EnableTagging();
        // Modifiers come after the preparation and before the check, as they may themselves fell a
        // creature.
        co_await PlayerTeam->PreparationCoroutine();
        ApplyPlayerTurnStartModifiers();
        co_await CheckTeamLoss(PlayerTeam);
        OfferSpecial();
        HasTurnBegun = true;  // auto-play waits for this, and needs the special that OfferSpecial() has set
        if (system && system->TurnIndicator) {
            system->TurnIndicator->SetEnemyTurn(false);
            system->TurnIndicator->SetPlayerTurn();
        }
        if (system && !IsAutoPlaying() && !HasTakenBlock()) {
            system->SetConsumablesEnabled(true);
            system->AutoplayInteractable(true);
        }
        ScheduleHint();
        // The player may think for as long as they like. Their creature can fall meanwhile, but
        // the loss is handled only while the board is open.
        while (WaitForPlayerCollectionProcess) {
            co_await engine::NextFrame();
            if (IsKnockedOut(PlayerTeam) && IsBoardOpen()) co_await CheckTeamLoss(PlayerTeam);
        }

        // Items are closed before the attack. On auto-play they weren't opened in this half.
        if (system && !IsAutoPlaying()) system->SetConsumablesEnabled(false);
        co_await CheckTeamLoss(EnemyTeam);  // the player's own special may have felled all enemies
        co_await AttackSequence(PlayerTeam);
        co_await CheckTeamLoss(EnemyTeam);
        co_await CheckTeamLoss(PlayerTeam);
        // Changed before the end modifiers and their check: if the sequence is started afresh from
        // here on, it goes straight to the enemy's half.
        CurrentTurn = eTurn::Enemy;
        ApplyPlayerTurnEndModifiers();
        co_await CheckTeamLoss(PlayerTeam);
    }

    ActiveTeamIndex = 1;
    // Enemies can't hit a creature that is only just replacing a fallen one.
    while (PlayerTeam->IsSwitching()) co_await engine::NextFrame();
    co_await EnemyTeam->PreparationCoroutine();
    ApplyEnemyTurnStartModifiers();
    if (system && !IsAutoPlaying()) system->AutoplayInteractable(true);
    // The banner is left out for an enemy about to fall, whose turn won't be played as usual.
    if (system && system->TurnIndicator && !IsFalling(EnemyTeam)) system->TurnIndicator->SetEnemyTurn(0.8f);
    co_await CheckTeamLoss(EnemyTeam);
    co_await EnemyCollectionPhase();
    co_await CheckTeamLoss(PlayerTeam);
    co_await AttackSequence(EnemyTeam);
    co_await CheckTeamLoss(PlayerTeam);
    co_await CheckTeamLoss(EnemyTeam);
    // If the enemy's creature has fallen, the one that replaces it still gets the enemy's turn.
    if (!IsKnockedOut(EnemyTeam)) CurrentTurn = eTurn::Player;
    ApplyEnemyTurnEndModifiers();
    co_await CheckTeamLoss(EnemyTeam);

    EnableEnemyTeamTagging(true);
    // A player in control may switch here only to replace a fallen creature; otherwise they wait
    // for their own half. Auto-play may switch regardless.
    if (IsKnockedOut(PlayerTeam) || IsAutoPlaying()) EnablePlayerTeamTagging(true);
    co_await engine::Seconds(0.2f);
    co_await EnemyTag();
    // Auto-play considers a switch when the player is next or has a fallen creature. If the
    // enemy's replacement is next and the player's creature stands, it leaves the team alone.
    if (IsAutoPlaying() && (CurrentTurn == eTurn::Player || IsKnockedOut(PlayerTeam)))
        co_await PlayerTeam->MakeTagDecision();
    // Wait until the player has called in another creature, which may itself fall at once.
    while (IsKnockedOut(PlayerTeam)) {
        // Checked in every round of the wait, so that a team with nobody left to call in loses
        // instead of waiting for ever.
        co_await CheckTeamLoss(PlayerTeam);
        co_await engine::NextFrame();
        if (IsAutoPlaying()) co_await PlayerTeam->MakeTagDecision();  // the player has just switched auto play on
    }
    ActiveTeamIndex = 0;
    EndOfTurn();
    OnCombatFlowComplete();
}

// Prepares the next pass from CurrentTurn. Example: the enemy's creature falls in its own half, so
// CurrentTurn stays Enemy. Input is switched off, the base class isn't told, and the next pass
// skips the player's half. Once the replacement has had its turn and still stands, CurrentTurn is
// Player: input comes on and the next pass waits for a move.
void TagTeamCombatFlow::OnCombatFlowComplete() {
    HasTurnBegun = false;
    const bool is_players_turn = CurrentTurn == eTurn::Player;
    // Must be set before RunBattleSequence(), or the player's half would run through without
    // waiting for a move.
    WaitForPlayerCollectionProcess = is_players_turn;
    if (is_players_turn) CombatFlowBase::OnCombatFlowComplete();
    if (!CollectionSystemBase::IsNull())
        if (IGameController* input = CollectionSystemBase::Instance()->InputController)
            input->SetIsEnabled(is_players_turn);
    SetInitialTeamOrder();
    RunBattleSequence();
}

// Called once a pass, also when the pass has only the enemy's half. For challenges, a turn is thus
// a pass and not always a move by the player.
void TagTeamCombatFlow::StartOfTurn() {
    for (BattleChallengeBase* challenge : CombatSystemBase::Instance()->CombatChallenges) challenge->StartTurn();
    for (const TeamBase* team : {LeftTeam.Get(), RightTeam.Get()})
        for (const engine::Ref<CombatantBase>& combatant : team->Combatants)
            if (auto* member = dynamic_cast<TagTeamCombatant*>(combatant.Get())) member->ResetBlock();
}

// Not reached by a pass that CheckTeamLoss stops, so a challenge can't count on an EndTurn() for
// each StartTurn().
void TagTeamCombatFlow::EndOfTurn() {
    for (BattleChallengeBase* challenge : CombatSystemBase::Instance()->CombatChallenges) challenge->EndTurn();
}

// Works on the whole team, including members who aren't on the field.
void TagTeamCombatFlow::ApplyModifiers(TeamBase* team, ModifierLifetimePhase phase) {
    if (!team) return;
    CombatEffectResolver::Instance()->ExecuteLifetimePhaseReapplication(team->Combatants, phase);
    for (const engine::Ref<CombatantBase>& combatant : team->Combatants) {
        // Daze is shown from the start of the team's turn and taken away in the other phase.
        if (auto* member = dynamic_cast<TagTeamCombatant*>(combatant.Get()))
            member->ShowDaze(phase == ModifierLifetimePhase::TurnStart);
        // Done after the resolver has run, so that the icons show the lifetimes it has left.
        if (combatant && combatant->TagTab && combatant->TagTab->IconControl)
            combatant->TagTab->IconControl->UpdateIconLifetimes();
    }
}

// Schedules a hint for a player who hesitates.
void TagTeamCombatFlow::ScheduleHint() {
    // No hint during tutorials or on auto-play. The board keeps the timer's handle.
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (IsTutorialRunning() || !board || !board->OpponentCollector || board->AutoPlay) return;
    board->HighlightMoveHandle =
        TimerManager::AddTimer(Global::CConfig->BlockHintDelay, 1, this, &TagTeamCombatFlow::ShowHint);
}

void TagTeamCombatFlow::ShowHint() {
    // The board is looked up again, as it may have gone during the delay.
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (board && board->OpponentCollector) board->OpponentCollector->HighlightBestMove();
}

// ---- Tagging, preparation and attacks ----

void TagTeamCombatFlow::EnableTagging() {
    // Outside the player's turn this switches tagging off for both teams, despite the name.
    EnablePlayerTeamTagging(CurrentTurn == eTurn::Player);
    EnableEnemyTeamTagging(CurrentTurn == eTurn::Player);
}

void TagTeamCombatFlow::DisableTagging() {
    if (PlayerTeam) PlayerTeam->DisableTagging();
    if (EnemyTeam) EnemyTeam->DisableTagging();
}

void TagTeamCombatFlow::EnablePlayerTeamTagging(bool enable) {
    if (PlayerTeam) PlayerTeam->EnableTagging(enable);
}

void TagTeamCombatFlow::EnableEnemyTeamTagging(bool enable) {
    if (EnemyTeam) EnemyTeam->EnableTagging(enable);
}

engine::Routine TagTeamCombatFlow::PreparationSequence() {
    if (PlayerTeam) co_await PlayerTeam->PreparationCoroutine();
    if (EnemyTeam) co_await EnemyTeam->PreparationCoroutine();
}

engine::Routine TagTeamCombatFlow::AttackSequence(TeamBase* team) {
    if (team) co_await team->AttackCoroutine();
}

engine::Routine TagTeamCombatFlow::EnemyTag() {
    if (EnemyTeam) co_await EnemyTeam->MakeTagDecision();
}

// Returns without any blocks if the enemy can't act or either creature on the field is falling.
engine::Routine TagTeamCombatFlow::EnemyCollectionPhase() {
    ActiveTeamIndex = 1;
    const engine::Ref<CombatantBase> enemy = EnemyTeam->CurrentCombatant;
    if (!enemy || IsFalling(EnemyTeam) || !enemy->CanAttack || enemy->IsStunned || IsFalling(PlayerTeam)) co_return;
    CheckForSpecialActivation(true);
    if (EnemyTeam->MakeSpecialDecision(nullptr)) {
        // A special replaces the move on the board. The flag is left for the attack that follows.
        enemy->SpecialActivated = true;
        PlayBattleSound(SoundEvent::SpecialActivateOpponent);
        co_return;
    }
    OnPlayerTurnComplete(EnemyTeam);  // now the board plays for the enemy, or may give it some blocks
    while (WaitForOpponentCollectionProcess) co_await engine::NextFrame();
}

engine::Routine TagTeamCombatFlow::PostOppenentCollectionSpawn() {
    OnOpponentTurnComplete(CurrentTeam());
    while (WaitForPostOpponentTurnCollectionSpawn) co_await engine::NextFrame();
}

// ---- Specials ----

void TagTeamCombatFlow::CheckForSpecialActivation(bool interactable) {
    // Announces a special of the player's team by sound and event at every call, not just when it
    // becomes ready. An enemy's special is only shown; its sound comes when it is used.
    CombatSystemBase* system = CombatSystemBase::Instance();
    const TeamBase* team = CurrentTeam();
    if (!system || !team) return;
    const SpecialType type = ShowSpecial(team->CurrentCombatant, interactable);
    if (type == SpecialType::Protagonist) {
        PlayBattleSound(SoundEvent::SpecialReadyProtagonist);
        system->PlayerSpecialReadyEvent.Raise();
    } else if (type == SpecialType::Monster) {
        PlayBattleSound(SoundEvent::SpecialReadyMonster);
        system->MonsterSpecialReadyEvent.Raise();
    }
}

SpecialType TagTeamCombatFlow::ShowSpecial(CombatantBase* combatant, bool interactable) {
    const bool is_players = CurrentTeam() == PlayerTeam, is_ready = combatant && combatant->CanUseSpecial();
    const bool is_arena = Global::BattleMode == BattleModeType::PvP;  // where only creatures have specials
    // The first match wins. In the story, with both the protagonist's special and the creature's
    // ready, the result is Protagonist; in the arena the same state gives Monster. An enemy's
    // ready special gives Opponent, and no ready special gives Inactive, which is never
    // interactable.
    const SpecialType type = is_players && ProtagonistSpecialActivated && !is_arena ? SpecialType::Protagonist
                             : !is_ready                                            ? SpecialType::Inactive
                             : is_players                                           ? SpecialType::Monster
                                                                                    : SpecialType::Opponent;
    if (BattleSpecials* button = CombatSystemBase::Instance()->Specials)
        button->SetSpecial(type, type == SpecialType::Protagonist ? nullptr : combatant, !is_players,
                           interactable && type != SpecialType::Inactive);
    return type;
}

void TagTeamCombatFlow::OfferSpecial() {
    CheckForSpecialActivation(true);
    BattleSpecials* button = CombatSystemBase::Instance()->Specials;
    // Comes after the button has been set up. While the player holds a block, the special stays on
    // show but without its effects.
    if (button && HasTakenBlock()) button->DeactivateFx();
}

// The new creature has a special of its own, so the button is set up again. Switches marked as
// FriendlingTag leave it as it is.
void TagTeamCombatFlow::TeamTagOccured(TagTeam*, const TagTeam::TeamTagEventArgs& e) {
    if (!e.FriendlingTag) OfferSpecial();
}

engine::Routine TagTeamCombatFlow::PerformProtagnoistSpecial(std::function<void()> specialComplete) {
    // Reset before the animation, whose event sets it. Afterwards it tells whether the blow still
    // has to be dealt.
    special_has_struck_ = false;
    if (auto* combatant = dynamic_cast<TagTeamCombatant*>(PlayerTeam->CurrentCombatant.Get()))
        combatant->PlayAnimation("cheer", false, false, true);
    co_await CombatSystemBase::Instance()->PrepareForSpecial(SpecialType::Protagonist);
    const CombatEffectData* special = ProtagonistSpecial();
    if (special && !CombatVisualFXSystem::IsNull())
        co_await CombatVisualFXSystem::Instance()->PlayBattleEffectCoroutine(special->Animation, "start",
                                                                             CombatOrientation::Left, {}, 2, true);
    if (!special_has_struck_) HandleProtagonistSpecialEvent({});  // no animation has triggered it
    CombatSystemBase::Instance()->ReturnFromSpecial();
    // Cleared only now, so that the protagonist's special counts as ready until it is over.
    ProtagonistSpecialActivated = false;
    // The special takes the place of the creature's own attack.
    if (PlayerTeam->CurrentCombatant) PlayerTeam->CurrentCombatant->CanAttack = false;
    if (specialComplete) specialComplete();
}

void TagTeamCombatFlow::HandleProtagonistSpecialEvent(engine::ClipEvent) {
    special_has_struck_ = true;
    if (const CombatEffectData* special = ProtagonistSpecial())
        CombatEffectResolver::Instance()->AddCombatEffect(*special, 0, 1, -1);
    CombatSystemBase::Instance()->OnSpecialAction();
}

// ---- Tabs ----

void TagTeamCombatFlow::SlideTabs(engine::Routine (CombatTagTab::*slide)()) {
    for (const TeamBase* team : {LeftTeam.Get(), RightTeam.Get()})
        if (team)
            for (const engine::Ref<CombatantBase>& combatant : team->Combatants)
                if (combatant) SlideTab(combatant->TagTab, slide);
}

void TagTeamCombatFlow::HideAllTagTabs() {
    SlideTabs(&CombatTagTab::TransitionOut);
}

void TagTeamCombatFlow::ShowAllTagTabs() {
    SlideTabs(&CombatTagTab::TransitionIn);
}

// Only the creatures on the field. After HideAllTagTabs() the tabs of the others stay hidden.
void TagTeamCombatFlow::ShowPrimaryTagTabs() {
    for (const TeamBase* team : {LeftTeam.Get(), RightTeam.Get()})
        if (team && team->CurrentCombatant) SlideTab(team->CurrentCombatant->TagTab, &CombatTagTab::TransitionIn);
}

// Compares each member of `team` with the one opponent on the field, so it has to be called again
// when that opponent changes. With no opponent there, the marks stay as they were.
void TagTeamCombatFlow::MarkAdvantages(const TeamBase* team, const TeamBase* opponents) {
    const CombatantBase* opponent = opponents ? opponents->CurrentCombatant.Get() : nullptr;
    if (!team || !opponent) return;
    for (const engine::Ref<CombatantBase>& combatant : team->Combatants)
        if (combatant && combatant->TagTab)
            combatant->TagTab->EnableElementalAdvantage(
                ExtensionMethods::IsWeakerElement(combatant->CombatantElement, opponent->CombatantElement));
}

}  // namespace game
