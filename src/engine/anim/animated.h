#pragma once
// What everything animated has in common: a place in the frame's animation phase, a speed, and a clock that can
// stand still with the game or run on in real time.
//
// The rules of the game go on when animations report, so all of them end, also without window and art. Tests and
// fast runs can hurry them.

#include "engine/core/object.h"

namespace engine {

class Animated : public Component {
public:
    float speed = 1;         // 0 pauses
    bool real_time = false;  // goes on while the game is paused: a tool tip must finish opening

    // What ends within one frame, events and all, instead of taking its time. Loops go on as ever.
    enum class Hurry { Nothing, StandIns, Everything };
    static void SetHurry(Hurry hurry);
    static Hurry GetHurry();

    void OnEnable() final;
    void OnDisable() final;

protected:
    virtual void Appear() {}                  // became active and enabled: show the first picture
    virtual void Vanish() {}                  // its object is hidden or destroyed, not merely paused
    virtual void Animate(float seconds) = 0;  // once a frame while active and enabled

private:
    friend class Troupe;
    static inline uint64_t newest_ = 0;
    uint64_t age_ = ++newest_;  // its turn in the phase: by UpdateOrder, then by age
    bool listed_ = false;

    DESCRIBE(Animated, base(Component), fields(speed, real_time))
};

}  // namespace engine
