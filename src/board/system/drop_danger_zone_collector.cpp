#include "board/system/drop_danger_zone_collector.h"

#include "board/core/drop_game_board.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(DropDangerZoneCollector)
REGISTER(DangerZoneTile)

void DropDangerZoneCollector::Intialise(DropGameBoard* gameBoard) {
    NOT_BUILT("battles");
}

engine::Routine DropDangerZoneCollector::Collect() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropDangerZoneCollector::PreCollect(std::vector<DropBlock*> dangerZoneItems) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropDangerZoneCollector::DangerZoneCollect(std::vector<DropBlock*> dangerZoneItems) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropDangerZoneCollector::ProcessCollectables() {
    NOT_BUILT("battles");
    co_return;
}

void DropDangerZoneCollector::CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e) {
    NOT_BUILT("battles");
}

void DangerZoneTile::SetSprite(int index) {
    NOT_BUILT("battles");
}

void DangerZoneTile::ShowWarning() {
    NOT_BUILT("battles");
}

void DangerZoneTile::EnableAnimation() {
    NOT_BUILT("battles");
}

void DangerZoneTile::DisableAnimation() {
    NOT_BUILT("battles");
}

}  // namespace game
