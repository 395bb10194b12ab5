#pragma once
// The catalogue of the game: all that can be met, owned, won or bought has a record, one table for each type. Records
// are found by their product id, the PID.
//
//   const ContentGachaData* well = ContentLayer::GetDataObject<ContentGachaData>(pid);

#include <memory>
#include <vector>

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace game {

class ContentDataObject {
public:
    virtual ~ContentDataObject() = default;
    unsigned PID = 0;
    DESCRIBE(ContentDataObject, fields(PID))
};

class ContentTableBase {
public:
    virtual ~ContentTableBase() = default;
    bool IsLoaded = true;
    virtual const ContentDataObject* GetObject(unsigned pid) const = 0;  // null when there is none
};

template <class T>
class ContentTable final : public ContentTableBase {
public:
    using Contents = engine::OrderedMap<unsigned, std::shared_ptr<T>>;
    Contents ContentData;  // in the order of the file

    T& Add(unsigned pid) {
        auto& record = ContentData[pid] = std::make_shared<T>();
        record->PID = pid;
        return *record;
    }
    const T* GetObject(unsigned pid) const override {
        const auto* record = ContentData.Find(pid);
        return record ? record->get() : nullptr;
    }
};

class ContentLayer final : public MonoSingleton<ContentLayer> {
public:
    // Null when there is no content yet, or no such table.
    template <class T>
    static ContentTable<T>* GetTable() {
        NOT_BUILT("the tables of the content are empty");
        if (!Instance()) return nullptr;
        auto& tables = Instance()->ContentTables;
        for (const auto& table : tables)
            if (auto* found = dynamic_cast<ContentTable<T>*>(table.get())) return found;
        return static_cast<ContentTable<T>*>(tables.emplace_back(std::make_unique<ContentTable<T>>()).get());
    }
    template <class T>
    static const ContentTable<T>::Contents& GetTableContents() {
        static const typename ContentTable<T>::Contents nothing;
        const ContentTable<T>* table = GetTable<T>();
        return table ? table->ContentData : nothing;
    }

    // Null when there is no such record. The second form asks all tables.
    template <class T>
    static const T* GetDataObject(unsigned pid) {
        const ContentTable<T>* table = GetTable<T>();
        return table ? table->GetObject(pid) : nullptr;
    }
    static const ContentDataObject* GetDataObject(unsigned pid) {
        if (IsNull()) return nullptr;
        for (const auto& table : Instance()->ContentTables)
            if (const ContentDataObject* record = table->GetObject(pid)) return record;
        return nullptr;
    }

    // The values that the player's groups have instead of the usual ones.
    engine::Routine ApplyCohortData() { co_return; }

    DESCRIBE(ContentLayer)

private:
    std::vector<std::unique_ptr<ContentTableBase>> ContentTables;
};

}  // namespace game
