#pragma once
// Sends presses, clicks and drags to the elements under the pointer. It sits on an object named and tagged
// "EventSystem" in the boot scene. While it is disabled, or missing, elements get no events.
//
// The game can refuse presses and drags through a Gate. For a press, the gate gets the object, because tutorials allow
// only certain buttons.

#include <functional>
#include <vector>

#include "engine/core/event.h"
#include "engine/ui/input.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/pointer_track.h"

namespace engine {

class EventSystem : public Component {
public:
    static EventSystem* Make();     // returns the existing one, or creates it with its object
    static EventSystem* Current();  // null: there is none, or it is disabled

    // PermitPress is asked at the press and again before the click, PermitDrag at every step of a drag or of the wheel.
    // PermitPress gets the object that would handle the press or click. If none would, it gets the topmost element,
    // because a tap on a bare panel counts, too; null: there is no element.
    struct Gate {
        std::function<bool(Object*)> PermitPress;
        std::function<bool()> PermitDrag;
    };
    static void SetGate(Gate gate);
    static bool PermitsPress(Object* object);
    static bool PermitsDrag();

    float DragThreshold() const { return drag_threshold_; }  // pixels before a press becomes a drag
    void SetDragThreshold(float pixels) { drag_threshold_ = pixels; }

    // Raised right before an element gets OnClick().
    static inline Event<Object*> Clicking;

    bool IsPointerOverUi() const { return target_; }
    // Whether the gate permitted the last press on an element. False also if the press wasn't meant (see deliberate.h).
    bool IsPressPermitted() const { return press_permitted_; }
    void ConsumePress() { click_handler_ = nullptr; }  // during a press: its release doesn't click any more
    Object* Dragged() const { return dragging_ ? drag_handler_.Get() : nullptr; }

    Object* Focus() const { return focus_; }  // gets what is typed; may be null
    void SetFocus(Object* object);

    // ---- For Input ----
    void Press(Vec2 position);
    void Move(Vec2 position);
    void Release(Vec2 position);
    void Wheel(Vec2 position, Vec2 steps);
    void KeyDown(Input::Key key);
    void Text(const std::string& text);

    void OnEnable() override;
    void OnDisable() override;  // ends the current press or drag, without a click

private:
    PointerEventData Look(Vec2 position);
    void Hover(const PointerEventData& event);
    void LetGo(const PointerEventData& event);
    void Drag(const PointerEventData& event);

    float drag_threshold_ = 20;
    Vec2 position_, press_position_;
    PointerTrack track_;
    Ref<Object> target_, hovered_;
    Ref<Object> pressed_;        // got OnPress(), and will get OnRelease()
    Ref<Object> click_handler_;  // gets OnClick() if the release is over the same object
    Ref<Object> drag_handler_;
    Ref<Object> focus_;
    bool down_ = false, dragging_ = false, press_permitted_ = false;

    DESCRIBE(EventSystem, base(Component), property(DragThreshold, "drag_threshold"))
};

}  // namespace engine
