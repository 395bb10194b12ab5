#pragma once
// How things move from code, in one line each. Everything here can be awaited, or left to itself:
//
//   Motion::Move(card, {0, 200}, 0.3f);                                   there in 0.3 s
//   co_await Motion::Move(card, {0, 200}, {0.3f, Ease::OutBack, 0.1f});   after 0.1 s, a little too far, and back
//   Motion::Fade(veil, 0.8f, 0.25f);                                      with all that is below it
//   Motion::Change(bar, &Image::FillAmount, &Image::SetFillAmount, 0.4f, 0.5f);
//   co_await Motion::Tween(this, "score", 0.8f, [this](float way) { Show(int(way * 900)); });
//
//   co_await Motion::Fall(block, cell);      faster and faster, and it gives way when it lands
//
//   Motion::Punch(badge);                    look here
//   Motion::Squash(block, 0.2f);             it was pushed
//   Motion::Hop(creature, 60);               for joy
//   Motion::Recoil(creature, {40, 0});       it was hit
//
//   co_await Motion::Arrive(panel);          grows out of the screen, and shows it if it was hidden
//   co_await Motion::ArriveInTurn(list);     its children, one after another
//   co_await Motion::Leave(panel);           and hides it
//
// A thing has one motion of each kind: a new one takes over from the old, from where that has come; whoever waited for
// the old goes on. Different kinds add up: a card can fly, wiggle and fade at once. Motions end when their object goes;
// when it is hidden they are at their end at once. They take game time, unless told otherwise.

#include <functional>
#include <optional>
#include <string_view>

#include "engine/anim/ease.h"
#include "engine/core/object.h"

namespace engine::Motion {

// How long, in which manner, after which time.
struct Timing {
    float seconds;
    Ease ease;
    float delay;
    bool real_time = false;  // also while the game is paused or slowed down

    Timing(float seconds, Ease ease = Ease::InOut, float delay = 0) : seconds(seconds), ease(ease), delay(delay) {}
    Timing InRealTime() const {
        Timing timing = *this;
        timing.real_time = true;
        return timing;
    }
};

// An object, or that of a component: what moves. Nothing happens to none.
struct Target {
    Object* object;
    Target(Object* object) : object(object) {}
    Target(const Component* component) : object(component ? component->GetObject() : nullptr) {}
    template <class T>
    Target(const Ref<T>& ref) : Target(ref.Get()) {}
};

// ---- They stay where they have come ----

Async<void> Move(Target target, Vec2 to, Timing timing);  // as Object::SetLocalPosition
// The same in a bow: half-way it is that much higher than on the straight way.
Async<void> MoveInArc(Target target, Vec2 to, float height, Timing timing);
// To where another thing is, wherever that moves meanwhile and whatever it hangs on; in a bow to one side.
Async<void> FlyTo(Target target, Ref<Object> goal, float bow, Timing timing);
// To a place below, in units a second each second. It has landed when this ends, and then settles.
Async<void> Fall(Target target, Vec2 to, float delay = 0, float gravity = 7000);
Async<void> Scale(Target target, Vec2 to, Timing timing);       // as Object::SetLocalScale
Async<void> Turn(Target target, float degrees, Timing timing);  // about z, the shorter way round
Async<void> Fade(Target target, float alpha, Timing timing);    // from what it is (at first 1)
void SetFade(Target target, float alpha);                       // at once

// Any other value of a component, by the functions that read and set it.
template <class T, class Value, class Owner>
Async<void> Change(T* component, Value (Owner::*get)() const, void (Owner::*set)(Value), std::type_identity_t<Value> to,
                   Timing timing);
template <class T, class Value, class Owner>
Async<void> Change(const Ref<T>& component, Value (Owner::*get)() const, void (Owner::*set)(Value),
                   std::type_identity_t<Value> to, Timing timing) {
    return Change(component.Get(), get, set, to, timing);
}

// Anything else. `step` gets the eased way from 0 to 1, first when it begins, at last exactly 1; never after the target
// has gone. `kind` names what it does: one of each at a time.
Async<void> Tween(Target target, std::string_view kind, Timing timing, std::function<void(float way)> step);

// ---- They come back by themselves, and add up ----

Async<void> Punch(Target target, float by = 0.15f, float seconds = 0.35f);   // larger for a moment
Async<void> Squash(Target target, float by = 0.16f, float seconds = 0.34f);  // wide and low, then it settles
Async<void> Hop(Target target, float height = 50, float seconds = 0.5f);     // squats, jumps, lands
Async<void> Shake(Target target, float units = 14, float seconds = 0.4f);    // says no
Async<void> Wiggle(Target target, float degrees = 8, float seconds = 0.55f);
Async<void> Recoil(Target target, Vec2 by, float seconds = 0.4f);  // pushed away, and back

// One of your own: `pose` gets the way from 0 to 1, not eased, and says how the object stands then.
Async<void> Act(Target target, std::string_view kind, float seconds, std::function<Pose(float way)> pose);
// The same round after round until Stop: breathing, floating. It doesn't end, so nobody should wait for it.
void Repeat(Target target, std::string_view kind, float seconds, std::function<Pose(float way)> pose);

// ---- To break them off: those of one kind, or all. Whoever waits goes on ----

void Finish(Target target, std::string_view kind = {});  // at their end, now
void Stop(Target target, std::string_view kind = {});    // where they are; what comes back by itself is back
bool IsMoving(Target target, std::string_view kind = {});

// ---- Arriving and leaving ----

struct Entrance {
    Vec2 from{0, -70};      // units from its place
    float scale = 1;        // of its size
    float seconds = 0.36f;  // Ease::OutBack
    float fade = 0.16f;
    float apart = 0.06f;  // between one child and the next
    float delay = 0;
    bool real_time = false;
};
inline const Entrance kRise;                                                              // rows, cards, buttons
inline const Entrance kPop{.from = {}, .scale = 0.5f, .seconds = 0.34f, .apart = 0.04f};  // tiles, medals, badges
inline const Entrance kOpen{.from = {}, .scale = 0.88f, .seconds = 0.34f};                // large panels

Async<void> Arrive(Target target, Entrance entrance = kRise);
Async<void> Leave(Target target, Entrance entrance = kRise);  // back the same way, faster
bool IsLeaving(Target target);                                // from then on nothing on it can be tapped
// The active children. Those far down a long list come together.
Async<void> ArriveInTurn(Target parent, Entrance entrance = kRise);
Async<void> LeaveInTurn(Target parent, Entrance entrance = kRise);  // then the parent is hidden

// ---- Templates ----

template <class T, class Value, class Owner>
Async<void> Change(T* component, Value (Owner::*get)() const, void (Owner::*set)(Value), std::type_identity_t<Value> to,
                   Timing timing) {
    if (!component) return Arrived();
    // The setter is the kind: its bytes name it.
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
