#pragma once
// A board for tests, written and read as text. The rows above the dashes are the danger zone.
//
//   TextBoard board(R"(
//       . . .
//       - - -
//       F . .
//       F E w )");
//   EXPECT_EQ(board.Text(), ...);
//
// F fire, E earth, W water, L light, D dark, C joker, H healing, R rock, S soft and G hard currency, O colour changer,
// V drained. A small letter is that block in ice.

#include <string>
#include <string_view>

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "content/tables/drop_collection_config_data_table.h"

namespace game {

// The parts that every board has, connected as in its template.
struct BareBoard {
    BareBoard();
    DropCollectionSystem* system;
    DropController* controller;  // a move picks up two blocks
    DropGameBoard* board;
};

class TextBoard : public BareBoard {
public:
    explicit TextBoard(std::string_view text, engine::Ref<DropBlock> block_template = nullptr);
    // Uses the rules of `config`. The text sets the size and the danger zone; each column gets default spawn values.
    TextBoard(std::string_view text, DropCollectionConfigTableEntry config,
              engine::Ref<DropBlock> block_template = nullptr);

    std::string Text() const;  // in the same format, without spaces
    static std::string Tidy(std::string_view text);

    DropBlock* At(int column, int row) const;  // row: from the top of the text, without the dashes
    GameBoardTile* Tile(int column, int row) const { return (*board->Columns[size_t(column)])[row + 1]; }
    DropBlock* Put(int column, int row, char letter);  // replaces the block that is there

    DropCollectionConfigTableEntry config;
};

}  // namespace game
