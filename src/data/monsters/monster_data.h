#pragma once
// A creature as the game uses it: the stored record, and all values that follow from that and from the species. When
// the record changes, these values aren't updated: MonsterFactory creates a new object instead.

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

    // ---- From its species ----
    const ContentMonsterData* BaseData = nullptr;
    Property<ElementType> Element{this, "Element"};
    Property<MonsterCategory> Category{this, "Category"};
    Property<ContentRarity> Rarity{this, "Rarity"};
    Property<int> SpecialRequired{this, "SpecialRequired"};  // charge that its special needs
    EffectType SpecialCombatEffect, AbilityCombatEffect;
    int ProtagonistDamage = 0;  // damage by the protagonist's special, in percent of this creature's full health
    // How well the computer plays this creature. An override of -1 stands for the default.
    int AICollectionLevel = 0, AITaggingLevelOverride = -1, AISpecialLevelOverride = -1;
    float HealthPercentageSpecialTrigger = 0;

    // ---- Strength: base values and current ones. They follow from the rating ----
    Property<int> BaseHealth{this, "BaseHealth"}, Health{this, "Health"};
    Property<int> BaseAttack{this, "BaseAttack"}, Attack{this, "Attack"};
    Property<float> BaseAbility{this, "BaseAbility"}, Ability{this, "Ability"};
    Property<int> BaseRating{this, "BaseRating"}, Rating{this, "Rating"};

    // ---- Growth ----
    int MaxLevel() const;  // the highest for its rarity
    int MaxLevelForGrade() const;
    bool IsAtMaxLevel() const { return Level >= MaxLevel(); }
    bool IsAtMaxLevelForGrade() const { return Level >= MaxLevelForGrade(); }
    bool IsAtMaxGrade() const;
    // Returns how many mana stones the player still lacks; the largest int if the creature can't level up now.
    int NeededToLevelUp() const;
    bool CanLevelUp() const { return NeededToLevelUp() == 0; }
    bool CanLevelNow() const;  // as CanLevelUp(), but the player also needs the coins, and access to the screen
    bool CanGrowNow() const;   // by a level or a grade; its picture then shows an arrow
    // Returns the highest level that the grade allows and the player can pay, but at least the next one. Stops before
    // any later level that costs wild stones.
    int HighestLevelNow() const;

    // ---- Runes ----
    std::array<const ContentRuneData*, 3> Runes() const { return InitData->Runes(); }  // null in an empty slot
    int MaxRuneSlots() const;                                                          // the most for its rarity
    int CurrentRuneSlots() const;                                                      // unlocked at its grade
    bool HasOpenRuneSlot() const;                                                      // an unlocked slot is empty
    bool WantsRune() const;  // above level 1, with an empty slot and the smithy open; its picture then shows a rune

    // ---- In the player's dex: by species ----
    bool Owned() const;
    bool OwnedPlus() const;  // the player has owned a shiny one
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
