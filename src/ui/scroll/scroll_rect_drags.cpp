/*
 * Two scroll views that decide at the start of a drag whether to take it. The embedded one passes
 * drags across its axis to its ancestors and remembers the choice until the drag ends. The wrapper
 * refuses drags that are too horizontal and reports the end of a drag after a short delay.
 */
#include "ui/scroll/scroll_rect_drags.h"

#include <cmath>

using engine::IDragHandler;
using engine::PointerEventData;

namespace game {

REGISTER(ScrollRectEmbedded, ScrollRectWrapper)

// ---- ScrollRectEmbedded ----

void ScrollRectEmbedded::OnPrepareDrag(const PointerEventData& event) {
    // The direction is not known yet, so both the ancestors and this view prepare.
    engine::PassToAncestors(this, &IDragHandler::OnPrepareDrag, event);
    ScrollView::OnPrepareDrag(event);
}

void ScrollRectEmbedded::OnBeginDrag(const PointerEventData& event) {
    const float x = std::abs(event.delta.x), y = std::abs(event.delta.y);
    // In a view that only scrolls horizontally, a delta of (2, 9) goes to the ancestors. Equal
    // parts stay here.
    routeToParent = (!Horizontal() && x > y) || (!Vertical() && x < y);
    if (routeToParent)
        engine::PassToAncestors(this, &IDragHandler::OnBeginDrag, event);
    else
        ScrollView::OnBeginDrag(event);
}

void ScrollRectEmbedded::OnDrag(const PointerEventData& event) {
    if (routeToParent)
        engine::PassToAncestors(this, &IDragHandler::OnDrag, event);
    else
        ScrollView::OnDrag(event);
}

void ScrollRectEmbedded::OnEndDrag(const PointerEventData& event) {
    if (std::exchange(routeToParent, false))
        engine::PassToAncestors(this, &IDragHandler::OnEndDrag, event);
    else
        ScrollView::OnEndDrag(event);
}

// ---- ScrollRectWrapper ----

void ScrollRectWrapper::OnBeginDrag(const PointerEventData& event) {
    const float length = Length(event.delta);
    // A delta of (3, 4) gives 0.6 and is refused at thresholds up to that. A zero delta is
    // accepted without dividing by it.
    if (length > 0 && std::abs(event.delta.x) / length >= HorizontalDragThreshold) return;
    // If TellEnd() is still waiting to report the end of the previous drag, report it now.
    if (std::exchange(telling_, {}).Stop(); Dragging) ScrollRectEndDragEvent.Raise();
    ScrollView::OnBeginDrag(event);
    Dragging = true;
    ScrollRectBeginDragEvent.Raise();
}

void ScrollRectWrapper::OnDrag(const PointerEventData& event) {
    if (Dragging) ScrollView::OnDrag(event);
}

void ScrollRectWrapper::OnEndDrag(const PointerEventData& event) {
    ScrollView::OnEndDrag(event);
    // If the component is inactive, no routine is started; OnDisable() clears Dragging instead.
    if (IsActiveAndEnabled()) telling_ = Start(TellEnd());
}

engine::Routine ScrollRectWrapper::TellEnd() {
    co_await engine::Seconds(0.1f);
    Dragging = false;
    ScrollRectEndDragEvent.Raise();
}

void ScrollRectWrapper::OnDisable() {
    ScrollView::OnDisable();
    Dragging = false;
}

}  // namespace game
