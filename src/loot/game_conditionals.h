#pragma once
// The conditions that the game's loot tables use. The names of most say what they ask; some change the weight or the
// amount of their object when they hold, and leave it alone when they don't.

#include <limits>

#include "content/tables/battle_table_entry.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/feature_controller.h"
#include "loot/rollable_conditional.h"

namespace game {

// ---- What a condition that holds can do ----

template <class Conditional>
class ChangesWeight : public Conditional {
public:
    float DropWeight = 0;

protected:
    void HandlePassedCondition(RollableObjectBase& rollable) const override { rollable.DropWeight = DropWeight; }
    void HandleFailedCondition(RollableObjectBase&) const override {}
};

template <class Conditional, int kUsual>
class AddsQuantity : public Conditional {
public:
    int QuantityAddition = kUsual;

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

template <class Conditional, int kUsual>
class SetsQuantity : public Conditional {
public:
    int Quantity = kUsual;

protected:
    void HandlePassedCondition(RollableObjectBase& rollable) const override {
        if (auto* amount = dynamic_cast<IRollableObjectQuantity*>(&rollable)) amount->SetQuantity(Quantity);
    }
    void HandleFailedCondition(RollableObjectBase&) const override {}
};

// ---- The battle ----

using BattleConditional = RollableConditionalExternalData<BattleTableEntry>;

// The difficulty that was chosen.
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

// This number, compared with the battle's: GreaterThan holds for battles before it.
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

// This rating, compared with the battle's.
class BattleRatingRollableConditional final : public BattleConditional {
public:
    int Rating = 0;
    ConditionalOperator Operator{};
    game::BattleTier BattleTier{};  // part of the files
    DESCRIBE(BattleRatingRollableConditional, base(RollableConditionalBase), fields(Rating, Operator, BattleTier))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
};

// How the player's team compares with the battle.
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

// Where the charms of the player's season lie around. There are more of them then.
class CharmPlaceRollableConditional final : public AddsQuantity<BattleConditional, 2> {
public:
    DESCRIBE(CharmPlaceRollableConditional, base(RollableConditionalBase), fields(QuantityAddition))

protected:
    bool HoldsFor(const BattleTableEntry& battle) const override;
};

// The rarity of the creature whose tokens the battle gives. Takes the object out where it doesn't hold.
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

// A battle of the main road has been won.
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

// Whether there is room for another creature.
class MonstersHatchedLimitRollableConditional final : public PlayerConditional {
public:
    bool EnableAboveLimit = false;  // holds when there is none
    DESCRIBE(MonstersHatchedLimitRollableConditional, base(RollableConditionalBase), fields(EnableAboveLimit))

protected:
    bool HoldsFor(const UserData& user) const override;
};

// True for every species that the player has had, even if he gave the creature away.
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
    std::string AvailableFrom, AvaliableEnd;  // dates; without them there is no end on that side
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
