#pragma once
// Brings the pointer to the elements under it: presses, clicks, drags. It sits on an object named and tagged
// "EventSystem" in the boot scene. While it is disabled, or missing, elements hear nothing.
//
// The game may stand at the gate: it is asked by object, because tutorials allow single buttons by name.

#include <functional>
#include <vector>

#include "engine/core/event.h"
#include "engine/ui/input.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/pointer_track.h"

namespace engine {

class EventSystem : public Component {
public:
    static EventSystem* Make();     // with its object; the present one when there is one
    static EventSystem* Current();  // null while it is disabled

    // Each is asked once an event. A press and a click name the object that would take them, or the topmost element
    // when nobody would: a tap on a bare panel counts, too. Null: there is nothing at all.
    struct Gate {
        std::function<bool(Object*)> PermitPress;
        std::function<bool()> PermitDrag;
    };
    static void SetGate(Gate gate);
    static bool PermitsPress(Object* object);
    static bool PermitsDrag();

    float DragThreshold() const { return drag_threshold_; }  // pixels before a press becomes a drag
    void SetDragThreshold(float pixels) { drag_threshold_ = pixels; }

    // An element is about to be told that it was clicked.
    static inline Event<Object*> Clicking;

    bool IsPointerOverUi() const { return target_; }
    bool IsPressPermitted() const { return press_permitted_; }  // what the gate said about that press
    void AnswerPress() { click_handler_ = nullptr; }            // while it lasts: letting go clicks nothing any more
    Object* Dragged() const { return dragging_ ? drag_handler_.Get() : nullptr; }

    Object* Focus() const { return focus_; }  // who gets what is typed
    void SetFocus(Object* object);

    // ---- For Input ----
    void Press(Vec2 position);
    void Move(Vec2 position);
    void Release(Vec2 position);
    void Wheel(Vec2 position, Vec2 steps);
    void KeyDown(Input::Key key);
    void Text(const std::string& text);

    void OnEnable() override;
    void OnDisable() override;  // ends what is under way, without a click

private:
    PointerEventData Look(Vec2 position);
    void Hover(const PointerEventData& event);
    void LetGo(const PointerEventData& event);
    void Drag(const PointerEventData& event);

    float drag_threshold_ = 20;
    Vec2 position_, press_position_;
    PointerTrack track_;
    Ref<Object> target_, hovered_;
    Ref<Object> pressed_;        // heard the press, will hear the release
    Ref<Object> click_handler_;  // clicked when the release comes over it
    Ref<Object> drag_handler_;
    Ref<Object> focus_;
    bool down_ = false, dragging_ = false, press_permitted_ = false;

    DESCRIBE(EventSystem, base(Component), property(DragThreshold, "drag_threshold"))
};

}  // namespace engine
