#pragma once
// The rules slide blocks to their places and stop them there. This gives them weight: they stretch as they fall, land
// softly, and push those below them; new ones grow out of the row that showed them, and rise a little too far.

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

    void Land(const DropBlock& block, float speed);  // tiles a second; for one that was carried there
    void LateUpdate() override;

private:
    // A value that swings back to 0.
    struct Swing {
        float value = 0, speed = 0;
        // Pushes the column about that far; of several pushes the strongest counts.
        void Push(float to) { speed = to < 0 ? std::min(speed, to * 48) : std::max(speed, to * 48); }
        void Step(float seconds);
        bool Rests() const { return value == 0 && speed == 0; }
    };
    struct Body {
        const DropColumnContainer* column = nullptr;
        float height = 0, speed = 0;  // in tiles, upwards
        bool moves = false, is_posed = false;
        Swing stretch, lift;
    };

    void Move(DropBlock& block, Body& body, float height, bool moves, float seconds);
    void Show(DropBlock& block, Body& body, float below);

    std::vector<Body> bodies_;  // by the number of their block

    DESCRIBE(BoardMotion, base(Component), fields(Board))
};

}  // namespace game
