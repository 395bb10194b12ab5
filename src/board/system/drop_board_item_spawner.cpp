#include "board/system/drop_board_item_spawner.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

void DropBoardItemSpawner::Initialise(const CollectionConfigTableEntry* Config, const std::string& SpawnTableOverride) {
    NOT_BUILT("battles");
}

engine::Routine DropBoardItemSpawner::Spawn(SpawnCallback callback) {
    NOT_BUILT("battles");
    co_return;
}

engine::Object* DropBoardItemSpawner::RequestFreeBlock(engine::Object* spawnTransform, BlockType blockType) {
    NOT_BUILT("battles");
    return {};
}

bool DropBoardItemSpawner::TryFixedSpawn(const SpawnCallback& callback) {
    NOT_BUILT("battles");
    return {};
}

void DropBoardItemSpawner::UpdateHealthSpawning() {
    NOT_BUILT("battles");
}

void DropBoardItemSpawner::UpdateObstacleSpawning() {
    NOT_BUILT("battles");
}

int DropBoardItemSpawner::GetCurrentSpawnWeight() const {
    NOT_BUILT("battles");
    return {};
}

}  // namespace game
