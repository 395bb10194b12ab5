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
// A scene or template says it all in its file. This one starts by itself, and its object goes when the last has died:
//
//   "Particles": { "burst": 14, "launch": 800, "gravity": 1400, "drag": 1.6, "plays": true, "once": true,
//                  "colors": ["#ffffff", "#ffc46a", "#ff6a2000"], "sizes": [[0, 1], [0.2, 1.4], [1, 0]] }
//   "ParticleRenderer": { "sprite": "circle:#ffffff size:40x40", "additive": true, "stretch": 0.05 }
//
// This is their motion only; whoever draws asks for Live().

#include <random>
#include <span>
#include <vector>

#include "engine/anim/animated.h"
#include "engine/core/event.h"
#include "engine/data/curve_fields.h"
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
    float radius = 0;                          // how far from the middle they start ...
    Vec2 area;                                 // ... or anywhere in a field of that width and height
    float gravity = 0;                         // units a second, each second, downwards
    float drag = 0;                            // the part of its speed that one loses in a second
    float size = 1, size_at_end = 0, size_spread = 0.3f;
    Curve sizes;     // over its life from 0 to 1, in place of an end size
    float spin = 0;  // degrees a second, to either side
    Color color, color_at_end{1, 1, 1, 0};
    ColorGradient colors;   // over its life, in place of these two
    bool follows = false;   // they come out of the source, if there is one, wherever it goes; and stay behind
    Ref<Object> source;     // not in files: see actor/effects.h
    bool in_world = false;  // they stay behind when the object moves; their positions are those in the world
    bool plays = false;     // each time when its object appears; a loop is under way then
    bool once = false;      // its object is destroyed when the last one has died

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

    Particles();

private:
    void Appear() override;
    void Vanish() override;
    void Animate(float seconds) override;
    void Advance(float seconds);
    void Emit(float seconds);
    void Spawn(int count, float seconds = 0);
    Vec3 Mouth() const;              // where they come out
    void Show(Particle& one) const;  // as it is at its age
    void Move(float seconds);
    void Bury();
    float Vary(float spread);

    std::vector<Particle> live_, dead_;
    bool emitting_ = false, burst_due_ = false;
    bool ends_ = false;  // it has played, and was to do so once
    float time_ = 0;     // since the emission began
    float owed_ = 0;     // the part of a particle that the rate has given so far
    bool flying_ = false;
    Ref<Object> target_;
    Vec3 goal_;  // where the target was last
    Completion<void> flight_;
    uint16_t sequence_ = 0;    // in which it was started: who hurries that hurries the flight
    Vec3 last_place_;          // where the last ones came out: what moves fast leaves an even trail
    std::minstd_rand chance_;  // its own, and no two alike: a spark must not change the rolls of the game

    DESCRIBE(Particles, base(Animated),
             fields(burst, rate, duration, loop, most, life, life_spread, launch, launch_spread, direction, cone,
                    radius, area, gravity, drag, size, size_at_end, size_spread, sizes, spin, color, color_at_end,
                    colors, in_world, follows, plays, once))
};

}  // namespace engine
