#pragma once
// The basic kinds of objects in loot tables: values, amounts of items, references to other tables, blanks, and objects
// that depend on data from the caller of the roll. Many rewards in reward_rollables.h and battle_rollables.h derive
// from them.

#include "engine/base/text.h"
#include "engine/data/codec.h"
#include "loot/rollable_object.h"
#include "loot/rollable_table_group.h"

namespace game {

class RollableTable;

// ---- Values ----

class IntegerRollableObject final : public RollableKind<IntegerRollableObject> {
public:
    int Value = 0;
    DESCRIBE(IntegerRollableObject, full_name("Stellmoor.Core.RollableTables.IntegerRollableObject"),
             base(RollableObjectBase), fields(Value))
};

class StringRollableObject : public RollableKind<StringRollableObject> {
public:
    std::string Value;
    DESCRIBE(StringRollableObject, full_name("Stellmoor.Core.RollableTables.StringRollableObject"),
             base(RollableObjectBase), fields(Value))
};

class IntegerRangeRollableObject final : public RollableKind<IntegerRangeRollableObject> {
public:
    int MinValue = 0, MaxValue = 0;
    int GetValueInRange() const { return DrawBetween(MinValue, MaxValue); }
    int GetValueInRange(engine::Random& rng) const { return rng.Next(MinValue, MaxValue); }  // MaxValue excluded
    DESCRIBE(IntegerRangeRollableObject, full_name("Stellmoor.Core.RollableTables.IntegerRangeRollableObject"),
             base(RollableObjectBase), fields(MinValue, MaxValue))
};

// A blank: drawing it gives nothing.
class NullRollableObject final : public RollableKind<NullRollableObject> {
public:
    NullRollableObject() { TreatAsNullValue = true; }
    DESCRIBE(NullRollableObject, full_name("Stellmoor.Core.RollableTables.NullRollableObject"),
             base(RollableObjectBase))
};

// Refers to another table of the same manager, which is rolled if this object drops.
class TableReferenceRollableObject final : public RollableKind<TableReferenceRollableObject, StringRollableObject> {
public:
    int RollCount = 0;
    std::shared_ptr<RollableTable> Table;  // the table that Value names; null while it isn't loaded
    DESCRIBE(TableReferenceRollableObject, full_name("Stellmoor.Core.RollableTables.TableReferenceRollableObject"),
             base(StringRollableObject), fields(RollCount))
};

// Names the template of the chest in which the other rewards are shown.
class ChestReferenceRollableObject final : public RollableKind<ChestReferenceRollableObject, StringRollableObject> {
    DESCRIBE(ChestReferenceRollableObject, base(StringRollableObject))
};

// ---- Items from the catalogue ----

// An id that is stored as a text in the files.
struct StoredPID {
    unsigned value = 0;
    operator unsigned() const { return value; }
};

struct ContentPIDRollableResult {
    unsigned PID = 0;
    int Quantity = 0;
};

class ContentPIDRollableObject : public RollableObjectBase, public IRollableObjectQuantity {
public:
    ContentPIDRollableObject() { quantity_ = 1; }
    StoredPID PID;
    ContentPIDRollableResult Value() const;
    DESCRIBE(ContentPIDRollableObject, base(RollableObjectBase), base(IRollableObjectQuantity), stored(PID, "_PID"))
};

class ContentPIDRangeRollableObject : public RollableObjectBase, public IRollableObjectQuantityRange {
public:
    StoredPID PID;
    int GetValueInRange() const override;
    DESCRIBE(ContentPIDRangeRollableObject, base(RollableObjectBase), base(IRollableObjectQuantityRange),
             stored(PID, "_PID"))
};

// ---- Objects that depend on data from the caller of the roll ----

template <class T>
class DataDrivenRollableObjectBase : public RollableObjectBase {
protected:
    // Returns null and logs an error if the caller of the roll hasn't set the data.
    std::shared_ptr<const T> GetExternalData() const {
        const auto group = OwningGroup ? OwningGroup : RollableTableGroup::CurrentGroup();
        return group ? group->template GetValueData<T>() : RollableTableGroup().GetValueData<T>();
    }
};

// Value() is computed at each call. If the data is missing, it is 0 or empty.
template <class TValue, class T>
class DataDrivenValueRollableObject : public DataDrivenRollableObjectBase<T> {
public:
    TValue Value() const {
        const std::shared_ptr<const T> data = this->GetExternalData();
        return data ? GetValueInternal(*data) : TValue();
    }

protected:
    virtual TValue GetValueInternal(const T& data) const = 0;
};

template <class TValue, class T>
class DataDrivenValueQuantityRollableObjectBase : public DataDrivenValueRollableObject<TValue, T>,
                                                  public IRollableObjectQuantity {
public:
    int Quantity() const override { return EffectiveQuantity(quantity_, QuantityMultiplier, QuantityMax); }
};

template <class T>
class DataDrivenRollableObjectQuantityBase : public DataDrivenRollableObjectBase<T> {
public:
    int QuantityMax = 0;
    float QuantityMultiplier = 0;
    int CalculateQuantity() const {
        const std::shared_ptr<const T> data = this->GetExternalData();
        return data ? CalculateQuantityInternal(*data) : 0;
    }

protected:
    virtual int CalculateQuantityInternal(const T& data) const = 0;
};

}  // namespace game

template <>
struct engine::Codec<game::StoredPID> {
    static void Read(game::StoredPID& pid, Reader& in) { Codec<unsigned>::Read(pid.value, in); }
    static void Write(const game::StoredPID& pid, Writer& out) { out.Put(std::string_view(ToText(pid.value))); }
};
