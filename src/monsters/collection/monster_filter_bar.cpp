/*
 * Turns the player's choice of element and order into exclusion bits and a sorting, and hands them
 * to the list on show. Initialise has to run first, because it builds the masks, fills the
 * dropdown and attaches the listeners. Changes by the player end in ConfirmChanges, which writes
 * either to the guest's own order, if it has one, or to MonsterCollectionSystem. Refresh goes the
 * other way and loads the bar from the same source.
 */
#include "monsters/collection/monster_filter_bar.h"

#include <algorithm>

#include "content/localisation/localise.h"
#include "data/layer/data_layer.h"
#include "data/rules/filter_bits.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/upgrade/upgrade_system.h"
#include "navigation/state_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(MonsterFilterBar)

namespace {

MonsterCollectionSystem& Collection() {
    return *MonsterCollectionSystem::Instance();
}
ICollectionGuest::ListOrder* GuestsOrder() {
    return Collection().Guest() ? Collection().Guest()->Order() : nullptr;
}

}  // namespace

void MonsterFilterBar::Initialise() {
    AllElementBits = AllCategoryBits = 0;
    // Both loops count from 0 and end with Water and Spirit, so a value added behind these would
    // be missing from the masks.
    for (int element = 0; element <= int(ElementType::Water); ++element)
        AllElementBits |= UtilityMethods::GetElementAsFilter(ElementType(element));
    for (int category = 0; category <= int(MonsterCategory::Spirit); ++category)
        AllCategoryBits |= UtilityMethods::GetCategoryAsFilter(MonsterCategory(category));
    for (const ElementToggle& toggle : ElementToggles) {
        if (!toggle.Toggle) continue;
        // Old listeners are dropped first, so that a second Initialise doesn't make one tap count
        // twice.
        toggle.Toggle->Changed.RemoveAll();
        toggle.Toggle->Changed.Add(this, [this, element = toggle.Element](bool on) { ElementToggled(element, on); });
    }
    if (SortDropdown) {
        // The options keep the order of SortOptionData, because HandleSortChanged and Refresh use
        // the position in the dropdown as an index into it.
        std::vector<engine::Dropdown::Option> options;
        for (const SortingLocData& option : SortOptionData)
            options.push_back({Localise(option.LocalizationKey),
                               option.SortOrder == SortingOrder::Ascending ? AscendingSprite : DescendingSprite});
        SortDropdown->SetOptions(options);
        SortDropdown->Changed.RemoveAll();
        SortDropdown->Changed.Add(this, &MonsterFilterBar::HandleSortChanged);
    }
    // This comes last, as it selects an entry among the options set above.
    Refresh(0);
}

void MonsterFilterBar::ElementToggled(ElementType monsterElement, bool isOn) {
    // Choosing one element can switch another off; reacting to that as well would apply the filter
    // for the wrong element.
    if (!isOn) return;
    // The bits name what is hidden, so one element is shown by excluding the rest: if the mask
    // were 11111 and the chosen bit 00100, the result would be 11011. All excludes nothing.
    ExclusionFilterBits =
        monsterElement == ElementType::All ? 0 : AllElementBits & ~UtilityMethods::GetElementAsFilter(monsterElement);
    CurrentFilter = monsterElement;
    ZXAudioManager::PlayOneShot(SoundEvent::IconUp);
    ConfirmChanges();
}

void MonsterFilterBar::HandleSortChanged(int selection) {
    if (selection < 0 || size_t(selection) >= SortOptionData.size()) return;
    const SortingLocData& chosen = SortOptionData[size_t(selection)];
    // Picking the present order again would only rebuild the list and scroll it to the top.
    if (chosen.SortType == CurrentSorting && chosen.SortOrder == CurrentSortingOrder) return;
    CurrentSorting = chosen.SortType;
    CurrentSortingOrder = chosen.SortOrder;
    ConfirmChanges();
}

void MonsterFilterBar::ConfirmChanges() {
    MonsterCollectionSystem& screen = Collection();
    screen.HideSelecters();
    // ElementToggled replaces the bits as a whole, so the exclusions that belong to the screen's
    // state are added again here.
    ExclusionFilterBits |= screen.StateFilter;
    // A guest with its own order keeps its choice to itself: the collection's sorting stays
    // untouched, and the scroll and the animation below are skipped.
    if (ICollectionGuest::ListOrder* own = GuestsOrder()) {
        *own = {CurrentSorting, CurrentSortingOrder, ExclusionFilterBits};
        return screen.Guest()->UpdateFilteredList();
    }
    screen.UpdateSortingAndFilter(CurrentSorting, CurrentSortingOrder, ExclusionFilterBits, true);
    screen.ScrollToTop();
    if (screen.ContentComponent) screen.ContentComponent->Turn();
}

void MonsterFilterBar::Refresh(std::uint64_t exclusionFilterBits) {
    ExclusionFilterBits = exclusionFilterBits;
    CurrentFilter = ElementType::All;
    const ElementToggle* chosen = nullptr;
    const bool excludes = exclusionFilterBits & AllElementBits;
    for (const ElementToggle& toggle : ElementToggles)
        if (!chosen && (excludes ? bool(exclusionFilterBits & UtilityMethods::GetElementAsFilter(toggle.Element))
                                 : toggle.Element == ElementType::All))
            chosen = &toggle;
    if (chosen && chosen->Toggle) {
        chosen->Toggle->SetQuietly(true);
        CurrentFilter = chosen->Element;
    }
    // The order is read from the same place that ConfirmChanges writes to, so the bar matches the
    // list it controls.
    const ICollectionGuest::ListOrder* own = GuestsOrder();
    CurrentSorting = own ? own->CurrentSorting : Collection().CurrentSorting;
    CurrentSortingOrder = own ? own->CurrentSortingOrder : Collection().CurrentSortingOrder;
    const auto option = std::ranges::find_if(SortOptionData, [this](const SortingLocData& data) {
        return data.SortType == CurrentSorting && data.SortOrder == CurrentSortingOrder;
    });
    if (option == SortOptionData.end()) return;
    // The quiet setter is used because this only shows an order already in force; it must not be
    // applied again as if the player had chosen it.
    if (SortDropdown) SortDropdown->SetQuietly(int(option - SortOptionData.begin()));
    RefreshElementCount();
}

// On the screen for upgrades, each element shows how many of its creatures can be upgraded now.
void MonsterFilterBar::RefreshElementCount() {
    const bool counts = StateManager::IsState<State::Upgrade>();
    for (const ElementToggle& toggle : ElementToggles) {
        if (!toggle.CountText) continue;
        // Outside the upgrade screen the count is 0, which hides the text without asking
        // UpgradeSystem.
        const int count = counts ? UpgradeSystem::Instance()->CountMonstersThatCanRiseNow(toggle.Element) : 0;
        toggle.CountText->GetObject()->SetActive(count > 0);
        toggle.CountText->SetContent(std::to_string(count));
    }
}

}  // namespace game
