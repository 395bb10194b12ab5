#pragma once
// A value that is set by dragging a handle along a track.

#include "engine/ui/control.h"

namespace engine {

class Slider : public Control, public IDragHandler {
public:
    ControlEvent<float> Changed;  // raised when the value differs from before, also when code sets it

    float Value() const { return value_; }
    void SetValue(float value);
    void SetQuietly(float value);  // doesn't raise Changed
    float Min() const { return min_; }
    float Max() const { return max_; }
    void SetMin(float min) { SetRange(min, max_); }
    void SetMax(float max) { SetRange(min_, max); }
    void SetRange(float min, float max);
    bool WholeNumbers() const { return whole_numbers_; }
    void SetWholeNumbers(bool whole);
    float Fraction() const { return max_ > min_ ? (value_ - min_) / (max_ - min_) : 0; }
    Axis Direction() const { return direction_; }
    void SetDirection(Axis direction);

    // Both move inside their parent. The fill reaches up to the value, the handle sits on it.
    Ref<RectTransform> FillRect() const { return fill_; }
    Ref<RectTransform> Handle() const { return handle_; }
    void SetFillRect(Ref<RectTransform> fill);
    void SetHandle(Ref<RectTransform> handle);

    void OnPress(const PointerEventData& event) override;
    void OnBeginDrag(const PointerEventData& event) override {}
    void OnDrag(const PointerEventData& event) override;
    void OnEndDrag(const PointerEventData& event) override {}
    void OnEnable() override;

private:
    void Show();
    void Follow(Vec2 screen_point);

    Ref<RectTransform> fill_, handle_;
    float value_ = 0, min_ = 0, max_ = 1;
    Axis direction_ = Axis::Horizontal;
    bool whole_numbers_ = false;

    DESCRIBE(Slider, base(Control), property(FillRect, "fill"), property(Handle, "handle"),
             property(Direction, "direction"), stored(min_, "min"), stored(max_, "max"),
             stored(whole_numbers_, "whole_numbers"), stored(value_, "value"), stored(Changed, "changed"),
             after_read(Show))
};

}  // namespace engine
