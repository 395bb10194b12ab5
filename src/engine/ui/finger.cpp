/*
 * Turns an object or a name into a point of the screen that a tap would really reach, then hands a
 * press and a release at that point to Input. The search goes from a name to the objects that bear
 * it, and from each object to a few sample points, which the hit test and the handler lookup
 * check. Names given to the queue are tried from the front at the end of a frame, until the tap
 * can be made.
 */
#include "engine/ui/finger.h"

#include <deque>
#include <optional>

#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/ui/control.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/event_system.h"
#include "engine/ui/gesture.h"
#include "engine/ui/hit_test.h"

namespace engine::Finger {
namespace {

// Created at first use and not deleted, so it can be used during static initialisation and at
// exit, too.
std::deque<std::string>& Waiting() {
    static auto* names = new std::deque<std::string>;
    return *names;
}

// An object without a Control has nothing that could disable it, so it counts as ready.
bool TakesTaps(Object* object) {
    if (const auto* control = object->Get<Control>()) return control->IsInteractable();
    return true;
}

// Returns a point of the screen where a tap would reach the object: its centre, or else another point inside it.
std::optional<Vec2> FindPoint(const Object* object) {
    const RectTransform* rect = RectTransform::Of(object);
    if (!rect || !object->ActiveInHierarchy() || !EventSystem::Current()) return std::nullopt;
    const Rect area = rect->Area();
    const Vec2 screen = Device().screen_size;
    const Affine place = rect->OnScreen();
    // The parts are fractions of the area: in an area of 200 by 100 at (0, 0), {0.5, 0.2} is the
    // local point (100, 20).
    for (Vec2 part : {Vec2{0.5f, 0.5f}, {0.5f, 0.2f}, {0.5f, 0.8f}, {0.2f, 0.5f}, {0.8f, 0.5f}}) {
        const Vec2 point = place * Vec2{area.x + area.width * part.x, area.y + area.height * part.y};
        if (!Rect{0, 0, screen.x, screen.y}.Contains(point)) continue;
        Object* top = TopElementAt(point);
        if (!top || !top->IsChildOf(object)) continue;
        // A control inside the object may take the tap instead.
        Object* taker = FindHandler<IClickHandler>(top);
        // The order decides who counts as the taker: a click handler goes before a bound gesture,
        // and that before a press handler. A taker above the object is accepted, so a label can be
        // tapped through its button if that is interactable.
        if (!taker) taker = Gestures::FindBound(top);
        if (!taker) taker = FindHandler<IPressHandler>(top);
        if (taker && taker != object && taker->IsChildOf(object)) continue;
        if (TakesTaps(taker ? taker : top)) return point;
    }
    return std::nullopt;
}

// The visible part of a button may be a child that lies outside of the button's own rectangle.
std::optional<Vec2> FindPointOfButton(const Object* object) {
    if (const std::optional<Vec2> point = FindPoint(object)) return point;
    if (!object->Get<Control>()) return std::nullopt;
    // Looks at direct children only. A child with a Control of its own is skipped, because a tap
    // there would be meant for that control.
    for (const Object* part : object->Children())
        if (!part->Get<Control>())
            if (const std::optional<Vec2> point = FindPoint(part)) return point;
    return std::nullopt;
}

// Several objects may share a name, such as the buttons in the rows of a list: the first that can be tapped counts.
std::optional<Vec2> FindPoint(std::string_view name) {
    for (const RectTransform* rect : Object::FindAll<RectTransform>())
        if (rect->Name() == name)
            if (const std::optional<Vec2> point = FindPointOfButton(rect->GetObject())) return point;
    return std::nullopt;
}

bool TapAt(std::optional<Vec2> point) {
    if (!point) return false;
    Input::Press(*point);
    Input::Release(*point);
    return true;
}

void TapNext() {
    // While input is pending, nothing is tapped. Only the front name is tried, so one that can't
    // be tapped holds back all behind it.
    if (Waiting().empty() || Input::HasPendingInput()) return;
    if (!Tap(Waiting().front())) return;
    // Reached only after Tap() has found a point; a failed try leaves the name in front for a
    // later frame.
    Input::TrustNextPress();
    LogInfo("Tapped '" + Waiting().front() + "'");
    Waiting().pop_front();
}

// Initialising this constant is what registers TapNext() with the loop; the comma operator then
// yields true.
const bool hooked = (Loop::On(Phase::EndOfFrame, TapNext), true);

}  // namespace

std::optional<Vec2> FindPlace(const Object* object) {
    return object ? FindPointOfButton(object) : std::nullopt;
}

bool CanTap(const Object* object) {
    return FindPlace(object).has_value();
}

std::vector<Object*> Choices() {
    std::vector<Object*> choices;
    for (const Control* control : Object::FindAll<Control>())
        if (CanTap(control->GetObject())) choices.push_back(control->GetObject());
    return choices;
}

bool Tap(std::string_view name) {
    return TapAt(FindPoint(name));
}

bool Tap(const Object* object) {
    return TapAt(FindPlace(object));
}

bool Drag(std::string_view name, Vec2 way, int frames) {
    const std::optional<Vec2> point = FindPoint(name);
    if (!point) return false;
    Input::Press(*point);
    // Each step goes an equal part of the way: with 10 frames and a way of 100 pixels, the moves
    // end at 10, 20 and so on up to 100. With 0 frames there is no move and no division, just the
    // release at the end.
    for (int i = 1; i <= frames; ++i) {
        Input::WaitFrame();
        Input::Move(*point + way * (float(i) / float(frames)));
    }
    Input::Release(*point + way);
    return true;
}

void TapWhenPossible(std::string name) {
    Waiting().push_back(std::move(name));
}

// The reference is to the queue's front, so it becomes invalid when that name is tapped; copy it
// to keep it.
const std::string& WaitsFor() {
    static const std::string none;
    return Waiting().empty() ? none : Waiting().front();
}

}  // namespace engine::Finger
