/*
 * Runs the round of the claw game: fill the containers, let the player collect, then return to
 * filling. Initialise hooks up input, applies the configuration and waits for FillContainers,
 * which starts the containers and sets the state to Idle once they are full. CollectionRoutine
 * awaits the collector and sets the state back to FillingContainers. Finger drags push nearby
 * things, and during a special the sprites under SpawnItemRoot are hidden, with hidden_
 * remembering which to show again.
 */
#include "board/claw/collection_system.h"

#include "content/tables/drop_collection_config_data_table.h"
#include "engine/core/clock.h"
#include "engine/physics/collider.h"

namespace game {

REGISTER(CollectionSystem)

engine::Routine CollectionSystem::Initialise(int pID, bool, std::string) {
    // Initialising covers the time in which the first call still waits for the containers; a
    // second call then would register the listeners twice.
    if (Initialised || Initialising) co_return;
    Initialising = true;
    if (Collector && CollectorControlButton) CollectorControlButton->Clicked.Add(this, [this] { ActivateCollector(); });
    DisableUserInteraction();
    ApplyCollectionConfigTableEntry(LoadConfiguration(pID), {});
    engine::Gestures::FingerDragged().Add(this, &CollectionSystem::OnFingerDrag);
    engine::Gestures::FingerLifted().Add(this, &CollectionSystem::OnFingerUp);
    FillingContainersCoroutine = Start(FillContainers());
    co_await FillingContainersCoroutine;
    ForceFingerEnabled = Initialised = true;
}

// The claw game has no settings of its own. Its spawners name their tables, or use the table of board `pID`.
const CollectionConfigTableEntry* CollectionSystem::LoadConfiguration(int pID) {
    // Static, because the returned pointer to it must stay valid after this function ends.
    static const CollectionConfigTableEntry plain;
    const CollectionConfigTableEntry* entry = DropCollectionConfigDataTable::Instance()->GetEntryByID(pID);
    return entry ? entry : &plain;
}

bool CollectionSystem::AllContainersFull() const {
    return std::ranges::all_of(Containers, [](const auto& container) {
        // A null or disabled container counts as full, so FillContainers doesn't wait for it. With
        // no containers at all the result is true.
        return !container || !container->Enabled() || container->ContainerFull;
    });
}

engine::Routine CollectionSystem::FillContainers() {
    for (const auto& container : std::vector(Containers))
        if (container) container->Start(container->FillContainerCoroutine());
    while (!AllContainersFull()) co_await engine::EndOfFrame();
    FillingContainersCoroutine = {};
    CurrentState = CollectionSystemState::Idle;
    if (Standalone) ReadyPlayerCollect();
}

engine::Routine CollectionSystem::CollectionRoutine() {
    if (Collector) co_await Collector->Collect();
    ForceFingerEnabled = true;
    OnPlayerCollectionComplete();
    CurrentState = CollectionSystemState::FillingContainers;
}

void CollectionSystem::SetInteractable(bool interactable) {
    if (CollectorControlButton) CollectorControlButton->SetInteractable(interactable);
}

void CollectionSystem::OnFingerDrag(const engine::Gestures::Finger& finger) {
    if (finger.is_over_ui || finger.started_over_ui) return;
    DragTime += engine::Clock::Delta();
    // Time is added before this check, so dragging uses up ForceFingerDuration even while the push
    // is disabled.
    if (DragTime >= ForceFingerDuration || !ForceFingerEnabled || !CollectionCamera) return;
    // Distance from the camera to the plane z = 0: a camera at z = -10 gives 10.
    const float depth = -CollectionCamera->GetObject()->Position().z;
    const engine::Vec2 point = CollectionCamera->ScreenToWorld({finger.position.x, finger.position.y, depth}).XY();
    const engine::LayerMask collectables{1u << engine::Layer::Named("collectable").number};
    for (const engine::Collider2D* collider : engine::Physics2D::InCircle(point, ForceFingerRadius, collectables)) {
        engine::RigidBody2D* body = collider->Body();
        if (!body) continue;
        const engine::Vec2 offset = body->GetObject()->Position().XY() - point;
        const float length = std::hypot(offset.x, offset.y);
        // Dividing by the length makes the push equally strong at any distance: offset (3, 4) and
        // magnitude 10 give (6, 8). A zero length has no direction and would divide by zero.
        if (length > 0) body->Push(offset * (ForceFingerMagnitude / length));
    }
}

void CollectionSystem::OnSpecialActivated() {
    if (Collector) Collector->GetObject()->SetActive(false);
    if (!SpawnItemRoot) return;
    for (engine::SpriteRenderer* renderer : SpawnItemRoot->GetAllInChildren<engine::SpriteRenderer>()) {
        if (!renderer->Enabled()) continue;  // a collected thing stays hidden
        renderer->SetEnabled(false);
        hidden_.emplace_back(renderer);
    }
}

void CollectionSystem::OnSpecialComplete() {
    if (Collector) Collector->GetObject()->SetActive(true);
    // Taking the list out leaves hidden_ empty, so the next special doesn't restore sprites of
    // this one.
    for (const auto& renderer : std::exchange(hidden_, {}))
        if (renderer) renderer->SetEnabled(true);
}

}  // namespace game
