/*
 * Builds playable boards from drawings and writes them back as text. BareBoard creates one object
 * with the system, the controller and the board and links them; TextBoard reads the drawing,
 * derives the size and danger zone of the config from it, initialises the board and only then puts
 * a block on each marked cell. Text uses the same notation, so a test can compare a board with a
 * drawing.
 */
#include "board/text_board.h"

#include <cctype>
#include <sstream>

namespace game {

namespace {

// The order must follow the enum, as Put turns a position into a type and Text does the reverse. A
// lower-case letter stands for that type frozen in ice.
constexpr std::string_view kLetters = ".FEWLDCR?!HSGOV";  // indexed by BlockType

DropCollectionConfigTableEntry Roomy() {
    DropCollectionConfigTableEntry config;
    config.SquarePatternLength = 2;
    config.MaxRocks = config.MaxObstacles = config.MaxFrozenItems = config.MaxFrozenColumns = config.MaxColourChangers =
        100;
    return config;
}

// Blank lines are skipped, so a raw string may start with a line break. The number of rows above
// the dashes goes to danger_rows, which stays as it was if there are none: ". .", "- -", "F W"
// gives 1 and two rows.
std::vector<std::vector<char>> Read(std::string_view text, int& danger_rows) {
    std::vector<std::vector<char>> rows;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::erase(line, ' ');
        if (line.empty()) continue;
        if (line[0] == '-')
            danger_rows = int(rows.size());
        else
            rows.emplace_back(line.begin(), line.end());
    }
    return rows;
}

}  // namespace

BareBoard::BareBoard()
    : system(engine::Object::Create("Board")->Add<DropCollectionSystem>()),
      controller(system->GetObject()->Add<DropController>()),
      board(system->GetObject()->Add<DropGameBoard>()) {
    system->InputController = controller;
    system->Collector = board;
    system->GameBoardInstance = board;
}

TextBoard::TextBoard(std::string_view text, engine::Ref<DropBlock> block_template)
    : TextBoard(text, Roomy(), block_template) {}

TextBoard::TextBoard(std::string_view text, DropCollectionConfigTableEntry rules, engine::Ref<DropBlock> block_template)
    : config(std::move(rules)) {
    int danger_rows = 0;
    const auto rows = Read(text, danger_rows);
    // The first row sets the width. An empty drawing or a shorter later row throws from at().
    const size_t columns = rows.at(0).size();
    config.ColumnCount = int(columns);
    config.RowCount = int(rows.size());
    config.DangerZoneDepthValues.assign(columns, danger_rows);
    config.SpawnWeightValues.assign(columns, 10);
    config.MaxSpawnedPerColumn.assign(columns, 3);
    if (config.ObstacleLimits.empty()) config.ObstacleLimits.assign(columns, 100);

    board->BlockTemplate = block_template;
    board->Start(board->Initialise(&config));
    for (size_t row = 0; row < rows.size(); ++row)
        for (size_t column = 0; column < columns; ++column)
            if (rows[row].at(column) != '.') Put(int(column), int(row), rows[row][column]);
}

DropBlock* TextBoard::At(int column, int row) const {
    return Tile(column, row)->OccupyingItem();
}

DropBlock* TextBoard::Put(int column, int row, char letter) {
    // The old block is returned to the pool before a new one is requested.
    if (DropBlock* before = At(column, row)) {
        Tile(column, row)->SetOccupyingItem(nullptr);
        before->SetBlockType(BlockType::Inactive);
    }
    DropBlock* block = board->RequestInactiveBlock();
    if (!block) {  // the pool has no blocks for the danger zone
        board->Start(board->InitialBlockSpawn(1));
        block = board->RequestInactiveBlock();
    }
    block->SetBlockType(BlockType(kLetters.find(char(std::toupper(letter)))));
    // The type is set before the ice, so that PreviousType keeps it for Text.
    if (std::islower(letter)) block->SetBlockType(BlockType::Ice);
    Tile(column, row)->SetOccupyingItem(block);
    block->GetObject()->SetLocalPosition({});
    return block;
}

std::string TextBoard::Text() const {
    std::string text;
    for (int row = 0; row < config.RowCount; ++row) {
        // All columns share one depth, so the first speaks for all; a depth of 0 draws no line.
        if (row == config.DangerZoneDepthValues[0] && row > 0) text += std::string(board->Columns.size(), '-') + "\n";
        for (int column = 0; column < config.ColumnCount; ++column) {
            const DropBlock* block = At(column, row);
            if (!block)
                text += '.';
            else if (block->CurrentType() == BlockType::Ice)
                text += char(std::tolower(kLetters[size_t(block->PreviousType)]));
            else
                text += kLetters[size_t(block->CurrentType())];
        }
        text += "\n";
    }
    return text;
}

// Strips a drawing just as Read does, but keeps the dashes, which Text writes too.
std::string TextBoard::Tidy(std::string_view text) {
    std::string tidy;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::erase(line, ' ');
        if (!line.empty()) tidy += line + "\n";
    }
    return tidy;
}

}  // namespace game
