#pragma once
// How an automated player begins another evening: takes the calendar's reward, spins the wheel, collects from finished
// quests and generators, looks after the nests, and fills the team's free rune slots.
//
//   EveningRound round;
//   while (round.Go()) ...;   // call it while no window is open; returns false if there is nothing to do now

#include <cstddef>

namespace game {

class EveningRound {
public:
    bool Go();
    bool HasBeenEverywhere() const;

private:
    bool Visit();

    size_t visited_ = 0;  // number of screens that are done
    int looks_ = 0;       // fruitless attempts on the current screen; opening it counts as two
    int deeds_ = 0;       // attempts to do the rest; limited, because the server may refuse a request every time
};

}  // namespace game
