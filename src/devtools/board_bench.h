#pragma once
// For developers: a board without a fight. ./play --scene board

#include "engine/core/object.h"

namespace game {

class BoardBench final : public engine::Component {
public:
    void Move();  // the computer makes one good move
    void Go();    // it plays on by itself, or stops
    void Hint();

    void Update() override;

private:
    bool plays_ = false;
    DESCRIBE(BoardBench, base(Component), method(Move, Go, Hint))
};

}  // namespace game
