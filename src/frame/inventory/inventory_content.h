/*
 * Declares the component that creates the bag's sections and items from prefabs and handles taps
 * on them. Initialise() fills GeneralContent and TokenContent, then calls SetPage(), which shows
 * one of the two roots. AddSection() returns the parent that AddItem() needs, and the items report
 * their taps to HandleItemTapped().
 */
#pragma once
// The content of the bag, on two pages: items of all kinds, and tokens, sorted by rarity. Created again each time the
// bag opens.

#include <vector>

#include "content/types/vocabulary.h"
#include "engine/scene/reference.h"
#include "frame/inventory/inventory_item.h"
#include "frame/inventory/inventory_section.h"
#include "frame/inventory/item_encyclopedia.h"

namespace game {

class InventoryContent final : public engine::Component {
public:
    struct CategoryTitle {
        std::string RewardType;  // the name of a ZXObjectType
        std::string Title;       // a text id

        DESCRIBE(InventoryContent::CategoryTitle, fields(RewardType, Title))
    };
    // PageInvalid until Initialise() has called SetPage().
    InventoryPage CurrentPage = InventoryPage::PageInvalid;

    // Only adds and doesn't clear, so a second call on the same object would create the sections
    // twice.
    void Initialise();
    void SetPage(InventoryPage newPage);
    void CloseInventory();
    void HandleItemTapped(InventoryItem* item);

    DESCRIBE(InventoryContent, base(engine::Component),
             fields(Titles, SectionPrefab, SectionContentPrefab, GeneralItemPrefab, TokenItemPrefab, EncyclopediaPrefab,
                    InfoPopup, GeneralRoot, TokenRoot, GeneralContent, TokenContent, InventoryTabs),
             method(CloseInventory))

private:
    std::string TitleOf(int type) const;
    InventorySectionContent* AddSection(const engine::Ref<engine::Object>& page, const std::string& title) const;
    InventoryItem* AddItem(const InventorySectionContent& section, const engine::Ref<InventoryItem>& original,
                           const engine::Sprite& icon, int amount, int type, unsigned pid);
    void AddCurrencies();
    void AddItems();
    // Defined in the .cpp file, so it can be used only there.
    template <class T, class Count, class Picture>
    void AddSectionOf(int type, Count count, Picture picture);
    void AddEncyclopedia();
    void AddTokens(ContentRarity rarity);
    // Uses InfoPopup without a check, so the caller must make sure that it is set.
    void Describe(const InventoryItem& item) const;

    // If a type occurs twice, the first entry counts.
    std::vector<CategoryTitle> Titles;
    engine::Ref<InventorySection> SectionPrefab;
    engine::Ref<InventorySectionContent> SectionContentPrefab;
    engine::Ref<InventoryItem> GeneralItemPrefab, TokenItemPrefab;
    engine::Ref<ItemEncyclopedia> EncyclopediaPrefab;
    // Shared by the items and filled again at each tap. Without it, tokens still open the
    // collection, but other taps do nothing.
    engine::Ref<InspectItemPopup> InfoPopup;
    engine::Ref<engine::Object> GeneralRoot, TokenRoot;        // the pages
    engine::Ref<engine::Object> GeneralContent, TokenContent;  // the parents of their sections
    std::vector<engine::Ref<InventoryTab>> InventoryTabs;
};

}  // namespace game
