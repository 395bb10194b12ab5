#pragma once
// A list in the form that messages and files contain: {"DataList":[...]}. Records are held by pointer.

#include <algorithm>

#include "core/record/data_object.h"
#include "engine/base/contains.h"

namespace game {

template <class T>
class SerialisableDataList : public IRootDataObject {
public:
    using Item = std::conditional_t<DataRecord<T>, std::shared_ptr<T>, T>;

    SerialisableDataList() = default;
    explicit SerialisableDataList(std::vector<Item> list) : DataList(std::move(list)) {}

    // These functions mark added records as changed, so that the next save writes them.
    void Add(Item item) {
        if constexpr (DataRecord<T>) item->SetDirty();
        DataList.push_back(std::move(item));
    }
    void AddRange(const std::vector<Item>& items) {
        for (const Item& item : items) Add(item);
    }
    int AddUnique(Item item) {  // returns the new count
        if constexpr (DataRecord<T>) item->SetDirty();
        if (!engine::Contains(DataList, item)) DataList.push_back(std::move(item));
        return int(DataList.size());
    }

    std::vector<Item> DataList;

    DESCRIBE(SerialisableDataList, fields(DataList))
};

}  // namespace game
