#pragma once
// Sparks, hearts, coins: many small pictures that live for a moment. They are a clock as well: a block returns to its
// pool when its sparks have died, and what is won counts when it has arrived.
//
//   sparks->Play();
//   co_await Until([&] { return !sparks->IsAlive(); });
//
//   coins->arrived.Add(this, [this](Particle) { ++coins_; });      // one call each
//   co_await coins->FlyTo(purse);                                  // all have arrived
//
// This is their motion only; whoever draws asks for Live().

#include <random>
#include <span>
#include <vector>

#include "engine/anim/animated.h"
#include "engine/core/event.h"
#include "engine/data/describe.h"

namespace engine {

struct Particle {
    Vec3 position, velocity;  // units, and units a second
    float angle = 0, spin = 0;
    float size = 1, born_size = 1;
    Color color;
    float age = 0, life = 1;  // seconds; it dies when it is as old as its life is long
};

class Particles final : public Animated {
public:
    // ---- What comes out. Numbers with a spread vary by that part: 0.2 is up to a fifth more or less ----
    int burst = 12;      // at once
    float rate = 0;      // then so many a second
    float duration = 0;  // for so many seconds
    bool loop = false;   // again and again, until Stop
    int most = 100;      // alive at a time
    float life = 0.8f, life_spread = 0.3f;
    float launch = 300, launch_spread = 0.5f;  // units a second at first
    float direction = 90, cone = 360;          // degrees; 90 is up
    float radius = 0;                          // how far from the middle they start
    float gravity = 0;                         // units a second, each second, downwards
    float drag = 0;                            // the part of its speed that one loses in a second
    float size = 1, size_at_end = 0, size_spread = 0.3f;
    float spin = 0;  // degrees a second, to either side
    Color color, color_at_end{1, 1, 1, 0};
    bool in_world = false;  // they stay behind when the object moves; their positions are those in the world

    // All of these act on the particles of active children, too, unless told otherwise.
    void Play(bool with_children = true);
    void Stop(bool with_children = true);   // no more come; those alive live on
    void Clear(bool with_children = true);  // gone at once
    bool IsAlive(bool with_children = true) const;

    // Plays, and steers every one so that it ends its life at the target, wherever that moves. Hiding the object ends
    // a flight: all that are on their way arrive.
    Async<void> FlyTo(Ref<Object> target);
    Event<Particle> arrived;
    Event<> all_arrived;
    void Arrive();  // all at once, now

    std::span<Particle> Live() { return live_; }  // to be read and changed; only until the next frame

private:
    void Vanish() override;
    void Animate(float seconds) override;
    void Emit(float seconds);
    void Spawn(int count);
    void Move(float seconds);
    void Bury();
    float Vary(float spread);

    std::vector<Particle> live_, dead_;
    bool emitting_ = false, burst_due_ = false;
    float time_ = 0;  // since the emission began
    float owed_ = 0;  // the part of a particle that the rate has given so far
    bool flying_ = false;
    Ref<Object> target_;
    Vec3 goal_;  // where the target was last
    Completion<void> flight_;
    std::minstd_rand chance_;  // its own: a spark must not change the rolls of the game

    DESCRIBE(Particles, base(Animated),
             fields(burst, rate, duration, loop, most, life, life_spread, launch, launch_spread, direction, cone,
                    radius, gravity, drag, size, size_at_end, size_spread, spin, color, color_at_end, in_world))
};

}  // namespace engine
