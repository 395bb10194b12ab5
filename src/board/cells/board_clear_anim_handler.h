#pragma once
// Tells the board that the banner for an emptied board has disappeared. The turn waits for that.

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
