#pragma once
// Other screens that use the collection's grid for a while: teams for drafts, upgrades, donations, eggs. Whoever does
// so gives the MonsterCollectionSystem a guest, and takes it back when he leaves.

#include <memory>

#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_collection_item.h"

namespace game {

class ContentTBChallengeData;

class ICollectionGuest {
public:
    virtual ~ICollectionGuest() = default;

    // What the filter bar says, for a guest who sorts his lists himself. Null: they follow the collection's.
    struct ListOrder {
        Sorting CurrentSorting = Sorting::Rating;
        SortingOrder CurrentSortingOrder = SortingOrder::Descending;
        std::uint64_t ExclusionFilterBits = 0;
    };
    virtual ListOrder* Order() { return nullptr; }
    virtual void UpdateFilteredList() {}  // that has changed

    virtual std::shared_ptr<MonsterData> GetMonster(MonsterCollectionItem::DataSource source, int index) = 0;
    virtual void UpdateSelected(MonsterCollectionItem& item) {}        // its marks
    virtual bool OnTap(MonsterCollectionItem& item) { return false; }  // true: that was all
    virtual bool OnUse(MonsterCollectionItem& item) { return false; }
    virtual bool MayJoin(const MonsterCollectionItem& item) const { return false; }  // its own team
    virtual void OnLockChanged() {}  // the player has locked one of the creatures, or unlocked it
    virtual void OnEnhance(MonsterCollectionItem& item) {}                       // before the player goes there
    virtual bool SetMonster(int muid, int place) { return false; }               // into its own team
    virtual const ContentTBChallengeData* Challenge() const { return nullptr; }  // a draft's
    virtual void OnCarrying(bool carried) {}  // a creature; its own buttons are in the way then
    virtual bool OnBack() { return false; }   // true: there was something to go back to in it
};

}  // namespace game
