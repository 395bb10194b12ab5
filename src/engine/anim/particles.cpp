#include "engine/anim/particles.h"

#include <algorithm>

#include "engine/platform/main_queue.h"

namespace engine {

REGISTER(Particles)

namespace {

constexpr float kLongestStep = 0.1f;  // a long frame is taken in steps, so that it passes all that happens in it
constexpr float kShortestLoop = 0.1f;

template <class Call>
void ForAll(const Object& object, bool with_children, Call call) {
    for (const auto& component : object.Components())
        if (auto* particles = dynamic_cast<Particles*>(component.get())) call(*particles);
    if (!with_children) return;
    for (const Object* child : object.Children())
        if (child->ActiveSelf()) ForAll(*child, true, call);
}

}  // namespace

// ---- From outside ----

void Particles::Play(bool with_children) {
    ForAll(*GetObject(), with_children, [](Particles& one) {
        if (!one.IsActiveAndEnabled()) return;
        one.live_.reserve(size_t(std::max(one.most, 0)));
        one.emitting_ = true;
        one.burst_due_ = true;
        one.time_ = one.owed_ = 0;
    });
}

void Particles::Stop(bool with_children) {
    ForAll(*GetObject(), with_children, [](Particles& one) { one.emitting_ = false; });
}

void Particles::Clear(bool with_children) {
    ForAll(*GetObject(), with_children, [](Particles& one) {
        one.emitting_ = false;
        one.live_.clear();
    });
}

bool Particles::IsAlive(bool with_children) const {
    bool alive = false;
    ForAll(*GetObject(), with_children, [&](Particles& one) { alive |= one.emitting_ || !one.live_.empty(); });
    return alive;
}

Async<void> Particles::FlyTo(Ref<Object> target) {
    if (!flying_) flight_ = {};
    flying_ = true;
    target_ = target;
    Play();
    if (!IsActiveAndEnabled()) {  // nobody sees it, but what flies must arrive
        emitting_ = burst_due_ = true;
        PostToMain([self = Ref(this)] {
            if (self) self->Arrive();
        });
    }
    return flight_.Get();
}

void Particles::Arrive() {
    if (emitting_) Emit(std::max(duration - time_, 0.0f));
    emitting_ = false;
    for (Particle& one : live_) one.age = one.life;
    if (flying_) Move(0);
    Bury();
}

void Particles::Vanish() {
    if (flying_) Arrive();
    Clear(false);
}

// ---- In the animation phase ----

void Particles::Animate(float seconds) {
    if (!emitting_ && live_.empty() && !flying_) return;
    if (seconds > 0 && !loop && GetHurry() == Hurry::Everything) return Arrive();
    while (seconds > 0 && Exists()) {
        const float step = std::min(seconds, kLongestStep);
        seconds -= step;
        if (emitting_) Emit(step);
        Move(step);
        Bury();
    }
}

void Particles::Emit(float seconds) {
    if (std::exchange(burst_due_, false)) Spawn(burst);
    owed_ += std::min(seconds, std::max(duration - time_, 0.0f)) * rate;
    Spawn(int(owed_));
    owed_ -= float(int(owed_));
    time_ += seconds;
    if (time_ < (loop ? std::max(duration, kShortestLoop) : duration)) return;
    emitting_ = burst_due_ = loop;
    time_ = 0;
}

void Particles::Spawn(int count) {
    const Matrix place = in_world ? GetObject()->WorldMatrix() : Matrix();
    for (; count > 0 && int(live_.size()) < most; --count) {
        Particle one;
        const float angle = (direction + Vary(0.5f) * cone) * kToRadians;
        const Vec3 way{std::cos(angle), std::sin(angle), 0};
        one.position = place * (way * (radius * (1 + Vary(1)) / 2));
        one.velocity = place.Direction(way * (launch * (1 + Vary(launch_spread))));
        one.life = std::max(life * (1 + Vary(life_spread)), 0.01f);
        one.size = one.born_size = size * (1 + Vary(size_spread));
        one.spin = spin * Vary(1);
        one.color = color;
        live_.push_back(one);
    }
}

// From minus to plus the spread.
float Particles::Vary(float spread) {
    return std::uniform_real_distribution(-spread, spread)(chance_);
}

void Particles::Move(float seconds) {
    if (flying_ && target_) {
        goal_ = target_->WorldMatrix().origin;
        if (!in_world) goal_ = GetObject()->WorldMatrix().Inverse() * goal_;
    }
    for (Particle& one : live_) {
        one.age += seconds;
        const float way = Clamp01(one.age / one.life), left = one.life - one.age;
        one.velocity.y -= gravity * seconds;
        one.velocity = one.velocity * std::max(1 - drag * seconds, 0.0f);
        one.angle += one.spin * seconds;
        one.size = Lerp(one.born_size, one.born_size * size_at_end, way);
        one.color = Lerp(color, color_at_end, way);
        // First it bursts out, then the target draws it in, until it is there at the end of its life.
        if (flying_ && left <= seconds)
            one.position = goal_;
        else if (flying_)
            one.position += Lerp(one.velocity, (goal_ - one.position) / left, way * way * 2) * seconds;
        else
            one.position += one.velocity * seconds;
    }
}

void Particles::Bury() {
    std::vector<Particle> dead = std::exchange(dead_, {});  // handlers may start a new flight
    for (const Particle& one : live_)
        if (one.age >= one.life) dead.push_back(one);
    std::erase_if(live_, [](const Particle& one) { return one.age >= one.life; });
    if (flying_) {
        for (const Particle& one : dead) arrived.Raise(one);
        if (!emitting_ && live_.empty()) {
            flying_ = false;
            all_arrived.Raise();
            flight_.Complete();
        }
    }
    dead.clear();
    dead_ = std::move(dead);
}

}  // namespace engine
