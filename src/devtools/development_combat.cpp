/*
 * Runs a board for trying out collecting, without the turns of a battle. The loader fetches the
 * tables and sets up input. ActivateCollector then starts a round, in which the collector takes in
 * what enters its zone until the input controller's event lowers the Collecting flag; after that
 * the things are processed one by one and the system becomes idle again. The dropper supplies the
 * things, and CurrentState keeps rounds from overlapping.
 */
#include "devtools/development_combat.h"

#include <stdexcept>

#include "board/drop_collection_spawn_table.h"
#include "content/catalogue/content_layer.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "core/input_gate.h"
#include "core/log/orvane_debug.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "engine/ui/event_system.h"
#include "engine/view/renderer.h"
#include "loot/loot_tables.h"
#include "online/server_connector.h"
#include "ui/audio/audio_table.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(DevelopmentCombatLoader)
REGISTER(DevelopmentCollectionSystem, DevelopmentCollector, DevelopmentInputController, DevelopmentDropper)

namespace {

constexpr size_t kMaxCollected = 6;  // in one round

}  // namespace

Routine DevelopmentCombatLoader::LoadData() {
    OrvaneDebug::Initialise();
    ServerConnector::Instance()->Initialise();
    co_await DataLoader::Instance()->Initialise();
    co_await CollectionRollTables::Instance()->LoadTableAsync();
    co_await Global::Instance()->LoadCConfig();
    co_await ZXAudioManager::Instance()->Initialise();
    // Needs the audio manager's database, so it follows the awaited Initialise.
    ZXAudioManager::Instance()->AudioDatabase->LoadObjectsForState("Battle");
    co_await ContentLayer::Instance()->LoadContentData();
    co_await CombatEffectsDataTable::Instance()->Initialise();
    co_await DropCollectionConfigDataTable::Instance()->LoadTableAsync();
    co_await DropCollectionSpawnTable::Instance()->LoadTableAsync();

    engine::EventSystem* events = engine::EventSystem::Make();
    events->SetDragThreshold(20);
    // Adds an input module only if there is none yet, so input isn't handled by two of them.
    if (!events->Get<InputModule>()) events->GetObject()->Add<InputModule>();
    EventSystemSingleton::ForceInitSingleton();
}

// ---- The rounds ----

Routine DevelopmentCollectionSystem::Initialise(int, bool, std::string) {
    // A repeated call must end here, or Collect would be added to the event a second time.
    if (Initialised || Initialising) co_return;
    Initialised = Initialising = true;
    SetIdle();
    // Without a controller the board still works, but no input ends a round; StopCollecting has to
    // be called directly.
    if (!InputController) co_return;
    InputController->Initialise();
    InputController->InputCompleteEvent.Add(this, &DevelopmentCollectionSystem::Collect);
}

void DevelopmentCollectionSystem::ActivateCollector() {
    if (CurrentState != CollectionSystemState::Idle || !Collector) return;
    CurrentState = CollectionSystemState::Collecting;  // set before the routine starts, which may change it at once
    Start(CollectionRoutine());
}

Routine DevelopmentCollectionSystem::CollectionRoutine() {
    co_await Collector->Collect();
    OnPlayerCollectionComplete();
    // Comes last, because ActivateCollector refuses to start another round until the state is
    // Idle.
    SetIdle();
}

void DevelopmentCollectionSystem::Collect(IGameController*) {
    // Only lowers the basket's flag. The waiting Collect routine notices this and goes on to the
    // processing. A missing collector or one of another type is ignored.
    if (auto* basket = dynamic_cast<DevelopmentCollector*>(Collector.Get())) basket->StopCollecting();
}

const CollectionConfigTableEntry* DevelopmentCollectionSystem::LoadConfiguration(int) {
    throw std::logic_error("The developers' board has no configuration");
}

// ---- The basket ----

Routine DevelopmentCollector::Collect() {
    Collecting = true;
    co_await engine::Until([this] { return !Collecting; });
    // By now Collecting is false, so AddCollectable turns away things that fall in during the
    // processing.
    co_await ProcessCollectables();
    co_await engine::NextFrame();
}

void DevelopmentCollector::AddCollectable(engine::Object* object) {
    if (!Collecting) return;
    auto* thing = object->GetInChildren<ICollectable>();
    const auto* picture = object->GetInChildren<engine::SpriteRenderer>();
    // Once six things are collected, a seventh is neither shown nor stored. Objects that aren't
    // collectable don't count towards the six, but their pictures can still take a place in the
    // tray.
    if (thing && Collection.size() >= kMaxCollected) return;
    for (const engine::Ref<engine::Image>& image : Images) {
        // An active image is a taken place. If all are taken, the thing is still collected, just
        // without a picture.
        if (!picture || image->GetObject()->ActiveSelf()) continue;
        image->SetSprite(picture->Sprite());
        image->GetObject()->SetActive(true);
        break;
    }
    if (thing) Collection.emplace_back(thing);
}

Routine DevelopmentCollector::ProcessCollectables() {
    for (const engine::Ref<engine::Image>& image : Images) image->GetObject()->SetActive(false);
    const auto things = Collection;  // a copy, because the list may change while the loop waits
    for (const engine::Ref<ICollectable>& thing : things) {
        // A thing may have been destroyed while the loop waited for an earlier one.
        if (!thing) continue;
        thing->Processed = false;
        co_await thing->ProcessCoroutine(true);
    }
    for (const engine::Ref<ICollectable>& thing : things)
        if (auto* picture = thing ? thing->GetObject()->GetInChildren<engine::SpriteRenderer>() : nullptr)
            picture->SetEnabled(true);
    Collection.clear();
}

void DevelopmentInputController::Initialise() {
    if (auto* button = Get<engine::Button>()) button->Clicked.Add(this, &DevelopmentInputController::Activate);
}

void DevelopmentDropper::Drop() {
    // Also protects the remainder below from a division by zero.
    if (Things.empty()) return;
    // Takes the things in turn: with three of them, the indices are 0, 1, 2, 0 and so on.
    engine::Object* thing = engine::Copy(Things[next_++ % Things.size()], GetObject());
    thing->SetLocalPosition({engine::RandomFloat(-Width, Width), 0, 0});
}

}  // namespace game
