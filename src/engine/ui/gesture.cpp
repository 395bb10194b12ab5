/*
 * Passes each touch to the gestures that may hear it, and raises separate events for the bare
 * finger and for swipes. The press decides which gestures are marked as touched; moves, the wait
 * in each frame and the release then go to the marked ones. Each gesture judges by distance and
 * time whether the touch is its own, and tells its listeners through Changed. Since those
 * listeners may add, remove or destroy gestures, steps are delivered over a copy of the list, and
 * each reference is tested before use.
 */
#include "engine/ui/gesture.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/event_system.h"
#include "engine/ui/hit_test.h"

namespace engine {

// The registered gestures, and the state of the finger.
class GestureTable {
public:
    static GestureTable& Instance() {
        static auto* table = new GestureTable;
        return *table;
    }

    std::vector<Ref<Gesture>> gestures;
    Gestures::CaptureHook capture;
    struct Picker {
        Life owner;
        std::function<Object*(Vec2)> pick;
    };
    std::vector<Picker> pickers;

    Event<const Gestures::Finger&> dragged, lifted;
    Event<Vec2> swiped;

    void Down(Vec2 position) {
        Object* element = TopElementAt(position);
        is_down_ = true;
        started_over_ui_ = element;
        pressed_ = element;
        start_ = last_ = position;
        since_ = Clock::RealNow();
        // Pickers are asked only where no element lies, so the interface hides the scene behind
        // it.
        Object* touched = element ? element : Pick(position);
        const Object* owner = Captor(touched);
        for (const Ref<Gesture>& gesture : Snapshot()) {
            if (!gesture) continue;
            // Decided anew for every gesture at each press, so a mark left from an earlier touch
            // can't survive.
            gesture->touched_ = Hears(*gesture, touched, element, owner) && MayStart(*gesture, element);
            if (!gesture->touched_) continue;
            gesture->track_.Clear();
            // With the focus set before Track(), the first Delta() is zero instead of the way from
            // the previous touch. Down() comes last, because it may raise Changed, and listeners
            // can then read the new position and time.
            gesture->start_ = gesture->focus_ = position;
            gesture->since_ = Clock::RealNow();
            gesture->Track(position);
            gesture->Down();
        }
    }

    template <class Call>
    void ForTouched(Call call) {
        // Avoids copying the list in frames without a touch. The loop tests touched_ again,
        // because a listener called earlier in it may have reset the gestures.
        if (std::ranges::none_of(gestures, [](const auto& gesture) { return gesture && gesture->touched_; })) return;
        for (const Ref<Gesture>& gesture : Snapshot())
            if (gesture && gesture->touched_) call(*gesture);
    }

    void Move(Vec2 position) {
        ForTouched([position](Gesture& gesture) {
            gesture.Track(position);
            if (gesture.IsOpen()) gesture.Moved();
        });
        if (is_down_ && dragged.HasSubscribers()) dragged.Raise(Where(position));
    }

    void Up(Vec2 position) {
        ForTouched([position](Gesture& gesture) {
            gesture.Track(position);
            // Cleared even if the gesture has already failed, so that no wait or move reaches it
            // after the release.
            gesture.touched_ = false;
            if (!gesture.IsOpen()) return;
            if (MayEnd(gesture))
                gesture.Up();
            else
                gesture.Go(GestureState::Failed);
        });
        is_down_ = false;
        if (lifted.HasSubscribers()) lifted.Raise(Where(position));
        constexpr double longest = 0.5;   // seconds
        constexpr float shortest = 0.4f;  // inches
        const Vec2 way = position - start_;
        // Measures the straight way from press to release, whatever the gestures made of the
        // touch. At 160 pixels per inch, it must be at least 64 pixels within half a second.
        if (Clock::RealNow() - since_ <= longest && Length(way) >= shortest * Device().pixels_per_inch)
            swiped.Raise(way);
    }

    // Needed because a finger that rests sends no moves: this lets a tap fail as soon as its time
    // is over.
    void Wait() {
        ForTouched([](Gesture& gesture) {
            if (gesture.IsOpen()) gesture.Wait();
        });
    }

    // Sets the state directly instead of through Go(), so Changed isn't raised and listeners don't
    // hear of it.
    void Reset() {
        is_down_ = false;
        for (const Ref<Gesture>& gesture : gestures) {
            if (!gesture) continue;
            gesture->touched_ = false;
            gesture->state_ = GestureState::Possible;
        }
    }

private:
    // Replaces last_ as it computes the delta, so call it once per event: a second call at the
    // same position would give a delta of zero.
    Gestures::Finger Where(Vec2 position) {
        const Vec2 delta = position - std::exchange(last_, position);
        return {position, delta, TopElementAt(position) != nullptr, started_over_ui_, pressed_.Get()};
    }

    bool is_down_ = false, started_over_ui_ = false;
    Ref<const Object> pressed_;
    Vec2 start_, last_;
    double since_ = 0;

    std::vector<Ref<Gesture>> Snapshot() {  // a copy, because a handler may add and remove gestures
        std::erase_if(gestures, [](const Ref<Gesture>& gesture) { return !gesture; });
        return gestures;
    }

    Object* Pick(Vec2 position) {
        std::erase_if(pickers, [](const Picker& picker) { return !picker.owner.Exists(); });
        for (const Picker& picker : pickers)
            if (Object* found = picker.pick(position)) return found;
        return nullptr;
    }

    // An answer without a value counts as false, and the walk goes on to the parent.
    const Object* Captor(Object* touched) const {
        for (Object* object = touched; capture && object; object = object->Parent())
            if (capture(object).value_or(false)) return object;
        return nullptr;
    }

    // With an owner, gestures bound elsewhere or unbound hear nothing. An unbound gesture needs a
    // place without an element, even if a picker found an object there. If the bound object was
    // destroyed, IsBound() is still true, so the gesture falls silent instead of hearing touches
    // everywhere.
    static bool Hears(const Gesture& gesture, const Object* touched, const Object* element, const Object* owner) {
        if (owner) return gesture.BoundTo() == owner;
        if (!gesture.IsBound()) return !element;
        return touched && gesture.BoundTo() && touched->IsChildOf(gesture.BoundTo());
    }

    // Concerns taps alone; a pan goes on even if the press doesn't count.
    static bool IsUnmeantTap(const Gesture& gesture) {
        return !Input::PressCounts() && dynamic_cast<const TapGesture*>(&gesture);
    }

    // If the touch is on an element, the event system has already asked its Gate, and the same answer counts here.
    static bool MayStart(const Gesture& gesture, const Object* element) {
        if (IsUnmeantTap(gesture)) return false;
        if (!gesture.AsksGate()) return true;
        // Without an enabled event system, a bound tap is refused. Over a scene object no element
        // was pressed, so the gate is asked here, about the bound object.
        const EventSystem* events = EventSystem::Current();
        return events && (element ? events->IsPressPermitted() : EventSystem::PermitsPress(gesture.BoundTo()));
    }

    // A tap on an object ends like a click: not if the object was hidden meanwhile, nor while the event system is
    // disabled.
    static bool MayEnd(const Gesture& gesture) {
        if (IsUnmeantTap(gesture)) return false;
        if (!gesture.AsksGate()) return true;
        Object* object = gesture.BoundTo();
        return object && object->ActiveInHierarchy() && EventSystem::Current() && EventSystem::PermitsPress(object);
    }
};

// ---- Gesture ----

void Gesture::BindTo(Object* object) {
    bound_ = object;
    is_bound_ = object;
}

void Gesture::Go(GestureState state) {
    // Set before the event, so that listeners read the new state.
    state_ = state;
    Changed.Raise(*this);
}

double Gesture::Age() const {
    return Clock::RealNow() - since_;
}

void Gesture::Track(Vec2 position) {
    // Must be computed before focus_ is overwritten.
    delta_ = position - focus_;
    focus_ = position;
    track_.Add(position);
}

void TapGesture::Moved() {
    // At 160 pixels per inch, the default reach of 0.2 allows 32 pixels from the start. Coming
    // back doesn't help, as a failed gesture gets no more steps.
    if (Length(Way()) > reach * Device().pixels_per_inch) Go(GestureState::Failed);
}

void TapGesture::Wait() {
    if (time_limit > 0 && Age() > double(time_limit)) Go(GestureState::Failed);
}

void TapGesture::Up() {
    // Both limits are checked again, because the release can bring a later time and another
    // position than the last step. Either check may fail the gesture, hence the tests of IsOpen().
    Wait();
    if (IsOpen()) Moved();
    if (!IsOpen()) return;
    Input::NoteTapHandled();
    Go(GestureState::Ended);
}

void PanGesture::Moved() {
    // The move that crosses the threshold raises Began, and later ones raise Executing. With the
    // default of 0.1 inches, that takes 16 pixels at 160 pixels per inch.
    if (State() != GestureState::Possible)
        Go(GestureState::Executing);
    else if (Length(Way()) >= threshold * Device().pixels_per_inch)
        Go(GestureState::Began);
}

void PanGesture::Up() {
    // The threshold isn't checked here: a pan that no move has begun fails, however far away the
    // release is.
    Go(State() == GestureState::Possible ? GestureState::Failed : GestureState::Ended);
}

// ---- Gestures ----

namespace Gestures {

void Add(Gesture& gesture) {
    auto& gestures = GestureTable::Instance().gestures;
    // Keeps a reference, not ownership. A duplicate would get every step twice.
    if (!engine::Contains(gestures, Ref<Gesture>(&gesture))) gestures.emplace_back(&gesture);
}

void Remove(Gesture& gesture) {
    // If a listener calls this, the gesture can still get the step being delivered, but no later
    // one.
    std::erase(GestureTable::Instance().gestures, Ref<Gesture>(&gesture));
}

void Reset() {
    GestureTable::Instance().Reset();
}

void SetCaptureHook(CaptureHook hook) {
    GestureTable::Instance().capture = std::move(hook);
}

void AddPicker(const RefTarget* owner, std::function<Object*(Vec2)> pick) {
    GestureTable::Instance().pickers.push_back({owner->GetLife(), std::move(pick)});
}

Event<const Finger&>& FingerDragged() {
    return GestureTable::Instance().dragged;
}
Event<const Finger&>& FingerLifted() {
    return GestureTable::Instance().lifted;
}
Event<Vec2>& Swiped() {
    return GestureTable::Instance().swiped;
}

Object* FindBound(Object* object) {
    // The outer loop climbs the parents, so the nearest object wins, whatever the order of the
    // gestures.
    for (; object; object = object->Parent())
        for (const Ref<Gesture>& gesture : GestureTable::Instance().gestures)
            if (gesture && gesture->BoundTo() == object) return object;
    return nullptr;
}

void TouchDown(Vec2 position) {
    GestureTable::Instance().Down(position);
}
void TouchMoved(Vec2 position) {
    GestureTable::Instance().Move(position);
}
void TouchUp(Vec2 position) {
    GestureTable::Instance().Up(position);
}
void Update() {
    GestureTable::Instance().Wait();
}

}  // namespace Gestures
}  // namespace engine
