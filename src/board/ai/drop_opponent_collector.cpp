#include "board/ai/drop_opponent_collector.h"

#include "board/core/drop_game_board.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

engine::Routine DropOpponentCollector::Initialise(DropGameBoard* gameBoard) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropOpponentCollector::Collect() {
    NOT_BUILT("battles");
    co_return;
}

void DropOpponentCollector::HighlightBestMove() {
    NOT_BUILT("battles");
}

void DropOpponentCollector::CancelHint() {
    NOT_BUILT("battles");
}

}  // namespace game
