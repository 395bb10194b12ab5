#pragma once
// One type of the player's records, for code that handles all of them alike.

#include "persistence/remote_data_saver.h"

namespace game {

// What comes when a type of records is loaded: the one that the player has, or the whole list of them.
template <class T>
using Stored = std::conditional_t<std::derived_from<T, IListDataObject>, SerialisableDataList<T>, T>;

struct RecordType {
    std::string_view name;  // "UserKeyData"
    std::shared_ptr<void> (*make)();
    std::shared_ptr<void> (*read)(std::string_view json);  // null when any of it can't be read
    std::string (*write)(const void* data);

    // Of lists only. Rows that can't be read are left out.
    std::shared_ptr<void> (*from_rows)(const engine::Json& rows) = nullptr;
    std::vector<IRootDataObject*> (*items)(const void* list) = nullptr;
    bool IsList() const { return items; }
};

template <class T>
const RecordType& RecordTypeOf() {
    using Data = Stored<T>;
    static const RecordType type = [] {
        RecordType type = {
            .name = engine::TypeOf<T>().Name(),
            .make = []() -> std::shared_ptr<void> { return std::make_shared<Data>(); },
            .read = [](std::string_view json) -> std::shared_ptr<void> {
                return RecordFromJson<Data>(json, engine::TypeOf<T>().Name());
            },
            .write = [](const void* data) { return engine::ToJson(*static_cast<const Data*>(data)); },
        };
        if constexpr (!std::is_same_v<Data, T>) {
            type.from_rows = [](const engine::Json& rows) -> std::shared_ptr<void> {
                return std::make_shared<Data>(RemoteDataSaver::ItemsFrom<T>(rows));
            };
            type.items = [](const void* list) {
                std::vector<IRootDataObject*> items;
                for (const auto& item : static_cast<const Data*>(list)->DataList) items.push_back(item.get());
                return items;
            };
        }
        return type;
    }();
    return type;
}

}  // namespace game
