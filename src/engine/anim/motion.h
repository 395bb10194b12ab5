#pragma once
// Animations that code starts with one line each. They can be awaited, but needn't be:
//
//   Motion::Move(card, {0, 200}, 0.3f);                                   arrives in 0.3 s
//   co_await Motion::Move(card, {0, 200}, {0.3f, Ease::OutBack, 0.1f});   starts after 0.1 s, overshoots
//   Motion::Fade(veil, 0.8f, 0.25f);                                      also fades all objects below
//   Motion::Change(bar, &Image::FillAmount, &Image::SetFillAmount, 0.4f, 0.5f);
//   co_await Motion::Tween(this, "score", 0.8f, [this](float way) { Show(int(way * 900)); });
//
//   co_await Motion::Fall(block, cell);      accelerates, and is squashed on landing
//
//   Motion::Punch(badge);                    draws attention
//   Motion::Squash(block, 0.2f);             as if pushed
//   Motion::Hop(creature, 60);               for joy
//   Motion::Recoil(creature, {40, 0});       after a hit
//
//   co_await Motion::Arrive(panel);          shows the panel if it was hidden, and animates it in
//   co_await Motion::ArriveInTurn(list);     its children, one after another
//   co_await Motion::Leave(panel);           animates it out, then hides it
//
// An object has one motion of each kind. A new one replaces the old one and starts from the present values; code that
// awaits the old one resumes. Different kinds add up: a card can fly, wiggle and fade at once. If the object is
// destroyed, its motions end; if it is hidden, they jump to their end, except those started by Repeat. They run in game
// time by default.

#include <functional>
#include <optional>
#include <string_view>

#include "engine/anim/ease.h"
#include "engine/core/object.h"

namespace engine::Motion {

// Duration, easing and delay of a motion. Times are in seconds.
struct Timing {
    float seconds;
    Ease ease;
    float delay;
    bool real_time = false;  // runs at the same pace while the game is paused or slowed down

    Timing(float seconds, Ease ease = Ease::InOut, float delay = 0) : seconds(seconds), ease(ease), delay(delay) {}
    Timing InRealTime() const {
        Timing timing = *this;
        timing.real_time = true;
        return timing;
    }
};

// The object that moves, given directly or by one of its components. With null, nothing happens.
struct Target {
    Object* object;
    Target(Object* object) : object(object) {}
    Target(const Component* component) : object(component ? component->GetObject() : nullptr) {}
    template <class T>
    Target(const Ref<T>& ref) : Target(ref.Get()) {}
};

// ---- Lasting changes ----

Async<void> Move(Target target, Vec2 to, Timing timing);  // to a local position
// Like Move, but on an arc that rises up to `height` above the straight line.
Async<void> MoveInArc(Target target, Vec2 to, float height, Timing timing);
// Flies to another object, which may move meanwhile and have another parent. The path bends to the left by up to `bow`
// units.
Async<void> FlyTo(Target target, Ref<Object> goal, float bow, Timing timing);
// Drops to a place below; `gravity` is in units per second squared. Completes on landing, when the squash begins.
Async<void> Fall(Target target, Vec2 to, float delay = 0, float gravity = 7000);
Async<void> Scale(Target target, Vec2 to, Timing timing);       // to a local scale
Async<void> Turn(Target target, float degrees, Timing timing);  // to an angle about z, the shorter way round
Async<void> Fade(Target target, float alpha, Timing timing);    // from the current alpha (at first 1)
void SetFade(Target target, float alpha);                       // without an animation

// Animates any other value of a component, through its getter and setter.
template <class T, class Value, class Owner>
Async<void> Change(T* component, Value (Owner::*get)() const, void (Owner::*set)(Value), std::type_identity_t<Value> to,
                   Timing timing);
template <class T, class Value, class Owner>
Async<void> Change(const Ref<T>& component, Value (Owner::*get)() const, void (Owner::*set)(Value),
                   std::type_identity_t<Value> to, Timing timing) {
    return Change(component.Get(), get, set, to, timing);
}

// Animates anything else. `step` gets the eased progress: exactly 1 at the end, unless the motion is stopped or
// replaced. It isn't called after the target was destroyed. A later motion of the same `kind` replaces this one.
Async<void> Tween(Target target, std::string_view kind, Timing timing, std::function<void(float way)> step);

// ---- Temporary movements, which add up ----

Async<void> Punch(Target target, float by = 0.15f, float seconds = 0.35f);   // larger for a moment
Async<void> Squash(Target target, float by = 0.16f, float seconds = 0.34f);  // wide and low, then settles
Async<void> Hop(Target target, float height = 50, float seconds = 0.5f);     // squats, jumps, lands
Async<void> Shake(Target target, float units = 14, float seconds = 0.4f);    // from side to side, for "no"
Async<void> Wiggle(Target target, float degrees = 8, float seconds = 0.55f);
Async<void> Recoil(Target target, Vec2 by, float seconds = 0.4f);  // is pushed away and returns

// A custom movement: `pose` gets the progress from 0 to 1, without easing, and returns the object's pose.
Async<void> Act(Target target, std::string_view kind, float seconds, std::function<Pose(float way)> pose);
// Repeats a custom movement until it is stopped or replaced, for breathing or floating. Can't be awaited.
void Repeat(Target target, std::string_view kind, float seconds, std::function<Pose(float way)> pose);

// ---- Ending motions: those of one kind, or all. Code that awaits them resumes ----

void Finish(Target target, std::string_view kind = {});  // motions jump to their end
void Stop(Target target, std::string_view kind = {});    // lasting changes stay half-way, temporary ones are undone
bool IsMoving(Target target, std::string_view kind = {});
Object* FindMoving();  // the first object with a motion that will end, so not one of Repeat; null: there is none

// ---- Arriving and leaving ----

struct Entrance {
    Vec2 from{0, -70};      // offset at the start, in units
    float scale = 1;        // at the start, as a factor
    float seconds = 0.36f;  // of the whole movement, with Ease::OutBack
    float fade = 0.16f;     // seconds until it is opaque
    float apart = 0.06f;    // seconds between one child and the next
    float delay = 0;
    bool real_time = false;
};
inline const Entrance kRise;                                                              // for rows, cards, buttons
inline const Entrance kPop{.from = {}, .scale = 0.5f, .seconds = 0.34f, .apart = 0.04f};  // for tiles, medals
inline const Entrance kOpen{.from = {}, .scale = 0.88f, .seconds = 0.34f};                // for large panels

Async<void> Arrive(Target target, Entrance entrance = kRise);
Async<void> Leave(Target target, Entrance entrance = kRise);  // the reverse, in half the time; then hides it
bool IsLeaving(Target target);                                // taps on it are ignored then
// Animates the active children one after another. In a long list, the last ones start together.
Async<void> ArriveInTurn(Target parent, Entrance entrance = kRise);
Async<void> LeaveInTurn(Target parent, Entrance entrance = kRise);  // hides the parent at the end

// ---- Templates ----

template <class T, class Value, class Owner>
Async<void> Change(T* component, Value (Owner::*get)() const, void (Owner::*set)(Value), std::type_identity_t<Value> to,
                   Timing timing) {
    if (!component) return CompletedAsync();
    // Motions with the same setter replace each other: the setter's bytes are the name of the kind.
    const std::string_view kind(reinterpret_cast<const char*>(&set), sizeof(set));
    return Tween(component, kind, timing,
                 [=, kept = Ref<T>(component), from = std::optional<Value>()](float way) mutable {
                     if (!kept) return;
                     if (!from) from = (kept.Get()->*get)();
                     if constexpr (std::is_same_v<Value, Color>)
                         (kept.Get()->*set)(Lerp(*from, to, way));
                     else
                         (kept.Get()->*set)(way >= 1 ? to : Value(LerpUnclamped(*from, to, way)));
                 });
}

}  // namespace engine::Motion
