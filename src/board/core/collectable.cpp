#include "board/core/collectable.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(IContainerLimit)

engine::Routine ICollectable::ProcessCoroutine(bool destroy) {
    NOT_BUILT("battles");
    co_return;
}

void ICollectableSpawner::Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) {
    NOT_BUILT("battles");
}

engine::Routine ICollectableContainer::FillContainerCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

void ICollectableContainer::OnStart() {
    NOT_BUILT("battles");
}

}  // namespace game
