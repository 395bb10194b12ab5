#include "board/core/drop_game_board.h"

#include "board/fx/block_transition.h"
#include "board/fx/board_damage_numbers.h"
#include "board/fx/collection_vfx_controller.h"
#include "board/fx/combat_effect_vfx_controller.h"
#include "board/fx/elemental_data_table.h"
#include "board/fx/pattern_highlights.h"
#include "board/fx/procedural_anim_pool.h"
#include "board/match/cascade_multiplier_fx.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

engine::Routine DropGameBoard::Initialise(const DropCollectionConfigTableEntry* collectionConfig) {
    NOT_BUILT("battles");
    co_return;
}

void DropGameBoard::RegisterControllerEvents(IGameController* controller) {
    NOT_BUILT("battles");
}

void DropGameBoard::OnControllerStateChanged(IGameController* sender, const IGameController::InputEnabledArgs& args) {
    NOT_BUILT("battles");
}

void DropGameBoard::InitBoardItemContainer() {
    NOT_BUILT("battles");
}

engine::Routine DropGameBoard::InitialBlockSpawn(int count) {
    NOT_BUILT("battles");
    co_return;
}

void DropGameBoard::OnBlockTypeChanged(DropBlock* sender, const DropBlock::TypeChangeEventArgs& e) {
    NOT_BUILT("battles");
}

DropBlock* DropGameBoard::RequestInactiveBlock() const {
    NOT_BUILT("battles");
    return {};
}

void DropGameBoard::ProcessSpawnedItems(const std::vector<engine::Object*>& items, int columnIndex, bool startVisible) {
    NOT_BUILT("battles");
}

bool DropGameBoard::IsInTransition() const {
    NOT_BUILT("battles");
    return {};
}

DropColumnContainer* DropGameBoard::GetDestinationColumn() const {
    NOT_BUILT("battles");
    return {};
}

DropColumnContainer* DropGameBoard::GetTargetColumn() const {
    NOT_BUILT("battles");
    return {};
}

std::vector<DropColumnContainer*> DropGameBoard::GetTargetColumns() {
    NOT_BUILT("battles");
    return {};
}

engine::Routine DropGameBoard::SelectTargetColumn(DropColumnContainer* targetColumn) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropGameBoard::ProcessTransition(bool resetCollector) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropGameBoard::FinishMove() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropGameBoard::CancelTransition() {
    NOT_BUILT("battles");
    co_return;
}

void DropGameBoard::FlipTransitionItems() {
    NOT_BUILT("battles");
}

void DropGameBoard::ShowTransitionProxies(const std::vector<DropBlock*>& items) {
    NOT_BUILT("battles");
}

void DropGameBoard::HideTransitionProxies(const std::vector<DropBlock*>& items) {
    NOT_BUILT("battles");
}

engine::Routine DropGameBoard::ForceClearBoard() {
    NOT_BUILT("battles");
    co_return;
}

void DropGameBoard::OnBlockForceClear(DropBlock* sender, const DropBlock::TypeChangeEventArgs& e) {
    NOT_BUILT("battles");
}

void DropGameBoard::OnBoardClear(CollectionSystemBase* sender, const CollectionEventArgs& args) {
    NOT_BUILT("battles");
}

engine::Routine DropGameBoard::LerpBlockerAlpha(float startAlpha, float targetAlpha) {
    NOT_BUILT("battles");
    co_return;
}

void DropGameBoard::SetDebugBlockRendering(bool debug) {
    NOT_BUILT("battles");
}

bool DropGameBoard::CanSpawnColourChanger() const {
    NOT_BUILT("battles");
    return {};
}

bool DropGameBoard::CanSpawnRocks() const {
    NOT_BUILT("battles");
    return {};
}

bool DropGameBoard::CanColumnSpawnRock(int columnIndex) const {
    NOT_BUILT("battles");
    return {};
}

bool DropGameBoard::CanSpawnCurrency(BlockType currencyType) const {
    NOT_BUILT("battles");
    return {};
}

bool DropGameBoard::CanColumnSpawnCurrency(int columnIndex, BlockType currencyType) const {
    NOT_BUILT("battles");
    return {};
}

bool DropGameBoard::CanSpawnIce() const {
    NOT_BUILT("battles");
    return {};
}

int DropGameBoard::GetItemCountOfType(BlockType type) const {
    NOT_BUILT("battles");
    return {};
}

int DropGameBoard::GetObstacleCount() const {
    NOT_BUILT("battles");
    return {};
}

int DropGameBoard::BoardItemCount() const {
    NOT_BUILT("battles");
    return {};
}

int DropGameBoard::GetMovableItemCount() const {
    NOT_BUILT("battles");
    return {};
}

DropColumnContainer* DropGameBoard::GetMostPopulatedColumn() const {
    NOT_BUILT("battles");
    return {};
}

std::vector<DropBlock*> DropGameBoard::GetBoardItems(int minRow, int maxRow) const {
    NOT_BUILT("battles");
    return {};
}

std::vector<DropBlock*> DropGameBoard::GetItemsOfType(BlockType type, int minRow, int maxRow) const {
    NOT_BUILT("battles");
    return {};
}

bool DropGameBoard::CanFreezeItem(const DropBlock* item, int columnIndex, bool columnFreeze) const {
    NOT_BUILT("battles");
    return {};
}

void DropGameBoard::FreezeItem(DropBlock* item, int columnIndex, bool columnFreeze) {
    NOT_BUILT("battles");
}

std::vector<DropBlock*> DropGameBoard::GetDangerZoneItems() {
    NOT_BUILT("battles");
    return {};
}

int DropGameBoard::GetPendingDangerZoneCount() const {
    NOT_BUILT("battles");
    return {};
}

void DropGameBoard::ShowDangerZoneWarning() {
    NOT_BUILT("battles");
}

void DropGameBoard::Update() {
    NOT_BUILT("battles");
}

}  // namespace game
