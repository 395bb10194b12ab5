#pragma once
// A window on something larger, which the player moves with the finger or the wheel. The content lies in the viewport.
// Other code may move the content by setting its position; the scroll view reports that, too.

#include "engine/ui/scrollbar.h"

namespace engine {

class ScrollView : public UiComponent, public IDragHandler, public IScrollHandler {
public:
    // Raised with the normalised position when the content has moved in the viewport, or either has changed its size;
    // at most once per frame.
    ControlEvent<Vec2> Changed;

    Ref<RectTransform> Content() const { return content_; }
    void SetContent(Ref<RectTransform> content) { content_ = content; }
    // The rectangle of this object, unless another is set.
    RectTransform* Viewport() const { return viewport_ ? viewport_.Get() : GetRect(); }
    Ref<RectTransform> OwnViewport() const { return viewport_; }
    void SetOwnViewport(Ref<RectTransform> viewport) { viewport_ = viewport; }
    Ref<Scrollbar> HorizontalBar() const { return bars_[0]; }
    Ref<Scrollbar> VerticalBar() const { return bars_[1]; }
    void SetHorizontalBar(Ref<Scrollbar> bar) { SetBar(0, bar); }
    void SetVerticalBar(Ref<Scrollbar> bar) { SetBar(1, bar); }

    bool Horizontal() const { return scrolls_[0]; }
    bool Vertical() const { return scrolls_[1]; }
    void SetHorizontal(bool scrolls) { scrolls_[0] = scrolls; }
    void SetVertical(bool scrolls) { scrolls_[1] = scrolls; }

    enum class Movement { Elastic, Clamped };  // Elastic: the content can be dragged past its ends, and springs back
    Movement MovementType() const { return movement_; }
    void SetMovementType(Movement movement) { movement_ = movement; }
    bool Inertia() const { return inertia_; }  // the content keeps moving after the finger lets go
    void SetInertia(bool inertia) { inertia_ = inertia; }

    // (0, 0) shows the lower left corner of the content, y = 1 its top.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    // Scrolls until `child` is near the upper left corner, or as far as the content reaches. Without `seconds` it is
    // there at once, even if the screen is only just opening.
    void ScrollTo(Object* child, float seconds = 0);
    Vec2 Velocity() const { return velocity_; }  // of the content, in units a second
    void SetVelocity(Vec2 velocity) { velocity_ = velocity; }
    void StopMovement();
    bool IsDragging() const { return dragging_; }
    bool IsOnItsWay() const;  // the content is still moving to where ScrollTo() sends it

    // Subclasses that use some drags for something else override these, and call the base class when it should scroll.
    void OnPrepareDrag(const PointerEventData& event) override { StopMovement(); }
    void OnBeginDrag(const PointerEventData& event) override;
    void OnDrag(const PointerEventData& event) override;
    void OnEndDrag(const PointerEventData& event) override { dragging_ = false; }
    void OnScroll(const PointerEventData& event) override;

    void LateUpdate() override;
    void OnDisable() override;

private:
    Rect ContentArea() const;  // in the viewport's space
    Vec2 Overrun() const;      // how far the content must move to be inside its limits again
    Vec2 WayTo(const Object& child) const;
    void MoveBy(Vec2 way);  // only along the axes that scroll
    void Glide(float seconds);
    void Roll(float seconds);
    void Report();
    void SetBar(int axis, Ref<Scrollbar> bar);
    void OnBarMoved(float);

    Ref<RectTransform> content_, viewport_;
    Ref<Scrollbar> bars_[2];
    bool scrolls_[2] = {true, true};
    Movement movement_ = Movement::Elastic;
    bool inertia_ = true;

    bool dragging_ = false;
    Vec2 drag_start_, content_start_;
    Vec2 velocity_, wheel_;  // wheel_: how far the wheel still has to move the content
    Vec2 last_place_;
    // The target of a ScrollTo() without `seconds`. LateUpdate() scrolls there once more, when the content is complete.
    Ref<Object> opens_at_;
    Rect reported_content_, reported_view_;

    DESCRIBE(ScrollView, base(UiComponent), property(Content, "content"), property(OwnViewport, "viewport"),
             property(HorizontalBar, "horizontal_bar"), property(VerticalBar, "vertical_bar"),
             property(Horizontal, "horizontal"), property(Vertical, "vertical"), property(MovementType, "movement"),
             property(Inertia, "inertia"), stored(Changed, "changed"))
};
DESCRIBE_ENUM(ScrollView::Movement, Elastic, Clamped)

}  // namespace engine
