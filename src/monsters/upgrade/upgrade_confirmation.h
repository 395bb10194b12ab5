#pragma once
// Shows what an upgrade changes, and asks the player to confirm it: the creatures that it uses up leave for good.

#include "data/monsters/monster_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentMonsterData;
class MonsterTile;
struct CombatModifierInstanceData;
class MonsterUpgradeMaterial;

// Shows four numbers of a creature, and by how much an upgrade raises them. The children "Level", "Attack", "Health"
// and "Ability" show one each.
class UpgradeChanges final : public engine::Component {
public:
    void Show(const MonsterData& now, const MonsterData& then, bool has_risen = false);
    void MarkFullBoosts(const MonsterInitData& monster);  // marks boosts that are at their maximum
    // Returns the creature as it would be at its next grade. At the highest grade nothing changes.
    static std::shared_ptr<MonsterData> AfterUpgrade(const MonsterData& monster);
    // What a creature gains at its new grade besides higher numbers.
    struct Unlocks {
        bool rune = false, skin = false, ability = false;
    };
    static Unlocks GetUnlocks(const MonsterData& now, const MonsterData& then);
    // Returns a leader skill of the species, numbered from 1. Null beyond the last one.
    static const CombatModifierInstanceData* FindSkill(const ContentMonsterData& kind, int number);

    DESCRIBE(UpgradeChanges, base(engine::Component))

private:
    void ShowOne(const std::string& part, const std::string& value, float gain, const std::string& gained);
};

// Asks before an upgrade, or before a try for a boost. For a boost it also shows the chance of success.
class UpgradeConfirmation final : public engine::Component {
public:
    void SetMonster(std::shared_ptr<MonsterData> toUpgrade, std::vector<std::shared_ptr<MonsterData>> upgradeMaterials);
    void OnConfirm();
    void OnCancel();  // called when the pop-up has closed, even after OnConfirm

    DESCRIBE(UpgradeConfirmation, base(engine::Component), fields(UpgradeMaterials, SomebodyRare, Title),
             optional(MonsterCurrent, MonsterUpgraded, CurrentRating, UpgradedRating, Changes, RuneSlotUnlocked,
                      SkinUnlocked, AbilityUnlocked, SuccessChance, BoostAmount),
             method(OnConfirm, OnCancel))

private:
    engine::Ref<MonsterTile> MonsterCurrent, MonsterUpgraded;
    engine::Ref<UpgradeChanges> Changes;
    engine::Ref<engine::Text> CurrentRating, UpgradedRating, SomebodyRare, SuccessChance, BoostAmount, Title;
    engine::Ref<engine::Object> RuneSlotUnlocked, SkinUnlocked, AbilityUnlocked;
    std::vector<engine::Ref<MonsterUpgradeMaterial>> UpgradeMaterials;
};

}  // namespace game
