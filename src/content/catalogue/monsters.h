#pragma once
// The species of creatures, and records that refer to them: the people who talk in conversations, tokens to summon a
// creature, and the creatures on the banner of the hatcheries.

#include "content/catalogue/content_data_object.h"
#include "engine/core/life.h"

namespace engine {
class Object;
}

namespace game {

class ContentMonsterData : public ContentDataObject {
public:
    enum class Location { Cavern, CavernBonus, Gacha, Draft };

    std::string MonsterID;
    int MonsterNum = 0;  // its place in the encyclopedia
    int FamilyIndex = 0;
    std::string ElementType, CategoryType, Profile;  // its element, category and class
    std::string MonsterGrade;                        // subtracted from MonsterRarityData::SkinLookup to find its skin
    bool IsBoss = false;
    bool IsConsumable = false;
    bool IsExcludedFromSeededMonster = false;  // SpeciesFor() never picks it

    // ---- In battle ----
    std::string SpecialID, AbilityID;
    int SpecialRequired = 0;  // charge needed for the special
    float AllySpecialMultiplier = 1, OpponentSpecialMultiplier = 1, SpecialDurationMultiplier = 1;
    float HealthPercentageSpecialTrigger = 0.4f;
    int ProtagonistDamage = 0;
    // How well the computer plays with it on the board, unless the battle or the arena's league says otherwise, and how
    // well it switches creatures (-1: as the battle says). AISpecialLevelOverride has no effect.
    int AICollectionLevel = 0, AITaggingLevelOverride = -1, AISpecialLevelOverride = -1;

    // ---- Growth ----
    float BaseRequiredXP = 0;
    int RatingTweak = 0;
    // Factors that turn its rating into attack, health and ability. AbilityTweak has no effect.
    float AtkSplit = 0, HealthSplit = 0, AbilitySplit = 0, AbilityTweak = 0;

    // ---- Looks and sounds ----
    std::string Body;           // a description in a few words (bodies/plain.h), used until it has a painting
    float InfoScale = 1;        // scale of its model outside battles
    int VariantParentPID = -1;  // PID of a creature whose sounds it shares; -1: none
    std::string SFXRootOverride, SFXMaterial;

    // ---- Where players find it ----
    std::string AdditionalLocations;     // text ids, separated by bars
    mutable std::string ObtainedFrom;    // "Cavern|2|Gacha|4711|": each place as a Location, and a chapter or PID
    mutable std::string LocationString;  // the same in words, for the player
    void ProcessLocationString() const;

    // ---- Derived from the names above ----
    game::ElementType Element = game::ElementType::None;
    MonsterCategory Category = MonsterCategory::None;
    MonsterClass Class = MonsterClass::Invalid;
    game::MonsterGrade BaseGrade = game::MonsterGrade::D;

    DESCRIBE(ContentMonsterData, base(ContentDataObject),
             fields(MonsterID, MonsterNum, FamilyIndex, VariantParentPID, SFXRootOverride, SFXMaterial, MonsterGrade,
                    ElementType, CategoryType, SpecialRequired, SpecialID, AbilityID, AllySpecialMultiplier,
                    OpponentSpecialMultiplier, SpecialDurationMultiplier, BaseRequiredXP, IsConsumable,
                    AICollectionLevel, AITaggingLevelOverride, AISpecialLevelOverride, ProtagonistDamage, InfoScale,
                    HealthPercentageSpecialTrigger, AdditionalLocations, ObtainedFrom, Profile, IsBoss,
                    IsExcludedFromSeededMonster, RatingTweak, AtkSplit, HealthSplit, AbilitySplit, AbilityTweak, Body))

protected:
    void OnPreProcess() override;
};
DESCRIBE_ENUM(ContentMonsterData::Location, Cavern, CavernBonus, Gacha, Draft)

// A character who talks in conversations.
class ContentCharacterData : public ContentDataObject {
public:
    std::string Color = "0xFFFFFF";  // colour of the frame around the name or, in battles, the portrait
    std::string InterfaceID;
    std::string AssociatedPID;    // PID of the creature that it is, or the house that it leads
    unsigned _AssociatedPID = 0;  // ~0: none
    mutable engine::Ref<engine::Object> PrefabToInstantiate;  // its template, loaded while a conversation uses it

    DESCRIBE(ContentCharacterData, base(ContentDataObject), fields(Color, AssociatedPID, InterfaceID))

protected:
    void OnPreProcess() override;
};

// A creature on the banner above the hatcheries.
class ContentPromoMonsterData : public ContentDataObject {
public:
    std::vector<unsigned> LinkedGachas;  // the hatcheries where it can hatch
    unsigned PromoMonsterPID = 0;
    double OnScreenTime = 0;  // seconds
    std::string PromoDescription;
    MonsterGrade DisplayGrade{};

    DESCRIBE(ContentPromoMonsterData, base(ContentDataObject),
             fields(LinkedGachas, PromoMonsterPID, OnScreenTime, PromoDescription, DisplayGrade))
};

// Picks a species of this rarity, always the same for the same seed. Returns ~0 if there is none.
unsigned SpeciesFor(ContentRarity rarity, int seed);

// Tokens for creatures of one rarity.
class ContentTokensData : public ContentDataObject {
public:
    int TokenRequiredToSummon = 0;
    // The most that each battle gives in total, by difficulty.
    int NormalModeTokensCount = 0, HardModeTokensCount = 0, ExtremeModeTokensCount = 0;
    std::string Rarity;
    ContentRarity RarityEnum = ContentRarity::Invalid;
    float DropChancePerNode = 0;  // has no effect
    std::string SummonTableID;    // the loot table of the creatures that wild tokens summon

    DESCRIBE(ContentTokensData, base(ContentDataObject), after_read(OnAfterDeserialize),
             fields(TokenRequiredToSummon, NormalModeTokensCount, HardModeTokensCount, ExtremeModeTokensCount, Rarity,
                    DropChancePerNode, SummonTableID))

private:
    void OnAfterDeserialize() { RarityEnum = engine::ParseEnum(Rarity, ContentRarity::Invalid); }
};

}  // namespace game
