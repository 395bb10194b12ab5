#include "data/monsters/auto_upgrade.h"

#include <algorithm>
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
    List those;
    std::ranges::copy_if(all, std::back_inserter(those), test);
    return those;
}

template <class List, class Key>
List Sorted(List list, Key key) {
    std::ranges::stable_sort(list, {}, key);
    return list;
}

// The grown ones first, and those whose upgrade shows most.
MonsterList TargetsOf(const AutoUpgradeMonsterID& target) {
    const MonsterList targets = Where(MonsterCollection::Instance()->GetMonstersList(), [&](const Monster& monster) {
        const bool right_rarity = target.Rarity == ContentRarity::All || monster->Rarity == target.Rarity;
        return right_rarity && monster->Grade == target.Grade;
    });
    return Sorted(targets, [](const Monster& monster) {
        return std::tuple(-monster->Level, !monster->InitData->IsShiny, monster->InitData->IsBoosted());
    });
}

// What the player can spare, the weakest first. Nobody who shines.
MonsterList FreeMonsters() {
    const MonsterList free = Where(MonsterCollection::Instance()->GetMonstersList(), [](const Monster& monster) {
        return !IsMonsterInAnyTeam(monster->MUID) && !monster->InitData->IsShiny;
    });
    return Sorted(free, [](const Monster& monster) { return std::pair(*monster->Rating, *monster->Rarity); });
}

class Planner {
public:
    Planner(const AutoUpgradeData& stage, const KeptFor& kept)
        : kept_(kept),
          target_(stage.Target),
          requirements_(Sorted(stage.ValidMaterial, [](const auto& each) { return each.Grade; })) {}

    AutoUpgradePlan Plan() {
        AutoUpgradePlan plan{.TargetGrade = target_.Grade, .TargetRarity = target_.Rarity};
        const MonsterList targets = TargetsOf(target_);
        if (targets.empty()) return plan;
        const MonsterList free = FreeMonsters();
        // Whoever has a lock on takes nobody away from the others, and only helps where nobody else is left: the player
        // sees such a pair, but can't choose it.
        free_ = Where(free, IsUnlocked);
        Pair(Where(targets, IsUnlocked), plan);
        free_ = Sorted(free, [](const Monster& monster) { return !IsUnlocked(monster); });
        Pair(targets, plan);
        return plan;
    }

private:
    static bool IsUnlocked(const Monster& monster) { return !monster->InitData->IsLocked; }

    void Pair(const MonsterList& targets, AutoUpgradePlan& plan) {
        const size_t needed = size_t(Rules().UpgradeDataByGrade.at(target_.Grade).CostAmount);
        for (const Monster& target : targets) {
            if (taken_.contains(target->MUID) || kept_.contains(target->MUID)) continue;
            std::vector<int> materials = MaterialsFor(*target);
            if (materials.size() < needed) continue;
            materials.resize(needed);
            taken_.insert(target->MUID);
            taken_.insert(materials.begin(), materials.end());
            plan.Materials[target->MUID] = std::move(materials);
        }
    }

    // All that would do, the weakest of the lowest grade first.
    std::vector<int> MaterialsFor(const MonsterData& target) const {
        std::vector<int> materials;
        for (const AutoUpgradeMonsterID& required : requirements_) {
            const MonsterList fitting = Where(free_, [&](const Monster& monster) {
                return IsFree(*monster, target) && CanHelp(Promotable(*monster), Promotable(target), required);
            });
            for (const Monster& monster : GetMaterialsByElement(fitting, &target)) {
                // Requirements can overlap, but nobody is given up twice.
                if (!engine::Contains(materials, *monster->MUID)) materials.push_back(monster->MUID);
            }
        }
        return materials;
    }

    bool IsFree(const MonsterData& monster, const MonsterData& target) const {
        const auto kept = kept_.find(monster.MUID);
        return !taken_.contains(monster.MUID) && (kept == kept_.end() || kept->second == target.MUID);
    }

    const KeptFor& kept_;
    AutoUpgradeMonsterID target_;
    std::vector<AutoUpgradeMonsterID> requirements_;
    MonsterList free_;
    std::unordered_set<int> taken_;  // to be upgraded, or to be given up
};

}  // namespace

AutoUpgradePlan GetAutoUpgradeMonsters(MonsterGrade grade, ContentRarity rarity, const KeptFor& kept) {
    for (const AutoUpgradeData& stage : Rules().AutoUpgradeStages)
        if (stage.Target.Grade == grade && stage.Target.Rarity == rarity) return Planner(stage, kept).Plan();
    return {};
}

AutoUpgradePlan GetAutoUpgradeMonsters(const KeptFor& kept) {
    AutoUpgradePlan plan;
    for (const AutoUpgradeData& stage : Rules().AutoUpgradeStages) {
        plan = Planner(stage, kept).Plan();
        if (CanAnybodyRise(plan)) return plan;
    }
    plan.Materials.Clear();
    return plan;
}

bool CanAnybodyRise(const AutoUpgradePlan& plan) {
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
