#pragma once
// A particle emitter for sparks, hearts, coins: many small pictures that live for a moment. Game logic may wait for
// them: an emitter returns to its pool when its sparks have died, and a reward is counted when its coins arrive.
//
//   sparks->Play();
//   co_await Until([&] { return !sparks->IsAlive(); });
//
//   coins->arrived.Add(this, [this](Particle) { ++coins_; });      // called for each particle
//   co_await coins->FlyTo(purse);                                  // until all have arrived
//
// Scene files and templates need no code. This example starts when its object appears ("plays"), and destroys the
// object when the last particle has died ("once"):
//
//   "Particles": { "burst": 14, "launch": 800, "gravity": 1400, "drag": 1.6, "plays": true, "once": true,
//                  "colors": ["#ffffff", "#ffc46a", "#ff6a2000"], "sizes": [[0, 1], [0.2, 1.4], [1, 0]] }
//   "ParticleRenderer": { "sprite": "circle:#ffffff size:40x40", "additive": true, "stretch": 0.05 }
//
// This class only moves the particles. ParticleRenderer draws those in Live().

#include <random>
#include <span>
#include <vector>

#include "engine/anim/animated.h"
#include "engine/core/event.h"
#include "engine/data/curve_fields.h"
#include "engine/data/describe.h"

namespace engine {

struct Particle {
    Vec3 position, velocity;    // units, and units per second
    float angle = 0, spin = 0;  // degrees, and degrees per second
    float size = 1, born_size = 1;
    Color color;
    float age = 0, life = 1;  // seconds; the particle dies when its age reaches its life
};

class Particles final : public Animated {
public:
    // ---- Emission. A spread of 0.2 means that the number varies by up to a fifth, up or down ----
    int burst = 12;                                       // particles emitted at once
    float rate = 0;                                       // then so many per second ...
    float duration = 0;                                   // ... for so many seconds
    bool loop = false;                                    // repeats the above until the emitter is stopped or hidden
    int most = 100;                                       // maximum number alive at a time
    float life = 0.8f, life_spread = 0.3f;                // seconds
    float launch = 300, launch_spread = 0.5f;             // initial speed, in units per second
    float direction = 90, cone = 360;                     // degrees; 90 is up
    float radius = 0;                                     // maximum distance from the middle at the start ...
    Vec2 area;                                            // ... plus a random offset within this width and height
    float gravity = 0;                                    // downwards, in units per second squared
    float drag = 0;                                       // deceleration per second, as a share of the speed
    float size = 1, size_at_end = 0, size_spread = 0.3f;  // size_at_end is a factor of the initial size
    Curve sizes;     // size factor over the life from 0 to 1, in place of size_at_end
    float spin = 0;  // maximum degrees per second, in either direction
    Color color, color_at_end{1, 1, 1, 0};
    ColorGradient colors;   // over the life, in place of color and color_at_end
    bool follows = false;   // particles start at the source, if there is one, wherever it moves
    Ref<Object> source;     // set by PlayEffect (actor/effects.h), not by files
    bool in_world = false;  // positions are in world space, so particles stay behind when the object moves
    bool plays = false;     // starts whenever its object appears; a loop then looks as if it had run for a while
    bool once = false;      // destroys its object when the last particle has died, or when the object is hidden

    // By default these also apply to the Particles of active children.
    void Play(bool with_children = true);
    void Stop(bool with_children = true);   // emits no more; living particles remain
    void Clear(bool with_children = true);  // also removes living particles
    bool IsAlive(bool with_children = true) const;

    // Plays, and steers the particles so that they end their lives at the target, even if it moves. Completes when all
    // have arrived. If the emitter is hidden, they arrive without a flight, in the next frame at the latest.
    Async<void> FlyTo(Ref<Object> target);
    Event<Particle> arrived;
    Event<> all_arrived;
    void Arrive();  // ends the flight: all particles arrive now

    std::span<Particle> Live() { return live_; }  // may be changed by the caller; valid until the particles next move

    Particles();

private:
    void Appear() override;
    void Vanish() override;
    void Animate(float seconds) override;
    void Advance(float seconds);
    void Emit(float seconds);
    void Spawn(int count, float seconds = 0);
    Vec3 Mouth() const;                   // where particles are emitted
    void Show(Particle& particle) const;  // sets size and colour for the particle's age
    void Move(float seconds);
    void RemoveDead();
    float Vary(float spread);

    std::vector<Particle> live_, dead_;
    bool emitting_ = false, burst_due_ = false;
    bool ends_ = false;  // was started with `once`: its object is destroyed at the end
    float time_ = 0;     // seconds since the emission, or the current round of a loop, began
    float owed_ = 0;     // fraction of a particle that the rate has yielded so far
    bool flying_ = false;
    Ref<Object> target_;
    Vec3 goal_;  // last known position of the target
    Completion<void> flight_;
    uint16_t sequence_ = 0;    // the Sequence that started the flight; hurrying it hurries the flight
    Vec3 last_place_;          // previous place of emission, for an even trail behind a fast object
    std::minstd_rand chance_;  // one for each emitter, so that sparks don't affect the game's own random numbers

    DESCRIBE(Particles, base(Animated),
             fields(burst, rate, duration, loop, most, life, life_spread, launch, launch_spread, direction, cone,
                    radius, area, gravity, drag, size, size_at_end, size_spread, sizes, spin, color, color_at_end,
                    colors, in_world, follows, plays, once))
};

}  // namespace engine
