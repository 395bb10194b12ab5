/*
 * Runs what the play areas have in common: it configures the spawners, starts fills and
 * collections, and can load the content for a scene without a battle. CurrentState decides what
 * may begin: Update starts a fill only in FillingContainers, and ActivateCollector starts a
 * collection only from Idle. The routines that do the filling and collecting come from the derived
 * class. This code sets the state to Collecting but leaves the other changes of state to them and
 * their callers.
 */
#include "board/core/collection_system_base.h"

#include "board/drop_collection_spawn_table.h"
#include "board/system/drop_collection_system.h"
#include "content/catalogue/content_layer.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "core/input_gate.h"
#include "core/log/orvane_debug.h"
#include "engine/scene/reference.h"
#include "loot/loot_tables.h"

namespace game {

SYSTEM(CollectionSystemBase)

void CollectionSystemBase::ApplyCollectionConfigTableEntry(const CollectionConfigTableEntry* CollectionConfig,
                                                           const std::string& spawnTableOverride) {
    if (CollectionConfig) ConfigureContainers(CollectionConfig, spawnTableOverride);
}

void CollectionSystemBase::ConfigureContainers(const CollectionConfigTableEntry* CollectionConfig, const std::string&) {
    for (const auto& container : Containers)
        for (const auto& spawner : container->CollectableSpawners) spawner->Initialise(CollectionConfig, {});
    for (const auto& spawner : NonContainerSpawners) spawner->Initialise(CollectionConfig, {});
}

void CollectionSystemBase::ResetController() {
    if (InputController) InputController->Reset();
}

void CollectionSystemBase::ActivateCollector() {
    if (CurrentState != CollectionSystemState::Idle || !Collector) return;
    DisableUserInteraction();
    CurrentState = CollectionSystemState::Collecting;  // set first, because the routine may change it
    Start(CollectionRoutine());
}

void CollectionSystemBase::OnOpponentCollectionComplete() {
    // Cleared before the event, so that listeners already find the enemy's move over. If the play
    // area isn't the board, only the event is raised.
    if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance()) board->IsEnemyMove = false;
    OpponentCollectionCompleteEvent.Raise(this, {});
}

void CollectionSystemBase::OnStart() {
    if (Standalone) Start(StartStandalone());
}

engine::Routine CollectionSystemBase::StartStandalone() {
    OrvaneDebug::Initialise();
    co_await DataLoader::Instance()->Initialise();
    CollectionRollTables::Instance()->LoadTableAsync();
    co_await Global::Instance()->LoadCConfig();
    co_await LocalisationManager::Instance()->LoadLocalisationData();  // the content takes its names from this
    co_await ContentLayer::Instance()->LoadContentData();
    co_await CombatEffectsDataTable::Instance()->Initialise();
    co_await DropCollectionConfigDataTable::Instance()->LoadTableAsync();
    co_await DropCollectionSpawnTable::Instance()->LoadTableAsync();
    BattlesDataTable::Instance()->InitAsync();
    // InitAsync isn't awaited, so its flag is polled here. Otherwise Initialise could start while
    // the battles are still loading.
    co_await engine::Until([] {
        return BattlesDataTable::Instance()->IsInitialised && DropCollectionConfigDataTable::Instance()->IsLoaded;
    });
    EventSystemSingleton::ForceInitSingleton();  // makes the scene react to touches
    engine::Object* touch = engine::EventSystem::Make()->GetObject();
    if (!touch->Get<InputModule>()) touch->Add<InputModule>();
    co_await Initialise(0, false, {});
}

void CollectionSystemBase::Update() {
    if (!Initialised) return;
    // Update keeps coming round while the state stays at FillingContainers, so the handle is what
    // prevents a second fill beside the running one.
    if (CurrentState != CollectionSystemState::FillingContainers || FillingContainersCoroutine) return;
    FillingContainersCoroutine = Start(FillContainers());
}

void CollectionSystemBase::OnSingletonDestroy() {
    ListenerHandlerSingleton::OnSingletonDestroy();
    // Once these are null, ResetController and ActivateCollector do nothing, because both test
    // them first.
    Collector = nullptr;
    InputController = nullptr;
    Containers.clear();
    NonContainerSpawners.clear();
}

}  // namespace game
