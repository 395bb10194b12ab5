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
        std::ranges::stable_sort(free, {},
                                 [](const MonsterData* one) { return GetLoss(*one, FateOfRunes::GivenBack); });
        for (const MonsterData* one : free) free_.emplace_back(*one);
    }

    PromotionPlan Find(const MonsterData& monster) {
        const Promotable self(monster);
        const UpgradeData& step = StepFrom(self.grade);
        if (!CanRise(*monster.InitData, *monster.BaseData) || step.CostType == UpgradeCostType::Any) return {};
        std::erase_if(free_, [&](const Promotable& one) { return one.id == self.id; });
        std::vector<int> helpers;
        while (int(helpers.size()) < step.CostAmount) {
            const std::optional<int> helper = TakeHelper(self);
            if (!helper) break;
            helpers.push_back(*helper);
        }
        const bool is_complete = int(helpers.size()) == step.CostAmount;
        way_.push_back({self.id, std::move(helpers)});
        return {std::move(way_), is_complete};
    }

private:
    // Returns a helper that has the required grade, or else one that can reach it.
    std::optional<int> TakeHelper(const Promotable& whom) {
        const UpgradeData& step = StepFrom(whom.grade);
        const auto suits = [&](const Promotable& one) {
            const bool is_like_him = one.species == whom.species;
            if (step.CostType == UpgradeCostType::SameMonster) return is_like_him;
            return one.element == whom.element && one.rarity <= whom.rarity && one.rarity < ContentRarity::Rare;
        };
        const auto ready = std::ranges::find_if(
            free_, [&](const Promotable& one) { return one.grade == step.CostGrade && suits(one); });
        if (ready != free_.end()) return TakeOut(ready);

        // Those with the highest grade need the fewest steps. One try for each grade and rarity is enough.
        std::vector<Promotable> smaller;
        std::ranges::copy_if(free_, std::back_inserter(smaller), [&](const Promotable& one) {
            return one.grade < step.CostGrade && suits(one) &&
                   UpgradeRules().GetMaximumGradeForRatity(one.rarity) >= step.CostGrade;
        });
        std::ranges::stable_sort(smaller, std::greater(), &Promotable::grade);
        const Promotable* tried = nullptr;
        for (const Promotable& one : smaller) {
            if (tried && tried->grade == one.grade && tried->rarity == one.rarity) continue;
            tried = &one;
            if (--tries_ < 0) return {};
            const auto free_before = free_;
            const auto way_before = way_;
            std::erase_if(free_, [&](const Promotable& other) { return other.id == one.id; });
            if (Raise(one, step.CostGrade)) return one.id;
            free_ = free_before;
            way_ = way_before;
        }
        return {};
    }

    bool Raise(Promotable one, MonsterGrade wanted) {
        for (; one.grade < wanted; one.grade = MonsterGrade(int(one.grade) + 1)) {
            PromotionPlan::Step step{one.id};
            for (int i = 0; i < StepFrom(one.grade).CostAmount; ++i) {
                const std::optional<int> helper = TakeHelper(one);
                if (!helper) return false;
                step.helpers.push_back(*helper);
            }
            way_.push_back(std::move(step));
        }
        return true;
    }

    int TakeOut(std::vector<Promotable>::iterator one) {
        const int id = one->id;
        free_.erase(one);
        return id;
    }

    std::vector<Promotable> free_;  // the weakest first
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
                         [](const auto& one) { return IsMonsterInAnyTeam(one->MUID); });
    std::ranges::stable_sort(members, std::greater(), [](const auto& one) { return *one->Rating; });
    ReservedHelpers kept;
    for (const auto& member : members)
        for (const PromotionPlan::Step& step : FindPromotionPlan(*member, kept).steps)
            for (const int helper : step.helpers) kept[helper] = member->MUID;
    return kept;
}

}  // namespace UtilityMethods
}  // namespace game
