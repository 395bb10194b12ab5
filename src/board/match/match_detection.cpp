#include "board/core/drop_game_board.h"

#include "engine/base/not_built.h"

namespace game {

void DropGameBoard::ProcessMatches(const std::vector<DropBlock*>& transitionItems) {
    NOT_BUILT("battles");
}

void DropGameBoard::CheckMatches(const std::vector<DropBlock*>& transitionItems, TileSet& found) const {
    NOT_BUILT("battles");
}

void DropGameBoard::GetChainMatches(const std::vector<DropBlock*>& transitionItems, TileSet& found) const {
    NOT_BUILT("battles");
}

int DropGameBoard::DetectPatterns() {
    NOT_BUILT("battles");
    return {};
}

void DropGameBoard::DetectSquareMatch(PatternCounts& distinctPatterns) {
    NOT_BUILT("battles");
}

void DropGameBoard::DetectCrossMatch(PatternCounts& distinctPatterns) {
    NOT_BUILT("battles");
}

void DropGameBoard::IncrementPatternCombo(const GameBoardTile& candidate, PatternCounts& distinctPatterns) {
    NOT_BUILT("battles");
}

engine::Routine DropGameBoard::CheckWholeBoard(bool collect) {
    NOT_BUILT("battles");
    co_return;
}

engine::Vec3 DropGameBoard::GetAverageBlockLocation(const std::vector<GameBoardTile*>& tiles) const {
    NOT_BUILT("battles");
    return {};
}

}  // namespace game
