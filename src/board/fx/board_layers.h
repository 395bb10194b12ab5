#pragma once
// The drawing order on the board: cells lie below the blocks of all columns, signs and words on top. Also places the
// next blocks, and shows the light of a cascade, which grows with the combo count and fades at the end.

#include <vector>

#include "engine/ui/image.h"

namespace game {

class DropGameBoard;

class BoardLayers final : public engine::Component {
public:
    engine::Ref<DropGameBoard> Board;
    engine::Ref<engine::Object> Below;               // new parent of the tiles' "Cell" objects
    std::vector<engine::Ref<engine::Object>> OnTop;  // siblings of the columns, drawn over all blocks
    void Update() override;                          // runs once, when the board has columns

    DESCRIBE(BoardLayers, base(Component), fields(Board, Below, OnTop))
};

// Places the next blocks below their column, in one or two rows. The first one will be the uppermost in the column.
class NextBlocks final : public engine::Component {
public:
    float Width = 0.88f;  // greatest width of a row, in tiles
    float Size = 0.44f;   // of a block, in tiles; smaller if there are many
    size_t Abreast = 3;   // more blocks than this form two rows
    void LateUpdate() override;

private:
    const engine::Object* last_ = nullptr;  // the newest block at the last layout; only compared: it may be destroyed
    size_t count_ = 0;

    DESCRIBE(NextBlocks, base(Component), fields(Width, Size, Abreast))
};

class CascadeGlow final : public engine::Component {
public:
    engine::Ref<engine::Image> Edge, Light, Rays;
    engine::Color Cool{0.35f, 0.55f, 1}, Warm{1, 0.7f, 0.23f};  // at a combo count of 1; of 4 or more

    void LateUpdate() override;

private:
    int step_ = 0;
    float heat_ = 0, flash_ = 0;

    DESCRIBE(CascadeGlow, base(Component), fields(Edge, Light, Rays, Cool, Warm))
};

}  // namespace game
