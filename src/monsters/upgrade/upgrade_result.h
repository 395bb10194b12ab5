#pragma once
// The animation of an upgrade, or of a try for a boost: the helpers give the creature their light, and row out to the
// lake. The first page shows what the creature has gained, the second what the helpers have left behind. A tap skips to
// the first page.

#include "content/catalogue/reward_data.h"
#include "data/monsters/monster_data.h"
#include "engine/anim/motion.h"
#include "engine/core/sequence.h"
#include "engine/ui/image.h"
#include "engine/ui/tap_to_hurry.h"
#include "engine/ui/text.h"

namespace game {

class ChestRewardCard;
class UpgradeChanges;

// Changes the opacity of an image of light.
void Glow(const engine::Ref<engine::Object>& light, float alpha, engine::Motion::Timing timing);

// What an upgrade brings besides strength: on the first page a rune slot or a skill, on the second the stones and runes
// that the helpers leave behind.
class UpgradeUnlockResult final : public engine::Component {
public:
    // Must be called before the MUpgrade request, whose reply removes the helpers and changes the creature.
    void Initialise(const MonsterData& monster, const std::vector<std::shared_ptr<MonsterData>>& materials);
    bool HasUnlocked = false;
    bool CanBeSkipped = true;  // there is no second page: the helpers leave nothing

    // Describes a leader skill, numbered from 1, with its strength at the new grade.
    void SetUnlockedAbility(const MonsterData& data, MonsterGrade newGrade, int abilityIndex);

    DESCRIBE(UpgradeUnlockResult, base(engine::Component),
             fields(UnlockedAbilityDesc, AbilityUnlocked, RuneUnlocked, RefundParent, RefundedThings, ExtraRunes,
                    ExtraRunesText))

private:
    engine::Ref<engine::Text> UnlockedAbilityDesc, ExtraRunesText;
    engine::Ref<engine::Object> AbilityUnlocked, RuneUnlocked, RefundParent, ExtraRunes;
    std::vector<engine::Ref<ChestRewardCard>> RefundedThings;  // stones first, then runes
};

class UpgradeAnimationHandler final : public engine::Component {
public:
    using Monster = std::shared_ptr<MonsterData>;
    // Must be called before the MUpgrade request.
    void SetInitialData(const MonsterData& before, const std::vector<Monster>& helpers);
    void TriggerUpgradeAnimation(Monster after, MonsterAttribute luckyBoostStat, bool didBoostFail);
    void Continue();  // after the animation, shows the second page or closes
    void Leave();     // closes at once

    DESCRIBE(UpgradeAnimationHandler, base(engine::Component),
             fields(Who, Title, Words, Changes, Grade, GradeLabel, Strength, CurrentRating, UpgradedRating, Lucky,
                    Onwards, Unlocked, UnlockResult),
             method(Continue))

private:
    engine::Object* Part(const std::string& path) const { return GetObject()->Child(path); }
    void Reset();
    void ShowGrade(MonsterGrade grade);
    engine::Routine Run(bool has_failed);
    engine::Routine Rise(bool is_boost);
    engine::Routine Fail();
    engine::Routine LetThemGo();
    engine::Routine TurnPage();
    engine::Async<void> Give(size_t helper);
    engine::Routine GiveInTurn();
    void TriggerLuckyBoostStatAnim();

    engine::Ref<engine::Object> Who, Strength, Onwards, Unlocked;  // Who: parent of the creature's model
    engine::Ref<engine::Text> Title, Words, GradeLabel, CurrentRating, UpgradedRating, Lucky;
    engine::Ref<engine::Image> Grade;
    engine::Ref<UpgradeChanges> Changes;
    engine::Ref<UpgradeUnlockResult> UnlockResult;

    Monster before_, after_;
    std::vector<Monster> helpers_;
    MonsterAttribute LuckyBoostStat = MonsterAttribute::Max;
    engine::Ref<engine::Object> model_;
    engine::TaskHandle show_;
    bool is_ready_ = false, has_more_ = false;  // the player may continue; the second page is still to come
};

}  // namespace game
