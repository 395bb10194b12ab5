#pragma once
// How somebody outgrows his grade: those who help give him their light and row out to the lake; he flares up, and it
// fits again. Then what he has gained, and what the others have left behind. A tap takes each part to its end.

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

// Lets a picture of light flare up, or fade.
void Glow(const engine::Ref<engine::Object>& light, float alpha, engine::Motion::Timing timing);

// What else there is: a place for a rune and a skill, which the first page shows, and the helpers' things on the second.
class UpgradeUnlockResult final : public engine::Component {
public:
    // Before the request: the helpers are gone afterwards.
    void Initialise(const MonsterData& monster, const std::vector<std::shared_ptr<MonsterData>>& materials);
    bool HasUnlocked = false;
    bool CanBeSkipped = true;  // nothing is left of the helpers

    // The skill with that number, from 1, as strong as it is at a grade.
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
    // Before the request. `gone`: the helpers, and all who left earlier so that these could help. They leave things.
    void SetInitialData(const MonsterData& before, const std::vector<Monster>& helpers,
                        const std::vector<Monster>& gone);
    void TriggerUpgradeAnimation(Monster after, MonsterAttribute luckyBoostStat, bool didBoostFail);
    void Continue();  // to the second page, or out
    void Leave();     // at once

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

    engine::Ref<engine::Object> Who, Strength, Onwards, Unlocked;  // who rises stands in the first
    engine::Ref<engine::Text> Title, Words, GradeLabel, CurrentRating, UpgradedRating, Lucky;
    engine::Ref<engine::Image> Grade;
    engine::Ref<UpgradeChanges> Changes;
    engine::Ref<UpgradeUnlockResult> UnlockResult;

    Monster before_, after_;
    std::vector<Monster> helpers_;
    MonsterAttribute LuckyBoostStat = MonsterAttribute::Max;
    engine::Ref<engine::Object> model_;
    engine::TaskHandle show_;
    bool is_ready_ = false, has_more_ = false;  // to go on; another page
};

}  // namespace game
