#pragma once
// For developers: a board without a fight, and block types that no board of the game has. ./play --scene board

#include "board/fx/damageable_block.h"
#include "devtools/utilities.h"

namespace game {

class BoardBench final : public engine::Component {
public:
    void Move();  // the computer makes one move, if the board is waiting for one
    void Go();    // starts or stops the computer, which plays on by itself
    void Hint();
    void Hit();   // hits the block that takes several blows; a broken one is restored first
    void Lift();  // lifts a block that glows while it is in the air, or puts it down

    void OnStart() override;
    void Update() override;

private:
    void ShowSkill(float skill);

    engine::Ref<BoardDebugInterface> skill;  // how well the computer plays
    engine::Ref<DamageableBlockVFXController> breaking;
    engine::Ref<BoardBlockVFXController> lifted;
    bool plays_ = false, is_lifted_ = false;

    DESCRIBE(BoardBench, base(Component), fields(skill, breaking, lifted), method(Move, Go, Hint, Hit, Lift))
};

}  // namespace game
