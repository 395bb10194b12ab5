/*
 * Moves the content by drag, wheel, scrollbar, tween or leftover speed, and keeps it within the
 * limits of the viewport. The input handlers either move it at once or store a speed or wheel
 * distance, which LateUpdate() turns into motion before it reports the new place to the bars and
 * listeners. Overrun() supplies the correction that brings the content back inside, and MoveBy()
 * drops movement along an axis that doesn't scroll. A drag, a bar or ScrollTo() first calls
 * StopMovement(), so that an older motion doesn't pull against the new one.
 */
#include "engine/ui/scroll_view.h"

#include <cmath>

#include "engine/anim/motion.h"
#include "engine/core/clock.h"
#include "engine/ui/layout.h"

namespace engine {

namespace {

constexpr Axis both[] = {Axis::Horizontal, Axis::Vertical};
constexpr float kept_each_second = 0.135f;  // share of the speed that is left a second after the finger lets go
constexpr float least_speed = 1;            // units per second; anything slower stops
constexpr float return_time = 0.1f;
constexpr float wheel_step = 160;  // units for each step of the wheel
constexpr std::string_view kScrolling = "scroll";

// Past its end, the content follows the finger less and less, and never further than the length of the window.
float Stretch(float beyond, float window) {
    // With a window of 1000, a pull of 100 past the end shows as about 52, and a pull of 1000 as
    // about 355.
    const float far = 0.55f * std::abs(beyond) / std::max(window, 1.0f);
    return std::copysign((1 - 1 / (far + 1)) * window, beyond);
}

// A critically damped spring. `away` is the distance from where it rests.
void SpringBack(float& away, float& speed, float seconds) {
    // This is the exact solution for the time step, not an approximation, so a long frame can't
    // make the spring blow up. From rest at 100 away, 0.1 seconds leave about 41.
    const float pull = 2 / return_time, decay = std::exp(-pull * seconds);
    const float push = (speed + pull * away) * seconds;
    away = (away + push) * decay;
    speed = (speed - pull * push) * decay;
    if (std::abs(away) < 0.1f && std::abs(speed) < 5) away = speed = 0;
}

}  // namespace

Rect ScrollView::ContentArea() const {
    const Object* object = content_->GetObject();
    const bool inside = object->Parent() == Viewport()->GetObject();
    // A direct child needs only its own matrix; anything deeper goes through world space. Two
    // opposite corners describe the area only while the content isn't rotated against the
    // viewport.
    const Matrix seen =
        inside ? object->LocalMatrix() : Viewport()->GetObject()->WorldMatrix().Inverse() * object->WorldMatrix();
    const Rect area = content_->Area();
    const Vec2 low = (seen * Vec3(area.x, area.y)).XY(), high = (seen * Vec3(area.Right(), area.Top())).XY();
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Vec2 ScrollView::Overrun() const {
    const Rect content = ContentArea(), view = Viewport()->Area();
    Vec2 way;
    for (Axis axis : both) {
        if (!scrolls_[int(axis)]) continue;
        // If the content is smaller than the window, the content's pivot decides where it lies.
        const float spare = std::max(Along(view.Size(), axis) - Along(content.Size(), axis), 0.0f);
        // Smaller content gets its limits widened by the spare room, split by the pivot. With a
        // window of 1000, content of 600 and a pivot of 1, all 400 go below, so the content rests
        // at the top.
        const float pivot = Along(content_->Pivot(), axis);
        const float low = Along(Vec2{content.x, content.y}, axis) - spare * pivot;
        const float high = Along(Vec2{content.Right(), content.Top()}, axis) + spare * (1 - pivot);
        const float view_low = Along(Vec2{view.x, view.y}, axis),
                    view_high = Along(Vec2{view.Right(), view.Top()}, axis);
        if (low > view_low + 0.01f)
            Along(way, axis) = view_low - low;
        else if (high < view_high - 0.01f)
            Along(way, axis) = view_high - high;
    }
    return way;
}

void ScrollView::MoveBy(Vec2 way) {
    if (!scrolls_[0]) way.x = 0;
    if (!scrolls_[1]) way.y = 0;
    if (way != Vec2{}) content_->SetAnchoredPosition(content_->AnchoredPosition() + way);
}

Vec2 ScrollView::NormalizedPosition() const {
    if (!content_) return {0, 1};
    const Rect content = ContentArea(), view = Viewport()->Area();
    const Vec2 hidden = content.Size() - view.Size();
    return {hidden.x > 0.01f ? (view.x - content.x) / hidden.x : 0,
            hidden.y > 0.01f ? (view.y - content.y) / hidden.y : 1};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    if (!content_) return;
    // The areas read below depend on finished layout, so pending changes are worked out first.
    Layout::Update();
    const Rect content = ContentArea(), view = Viewport()->Area();
    const Vec2 hidden = content.Size() - view.Size();
    // Overrun() settles the axes on which the content fits; the next two lines replace it where
    // something is hidden. With 2000 hidden and y = 1, the content's lower end goes 2000 below the
    // window's, which brings the tops together.
    Vec2 way = Overrun();
    if (hidden.x > 0) way.x = view.x - position.x * hidden.x - content.x;
    if (hidden.y > 0) way.y = view.y - position.y * hidden.y - content.y;
    MoveBy(way);
}

Vec2 ScrollView::WayTo(const Object& child) const {
    constexpr float kMargin = 26;  // the same room that ui/list leaves above the first row
    Layout::Update();
    const Rect view = Viewport()->Area(), area = RectTransform::Of(&child) ? RectTransform::Of(&child)->Area() : Rect();
    const Vec2 corner =
        (Viewport()->GetObject()->WorldMatrix().Inverse() * child.WorldMatrix() * Vec3(area.x, area.Top())).XY();
    Vec2 way = Vec2{view.x + kMargin, view.Top() - kMargin} - corner;
    const Rect content = ContentArea();
    const Vec2 hidden{std::max(content.width - view.width, 0.0f), std::max(content.height - view.height, 0.0f)};
    // These bounds keep the ends of the content from coming inside the window. Where nothing is
    // hidden, both bounds are equal and the content goes to the left or the top.
    way.x = std::clamp(way.x, view.x - hidden.x - content.x, view.x - content.x);
    way.y = std::clamp(way.y, view.Top() - content.Top(), view.Top() - content.Top() + hidden.y);
    if (!scrolls_[0]) way.x = 0;
    if (!scrolls_[1]) way.y = 0;
    return way;
}

void ScrollView::ScrollTo(Object* child, float seconds) {
    if (!content_ || !child) return;
    StopMovement();
    const Vec2 way = WayTo(*child);
    if (seconds <= 0) {
        MoveBy(way);
        // Must come after StopMovement(), which clears it.
        opens_at_ = child;
        return;
    }
    // The start and the distance are fixed here, so the tween doesn't follow a child that moves
    // meanwhile. The key lets StopMovement() and IsOnItsWay() find this tween.
    Motion::Tween(content_, kScrolling, Motion::Timing(seconds, Ease::InOut).InRealTime(),
                  [content = content_, from = content_->AnchoredPosition(), way](float done) {
                      content->SetAnchoredPosition(from + way * done);
                  });
}

bool ScrollView::IsOnItsWay() const {
    return Motion::IsMoving(content_, kScrolling);
}

void ScrollView::StopMovement() {
    velocity_ = wheel_ = {};
    opens_at_ = nullptr;
    Motion::Stop(content_, kScrolling);
}

void ScrollView::OnBeginDrag(const PointerEventData& event) {
    if (!content_) return;
    StopMovement();
    dragging_ = true;
    drag_start_ = Viewport()->LocalPoint(event.position);
    content_start_ = last_place_ = content_->AnchoredPosition();
}

void ScrollView::OnDrag(const PointerEventData& event) {
    if (!dragging_ || !content_) return;
    const Vec2 way = Viewport()->LocalPoint(event.position) - drag_start_;
    // Measured from the start of the drag and not from the last event, so the damping below
    // doesn't add up from one event to the next.
    MoveBy(content_start_ + way - content_->AnchoredPosition());
    // Takes the content fully back to its limit, then lets it out again by the damped distance:
    // 100 too far in a window of 1000 becomes about 52.
    const Vec2 back = Overrun(), window = Viewport()->Size();
    MoveBy(back);
    if (movement_ == Movement::Elastic) MoveBy({-Stretch(back.x, window.x), -Stretch(back.y, window.y)});
}

void ScrollView::OnScroll(const PointerEventData& event) {
    velocity_ = {};
    Motion::Stop(content_, kScrolling);
    // An ordinary wheel turns only vertically, so its steps move the content sideways when it
    // can't scroll up and down.
    if (scrolls_[1])
        wheel_.y -= event.scroll.y * wheel_step;
    else
        wheel_.x += event.scroll.y * wheel_step;
    wheel_.x += event.scroll.x * wheel_step;
}

void ScrollView::OnDisable() {
    UiComponent::OnDisable();
    StopMovement();
    // Later OnDrag() calls are ignored until a new drag begins.
    dragging_ = false;
}

void ScrollView::LateUpdate() {
    if (!content_) return;
    if (opens_at_) MoveBy(WayTo(*opens_at_)), opens_at_ = nullptr;  // the content is complete by now
    const float seconds = Clock::RealDelta();  // real time, because lists also move while the game is paused
    if (dragging_) {
        const Vec2 speed = seconds > 0 ? (content_->AnchoredPosition() - last_place_) / seconds : Vec2{};
        // Blends in the newest speed gradually, so that one uneven frame doesn't decide the throw.
        // At 0.02 seconds a frame, the new speed counts for a fifth.
        velocity_ = Lerp(velocity_, speed, seconds * 10);
    } else {
        Glide(seconds);
        Roll(seconds);
    }
    last_place_ = content_->AnchoredPosition();
    Report();
}

void ScrollView::Glide(float seconds) {
    const Vec2 back = Overrun();
    if (velocity_ == Vec2{} && back == Vec2{}) return;
    Vec2 way;
    for (Axis axis : both) {
        float& speed = Along(velocity_, axis);
        if (Along(back, axis) != 0 && movement_ == Movement::Elastic) {
            // The spring works on the distance past the limit, and the difference between new and
            // old distance is the step: from 100 to 41 gives a way of -59.
            float away = -Along(back, axis);
            SpringBack(away, speed, seconds);
            Along(way, axis) = away + Along(back, axis);
            continue;
        }
        // The power makes the slowdown independent of the frame rate: 1000 units per second become
        // 135 after one second. Without inertia the speed drops to zero at once.
        speed *= inertia_ ? std::pow(kept_each_second, seconds) : 0;
        if (std::abs(speed) < least_speed) speed = 0;
        Along(way, axis) = speed * seconds;
    }
    MoveBy(way);
    if (movement_ == Movement::Elastic) return;
    const Vec2 beyond = Overrun();
    MoveBy(beyond);
    if (beyond.x != 0) velocity_.x = 0;
    if (beyond.y != 0) velocity_.y = 0;
}

void ScrollView::Roll(float seconds) {
    if (wheel_ == Vec2{}) return;
    // Covers a share of the remaining distance, about 24% in 0.02 seconds, so the movement eases
    // out. The last piece below one unit is done in one go, or it would shrink on and on.
    const Vec2 way = Length(wheel_) < 1 ? wheel_ : wheel_ * (1 - std::exp(-14 * seconds));
    wheel_ -= way;
    MoveBy(way);
    // The wheel stops at the limits even when the movement is Elastic, and what is left of its
    // distance is dropped.
    const Vec2 beyond = Overrun();
    MoveBy(beyond);
    if (beyond != Vec2{}) wheel_ = {};
}

void ScrollView::Report() {
    const Rect content = ContentArea(), view = Viewport()->Area();
    // Compares areas, not causes, so movement by other code is noticed as well.
    if (content == reported_content_ && view == reported_view_) return;
    reported_content_ = content;
    reported_view_ = view;
    const Vec2 position = NormalizedPosition();
    for (Axis axis : both)
        if (bars_[int(axis)] && Along(content.Size(), axis) > 0)
            bars_[int(axis)]->Show(Along(position, axis), Along(view.Size(), axis) / Along(content.Size(), axis));
    Changed.Raise(position);
}

void ScrollView::SetBar(int axis, Ref<Scrollbar> bar) {
    // The old bar must be let go first, or it would go on moving this content.
    if (bars_[axis]) bars_[axis]->Changed.Remove(this, &ScrollView::OnBarMoved);
    bars_[axis] = bar;
    if (!bar) return;
    bar->SetDirection(both[axis]);
    bar->Changed.Add(this, &ScrollView::OnBarMoved);
}

void ScrollView::OnBarMoved(float) {
    StopMovement();
    // Starts from the current position, so an axis without a bar stays where it is.
    Vec2 position = NormalizedPosition();
    for (Axis axis : both)
        if (bars_[int(axis)]) Along(position, axis) = bars_[int(axis)]->Value();
    SetNormalizedPosition(position);
}

}  // namespace engine
