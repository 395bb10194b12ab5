/*
 * Turns raw pointer, wheel and key input into calls to the handlers of the elements concerned.
 * Look() comes first for each pointer input: it finds the element under the pointer, updates
 * position and speed, and moves the hover. Press() then remembers who may get the press, the click
 * and the drag; Drag() can take the press away from a button; Release() decides whether it was a
 * click. LetGo() ends whatever is still under way, also when a release never came or this is
 * disabled. Keys and text go to the element that has the focus.
 */
#include "engine/ui/event_system.h"

#include "engine/anim/motion.h"
#include "engine/core/scene.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/gesture.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/wheel.h"

namespace engine {

namespace {

EventSystem::Gate& TheGate() {
    static auto* gate = new EventSystem::Gate;
    return *gate;
}

Ref<EventSystem> current;

}  // namespace

Event<float>& WheelOverScene() {
    static auto* event = new Event<float>;
    return *event;
}

void PassToAncestors(const Component* from, void (IDragHandler::*call)(const PointerEventData&),
                     const PointerEventData& event) {
    // The chain is collected beforehand in references, because a handler may destroy or move
    // objects while the event is on its way up.
    std::vector<Ref<Object>> ancestors;
    for (Object* object = from->GetObject()->Parent(); object; object = object->Parent())
        ancestors.emplace_back(object);
    for (const Ref<Object>& object : ancestors) Tell<IDragHandler>(object, call, event);
}

EventSystem* EventSystem::Make() {
    // Looks only at the roots of the boot scene, where a new one is also put, so repeated calls
    // return the same one.
    for (const Object* root : Scene::Boot()->Roots())
        if (auto* present = root->Get<EventSystem>()) return present;
    Object* object = Object::Create("EventSystem");
    object->SetTag("EventSystem");
    object->MoveToScene(Scene::Boot());
    return object->Add<EventSystem>();
}

EventSystem* EventSystem::Current() {
    return current;
}

void EventSystem::SetGate(Gate gate) {
    TheGate() = std::move(gate);
}

// An element that is fading out has already been answered, or belongs to the previous screen. A tap on it does nothing,
// and doesn't reach the elements behind it either.
bool EventSystem::PermitsPress(Object* object) {
    for (Object* each = object; each; each = each->Parent())
        if (Motion::IsLeaving(each)) return false;
    return !TheGate().PermitPress || TheGate().PermitPress(object);
}

bool EventSystem::PermitsDrag() {
    return !TheGate().PermitDrag || TheGate().PermitDrag();
}

void EventSystem::OnEnable() {
    current = this;
}

void EventSystem::OnDisable() {
    // Another event system may have been enabled in the meantime, and stays current.
    if (current == this) current = nullptr;
    const PointerEventData event{.position = position_, .press_position = press_position_, .dragging = dragging_};
    LetGo(event);
    Tell<IHoverHandler>(std::exchange(hovered_, nullptr), &IHoverHandler::OnExit, event);
    down_ = false;
}

PointerEventData EventSystem::Look(Vec2 position) {
    target_ = TopElementAt(position);
    track_.Add(position);
    // position_ still holds the previous place here, which gives the delta; it must be updated
    // afterwards.
    const PointerEventData event{position, position - position_, press_position_, {}, dragging_,
                                 target_,  track_.Speed()};
    position_ = position;
    Hover(event);
    return event;
}

void EventSystem::Hover(const PointerEventData& event) {
    Object* over = FindHandler<IHoverHandler>(target_);
    if (hovered_ == over) return;
    // hovered_ changes before the handlers run, so one that causes another look already finds the
    // new state.
    Tell<IHoverHandler>(std::exchange(hovered_, over), &IHoverHandler::OnExit, event);
    Tell<IHoverHandler>(hovered_, &IHoverHandler::OnEnter, event);
}

void EventSystem::Press(Vec2 position) {
    press_position_ = position;
    // Comes before Look(), so that the speed is measured from this press on, without the way to
    // it.
    track_.Clear();
    const PointerEventData event = Look(position);
    // Ends the previous press if its release never came: a reload forgets that a finger is down.
    LetGo(event);
    down_ = true;
    if (!target_) {
        PermitsPress(nullptr);  // tells the gate that the player has tapped beside all elements
        return SetFocus(nullptr);
    }

    drag_handler_ = FindHandler<IDragHandler>(target_);
    Object* click_handler = FindHandler<IClickHandler>(target_);
    Object* press_handler = FindHandler<IPressHandler>(target_);
    // The gate is asked about the element that would react: a press handler first, then a click
    // handler, then a bound gesture, and failing these the element that was hit.
    Object* taker = press_handler ? press_handler : click_handler ? click_handler : Gestures::FindBound(target_);
    // A copy, because OnPress() may disable this, and LetGo() then clears drag_handler_.
    const Ref<Object> drag_handler = drag_handler_;
    press_permitted_ = Input::PressCounts() && PermitsPress(taker ? taker : target_.Get());
    if (press_permitted_) {
        pressed_ = press_handler;
        click_handler_ = click_handler;
        SetFocus(FindHandler<IKeyHandler>(target_));
        Tell<IPressHandler>(pressed_, &IPressHandler::OnPress, event);
    }
    // Also sent after a refused press, which can still become a drag.
    Tell<IDragHandler>(drag_handler, &IDragHandler::OnPrepareDrag, event);
}

void EventSystem::Move(Vec2 position) {
    const PointerEventData event = Look(position);
    if (down_ && drag_handler_) Drag(event);
}

void EventSystem::Drag(const PointerEventData& event) {
    if (event.delta == Vec2{}) return;
    // The threshold only matters until the drag begins; after that even small movements count.
    if (!dragging_ && Length(event.position - press_position_) < drag_threshold_) return;
    if (!PermitsDrag()) return;
    if (!dragging_) {
        dragging_ = true;
        // An element that handles both press and drag keeps its press. Otherwise the click is
        // given up too, so that scrolling a list doesn't tap the button under the finger.
        if (pressed_ != drag_handler_) {  // a list takes over from the button that was pressed in it
            Tell<IPressHandler>(std::exchange(pressed_, nullptr), &IPressHandler::OnRelease, event);
            click_handler_ = nullptr;
        }
        Tell<IDragHandler>(drag_handler_, &IDragHandler::OnBeginDrag, event);
    }
    Tell<IDragHandler>(drag_handler_, &IDragHandler::OnDrag, event);
}

void EventSystem::Release(Vec2 position) {
    const PointerEventData event = Look(position);
    down_ = false;
    // Taken out before OnRelease() is called, since LetGo() would clear it if that call disables
    // this.
    const Ref<Object> clicked = std::exchange(click_handler_, nullptr);
    Tell<IPressHandler>(std::exchange(pressed_, nullptr), &IPressHandler::OnRelease, event);
    const bool listens = IsActiveAndEnabled();  // OnRelease() may have disabled this
    const bool counts = listens && Input::PressCounts();
    // A click needs the finger to come up over the same click handler that it went down on. The
    // gate is asked again, because the element may have begun to leave while it was held.
    if (counts && clicked && clicked == FindHandler<IClickHandler>(target_) && PermitsPress(clicked)) {
        Input::NoteTapHandled();
        Clicking.Raise(clicked.Get());
        Tell<IClickHandler>(clicked, &IClickHandler::OnClick, event);
    }
    LetGo(event);
}

void EventSystem::LetGo(const PointerEventData& event) {
    click_handler_ = nullptr;
    // The fields are emptied before the handlers are told, so a nested call of LetGo() doesn't
    // report the same end twice.
    Tell<IPressHandler>(std::exchange(pressed_, nullptr), &IPressHandler::OnRelease, event);
    const Ref<Object> dragged = std::exchange(drag_handler_, nullptr);
    // OnEndDrag() only follows a drag that has begun; a handler that merely got OnPrepareDrag()
    // hears nothing.
    if (std::exchange(dragging_, false)) Tell<IDragHandler>(dragged, &IDragHandler::OnEndDrag, event);
}

void EventSystem::Wheel(Vec2 position, Vec2 steps) {
    PointerEventData event = Look(position);
    event.scroll = steps;
    if (!PermitsDrag()) return;
    // With no element under the pointer, the scene gets the vertical steps, for example to zoom.
    if (!target_) return WheelOverScene().Raise(steps.y);
    const Ref<Object> taker = FindHandler<IScrollHandler>(target_);
    if (taker) Tell<IScrollHandler>(taker, &IScrollHandler::OnScroll, event);
}

void EventSystem::SetFocus(Object* object) {
    if (focus_ == object) return;
    // The old element learns of its loss before the new one is told, and focus_ already names the
    // new one by then.
    Tell<IKeyHandler>(std::exchange(focus_, object), &IKeyHandler::OnFocusChanged, false);
    Tell<IKeyHandler>(focus_, &IKeyHandler::OnFocusChanged, true);
}

void EventSystem::KeyDown(Input::Key key) {
    Tell<IKeyHandler>(focus_, &IKeyHandler::OnKey, int(key));
}

void EventSystem::Text(const std::string& text) {
    Tell<IKeyHandler>(focus_, &IKeyHandler::OnText, text);
}

}  // namespace engine
