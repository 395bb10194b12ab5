#pragma once
// One table of the catalogue: all records of a kind, in the order of their file. Records live as long as their table:
// until the game starts afresh, a pointer to one stays good.

#include <memory>
#include <string_view>

#include "content/catalogue/content_data_object.h"
#include "data/records/serialisable_data_list.h"
#include "engine/base/ordered_map.h"

namespace game {

class ContentTableBase {
public:
    virtual ~ContentTableBase() = default;

    bool IsLoaded = false;
    virtual std::vector<const ContentDataObject*> GetBaseDataList() const = 0;
    virtual const ContentDataObject* GetObject(unsigned pid) const = 0;  // null when there is none

    // Records made for the player's groups take the place of the usual ones; those for other groups are dropped.
    void ApplyCohortData();

protected:
    void Keep(std::unique_ptr<ContentDataObject> record);  // without showing it to anybody
    void File(std::unique_ptr<ContentDataObject> record);  // prepares it first
    void FinishLoading();

    virtual void Show(const ContentDataObject& record) = 0;  // in place of another one with its PID
    virtual void PostLoad() {}

private:
    struct ContentCohortWrapper {
        std::string CohortName;
        std::vector<const ContentDataObject*> Overrides;
    };
    engine::OrderedMap<unsigned, ContentCohortWrapper> CohortData;  // until it is known who plays
    std::vector<std::unique_ptr<ContentDataObject>> records_;       // also those that nobody sees
};

template <class T>
class ContentTable : public ContentTableBase {
public:
    using Contents = engine::OrderedMap<unsigned, const T*>;
    Contents ContentData;

    const T* GetObject(unsigned pid) const override {
        const T* const* record = ContentData.Find(pid);
        return record ? *record : nullptr;
    }
    std::vector<const ContentDataObject*> GetBaseDataList() const override {
        std::vector<const ContentDataObject*> records;
        for (const auto& [pid, record] : ContentData) records.push_back(record);
        return records;
    }

    // The files hold lists, as text or binary.
    void PopulateTableInternal(std::string_view json, std::string_view source) {
        auto list = engine::FromJson<SerialisableDataList<std::unique_ptr<T>>>(json, source);
        PopulateTableInternal(list ? std::move(list->DataList) : std::vector<std::unique_ptr<T>>());
    }
    void PopulateTableInternal(std::vector<std::unique_ptr<T>> records) {
        for (auto& record : records)
            if (record) File(std::move(record));
        FinishLoading();
    }

    // A record that stands in no file, for tests.
    T& Add(unsigned pid) {
        auto record = std::make_unique<T>();
        T& added = *record;
        added.PID = pid;
        ContentData[pid] = &added;
        Keep(std::move(record));
        return added;
    }

private:
    void Show(const ContentDataObject& record) override { ContentData[record.PID] = static_cast<const T*>(&record); }
};

}  // namespace game
