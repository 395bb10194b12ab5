// Conditions in content records, in the form that files contain.
#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/enable_via_cohort.h"
#include "content/catalogue/events.h"
#include "data/layer/data_layer.h"
#include "data/messages/player.h"
#include "data/monsters/monster_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/record_test.h"
#include "data/rules/player_actions.h"
#include "game_test.h"

using namespace game;

namespace {

// Tests change the records of a signed-in player and then evaluate conditions written as JSON, so
// parsing, storage and evaluation are covered together.
class ConditionalsTest : public RecordTest {
protected:
    void SetUp() override {
        RecordTest::SetUp();
        SignIn();
    }
    // This needs a signed-in player. After a test has set `UserGameData` to null, it must not be
    // called any more.
    static UserData& User() { return *DataLayer::Instance()->UserGameData; }

    // Parses a condition, converts it to BSON and back, and returns whether it holds.
    static bool Check(const std::string& rule) {
        const auto parsed = engine::FromAsset<MultiConditional>(R"({"conditionals":[)" + rule + "]}", "test");
        // The trip through BSON makes a check fail if a condition loses its type or one of its
        // fields when it is stored.
        const auto conditional = engine::FromBson<MultiConditional>(engine::ToBson(*parsed));
        // A failed conversion gives false, just like a condition that doesn't hold, so a false
        // result alone doesn't prove that the rule was understood.
        return conditional && conditional->CheckCondition();
    }
};

// Returns a MultiConditional with a condition for each digit: the player must have reached that level.
std::string Combine(const char* mode, const char* levels) {
    // Each character becomes one level, so levels above 9 can't be written. "35" gives two
    // conditions, for level 3 and level 5.
    std::string children;
    for (const char* level = levels; *level; ++level)
        children +=
            std::string(level == levels ? "" : ",") + R"({"$type":"PlayerLevelConditional","Level":)" + *level + "}";
    return std::string(R"({"$type":"MultiConditional","mode":")") + mode + R"(","conditionals":[)" + children + "]}";
}

}  // namespace

TEST_F(ConditionalsTest, MultiConditionalSupportsAndOrXor) {
    User().lvl = 5;
    // At level 5, the digits up to 5 hold and 6 and 9 don't. Without any conditions, AND holds
    // while OR and XOR don't. XOR holds for "59", where one condition is met, but not for "559",
    // where two are.
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"AND", "", true},   {"OR", "", false},  {"XOR", "", false},  {"AND", "35", true},  {"AND", "36", false},
        {"OR", "96", false}, {"OR", "95", true}, {"XOR", "59", true}, {"XOR", "559", false}};
    for (const auto& [mode, levels, holds] : cases) EXPECT_EQ(Check(Combine(mode, levels)), holds) << mode << levels;
    EXPECT_TRUE(Check(R"({"$type":"NotConditional","Target":{"$type":"PlayerLevelConditional","Level":6}})"));
}

TEST_F(ConditionalsTest, PlayerConditionsFollowThePlayersRecords) {
    const std::string cohort = R"({"$type":"CohortConditional","Cohort":"prices","Group":"low"})";
    const std::string note = R"({"$type":"CompareGenericUserDataValueConditional","Key":"seen"})";
    const std::string calendar = R"({"$type":"HasHadCalendarConditional","CalendarID":7})";
    const std::string battle = R"({"$type":"BattleCompleteConditional","Node":3,"Tier":"Hard"})";
    const std::string starter = R"({"$type":"StarterMonsterConditional"})";
    const std::string species = R"({"$type":"HasMonsterConditional","monster":12})";
    const std::string element = R"({"$type":"HasElementConditional","ElementType":"Fire"})";
    const std::string team = R"({"$type":"HasElementConditional","ElementType":"Fire","Count":2})";
    const std::string has_paid = R"({"$type":"IsPAUConditional"})";
    // The starter condition works the other way round: it holds until the player has a starter,
    // while the others need something in the records. Checking them before the records change
    // shows that the later results come from those changes.
    EXPECT_TRUE(Check(starter));
    for (const std::string& rule : {cohort, note, calendar, battle, species, element, team, has_paid})
        EXPECT_FALSE(Check(rule)) << rule;

    auto membership = std::make_shared<PlayerCohortData>();
    membership->CohortName = "prices";
    membership->CohortValue = "low";
    User().CohortData.push_back(membership);
    User().GenericDataValues.Set("seen", "");
    User().CalendarData->CompletedCalendars->push_back(7);
    User().SetBattleProgressBit(3, BattleTier::Hard, true, MedalQuality::Gold);
    User().starter_pid = 12;
    User().is_pu = true;
    // This monster satisfies two rules at once: the species by its TID of 12, and the element by
    // being Fire.
    auto monster = std::make_shared<MonsterData>();
    monster->TID = 12;
    monster->Element = ElementType::Fire;
    DataLayer::Instance()->PlayerMonsters.Add(1, monster);
    EXPECT_FALSE(Check(starter));
    EXPECT_FALSE(Check(team));
    // The same record under a second key counts as a second monster, which meets the `Count` of 2.
    DataLayer::Instance()->PlayerMonsters.Add(2, monster);
    for (const std::string& rule : {cohort, note, calendar, battle, species, element, team, has_paid})
        EXPECT_TRUE(Check(rule)) << rule;
}

TEST_F(ConditionalsTest, SeasonConditionHoldsOnlyDuringTheSeason) {
    auto& season = ContentLayer::Instance()->AddTable<ContentSeasonalEventData>().Add(4);
    season._AvailableBegin = 100;
    season._AvailableEnd = 200;
    // The time is within the season, but that isn't enough: the player's own records must name
    // season 4 as active, too.
    SetTime(150);
    const std::string rule = R"({"$type":"HasSeasonalEventConditional"})";
    EXPECT_FALSE(Check(rule));
    User().SeasonalEventData->ActiveSeasonalEvent = 4;
    EXPECT_TRUE(Check(rule));
    // The end doesn't belong to the season, so the condition is false at exactly 200 although the
    // player's record still names it.
    SetTime(200);
    EXPECT_FALSE(Check(rule));
}

TEST_F(ConditionalsTest, PlayerWithoutRecordsCountsAsNew) {
    // Without records, the player has no starter and hasn't reached even level 1. Both conditions
    // must give an answer here instead of reading the missing data.
    DataLayer::Instance()->UserGameData = nullptr;
    EXPECT_TRUE(Check(R"({"$type":"StarterMonsterConditional"})"));
    EXPECT_FALSE(Check(R"({"$type":"PlayerLevelConditional","Level":1})"));
}

TEST_F(ConditionalsTest, EnableViaCohortDecidesOnlyOnce) {
    engine::Object* object = engine::Object::Create("Offer");
    auto* choice = object->Add<EnableViaCohort>();
    // The new player belongs to no cohort, so the condition fails and the first step deactivates
    // the object.
    choice->cohortConditional.Cohort = "prices";
    engine::Loop::Step(0.1f);
    EXPECT_TRUE(choice->Initialised);
    EXPECT_FALSE(object->ActiveSelf());
    // Something else may show the object later. The condition still fails, so the object stays
    // active only because the decision isn't made again.
    object->SetActive(true);
    engine::Loop::Step(0.1f);
    EXPECT_TRUE(object->ActiveSelf());
}

TEST_F(ConditionalsTest, AchievementIsVisibleOnceItsPrerequisitesAreMet) {
    auto& table = ContentLayer::Instance()->AddTable<ContentAchievementData>();
    // Record 2 needs both level 3 and achievement 1. Record 3 has a prerequisite that can't be
    // read, and record 4 has a bad reward next to a valid prerequisite.
    table.PopulateTableInternal(R"({"DataList":[{"PID":1,"Threshold":10},
        {"PID":2,"Threshold":5,"Prerequisites":"Level|3|PID|1"},{"PID":3,"Prerequisites":"Size|3"},
        {"PID":4,"Rewards":"SoftCurrency,many","Prerequisites":"Level|9"}]})",
                                "test");
    const ContentAchievementData& second = *table.GetObject(2);
    EXPECT_EQ(second.CurrentState(), AchievementState::Hidden);
    // The level is enough now, but achievement 1 is still open, so one of the two prerequisites
    // isn't met.
    User().lvl = 3;
    EXPECT_FALSE(second.Visible());

    // The record is returned so that a test can change it in place after it has been added to the
    // player's achievements.
    const auto progress = [](unsigned pid, int value) {
        auto record = std::make_shared<PlayerAchievementData>();
        record->PID = pid;
        record->Progress = value;
        DataLayer::Instance()->PlayerAchievements.Add(pid, record);
        return record;
    };
    progress(1, 10);  // complete, although its rewards haven't been collected
    EXPECT_EQ(second.CurrentState(), AchievementState::InProgress);
    // A progress of 5 reaches the threshold of 5, so the achievement is complete and its reward is
    // waiting.
    const auto own = progress(2, 5);
    EXPECT_EQ(second.CurrentState(), AchievementState::CompleteReward);
    // Collected rewards outweigh the progress: with 0 of 5, the achievement still counts as
    // complete.
    own->Progress = 0;
    own->RewardsCollected = true;
    EXPECT_EQ(second.CurrentState(), AchievementState::CompleteCollected);
    EXPECT_TRUE(table.GetObject(3)) << "an invalid prerequisite doesn't remove the record";
    // The player is at level 3 and the record needs 9. It would be visible if the bad reward had
    // made the loader drop the prerequisite.
    EXPECT_FALSE(table.GetObject(4)->Visible()) << "invalid rewards don't affect the prerequisites";
}
