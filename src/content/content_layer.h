#pragma once
// The content of the game in tables: creatures, items, achievements, drafts ... each row with its PID.
//
//   const ContentMonsterData* species = ContentLayer::Instance()->GetDataObject<ContentMonsterData>(pid);

#include <memory>

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"

namespace game {

template <class T>
struct ContentTable {
    bool IsLoaded = true;
    engine::OrderedMap<unsigned, std::shared_ptr<T>> Contents;  // by PID, in the order of the table
};

class ContentLayer final : public MonoSingleton<ContentLayer> {
public:
    // Null when there is no content yet, or no such table.
    template <class T>
    static ContentTable<T>* GetTable() {
        NOT_BUILT("the tables of the content are empty");
        static ContentTable<T> table;
        return &table;
    }
    template <class T>
    const T* GetDataObject(unsigned pid) const {  // null when there is none
        const std::shared_ptr<T>* row = GetTable<T>()->Contents.Find(pid);
        return row ? row->get() : nullptr;
    }

    // The values that the player's groups have instead of the usual ones.
    engine::Routine ApplyCohortData() { co_return; }

    DESCRIBE(ContentLayer)
};

}  // namespace game
