#pragma once
// What a player carries: stones, runes, things for battles, eggs and tickets, boosters, and places for eggs to rest.

#include "content/catalogue/content_data_object.h"
#include "loot/reward_container.h"

namespace game {

enum class EffectType;
enum class SoundEvent;

DESCRIBED_ENUM(RuneType, Invalid, Health, Power, Class, RuneSpecialCharge, RuneHealingSpawn, RuneSpecialEffect,
               RuneElementSpawn, All)

// Makes the creature that wears it better. Its rarity is its level.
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

    static unsigned GetRunePID(RuneType type, ContentRarity rarity);  // 0 when there is none

    // How strong it is, and how strong for the creatures that it suits.
    void GetEffectInfo(int& value, int& affinityValue, bool& isPercentage) const;

    DESCRIBE(ContentRuneData, base(ContentDataObject),
             fields(Type, Affinty, InterfaceDescription, AddEffectAtCombatStart, RemovalCostType, RemovalCostValue,
                    EffectName))

protected:
    void OnPreProcess() override;
};

// Food for the levels of creatures of one element.
class ContentManaStoneData : public ContentDataObject {
public:
    std::string Type;
    ElementType _Type = ElementType::All;

    static unsigned GetManaStonePID(ElementType type);  // 0 when there is none

    DESCRIBE(ContentManaStoneData, base(ContentDataObject), fields(Type))

protected:
    void OnPreProcess() override;
};

// Used up in battle.
class ContentConsumableData : public ContentDataObject {
public:
    ContentConsumableData();

    std::string AssociatedCombatEffect;
    std::string InterfaceLabel, InterfaceDescription;
    std::string ActivationTextTop, ActivationTextBottom;  // on the banner that shows its use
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

// Helps for a while once it is activated.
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
        int Soft = 0;  // coins for it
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

// The older tickets. Nothing sells them any more, but players may still have some.
class ContentGachaTicketData : public ContentDataObject {
public:
    static constexpr unsigned AnimalTicketTID = 3103153334, AccessoryTicketTID = 4045125288;

    std::string TicketType;
    int _TicketType = 0;  // the same as a ZXObjectType

    DESCRIBE(ContentGachaTicketData, base(ContentDataObject), fields(TicketType))

protected:
    void OnPreProcess() override;
};

// ---- Places and packs ----

// Where an egg rests until it hatches.
class ContentIncubatorData : public ContentDataObject {
public:
    static constexpr unsigned PurchaseableTID = 201724845;
    static constexpr unsigned FirstTID = 849183381;  // that everybody has

    std::string Costs;
    std::vector<int> PurchaseCosts;  // of the first one bought, the second, and so on

    int GetCostValue(int optional = 0) const override;  // of the one bought as the optional-th, from 0

    DESCRIBE(ContentIncubatorData, base(ContentDataObject), fields(Costs))

protected:
    void OnPreProcess() override;
};

// Makes something from time to time.
class ContentGeneratorData : public ContentDataObject {
public:
    std::string RollTableName;
    double GenerationTimeSec = 0;
    DESCRIBE(ContentGeneratorData, base(ContentDataObject), fields(RollTableName, GenerationTimeSec))
};

// Rewards that come together, in a chest.
class ContentSetData : public ContentDataObject {
public:
    std::string RollTable, ChestPrefab;
    DESCRIBE(ContentSetData, base(ContentDataObject), fields(RollTable, ChestPrefab))
};

class ContentTrophyData : public ContentDataObject {
    DESCRIBE(ContentTrophyData, base(ContentDataObject))
};

}  // namespace game
