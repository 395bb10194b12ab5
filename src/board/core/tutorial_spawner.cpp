/*
 * Makes a batch of copies of one template at one fixed spot, passes them to the caller's callback,
 * and then waits.
 */
#include "board/core/tutorial_spawner.h"

#include "board/core/collection_system_base.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(TutorialSpawner)

engine::Routine TutorialSpawner::Spawn(SpawnCallback callback) {
    if (!SpawnTemplate) co_return;
    std::vector<engine::Object*> objects;
    for (int i = 0; i < CountToSpawn; ++i) objects.push_back(SpawnObject());
    // The callback runs before the wait, so the caller gets the objects at once and
    // TimeBetweenSpawns only delays the end of the routine.
    if (callback) callback(objects);
    co_await engine::Seconds(TimeBetweenSpawns);
}

engine::Object* TutorialSpawner::SpawnObject() {
    if (!SpawnTemplate || !SpawnLocation) return nullptr;
    engine::Object* object = engine::CopyAt(SpawnTemplate, SpawnLocation->Position());
    if (!CollectionSystemBase::IsNull() && CollectionSystemBase::Instance()->SpawnItemRoot)
        object->SetParent(CollectionSystemBase::Instance()->SpawnItemRoot);
    return object;
}

}  // namespace game
