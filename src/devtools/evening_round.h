#pragma once
// How an automated player begins another evening: takes the calendar's reward, spins the wheel, collects from finished
// quests and generators, looks after the nests, and fills the team's free rune slots.
//
//   EveningRound round;
//   while (round.Go() || !round.HasBeenEverywhere()) ...;   // wait a moment, and until no window is open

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
    int deeds_ = 0;       // attempts on generators, nests and runes; limited, because the server may refuse them all
};

}  // namespace game
