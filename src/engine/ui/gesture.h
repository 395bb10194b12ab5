#pragma once
// Gestures: taps and pans that are recognised at run time, also away from the user interface (map, board, hub).
//
//   tap_.BindTo(GetObject());                      // without it: anywhere that no element of the interface covers
//   tap_.Changed.Add(this, &Column::OnTapped);     // told at every step: if (gesture.State() == GestureState::Ended)
//   ... Gestures::Add(tap_);                           // and Remove; one that is destroyed is gone, too
//
// A touch belongs to the element under it, and only gestures bound to that element, or to a parent of it, hear it.
// Where there is none, the gestures that are bound to nothing hear it, and those bound to what stands there in the
// scene.

#include <functional>
#include <optional>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/object.h"
#include "engine/ui/pointer_track.h"

namespace engine {

enum class GestureState {
    Possible,  // the finger is down, and nothing is decided
    Began,
    Executing,  // moves on
    Ended,      // recognised; a tap goes here directly
    Failed,     // something else, after all
};

class Gesture : public Mortal {
public:
    GestureState State() const { return state_; }
    Vec2 Focus() const { return focus_; }             // on the screen, in pixels
    Vec2 Delta() const { return delta_; }             // since the step before
    Vec2 Velocity() const { return track_.Speed(); }  // pixels a second; at the end: of the release
    mutable Event<const Gesture&> Changed;

    void BindTo(Object* object);
    Object* BoundTo() const { return bound_; }
    bool IsBound() const { return is_bound_; }

protected:
    friend class GestureTable;
    virtual void Down() { Go(GestureState::Possible); }
    virtual void Moved() {}
    virtual void Up() = 0;
    virtual void Wait() {}  // once a frame while the finger is down
    virtual bool AsksGate() const { return false; }
    void Go(GestureState state);  // and tells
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
    bool touched_ = false;  // hears the present touch
};

class TapGesture : public Gesture {
public:
    float time_limit = 0;  // seconds from down to up; 0: none
    float reach = 0.2f;    // inches that the finger may stray

protected:
    void Moved() override;
    void Up() override;
    void Wait() override;
    // Bound to an object, it counts as a press of it.
    bool AsksGate() const override { return IsBound(); }
};

class PanGesture : public Gesture {
public:
    explicit PanGesture(float threshold = 0.1f) : threshold(threshold) {}
    float threshold;  // inches before it begins

protected:
    void Moved() override;
    void Up() override;
};

namespace Gestures {

void Add(Gesture& gesture);  // adding twice is harmless
void Remove(Gesture& gesture);
void Reset();  // forgets the present touch; the gestures stay

// Claims touches for objects: asked with the object that was touched, then its parents. On yes, only gestures bound to
// that object hear the touch. One slot; an empty function removes it.
using CaptureHook = std::function<std::optional<bool>(Object*)>;
void SetCaptureHook(CaptureHook hook);

// Finds what stands in the scene at a point of the screen, where no element covers it. The first answer counts.
void AddPicker(const Mortal* owner, std::function<Object*(Vec2 screen_point)> pick);

// Every movement of the finger, wherever it is, and every quick swipe.
struct Finger {
    Vec2 position, delta;  // pixels
    bool is_over_ui, started_over_ui;
};
Event<const Finger&>& FingerDragged();
Event<const Finger&>& FingerLifted();
Event<Vec2>& Swiped();  // with its way

// Whether some gesture is bound to the object or a parent of it; that one.
Object* FindBound(Object* object);

// ---- For Input ----
void TouchDown(Vec2 position);
void TouchMoved(Vec2 position);
void TouchUp(Vec2 position);
void Update();

}  // namespace Gestures
}  // namespace engine
