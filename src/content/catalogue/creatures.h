#pragma once
// Creatures, by species, with what belongs to them: the people of the story, tokens to summon a creature, and the
// creatures on the banner of the hatcheries.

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
    std::string MonsterGrade;                        // with which it starts
    bool IsBoss = false;
    bool IsConsumable = false;
    bool IsExcludedFromSeededMonster = false;  // never picked by chance

    // ---- In battle ----
    std::string SpecialID, AbilityID;
    int SpecialRequired = 0;  // charge that the special takes
    float AllySpecialMultiplier = 1, OpponentSpecialMultiplier = 1, SpecialDurationMultiplier = 1;
    float HealthPercentageSpecialTrigger = 0.4f;
    int ProtagonistDamage = 0;
    // How well the computer plays it: on the board, changing creatures, with its special. -1: as it usually does.
    int AICollectionLevel = 0, AITaggingLevelOverride = -1, AISpecialLevelOverride = -1;

    // ---- Growth ----
    float BaseRequiredXP = 0;
    int RatingTweak = 0;
    float AtkSplit = 0, HealthSplit = 0, AbilitySplit = 0, AbilityTweak = 0;  // shares of its rating

    // ---- Looks and sounds ----
    std::string Body;           // in a few words (bodies/plain.h), until somebody paints it
    float InfoScale = 1;        // of its model
    int VariantParentPID = -1;  // the creature whose voice it has
    std::string SFXRootOverride, SFXMaterial;

    // ---- Where players find it ----
    std::string AdditionalLocations;     // text ids, with bars between them
    mutable std::string ObtainedFrom;    // "Cavern|2|Gacha|4711|": kinds of Location, each with a number
    mutable std::string LocationString;  // all that, for the player to read
    void ProcessLocationString() const;

    // ---- What follows from the names ----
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

// Somebody who talks in dialogues.
class ContentCharacterData : public ContentDataObject {
public:
    std::string Color = "0xFFFFFF";  // of the name
    std::string InterfaceID;
    std::string AssociatedPID;                                // the creature or house that speaks with this voice
    unsigned _AssociatedPID = 0;                              // all bits are set for none
    mutable engine::Ref<engine::Object> PrefabToInstantiate;  // its template, while a dialogue has need of it

    DESCRIBE(ContentCharacterData, base(ContentDataObject), fields(Color, AssociatedPID, InterfaceID))

protected:
    void OnPreProcess() override;
};

// A creature on the banner over the hatcheries.
class ContentPromoMonsterData : public ContentDataObject {
public:
    std::vector<unsigned> LinkedGachas;  // where it can hatch
    unsigned PromoMonsterPID = 0;
    double OnScreenTime = 0;  // seconds
    std::string PromoDescription;
    MonsterGrade DisplayGrade{};

    DESCRIBE(ContentPromoMonsterData, base(ContentDataObject),
             fields(LinkedGachas, PromoMonsterPID, OnScreenTime, PromoDescription, DisplayGrade))
};

// One of that rarity: the same for everybody who has the seed. ~0 when there is none.
unsigned SpeciesFor(ContentRarity rarity, int seed);

// Tokens for creatures of one rarity.
class ContentTokensData : public ContentDataObject {
public:
    int TokenRequiredToSummon = 0;
    int NormalModeTokensCount = 0, HardModeTokensCount = 0, ExtremeModeTokensCount = 0;  // all that one battle gives
    std::string Rarity;
    ContentRarity RarityEnum = ContentRarity::Invalid;  // the same
    float DropChancePerNode = 0;
    std::string SummonTableID;  // the loot table from which a creature is summoned

    DESCRIBE(ContentTokensData, base(ContentDataObject), after_read(OnAfterDeserialize),
             fields(TokenRequiredToSummon, NormalModeTokensCount, HardModeTokensCount, ExtremeModeTokensCount, Rarity,
                    DropChancePerNode, SummonTableID))

private:
    void OnAfterDeserialize() { RarityEnum = engine::ParseEnum(Rarity, ContentRarity::Invalid); }
};

}  // namespace game
