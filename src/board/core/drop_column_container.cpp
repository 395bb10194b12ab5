#include "board/core/drop_column_container.h"

#include "board/system/drop_danger_zone_collector.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ColumnContainerLimit)
REGISTER(DropColumnHighlight)
REGISTER(SpawnPreviewItem)

void DropColumnHighlight::SetSize(engine::Vec2 size) {
    NOT_BUILT("battles");
}

void DropColumnHighlight::ShowHighlight(bool postiveFeedback) {
    NOT_BUILT("battles");
}

void DropColumnHighlight::EnableAnimator() {
    NOT_BUILT("battles");
}

void DropColumnHighlight::DisableAnimator() {
    NOT_BUILT("battles");
}

void SpawnPreviewItem::Init(BlockType pendingType, engine::Vec2 size) {
    NOT_BUILT("battles");
}

void SpawnPreviewItem::SetPreviewColours(BlockType pendingType) {
    NOT_BUILT("battles");
}

void DropColumnContainer::Initialise(int playableRows, int dangerZoneRows, int spawnWeight, int maxSpawnPerTurn,
                                     DropGameBoard* gameBaord, int columnIndex, bool flipBoard) {
    NOT_BUILT("battles");
}

std::vector<GameBoardTile*> DropColumnContainer::GetOccupiedTiles() const {
    NOT_BUILT("battles");
    return {};
}

std::vector<GameBoardTile*> DropColumnContainer::GetEmptyTiles() const {
    NOT_BUILT("battles");
    return {};
}

int DropColumnContainer::GetOccupiedCount() const {
    NOT_BUILT("battles");
    return {};
}

int DropColumnContainer::GetAvailableSpaceCount(bool considerPendingItems) const {
    NOT_BUILT("battles");
    return {};
}

bool DropColumnContainer::CanSpawn() const {
    NOT_BUILT("battles");
    return {};
}

int DropColumnContainer::GetObstacleCount() const {
    NOT_BUILT("battles");
    return {};
}

engine::Routine DropColumnContainer::QueueSpawn(int availableSpace) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropColumnContainer::PushPreview(int availableSpace) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropColumnContainer::LoadSpawnQueueHidden() {
    NOT_BUILT("battles");
    co_return;
}

void DropColumnContainer::ForceClearSpawnQueue() {
    NOT_BUILT("battles");
}

void DropColumnContainer::OnItemsSpawned(const std::vector<engine::Object*>& items) {
    NOT_BUILT("battles");
}

void DropColumnContainer::OnHiddenItemsSpawned(const std::vector<engine::Object*>& items) {
    NOT_BUILT("battles");
}

void DropColumnContainer::GetDangerZoneItems(std::vector<DropBlock*>& items) {
    NOT_BUILT("battles");
}

int DropColumnContainer::GetPendingDangerZoneCount() const {
    NOT_BUILT("battles");
    return {};
}

void DropColumnContainer::CheckDangerZoneWarning() {
    NOT_BUILT("battles");
}

void DropColumnContainer::FreezeColumn() {
    NOT_BUILT("battles");
}

bool DropColumnContainer::CheckIsFrozen() {
    NOT_BUILT("battles");
    return {};
}

engine::Routine DropColumnContainer::DestroyIce() {
    NOT_BUILT("battles");
    co_return;
}

bool DropColumnContainer::CanSwapItems() const {
    NOT_BUILT("battles");
    return {};
}

bool DropColumnContainer::CanReceiveItems() const {
    NOT_BUILT("battles");
    return {};
}

std::vector<DropBlock*> DropColumnContainer::GetTransitionItems() const {
    NOT_BUILT("battles");
    return {};
}

int DropColumnContainer::GetMovableItemCount() const {
    NOT_BUILT("battles");
    return {};
}

void DropColumnContainer::BeginTransition(const std::vector<DropBlock*>& items, bool snapToTarget) {
    NOT_BUILT("battles");
}

void DropColumnContainer::ReceiveSwappedItem(const std::vector<DropBlock*>& items, bool snapToTarget) {
    NOT_BUILT("battles");
}

std::vector<DropBlock*> DropColumnContainer::Collapse(bool skipTransition) {
    NOT_BUILT("battles");
    return {};
}

void DropColumnContainer::Collapse(bool skipTransition, std::vector<DropBlock*>& moved) {
    NOT_BUILT("battles");
}

engine::Routine DropColumnContainer::PushNewItems(std::vector<DropBlock*> newItemList) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropColumnContainer::PlayTransition(std::vector<TransitionPair> pairs, TransitionType type) {
    NOT_BUILT("battles");
    co_return;
}

void DropColumnContainer::OnColumnTapped(const engine::Gesture& gesture) {
    NOT_BUILT("battles");
}

engine::Routine DropColumnContainer::FillContainerInternalCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropColumnContainer::PostInit() {
    NOT_BUILT("battles");
    co_return;
}

}  // namespace game
