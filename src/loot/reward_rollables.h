#pragma once
// The objects in the game's loot tables. Each class becomes one kind of reward. Those that depend on the battle are in
// battle_rollables.h.

#include "content/catalogue/reward_data.h"
#include "content/types/object_type.h"
#include "content/types/vocabulary.h"
#include "loot/rollable_kinds.h"

namespace game {

// Returns a reward of this kind (a ZXObjectType). `objectId` says which item it is, if there are several of the kind.
RewardData RolledReward(int kind, unsigned objectId, int quantity, RewardSourceType source,
                        const std::string& sourceData);

// ---- Currencies, and items that are counted like them ----

template <class Kind, int kType>
class CurrencyRollableObject : public RollableKind<Kind, RollableObjectQuantityBase>, public IRewardConverter {
public:
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        return RolledReward(kType, ObjectId(), this->Quantity(), source, sourceData);
    }

protected:
    virtual unsigned ObjectId() const { return 0; }
};

#define GAME_CURRENCY(Name, Kind)                                                \
    class Name final : public CurrencyRollableObject<Name, ZXObjectType::Kind> { \
        DESCRIBE(Name, base(RollableObjectQuantityBase))                         \
    };
GAME_CURRENCY(SoftCurrencyRollableObject, SoftCurrency)
GAME_CURRENCY(HardCurrencyRollableObject, HardCurrency)
GAME_CURRENCY(KeyRollableObject, Key)
GAME_CURRENCY(RaidTicketRollableObject, RaidTicket)
GAME_CURRENCY(FactionTokenRollableObject, FactionToken)
GAME_CURRENCY(SeasonalSummonCurrencyRollableObject, SeasonalSummon)
GAME_CURRENCY(SeasonalBoostCurrencyRollableObject, SeasonalBoost)
#undef GAME_CURRENCY

class EggRollableObject final : public CurrencyRollableObject<EggRollableObject, ZXObjectType::Egg> {
public:
    unsigned EggPID = 0;
    DESCRIBE(EggRollableObject, base(RollableObjectQuantityBase), fields(EggPID))

private:
    unsigned ObjectId() const override { return EggPID; }
};

class GachaTicketRollableObject final
    : public CurrencyRollableObject<GachaTicketRollableObject, ZXObjectType::NewGachaTicket> {
public:
    unsigned GachaTicketPID = 0;
    DESCRIBE(GachaTicketRollableObject, base(RollableObjectQuantityBase), fields(GachaTicketPID))

private:
    unsigned ObjectId() const override { return GachaTicketPID; }
};

// ---- Items ----

template <class Kind, int kType>
class ItemRollableObject : public RollableKind<Kind, ContentPIDRollableObject>, public IRewardConverter {
public:
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        const ContentPIDRollableResult item = this->Value();
        return RolledReward(kType, item.PID, item.Quantity, source, sourceData);
    }
};
template <class Kind, int kType>
class ItemRangeRollableObject : public RollableKind<Kind, ContentPIDRangeRollableObject>, public IRewardConverter {
public:
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override {
        return RolledReward(kType, this->PID, this->GetValueInRange(), source, sourceData);
    }
};

#define GAME_ITEM(Name, Kind)                                                \
    class Name final : public ItemRollableObject<Name, ZXObjectType::Kind> { \
        DESCRIBE(Name, base(ContentPIDRollableObject))                       \
    };
GAME_ITEM(ConsumableRollableObject, Consumable)
GAME_ITEM(ManaStoneRollableObject, ManaStone)
GAME_ITEM(RuneRollableObject, Rune)
GAME_ITEM(IncubatorRollableObject, Incubator)
GAME_ITEM(BoosterRollableObject, Booster)
GAME_ITEM(ArenaSeasonRollableObject, Booster)
GAME_ITEM(SeasonLeaderboardRollableObject, Booster)
GAME_ITEM(FreemiumPackRollableObject, SoftCurrency)
#undef GAME_ITEM

#define GAME_ITEM_RANGE(Name, Kind)                                               \
    class Name final : public ItemRangeRollableObject<Name, ZXObjectType::Kind> { \
        DESCRIBE(Name, base(ContentPIDRangeRollableObject))                       \
    };
GAME_ITEM_RANGE(ConsumableRangeRollableObject, Consumable)
GAME_ITEM_RANGE(ManaStoneRangeRollableObject, ManaStone)
GAME_ITEM_RANGE(RuneRangeRollableObject, Rune)
#undef GAME_ITEM_RANGE

// ---- Creatures, and their tokens ----

class MonsterRollableObject final : public RollableKind<MonsterRollableObject>, public IRewardConverter {
public:
    unsigned PID = 0;
    MonsterGrade Grade = MonsterGrade::D;
    int Level = 1;
    bool PlusVersion = false;  // a shiny one
    std::string BackgroundOverride;
    float BoostAttackPercentage = 0, BoostHealthPercentage = 0, BoostAbilityPercentage = 0;
    bool CheckedForEggConverison = false;  // has no effect

    // Puts the creature's record into the reward's meta data. For an unknown species, returns a reward of type Ignore.
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override;

    DESCRIBE(MonsterRollableObject, base(RollableObjectBase),
             fields(Grade, Level, PlusVersion, BackgroundOverride, PID, BoostAttackPercentage, BoostHealthPercentage,
                    BoostAbilityPercentage, CheckedForEggConverison))
};

class MonsterTokenRollableObject final : public RollableKind<MonsterTokenRollableObject>,
                                         public IRollableObjectQuantity,
                                         public IRewardConverter {
public:
    int PID = 0;  // of the species
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override;
    DESCRIBE(MonsterTokenRollableObject, base(RollableObjectBase), base(IRollableObjectQuantity), fields(PID))
};

// Wild tokens: enough of them summon a random creature of this rarity.
class WildcardMonsterTokenRollableObject final : public RollableKind<WildcardMonsterTokenRollableObject>,
                                                 public IRewardConverter {
public:
    int Quantity = 0;
    ContentRarity Rarity{};
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override;
    DESCRIBE(WildcardMonsterTokenRollableObject, base(RollableObjectBase), fields(Quantity, Rarity))
};

// Tokens of a random creature of this rarity. The creature is drawn when this object becomes a reward.
class RandomByRarityMonsterTokenRollableObject final : public RollableKind<RandomByRarityMonsterTokenRollableObject>,
                                                       public IRewardConverter {
public:
    int Quantity = 0;
    ContentRarity Rarity{};
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override;
    DESCRIBE(RandomByRarityMonsterTokenRollableObject, base(RollableObjectBase), fields(Quantity, Rarity))
};

// The seed for tokens of a creature of a certain rarity. The same seed always gives the same species, so that a notice
// on the notice board keeps its reward.
struct SeededRarityData final : IRollableValueData {
    int Seed = 0;
    DESCRIBE(SeededRarityData, fields(Seed))
};
class SeededRarityMonsterTokenRollableObject final
    : public RollableKind<
          SeededRarityMonsterTokenRollableObject,
          DataDrivenValueQuantityRollableObjectBase<std::optional<ContentPIDRollableResult>, SeededRarityData>>,
      public IRewardConverter {
public:
    ContentRarity Rarity{};
    RewardData ToReward(RewardSourceType source, const std::string& sourceData) override;
    DESCRIBE(SeededRarityMonsterTokenRollableObject, base(RollableObjectBase), base(IRollableObjectQuantity),
             fields(Rarity))

protected:
    std::optional<ContentPIDRollableResult> GetValueInternal(const SeededRarityData& data) const override;
};

// Returns the tokens as a reward, or a reward of the type Ignore if there are none.
RewardData TokenReward(const std::optional<ContentPIDRollableResult>& tokens, RewardSourceType source,
                       const std::string& sourceData);

}  // namespace game
