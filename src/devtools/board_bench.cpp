/*
 * Lets a developer try out the board: the computer makes single moves or plays on, a hint shows
 * the best move, and two sample blocks show how they break and lift. Moves and hints both pass
 * AwaitsMove() first, and the slider sets the skill that Move() reads.
 */
#include "devtools/board_bench.h"

#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "content/tables/opponent_collector_config.h"
#include "engine/base/text.h"

namespace game {

REGISTER(BoardBench)

namespace {

bool AwaitsMove(const DropCollectionSystem* board) {
    return board && board->Initialised && board->IsAtRest() && board->InputController->IsEnabled() &&
           !board->Controller()->HasStartedMove();
}

}  // namespace

void BoardBench::Move() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    // Update() calls this each frame while plays_ is set, so most calls must end here, until the
    // board is at rest again.
    if (!AwaitsMove(board)) return;
    // The slider's value is cut to a whole number, as in the label: 7.9 plays as skill 7.
    const auto* config = OpponentCollectorConfig::Instance()->GetValue(int(skill->CurrentCount));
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

void BoardBench::Hit() {
    if (breaking->IsDestroyed()) breaking->Reset();
    breaking->PlayNextTransition();
}

void BoardBench::Lift() {
    is_lifted_ = !is_lifted_;
    if (is_lifted_)
        lifted->BeginMoveToHover();
    else
        lifted->EndDestinationMove(0);
}

void BoardBench::OnStart() {
    skill->Slider->Changed.Add(this, &BoardBench::ShowSkill);
    // Shows the initial value as well, rather than waiting for the first change of the slider.
    ShowSkill(skill->Slider->Value());
}

void BoardBench::ShowSkill(float value) {
    skill->CurrentCount = value;
    skill->CurrentCountText->SetContent("Skill " + engine::ToText(int(value)));
}

void BoardBench::Update() {
    if (plays_) Move();
}

}  // namespace game
