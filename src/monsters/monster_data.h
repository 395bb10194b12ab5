#pragma once
// A creature as the game works with it: what is stored of it, and all that follows from that and from its species. It
// doesn't change with the stored record; MonsterFactory makes a new one.

#include "combat/effect_type.h"
#include "data/records/data_object.h"
#include "data/vocabulary.h"
#include "monsters/monster_init_data.h"

namespace game {

class ContentMonsterData;

class MonsterData final : public BaseDataObject<MonsterData> {
public:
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
    EffectType SpecialCombatEffect = EffectType::Invalid, AbilityCombatEffect = EffectType::Invalid;

    // ---- Strength: as it is by nature, and at the moment. The rating sums it up ----
    Property<int> BaseHealth{this, "BaseHealth"}, Health{this, "Health"};
    Property<int> BaseAttack{this, "BaseAttack"}, Attack{this, "Attack"};
    Property<float> BaseAbility{this, "BaseAbility"}, Ability{this, "Ability"};
    Property<int> BaseRating{this, "BaseRating"}, Rating{this, "Rating"};

    std::uint64_t FilterBits = 0;  // see data/rules/filter_bits.h
    bool New = false;              // it came as a reward, and nobody has looked at it yet

    int MaxLevel() const;  // that its rarity can ever reach
    int MaxLevelForGrade() const;
    bool IsAtMaxLevel() const { return Level >= MaxLevel(); }
    bool IsAtMaxLevelForGrade() const { return Level >= MaxLevelForGrade(); }
    bool IsAtMaxGrade() const;

    DESCRIBE(MonsterData, fields(MUID, TID, Level, Grade, Element, Category, Rarity, BaseHealth, BaseAttack,
                                 BaseAbility, BaseRating, Health, Attack, Ability, Rating))
};

}  // namespace game
