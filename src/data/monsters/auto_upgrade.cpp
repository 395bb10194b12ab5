#include "data/monsters/auto_upgrade.h"

#include <algorithm>
#include <deque>
#include <map>
#include <tuple>
#include <unordered_set>

#include "content/tables/monster_upgrade_data_table.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/promotion.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/contains.h"

namespace game::UtilityMethods {
namespace {

using Monster = std::shared_ptr<MonsterData>;

const MonsterUpgradeConfig& Rules() {
    return MonsterUpgradeDataTable::Instance()->ConfigData;
}

template <class List, class Test>
List Where(const List& all, Test test) {
    List matching;
    std::ranges::copy_if(all, std::back_inserter(matching), test);
    return matching;
}

template <class List, class Key>
List Sorted(List list, Key key) {
    std::ranges::stable_sort(list, {}, key);
    return list;
}

// Returns the creatures of the target's grade and rarity, the highest level first. At the same level, shiny ones come
// before others, and then those without boosts before boosted ones.
MonsterList TargetsOf(const AutoUpgradeMonsterID& target) {
    const MonsterList targets = Where(MonsterCollection::Instance()->GetMonstersList(), [&](const Monster& monster) {
        const bool right_rarity = target.Rarity == ContentRarity::All || monster->Rarity == target.Rarity;
        return right_rarity && monster->Grade == target.Grade;
    });
    return Sorted(targets, [](const Monster& monster) {
        return std::tuple(-monster->Level, !monster->InitData->IsShiny, monster->InitData->IsBoosted());
    });
}

// Returns the creatures that are neither shiny nor in a team, the weakest first. Only these can be given up; locked
// ones are included.
MonsterList FreeMonsters() {
    const MonsterList free = Where(MonsterCollection::Instance()->GetMonstersList(), [](const Monster& monster) {
        return !IsMonsterInAnyTeam(monster->MUID) && !monster->InitData->IsShiny;
    });
    return Sorted(free, [](const Monster& monster) { return std::pair(*monster->Rating, *monster->Rarity); });
}

class Planner {
public:
    explicit Planner(const AutoUpgradeData& stage)
        : target_(stage.Target),
          step_(Rules().UpgradeDataByGrade.at(stage.Target.Grade)),
          requirements_(Sorted(stage.ValidMaterial, [](const auto& each) { return each.Grade; })) {}

    AutoUpgradePlan Plan() {
        AutoUpgradePlan plan{.TargetGrade = target_.Grade, .TargetRarity = target_.Rarity};
        const MonsterList targets = TargetsOf(target_);
        if (targets.empty()) return plan;
        const MonsterList free = FreeMonsters();
        // Unlocked creatures are paired first, so that locked ones take nothing away from them. Then pairs with locked
        // ones are added: the player sees these, but can't choose them.
        LineUp(Where(free, IsUnlocked));
        Pair(Where(targets, IsUnlocked), plan);
        LineUp(Sorted(free, [](const Monster& monster) { return !IsUnlocked(monster); }));
        Pair(targets, plan);
        return plan;
    }

private:
    using Row = std::deque<Monster>;

    static bool IsUnlocked(const Monster& monster) { return !monster->InitData->IsLocked; }

    // Puts the creatures with the right grade into rows, by requirement, and by element if that matters. The player's
    // first creature, with id 0, always stays. A player with hundreds of creatures has as many targets, so each target
    // should only look at the start of its row.
    void LineUp(const MonsterList& free) {
        rows_.assign(requirements_.size(), {});
        for (size_t i = 0; i < requirements_.size(); ++i)
            for (const Monster& monster : free)
                if (monster->Grade == requirements_[i].Grade && monster->MUID != 0)
                    rows_[i][RowOf(*monster)].push_back(monster);
    }
    ElementType RowOf(const MonsterData& monster) const {
        return step_.CostType == UpgradeCostType::Any ? ElementType::All : ElementType(monster.Element);
    }

    void Pair(const MonsterList& targets, AutoUpgradePlan& plan) {
        for (const Monster& target : targets) {
            if (taken_.contains(target->MUID)) continue;
            std::vector<int> materials = MaterialsFor(*target);
            if (int(materials.size()) < step_.CostAmount) continue;
            taken_.insert(target->MUID);
            taken_.insert(materials.begin(), materials.end());
            plan.Materials[target->MUID] = std::move(materials);
        }
    }

    // Returns the first creatures that fit, from the lowest grade and the weakest on, until there are enough.
    std::vector<int> MaterialsFor(const MonsterData& target) {
        std::vector<int> materials;
        for (size_t i = 0; i < requirements_.size(); ++i) {
            Row& row = rows_[i][RowOf(target)];
            while (!row.empty() && taken_.contains(row.front()->MUID)) row.pop_front();
            const auto fits = [&](const Monster& helper) {
                return !taken_.contains(helper->MUID) &&
                       CanHelp(Promotable(*helper), Promotable(target), requirements_[i]);
            };
            // Even if any element will do, the row must contain a helper of the target's element.
            if (std::ranges::none_of(
                    row, [&](const Monster& helper) { return helper->Element == target.Element && fits(helper); }))
                continue;
            for (const Monster& helper : row) {
                if (int(materials.size()) >= step_.CostAmount) return materials;
                // Requirements can overlap, but a creature is only given up once.
                if (fits(helper) && !engine::Contains(materials, *helper->MUID)) materials.push_back(helper->MUID);
            }
        }
        return materials;
    }

    AutoUpgradeMonsterID target_;
    UpgradeData step_;
    std::vector<AutoUpgradeMonsterID> requirements_;
    std::vector<std::map<ElementType, Row>> rows_;
    std::unordered_set<int> taken_;  // creatures that rise or are given up in this plan
};

}  // namespace

AutoUpgradePlan GetAutoUpgradeMonsters(MonsterGrade grade, ContentRarity rarity) {
    for (const AutoUpgradeData& stage : Rules().AutoUpgradeStages)
        if (stage.Target.Grade == grade && stage.Target.Rarity == rarity) return Planner(stage).Plan();
    return {};
}

AutoUpgradePlan GetAutoUpgradeMonsters() {
    AutoUpgradePlan plan;
    for (const AutoUpgradeData& stage : Rules().AutoUpgradeStages) {
        plan = Planner(stage).Plan();
        if (CanAnyMonsterRise(plan)) return plan;
    }
    plan.Materials.Clear();
    return plan;
}

bool CanAnyMonsterRise(const AutoUpgradePlan& plan) {
    return std::ranges::any_of(plan.Materials,
                               [](const auto& row) { return !IsAnyMonsterLocked(row.first, row.second); });
}

MonsterList GetMaterialsByElement(const MonsterList& allMonsters, const MonsterData* targetMonster) {
    if (!targetMonster) return {};
    const MonsterList same =
        Where(allMonsters, [&](const Monster& monster) { return monster->Element == targetMonster->Element; });
    if (same.empty()) return {};

    const UpgradeCostType type = Rules().UpgradeDataByGrade.at(targetMonster->Grade).CostType;
    return Where(type == UpgradeCostType::Any ? allMonsters : same, [&](const Monster& monster) {
        const bool right_species = type != UpgradeCostType::SameMonster || monster->TID == targetMonster->TID;
        return right_species && monster->MUID != 0 && monster->MUID != targetMonster->MUID;
    });
}

bool IsAnyMonsterLocked(int sourceMonsterId, const std::vector<int>& materials) {
    const auto& owned = DataLayer::Instance()->PlayerMonsterInitData;
    const auto locked = [&](int muid) { return bool(owned[muid]->IsLocked); };
    return locked(sourceMonsterId) || std::ranges::any_of(materials, locked);
}

bool IsMonsterInAnyTeam(int muid) {
    const DataLayer& data = *DataLayer::Instance();
    return data.UserGameData->UserTeamData.MonsterInAnyTeam(muid) || data.PvPData->PvPTeamData.MonsterInAnyTeam(muid);
}

MonsterGrade GetNextMonsterGrade(MonsterGrade currentGrade) {
    switch (currentGrade) {
        case MonsterGrade::D:
            return MonsterGrade::C;
        case MonsterGrade::C:
            return MonsterGrade::B;
        case MonsterGrade::B:
            return MonsterGrade::A;
        case MonsterGrade::A:
            return MonsterGrade::S;
        default:
            return currentGrade;
    }
}

}  // namespace game::UtilityMethods
