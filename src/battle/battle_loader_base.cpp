#include "battle/battle_loader_base.h"

#include "battle/battle_links.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "content/tables/player_effects_data_table.h"
#include "engine/ui/toggle.h"
#include "navigation/state_manager.h"
#include "online/server_wait.h"
#include "start/kernel.h"

namespace game {
namespace {

engine::Async<engine::Ref<engine::Scene>> Load(std::string name) {
    const engine::Ref<engine::Scene> scene = co_await engine::Scene::Load(std::move(name));
    engine::Scene::SetActive(scene);
    co_await engine::NextFrame();
    co_return scene;
}

engine::Async<void> Unload(engine::Ref<engine::Scene> scene) {
    return scene && scene->IsLoaded() ? engine::Scene::Unload(scene) : engine::CompletedAsync();
}

// Unloading takes long on devices with little memory, so input is blocked meanwhile. This function is an Async because
// it must run to its end even if the caller is stopped: otherwise input would stay blocked.
engine::Async<void> UnloadBoard(engine::Ref<engine::Scene> scene) {
    const bool takes_long = Kernel::MemoryLevel() <= DeviceMemoryLevel::Low;
    if (takes_long) ServerWait::Show();
    co_await Unload(scene);
    if (takes_long) ServerWait::Hide();
}

// Whether combat and board are initialised with all they need. Also true if that can't happen any more: when one of the
// systems has been destroyed, or when the battle can't be fought.
bool IsReady() {
    if (CombatSystemBase::IsNull() || CollectionSystemBase::IsNull()) return true;
    const CombatSystemBase& fight = *CombatSystemBase::Instance();
    return fight.CantBeFought || (fight.Initialised && CollectionSystemBase::Instance()->Initialised &&
                                  PlayerEffectsDataTable::Instance()->IsLoaded);
}

}  // namespace

// ---- Loading, and the first move ----

engine::Routine BattleScenes::LoadScenes(std::string fight) {
    const auto combat = Load(std::move(fight)), collection = Load("CollectionMonsterDrop");
    CombatScene = co_await combat;
    CollectionScene = co_await collection;
}

bool BattleScenes::AreScenesLoaded() const {
    return CombatScene && CollectionScene && !CombatSystemBase::IsNull() && !CollectionSystemBase::IsNull();
}

engine::Routine BattleScenes::LinkBoard(int config, std::string spawnTableOverride) {
    CollectionSystemBase* board = CollectionSystemBase::Instance();
    board->Start(board->Initialise(config, false, std::move(spawnTableOverride)));
    co_await engine::Until(&IsReady);
    LinkCombatAndCollectionSystems();
}

bool BattleScenes::CanBegin() {
    return !CombatSystemBase::IsNull() && CombatSystemBase::Instance()->Initialised;
}

void BattleScenes::GiveFirstMove() {
    CombatSystemBase& combat = *CombatSystemBase::Instance();
    if (!CollectionSystemBase::IsNull()) {
        CollectionSystemBase& board = *CollectionSystemBase::Instance();
        DropCollectionSystem* drop_board = DropCollectionSystem::TypedInstance();
        if (combat.AutoPlayEnable() && drop_board) {
            board.EnableUserInteraction();
            if (!drop_board->AutoPlay) drop_board->ToggleAutoPlay();
        } else {
            board.ReadyPlayerCollect();
        }
        if (drop_board && drop_board->GameBoardInstance) drop_board->GameBoardInstance->ShowDangerZoneWarning();
    }
    combat.ToggleBattleSpeed(combat.SpeedUpEnable());
}

// ---- Unloading ----

void BattleScenes::TakeDown(engine::Component& loader) {
    // A change of the major state unloads both scenes anyway.
    if (StateManager::IsChangingMajorState() || CollectionSystemBase::IsNull()) return;
    StopCountingBlocks();
    loader.Start(UnloadCollectionScene());
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->TearDownTeams();
}

void BattleScenes::Unlink() {
    UnLinkCombatAndCollectionSystems();
}

engine::Routine BattleScenes::UnloadCollectionScene() {
    co_await unloading_;
    Unlink();
    co_await (unloading_ = UnloadBoard(CollectionScene));
    co_await engine::Scene::FreeUnusedAssets();
}

engine::Routine BattleScenes::UnloadScenes(engine::Ref<engine::Scene> first, engine::Ref<engine::Scene> then) {
    co_await unloading_;
    Unlink();
    co_await (unloading_ = Unload(first));
    co_await (unloading_ = Unload(then));
    co_await engine::Scene::FreeUnusedAssets();
}

}  // namespace game
