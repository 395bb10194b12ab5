#pragma once
// Shows which part of something larger is in view, and lets the player scroll.

#include "engine/ui/control.h"

namespace engine {

class Scrollbar : public Control, public IDragHandler {
public:
    ControlEvent<float> Changed;  // raised only when the player moves the handle

    float Value() const { return value_; }  // 0: the lower or left end is in view; 1: the upper or right one
    float Part() const { return part_; }    // how much of the whole is in view; at least 0.05
    void Show(float value, float part);     // doesn't raise Changed; hides the handle when all is in view

    Ref<RectTransform> Handle() const { return handle_; }  // moves inside its parent
    void SetHandle(Ref<RectTransform> handle) { handle_ = handle; }
    Axis Direction() const { return direction_; }
    void SetDirection(Axis direction) { direction_ = direction; }

    void OnPress(const PointerEventData& event) override;
    void OnBeginDrag(const PointerEventData& event) override {}
    void OnDrag(const PointerEventData& event) override;
    void OnEndDrag(const PointerEventData& event) override {}

private:
    float Along(Vec2 screen_point) const;  // position along the track; 0 and 1 are its ends

    Ref<RectTransform> handle_;
    Axis direction_ = Axis::Vertical;
    float value_ = 1, part_ = 1;
    float grabbed_at_ = 0;  // where the finger holds the handle: distance from its lower end, as a part of the track

    DESCRIBE(Scrollbar, base(Control), property(Handle, "handle"), property(Direction, "direction"))
};

}  // namespace engine
