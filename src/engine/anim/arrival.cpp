/*
 * Turns the component's settings into a Motion::Entrance, which Motion then plays to show or hide
 * the object, in turn or as a whole.
 */
#include "engine/anim/arrival.h"

namespace engine {

REGISTER(Arrival)

Motion::Entrance Arrival::MakeEntrance() const {
    Motion::Entrance entrance = way == Way::Pop ? Motion::kPop : way == Way::Open ? Motion::kOpen : Motion::kRise;
    entrance.delay = delay;
    entrance.real_time = real_time;
    return entrance;
}

Async<void> Arrival::Arrive() {
    return in_turn ? Motion::ArriveInTurn(this, MakeEntrance()) : Motion::Arrive(this, MakeEntrance());
}
Async<void> Arrival::Leave() {
    Motion::Entrance entrance = MakeEntrance();
    // Only the arrival waits; leaving starts at once.
    entrance.delay = 0;
    return in_turn ? Motion::LeaveInTurn(this, entrance) : Motion::Leave(this, entrance);
}

}  // namespace engine
