#pragma once
// A board for tests, written and read as text. The rows above the dashes are the danger zone.
//
//   TextBoard board(R"(
//       . . .
//       - - -
//       F . .
//       F E w )");
//   EXPECT_EQ(board.Collapse(), ...);
//
// F fire, E earth, W water, L light, D dark, C all colours, H healing, R rock, S and G coins, O a colour changer,
// V drained. A small letter is that block under ice.

#include <string>
#include <string_view>

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "content/tables/drop_collection_config_data_table.h"

namespace game {

// What every board has, wired as in its template.
struct BareBoard {
    BareBoard();
    DropCollectionSystem* system;  // with a controller that takes two picks
    DropController* controller;
    DropGameBoard* board;
};

class TextBoard : public BareBoard {
public:
    explicit TextBoard(std::string_view text, engine::Ref<DropBlock> block_template = nullptr);
    // The same with a configuration of its own; the text says its size and its danger zone.
    TextBoard(std::string_view text, DropCollectionConfigTableEntry config,
              engine::Ref<DropBlock> block_template = nullptr);

    std::string Text() const;  // as written above, without blanks around it
    static std::string Tidy(std::string_view text);

    DropBlock* At(int column, int row) const;  // rows count from the top of the text, the dashes left out
    GameBoardTile* Tile(int column, int row) const { return (*board->Columns[size_t(column)])[row + 1]; }
    DropBlock* Put(int column, int row, char letter);  // in place of what is there

    DropCollectionConfigTableEntry config;
};

}  // namespace game
