/*
 * Components whose fields are mostly filled in through DESCRIBE(), while a section gets its
 * content object at run time from Initialise(). Toggling before that call changes just the flag
 * and the icons. A tab carries the page it stands for: OnClick() passes that page to the menu, and
 * UpdateState() compares it with the selected page to choose sprite, colour and clickability.
 */
#pragma once
// A section of the bag: a banner that shows or hides its items, and the items below it.

#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace game {

class InventoryContent;

class InventorySectionContent final : public engine::Component {
public:
    engine::Ref<engine::Object> SectionContent;      // parent of the items
    engine::Ref<engine::Object> SectionEmptyObject;  // shown if there are no items
    engine::Ref<engine::Text> SectionEmptyText;

    DESCRIBE(InventorySectionContent, base(engine::Component),
             fields(SectionContent, SectionEmptyObject, SectionEmptyText))
};

class InventorySection final : public engine::Component {
public:
    engine::Ref<engine::Text> BannerText;
    engine::Ref<InventorySectionContent> ContentObject;
    // Has to match the state in which the content starts. If the content were hidden while this is
    // true, the first toggle would change nothing on it.
    bool IsContentVisible = true;

    void Initialise(InventorySectionContent* contentObject) { ContentObject = contentObject; }
    void ToggleContentVisibility();

    DESCRIBE(InventorySection, base(engine::Component), fields(BannerText, ShowIcon, HideIcon),
             method(ToggleContentVisibility))

private:
    engine::Ref<engine::Object> ShowIcon, HideIcon;
};

// Counting goes on from -1, so PageGeneral is 0 and PageTokens is 1.
DESCRIBED_ENUM(InventoryPage, PageInvalid = -1, PageGeneral, PageTokens)

class InventoryTab final : public engine::Component {
public:
    void OnClick();
    void UpdateState(InventoryPage page);

    DESCRIBE(InventoryTab, base(engine::Component),
             fields(StateToActivate, ButtonComponent, SelectedSprite, UnselectedSprite, SelectedFontColor,
                    UnselectedFontColor, BG, Text),
             optional(MenuToEffect), method(OnClick))

private:
    // A tab left at PageInvalid ignores clicks.
    InventoryPage StateToActivate = InventoryPage::PageInvalid;
    engine::Ref<engine::Button> ButtonComponent;
    engine::Ref<InventoryContent> MenuToEffect;
    engine::Sprite SelectedSprite, UnselectedSprite;
    engine::Color SelectedFontColor, UnselectedFontColor;
    engine::Ref<engine::Image> BG;
    engine::Ref<engine::Text> Text;
};

}  // namespace game
