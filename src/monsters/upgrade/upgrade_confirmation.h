#pragma once
// What will be different after a promotion, and the question before it: the helpers move out for good.

#include "data/monsters/monster_data.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentMonsterData;
class CreatureTile;
struct CombatModifierInstanceData;
class MonsterUpgradeMaterial;

// Four numbers of a creature, and how much more each will be, or has become. Its parts: "Level", "Attack", "Health",
// "Ability".
class UpgradeChanges final : public engine::Component {
public:
    void Show(const MonsterData& now, const MonsterData& then, bool has_risen = false);
    void MarkFullBoosts(const MonsterInitData& monster);  // those that no luck can raise any more
    // With its next grade, as far as there is one.
    static std::shared_ptr<MonsterData> AfterUpgrade(const MonsterData& monster);
    // What comes with the grade of `then`, beside larger numbers.
    struct Unlocks {
        bool rune = false, skin = false, ability = false;
    };
    static Unlocks GetUnlocks(const MonsterData& now, const MonsterData& then);
    // One of the skills that a creature has as a leader, from 1. Null beyond the last one.
    static const CombatModifierInstanceData* FindSkill(const ContentMonsterData& kind, int number);

    DESCRIBE(UpgradeChanges, base(engine::Component))

private:
    void ShowOne(const std::string& part, const std::string& value, float gain, const std::string& gained);
};

// The same pop-up asks before a try for a boost: then it says how likely that is.
class UpgradeConfirmation final : public engine::Component {
public:
    void SetMonster(std::shared_ptr<MonsterData> toUpgrade, std::vector<std::shared_ptr<MonsterData>> upgradeMaterials);
    void OnConfirm();
    void OnCancel();  // also when it has closed

    DESCRIBE(UpgradeConfirmation, base(engine::Component),
             fields(MonsterCurrent, MonsterUpgraded, CurrentRating, UpgradedRating, Changes, RuneSlotUnlocked,
                    SkinUnlocked, AbilityUnlocked, UpgradeMaterials, SomebodyRare, SuccessChance, BoostAmount, Title),
             method(OnConfirm, OnCancel))

private:
    engine::Ref<CreatureTile> MonsterCurrent, MonsterUpgraded;
    engine::Ref<UpgradeChanges> Changes;
    engine::Ref<engine::Text> CurrentRating, UpgradedRating, SomebodyRare, SuccessChance, BoostAmount, Title;
    engine::Ref<engine::Object> RuneSlotUnlocked, SkinUnlocked, AbilityUnlocked;
    std::vector<engine::Ref<MonsterUpgradeMaterial>> UpgradeMaterials;
};

}  // namespace game
