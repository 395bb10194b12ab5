#pragma once
// A group of loot tables. Before a roll, callers can give the group data for the objects and conditions of its tables,
// at most one instance of each class of data. This data stays until a caller replaces or clears it.

#include <algorithm>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "content/types/rollable_data.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace game {

class RollableTableGroup {
public:
    std::string GroupName;
    std::vector<std::string> TableFiles;
    bool LoadOnStart = false;

    // The group of the table that was rolled or searched last; null if it no longer exists. Only a fallback for objects
    // without a group of their own, and for their conditions.
    static std::shared_ptr<RollableTableGroup> CurrentGroup() { return current_.lock(); }
    static void SetCurrentGroup(const std::shared_ptr<RollableTableGroup>& group) {
        const bool is_same = !current_.owner_before(group) && !group.owner_before(current_);
        if (!is_same) current_ = group;
    }

    // Replaces earlier data of the same class. Null is ignored.
    void SetConditionalData(std::shared_ptr<const IRollableConditionalData> data) { Set(conditional_data_, data); }
    void SetValueData(std::shared_ptr<const IRollableValueData> data) { Set(value_data_, data); }
    void ClearConditionalData() { conditional_data_.Clear(); }
    void ClearValueData() { value_data_.Clear(); }

    // Returns null and logs an error if there is no data of this class.
    template <class T>
    std::shared_ptr<const T> GetConditionalData() const {
        return Get<T>(conditional_data_, "Conditional");
    }
    template <class T>
    std::shared_ptr<const T> GetValueData() const {
        return Get<T>(value_data_, "Value");
    }

    // The classes of data that the tables need. The game never sets them.
    void AddRequiredConditionalDataType(std::type_index type) { Require(RequiredConditionalDataTypes, type); }
    void AddRequiredValueDataType(std::type_index type) { Require(RequiredValueDataTypes, type); }
    void RemoveRequiredConditionalDataType(std::type_index type) { std::erase(RequiredConditionalDataTypes, type); }
    void RemoveRequiredValueDataType(std::type_index type) { std::erase(RequiredValueDataTypes, type); }
    void ClearRequiredConditionalDataTypes() { RequiredConditionalDataTypes.clear(); }
    void ClearRequiredValueDataTypes() { RequiredValueDataTypes.clear(); }
    std::vector<std::type_index> RequiredConditionalDataTypes, RequiredValueDataTypes;

    DESCRIBE(RollableTableGroup, full_name("Stellmoor.Core.RollableTables.RollableTableGroup"),
             fields(GroupName, TableFiles, LoadOnStart))

private:
    static void Require(std::vector<std::type_index>& types, std::type_index type) {
        if (!engine::Contains(types, type)) types.push_back(type);
    }

    template <class Base>
    using Data = engine::OrderedMap<std::type_index, std::shared_ptr<const Base>>;

    template <class Base>
    static void Set(Data<Base>& all, const std::shared_ptr<const Base>& data) {
        if (const Base* datum = data.get()) all[typeid(*datum)] = data;
    }
    template <class T, class Base>
    static std::shared_ptr<const T> Get(const Data<Base>& all, const char* kind) {
        if (const auto* data = all.Find(typeid(T))) return std::static_pointer_cast<const T>(*data);
        engine::LogError(std::string(kind) + " Data not found for type: " + std::string(engine::TypeOf<T>().Name()) +
                         "  data must be set before using tables that rely on it");
        return nullptr;
    }

    static inline std::weak_ptr<RollableTableGroup> current_;
    Data<IRollableConditionalData> conditional_data_;
    Data<IRollableValueData> value_data_;
};

}  // namespace game
