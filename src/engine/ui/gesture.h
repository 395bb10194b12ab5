#pragma once
// Taps and pans, on elements of the user interface and in the scene (map, board, hub).
//
//   tap_.BindTo(GetObject());                      // without it: anywhere that no element of the interface covers
//   tap_.Changed.Add(this, &Column::OnTapped);     // called at every step; a tap is complete when State() is Ended
//   ... Gestures::Add(tap_);                       // and Remove; a gesture that is destroyed is removed, too
//
// A touch belongs to the element under it, and only gestures bound to that element or one of its parents hear it. Where
// there is no element, unbound gestures hear it, and those bound to the scene's object there (see AddPicker).

#include <functional>
#include <optional>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/ui/pointer_track.h"

namespace engine {

enum class GestureState {
    Possible,  // nothing is decided yet; also before the first touch
    Began,
    Executing,  // the finger keeps moving
    Ended,      // recognised; a tap goes from Possible straight to Ended
    Failed,     // the touch was something else, or was refused
};

class Gesture : public RefTarget {
public:
    GestureState State() const { return state_; }
    Vec2 Focus() const { return focus_; }             // position of the finger on the screen, in pixels
    Vec2 Delta() const { return delta_; }             // movement since the previous step
    Vec2 Velocity() const { return track_.Speed(); }  // pixels per second; once ended: the speed at the release
    mutable Event<const Gesture&> Changed;

    void BindTo(Object* object);
    Object* BoundTo() const { return bound_; }
    bool IsBound() const { return is_bound_; }

protected:
    friend class GestureTable;
    virtual void Down() { Go(GestureState::Possible); }
    virtual void Moved() {}
    virtual void Up() = 0;
    virtual void Wait() {}  // called in each frame of a touch, until the gesture has ended or failed
    virtual bool AsksGate() const { return false; }
    void Go(GestureState state);  // also raises Changed
    bool IsOpen() const { return state_ != GestureState::Ended && state_ != GestureState::Failed; }
    Vec2 Way() const { return focus_ - start_; }
    double Age() const;  // real seconds since the finger went down

private:
    void Track(Vec2 position);

    GestureState state_ = GestureState::Possible;
    Vec2 start_, focus_, delta_;
    double since_ = 0;
    PointerTrack track_;
    Ref<Object> bound_;
    bool is_bound_ = false;
    bool touched_ = false;  // the gesture hears the current touch
};

class TapGesture : public Gesture {
public:
    float time_limit = 0;  // seconds from down to up; 0: no limit
    float reach = 0.2f;    // inches that the finger may move

protected:
    void Moved() override;
    void Up() override;
    void Wait() override;
    // A tap that is bound to an object counts as a press of that object, so EventSystem::Gate can refuse it.
    bool AsksGate() const override { return IsBound(); }
};

class PanGesture : public Gesture {
public:
    explicit PanGesture(float threshold = 0.1f) : threshold(threshold) {}
    float threshold;  // inches that the finger moves before the pan begins

protected:
    void Moved() override;
    void Up() override;
};

namespace Gestures {

void Add(Gesture& gesture);  // adding twice is harmless
void Remove(Gesture& gesture);
void Reset();  // forgets the current touch; the gestures stay

// Lets an object claim touches. The hook is called with the object that was touched, then with each of its parents,
// until it returns true: then only gestures bound to that object hear the touch. An empty function removes the hook.
using CaptureHook = std::function<std::optional<bool>(Object*)>;
void SetCaptureHook(CaptureHook hook);

// Adds a function that finds the scene's object at a point of the screen that no element covers. The first picker that
// finds one counts. It is removed when its owner is destroyed.
void AddPicker(const RefTarget* owner, std::function<Object*(Vec2 screen_point)> pick);

// Events of the finger, wherever it is: for each movement while it is down, for its release, and for each quick swipe.
struct Finger {
    Vec2 position, delta;  // pixels
    bool is_over_ui, started_over_ui;
    // The element that was pressed, or null. A release can change what lies at `position` before its event arrives.
    const Object* pressed;
};
Event<const Finger&>& FingerDragged();
Event<const Finger&>& FingerLifted();
Event<Vec2>& Swiped();  // with the way from the press to the release, in pixels

// Returns the nearest object that a gesture is bound to: the object itself or one of its parents. Null: none.
Object* FindBound(Object* object);

// ---- For Input ----
void TouchDown(Vec2 position);
void TouchMoved(Vec2 position);
void TouchUp(Vec2 position);
void Update();

}  // namespace Gestures
}  // namespace engine
