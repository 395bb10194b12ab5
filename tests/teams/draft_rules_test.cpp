/*
 * Checks how the rules for drafts judge a team. The first test parses single criteria from text
 * and compares three answers for each: whether it is met, how far, and the text for the player.
 * The second test judges whole teams against a task with two criteria. Both use a small catalogue
 * of three species instead of the shipped content.
 */
#include "teams/drafts/draft_rules.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/monsters.h"
#include "data/records/monster_init_data.h"
#include "engine/core/engine_test.h"

namespace game {

using Rules = TeamBuildingSystemUtils;

// Three species: a common one of fire, a common one of water, and a rare one of water.
class DraftRulesTest : public EngineTest {
protected:
    // The numbers matter: the criterion "PID,2,1" below means the frog.
    enum Kind : unsigned { kHen = 1, kFrog, kWhale };

    void SetUp() override {
        EngineTest::SetUp();
        auto& kinds = ContentLayer::Instance()->AddTable<ContentMonsterData>();
        for (const unsigned pid : {kHen, kFrog, kWhale}) {
            ContentMonsterData& kind = kinds.Add(pid);
            kind.Element = pid == kHen ? ElementType::Fire : ElementType::Water;
            kind.Rarity = pid == kWhale ? ContentRarity::Rare : ContentRarity::Common;
        }
    }
    // Each creature gets a new id, and the count goes on across tests, so no two creatures are
    // taken for the same one. Grade D is what the criterion "Grade,D,2" counts.
    static std::shared_ptr<MonsterInitData> Monster(Kind kind, int level = 1) {
        const auto monster = std::make_shared<MonsterInitData>();
        monster->mid = ++last_id, monster->tid = kind, monster->lvl = level, monster->grd = int(MonsterGrade::D);
        return monster;
    }
    static inline int last_id = 0;
};

TEST_F(DraftRulesTest, CriteriaReportHowFarTheyAreMet) {
    struct Case {
        const char* criterion;
        Rules::Team team;
        bool is_met;
        float amount;
        const char* text;
    };
    const auto hen = Monster(kHen, 30), frog = Monster(kFrog, 31), whale = Monster(kWhale, 29);
    // A criterion consists of a kind, a value and the number of creatures wanted. "Level,30,3"
    // counts the hen with 30 and the frog with 31 but not the whale with 29, which gives 2/3. A
    // wanted number of 0 forbids such creatures: one hen is already too many for "Element,Fire,0",
    // so the amount drops to 0.
    const Case cases[] = {
        {"Element,Fire,0", {frog}, true, 1, "0/0"},
        {"Element,Fire,0", {hen}, false, 0, "1/0"},
        {"Element,Water,2", {hen, frog}, false, 0.5f, "1/2"},
        {"Element,Water,2", {whale, frog}, true, 1, "2/2"},
        {"Level,30,3", {hen, frog, whale}, false, 2.0f / 3, "2/3"},
        {"Rarity,3,1", {whale}, true, 1, "1/1"},
        {"PID,2,1", {hen}, false, 0, "0/1"},
        {"Grade,D,2", {hen, frog}, true, 1, "2/2"},
        {"Battle,Boss,1", {hen}, false, 0, "0/1"},
    };
    for (const Case& each : cases) {
        const auto criterion = Stats::GetParamsFromStringWithThreshold(each.criterion).at(0);
        EXPECT_EQ(Rules::VerifyParam(criterion, each.team), each.is_met) << each.criterion;
        EXPECT_FLOAT_EQ(Rules::GetProgessAmount(criterion, each.team), each.amount) << each.criterion;
        EXPECT_EQ(Rules::GetProgessString(criterion, each.team), each.text) << each.criterion;
    }
}

TEST_F(DraftRulesTest, TeamsMustBeFullAndMeetAllCriteria) {
    ContentTBChallengeData task;
    task.MonstersRequired = 2;
    task.Parameters = "Element,Fire,1\nElement,Water,1";
    // Has to follow the assignment of the text, so that the task is judged by these two criteria.
    task.ResetParams();
    const auto hen = Monster(kHen), old_hen = Monster(kHen, 9), frog = Monster(kFrog);
    EXPECT_TRUE(Rules::VerifyTeam(task, {hen, frog}));
    EXPECT_FALSE(Rules::VerifyTeam(task, {hen}));
    EXPECT_FALSE(Rules::VerifyTeam(task, {hen, nullptr}));
    // The team is full, but both creatures are of fire, so the criterion for water fails.
    EXPECT_FALSE(Rules::VerifyTeam(task, {hen, old_hen}));
}

}  // namespace game
