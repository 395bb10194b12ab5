#include "engine/anim/arrival.h"

namespace engine {

REGISTER(Arrival)

Motion::Entrance Arrival::Manner() const {
    Motion::Entrance manner = way == Way::Pop ? Motion::kPop : way == Way::Open ? Motion::kOpen : Motion::kRise;
    manner.delay = delay;
    manner.real_time = real_time;
    return manner;
}

Async<void> Arrival::Arrive() {
    return in_turn ? Motion::ArriveInTurn(this, Manner()) : Motion::Arrive(this, Manner());
}
Async<void> Arrival::Leave() {
    Motion::Entrance manner = Manner();
    manner.delay = 0;
    return in_turn ? Motion::LeaveInTurn(this, manner) : Motion::Leave(this, manner);
}

}  // namespace engine
