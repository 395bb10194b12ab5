#include "board/claw/single_spawners.h"

#include "engine/physics/rigid_body.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ClawItemSpawner)
REGISTER(ElementTutorialSpawner)

engine::Routine ClawItemSpawner::Spawn(SpawnCallback callback) {
    Made made;
    for (const engine::Object* original : RollTemplates(DefaultSpawnTable.get(), TableRollsPerSpawn)) {
        if (!SpawnTransform) continue;
        const auto place = original->Tag() == "power_up" ? PlacePowerUp : Place;
        engine::Object* item = place(original, SpawnTransform->Position(), nullptr);
        if (!item) continue;
        if (auto* body = item->Get<engine::RigidBody2D>()) body->Spin(TorqueToApply);
        made.push_back(item);
    }
    if (callback) callback(made);
    co_await engine::Seconds(TimeBetweenSpawns);
}

void ElementTutorialSpawner::SetElement(ElementType Element) {
    if (Element == ElementType::Water) PrefabToSpawn = WaterPrefab;
    if (Element == ElementType::Earth) PrefabToSpawn = EarthPrefab;
    if (Element == ElementType::Fire) PrefabToSpawn = FirePrefab;
}

engine::Routine ElementTutorialSpawner::Spawn(SpawnCallback callback) {
    if (!PrefabToSpawn) co_return;
    Made made;
    for (int i = 0; SpawnLocation && i < CountToSpawn; ++i)
        made.push_back(Place(PrefabToSpawn, SpawnLocation->Position()));
    if (callback) callback(made);
    co_await engine::Seconds(TimeBetweenSpawns);
}

}  // namespace game
