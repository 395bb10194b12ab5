#pragma once
// Whatever carries this grows out of the screen each time when it appears, in a scene file without a line of code:
//
//   "Arrival": {}                                          its children rise, one after another
//   "Arrival": { "way": "Pop", "delay": 0.2 }
//   "Arrival": { "way": "Open", "in_turn": false }         the thing itself, a panel for example
//
// To be called by a button ("Arrival.Leave"), or from code, where it can be awaited: away the same way, then hidden.

#include "engine/anim/motion.h"
#include "engine/data/describe.h"

namespace engine {

class Arrival final : public Component {
public:
    enum class Way { Rise, Pop, Open };  // see Motion::Entrance
    Way way = Way::Rise;
    bool in_turn = true;
    float delay = 0;
    bool real_time = true;  // also while the game is paused

    Async<void> Arrive();
    Async<void> Leave();
    void OnEnable() override { Arrive(); }

private:
    Motion::Entrance Manner() const;

    DESCRIBE(Arrival, base(Component), fields(way, in_turn, delay, real_time), method(Leave))
};
DESCRIBE_ENUM(Arrival::Way, Rise, Pop, Open)

}  // namespace engine
