#pragma once
// Two small components that SelfCenteringScrollRect adds to the content of its scroll view.

#include "engine/core/event.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/ui_component.h"

namespace game {

struct ClickEventArgs {
    engine::Vec2 ClickPos;  // distance from the pivot, which SelfCenteringScrollRect puts at the start of the content
};

class ScrollContentClickHandler final : public engine::UiComponent, public engine::IClickHandler {
public:
    engine::Event<const ClickEventArgs&> ClickEvent;

    void OnClick(const engine::PointerEventData& event) override;

    DESCRIBE(ScrollContentClickHandler, base(UiComponent))
};

class HierarchyChangeNotifier final : public engine::Component {
public:
    engine::Event<> ChildModifiedEvent, ParentChangedEvent;

    void OnChildrenChanged() override { ChildModifiedEvent.Raise(); }
    void OnParentChanged(engine::Keep) override { ParentChangedEvent.Raise(); }

    DESCRIBE(HierarchyChangeNotifier, base(engine::Component))
};

}  // namespace game
