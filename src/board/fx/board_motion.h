#pragma once
// The board only slides blocks to their places. This component makes them look heavy: they stretch as they fall, are
// squashed when they land, and push the blocks below; new ones grow out of the preview, and rise a little too far.

#include <algorithm>
#include <vector>

#include "engine/core/object.h"

namespace game {

class DropBlock;
class DropColumnContainer;
class DropGameBoard;

class BoardMotion final : public engine::Component {
public:
    engine::Ref<DropGameBoard> Board;

    // Squashes a block that has fallen from the tray, and the blocks below it. `speed` is in tiles per second. For
    // blocks that fall within their column, LateUpdate does this itself.
    void Land(const DropBlock& block, float speed);
    void LateUpdate() override;

private:
    // A value that springs back to 0.
    struct Swing {
        float value = 0, speed = 0;
        // Makes the value swing to about `to`. Of several pushes in one direction, the strongest counts.
        void Push(float to) { speed = to < 0 ? std::min(speed, to * 48) : std::max(speed, to * 48); }
        void Step(float seconds);
        bool Rests() const { return value == 0 && speed == 0; }
    };
    struct Body {
        const DropColumnContainer* column = nullptr;
        float height = 0, speed = 0;  // upwards; in tiles and tiles per second
        bool moves = false, is_posed = false;
        Swing stretch, lift;
    };

    void Move(DropBlock& block, Body& body, float height, bool moves, float seconds);
    void Show(DropBlock& block, Body& body, float below);

    std::vector<Body> bodies_;  // indexed by DropBlock::Number

    DESCRIBE(BoardMotion, base(Component), fields(Board))
};

}  // namespace game
