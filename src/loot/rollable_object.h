#pragma once
// What lies in a loot table. A roll works on copies and hands some of them out, each still knowing its generator: what
// is only drawn when it becomes a reward, like an amount between two bounds, goes on where the roll has stopped. So
// turn results into rewards in their order, and while the generator lives.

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

// A tag on an object, for whoever shows or sells it.
class RollableMetaDataBase {
public:
    virtual ~RollableMetaDataBase() = default;
    DESCRIBE(RollableMetaDataBase)
};

DESCRIBED_ENUM(ComparisonMode, Equal, Not)

// A condition of an object. At every roll it looks at the game, and then leaves the object alone, takes it out, makes
// it a blank, or changes its weight or amount. It gets the roll's copy, never the table's object.
class RollableConditionalBase {
public:
    virtual ~RollableConditionalBase() = default;

    game::ComparisonMode comparisonMode = game::ComparisonMode::Equal;  // Not: passes when it doesn't hold

    void CheckCondition(RollableObjectBase& rollable) const;

    DESCRIBE(RollableConditionalBase, fields(comparisonMode))

protected:
    // None when nobody can tell: then the object stays as it is.
    virtual std::optional<bool> Holds(const RollableObjectBase& rollable) const = 0;
    virtual void HandlePassedCondition(RollableObjectBase& rollable) const {}
    virtual void HandleFailedCondition(RollableObjectBase& rollable) const;  // out of the draw, or a blank
};

class RollableObjectBase {
public:
    virtual ~RollableObjectBase() = default;

    // What every roll looks at comes first, so that it lies close together.
    float DropWeight = 1;
    bool Enabled = true;
    bool AlwaysDrop = false;            // in every roll, beside what is drawn
    bool IsUnique = false;              // drawn at most once in a roll
    bool NulledByConditionals = false;  // a condition that fails makes it a blank, and doesn't take it out
    bool TreatAsNullValue = false;      // while it is rolled: drawn, it gives nothing
    std::vector<std::shared_ptr<RollableConditionalBase>> Conditionals;  // tried at every roll, all of them
    engine::Event<RollableTable&> PreRollEvent;                          // before that, for one roll

    std::vector<std::shared_ptr<RollableConditionalBase>> WeightConditionals;  // part of the files; no roll asks them
    std::vector<std::shared_ptr<RollableMetaDataBase>> MetaDatas;
    float DropPercentage = 0;  // what screens say: 1 is certain

    // ---- Of what was rolled ----
    engine::Random* RNG = nullptr;                    // of the roll; null: the shared chance
    std::shared_ptr<RollableTableGroup> OwningGroup;  // of its table: what the roll was told

    // With all that it shares: lists, conditions, tags.
    virtual std::shared_ptr<RollableObjectBase> ToCopy() const = 0;

    void CheckConditionals();
    void Reset() { PreRollEvent.Clear(); }

    template <class T>
    const T* GetMeta() const {  // the first of that kind; null when there is none
        for (const auto& meta : MetaDatas)
            if (const auto* found = dynamic_cast<const T*>(meta.get())) return found;
        return nullptr;
    }

    DESCRIBE(RollableObjectBase, fields(DropWeight, Enabled, AlwaysDrop, IsUnique, NulledByConditionals, Conditionals,
                                        WeightConditionals, MetaDatas, DropPercentage))

protected:
    int DrawBetween(int least, int most) const;  // both included
};

// Gives each kind of objects its copy:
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

// So many, times a factor, rounded (halves to even), and no more than the greatest amount, if there is one.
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

// ---- What becomes a reward ----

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
