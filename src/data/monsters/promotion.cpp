/*
 * Decides whether a creature can rise, which others can be used up for it, and what the player
 * gets back for them. The CanHelp overloads compare two Promotable snapshots and ignore teams and
 * locks, which GetStayReason checks on its own. HasHelpers joins both tests over the player's
 * list, and CanRiseNow builds on it. The functions that take a MonsterData look up the local
 * player in DataLayer, while the GetStayReason for a MonsterInitData gets its teams from the
 * caller.
 */
#include "data/monsters/promotion.h"

#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/reward_data.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"

namespace game {

Promotable::Promotable(const MonsterData& monster)
    : id(monster.MUID), species(monster.TID), element(monster.Element), rarity(monster.Rarity), grade(monster.Grade) {}

// `kind` must be the species of `monster`: element and rarity come from there, only id and grade
// from the creature itself.
Promotable::Promotable(const MonsterInitData& monster, const ContentMonsterData& kind)
    : id(monster.mid),
      species(kind.PID),
      element(kind.Element),
      rarity(kind.Rarity),
      grade(MonsterGrade(*monster.grd)) {}

namespace UtilityMethods {
namespace {

const MonsterUpgradeDataTable& Grades() {
    return *MonsterUpgradeDataTable::Instance();
}

// Nobody can be their own helper, whatever the cost type. Types other than SameMonster and
// SameElement accept everyone else.
bool IsAlike(UpgradeCostType type, const Promotable& helper, const Promotable& monster) {
    if (helper.id == monster.id) return false;
    if (type == UpgradeCostType::SameMonster) return helper.species == monster.species;
    return type != UpgradeCostType::SameElement || helper.element == monster.element;
}

}  // namespace

// While the rarity allows a higher grade, only IsMaxBoosts can stop the creature. At its highest
// grade, CanBeBoosted alone decides.
bool CanRise(const MonsterInitData& monster, const ContentMonsterData& kind) {
    const bool has_next = monster.grd < int(Grades().GetMaximumGradeForRatity(kind.Rarity));
    return has_next ? !Grades().IsMaxBoosts(monster) : Grades().CanBeBoosted(monster, kind.Rarity);
}

// With cost type Any, the helper's grade doesn't matter, but it still can't be rarer than the
// monster.
bool CanHelp(const Promotable& helper, const Promotable& monster) {
    const UpgradeData& step = Grades().ConfigData.UpgradeDataByGrade.at(monster.grade);
    return helper.rarity <= monster.rarity && IsAlike(step.CostType, helper, monster) &&
           (step.CostType == UpgradeCostType::Any || helper.grade == step.CostGrade);
}

// Here `wanted` replaces the step's CostGrade, and a specific rarity must match exactly. The cost
// type still comes from the monster's current grade.
bool CanHelp(const Promotable& helper, const Promotable& monster, const AutoUpgradeMonsterID& wanted) {
    const UpgradeData& step = Grades().ConfigData.UpgradeDataByGrade.at(monster.grade);
    const bool is_wanted =
        wanted.Rarity == ContentRarity::All ? helper.rarity <= monster.rarity : helper.rarity == wanted.Rarity;
    return is_wanted && helper.grade == wanted.Grade && IsAlike(step.CostType, helper, monster);
}

// The first reason that applies wins: a locked member of a team gives Team, not Locked.
StayReason GetStayReason(const MonsterInitData& monster, const TeamData& story, const TeamData& arena) {
    if (monster.mid == 0) return StayReason::First;
    if (story.MonsterInAnyTeam(int(monster.mid)) || arena.MonsterInAnyTeam(int(monster.mid))) return StayReason::Team;
    return monster.IsLocked ? StayReason::Locked : StayReason::None;
}

StayReason GetStayReason(const MonsterData& monster) {
    const DataLayer& data = *DataLayer::Instance();
    return GetStayReason(*monster.InitData, data.UserGameData->UserTeamData, data.PvPData->PvPTeamData);
}

// Counts down what is missing: a try for a boost takes one helper, a grade takes CostAmount. With
// a cost of 3, the loop stops at the third match.
bool HasHelpers(const MonsterData& monster, Helpers which) {
    const bool is_boost = Grades().CanBeBoosted(*monster.InitData, monster.Rarity);
    int missing = is_boost ? 1 : Grades().ConfigData.UpgradeDataByGrade.at(monster.Grade).CostAmount;
    const Promotable target(monster);
    for (const auto& helper : DataLayer::Instance()->PlayerMonsters.List()) {
        if (missing <= 0) break;
        // The player's first creature, with id 0, doesn't count even for Helpers::All.
        missing -= helper->MUID != 0 && CanHelp(Promotable(*helper), target) &&
                   (which == Helpers::All || GetStayReason(*helper) == StayReason::None);
    }
    return missing <= 0;
}

bool CanRiseNow(const MonsterData& monster) {
    return monster.CanUpgrade && FeatureController::IsPlaceOpen(State::Upgrade()) &&
           HasHelpers(monster, Helpers::Spare);
}

std::vector<RewardData> GetHelperRefunds(std::span<const std::shared_ptr<MonsterInitData>> helpers) {
    std::vector<RewardData> refunds;
    const auto add = [&refunds](int type, unsigned pid, int quantity) {
        refunds.push_back({.RewardType = type,
                           .Quantity = quantity,
                           .ObjectId = pid,
                           .TrackingSource = RewardSourceType::MonsterUpgrade});
    };
    for (const auto& helper : helpers) {
        for (const ContentRuneData* rune : helper->Runes())
            if (rune) add(ZXObjectType::Rune, rune->PID, 1);
        const ContentMonsterData* kind = helper->Content();
        // The runes are already in the list here, so a helper at level 1 or without content still
        // returns them.
        if (helper->lvl < 2 || !kind) continue;
        add(ZXObjectType::ManaStone, ContentManaStoneData::GetManaStonePID(kind->Element),
            Grades().CalculateTotalLevelUpManaStoneCost(helper->lvl, kind->Rarity, true, LevelUpCostType::Elemental));
    }
    return refunds;
}

}  // namespace UtilityMethods
}  // namespace game
