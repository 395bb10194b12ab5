#pragma once
// Describes one type of player records, for code that handles all types alike.

#include "core/record/serialisable_data_list.h"

namespace game {

// What loading records of type T returns: the player's only record, or the list of all of them.
template <class T>
using Stored = std::conditional_t<std::derived_from<T, IListDataObject>, SerialisableDataList<T>, T>;

// Creates a record for the server. Screens that observe this type aren't notified: they show the client's copy.
template <class T>
std::shared_ptr<T> NewRecord() {
    const QuietRecords quiet;
    return std::make_shared<T>();
}

struct RecordType {
    std::string_view name;  // "UserKeyData"
    std::shared_ptr<void> (*make)();
    std::shared_ptr<void> (*read)(std::string_view json);  // returns null if any part can't be read
    std::string (*write)(const void* data);

    // Null unless the player has a list of these records.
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
