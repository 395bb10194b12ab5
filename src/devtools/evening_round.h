#pragma once
// What waits for somebody who comes back on another evening: the wheel, what he has earned with his lists, the quarry,
// eggs. He fetches it before he fights, and sticks a rune into each free place of his team.
//
//   EveningRound round;
//   while (round.Go()) ...;   // a step of it, whenever nobody wants anything of him; false when nothing is left

#include <cstddef>

namespace game {

class EveningRound {
public:
    bool Go();
    bool HasBeenEverywhere() const;

private:
    bool Visit();

    size_t visited_ = 0;  // screens that are done
    int looks_ = 0;       // at the present screen, without finding anything to press
    int deeds_ = 0;       // requests so far. The server may refuse some: he doesn't ask for ever
};

}  // namespace game
