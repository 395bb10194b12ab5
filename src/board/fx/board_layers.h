#pragma once
// What covers what on a board: the cells lie below all blocks, whatever column these belong to; signs and words lie on
// top. And the light of a cascade, which grows with each step and goes when it ends.

#include <vector>

#include "engine/ui/image.h"

namespace game {

class DropGameBoard;

class BoardLayers final : public engine::Component {
public:
    engine::Ref<DropGameBoard> Board;
    engine::Ref<engine::Object> Below;               // gets what each tile has as its "Cell"
    std::vector<engine::Ref<engine::Object>> OnTop;  // siblings of the columns
    void Update() override;                          // once there are columns

    DESCRIBE(BoardLayers, base(Component), fields(Board, Below, OnTop))
};

// The blocks that come next stand side by side below their column, the upper ones first.
class NextBlocks final : public engine::Component {
public:
    float Width = 0.88f;  // of the row, in tiles
    float Size = 0.44f;   // of a block, unless there are too many
    size_t Abreast = 3;   // in one row
    void LateUpdate() override;

private:
    const engine::Object* last_ = nullptr;  // the newest that has its place; only compared
    size_t count_ = 0;

    DESCRIBE(NextBlocks, base(Component), fields(Width, Size, Abreast))
};

class CascadeGlow final : public engine::Component {
public:
    engine::Ref<engine::Image> Edge, Light, Rays;
    engine::Color Cool{0.35f, 0.55f, 1}, Warm{1, 0.7f, 0.23f};  // of the first step, and of the fourth

    void LateUpdate() override;

private:
    int step_ = 0;
    float heat_ = 0, flash_ = 0;

    DESCRIBE(CascadeGlow, base(Component), fields(Edge, Light, Rays, Cool, Warm))
};

}  // namespace game
