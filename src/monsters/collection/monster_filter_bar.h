/*
 * Declares the filter bar with its two kinds of entries, the orders for the dropdown and the
 * element toggles, and the current choice that its methods share.
 */
#pragma once
// The bar above a grid of creatures, which chooses the element that the grid shows, and the order.

#include "content/types/vocabulary.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "monsters/collection/monster_collection_system.h"

namespace game {

class MonsterFilterBar final : public engine::Component {
public:
    // One entry of the dropdown. Its position in SortOptionData is also its index there, and the
    // pair of type and order identifies it when the bar is refreshed.
    struct SortingLocData {
        Sorting SortType = Sorting::Rating;
        std::string LocalizationKey;
        SortingOrder SortOrder = SortingOrder::Descending;
        DESCRIBE(MonsterFilterBar::SortingLocData, fields(SortType, LocalizationKey, SortOrder))
    };
    // Toggle and CountText may each be absent; the methods skip what isn't there.
    struct ElementToggle {
        ElementType Element = ElementType::All;
        engine::Ref<engine::Toggle> Toggle;
        engine::Ref<engine::Text> CountText;
        DESCRIBE(MonsterFilterBar::ElementToggle, fields(Element, Toggle, CountText))
    };
    Sorting CurrentSorting = Sorting::Rating;
    SortingOrder CurrentSortingOrder = SortingOrder::Descending;
    engine::Sprite AscendingSprite, DescendingSprite;
    engine::Ref<engine::Dropdown> SortDropdown;
    std::vector<SortingLocData> SortOptionData;
    // A set bit in ExclusionFilterBits hides creatures, so 0 shows all of them. The masks stay 0
    // until Initialise has run.
    std::uint64_t ExclusionFilterBits = 0, AllElementBits = 0, AllCategoryBits = 0;
    ElementType CurrentFilter = ElementType::All;
    std::vector<ElementToggle> ElementToggles;

    void Initialise();
    void Refresh(std::uint64_t exclusionFilterBits);
    void RefreshElementCount();
    void ElementToggled(ElementType monsterElement, bool isOn);
    void HandleSortChanged(int selection);
    void ConfirmChanges();

    DESCRIBE(MonsterFilterBar, base(engine::Component),
             fields(AscendingSprite, DescendingSprite, SortDropdown, SortOptionData, ElementToggles))
};

}  // namespace game
