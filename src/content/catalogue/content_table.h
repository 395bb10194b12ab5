#pragma once
// One table of the catalogue: all records of a kind, in the order of their file. Pointers to records stay valid until
// the game is reloaded.

#include <memory>
#include <string_view>
#include <typeinfo>

#include "content/catalogue/content_data_object.h"
#include "engine/base/ordered_map.h"

namespace game {

using ContentRecords = std::vector<std::unique_ptr<ContentDataObject>>;

class ContentTableBase {
public:
    virtual ~ContentTableBase() = default;

    bool IsLoaded = false;
    virtual std::vector<const ContentDataObject*> GetBaseDataList() const = 0;
    virtual const ContentDataObject* GetObject(unsigned pid) const = 0;  // null when there is none

    // Fills the table with the records of its file. Text files look like {"DataList":[...]}. `source` is for the log.
    void PopulateTableInternal(std::string_view json, std::string_view source);
    void PopulateTableInternal(ContentRecords records);

    // Replaces records with their variants for the player's groups. The other variants are never used.
    void ApplyCohortData();

protected:
    explicit ContentTableBase(const std::type_info& kind) : kind_(kind) {}

    // Lets look-ups find this record, in place of any other with the same PID.
    virtual void Show(const ContentDataObject& record) = 0;
    virtual void PostLoad() {}

    ContentRecords records_;  // owns all records, also variants that look-ups don't find

private:
    void Insert(std::unique_ptr<ContentDataObject> record);

    struct ContentCohortWrapper {
        std::string CohortName;
        std::vector<const ContentDataObject*> Overrides;
    };
    engine::OrderedMap<unsigned, ContentCohortWrapper> CohortData;  // variants, until the player's groups are known
    const std::type_info& kind_;
};

template <class T>
class ContentTable : public ContentTableBase {
public:
    ContentTable() : ContentTableBase(typeid(T)) {}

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

    // Adds a record that isn't in any file.
    T& Add(unsigned pid) {
        auto& record = static_cast<T&>(*records_.emplace_back(std::make_unique<T>()));
        record.PID = pid;
        Show(record);
        return record;
    }

private:
    void Show(const ContentDataObject& record) override { ContentData[record.PID] = static_cast<const T*>(&record); }
};

}  // namespace game
