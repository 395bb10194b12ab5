#include "battle/battle_loader.h"

#include "battle/battle_scenes.h"
#include "board/core/collection_system_base.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/tables/battle_table_entry.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"

namespace game {

SYSTEM(BattleLoader)

void BattleLoader::SetBattleParameters(BattleTier difficultyTier, int subchapterID,
                                       std::shared_ptr<BattleTableEntry> entry,
                                       std::optional<FriendlingOptionData> friendling, int displayedRating,
                                       bool hasKey) {
    DifficultyTier = difficultyTier;
    SubChapterID = subchapterID;
    BattleEntry = std::move(entry);
    Friendling = std::move(friendling);
    DisplayedRating = displayedRating;
    Key = hasKey;
}

// ---- In ----

engine::Routine BattleLoader::LoadStateData() {
    if (!BattleEntry) {
        engine::LogError("Nobody has said which battle to load");
        co_return;
    }
    const auto combat = LoadBattleScene("CombatTagTeam"), collection = LoadBattleScene("CollectionMonsterDrop");
    CombatScene = co_await combat;
    CollectionScene = co_await collection;
    BattleEntry->UserDisplayedRating = DisplayedRating;
    BattleEntry->SetUserSelectedTier(DifficultyTier);
    if (!CombatScene || !CollectionScene || CombatSystemBase::IsNull() || CollectionSystemBase::IsNull()) co_return;

    CombatSystemBase* fight = CombatSystemBase::Instance();
    fight->Start(fight->Initialise(BattleEntry, Friendling));
    CollectionSystemBase* board = CollectionSystemBase::Instance();
    board->Start(board->Initialise(ForTier(BattleEntry->CollectionConfigs, DifficultyTier), false,
                                   BattleEntry->SpawnTableOverride()));
    co_await engine::Until(&IsBattleReady);
    LinkCombatAndCollectionSystems();
}

void BattleLoader::OnEnterState(State::Battle, State::Type) {
    Start(PostLoadBattle());
}

engine::Routine BattleLoader::PostLoadBattle() {
    IsPostBattleInitialized = false;
    const BattleLoadedArgs battle = {BattleEntry ? BattleEntry->PID : -1};
    BattleLoadedEvent.Raise(battle);
    while (StateManager::IsChangingState()) co_await engine::NextFrame();
    if (CombatSystemBase::IsNull() || !CombatSystemBase::Instance()->Initialised) {
        StateManager::ChangeState<State::Map>();  // the log says why
        co_return;
    }
    TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    if (story) {
        story->PlayerTeam->AddInitialCombatEffects();
        story->OpponentTeam->AddInitialCombatEffects();
    }
    co_await PlayOpeningDialogue();
    BattleStartedEvent.Raise(battle);

    CombatSystemBase& combat = *CombatSystemBase::Instance();
    const bool is_talking = !DialogueSystem::IsNull() && DialogueSystem::Instance()->IsRunning();
    const bool is_learning = !TutorialSystem::IsNull() && TutorialSystem::Instance()->TutorialRunning();
    const bool is_boss = BattleEntry->BattleType == BattleType::MiniBoss || BattleEntry->BattleType == BattleType::Boss;
    if (is_talking || is_learning || is_boss) combat.DisableAutoPlay();
    co_await combat.PlayRoundBanner();
    if (story) {
        co_await story->PlayBannerExit();
        story->TypedCombatFlow->HasBegun = true;
    }
    GiveFirstMove();
    IsPostBattleInitialized = true;
}

// Until the battle has been won.
engine::Routine BattleLoader::PlayOpeningDialogue() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    if (BattleEntry->dialogue_id.empty() || user.CurrentBattleTier() != BattleTier::Normal ||
        user.GetBattleProgressBit(BattleEntry->PID, BattleTier::Normal, true))
        co_return;
    co_await DialogueSystem::Instance()->StartDialogueCoroutine(BattleEntry->dialogue_id);
}

// ---- Out ----

void BattleLoader::OnExitState(State::Battle, State::Type) {
    StopAllTasks();
    // With the whole state goes all that is in it.
    if (StateManager::IsChangingMajorState() || CollectionSystemBase::IsNull()) return;
    StopCountingBlocks();
    Start(UnloadCollectionScene());
    if (TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance()) story->TearDownTeams();
}

void BattleLoader::Unlink() {
    UnLinkCombatAndCollectionSystems();
    AppliedBoosters.clear();
}

engine::Routine BattleLoader::UnloadCollectionScene() {
    co_await unloading_;
    Unlink();
    co_await (unloading_ = UnloadBoardScene(CollectionScene));
    co_await engine::Scene::FreeUnusedAssets();
}

engine::Routine BattleLoader::UnloadStateData() {
    co_await unloading_;
    Unlink();
    co_await (unloading_ = UnloadBattleScene(CollectionScene));
    co_await (unloading_ = UnloadBattleScene(CombatScene));
    co_await engine::Scene::FreeUnusedAssets();
}

}  // namespace game
