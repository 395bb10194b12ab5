#pragma once
// Tabs for the sections of one long column. A tap on a tab scrolls to its section, and scrolling selects the tab of the
// section in view. SectionTabs sits on the same object as the ToggleGroup of the tabs:
//
//   "SectionTabs": { "scroll": "/Market/Content/Goods",
//                    "sections": ["/Market/Content/Goods/Window/Things/Today", ".../Boxes"] }
//
// From code: group->Choose(1). A tab whose section is hidden is hidden, too.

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
    size_t SectionCount() const { return sections.size(); }

private:
    void Lead(int tab);
    void Follow(Vec2);

    Ref<ScrollView> scroll;
    std::vector<Ref<Object>> sections;  // one for each tab, in the same order
    bool leads_ = false;                // the column is scrolling to the section of the chosen tab
    bool moves_ = false;                // the column was still scrolling to a section in the previous frame
    uint32_t opened_ = 0;               // the frame in which this was enabled

    DESCRIBE(SectionTabs, base(Component), fields(scroll, sections))
};

}  // namespace engine
