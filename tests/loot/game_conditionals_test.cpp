// The conditions in loot tables, which look at the player, the battle and the time.

#include "loot/game_conditionals.h"

#include "content/catalogue/events.h"
#include "content/config/global_config.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "data/rules/rules_test.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_table.h"
#include "online/clock/standing_clock.h"

using namespace game;

namespace {

// Builds loot objects with a single condition and checks what the condition does to them. The
// conditions find the battle and the player through the group, which shares these objects with the
// fixture, so a test may still change the battle or the player's record after SetUp().
class GameConditionals : public RulesTest {
protected:
    void SetUp() override {
        battle->PID = 5;
        // One rating for each difficulty, from Normal upwards. With Hard selected, the battle
        // counts as rated 200.
        battle->Ratings = {100, 200, 300};
        // Only Normal has a token here, so the token condition finds none while Hard is selected.
        battle->MonsterTokens = {1};
        battle->SetUserSelectedTier(BattleTier::Hard);
        data.UserCurrencyData = std::make_shared<UserCurrencyData>();
        group->SetConditionalData(battle);
        group->SetConditionalData(data.UserGameData);
        group->SetConditionalData(data.UserCurrencyData);
    }

    // Returns whether an object with this condition can still be drawn.
    template <class Condition>
    bool Stays(const std::function<void(Condition&)>& set) {
        return Checked<KeyRollableObject>(set).Enabled;
    }
    // Takes the object by value and returns the changed copy, so a test can use the same starting
    // object for several conditions.
    template <class Object, class Condition>
    Object Checked(const std::function<void(Condition&)>& set, Object object = {}) {
        auto condition = std::make_shared<Condition>();
        set(*condition);
        // The group comes first, because CheckConditionals() needs it to reach the battle and the
        // player.
        object.OwningGroup = group;
        object.Conditionals = {condition};
        object.CheckConditionals();
        return object;
    }

    const std::shared_ptr<BattleTableEntry> battle = std::make_shared<BattleTableEntry>();
    const std::shared_ptr<RollableTableGroup> group = std::make_shared<RollableTableGroup>();
};

TEST_F(GameConditionals, ObjectsDropOnlyInTheRightBattles) {
    EXPECT_TRUE(Stays<BattleTierRollableConditional>([](auto& c) { c.Difficulty = BattleTier::Hard; }));
    EXPECT_FALSE(Stays<BattleTierRollableConditional>([](auto& c) { c.Difficulty = BattleTier::Normal; }));
    // The battle's PID is 5, and GreaterThan holds because 7 > 5: the condition's own value stands
    // on the left of the operator, not the battle's.
    EXPECT_TRUE(Stays<BattlePIDRollableConditonal>(
        [](auto& c) { c.BattlePID = 7, c.Operator = ConditionalOperator::GreaterThan; }));
    EXPECT_FALSE(Stays<BattlePIDRangeRollableConditonal>([](auto& c) { c.BattlePIDMin = 6, c.BattlePIDMax = 9; }));
    EXPECT_TRUE(Stays<BattleRatingRollableConditional>(
        [](auto& c) { c.Rating = 200, c.Operator = ConditionalOperator::Equals; }));

    AddSpecies(1, ContentRarity::Rare);
    battle->Rounds.resize(1);
    for (auto& tier : battle->Rounds[0].MonstersInternal) tier = {{1, 1}};
    const auto rare = [](auto& condition) { condition.Rarity = ContentRarity::Rare; };
    // The condition looks for the opponents by way of BattlesDataTable and not just in the group's
    // battle, so it fails until the entry below is added.
    EXPECT_FALSE(Stays<RarityOfOpponentRollableConditional>(rare)) << "the battle isn't in the table";
    BattlesDataTable::Instance()->Entries["pond"] = battle;
    EXPECT_TRUE(Stays<RarityOfOpponentRollableConditional>(rare));
    EXPECT_FALSE(Stays<BattleMonsterTokenRarityRollableConditionalModWeight>(rare)) << "no token at this difficulty";
    battle->SetUserSelectedTier(BattleTier::Normal);
    EXPECT_TRUE(Stays<BattleMonsterTokenRarityRollableConditionalModWeight>(rare));
    EXPECT_FALSE(Stays<RarityInTeamRollableConditional>(rare)) << "the team is empty";
}

TEST_F(GameConditionals, ConditionsCanChangeWeightsAndAmounts) {
    const auto hard = [](BattleTierRollableWeightConditional& c) { c.Difficulty = BattleTier::Hard, c.DropWeight = 5; };
    // Checked() must deduce the condition's type, which works for a std::function but not for a
    // bare lambda.
    EXPECT_EQ(Checked<KeyRollableObject>(std::function(hard)).DropWeight, 5);
    battle->SetUserSelectedTier(BattleTier::Extreme);
    const KeyRollableObject same = Checked<KeyRollableObject>(std::function(hard));
    // A weight condition that doesn't match leaves the weight at 1 and the object in the draw,
    // where a plain difficulty condition would exclude it.
    EXPECT_EQ(same.DropWeight, 1);
    EXPECT_TRUE(same.Enabled);

    KeyRollableObject keys;
    keys.SetQuantity(3);
    // Quantity() already includes the multiplier, so these keys start at 3 * 2 = 6 and not at 3.
    keys.QuantityMultiplier = 2;
    const std::function add = [](BattleTierRollableConditionalAddQuantity& c) {
        c.Difficulty = BattleTier::Extreme, c.QuantityAddition = 2;
    };
    EXPECT_EQ(Checked(add, keys).Quantity(), 16) << "(3 * 2 + 2) * 2: the multiplier also applies to the new amount";
    ManaStoneRangeRollableObject stones;
    stones.QuantityMin = 1;
    stones.QuantityMax = 4;
    EXPECT_EQ(Checked(add, stones).QuantityMax, 6);
    const std::function set = [](BattlePIDRangeRollableConditonalQuantityModification& c) {
        c.BattlePIDMax = 9, c.Quantity = 7;
    };
    // The keys start afresh, without the addition from above. The fixed amount replaces the 3 and
    // is still multiplied: 7 * 2 = 14.
    EXPECT_EQ(Checked(set, keys).Quantity(), 14);
}

TEST_F(GameConditionals, ObjectsDropOnlyForTheRightPlayers) {
    user().starter_pid = 2;
    user().monster_count = 9;
    Global::GConfig->MonsterStorageLimit = 10;
    BitArrayWrapper owned;
    owned.SetBit(3);
    user().encyclopediaOwned = owned;
    EXPECT_TRUE(Stays<StarterMonsterRollableConditional>([](auto& c) { c.PID = 2; }));
    // The player has 9 monsters and the limit is 10, so there is room for one more.
    // EnableAboveLimit turns the condition round.
    EXPECT_TRUE(Stays<MonstersHatchedLimitRollableConditional>([](auto&) {}));
    EXPECT_FALSE(Stays<MonstersHatchedLimitRollableConditional>([](auto& c) { c.EnableAboveLimit = true; }));
    EXPECT_TRUE(Stays<IsOwnedMonsterRollableConditonal>([](auto& c) { c.TargetMonster = 3; }));
    // A number far beyond the only bit that is set counts as not owned.
    EXPECT_FALSE(Stays<IsOwnedMonsterRollableConditonal>([](auto& c) { c.TargetMonster = 4000; }));
    EXPECT_FALSE(Stays<CohortRollableConditional>([](auto& c) { c.Cohort = "without a value"; }));
    EXPECT_FALSE(Stays<HasSeasonalEventRollableConditional>([](auto&) {}));
    EXPECT_TRUE(Stays<HasSeasonalEventRollableConditional>([](auto& c) { c.HasSeasonal = false; }));
    EXPECT_TRUE(Stays<HasCurrencyAmountRollableConditional>([](auto& c) { c.Currency = ZXObjectType::SoftCurrency; }));
    EXPECT_FALSE(Stays<HasCurrencyAmountRollableConditional>([](auto&) {}));
    EXPECT_FALSE(Stays<HasCurrencyAmountRollableConditional>(
        [](auto& c) { c.Currency = ZXObjectType::SoftCurrency, c.MinCurrency = 1'000'000; }));
}

TEST_F(GameConditionals, SeasonalObjectsDropOnlyDuringTheSeason) {
    const StandingClock clock(engine::DateTime::From(2026, 5, 1).TotalSeconds());
    auto& season = ContentLayer::Instance()->AddTable<ContentSeasonalEventData>().Add(4);
    user().SeasonalEventData->ActiveSeasonalEvent = 4;
    EXPECT_TRUE(Stays<HasSeasonalEventRollableConditional>([](auto&) {}));
    // The player's record still names event 4, but the event's end now lies a day before the
    // clock's time, and that decides.
    season._AvailableEnd = engine::DateTime::From(2026, 4, 30).TotalSeconds();
    EXPECT_FALSE(Stays<HasSeasonalEventRollableConditional>([](auto&) {})) << "the season is over";
}

TEST_F(GameConditionals, ObjectsDropOnlyOnTheRightDays) {
    const StandingClock clock(engine::DateTime::From(2026, 5, 1).TotalSeconds());  // a Friday
    EXPECT_TRUE(Stays<DateRangeRollableConditional>([](auto&) {}));
    EXPECT_TRUE(Stays<DateRangeRollableConditional>([](auto& c) { c.AvailableFrom = "2026-04-01"; }));
    EXPECT_FALSE(Stays<DateRangeRollableConditional>([](auto& c) { c.AvaliableEnd = "2026-04-01"; }));
    EXPECT_TRUE(Stays<DayOfWeekRollableConditonal>([](auto& c) { c.Day = DayOfWeek::Friday; }));
    EXPECT_FALSE(Stays<DayOfWeekRollableConditonal>([](auto& c) { c.Day = DayOfWeek::Sunday; }));
}

// Checks conditions as they are written in the files, on an object with 3 keys. The second text has the number of keys
// afterwards, and their weight if that has changed. Empty: the object can't be drawn.
TEST_F(GameConditionals, ConditionsInFilesChangeOrExcludeLoot) {
    AddSpecies(1, ContentRarity::Rare);
    const auto member = std::make_shared<MonsterData>();
    // The number 4 must be the same in the record, as the key in the collection and in the text of
    // the team, or the team has no such member.
    member->MUID = 4;
    member->Rarity = ContentRarity::Rare;
    member->Rating = 150;
    data.PlayerMonsters.Add(4, member);
    user().UserTeamData.AddTeams("4");
    battle->MinRatings = {200};
    battle->MaxRatings = {400};
    // The second entry gives Hard a token, unlike in SetUp().
    battle->MonsterTokens = {1, 1};
    user().lvl = 50;
    // Only Hard is completed at node 3, so the case with Tier 0, which is Normal, excludes the
    // object.
    user().SetBattleProgressBit(3, BattleTier::Hard, true, MedalQuality::Gold);
    const auto cohort = std::make_shared<PlayerCohortData>();
    // Conditions refer to a cohort by its name and value, joined by a slash: prices/low.
    cohort->CohortName = "prices";
    cohort->CohortValue = "low";
    user().CohortData.push_back(cohort);

    // Each text begins with the type's name and goes on with its fields; the loop adds the rest of
    // the JSON around it. Enums are numbers: Difficulty 1 is Hard, the selected one, so 9 replaces
    // 3, while Difficulty 0 leaves the 3. The range from 5 to 5 includes battle 5, as both ends
    // count, and adds 1 by default: 3 + 1 = 4.
    constexpr std::pair<const char*, const char*> kCases[] = {
        {R"("BattleTierRollableConditionalModQuantity","Difficulty":1,"Quantity":9)", "9"},
        {R"("BattleTierRollableConditionalModQuantity","Difficulty":0,"Quantity":9)", "3"},
        {R"("BattlePIDRangeRollableConditonalAddQuantity","BattlePIDMin":5,"BattlePIDMax":5)", "4"},
        {R"("BattlePIDRangeRollableConditonalAddQuantity","BattlePIDMin":6,"BattlePIDMax":9)", "3"},
        {R"("BattleRatingLevelRollableConditonal","Level":2)", "3"},
        {R"("BattleRatingLevelRollableConditonal","Level":1)", ""},
        {R"("BattleRatingLevelRollableWeightConditonal","Level":2,"DropWeight":5)", "3 x5"},
        {R"("BattleRatingLevelRollableWeightConditonal","Level":0,"DropWeight":5)", "3"},
        {R"("BattleMonsterTokenRarityRollableConditionalModWeight","Rarity":2,"DropWeight":7)", "3 x7"},
        {R"("BattleMonsterTokenRarityRollableConditionalModWeight","Rarity":1,"DropWeight":7)", ""},
        {R"("RarityInTeamRollableConditional","Rarity":2)", "3"},
        {R"("RarityInTeamRollableConditional","Rarity":2,"comparisonMode":1)", ""},
        {R"("BattleCompleteRollableConditional","Node":3,"Tier":1)", "3"},
        {R"("BattleCompleteRollableConditional","Node":3,"Tier":0)", ""},
        {R"("FeatureUnlockedRollableConditional","UnlockedFeature":"PlayArena")", "3"},
        {R"("FeatureUnlockedRollableConditional","UnlockedFeature":"Faction")", ""},
        {R"("CohortRollableConditional","Cohort":"prices/low")", "3"},
        {R"("CohortRollableConditional","Cohort":"prices/high")", ""},
    };
    for (const auto& [condition, expected] : kCases) {
        const auto keys = engine::FromJson<KeyRollableObject>(R"({"Quantity":3,"Conditionals":[{"$type":)" +
                                                              std::string(condition) + "}]}");
        // An object whose condition got lost would keep its 3 keys, and the cases that expect just
        // that would pass without testing anything.
        ASSERT_TRUE(keys && keys->Conditionals.size() == 1) << condition;
        keys->OwningGroup = group;
        keys->CheckConditionals();
        std::string result = keys->Enabled ? engine::ToText(keys->Quantity()) : "";
        // The weight is also added for an excluded object, so an empty result proves that the
        // weight stayed at 1 as well.
        if (keys->DropWeight != 1) result += " x" + engine::ToText(keys->DropWeight);
        EXPECT_EQ(result, expected) << condition;
    }
}

}  // namespace
