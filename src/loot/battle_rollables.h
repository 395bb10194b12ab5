#pragma once
// Loot whose amount or kind follows from the battle that was won: how strong it was, who fought in it. Whoever rolls
// tells the table the battle (see RollArguments::valueData).

#include "content/tables/battle_table_entry.h"
#include "loot/reward_rollables.h"

namespace game {

// Tokens of the creature that the battle offers at the chosen difficulty.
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

// Tokens of a creature of that rarity in the player's team.
class BattleDataTeamMonsterTokenRollableObject final
    : public RollableKind<
          BattleDataTeamMonsterTokenRollableObject,
          DataDrivenValueQuantityRollableObjectBase<std::optional<ContentPIDRollableResult>, BattleTableEntry>>,
      public IRewardConverter {
public:
    ContentRarity TokenRarity{};
    unsigned PID = 0;  // part of the files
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

// Several kinds of mana stones, above all those of the enemies' elements, which share out what the battle is worth.
class BattleRatingManaStonesRollableObject final
    : public RollableKind<BattleRatingManaStonesRollableObject,
                          DataDrivenValueRollableObject<std::vector<ContentPIDRollableResult>, BattleTableEntry>>,
      public IRewardListConverter {
public:
    int MinDrop = 0, MaxDrop = 0;                // how many kinds
    float MinPercentage = 0, MaxPercentage = 0;  // of what is left, for each but the last
    std::vector<StoredPID> ContentPIDs;          // the kinds that can fill up the rest
    std::vector<RewardData> ToRewardList(RewardSourceType source, const std::string& sourceData) override;
    DESCRIBE(BattleRatingManaStonesRollableObject, base(RollableObjectBase),
             fields(MinDrop, MaxDrop, MinPercentage, MaxPercentage), stored(ContentPIDs, "_ContentPIDs"))

protected:
    std::vector<ContentPIDRollableResult> GetValueInternal(const BattleTableEntry& battle) const override;

private:
    std::vector<unsigned> ChooseStones(const BattleTableEntry& battle, size_t count) const;
};

// All that can drop after this battle, to be promised beforehand: nothing whose conditions don't hold now, and only
// stones that come every time.
Rollables ForPreview(const RollableTable& table, const std::shared_ptr<BattleTableEntry>& battle);
// What makes its draws different today, or at this battle: ids of texts.
std::vector<std::string> ReasonsFor(const RollableTable& table, const std::shared_ptr<BattleTableEntry>& battle);

}  // namespace game
