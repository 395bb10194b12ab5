#include "devtools/board_bench.h"

#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "content/tables/opponent_collector_config.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BoardBench)

namespace {

constexpr int kGoodPlayer = 6;

bool AwaitsMove(const DropCollectionSystem* board) {
    return board && board->Initialised && board->IsAtRest() && board->InputController->IsEnabled() &&
           !board->Controller()->HasStartedMove();
}

}  // namespace

void BoardBench::Move() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!AwaitsMove(board)) return;
    const auto* config = OpponentCollectorConfig::Instance()->GetValue(kGoodPlayer);
    board->OpponentCollector->Start(board->OpponentCollector->MakeMove(config));
}

void BoardBench::Go() {
    plays_ = !plays_;
}

void BoardBench::Hint() {
    if (DropCollectionSystem* board = DropCollectionSystem::TypedInstance(); AwaitsMove(board)) {
        board->ClearHints();
        board->OpponentCollector->HighlightBestMove();
    }
}

void BoardBench::Update() {
    if (plays_) Move();
}

}  // namespace game
