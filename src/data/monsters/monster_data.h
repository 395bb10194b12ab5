#pragma once
// A creature as the game works with it: what is stored of it, and all that follows from that and from its species. It
// doesn't change with the stored record; MonsterFactory makes a new one.

#include "content/types/vocabulary.h"
#include "core/record/data_object.h"
#include "data/records/monster_init_data.h"
#include "engine/draw/sprite.h"

namespace game {

enum class EffectType;

class MonsterData final : public BaseDataObject<MonsterData> {
public:
    MonsterData();

    Property<int> MUID{this, "MUID"};
    Property<unsigned> TID{this, "TID"};
    Property<int> Level{this, "Level"};
    Property<MonsterGrade> Grade{this, "Grade"};
    std::shared_ptr<MonsterInitData> InitData;

    // ---- Of its species ----
    const ContentMonsterData* BaseData = nullptr;
    Property<ElementType> Element{this, "Element"};
    Property<MonsterCategory> Category{this, "Category"};
    Property<ContentRarity> Rarity{this, "Rarity"};
    Property<int> SpecialRequired{this, "SpecialRequired"};  // charge that its special takes
    EffectType SpecialCombatEffect, AbilityCombatEffect;
    int ProtagonistDamage = 0;  // of the protagonist's special: percent of the victim's health
    // How well the computer plays it. -1: as it usually does.
    int AICollectionLevel = 0, AITaggingLevelOverride = -1, AISpecialLevelOverride = -1;
    float HealthPercentageSpecialTrigger = 0;

    // ---- Strength: as it is by nature, and at the moment. The rating sums it up ----
    Property<int> BaseHealth{this, "BaseHealth"}, Health{this, "Health"};
    Property<int> BaseAttack{this, "BaseAttack"}, Attack{this, "Attack"};
    Property<float> BaseAbility{this, "BaseAbility"}, Ability{this, "Ability"};
    Property<int> BaseRating{this, "BaseRating"}, Rating{this, "Rating"};

    // ---- Growth ----
    int MaxLevel() const;  // that its rarity can ever reach
    int MaxLevelForGrade() const;
    bool IsAtMaxLevel() const { return Level >= MaxLevel(); }
    bool IsAtMaxLevelForGrade() const { return Level >= MaxLevelForGrade(); }
    bool IsAtMaxGrade() const;
    int NeededToLevelUp() const;  // mana stones that the player still lacks; the largest number when it can't grow now
    bool CanLevelUp() const { return NeededToLevelUp() == 0; }
    bool CanLevelNow() const;  // and the player has the coins and the screen for it
    bool CanGrowNow() const;   // by a level or by a grade; then its picture shows an arrow

    // ---- Runes ----
    std::array<const ContentRuneData*, 3> Runes() const { return InitData->Runes(); }  // null in an empty slot
    int MaxRuneSlots() const;                                                          // that its rarity can ever have
    int CurrentRuneSlots() const;                                                      // that are open at its grade
    bool HasOpenRuneSlot() const;                                                      // without a rune
    bool WantsRune() const;  // and the player has the screen for it; then a dot points there

    // ---- In the player's dex ----
    bool Owned() const;
    bool OwnedPlus() const;  // a shiny one
    bool Seen() const;

    // ---- Pictures ----
    engine::Sprite Thumbnail() const;
    engine::Sprite ElementIcon() const;
    engine::Sprite ClassIcon() const;
    engine::Sprite MonsterCategoryIcon() const;
    engine::Sprite GradeIcon() const;
    engine::Sprite CollectionRarityIcon() const;

    // ---- On the screens that list creatures ----
    std::uint64_t FilterBits = 0;  // see data/rules/filter_bits.h
    void ResetNonConsumableBit();
    bool New = false;  // the creature came as a reward, and the player hasn't looked at it yet
    bool SelectedForConversion = false, CanUpgrade = false, IsUpgradeMaterial = false;
    bool SelectedHighlight = false, SelectedTick = false;
    int UpgradeBoostContribution = 0, SortingPriorityOverride = 0;

    DESCRIBE(MonsterData, fields(MUID, TID, Level, Grade, Element, Category, Rarity, BaseHealth, BaseAttack,
                                 BaseAbility, BaseRating, Health, Attack, Ability, Rating))
};

}  // namespace game
