#include "board/system/drop_controller.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

void DropController::Initialise() {
    NOT_BUILT("battles");
}

void DropController::Reset() {
    BankedItems = 0;
    TargetColumn = DestinationColumn = nullptr;
}

void DropController::RegisterColumnContainer(DropColumnContainer* container) {
    NOT_BUILT("battles");
}

void DropController::RegisterBlockBucketEventHandlers(DropBlockBucket* blockBucket) {
    NOT_BUILT("battles");
}

void DropController::OnContainerTapped(DropColumnContainer* sender, const DropColumnContainer::ColumnTappedArgs& args) {
    NOT_BUILT("battles");
}

void DropController::EnemyTurnFeedback() {
    NOT_BUILT("battles");
}

void DropController::OnBlockBucketTapped(DropBlockBucket* sender) {
    NOT_BUILT("battles");
}

void DropController::OnBlockBucketTappedCancel(DropBlockBucket* sender) {
    NOT_BUILT("battles");
}

engine::Routine DropController::OpponentColumnSelect(int columnIndex) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropController::OpponentBlockSwap() {
    NOT_BUILT("battles");
    co_return;
}

std::optional<bool> DropController::CaptureGestureHandler(engine::Object* touched) {
    NOT_BUILT("battles");
    return {};
}

}  // namespace game
