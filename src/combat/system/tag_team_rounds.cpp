// How rounds and battles end: with the next enemies, with a victory, or with a defeat, after which the player can
// revive the team or leave.

#include "battle/battle_challenge.h"
#include "battle/battle_links.h"
#include "battle/battle_loader.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/system/tag_team_combat_flow.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/tables/battle_table_entry.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "engine/anim/motion.h"
#include "engine/scene/reference.h"
#include "navigation/state_manager.h"
#include "online/analytics_system.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

namespace {

// Empty slots count as fallen. A team with no slots at all would also count as lost, because
// all_of is true for an empty range; CheckTeamLoss rules that case out first.
bool HasLost(const TeamBase& team) {
    return std::ranges::all_of(team.Combatants, [](const engine::Ref<CombatantBase>& combatant) {
        return !combatant || combatant->IsKnockedOut();
    });
}

}  // namespace

TagTeamCombatSystem* TagTeamCombatFlow::Story() {
    return TagTeamCombatSystem::TypedInstance();
}

void TagTeamCombatFlow::CloseBoard() {
    if (!CollectionSystemBase::IsNull()) CollectionSystemBase::Instance()->DisableUserInteraction();
}

// A missing board or input controller counts as closed.
bool TagTeamCombatFlow::IsBoardOpen() {
    if (CollectionSystemBase::IsNull()) return false;
    const IGameController* input = CollectionSystemBase::Instance()->InputController;
    return input && input->IsEnabled();
}

void TagTeamCombatFlow::StopSequence() {
    BattleSequenceCoroutine.Stop();
    // The empty handle tells StopRound that no turn is running.
    BattleSequenceCoroutine = {};
}

// The turn must be worked out before StopSequence clears the handle. If the player's team, index
// 0, was active, the enemy begins the next round, and the other way round; if no sequence was
// running, CurrentTurn stays as it is. From here until StartNextRound clears changes_round_,
// CheckTeamLoss ignores further losses.
void TagTeamCombatFlow::StopRound() {
    if (BattleSequenceCoroutine) CurrentTurn = ActiveTeamIndex == 0 ? eTurn::Enemy : eTurn::Player;
    StopSequence();
    changes_round_ = true;
}

void TagTeamCombatFlow::CloseSigns() {
    if (!ToolTipManager::IsNull()) ToolTipManager::Instance()->CloseIfShowing();
    const CombatSystemBase& system = *CombatSystemBase::Instance();
    if (system.CurrentModifierPanel) system.CurrentModifierPanel->ShowPanel(false);
}

// Returns at once. The check runs as a task of this flow and may take many frames, and EndBattle
// can stop it.
void TagTeamCombatFlow::ForceTeamLossCheck(TagTeam* team) {
    Start(CheckTeamLoss(team));
}

// Waits until the creature on the field has finished falling and the battle isn't paused, and only
// then judges the team. The reference is tested again in each frame because the team may disappear
// during the wait.
engine::Routine TagTeamCombatFlow::CheckTeamLoss(TeamBase* team) {
    const engine::Ref<TeamBase> checked = team;
    const auto is_falling = [&] {
        return checked && checked->CurrentCombatant && checked->CurrentCombatant->IsGoingKO;
    };
    while (is_falling() || CombatSystemBase::Instance()->Paused) co_await engine::NextFrame();
    // These conditions are read after the wait, since another check may have decided the round or
    // the battle in the meantime.
    if (!checked || IsOver || changes_round_ || checked->Combatants.empty() || !HasLost(*checked)) co_return;
    const DefeatScreen* defeat = CombatSystemBase::Instance()->DefeatScreenComponent;
    if (defeat && defeat->GetObject()->ActiveSelf()) co_return;  // already open: the player must not pay twice
    if (checked.Get() == PlayerTeam.Get())
        co_await Lose();
    else
        co_await WinRound();
}

// ---- Lost ----

engine::Routine TagTeamCombatFlow::Lose() {
    // Null outside a story battle. Then there is no reviver, no defeat message and no tracking,
    // and the loop below ends after one pass.
    const engine::Ref<TagTeamCombatSystem> system = Story();
    // Must be read before DisplayReviveScreen closes the board, or it would always be false.
    const bool was_open = IsBoardOpen();
    CloseSigns();
    if (PlayerTeam->KOBanner) PlayerTeam->KOBanner->HideKOBanner();  // nobody is left to replace the fallen one
    PlayerTeam->AskForNext(false);
    // Each pass asks the player once. Declining, or having no reviver, leaves the loop and ends
    // the battle; a failed revival asks again; a successful one returns, and the battle goes on
    // with the same enemies.
    for (;;) {
        co_await DisplayReviveScreen();
        CombatSystemBase::Instance()->DisableAutoPlay();
        if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance()) co_await board->SetAutoPlay(false);
        if (!Revive || !system || !system->CombatReviver) break;
        // ReviveTeam is passed as a callback, so the reviver decides when, and whether, the
        // creatures get up. CanRevive is read only after the routine has finished.
        co_await system->CombatReviver->DoRevive([this] { ReviveTeam(); });
        if (!system->CombatReviver->CanRevive) continue;  // the revival has failed: the player chooses again
        ++system->RevivesUsed;
        if (!was_open) CloseBoard();  // the board stays shut while it isn't the player's move
        co_return;
    }
    if (system) {
        system->SendDefeatMessage();
        system->HideDefeatScreen();
        if (const auto battle = system->BattleData) {
            const UserData& user = *DataLayer::Instance()->UserGameData;
            const BattleLoader* loader = BattleLoader::IsNull() ? nullptr : BattleLoader::Instance();
            // A battle counts as firstTime while its progress bit is unset. The bit is looked up
            // for the loader's tier if there is a loader, otherwise for the system's own.
            AnalyticsSystem::TrackBattle(
                {.battlePID = battle->PID,
                 .difficultyTier = system->DifficultyTier,
                 .firstTime = !user.GetBattleProgressBit(
                     battle->PID, loader ? loader->DifficultyTier : system->DifficultyTier, system->IsMainPathBattle),
                 .reviveCount = system->RevivesUsed,
                 .teamRating = user.UserTeamData.GetCurrentTeamRating(),
                 .blocksSwapped = system->BlocksSwapped,
                 .battleRating = battle->Rating(),
                 .usedKey = loader && loader->Key});
        }
    }
    // Must stay last: EndBattle stops the tasks of this flow, which can include the one running
    // this routine. That also keeps StartNextRound from continuing after it has called Lose.
    EndBattle();
}

engine::Routine TagTeamCombatFlow::DisplayReviveScreen() {
    CloseBoard();
    CombatSystemBase::Instance()->ShowDefeatScreen();
    // Cleared on every call, because Lose may ask again after a failed revival and must not reuse
    // the old answer. Without a screen Revive stays false, which Lose takes as a refusal.
    Revive = false;
    ReviveDecisionMade = !CombatSystemBase::Instance()->DefeatScreenComponent;  // without a screen, nobody can answer
    while (!ReviveDecisionMade) co_await engine::NextFrame();
}

// Revives every member of the team, not just the one on the field, and then clears away what
// belonged to the defeat: the consumable icons, the screen and its music. Only the challenges
// still open in this battle get ReviveReset.
void TagTeamCombatFlow::ReviveTeam() {
    for (const engine::Ref<CombatantBase>& combatant : PlayerTeam->Combatants)
        if (combatant) combatant->Revive();
    MarkAdvantages(PlayerTeam, EnemyTeam);
    CombatSystemBase& system = *CombatSystemBase::Instance();
    if (system.ConsumableIconControl) system.ConsumableIconControl->ClearAll();
    system.HideDefeatScreen();
    for (BattleChallengeBase* challenge : system.CombatChallenges) challenge->ReviveReset();
    ZXAudioManager::Stop(SoundEvent::MusDefeat, 0.5f);
    ZXAudioManager::StopBattleMusic();
    ZXAudioManager::PlayBattleMusic();
}

// ---- Won ----

engine::Routine TagTeamCombatFlow::WinRound() {
    // Comes first, so that the old turn can't go on while the next round is chosen, and a second
    // loss check can't start another change of round.
    StopRound();
    if (!CombatSystemBase::Instance()->SetNextRound()) {
        // Set before the first wait of the victory, so that pending loss checks return and
        // EndBattle does nothing.
        IsOver = true;
        co_await WinBattle();
        co_return;
    }
    CombatSystemBase::Instance()->PlaySfxMusicVictory();
    // The player's creature may have fallen together with the last enemy. Then there is no cheer,
    // and the pause for it is skipped too. The cheer is started, not awaited, so the pause lasts
    // VictoryDuration, 1.5 seconds by default, however long the animation is.
    if (!IsKnockedOut(PlayerTeam) && PlayerTeam->CurrentCombatant) {
        PlayerTeam->CurrentCombatant->Start(PlayerTeam->CurrentCombatant->VictoriousCoroutine());
        co_await engine::Seconds(VictoryDuration);
    }
    co_await StartNextRound();
}

// Replaces the teams from NextTeams, by default just the enemy's, while the others keep their
// creatures. The old members leave and are torn down, the banner covers the loading, and the new
// ones enter. After that the routine settles opponents, advantages and a fallen player creature
// before it lets the next turn begin.
engine::Routine TagTeamCombatFlow::StartNextRound() {
    const engine::Ref<CombatSystemBase> system = CombatSystemBase::Instance();
    const std::vector<engine::Ref<TagTeam>> coming = NextTeams();
    const auto slide_tabs = [&coming](engine::Routine (CombatTagTab::*slide)()) {
        for (const engine::Ref<TagTeam>& team : coming) SlideTab(team->PrimaryTagTab, slide);
    };
    for (const engine::Ref<TagTeam>& team : coming)
        if (team->CurrentCombatant) team->CurrentCombatant->ExitCombat();
    slide_tabs(&CombatTagTab::TransitionOut);
    if (system->Specials) system->Specials->SetButtonVisible(false);
    co_await engine::Seconds(1);
    for (const engine::Ref<TagTeam>& team : coming) {
        team->ClearTeam();
        team->TearDown();
    }
    co_await engine::Seconds(0.1f);
    co_await system->PlayRoundBanner();

    const int round = system->CurrentRoundIndex;
    for (const engine::Ref<TagTeam>& team : coming) {
        co_await team->PopulateTeamAtRound(round);
        // A round without creatures can't be played, so it is decided at once: an empty player
        // team loses, an empty enemy team loses the round and WinRound moves on. The banner has to
        // leave first, and this routine must end here because the call has taken over. Index 1 is
        // logged as round 2.
        if (!team->RoundCombatants.empty()) continue;
        engine::LogError((team.Get() == PlayerTeam.Get() ? "The player" : "The opponent") +
                         std::string(" has no creatures in round ") + std::to_string(round + 1));
        co_await system->PlayBannerExit();
        co_await (team.Get() == PlayerTeam.Get() ? Lose() : WinRound());
        co_return;
    }
    if (TagTeamCombatSystem* story = Story()) story->NoteOpponents();
    for (const engine::Ref<TagTeam>& team : coming) {
        team->LoadNextRoundCombatants(round);
        team->AnchorTeamMembers(team->RoundCombatants);
    }
    // Separate loops, so that with two coming teams the starting effects of both are added before
    // ReachNewcomers is called for either.
    for (const engine::Ref<TagTeam>& team : coming) team->AddInitialCombatEffects();
    for (const engine::Ref<TagTeam>& team : coming) CombatEffectResolver::Instance()->ReachNewcomers(team->Combatants);
    slide_tabs(&CombatTagTab::TransitionIn);
    for (const engine::Ref<TagTeam>& team : coming) team->ExitAllCombatants();
    co_await engine::Seconds(0.1f);
    for (const engine::Ref<TagTeam>& team : coming) team->EnterCurrentCombant();
    co_await system->PlayBannerExit();
    if (system->Specials) system->Specials->SetButtonVisible(true);
    co_await PreparationSequence();

    // Read only now, because the creatures on the field were replaced above. If either side has
    // none, no opponents are set.
    CombatantBase *ours = PlayerTeam->CurrentCombatant, *theirs = EnemyTeam->CurrentCombatant;
    if (ours && theirs) {
        theirs->SetOpponent(ours);
        ours->SetOpponent(theirs);
    }
    MarkAdvantages(EnemyTeam, PlayerTeam);
    MarkAdvantages(PlayerTeam, EnemyTeam);
    // Index 0 is the player's place in TeamOrder. Which side moves next is kept apart from it, in
    // CurrentTurn, which StopRound has set.
    ActiveTeamIndex = 0;
    EndOfTurn();
    if (HasLost(*PlayerTeam)) co_await Lose();  // both teams fell at once
    EnableTagging();
    if (IsKnockedOut(PlayerTeam)) EnablePlayerTeamTagging(true);  // the player's move has hidden the tabs
    // The round can't start with a fallen creature on the player's side. The loop waits until a
    // replacement is on the field; during auto-play the team chooses it itself.
    while (IsKnockedOut(PlayerTeam)) {
        if (IsAutoPlaying()) co_await PlayerTeam->MakeTagDecision();
        co_await engine::NextFrame();
    }
    // Tagging was enabled above so that the player could replace a fallen creature. If the enemy
    // begins, it is taken away again.
    if (CurrentTurn == eTurn::Enemy) DisableTagging();
    // Cleared only when the round is ready, and before the flow continues, because loss checks in
    // the next turn would otherwise be ignored.
    changes_round_ = false;
    OnCombatFlowComplete();
}

engine::Routine TagTeamCombatFlow::WinBattle() {
    // Challenges already met keep their state and the unmet ones are reset. This comes before
    // FinishBattle sends the results.
    for (BattleChallengeBase* challenge : CombatSystemBase::Instance()->CombatChallenges)
        if (!challenge->IsComplete) challenge->Reset();
    co_await FinishBattle(true);
}

// Shuts off every control before it sends the results, so the player can't change the battle any
// more. The cheer and the unloading of the board follow, and the result screen comes last. With
// is_won false the cheer is left out.
engine::Routine TagTeamCombatFlow::FinishBattle(bool is_won) {
    const engine::Ref<CombatSystemBase> system = CombatSystemBase::Instance();
    CloseSigns();
    system->SetPauseButonEnabled(false);
    system->SetAutoPlayToggleEnabled(false);
    system->SetSpeedToggleEnabled(false);
    CloseBoard();
    HideAllTagTabs();
    system->SetCombatTimeScale(1);
    if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance()) co_await board->SetAutoPlay(false);

    // Sent before the cheer, so the reply can arrive while it plays. The loop after
    // ShowVictoryScreen waits for whatever time is still needed, and is skipped if there is no
    // PostBattleScreen.
    system->SendBattleResults();
    system->SetupPostBattleScreen();
    system->PlayJingle(is_won);
    if (PlayerTeam->KOBanner) PlayerTeam->KOBanner->HideKOBanner();
    if (is_won && !IsKnockedOut(PlayerTeam) && PlayerTeam->CurrentCombatant) {
        const engine::Motion::Timing timing(0.4f, engine::Ease::InOut, 0.9f);
        engine::Motion::Fade(DropCollectionSystem::TypedInstance(), 0, timing);
        co_await PlayerTeam->CurrentCombatant->VictoriousLoopCoroutine();
    }
    StopCountingBlocks();
    co_await system->UnloadBoard();
    system->SetCombatTimeScale(1);  // a tap on the board may have sped up the cheering
    system->HideElementGuidePopup();
    if (system->CurrentModifierPanel) system->CurrentModifierPanel->ShowPanel(false);
    system->ShowVictoryScreen();
    while (system->PostBattleScreen && !system->PostBattleScreen->MBattleResultReceived) co_await engine::NextFrame();
    CombatSystemBase::SetPitch(1);
}

// ---- Leaving the battle ----

void TagTeamCombatFlow::EndBattle() {
    // A second call, or one after the battle has been won, changes nothing.
    if (IsOver) return;
    IsOver = true;
    StopCountingBlocks();
    StopSequence();
    StopAllTasks();  // also the next round, if it was about to begin
    CombatSystemBase& system = *CombatSystemBase::Instance();
    // Unlike after a victory, challenges that were met in this battle are lost as well. Those
    // completed in earlier battles are in the other list and stay complete.
    for (BattleChallengeBase* challenge : system.CombatChallenges) {
        challenge->IsComplete = false;
        challenge->Reset();
    }
    if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance()) {
        board->ClearHints();
        board->Start(board->SetAutoPlay(false));  // auto-play keeps the screen on
    }
    CloseSigns();
    system.SetPauseButonEnabled(false);
    system.SetAutoPlayToggleEnabled(false);
    system.SetSpeedToggleEnabled(false);
    system.TearDownMonsters();
    CloseBoard();
    system.SetCombatTimeScale(1);
    // Has to be started after StopAllTasks, which would otherwise stop it too.
    Start(EndBattleInternal());
}

engine::Routine TagTeamCombatFlow::EndBattleInternal() {
    co_await engine::NextFrame();
    ZXAudioManager::StopAllSound();
    ZXAudioManager::StopBattleMusic();
    CombatSystemBase::SetPitch(1);
    ZXAudioManager::ResumeAllSound();
    // Removes only effects with battle scope; the player's other effects remain.
    if (const auto user = DataLayer::Instance()->UserGameData)
        user->RemoveEffectsByScope(PlayerEffect::EffectScope::Battle);
    while (StateManager::IsChangingState()) co_await engine::NextFrame();
    // A minor state is shown over a major one, here the map. Over the battle, it wouldn't be visible.
    StateManager::ChangeState(LoseExitState, LoseExitState.IsMajor() ? State::Type() : State::Type(State::Map()));
}

}  // namespace game
