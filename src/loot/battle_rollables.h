#pragma once
// Loot whose amount or kind depends on the battle that the player has won: its rating, or the creatures in it. The
// caller has to pass the battle to the roll (see RollArguments::valueData).

#include "content/tables/battle_table_entry.h"
#include "loot/reward_rollables.h"

namespace game {

// Tokens of the creature that the battle names for the chosen difficulty.
class BattleDataMonsterTokenRollableObject final
    : public RollableKind<
          BattleDataMonsterTokenRollableObject,
          DataDrivenValueQuantityRollableObjectBase<std::optional<ContentPIDRollableResult>, BattleTableEntry>>,
      public IRewardConverter {
public:
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        return TokenReward(Value(), source, sourceData);
    }
    DESCRIBE(BattleDataMonsterTokenRollableObject, base(RollableObjectBase), base(IRollableObjectQuantity))

protected:
    std::optional<ContentPIDRollableResult> GetValueInternal(const BattleTableEntry& battle) const override;
};

// Tokens of a random creature of this rarity from the player's team.
class BattleDataTeamMonsterTokenRollableObject final
    : public RollableKind<
          BattleDataTeamMonsterTokenRollableObject,
          DataDrivenValueQuantityRollableObjectBase<std::optional<ContentPIDRollableResult>, BattleTableEntry>>,
      public IRewardConverter {
public:
    ContentRarity TokenRarity{};
    unsigned PID = 0;  // has no effect
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        return TokenReward(Value(), source, sourceData);
    }
    DESCRIBE(BattleDataTeamMonsterTokenRollableObject, base(RollableObjectBase), base(IRollableObjectQuantity),
             fields(TokenRarity, PID))

protected:
    std::optional<ContentPIDRollableResult> GetValueInternal(const BattleTableEntry& battle) const override;
};

class BattleRatingSoftCurrencyRollableObject final
    : public RollableKind<BattleRatingSoftCurrencyRollableObject,
                          DataDrivenRollableObjectQuantityBase<BattleTableEntry>>,
      public IRewardConverter {
public:
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        return RolledReward(ZXObjectType::SoftCurrency, 0, CalculateQuantity(), source, sourceData);
    }
    DESCRIBE(BattleRatingSoftCurrencyRollableObject, base(RollableObjectBase), fields(QuantityMax, QuantityMultiplier))

protected:
    int CalculateQuantityInternal(const BattleTableEntry& battle) const override;
};

class BattleRatingHardCurrencyRollableObject final
    : public RollableKind<BattleRatingHardCurrencyRollableObject, DataDrivenValueRollableObject<int, BattleTableEntry>>,
      public IRewardConverter {
public:
    int MaxValue = 0;
    float ValueMultiplier = 1;
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        return RolledReward(ZXObjectType::HardCurrency, 0, Value(), source, sourceData);
    }
    DESCRIBE(BattleRatingHardCurrencyRollableObject, base(RollableObjectBase), fields(MaxValue, ValueMultiplier))

protected:
    int GetValueInternal(const BattleTableEntry& battle) const override;
};

class BattleRatingManaStoneRollableObject final
    : public RollableKind<BattleRatingManaStoneRollableObject, DataDrivenRollableObjectQuantityBase<BattleTableEntry>>,
      public IRewardConverter {
public:
    StoredPID PID;
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        return RolledReward(ZXObjectType::ManaStone, PID, CalculateQuantity(), source, sourceData);
    }
    DESCRIBE(BattleRatingManaStoneRollableObject, base(RollableObjectBase), fields(QuantityMax, QuantityMultiplier),
             stored(PID, "_PID"))

protected:
    int CalculateQuantityInternal(const BattleTableEntry& battle) const override;
};

// Several kinds of mana stones, those of the enemies' elements first. The battle's rating sets their total number.
class BattleRatingManaStonesRollableObject final
    : public RollableKind<BattleRatingManaStonesRollableObject,
                          DataDrivenValueRollableObject<std::vector<ContentPIDRollableResult>, BattleTableEntry>>,
      public IRewardListConverter {
public:
    int MinDrop = 0, MaxDrop = 0;                // how many kinds of stones
    float MinPercentage = 0, MaxPercentage = 0;  // each kind's share of the stones still left; the last gets the rest
    std::vector<StoredPID> ContentPIDs;          // kinds to draw from if the enemies have too few elements
    std::vector<RewardData> ToRewardList(RewardSourceType source, const std::string& sourceData) override;
    DESCRIBE(BattleRatingManaStonesRollableObject, base(RollableObjectBase),
             fields(MinDrop, MaxDrop, MinPercentage, MaxPercentage), stored(ContentPIDs, "_ContentPIDs"))

protected:
    std::vector<ContentPIDRollableResult> GetValueInternal(const BattleTableEntry& battle) const override;

private:
    std::vector<unsigned> ChooseStones(const BattleTableEntry& battle, size_t count) const;
};

// Returns what can drop in a battle under the present conditions. Of mana stones that depend on the enemies, this
// includes only the kinds that are certain to drop. Callers must leave out tokens that the battle no longer gives.
Rollables ForPreview(const RollableTable& table, const std::shared_ptr<BattleTableEntry>& battle);

}  // namespace game
