#pragma once
// The base class of the components that play animations. It gives them a turn in the frame's animation phase, a speed,
// and the choice between game time, which stops while the game is paused, and real time.
//
// Game logic waits for animations to report back, so every animation that doesn't loop ends, even without a window or
// art files. Tests and benchmarks can hurry them.

#include "engine/core/object.h"

namespace engine {

class Animated : public Component {
public:
    float speed = 1;         // 0 pauses
    bool real_time = false;  // runs even while the game is paused, e.g. for a tool tip that must finish opening

    // Which animations end within one frame instead of taking their time. They still raise all their events. Loops
    // aren't hurried. Stand-ins are described in animator.h.
    enum class Hurry { Nothing, StandIns, Everything };
    static void SetHurry(Hurry hurry);
    static Hurry GetHurry();

    void OnEnable() final;
    void OnDisable() final;

protected:
    virtual void Appear() {}                  // called on becoming active and enabled
    virtual void Vanish() {}                  // called if hidden or destroyed while enabled; disabling only pauses
    virtual void Animate(float seconds) = 0;  // called once a frame while active and enabled

private:
    friend class AnimationList;
    static inline uint64_t newest_ = 0;
    uint64_t age_ = ++newest_;  // orders components with the same UpdateOrder; the older one comes first
    bool listed_ = false;

    DESCRIBE(Animated, base(Component), fields(speed, real_time))
};

}  // namespace engine
