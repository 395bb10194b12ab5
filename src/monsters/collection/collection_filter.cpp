// Which of the player's creatures the collection shows, and in what order.

#include <algorithm>

#include "content/catalogue/drafts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/rules/filter_bits.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/view/monster_dex.h"
#include "navigation/state_manager.h"

namespace game {

using Monsters = MonsterCollectionSystem::Monsters;

namespace {

// Returns the sort key and the tie-breaker. The tie-breaker always sorts descending, even in an ascending list.
std::pair<int, int> KeysOf(const MonsterData& monster, Sorting sorting) {
    // Only the first key follows the chosen direction. With Sorting::Level ascending, a level 5
    // creature comes before a level 9 one, but of two at level 5 the one with the higher Rarity
    // still comes first.
    switch (sorting) {
        case Sorting::Rating:
            return {monster.Rating, int(*monster.Grade)};
        case Sorting::Grade:
            return {int(*monster.Grade), monster.Rating};
        case Sorting::Level:
            return {monster.Level, int(*monster.Rarity)};
        // Sorting::Rarity ends up here, as would a new value of Sorting without a case of its own.
        default:
            return {int(*monster.Rarity), monster.Level};
    }
}

}  // namespace

Monsters MonsterCollectionSystem::GetFilteredList() const {
    struct Row {
        int priority;
        std::pair<int, int> keys;
        std::shared_ptr<MonsterData> monster;
    };
    // The keys are worked out once per creature here, not again in each comparison of the sort.
    std::vector<Row> rows;
    for (const auto& monster : DataLayer::Instance()->PlayerMonsters.List())
        if (!(monster->FilterBits & ExclusionFilterBits))
            rows.push_back({monster->SortingPriorityOverride, KeysOf(*monster, CurrentSorting), monster});
    const bool ascending = CurrentSortingOrder == SortingOrder::Ascending;
    // The sort is stable, so creatures that tie on priority and both keys keep their order from
    // PlayerMonsters instead of changing places between rebuilds.
    std::ranges::stable_sort(rows, [ascending](const Row& a, const Row& b) {
        // The override beats the chosen sorting and ignores its direction: priority 1 stands
        // before priority 0 in ascending lists too.
        if (a.priority != b.priority) return a.priority > b.priority;
        if (a.keys.first != b.keys.first) return ascending ? a.keys.first < b.keys.first : a.keys.first > b.keys.first;
        return a.keys.second > b.keys.second;
    });
    Monsters list;
    list.reserve(rows.size());
    for (Row& row : rows) list.push_back(std::move(row.monster));
    return list;
}

void MonsterCollectionSystem::UpdateFilteredList() {
    MonsterCollectionView* view = ContentComponent.Get();
    // Without a grid nothing is rebuilt, not even FilteredList.
    if (!view || !view->ConveyorGrid) return;
    // The register has its own list, so FilteredList stays as it was. SetState() with updateList
    // rebuilds it when the player's creatures are shown again.
    if (State == CollectionState::MonsterDex) {
        DexList = GetEncyclopediaList();
        view->RefreshMonsterCount();
        view->RefreshMonsterDexCount(int(DexList.size()));
        if (view->DexContent) view->DexContent->Refresh();
        return CheckMonsterDexHatchAvailable();
    }
    HideSelecters();  // their tile may show another creature from now on
    FilteredList = GetFilteredList();
    // FilteredList and TotalItems must both be new before the reset, or the grid would start again
    // with the old number of items.
    view->ConveyorGrid->TotalItems = int(FilteredList.size());
    view->ConveyorGrid->ResetConveyor();
    view->RefreshMonsterCount();
    view->RefreshMonsterDexCount(int(DexList.size()));
    if (view->MonsterCollectionCapacity) view->MonsterCollectionCapacity->Refresh();
    if (view->SortResultsEmpty)
        view->SortResultsEmpty->SetActive(FilteredList.empty() && !StateManager::IsState<State::TeamBuildingSelect>());
}

template <class T>
static bool Set(T& value, T next) {
    // std::exchange stores the new value and returns the old one, so the result is true only if
    // the value has changed.
    return std::exchange(value, next) != next;
}

bool MonsterCollectionSystem::SetSorting(Sorting sort, bool update) {
    // Choosing the current sorting again returns here, which spares a rebuild and keeps the scroll
    // position. With update false the new sorting is stored, but FilteredList keeps its old order
    // until the next rebuild.
    if (!Set(CurrentSorting, sort)) return false;
    if (update) UpdateFilteredList();
    return true;
}

bool MonsterCollectionSystem::SetSortingOrder(SortingOrder order, bool update) {
    if (!Set(CurrentSortingOrder, order)) return false;
    if (update) UpdateFilteredList();
    return true;
}

// Replaces the whole mask. StateFilter isn't added here, so the caller must include the bits that
// the current screen always excludes.
bool MonsterCollectionSystem::SetFilterBits(std::uint64_t filterBits, bool update) {
    if (!Set(ExclusionFilterBits, filterBits)) return false;
    if (update) UpdateFilteredList();
    return true;
}

void MonsterCollectionSystem::UpdateSortingAndFilter(Sorting sort, SortingOrder order, std::uint64_t filterBits,
                                                     bool update) {
    // All three values are stored before the test below. Calling Set() inside the || would stop at
    // the first change and leave the others unset. It also means one rebuild, even if all three
    // have changed.
    const bool other_sort = Set(CurrentSorting, sort), other_order = Set(CurrentSortingOrder, order),
               other_filter = Set(ExclusionFilterBits, filterBits);
    if (update && (other_sort || other_order || other_filter)) UpdateFilteredList();
}

std::shared_ptr<MonsterData> MonsterCollectionSystem::GetMonsterDataByIndex(int index) const {
    // An index is only good for the current FilteredList: after a rebuild the same number may mean
    // another creature.
    return index >= 0 && size_t(index) < FilteredList.size() ? FilteredList[size_t(index)] : nullptr;
}

// ---- For drafts ----

namespace {

// A trait that a draft can ask for, with the range of its values and the filter bit of each.
struct Trait {
    StatParamKind kind;
    // Both ends are included. A value outside this range is missing from the mask of all values,
    // so a full draft wouldn't exclude it.
    int first, last;
    std::uint64_t (*bit)(std::int64_t value);
};
// Rarities are counted from 1 in a draft's criteria but from 0 in ContentRarity, hence the v - 1:
// a criterion of 1 becomes ContentRarity(0).
const Trait kTraits[] = {
    {StatParamKind::Element, 0, 4, [](std::int64_t v) { return UtilityMethods::GetElementAsFilter(ElementType(v)); }},
    {StatParamKind::Category, 0, 3,
     [](std::int64_t v) { return UtilityMethods::GetCategoryAsFilter(MonsterCategory(v)); }},
    {StatParamKind::Rarity, 1, 5,
     [](std::int64_t v) { return UtilityMethods::GetRarityAsFilter(ContentRarity(v - 1)); }},
    {StatParamKind::Grade, 0, 9, [](std::int64_t v) { return UtilityMethods::GetGradeAsFilter(MonsterGrade(v)); }},
    {StatParamKind::Class, 0, 3, [](std::int64_t v) { return UtilityMethods::GetClassAsFilter(MonsterClass(v)); }},
};

}  // namespace

std::uint64_t MonsterCollectionSystem::FilterMonstersForTeamBuilding(std::uint64_t teamBuildingFilter) const {
    // Without a guest or a draft the filter is returned unchanged. Otherwise bits are only added,
    // so what the caller excludes stays excluded.
    const ContentTBChallengeData* challenge = guest_ ? guest_->Challenge() : nullptr;
    if (!challenge) return teamBuildingFilter;
    for (const Trait& trait : kTraits) {
        int wanted = 0;  // how many creatures must have one of the named values
        std::uint64_t named = 0, all = 0;
        for (const Stats::ParamBase& criterion : challenge->_Parameters) {
            if (criterion.Kind != trait.kind) continue;
            // A threshold of 0 means that the draft accepts no creature with this value.
            if (criterion.ParamThreshold == 0) teamBuildingFilter |= trait.bit(criterion.Value);
            wanted += criterion.ParamThreshold;
            // A value with threshold 0 is named too, but its bit is already in the filter, and
            // clearing it from the mask below doesn't take it out again.
            named |= trait.bit(criterion.Value);
        }
        for (int value = trait.first; value <= trait.last; ++value) all |= trait.bit(value);
        // If the named values fill every place, no other value can be accepted. With 5 creatures
        // required, 3 of element 1 and 2 of element 2 make wanted 5, so elements 0, 3 and 4 are
        // excluded. With only the first criterion wanted is 3, and two places stay open to any
        // element.
        if (wanted > 0 && wanted >= challenge->MonstersRequired) teamBuildingFilter |= all & ~named;
    }
    return teamBuildingFilter;
}

bool MonsterCollectionSystem::IsNewMonsterOwned() const {
    return std::ranges::any_of(FilteredList, [](const auto& monster) { return monster->New; });
}

}  // namespace game
