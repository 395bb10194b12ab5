#pragma once
// One type of the player's records, for code that handles all of them alike.

#include "core/record/serialisable_data_list.h"

namespace game {

// What comes when a type of records is loaded: the one that the player has, or the whole list of them.
template <class T>
using Stored = std::conditional_t<std::derived_from<T, IListDataObject>, SerialisableDataList<T>, T>;

// A new record of the server's. Screens that observe its type don't hear of it: they have their own.
template <class T>
std::shared_ptr<T> NewRecord() {
    const QuietRecords quiet;
    return std::make_shared<T>();
}

struct RecordType {
    std::string_view name;  // "UserKeyData"
    std::shared_ptr<void> (*make)();
    std::shared_ptr<void> (*read)(std::string_view json);  // null when any of it can't be read
    std::string (*write)(const void* data);

    // Of lists only.
    std::vector<IRootDataObject*> (*items)(const void* list) = nullptr;
    IRootDataObject& (*add_item)(void* list) = nullptr;
    void (*drop_last)(void* list) = nullptr;
    bool IsList() const { return items; }
};

template <class T>
const RecordType& RecordTypeOf() {
    using Data = Stored<T>;
    static const RecordType type = [] {
        RecordType type = {
            .name = engine::TypeOf<T>().Name(),
            .make = []() -> std::shared_ptr<void> { return NewRecord<Data>(); },
            .read = [](std::string_view json) -> std::shared_ptr<void> {
                const QuietRecords quiet;
                return RecordFromJson<Data>(json, engine::TypeOf<T>().Name());
            },
            .write = [](const void* data) { return engine::ToJson(*static_cast<const Data*>(data)); },
        };
        if constexpr (!std::is_same_v<Data, T>) {
            type.items = [](const void* list) {
                std::vector<IRootDataObject*> items;
                for (const auto& item : static_cast<const Data*>(list)->DataList) items.push_back(item.get());
                return items;
            };
            type.add_item = [](void* list) -> IRootDataObject& {
                return *static_cast<Data*>(list)->DataList.emplace_back(NewRecord<T>());
            };
            type.drop_last = [](void* list) { static_cast<Data*>(list)->DataList.pop_back(); };
        }
        return type;
    }();
    return type;
}

}  // namespace game
