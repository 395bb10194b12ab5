#pragma once
// The items that players can own: runes, mana stones, items for battles, boosters, eggs, tickets, and nests for eggs.

#include "content/catalogue/content_data_object.h"
#include "loot/reward_container.h"

namespace game {

enum class EffectType;
enum class SoundEvent;

DESCRIBED_ENUM(RuneType, Invalid, Health, Power, Class, RuneSpecialCharge, RuneHealingSpawn, RuneSpecialEffect,
               RuneElementSpawn, All)

// A rune makes the creature that wears it stronger. The rarity of a rune is its level.
class ContentRuneData : public ContentDataObject {
public:
    ContentRuneData();

    std::string Type, Affinty;  // its RuneType, and the category of creatures that it suits
    std::string InterfaceDescription;
    std::string EffectName;
    bool AddEffectAtCombatStart = false;
    std::string RemovalCostType;
    int RemovalCostValue = 0;

    RuneType _Type = RuneType::All;
    MonsterCategory _Affinty = MonsterCategory::Beast;
    EffectType _EffectType;
    int _RemovalCostType = 0;  // a ZXObjectType

    static unsigned GetRunePID(RuneType type, ContentRarity rarity);  // 0 if there is none

    // Returns how strong the rune is, and how much is added to that for creatures of the category that it suits.
    void GetEffectInfo(int& value, int& affinityValue, bool& isPercentage) const;

    DESCRIBE(ContentRuneData, base(ContentDataObject),
             fields(Type, Affinty, InterfaceDescription, AddEffectAtCombatStart, RemovalCostType, RemovalCostValue,
                    EffectName))

protected:
    void OnPreProcess() override;
};

// Food that raises the level of creatures. Each kind suits one element, or all of them.
class ContentManaStoneData : public ContentDataObject {
public:
    std::string Type;
    ElementType _Type = ElementType::All;

    static unsigned GetManaStonePID(ElementType type);  // 0 if there is none

    DESCRIBE(ContentManaStoneData, base(ContentDataObject), fields(Type))

protected:
    void OnPreProcess() override;
};

// An item that is used up in battle.
class ContentConsumableData : public ContentDataObject {
public:
    ContentConsumableData();

    std::string AssociatedCombatEffect;
    std::string InterfaceLabel, InterfaceDescription;
    std::string ActivationTextTop, ActivationTextBottom;  // on the banner that appears when it is used
    std::string ActivationSFX;
    bool IsPurchasable = true;

    EffectType CombatEffect;
    SoundEvent ActivationSFXEvent{};

    DESCRIBE(ContentConsumableData, base(ContentDataObject),
             fields(AssociatedCombatEffect, InterfaceLabel, InterfaceDescription, ActivationTextTop,
                    ActivationTextBottom, ActivationSFX, IsPurchasable))

protected:
    void OnPreProcess() override;
};

// Gives a bonus for a while after it is activated.
class ContentBoosterData : public ContentDataObject {
public:
    BoosterType Type = BoosterType::None;
    double TimeInSeconds = 0;
    float EffectValue = 0;
    bool Purchasable = false;
    int CostType = 0;  // a ZXObjectType
    int CostValue = 0;

    DESCRIBE(ContentBoosterData, base(ContentDataObject),
             fields(Type, TimeInSeconds, EffectValue, Purchasable, CostType, CostValue))
};

// ---- Eggs and tickets ----

DESCRIBED_ENUM(SubCurrencyType, Consumable, Manastone, Rune, Egg, GachaTicket, MAX)

class ContentSubCurrencyData : public ContentDataObject {
public:
    struct EggSellData {
        int Soft = 0;  // coins that the player gets for the egg
        bool CanBeSold = true, ShowWarning = false;
        DESCRIBE(ContentSubCurrencyData::EggSellData, fields(Soft, CanBeSold, ShowWarning))
    };
    struct EggData {
        RewardContainer Reward;     // what hatches
        double IncubationTime = 0;  // seconds
        EggSellData SellData;
        DESCRIBE(ContentSubCurrencyData::EggData, fields(Reward, IncubationTime, SellData))
    };
    struct GachaTicketData {
        std::string Tooltip;
        DESCRIBE(ContentSubCurrencyData::GachaTicketData, fields(Tooltip))
    };

    game::SubCurrencyType SubCurrencyType{};
    std::string IconID;
    std::string InterfaceNameShort;
    EggData eggData;
    GachaTicketData gachaTicketData;

    DESCRIBE(ContentSubCurrencyData, base(ContentDataObject),
             fields(SubCurrencyType, IconID, eggData, gachaTicketData, InterfaceNameShort))
};

// The older tickets. No table contains them any more, but the player's records still count them.
class ContentGachaTicketData : public ContentDataObject {
public:
    static constexpr unsigned AnimalTicketTID = 3103153334, AccessoryTicketTID = 4045125288;

    std::string TicketType;
    int _TicketType = 0;  // TicketType as a ZXObjectType

    DESCRIBE(ContentGachaTicketData, base(ContentDataObject), fields(TicketType))

protected:
    void OnPreProcess() override;
};

// ---- Nests, generators and chests ----

// A nest: here an egg rests until it hatches.
class ContentIncubatorData : public ContentDataObject {
public:
    static constexpr unsigned PurchaseableTID = 201724845;
    static constexpr unsigned FirstTID = 849183381;  // every player has this one

    std::string Costs;
    std::vector<int> PurchaseCosts;  // for the first nest that the player buys, the second, and so on

    int GetCostValue(int optional = 0) const override;  // `optional`: how many the player has bought so far

    DESCRIBE(ContentIncubatorData, base(ContentDataObject), fields(Costs))

protected:
    void OnPreProcess() override;
};

// Takes some time to produce rewards, and begins again when the player has collected them.
class ContentGeneratorData : public ContentDataObject {
public:
    std::string RollTableName;
    double GenerationTimeSec = 0;
    DESCRIBE(ContentGeneratorData, base(ContentDataObject), fields(RollTableName, GenerationTimeSec))
};

// Several rewards in one chest.
class ContentSetData : public ContentDataObject {
public:
    std::string RollTable, ChestPrefab;
    DESCRIBE(ContentSetData, base(ContentDataObject), fields(RollTable, ChestPrefab))
};

class ContentTrophyData : public ContentDataObject {
    DESCRIBE(ContentTrophyData, base(ContentDataObject))
};

}  // namespace game
