#pragma once
// The loot tables behind most rewards: a roll draws from weighted objects and gives what it drew.

#include <memory>
#include <string>
#include <typeindex>

#include "engine/base/log.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"
#include "engine/base/random.h"
#include "loot/rollable_data.h"
#include "loot/rollable_object.h"

namespace game {

// Tables that come together. Their objects read here what the roll was told: one datum of each class.
class RollableTableGroup {
public:
    std::string GroupName;

    // Replaces the one of its class. Null is ignored.
    void SetConditionalData(std::shared_ptr<const IRollableConditionalData> data) { Set(conditional_data_, data); }
    void SetValueData(std::shared_ptr<const IRollableValueData> data) { Set(value_data_, data); }

    // Null, and an error in the log, when nobody has told it.
    template <class T>
    std::shared_ptr<const T> GetConditionalData() const {
        return Get<T>(conditional_data_, "Conditional");
    }
    template <class T>
    std::shared_ptr<const T> GetValueData() const {
        return Get<T>(value_data_, "Value");
    }

private:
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

    Data<IRollableConditionalData> conditional_data_;
    Data<IRollableValueData> value_data_;
};

class RollableTable {
public:
    virtual ~RollableTable() = default;

    std::string TableName;
    game::Rollables Rollables;
    std::shared_ptr<RollableTableGroup> OwningGroup;

    // All that always drops, then so many draws. Without a generator, chance is the shared one.
    virtual game::Rollables Roll(int rollCount, engine::Random* rng = nullptr, bool includeTableRollables = false) {
        NOT_BUILT("loot tables are not rolled");
        return {};
    }
    // All that can drop, tables inside this one included.
    virtual game::Rollables DropAll() const {
        NOT_BUILT("tables inside of loot tables");
        return Rollables;
    }
};

}  // namespace game
