#pragma once
// The conditions in the game's loot tables. Most of them say whether their object can drop. Some change its weight or
// its amount if they hold, and do nothing otherwise.

#include <limits>

#include "content/tables/battle_table_entry.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/feature_controller.h"
#include "loot/rollable_conditional.h"

namespace game {

// ---- Changes to an object if the condition holds ----

template <class Conditional>
class ChangesWeight : public Conditional {
public:
    float DropWeight = 0;

protected:
    void HandlePassedCondition(RollableObjectBase& rollable) const override { rollable.DropWeight = DropWeight; }
    void HandleFailedCondition(RollableObjectBase&) const override {}
};

template <class Conditional, int kDefault>
class AddsQuantity : public Conditional {
public:
    int QuantityAddition = kDefault;

protected:
    void HandlePassedCondition(RollableObjectBase& rollable) const override {
        if (auto* amount = dynamic_cast<IRollableObjectQuantity*>(&rollable)) {
            amount->SetQuantity(amount->Quantity() + QuantityAddition);
        } else if (auto* range = dynamic_cast<IRollableObjectQuantityRange*>(&rollable)) {
            range->QuantityMin += QuantityAddition;
            range->QuantityMax += QuantityAddition;
        }
    }
    void HandleFailedCondition(RollableObjectBase&) const override {}
};

template <class Conditional, int kDefault>
class SetsQuantity : public Conditional {
public:
    int Quantity = kDefault;

protected:
    void HandlePassedCondition(RollableObjectBase& rollable) const override {
        if (auto* amount = dynamic_cast<IRollableObjectQuantity*>(&rollable)) amount->SetQuantity(Quantity);
    }
    void HandleFailedCondition(RollableObjectBase&) const override {}
};

// ---- The battle ----

using BattleConditional = RollableConditionalExternalData<BattleTableEntry>;

// Holds if the player has chosen this difficulty.
class BattleTierRollableConditional : public BattleConditional {
public:
    BattleTier Difficulty{};
    DESCRIBE(BattleTierRollableConditional, base(RollableConditionalBase), fields(Difficulty))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override { return battle.UserSelectedTier() == Difficulty; }
};
class BattleTierRollableConditionalAddQuantity final : public AddsQuantity<BattleTierRollableConditional, 0> {
    DESCRIBE(BattleTierRollableConditionalAddQuantity, base(BattleTierRollableConditional), fields(QuantityAddition))
};
class BattleTierRollableConditionalModQuantity final : public SetsQuantity<BattleTierRollableConditional, 0> {
    DESCRIBE(BattleTierRollableConditionalModQuantity, base(BattleTierRollableConditional), fields(Quantity))
};
class BattleTierRollableWeightConditional final : public ChangesWeight<BattleTierRollableConditional> {
    DESCRIBE(BattleTierRollableWeightConditional, base(BattleTierRollableConditional), fields(DropWeight))
};

// Compares BattlePID with the number of the battle, in this order: GreaterThan holds for battles before BattlePID.
class BattlePIDRollableConditonal final : public BattleConditional {
public:
    int BattlePID = 0;
    ConditionalOperator Operator{};
    DESCRIBE(BattlePIDRollableConditonal, base(RollableConditionalBase), fields(BattlePID, Operator))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
};

class BattlePIDRangeRollableConditonal : public BattleConditional {
public:
    int BattlePIDMin = 0, BattlePIDMax = 0;
    DESCRIBE(BattlePIDRangeRollableConditonal, base(RollableConditionalBase), fields(BattlePIDMin, BattlePIDMax))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override {
        return BattlePIDMin <= battle.PID && battle.PID <= BattlePIDMax;
    }
};
class BattlePIDRangeRollableConditonalAddQuantity final : public AddsQuantity<BattlePIDRangeRollableConditonal, 1> {
    DESCRIBE(BattlePIDRangeRollableConditonalAddQuantity, base(BattlePIDRangeRollableConditonal),
             fields(QuantityAddition))
};
class BattlePIDRangeRollableConditonalQuantityModification final
    : public SetsQuantity<BattlePIDRangeRollableConditonal, 1> {
    DESCRIBE(BattlePIDRangeRollableConditonalQuantityModification, base(BattlePIDRangeRollableConditonal),
             fields(Quantity))
};

// Compares Rating with the rating of the battle, in this order: GreaterThan holds for weaker battles.
class BattleRatingRollableConditional final : public BattleConditional {
public:
    int Rating = 0;
    ConditionalOperator Operator{};
    game::BattleTier BattleTier{};  // has no effect
    DESCRIBE(BattleRatingRollableConditional, base(RollableConditionalBase), fields(Rating, Operator, BattleTier))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
};

// Holds if the rating of the player's team is above, within or below the range that the battle is made for, as Level
// says. Never holds for WithinLower.
class BattleRatingLevelRollableConditonal : public BattleConditional {
public:
    BattleRatingLevel Level{};
    DESCRIBE(BattleRatingLevelRollableConditonal, base(RollableConditionalBase), fields(Level))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
};
class BattleRatingLevelRollableWeightConditonal final : public ChangesWeight<BattleRatingLevelRollableConditonal> {
    DESCRIBE(BattleRatingLevelRollableWeightConditonal, base(BattleRatingLevelRollableConditonal), fields(DropWeight))
};

// Holds if the battle gives tokens of a creature of this rarity. It then changes the weight, else excludes the object.
class BattleMonsterTokenRarityRollableConditionalModWeight final : public BattleConditional {
public:
    ContentRarity Rarity{};
    float DropWeight = 0;
    DESCRIBE(BattleMonsterTokenRarityRollableConditionalModWeight, base(RollableConditionalBase),
             fields(Rarity, DropWeight))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
    void HandlePassedCondition(RollableObjectBase& rollable) const override { rollable.DropWeight = DropWeight; }
};

class RarityInTeamRollableConditional final : public BattleConditional {
public:
    ContentRarity Rarity{};
    DESCRIBE(RarityInTeamRollableConditional, base(RollableConditionalBase), fields(Rarity))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
};
class RarityOfOpponentRollableConditional final : public BattleConditional {
public:
    ContentRarity Rarity{};
    DESCRIBE(RarityOfOpponentRollableConditional, base(RollableConditionalBase), fields(Rarity))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
};

// ---- The player ----

using PlayerConditional = RollableConditionalExternalData<UserData>;

// Holds if the player has won this battle of the main path at this difficulty.
class BattleCompleteRollableConditional final : public PlayerConditional {
public:
    int Node = 0;
    BattleTier Tier{};
    DESCRIBE(BattleCompleteRollableConditional, base(RollableConditionalBase), fields(Node, Tier))

protected:
    bool HoldsFor(const UserData& user) const override;
};

class FeatureUnlockedRollableConditional final : public PlayerConditional {
public:
    Feature UnlockedFeature{};
    DESCRIBE(FeatureUnlockedRollableConditional, base(RollableConditionalBase), fields(UnlockedFeature))

protected:
    bool HoldsFor(const UserData& user) const override;
};

// Holds if the player has room for another creature.
class MonstersHatchedLimitRollableConditional final : public PlayerConditional {
public:
    bool EnableAboveLimit = false;  // true: holds if there is no room
    DESCRIBE(MonstersHatchedLimitRollableConditional, base(RollableConditionalBase), fields(EnableAboveLimit))

protected:
    bool HoldsFor(const UserData& user) const override;
};

// Holds if the player has ever had a creature of this species, even if it has left.
class IsOwnedMonsterRollableConditonal final : public PlayerConditional {
public:
    unsigned TargetMonster = 0;
    DESCRIBE(IsOwnedMonsterRollableConditonal, base(RollableConditionalBase), fields(TargetMonster))

protected:
    bool HoldsFor(const UserData& user) const override;
};

class StarterMonsterRollableConditional final : public PlayerConditional {
public:
    unsigned PID = 0;
    DESCRIBE(StarterMonsterRollableConditional, base(RollableConditionalBase), fields(PID))

protected:
    bool HoldsFor(const UserData& user) const override;
};

class CohortRollableConditional final : public PlayerConditional {
public:
    std::string Cohort;  // "name/value"
    DESCRIBE(CohortRollableConditional, base(RollableConditionalBase), fields(Cohort))

protected:
    bool HoldsFor(const UserData& user) const override;
};

class HasSeasonalEventRollableConditional final : public PlayerConditional {
public:
    bool HasSeasonal = true;
    DESCRIBE(HasSeasonalEventRollableConditional, base(RollableConditionalBase), fields(HasSeasonal))

protected:
    bool HoldsFor(const UserData& user) const override;
};

class HasCurrencyAmountRollableConditional final : public RollableConditionalExternalData<UserCurrencyData> {
public:
    int Currency = 0;  // a ZXObjectType
    int MinCurrency = 0, MaxCurrency = std::numeric_limits<int>::max();
    DESCRIBE(HasCurrencyAmountRollableConditional, base(RollableConditionalBase),
             fields(Currency, MinCurrency, MaxCurrency))

protected:
    bool HoldsFor(const UserCurrencyData& purse) const override;
};

// ---- The time ----

class DateRangeRollableConditional final : public RollableConditionalBase {
public:
    std::string AvailableFrom, AvaliableEnd;  // dates; without one, there is no limit on that side
    DESCRIBE(DateRangeRollableConditional, base(RollableConditionalBase), fields(AvailableFrom, AvaliableEnd))

protected:
    std::optional<bool> Holds(const RollableObjectBase&) const override;
};

class DayOfWeekRollableConditonal final : public RollableConditionalBase {
public:
    DayOfWeek Day{};
    DESCRIBE(DayOfWeekRollableConditonal, base(RollableConditionalBase), fields(Day))

protected:
    std::optional<bool> Holds(const RollableObjectBase&) const override;
};

}  // namespace game
