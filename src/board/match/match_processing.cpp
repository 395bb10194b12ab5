#include "board/core/drop_game_board.h"

#include "engine/base/not_built.h"

namespace game {

engine::Routine DropGameBoard::Collect() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropGameBoard::CollectItems() {
    NOT_BUILT("battles");
    co_return;
}

void DropGameBoard::CalculateCombatModifierValues(const std::vector<DropBlock*>& matchedItems) {
    NOT_BUILT("battles");
}

void DropGameBoard::UpdateCombatEffectSum(DropBlock& block, bool combatantMatch) {
    NOT_BUILT("battles");
}

float DropGameBoard::GetCascadeMultiplier() const {
    NOT_BUILT("battles");
    return {};
}

float DropGameBoard::GetPreviousCascadeMultiplier() const {
    NOT_BUILT("battles");
    return {};
}

engine::Routine DropGameBoard::CollapseColumns(bool checkMatches) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropGameBoard::ProcessCollectables() {
    NOT_BUILT("battles");
    co_return;
}

void DropGameBoard::ProcessCollectable(DropBlock* boardItem) {
    NOT_BUILT("battles");
}

void DropGameBoard::CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e) {
    NOT_BUILT("battles");
}

void DropGameBoard::MatchFeedBack(const std::vector<GameBoardTile*>& candidates) {
    NOT_BUILT("battles");
}

void DropGameBoard::UpdateCascadeMultiplier() {
    NOT_BUILT("battles");
}

void DropGameBoard::UpdateDamageMultiplier() {
    NOT_BUILT("battles");
}

void DropGameBoard::UpdateDamageMultiplierWithAttack() {
    NOT_BUILT("battles");
}

void DropGameBoard::SetDamageModAlignment() {
    NOT_BUILT("battles");
}

engine::Routine DropGameBoard::HideFeedBackText() {
    NOT_BUILT("battles");
    co_return;
}

}  // namespace game
