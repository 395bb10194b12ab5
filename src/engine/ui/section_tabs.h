#pragma once
// Tabs that lead to the parts of one long column, and follow while it is scrolled. Beside the group of the tabs:
//
//   "SectionTabs": { "scroll": "/Market/Content/Goods",
//                    "sections": ["/Market/Content/Goods/Window/Things/Today", ".../Boxes"] }
//
// From code: tabs->Choose(1), or group->Choose(1). One whose section is hidden is hidden, too.

#include <vector>

#include "engine/scene/reference.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

namespace engine {

class SectionTabs final : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void Lead(int tab);
    void Follow(Vec2);

    Ref<ScrollView> scroll;
    std::vector<Ref<Object>> sections;  // in the order of the tabs
    bool leads_ = false;                // it is on its way to the last choice
    bool moves_ = false;                // it was on its way a moment ago
    uint32_t opened_ = 0;               // in this frame

    DESCRIBE(SectionTabs, base(Component), fields(scroll, sections))
};

}  // namespace engine
