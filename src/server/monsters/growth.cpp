// Creatures gain levels for stones and coins, and grades if other creatures are given up for them. The server
// calculates the prices itself.

#include <algorithm>
#include <functional>

#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/server_config.h"
#include "content/global.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/promotion.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/prices.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "server/core/dev_server_rewards.h"
#include "server/monsters/dev_server_monsters.h"
#include "server/users/letters.h"

namespace game {
namespace {

using Monsters = DevServerMonsters::Monsters;

const MonsterUpgradeDataTable& Rules() {
    return *MonsterUpgradeDataTable::Instance();
}

// The step is that of the grade the creature has now. A caller that keeps the reference across
// RaiseGrade still has the step of the old grade, and both upgrade handlers take the boost amount
// from it.
const UpgradeData& NextStepOf(const MonsterInitData& monster) {
    return Rules().ConfigData.UpgradeDataByGrade.at(MonsterGrade(*monster.grd));
}

// ---- The creatures that are given up for an upgrade ----

// Removes the creatures from the collection immediately, so that none of them is given up twice.
Monsters TakeOut(Stored<MonsterInitData>& collection, const std::vector<int>& ids) {
    // Creatures that stay move to the front in their old order, and `taken` is the tail with those
    // to give up. They are copied out before the erase, which ends that range.
    const auto taken = std::ranges::stable_partition(
        collection.DataList, [&](const auto& monster) { return !engine::Contains(ids, *monster->mid); });
    Monsters materials(taken.begin(), taken.end());
    collection.DataList.erase(taken.begin(), taken.end());
    // An unknown ID or a repeated one leaves fewer creatures than IDs. For example, the IDs 7 and
    // 7 find one creature, and 1 against 2 is refused. The collection has already been shortened
    // by then, so a caller mustn't go on with it after this error.
    if (materials.size() != ids.size()) throw Refusal(ErrorType::UpgradeInvalidMaterialMonster);
    return materials;
}

std::vector<int> IDsOf(const Monsters& monsters) {
    std::vector<int> ids;
    for (const auto& monster : monsters) ids.push_back(monster->mid);
    return ids;
}

// Refuses to give up creatures that the player wants to keep, even if the client asks for it.
engine::Async<void> RefuseIfAnyMustStay(PlayerRecords player, Monsters materials) {
    const StayReason reason = co_await DevServerMonsters::GetStayReason(player, std::move(materials));
    // A lock has an error of its own. The other reasons are reported as unsuitable material.
    if (reason == StayReason::Locked) throw Refusal(ErrorType::UpgradeLockedMonster);
    if (reason != StayReason::None) throw Refusal(ErrorType::UpgradeInvalidMaterialMonster);
}

// ---- The effects of an upgrade ----

void RaiseGrade(MonsterInitData& monster) {
    if (!UtilityMethods::CanRise(monster, *monster.Content())) throw Refusal(ErrorType::UpgradeAlreadyMax);
    monster.grd += 1;
}

// The draw wins in the top part of its range: with a chance of 0.25 it must be at least 0.75.
bool IsLucky(float chance) {
    return engine::RandomDouble() + chance >= 1;
}

// Adds the amount to one attribute and stops at the limit from the table. With a limit of 0.5, a
// boost of 0.45 plus 0.1 becomes 0.5, and the rest is lost.
void Boost(MonsterInitData& monster, MonsterAttribute attribute, float amount) {
    const MaximumBoostData& most = Rules().ConfigData.MaxBoostData;
    const auto raise = [amount](Property<float>& boost, float limit) { boost = std::min(boost + amount, limit); };
    if (attribute == MonsterAttribute::Attack) raise(monster.BoostAttack, most.Attack);
    if (attribute == MonsterAttribute::Health) raise(monster.BoostHealth, most.Health);
    if (attribute == MonsterAttribute::Ability) raise(monster.BoostAbility, most.Ability);
}

// Copies the kind and grade now, not when the callback runs. Both handlers call it after
// RaiseGrade, so a rise is counted under the new grade, and a boost attempt under the unchanged
// one.
void CountUpgrade(const PlayerRecords& player, const MonsterInitData& monster) {
    player.AfterPush([user = player.UserID(), kind = *monster.tid, grade = MonsterGrade(*monster.grd)] {
        Stats::LogStat(user, StatType::UpgradeMonster, 1, {Stats::PID(kind), Stats::Grade(grade)});
    });
}

}  // namespace

// Gives null if the collection has no creature with this ID. The upgrade handlers also use that
// after TakeOut, to notice that a creature was itself given up.
std::shared_ptr<MonsterInitData> DevServerMonsters::Find(const Stored<MonsterInitData>& monsters, int id) {
    const auto found =
        std::ranges::find_if(monsters.DataList, [id](const auto& monster) { return *monster->mid == id; });
    return found == monsters.DataList.end() ? nullptr : *found;
}

// Collects the story and arena teams first, then asks about the creatures in turn and returns the
// first reason found, so the order of the list decides which reason a mixed group gets. A player
// without an arena record simply has no arena teams.
engine::Async<StayReason> DevServerMonsters::GetStayReason(PlayerRecords player, Monsters monsters) {
    TeamData story, arena;
    story.AddTeams(*(co_await player.LoadData<UserData>())->teams);
    if (const auto profile = co_await player.FindData<UserPvPData>()) arena.AddTeams(*profile->Teams);
    for (const auto& monster : monsters)
        if (const StayReason reason = UtilityMethods::GetStayReason(*monster, story, arena); reason != StayReason::None)
            co_return reason;
    co_return StayReason::None;
}

// ---- Levels ----

// The price is that of the next level, no matter how many levels are requested.
Reply<MLevelUp> DevServerMonsters::Serve(MLevelUp::CMsg request, PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    const auto monster = Find(*monsters, request.MonsterID);
    const auto* kind = monster ? monster->Content() : nullptr;
    if (!kind) throw Refusal(ErrorType::LevelUpInvalidMonster);
    // The request is cut to the limit of the creature's grade: with a limit of 30, a wish for 40
    // becomes 30. If that isn't above the present level, there is nothing to gain and the request
    // is refused.
    const int level = std::min(request.DesiredLevel, Rules().GetMaxLevelForGrade(MonsterGrade(*monster->grd)));
    if (monster->lvl >= level) throw Refusal(ErrorType::LevelUpInvalidLevel);

    const auto purse = co_await player.LoadData<UserCurrencyData>();
    MLevelUp::SMsg reply;
    // Checks one currency and notes its cost as a reward with a negative quantity. Nothing is
    // taken from the purse here. ApplyRewards gets all the costs together at the end, after the
    // last check.
    const auto pay = [&](int type, unsigned pid, int cost) {
        if (!purse->HasSufficientCurrency(type, cost, pid)) throw Refusal(ErrorType::LevelUpInsufficientCurrency);
        reply.Results.push_back({.RewardType = type,
                                 .Quantity = -cost,
                                 .ObjectId = pid,
                                 .TrackingSource = RewardSourceType::MonsterLevelUp});
    };
    const UtilityMethods::LevelPrice price = UtilityMethods::GetLevelUpPrice(*monster, monster->lvl + 1);
    // Stones of the creature's own element and those for ElementType::All are separate costs,
    // looked up by element. A zero cost is left out, so the reply has no empty entry for it.
    for (const auto& [cost, element] :
         {std::pair(price.ElementStones, kind->Element), {price.OddStones, ElementType::All}})
        if (cost > 0) pay(ZXObjectType::ManaStone, ContentManaStoneData::GetManaStonePID(element), cost);
    pay(ZXObjectType::SoftCurrency, 0, price.Coins);

    // The client has another grade for this creature, so the player was shown a lower limit.
    if (Rules().GetMaxLevelForGrade(MonsterGrade(request.Grade)) < level) throw Refusal(ErrorType::LevelUpInvalidLevel);

    // The gain is calculated when the callback is made, so this has to come before the new level
    // is set. From level 12 to 15 it logs 3; after the assignment it would log 0.
    player.AfterPush([user = player.UserID(), gained = level - monster->lvl] {
        Stats::LogStat(user, StatType::LevelUpMonster, gained);
    });
    monster->lvl = level;
    reply.Results = co_await DevServerRewards::ApplyRewards(player, std::move(reply.Results));
    reply.NewInitData = engine::ToJson(*monster);
    co_return reply;
}

// Bases the level of a dropped creature on the player's own collection. The levels are sorted from
// high to low and the configured index picks one. For levels 40, 30 and 20, index 1 and a
// variation of 5, the base is 30 and the call is RandomInt(25, 31).
engine::Async<int> DevServerMonsters::GetLevelForMonsterDrop(PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    std::vector<int> levels;
    for (const auto& monster : monsters->DataList) levels.push_back(monster->lvl);
    std::ranges::sort(levels, std::greater());
    const size_t place = size_t(Global::SConfig->MonsterDropBaseMonsterIndex);
    // With too few creatures the level is 1. A negative index turns into a huge size_t and ends
    // here too.
    if (place >= levels.size()) co_return 1;
    const int lowest = levels[place] - Global::SConfig->MonsterDropNegativeLevelVariation;
    co_return std::max(1, engine::RandomInt(lowest, levels[place] + 1));
}

// ---- Grades ----

bool DevServerMonsters::AreMaterialMonstersValid(const Monsters& materials, const MonsterInitData& monster,
                                                 bool isBoost) {
    // A rise needs exactly the number of materials in the step. A boost has no fixed number, since
    // its chance depends on what is given. In both cases CanHelp must accept each material for
    // this creature.
    const UpgradeData& step = NextStepOf(monster);
    const ContentMonsterData* target = monster.Content();
    if (!target || (!isBoost && int(materials.size()) != step.CostAmount)) return false;
    return std::ranges::all_of(materials, [&](const auto& material) {
        const ContentMonsterData* kind = material->Content();
        return kind && UtilityMethods::CanHelp(Promotable(*material, *kind), Promotable(monster, *target));
    });
}

// Stricter than the check for a single upgrade: the creature needs a stage for its rarity and
// grade, and each material must fit at least one entry of that stage.
bool DevServerMonsters::AreMaterialMonstersValidForAutoUpgrade(const Monsters& materials,
                                                               const MonsterInitData& monster) {
    const UpgradeData& step = NextStepOf(monster);
    const ContentMonsterData* target = monster.Content();
    if (!target || int(materials.size()) != step.CostAmount) return false;
    const auto& stages = Rules().ConfigData.AutoUpgradeStages;
    // The first stage that fits wins, so the order of the table matters: an entry for all rarities
    // at grade 3 hides a later one for a single rarity at grade 3.
    const auto stage = std::ranges::find_if(stages, [&](const AutoUpgradeData& each) {
        const bool right_rarity = each.Target.Rarity == ContentRarity::All || each.Target.Rarity == target->Rarity;
        return right_rarity && int(each.Target.Grade) == monster.grd;
    });
    if (stage == stages.end()) return false;
    return std::ranges::all_of(materials, [&](const auto& material) {
        const ContentMonsterData* kind = material->Content();
        return kind && std::ranges::any_of(stage->ValidMaterial, [&](const AutoUpgradeMonsterID& valid) {
                   return UtilityMethods::CanHelp(Promotable(*material, *kind), Promotable(monster, *target), valid);
               });
    });
}

// A mythical creature of the highest grade can't rise. Instead it gets a chance of a boost, which grows with what is
// given up for it.
Reply<MUpgrade> DevServerMonsters::Serve(MUpgrade::CMsg request, PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    const auto monster = Find(*monsters, request.MonsterID);
    if (!monster || !monster->Content()) throw Refusal(ErrorType::UpgradeInvalidMonster);
    const Monsters materials = TakeOut(*monsters, request.MaterialMIDs);
    const UpgradeData& step = NextStepOf(*monster);

    // Decided before RaiseGrade can change the grade, since it settles how the materials are
    // checked and which chance applies.
    MUpgrade::SMsg reply{.WasBoostAttempt = Rules().CanBeBoosted(*monster, monster->Content()->Rarity)};
    // TakeOut has removed the materials, so the creature is missing now if its own ID was among
    // them. The pointer from before is still valid and wouldn't show it.
    const bool takes_itself = !Find(*monsters, request.MonsterID);
    if (takes_itself || !AreMaterialMonstersValid(materials, *monster, reply.WasBoostAttempt))
        throw Refusal(ErrorType::UpgradeInvalidMaterialMonster);
    co_await RefuseIfAnyMustStay(player, materials);

    float chance = step.BoostChance;
    if (reply.WasBoostAttempt) {
        const MonsterFactory& factory = *MonsterFactory::Instance();
        std::vector<std::shared_ptr<MonsterData>> given;
        for (const auto& material : materials) given.push_back(factory.GenerateMonsterData(material));
        chance = Rules().CalculateBoostPercentage(*factory.GenerateMonsterData(monster), given);
    } else {
        RaiseGrade(*monster);
    }
    // Follows RaiseGrade, so the attribute is chosen for the creature as it is after the rise.
    if (IsLucky(chance)) {
        reply.AttributeBoosted = Rules().GetRandomIncompleteAttribute(*monster);
        Boost(*monster, reply.AttributeBoosted, step.BoostAmount);
    }
    CountUpgrade(player, *monster);

    reply.RemovedMonsterIDs = IDsOf(materials);
    const auto user = co_await player.LoadData<UserData>();
    user->monster_count = int(monsters->DataList.size());
    SayGoodbye(player, *user, materials, NewHome::Lake);
    reply.Results = co_await DevServerRewards::ApplyRewards(player, UtilityMethods::GetHelperRefunds(materials));
    reply.NewInitData = monster->Copy();
    co_return reply;
}

// Upgrades all of these creatures, or none.
Reply<MAutoUpgrade> DevServerMonsters::Serve(MAutoUpgrade::CMsg request, PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    MAutoUpgrade::SMsg reply;
    Monsters given;
    // All entries take their materials from the same collection, one after another. A creature
    // that one entry has used up can't be found by the next, neither as material nor as a target.
    for (const auto& [id, material_ids] : request.MonstersToUpgrade) {
        const auto monster = Find(*monsters, id);
        if (!monster || !monster->Content()) throw Refusal(ErrorType::UpgradeInvalidMonster);
        const Monsters materials = TakeOut(*monsters, material_ids);
        if (monster->IsLocked) throw Refusal(ErrorType::UpgradeLockedMonster);
        co_await RefuseIfAnyMustStay(player, materials);
        if (!AreMaterialMonstersValidForAutoUpgrade(materials, *monster))
            throw Refusal(ErrorType::UpgradeInvalidMaterialMonster);

        const UpgradeData& step = NextStepOf(*monster);
        RaiseGrade(*monster);
        const MonsterAttribute attribute = Rules().GetRandomIncompleteAttribute(*monster);
        if (IsLucky(step.BoostChance)) Boost(*monster, attribute, step.BoostAmount);
        CountUpgrade(player, *monster);
        reply.NewMonsters.push_back({monster->Copy(), attribute});
        // Gathered over all entries, so that the goodbye, the count and the refunds are done once
        // for the whole request.
        given.insert(given.end(), materials.begin(), materials.end());
    }
    // A creature can't be upgraded and also be given up for another one.
    for (const auto& [id, material_ids] : request.MonstersToUpgrade)
        if (!Find(*monsters, id)) throw Refusal(ErrorType::UpgradeInvalidMaterialMonster);

    reply.RemovedMonsterIDs = IDsOf(given);
    const auto user = co_await player.LoadData<UserData>();
    user->monster_count = int(monsters->DataList.size());
    SayGoodbye(player, *user, given, NewHome::Lake);
    reply.Results = co_await DevServerRewards::ApplyRewards(player, UtilityMethods::GetHelperRefunds(given));
    co_return reply;
}

}  // namespace game
