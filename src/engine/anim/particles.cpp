/*
 * Play and FlyTo create no particles themselves: they set flags and reset counters, and Advance
 * then emits, moves and removes particles in steps. Since each step emits before it moves, a
 * particle already moves in the step of its birth. Positions are relative to the emitter or, with
 * in_world, in world space, and the place of emission and the goal are converted to match. A
 * flight completes in RemoveDead, once emission is over and no particle is left; Arrive gets there
 * at once by ageing all particles to the end of their lives.
 */
#include "engine/anim/particles.h"

#include <algorithm>

#include "engine/platform/main_queue.h"

namespace engine {

REGISTER(Particles)

namespace {

constexpr float kLongestStep = 0.1f;   // seconds; longer frames are split, so that they skip nothing
constexpr float kShortestLoop = 0.1f;  // minimum seconds between the bursts of a loop

// An inactive child is skipped with everything below it, but the object at the top isn't checked.
template <class Call>
void ForAll(const Object& object, bool with_children, Call call) {
    for (const auto& component : object.Components())
        if (auto* particles = dynamic_cast<Particles*>(component.get())) call(*particles);
    if (!with_children) return;
    for (const Object* child : object.Children())
        if (child->ActiveSelf()) ForAll(*child, true, call);
}

}  // namespace

Particles::Particles() {
    static uint32_t emitters = 0;
    chance_.seed(++emitters * 2654435761u);
    chance_.discard(2);  // the first numbers still resemble the seed
}

// ---- Called by game code ----

void Particles::Play(bool with_children) {
    ForAll(*GetObject(), with_children, [](Particles& emitter) {
        if (!emitter.IsActiveAndEnabled()) return;
        emitter.live_.reserve(size_t(std::max(emitter.most, 0)));
        emitter.emitting_ = true;
        emitter.burst_due_ = true;
        emitter.time_ = emitter.owed_ = 0;
        emitter.ends_ = emitter.once;
        // Without this, the first particles of the rate would be spread back to where an earlier
        // run ended.
        emitter.last_place_ = emitter.Mouth();
    });
}

void Particles::Stop(bool with_children) {
    ForAll(*GetObject(), with_children, [](Particles& emitter) { emitter.emitting_ = false; });
}

void Particles::Clear(bool with_children) {
    ForAll(*GetObject(), with_children, [](Particles& emitter) {
        emitter.emitting_ = false;
        emitter.live_.clear();
    });
}

// True directly after Play on an active emitter, before the first particle exists, because
// emitting_ is already set.
bool Particles::IsAlive(bool with_children) const {
    bool alive = false;
    ForAll(*GetObject(), with_children,
           [&](Particles& emitter) { alive |= emitter.emitting_ || !emitter.live_.empty(); });
    return alive;
}

Async<void> Particles::FlyTo(Ref<Object> target) {
    // A call during a flight keeps the same completion, so the earlier and the later caller resume
    // together.
    if (!flying_) flight_ = {};
    flying_ = true;
    target_ = target;
    sequence_ = task::running_sequence;
    Play();
    if (!IsActiveAndEnabled()) {  // invisible, but the caller still waits for the arrival
        // Play has skipped the inactive emitter, so these flags are set here to let Arrive emit
        // its particles.
        emitting_ = burst_due_ = true;
        PostToMain([self = Ref(this)] {
            if (self) self->Arrive();
        });
    }
    return flight_.Get();
}

void Particles::Arrive() {
    // Emits what the remaining time would still yield: with rate 20, duration 1 and time_ 0.25,
    // that is 15 particles, as far as `most` permits.
    if (emitting_) Emit(std::max(duration - time_, 0.0f));
    emitting_ = false;
    for (Particle& particle : live_) particle.age = particle.life;
    // With a step of 0, particles at the end of their lives are placed exactly on the goal.
    if (flying_) Move(0);
    RemoveDead();
}

void Particles::Appear() {
    if (!plays) return;
    Play(false);
    if (!loop) return;
    // Simulates one longest lifetime in advance: 0.8 s with a spread of 0.3 gives 1.04 s, so 11
    // steps. Dead particles are erased directly, which raises no events.
    for (float age = 0; age < life * (1 + life_spread); age += kLongestStep) {
        Emit(kLongestStep);
        Move(kLongestStep);
        std::erase_if(live_, [](const Particle& particle) { return particle.age >= particle.life; });
    }
}

void Particles::Vanish() {
    // Must precede Clear, which would drop the particles without raising `arrived`.
    if (flying_) Arrive();
    Clear(false);
    if (ends_ && Exists()) GetObject()->Destroy();
}

// ---- In the animation phase ----

void Particles::Animate(float seconds) {
    // flying_ counts even with no particles left, so that a flight whose particles were cleared
    // still completes.
    if (emitting_ || !live_.empty() || flying_) Advance(seconds);
    if (ends_ && Exists() && !IsAlive()) GetObject()->Destroy();
}

void Particles::Advance(float seconds) {
    const bool hurry = GetHurry() == Hurry::Everything || task::IsHurried(sequence_);
    if (seconds > 0 && !loop && hurry) return Arrive();
    // Handlers called by RemoveDead may destroy the object, so this is checked before every step.
    while (seconds > 0 && Exists()) {
        const float step = std::min(seconds, kLongestStep);
        seconds -= step;
        if (emitting_) Emit(step);
        Move(step);
        RemoveDead();
    }
}

void Particles::Emit(float seconds) {
    if (std::exchange(burst_due_, false)) Spawn(burst);
    // Whole particles are spawned and the fraction is carried over: at rate 25, a step of 0.1 s
    // owes 2.5, so 2 appear now and 3 in the next step.
    owed_ += std::min(seconds, std::max(duration - time_, 0.0f)) * rate;
    Spawn(int(owed_), seconds);
    owed_ -= float(int(owed_));
    time_ += seconds;
    // With duration 0, a single burst ends within this call, while a loop waits 0.1 s before the
    // next.
    if (time_ < (loop ? std::max(duration, kShortestLoop) : duration)) return;
    emitting_ = burst_due_ = loop;
    time_ = 0;
}

Vec3 Particles::Mouth() const {
    const Matrix own = GetObject()->WorldMatrix();
    const Object* out_of = follows ? source.Get() : nullptr;
    const Vec3 world = out_of ? out_of->WorldMatrix() * Vec3(out_of->Extent().Center()) : own.origin;
    return in_world ? world : out_of ? own.Inverse() * world : Vec3();
}

// With `seconds`, the particles are spread along the path on which the emitter has moved in that time.
void Particles::Spawn(int count, float seconds) {
    Matrix place = in_world ? GetObject()->WorldMatrix() : Matrix();
    place.origin = Mouth();
    const Vec3 back = last_place_ - place.origin;
    // A burst passes no time and leaves last_place_ alone, so the rate's particles in the same
    // step still get the full path.
    if (seconds > 0) last_place_ = place.origin;
    for (int i = 0; i < count && int(live_.size()) < most; ++i) {
        Particle particle;
        const float angle = (direction + Vary(0.5f) * cone) * kToRadians;
        const Vec3 way{std::cos(angle), std::sin(angle), 0};
        const Vec3 within{area.x * Vary(0.5f), area.y * Vary(0.5f), 0};
        // The distance from the middle ranges from 0 to radius, as 1 + Vary(1) lies between 0 and
        // 2.
        particle.position = place * (way * (radius * (1 + Vary(1)) / 2) + within);
        particle.velocity = place.Direction(way * (launch * (1 + Vary(launch_spread))));
        // The minimum keeps the divisions by life valid.
        particle.life = std::max(life * (1 + Vary(life_spread)), 0.01f);
        particle.born_size = size * (1 + Vary(size_spread));
        particle.spin = spin * Vary(1);
        const float since = seconds > 0 ? float(i) / float(count) : 0;  // 0: where the emitter is, 1: where it was
        particle.position += back * since;
        Show(particle);
        live_.push_back(particle);
    }
}

void Particles::Show(Particle& particle) const {
    const float way = Clamp01(particle.age / particle.life);
    particle.size = particle.born_size * (sizes.keys.empty() ? Lerp(1.0f, size_at_end, way) : sizes.At(way));
    particle.color = colors.colors.empty() ? Lerp(color, color_at_end, way) : colors.At(way);
}

// Returns a random number from -spread to spread.
float Particles::Vary(float spread) {
    return std::uniform_real_distribution(-spread, spread)(chance_);
}

void Particles::Move(float seconds) {
    if (flying_ && target_) {
        // If the target is gone, goal_ keeps its last value and the particles still arrive there.
        goal_ = target_->WorldMatrix().origin;
        if (!in_world) goal_ = GetObject()->WorldMatrix().Inverse() * goal_;
    }
    for (Particle& particle : live_) {
        particle.age += seconds;
        // `left` yields the speed that would reach the goal just in time. The weight of that speed
        // is 0.5 at half of the life and reaches 1 at about 0.71. The last step jumps to the goal,
        // which also avoids dividing by zero.
        const float way = Clamp01(particle.age / particle.life), left = particle.life - particle.age;
        particle.velocity.y -= gravity * seconds;
        // Drag 1.6 over 0.1 s leaves 84% of the speed; the limit of 0 stops strong drag from
        // reversing it.
        particle.velocity = particle.velocity * std::max(1 - drag * seconds, 0.0f);
        particle.angle += particle.spin * seconds;
        // A particle first flies freely. Then the target draws it in, until it arrives at the end of its life.
        if (flying_ && left <= seconds)
            particle.position = goal_;
        else if (flying_)
            particle.position += Lerp(particle.velocity, (goal_ - particle.position) / left, way * way * 2) * seconds;
        else
            particle.position += particle.velocity * seconds;
        Show(particle);
    }
}

void Particles::RemoveDead() {
    std::vector<Particle> dead = std::exchange(dead_, {});  // moved out: a handler may re-enter this function
    for (const Particle& particle : live_)
        if (particle.age >= particle.life) dead.push_back(particle);
    // Erased before the events are raised, so handlers find only living particles and may change
    // live_.
    std::erase_if(live_, [](const Particle& particle) { return particle.age >= particle.life; });
    if (flying_) {
        for (const Particle& particle : dead) arrived.Raise(particle);
        if (!emitting_ && live_.empty()) {
            flying_ = false;
            all_arrived.Raise();
            flight_.Complete();
        }
    }
    dead.clear();
    // Hands the emptied buffer back, so that its memory is reused in the next step.
    dead_ = std::move(dead);
}

}  // namespace engine
