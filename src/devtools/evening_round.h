#pragma once
// How an automated player begins another evening: collects the calendar's reward, the wheel, finished quests, the
// quarry and the nests, then fills the team's free rune slots.
//
//   EveningRound round;
//   while (round.Go()) ...;   // call it while no window is open; returns false if nothing can be done now

#include <cstddef>

namespace game {

class EveningRound {
public:
    bool Go();
    bool HasBeenEverywhere() const;

private:
    bool Visit();

    size_t visited_ = 0;  // screens that are done
    int looks_ = 0;       // attempts on the current screen that found nothing to press
    int deeds_ = 0;       // requests so far; limited, because the server may refuse some every time
};

}  // namespace game
