#pragma once
// The rules only slide blocks to their places. This component gives them weight: they stretch as they fall, land
// softly, and push the blocks below; new ones grow out of the preview, and rise a little too far.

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

    void Land(const DropBlock& block, float speed);  // in tiles per second; call it for blocks from the tray
    void LateUpdate() override;

private:
    // A value that springs back to 0.
    struct Swing {
        float value = 0, speed = 0;
        // Makes the value swing to about `to`. Of several pushes the strongest counts.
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
