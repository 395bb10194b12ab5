/*
 * Checks which creatures the automatic upgrade would raise and which it would give up for them.
 * The tests fill the player's collection through Own, adjust the shared upgrade configuration, and
 * compare the plan, which maps the id of each rising creature to the ids of its materials. The
 * configured stages are tried in order, and each names the creatures that may rise and the
 * materials allowed. Ids count up from 0 with the calls of Own, so the numbers in an expected plan
 * are positions in that order.
 */
#include "data/monsters/auto_upgrade.h"

#include "data/monsters/monster_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/rules_test.h"

using namespace game;
using namespace game::UtilityMethods;

namespace {

using Plan = engine::OrderedMap<int, std::vector<int>>;
using enum MonsterGrade;
constexpr auto All = ContentRarity::All, Common = ContentRarity::Common, Rare = ContentRarity::Rare;

struct Monster {
    MonsterGrade grade = D;
    int level = 1;
    ElementType element = ElementType::Fire;
    ContentRarity rarity = Common;
    int rating = 10;
    unsigned species = 1;
};

class AutoUpgrade : public RulesTest {
protected:
    AutoUpgrade() {
        data.PvPData = std::make_shared<UserPvPData>();
        // To rise from D, a creature takes two others of grade D.
        config.UpgradeDataByGrade[D] = {.CostAmount = 2, .CostType = UpgradeCostType::Any};
        // A single stage: creatures of grade D and any rarity may rise, and they take others of
        // the same kind.
        config.AutoUpgradeStages = {{{All, D}, {{All, D}}}};
    }

    // Adds a creature with the next id, starting at 0.
    MonsterData& Own(const Monster& wanted) {
        const int id = data.PlayerMonsters.Count();
        auto monster = std::make_shared<MonsterData>();
        monster->MUID = id;
        monster->TID = wanted.species;
        monster->Grade = wanted.grade;
        monster->Level = wanted.level;
        monster->Element = wanted.element;
        monster->Rarity = wanted.rarity;
        monster->Rating = wanted.rating;
        // The creature and PlayerMonsterInitData share this object, so a lock or shiny flag set
        // through one is seen through the other.
        monster->InitData = std::make_shared<MonsterInitData>();
        data.PlayerMonsters.Add(id, monster);
        data.PlayerMonsterInitData.Add(id, monster->InitData);
        return *monster;
    }

    MonsterUpgradeConfig& config = MonsterUpgradeDataTable::Instance()->ConfigData;
};

}  // namespace

TEST_F(AutoUpgrade, HighestLevelsGetTheWeakestMaterials) {
    Own({});  // the first creature can rise, but is never given up
    Own({.level = 5, .rating = 40});
    Own({.level = 9, .rating = 50});
    Own({.rating = 30});
    Own({.rating = 20});
    Own({.level = 2, .rating = 60});
    Own({.grade = C});
    // Creature 2 has the highest level and takes ratings 20 and 30. Next would be 1, but only 5 is
    // left for it, as 0 can't be given up. So 0 rises and takes both, 40 before 60.
    EXPECT_EQ(GetAutoUpgradeMonsters().Materials, (Plan{{2, {4, 3}}, {0, {1, 5}}}));
}

TEST_F(AutoUpgrade, AtTheSameLevelShinyCreaturesRiseFirst) {
    for (int i = 0; i < 5; ++i) Own({.level = 5});
    data.PlayerMonsters[1]->InitData->BoostAttack = 0.1f;
    data.PlayerMonsters[3]->InitData->IsShiny = true;
    // A boost alone gives no precedence: creature 1 isn't raised and is even used up. Afterwards 0
    // and 4 are left, too few for another rise.
    EXPECT_EQ(GetAutoUpgradeMonsters().Materials, (Plan{{3, {1, 2}}}));
}

TEST_F(AutoUpgrade, TeamMembersAreNotGivenUp) {
    for (int i = 0; i < 5; ++i) Own({.level = 10 - i});
    // An empty place in a team is -1. With 0 exempt as the first creature and 1 to 3 in teams,
    // only 4 can be given up.
    user().UserTeamData.Teams = {{{1, 2, -1}}};
    data.PvPData->PvPTeamData.Teams = {{{3, -1, -1}}};
    EXPECT_TRUE(IsMonsterInAnyTeam(2));
    EXPECT_TRUE(IsMonsterInAnyTeam(3));
    EXPECT_FALSE(IsMonsterInAnyTeam(4));
    EXPECT_TRUE(GetAutoUpgradeMonsters().Materials.Empty());  // one creature to give up isn't enough
    Own({});
    EXPECT_EQ(GetAutoUpgradeMonsters().Materials, (Plan{{0, {4, 5}}}));
}

TEST_F(AutoUpgrade, LockedCreaturesAreUsedLast) {
    Own({});
    Own({.level = 9});
    Own({.rating = 1});
    Own({.rating = 20});
    Own({.rating = 30});
    for (const int locked : {0, 2}) data.PlayerMonsterInitData[locked]->IsLocked = true;
    EXPECT_EQ(GetAutoUpgradeMonsters().Materials, (Plan{{1, {3, 4}}}));
    Own({.rating = 40});
    // Creature 5 is used before the locked 2, although its rating is 40 and the other's is 1.
    EXPECT_EQ(GetAutoUpgradeMonsters().Materials, (Plan{{1, {3, 4}}, {0, {5, 2}}}));
}

TEST_F(AutoUpgrade, MaterialsDependOnTheCostType) {
    const MonsterData& target = Own({.species = 1});
    Own({.species = 1});
    Own({.species = 2});
    Own({.element = ElementType::Water, .species = 1});
    const auto takes = [&](UpgradeCostType type) {
        config.UpgradeDataByGrade[D].CostType = type;
        std::vector<int> ids;
        for (const auto& monster : GetMaterialsByElement(data.PlayerMonsters.List(), &target))
            ids.push_back(monster->MUID);
        return ids;
    };
    // Creature 3 has the right species but the wrong element, and SameMonster asks for both.
    EXPECT_EQ(takes(UpgradeCostType::SameMonster), std::vector({1}));
    EXPECT_EQ(takes(UpgradeCostType::SameElement), std::vector({1, 2}));
    EXPECT_EQ(takes(UpgradeCostType::Any), std::vector({1, 2, 3}));
    EXPECT_TRUE(GetMaterialsByElement(data.PlayerMonsters.List(), nullptr).empty());

    // Any element will do, but at least one creature must share the target's.
    EXPECT_TRUE(GetMaterialsByElement({data.PlayerMonsters[3]}, &target).empty());
}

TEST_F(AutoUpgrade, MaterialsMustMeetTheRequirements) {
    config.AutoUpgradeStages = {{{Rare, C}, {{All, D_Plus}, {Common, D}, {All, D}}}};
    config.UpgradeDataByGrade[C] = {.CostAmount = 4, .CostType = UpgradeCostType::Any};
    Own({.grade = C});
    Own({.grade = C, .rarity = Rare});
    Own({.grade = D_Plus});
    Own({.rarity = ContentRarity::Mythical});  // rarer than the target
    Own({.rarity = Rare, .rating = 1});
    Own({.rating = 7});
    EXPECT_TRUE(GetAutoUpgradeMonsters().Materials.Empty());  // no creature counts for two requirements
    Own({.rating = 5});
    // Creature 3 is too rare, which leaves exactly the four needed. The common ones come before
    // the rare 4 despite its rating of 1, and D_Plus comes last.
    EXPECT_EQ(GetAutoUpgradeMonsters(C, Rare).Materials, (Plan{{1, {6, 5, 4, 2}}}));
    EXPECT_TRUE(GetAutoUpgradeMonsters(C, All).Materials.Empty());
}

TEST_F(AutoUpgrade, FirstStageInWhichACreatureCanRiseCounts) {
    config.UpgradeDataByGrade[C] = {.CostAmount = 1, .CostType = UpgradeCostType::Any};
    config.AutoUpgradeStages = {{{All, D}, {{All, D}}}, {{Common, C}, {{All, D}}}, {{Rare, C}, {{All, D}}}};
    Own({.grade = C, .rarity = Rare});
    Own({});
    // Stage one fails because creature 1 would need two others of grade D. Stage two wants a
    // common creature, but 0 is rare. So stage three decides, and 0 takes 1.
    const AutoUpgradePlan plan = GetAutoUpgradeMonsters();
    EXPECT_EQ(plan.Materials, (Plan{{0, {1}}}));
    EXPECT_EQ(std::pair(plan.TargetGrade, plan.TargetRarity), std::pair(C, Rare));

    // A stage is skipped if all of its creatures are locked, because none of them can rise.
    Own({.grade = C});
    data.PlayerMonsterInitData[2]->IsLocked = true;
    EXPECT_EQ(GetAutoUpgradeMonsters().Materials, (Plan{{0, {1}}}));
    data.PlayerMonsterInitData[0]->IsLocked = true;
    EXPECT_TRUE(GetAutoUpgradeMonsters().Materials.Empty());

    config.AutoUpgradeStages.clear();
    EXPECT_EQ(GetAutoUpgradeMonsters().TargetGrade, Unset);
}

TEST_F(AutoUpgrade, LockedCreaturesAndNextGradesAreFound) {
    for (int i = 0; i < 3; ++i) Own({});
    EXPECT_FALSE(IsAnyMonsterLocked(0, {1, 2}));
    data.PlayerMonsterInitData[2]->IsLocked = true;
    EXPECT_TRUE(IsAnyMonsterLocked(0, {1, 2}));
    // The target itself is checked too, even without materials.
    EXPECT_TRUE(IsAnyMonsterLocked(2, {}));
    EXPECT_THROW(IsAnyMonsterLocked(0, {7}), std::out_of_range);

    // S, D_Plus and Unset have no next grade and are returned unchanged.
    for (const auto& [grade, next] :
         {std::pair(D, C), {C, B}, {B, A}, {A, S}, {S, S}, {D_Plus, D_Plus}, {Unset, Unset}})
        EXPECT_EQ(GetNextMonsterGrade(grade), next);
}
