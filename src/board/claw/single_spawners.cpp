/*
 * Creates things at a set place, either by rolling a spawn table or from one chosen prefab. Both
 * spawners hand the new objects to the callback before they wait for TimeBetweenSpawns, so the
 * receiver has them at once while the awaiting caller is held back.
 */
#include "board/claw/single_spawners.h"

#include "engine/physics/rigid_body.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ClawItemSpawner)
REGISTER(ElementTutorialSpawner)

engine::Routine ClawItemSpawner::Spawn(SpawnCallback callback) {
    Objects spawned;
    for (const engine::Object* original : RollTemplates(DefaultSpawnTable.get(), TableRollsPerSpawn)) {
        if (!SpawnTransform) continue;
        const auto place = original->Tag() == "power_up" ? PlacePowerUp : Place;
        engine::Object* item = place(original, SpawnTransform->Position(), nullptr);
        if (!item) continue;
        if (auto* body = item->Get<engine::RigidBody2D>()) body->Spin(TorqueToApply);
        spawned.push_back(item);
    }
    if (callback) callback(spawned);
    co_await engine::Seconds(TimeBetweenSpawns);
}

// An element other than these three leaves PrefabToSpawn as it was.
void ElementTutorialSpawner::SetElement(ElementType Element) {
    if (Element == ElementType::Water) PrefabToSpawn = WaterPrefab;
    if (Element == ElementType::Earth) PrefabToSpawn = EarthPrefab;
    if (Element == ElementType::Fire) PrefabToSpawn = FirePrefab;
}

engine::Routine ElementTutorialSpawner::Spawn(SpawnCallback callback) {
    // A missing prefab ends the routine with no callback and no wait, whereas a missing location
    // still reports an empty list and waits.
    if (!PrefabToSpawn) co_return;
    Objects spawned;
    for (int i = 0; SpawnLocation && i < CountToSpawn; ++i)
        spawned.push_back(Place(PrefabToSpawn, SpawnLocation->Position()));
    if (callback) callback(spawned);
    co_await engine::Seconds(TimeBetweenSpawns);
}

}  // namespace game
