#pragma once
// A guest is another screen that shows the collection's tiles in lists of its own: drafts and upgrades do. It registers
// with MonsterCollectionSystem::SetGuest when it opens, and must reset that to null when it closes.

#include <memory>

#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_collection_item.h"

namespace game {

class ContentTBChallengeData;

class ICollectionGuest {
public:
    virtual ~ICollectionGuest() = default;

    // The filter bar's settings, for a guest that sorts its own lists.
    struct ListOrder {
        Sorting CurrentSorting = Sorting::Rating;
        SortingOrder CurrentSortingOrder = SortingOrder::Descending;
        std::uint64_t ExclusionFilterBits = 0;
    };
    virtual ListOrder* Order() { return nullptr; }  // null: the filter bar changes the collection's list
    virtual void UpdateFilteredList() {}            // called after the filter bar has changed Order()

    virtual std::shared_ptr<MonsterData> GetMonster(MonsterCollectionItem::DataSource source, int index) = 0;
    virtual void UpdateSelected(MonsterCollectionItem& item) {}        // sets the marks of the tile
    virtual bool OnTap(MonsterCollectionItem& item) { return false; }  // true: the collection ignores the tap
    virtual bool OnUse(MonsterCollectionItem& item) { return false; }  // the same for the selecter's button "Use"
    virtual bool MayJoin(const MonsterCollectionItem& item) const { return false; }  // true: can be dragged to the team
    virtual void OnLockChanged() {}  // a creature was locked or unlocked, or has joined the collection
    virtual void OnEnhance(MonsterCollectionItem& item) {}          // a tile is about to open State::Enhance
    virtual bool SetMonster(int muid, int place) { return false; }  // into the guest's team; muid -1 empties the place
    virtual const ContentTBChallengeData* Challenge() const { return nullptr; }  // null if there is no draft
    virtual void OnCarrying(bool carried) {}                                     // a creature was picked up or dropped
    virtual bool OnBack() { return false; }  // true: the guest has handled the button "back"
};

}  // namespace game
