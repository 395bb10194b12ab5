#pragma once
// Sits on the banner that appears when the player has emptied the board. The turn continues after its animation.

#include "board/core/drop_game_board.h"

namespace game {

class BoardClearAnimHandler final : public engine::Component {
public:
    engine::Ref<DropGameBoard> GameBoard;
    void OnBannerAnimComplete() {
        if (GameBoard) GameBoard->OnBoardClearBannerHide();
    }

    static inline const engine::Expects<BoardClearAnimHandler> expects{{"Play", {"OnBannerAnimComplete"}}};
    DESCRIBE(BoardClearAnimHandler, base(Component), fields(GameBoard), method(OnBannerAnimComplete))
};

}  // namespace game
