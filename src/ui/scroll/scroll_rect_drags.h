#pragma once
// Scroll views that don't take every drag.

#include "engine/ui/control_event.h"
#include "engine/ui/scroll_view.h"

namespace game {

// For a scroll view inside others: drags across its own direction go to the outer ones.
class ScrollRectEmbedded final : public engine::ScrollView {
public:
    void OnPrepareDrag(const engine::PointerEventData& event) override;
    void OnBeginDrag(const engine::PointerEventData& event) override;
    void OnDrag(const engine::PointerEventData& event) override;
    void OnEndDrag(const engine::PointerEventData& event) override;

    DESCRIBE(ScrollRectEmbedded, base(ScrollView))

private:
    bool routeToParent = false;
};

// Ignores sideways drags. Raises an event when any other drag begins, and another one shortly after the end of a drag,
// even of an ignored one.
class ScrollRectWrapper final : public engine::ScrollView {
public:
    engine::ControlEvent<> ScrollRectBeginDragEvent, ScrollRectEndDragEvent;

    void OnBeginDrag(const engine::PointerEventData& event) override;
    void OnDrag(const engine::PointerEventData& event) override;
    void OnEndDrag(const engine::PointerEventData& event) override;
    void OnDisable() override;

    DESCRIBE(ScrollRectWrapper, base(ScrollView), fields(HorizontalDragThreshold),
             stored(ScrollRectBeginDragEvent, "begun"), stored(ScrollRectEndDragEvent, "ended"))

private:
    engine::Routine TellEnd();

    float HorizontalDragThreshold = 0.9f;  // a drag is sideways if x makes up at least this share of its length
    bool Dragging = false;
    engine::TaskHandle telling_;
};

}  // namespace game
