#include "board/core/drop_game_board.h"

#include "engine/base/not_built.h"

namespace game {

void DropGameBoard::ResetSimulatedBoard(bool fullReset) {
    NOT_BUILT("battles");
}

void DropGameBoard::UpdateSimulatedBlocks() {
    NOT_BUILT("battles");
}

void DropGameBoard::SimulateCollapseColumns() {
    NOT_BUILT("battles");
}

void DropGameBoard::SimulateColourChangers(const std::vector<DropBlock*>& transitionItems) {
    NOT_BUILT("battles");
}

bool DropGameBoard::SwitchItemElements(BlockType targetType, BlockType newType, bool simulation, bool processMatches) {
    NOT_BUILT("battles");
    return {};
}

const DropGameBoard::BlockSet& DropGameBoard::CheckOpponentMatches() {
    NOT_BUILT("battles");
    static const DropGameBoard::BlockSet none{};
    return none;
}

bool DropGameBoard::AnyBlocksSwitchingColour() const {
    NOT_BUILT("battles");
    return {};
}

}  // namespace game
