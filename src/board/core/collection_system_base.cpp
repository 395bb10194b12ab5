#include "board/core/collection_system_base.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

SYSTEM(CollectionSystemBase)

void CollectionSystemBase::ApplyCollectionConfigTableEntry(const CollectionConfigTableEntry* CollectionConfig,
                                                           const std::string& spawnTableOverride) {
    NOT_BUILT("battles");
}

void CollectionSystemBase::ConfigureContainers(const CollectionConfigTableEntry* CollectionConfig,
                                               const std::string& spawnTableOverride) {
    NOT_BUILT("battles");
}

void CollectionSystemBase::ResetController() {
    NOT_BUILT("battles");
}

void CollectionSystemBase::ActivateCollector() {
    NOT_BUILT("battles");
}

void CollectionSystemBase::OnOpponentCollectionComplete() {
    NOT_BUILT("battles");
}

void CollectionSystemBase::OnStart() {
    NOT_BUILT("battles");
}

void CollectionSystemBase::Update() {
    NOT_BUILT("battles");
}

void CollectionSystemBase::OnSingletonDestroy() {
    NOT_BUILT("battles");
}

engine::Routine CollectionSystemBase::StartStandalone() {
    NOT_BUILT("battles");
    co_return;
}

}  // namespace game
