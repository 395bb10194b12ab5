#pragma once
// The objects in a loot table. A roll returns copies, which keep a pointer to the roll's random generator, because some
// values are only drawn when the object becomes a reward: an amount between two limits, for example. So turn the
// results into rewards in their order, while the generator still exists.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/random.h"
#include "engine/core/event.h"
#include "engine/data/describe.h"

namespace game {

class RollableObjectBase;
class RollableTable;
class RollableTableGroup;
enum class RewardSourceType;
struct RewardData;

using Rollables = std::vector<std::shared_ptr<RollableObjectBase>>;

// A tag on an object, for code that shows or sells the object.
class RollableMetaDataBase {
public:
    virtual ~RollableMetaDataBase() = default;
    DESCRIBE(RollableMetaDataBase)
};

DESCRIBED_ENUM(ComparisonMode, Equal, Not)

// A condition of an object, which is checked at every roll. It can leave the object as it is, exclude it from the roll,
// make it a blank, or change its weight or amount. It only changes the roll's copy, never the object in the table.
class RollableConditionalBase {
public:
    virtual ~RollableConditionalBase() = default;

    game::ComparisonMode comparisonMode = game::ComparisonMode::Equal;  // Not: passes if the condition doesn't hold

    void CheckCondition(RollableObjectBase& rollable) const;

    DESCRIBE(RollableConditionalBase, fields(comparisonMode))

protected:
    // Empty if the data for the decision is missing. The object stays as it is then.
    virtual std::optional<bool> Holds(const RollableObjectBase& rollable) const = 0;
    virtual void HandlePassedCondition(RollableObjectBase& rollable) const {}
    virtual void HandleFailedCondition(RollableObjectBase& rollable) const;  // excludes the object, or makes it a blank
};

class RollableObjectBase {
public:
    virtual ~RollableObjectBase() = default;

    // The fields that every roll reads come first, so that they are close together in memory.
    float DropWeight = 1;
    bool Enabled = true;
    bool AlwaysDrop = false;            // in every roll, in addition to the draws
    bool IsUnique = false;              // drawn at most once in a roll
    bool NulledByConditionals = false;  // a failed condition makes the object a blank, instead of excluding it
    bool TreatAsNullValue = false;      // a blank: if it is drawn, there is no result
    std::vector<std::shared_ptr<RollableConditionalBase>> Conditionals;  // all are checked at every roll
    engine::Event<RollableTable&> PreRollEvent;  // raised before the conditions are checked; rolls remove the handlers

    std::vector<std::shared_ptr<RollableConditionalBase>> WeightConditionals;  // has no effect
    std::vector<std::shared_ptr<RollableMetaDataBase>> MetaDatas;
    float DropPercentage = 0;  // the chance in one draw, from the content builder; 1 is certain

    // ---- Set in the copies that a roll returns ----
    engine::Random* RNG = nullptr;                    // of the roll; null: the shared generator
    std::shared_ptr<RollableTableGroup> OwningGroup;  // of the table; has the data from the caller of the roll

    // The copy shares its conditions and tags with the original.
    virtual std::shared_ptr<RollableObjectBase> ToCopy() const = 0;

    void CheckConditionals();
    void Reset() { PreRollEvent.Clear(); }

    template <class T>
    const T* GetMeta() const {  // the first tag of this kind; null if there is none
        for (const auto& meta : MetaDatas)
            if (const auto* found = dynamic_cast<const T*>(meta.get())) return found;
        return nullptr;
    }

    DESCRIBE(RollableObjectBase, fields(DropWeight, Enabled, AlwaysDrop, IsUnique, NulledByConditionals, Conditionals,
                                        WeightConditionals, MetaDatas, DropPercentage))

protected:
    int DrawBetween(int least, int most) const;  // both ends included
};

// Implements ToCopy() for a kind of object:
//
//   class KeyRollableObject final : public RollableKind<KeyRollableObject, RollableObjectQuantityBase> { ... };
template <class Kind, class Base = RollableObjectBase>
class RollableKind : public Base {
public:
    std::shared_ptr<RollableObjectBase> ToCopy() const override {
        return std::make_shared<Kind>(static_cast<const Kind&>(*this));
    }
};

// ---- Amounts, which conditions can change ----

// Returns quantity * multiplier, rounded (halves to even), but at least 0, and at most `most` unless that is 0.
int EffectiveQuantity(int quantity, float multiplier, int most);

class IRollableObjectQuantity {
public:
    virtual ~IRollableObjectQuantity() = default;
    int QuantityMax = 0;
    float QuantityMultiplier = 1;
    virtual int Quantity() const { return quantity_; }
    void SetQuantity(int quantity) { quantity_ = quantity; }

    DESCRIBE(IRollableObjectQuantity, stored(quantity_, "Quantity"), fields(QuantityMax, QuantityMultiplier))

protected:
    int quantity_ = 0;
};

class IRollableObjectQuantityRange {
public:
    virtual ~IRollableObjectQuantityRange() = default;
    int QuantityMin = 0, QuantityMax = 0;
    float QuantityMultiplier = 1;
    virtual int GetValueInRange() const = 0;

    DESCRIBE(IRollableObjectQuantityRange, fields(QuantityMin, QuantityMax, QuantityMultiplier))
};

class RollableObjectQuantityBase : public RollableObjectBase, public IRollableObjectQuantity {
public:
    int Quantity() const override { return EffectiveQuantity(quantity_, QuantityMultiplier, QuantityMax); }
    DESCRIBE(RollableObjectQuantityBase, base(RollableObjectBase), base(IRollableObjectQuantity))
};

// ---- Objects that become rewards ----

class IRewardConverter {
public:
    virtual ~IRewardConverter() = default;
    virtual RewardData ToReward(RewardSourceType source, const std::string& sourceData) = 0;
};

class IRewardListConverter {
public:
    virtual ~IRewardListConverter() = default;
    virtual std::vector<RewardData> ToRewardList(RewardSourceType source, const std::string& sourceData) = 0;
};

}  // namespace game
