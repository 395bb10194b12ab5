/*
 * Starts the fight of an arena battle and links its board, then runs the opening: music, banner,
 * first move. Everything in the opening waits until the state change is over. If the battle can't
 * begin, the player is sent back to the arena instead.
 */
#include "battle/pvp_battle_loader.h"

#include "arena/pvp_team_combat_system.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/global.h"
#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "data/messages/records.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(PvPBattleLoader)

// ---- Loading and opening ----

engine::Routine PvPBattleLoader::LoadStateData() {
    constexpr int kBoard = 1;  // its PID in board/boards.json
    co_await LoadScenes("CombatPvPTeam");
    // The fight is looked up and started only if its scenes are there.
    if (!AreScenesLoaded()) co_return;
    CombatSystemBase* fight = CombatSystemBase::Instance();
    fight->Start(fight->Initialise(Friendling));
    co_await LinkBoard(kBoard, "");
}

engine::Routine PvPBattleLoader::PostLoadBattle() {
    // Stays false if the battle can't begin; otherwise it turns true just before
    // BattleStartedEvent.
    IsPostBattleInitialized = false;
    while (StateManager::IsChangingState()) co_await engine::NextFrame();
    if (!CanBegin()) {  // the log says why
        Dispatcher::Send(MPvPTrophiesLoseIfClose::CMsg{.UserID = OrvaneAccounts::UserID(), .IsFree = true});
        Leave();
        co_return;
    }
    PvPTeamCombatSystem* arena = PvPTeamCombatSystem::TypedInstance();
    if (arena) arena->AddInitialCombatEffects();
    ZXAudioManager::PlayArenaBattleMusic();
    // A fight of a single round opens without a banner; with 3 rounds, the first move waits until
    // the banner has come and gone.
    if (arena && arena->RoundsInFight != 1) {
        co_await arena->PlayRoundBanner();
        co_await arena->PlayBannerExit();
    }
    if (arena) arena->TypedCombatFlow->HasBegun = true;
    if (!arena || !arena->TypedCombatFlow->IsOver) GiveFirstMove();  // the player may have left during the banner
    IsPostBattleInitialized = true;
    BattleStartedEvent.Raise({});
}

// ---- Leaving ----

void PvPBattleLoader::Leave() {
    StateManager::ChangeState<State::PvPArena>(State::Hub());
}

void PvPBattleLoader::OnExitState(State::BattlePvP exited, State::Type nextState) {
    // Reset before the base class handles the exit.
    Global::BattleMode = BattleModeType::Regular;  // the next battle may be one of the story
    BattleLoaderBase::OnExitState(exited, nextState);
}

}  // namespace game
