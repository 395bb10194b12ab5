/*
 * Searches for an order of promotions that gets a creature to its next grade, even if its helpers
 * must rise first. Finder collects the creatures that can go, and Find fills the last step from
 * them. TakeHelper and Raise call each other: they take helpers out of `free_` and append finished
 * steps to `way_`, so each step comes after those that prepare its helpers. FindHelpersOfTeams
 * repeats the search for each team member, and passes on what is already reserved.
 */
#include "data/monsters/promotion_plan.h"

#include <algorithm>
#include <optional>

#include "content/tables/monster_upgrade_data_table.h"
#include "data/layer/data_layer.h"
#include "data/monsters/auto_upgrade.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/promotion.h"
#include "data/rules/loss.h"
#include "engine/base/contains.h"

namespace game {

std::vector<int> PromotionPlan::Leaving() const {
    std::vector<int> leaving;
    for (const Step& step : steps) leaving.insert(leaving.end(), step.helpers.begin(), step.helpers.end());
    return leaving;
}

namespace UtilityMethods {
namespace {

const MonsterUpgradeDataTable& UpgradeRules() {
    return *MonsterUpgradeDataTable::Instance();
}
const UpgradeData& StepFrom(MonsterGrade grade) {
    return UpgradeRules().ConfigData.UpgradeDataByGrade.at(grade);
}

class Finder {
public:
    explicit Finder(const ReservedHelpers& kept) {
        std::vector<const MonsterData*> free;
        for (const auto& monster : DataLayer::Instance()->PlayerMonsters.List())
            if (GetStayReason(*monster) == StayReason::None && !monster->InitData->IsShiny &&
                !kept.contains(monster->MUID))
                free.push_back(monster.get());
        // TakeHelper takes the first match, so this order is the preference. Runes don't count as
        // lost, because a promotion gives them back.
        std::ranges::stable_sort(free, {},
                                 [](const MonsterData* helper) { return GetLoss(*helper, FateOfRunes::GivenBack); });
        for (const MonsterData* helper : free) free_.emplace_back(*helper);
    }

    PromotionPlan Find(const MonsterData& monster) {
        const Promotable self(monster);
        const UpgradeData& step = StepFrom(self.grade);
        if (!CanRise(*monster.InitData, *monster.BaseData) || step.CostType == UpgradeCostType::Any) return {};
        // The creature may be free to go itself, and must not end up as a helper on its own way.
        std::erase_if(free_, [&](const Promotable& helper) { return helper.id == self.id; });
        std::vector<int> helpers;
        while (int(helpers.size()) < step.CostAmount) {
            const std::optional<int> helper = TakeHelper(self);
            // Keeps the helpers found so far. If two of three are found, the last step lists these
            // two and the plan is incomplete.
            if (!helper) break;
            helpers.push_back(*helper);
        }
        const bool is_complete = int(helpers.size()) == step.CostAmount;
        way_.push_back({self.id, std::move(helpers)});
        // Moves the steps out, and `free_` has shrunk too, so each search needs a new Finder.
        return {std::move(way_), is_complete};
    }

private:
    // Returns a helper that has the required grade, or else one that can reach it. Also plans the steps for that.
    std::optional<int> TakeHelper(const Promotable& target) {
        const UpgradeData& step = StepFrom(target.grade);
        // Stricter than CanHelp. Find turns cost type Any away only for the creature itself; a
        // helper's step of that type ends up here, and needs the same element too.
        const auto suits = [&](const Promotable& helper) {
            const bool is_same_species = helper.species == target.species;
            if (step.CostType == UpgradeCostType::SameMonster) return is_same_species;
            return helper.element == target.element && helper.rarity <= target.rarity &&
                   helper.rarity < ContentRarity::Rare;
        };
        const auto ready = std::ranges::find_if(
            free_, [&](const Promotable& helper) { return helper.grade == step.CostGrade && suits(helper); });
        if (ready != free_.end()) return TakeOut(ready);

        // Helpers with the highest grade need the fewest steps. One try for each grade and rarity is enough.
        std::vector<Promotable> smaller;
        // Works on copies, because the recursion below changes `free_` while this loop still
        // refers to its candidates.
        std::ranges::copy_if(free_, std::back_inserter(smaller), [&](const Promotable& helper) {
            return helper.grade < step.CostGrade && suits(helper) &&
                   UpgradeRules().GetMaximumGradeForRatity(helper.rarity) >= step.CostGrade;
        });
        std::ranges::stable_sort(smaller, std::greater(), &Promotable::grade);
        const Promotable* tried = nullptr;
        for (const Promotable& helper : smaller) {
            if (tried && tried->grade == helper.grade && tried->rarity == helper.rarity) continue;
            tried = &helper;
            // All levels of the recursion share this count, and a failed try doesn't give it back.
            // Once it is used up, only helpers that are ready can still be found.
            if (--tries_ < 0) return {};
            // A failed Raise may already have taken helpers and added steps, so both lists must go
            // back to this state before the next try.
            const auto free_before = free_;
            const auto way_before = way_;
            std::erase_if(free_, [&](const Promotable& other) { return other.id == helper.id; });
            if (Raise(helper, step.CostGrade)) return helper.id;
            free_ = free_before;
            way_ = way_before;
        }
        return {};
    }

    // Raises a copy, one grade at a time: from grade 2 to 4 takes two steps, each after those of
    // its own helpers. After a failure, the caller must restore `free_` and `way_`.
    bool Raise(Promotable monster, MonsterGrade wanted) {
        for (; monster.grade < wanted; monster.grade = MonsterGrade(int(monster.grade) + 1)) {
            PromotionPlan::Step step{monster.id};
            for (int i = 0; i < StepFrom(monster.grade).CostAmount; ++i) {
                const std::optional<int> helper = TakeHelper(monster);
                if (!helper) return false;
                step.helpers.push_back(*helper);
            }
            way_.push_back(std::move(step));
        }
        return true;
    }

    int TakeOut(std::vector<Promotable>::iterator helper) {
        // Must read the id first: erasing invalidates the iterator.
        const int id = helper->id;
        free_.erase(helper);
        return id;
    }

    std::vector<Promotable> free_;  // possible helpers, the smallest loss first
    std::vector<PromotionPlan::Step> way_;
    int tries_ = 300;  // limits the search for players with hundreds of creatures of one element
};

}  // namespace

PromotionPlan FindPromotionPlan(const MonsterData& monster, const ReservedHelpers& kept) {
    return Finder(kept).Find(monster);
}

ReservedHelpers FindHelpersOfTeams() {
    MonsterList members;
    std::ranges::copy_if(DataLayer::Instance()->PlayerMonsters.List(), std::back_inserter(members),
                         [](const auto& monster) { return IsMonsterInAnyTeam(monster->MUID); });
    std::ranges::stable_sort(members, std::greater(), [](const auto& member) { return *member->Rating; });
    // Grows from member to member, so no helper is promised twice. Helpers of incomplete plans are
    // reserved too, and those of a helper's own steps are listed under the team member.
    ReservedHelpers kept;
    for (const auto& member : members)
        for (const PromotionPlan::Step& step : FindPromotionPlan(*member, kept).steps)
            for (const int helper : step.helpers) kept[helper] = member->MUID;
    return kept;
}

}  // namespace UtilityMethods
}  // namespace game
