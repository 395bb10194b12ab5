#pragma once
// Shows a dot for each page of a scroll view. The dot of the current page is lit.

#include <vector>

#include "engine/scene/reference.h"
#include "ui/scroll/self_centering_scroll_rect.h"

namespace game {

class ScrollIndexDot final : public engine::Component {
public:
    void ChangeStatus(bool selected);

    DESCRIBE(ScrollIndexDot, base(engine::Component), fields(Selected, Deselected))

private:
    engine::Ref<engine::Object> Selected, Deselected;
};

class ScrollIndexDotsController final : public engine::Component {
public:
    engine::Ref<SelfCenteringScrollRect> Source;

    void Setup();
    void OnChildrenChanged(int childCount, bool showWithOne);  // must be called when pages were added or removed
    void OnIndexChange(int index);

    void OnStart() override { Setup(); }
    void OnDestroy() override;

    DESCRIBE(ScrollIndexDotsController, base(engine::Component), fields(Source, DotRoot, DotPrefab))

private:
    using engine::Component::OnChildrenChanged;

    engine::Ref<engine::Object> DotRoot;
    engine::Ref<ScrollIndexDot> DotPrefab;
    std::vector<engine::Ref<ScrollIndexDot>> Dots;
    int CurrentIndex = 0;
};

}  // namespace game
