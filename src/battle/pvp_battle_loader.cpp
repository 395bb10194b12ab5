#include "battle/pvp_battle_loader.h"

#include "arena/pvp_team_combat_system.h"
#include "battle/battle_scenes.h"
#include "board/core/collection_system_base.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/global.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/records/user_pvp_data.h"
#include "persistence/orvane_accounts.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(PvPBattleLoader)

// ---- In ----

engine::Routine PvPBattleLoader::LoadStateData() {
    constexpr int kBoard = 1;
    const auto combat = LoadBattleScene("CombatPvPTeam"), collection = LoadBattleScene("CollectionMonsterDrop");
    CombatScene = co_await combat;
    CollectionScene = co_await collection;
    if (!CombatScene || !CollectionScene || CombatSystemBase::IsNull() || CollectionSystemBase::IsNull()) co_return;
    CombatSystemBase* fight = CombatSystemBase::Instance();
    fight->Start(fight->Initialise(Friendling));
    CollectionSystemBase* board = CollectionSystemBase::Instance();
    board->Start(board->Initialise(kBoard, false, {}));
    co_await engine::Until(&IsBattleReady);
    LinkCombatAndCollectionSystems();
}

void PvPBattleLoader::OnEnterState(State::BattlePvP, State::Type) {
    Start(PostLoadBattle());
}

engine::Routine PvPBattleLoader::PostLoadBattle() {
    IsPostBattleInitialized = false;
    while (StateManager::IsChangingState()) co_await engine::NextFrame();
    if (CombatSystemBase::IsNull() || !CombatSystemBase::Instance()->Initialised) {
        // The log says why. It is no defeat.
        DataLayer::Instance()->PvPData->TrophyToLoseIfClose = 0;
        Dispatcher::Send(MPvPBattleCallOff::CMsg{.UserID = OrvaneAccounts::UserID()});
        Leave();
        co_return;
    }
    PvPTeamCombatSystem* arena = PvPTeamCombatSystem::TypedInstance();
    if (arena) arena->AddInitialCombatEffects();
    ZXAudioManager::PlayArenaBattleMusic();
    if (arena && arena->RoundsInFight != 1) {
        co_await arena->PlayRoundBanner();
        co_await arena->PlayBannerExit();
    }
    if (arena) arena->TypedCombatFlow->HasBegun = true;
    if (!arena || !arena->TypedCombatFlow->IsOver) GiveFirstMove();  // he has thought better of it
    IsPostBattleInitialized = true;
    BattleStartedEvent.Raise({});
}

// ---- Out ----

void PvPBattleLoader::Leave() {
    StateManager::ChangeState<State::PvPArena>(State::Hub());
}

void PvPBattleLoader::OnExitState(State::BattlePvP, State::Type) {
    StopAllTasks();
    Global::BattleMode = BattleModeType::Regular;  // the next one may be a battle of the story
    // With the whole state goes all that is in it.
    if (StateManager::IsChangingMajorState() || CollectionSystemBase::IsNull()) return;
    StopCountingBlocks();
    Start(UnloadCollectionScene());
    if (PvPTeamCombatSystem* arena = PvPTeamCombatSystem::TypedInstance()) arena->TearDownTeams();
}

engine::Routine PvPBattleLoader::UnloadCollectionScene() {
    co_await unloading_;
    UnLinkCombatAndCollectionSystems();
    co_await (unloading_ = UnloadBoardScene(CollectionScene));
    co_await engine::Scene::FreeUnusedAssets();
}

// Here the fight goes first.
engine::Routine PvPBattleLoader::UnloadStateData() {
    co_await unloading_;
    UnLinkCombatAndCollectionSystems();
    co_await (unloading_ = UnloadBattleScene(CombatScene));
    co_await (unloading_ = UnloadBattleScene(CollectionScene));
    co_await engine::Scene::FreeUnusedAssets();
}

}  // namespace game
