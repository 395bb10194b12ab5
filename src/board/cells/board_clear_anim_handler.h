#pragma once
// Sits on the banner that shows when the player has emptied the board. The game goes on when its animation has ended.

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
