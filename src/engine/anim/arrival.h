#pragma once
// Animates an object every time it appears. Scene files need no code for it:
//
//   "Arrival": {}                                          its children rise, one after another
//   "Arrival": { "way": "Pop", "delay": 0.2 }
//   "Arrival": { "way": "Open", "in_turn": false }         the object itself, for example a panel
//
// Leave plays the movement backwards and then hides the object. Buttons can call it ("Panel.Leave", with the object's
// name), and code can await it.

#include "engine/anim/motion.h"
#include "engine/data/describe.h"

namespace engine {

class Arrival final : public Component {
public:
    enum class Way { Rise, Pop, Open };  // see Motion::Entrance
    Way way = Way::Rise;
    bool in_turn = true;
    float delay = 0;
    bool real_time = true;  // runs even while the game is paused

    Async<void> Arrive();
    Async<void> Leave();
    void OnEnable() override { Arrive(); }

private:
    Motion::Entrance MakeEntrance() const;

    DESCRIBE(Arrival, base(Component), fields(way, in_turn, delay, real_time), method(Leave))
};
DESCRIBE_ENUM(Arrival::Way, Rise, Pop, Open)

}  // namespace engine
