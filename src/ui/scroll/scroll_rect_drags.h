#pragma once
// Scroll views that don't take every drag.

#include "engine/ui/control_event.h"
#include "engine/ui/scroll_view.h"

namespace game {

// One inside another: drags across its own way go to those around it.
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

// Leaves drags to the side alone, and tells when one that it took begins, and a moment after it has ended.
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

    float HorizontalDragThreshold = 0.9f;  // so much of its direction makes a drag one to the side
    bool Dragging = false;
    engine::TaskHandle telling_;
};

}  // namespace game
