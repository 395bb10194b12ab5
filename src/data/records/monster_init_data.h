#pragma once
// A creature as it is stored: everything about it that doesn't follow from its species. Besides the player's creatures,
// this also describes others, such as opponents.

#include <array>

#include "content/types/vocabulary.h"
#include "core/record/data_object.h"

namespace game {

class ContentMonsterData;
class ContentRuneData;

class MonsterInitData final : public ListDataObject<MonsterInitData> {
public:
    Property<int> mid{this, "mid"};       // unique among the player's creatures; 0 is the first one
    Property<unsigned> tid{this, "tid"};  // its species
    Property<int> lvl{this, "lvl"};
    Property<int> grd{this, "grd", int(MonsterGrade::D_Plus)};
    Property<unsigned> rune_1{this, "rune_1"}, rune_2{this, "rune_2"}, rune_3{this, "rune_3"};  // 0: an empty slot
    Property<bool> IsShiny{this, "IsShiny"};
    Property<bool> IsLocked{this, "IsLocked"};  // can't be given away, or used up to upgrade another creature
    Property<double> EnlistFinishTime{this, "EnlistFinishTime"};
    Property<std::string> BackgroundOverride{this, "BackgroundOverride"};
    // Added to a factor of 1: 0.05 means 5 % more.
    Property<float> BoostAttack{this, "BoostAttack"}, BoostHealth{this, "BoostHealth"},
        BoostAbility{this, "BoostAbility"};

    // Null if the catalogue doesn't have the species or rune, or if the slot is empty.
    const ContentMonsterData* Content() const;
    const ContentRuneData* Rune1() const { return Runes()[0]; }
    const ContentRuneData* Rune2() const { return Runes()[1]; }
    const ContentRuneData* Rune3() const { return Runes()[2]; }
    std::array<const ContentRuneData*, 3> Runes() const;  // by slot

    bool IsBoosted() const { return BoostAttack > 0 || BoostHealth > 0 || BoostAbility > 0; }
    std::shared_ptr<MonsterInitData> Copy() const { return Clone(); }
    std::string DBKey() const override { return std::to_string(mid); }

    DESCRIBE(MonsterInitData, required(mid, "_mid"), required(tid, "_tid"), required(lvl, "_lvl"),
             required(grd, "_grd"), stored(rune_1, "_rune_1"), stored(rune_2, "_rune_2"), stored(rune_3, "_rune_3"),
             stored(IsShiny, "_plus"), stored(IsLocked, "_locked"), stored(EnlistFinishTime, "_eft"),
             stored(BackgroundOverride, "_bgo"), stored(BoostAttack, "_bst"), stored(BoostHealth, "_bst_hth"),
             stored(BoostAbility, "_bst_abt"))
};

}  // namespace game
