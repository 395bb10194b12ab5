// Tests the steps of the save upgrade on their own.
#include "data/upgrade/steps.h"

#include "content/catalogue/achievements.h"
#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/records/user_data.h"
#include "engine/core/engine_test.h"

using namespace game;
using engine::Json;

// Calls each step directly on records built in memory, without store or account. SetUp() fills the
// tables that the steps look things up in with a few small entries, whose values the expected
// results depend on.
class UpgradeStepTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Global::ForceInitSingleton();
        auto group = std::make_shared<BattleTableGroup>();
        group->SingleCompleteBattlePIDs = {1, 2, 3, 1001};
        BattlesDataTable::Instance()->Groups["_Chapter0"] = group;
        // Species 5 and 232 are common, 6 is rare. The tests choose a species by the limits that
        // its rarity has below.
        auto& monsters = ContentLayer::Instance()->AddTable<ContentMonsterData>();
        monsters.Add(5).Rarity = ContentRarity::Common;
        monsters.Add(6).Rarity = ContentRarity::Rare;
        monsters.Add(232).Rarity = ContentRarity::Common;
        MonsterUpgradeConfig& rules = MonsterUpgradeDataTable::Instance()->ConfigData;
        // Common creatures end at grade 5 (B_Plus), and rare ones start at grade 2 (C). Grades
        // outside these limits are moved to the nearest allowed one by the steps.
        rules.MonsterUpgradeData[ContentRarity::Common].MaxGrade = MonsterGrade::B_Plus;
        rules.MonsterUpgradeData[ContentRarity::Rare] = {.MinGrade = MonsterGrade::C, .MaxGrade = MonsterGrade::S};
        // Gives each grade simple limits: grade 2 has level 30 and one rune, grade 4 has level 50
        // and two runes, and grades 0 and 1 have no rune.
        for (int grade = 0; grade < int(MonsterGrade::MAX); ++grade)
            rules.UpgradeDataByGrade[MonsterGrade(grade)] = {.MaxLevel = 10 + 10 * grade, .MaxRunes = grade / 2};
    }

    // Runs a step, and returns the records that it has changed, by folder.
    Json After(void (*step)(StoredSave&), const Json& records) {
        std::map<std::string, Json> stored;
        // The key is the folder followed by slashes, with nothing between them where a user ID
        // would be.
        for (const auto& [folder, record] : records.items()) stored[folder + "//"] = record;
        StoredSave save(stored, 1);
        step(save);
        // Messages are kept from the latest run only, so `told` has to be checked before the next
        // call.
        told.clear();
        for (const UpgradeMessage& message : save.messages) told += message.ToString();
        Json changed = Json::object();
        const Json changes = save.TakeChanges();
        // Cuts the path at its first slash to get the folder back. A folder that the step left
        // alone is missing from the result, and tests rely on this to show that nothing was
        // changed.
        for (const auto& [path, record] : changes.items()) changed[path.substr(0, path.find('/'))] = record;
        return changed;
    }
    // Runs a step on a single creature, and returns the creature.
    Json Monster(void (*step)(StoredSave&), Json monster) {
        monster["_mid"] = 1;
        const Json changed =
            After(step, {{"user_data", {{"_csb", 20}}}, {"user_monster_collection", {{"1", monster}}}});
        return changed.contains("user_monster_collection") ? changed["user_monster_collection"]["1"] : monster;
    }
    // Stores the object ID as text, as in a real save, so checks on it have to compare with a text
    // as well.
    static Json Reward(int type, int quantity, unsigned object = 0, const std::string& more = "") {
        return {{"PendingReward",
                 {{"RewardType", type},
                  {"Quantity", quantity},
                  {"ObjectId", std::to_string(object)},
                  {"RewardMetaData", more}}}};
    }

    std::string told;
};

// Returns a stored user with these medals in the first battles of the story, at normal difficulty. `more` has other
// values of the record.
static Json WithMedals(std::initializer_list<MedalQuality> medals, Json more = Json::object()) {
    UserData user;
    int battle = 0;
    // Goes through UserData to get the packed form of the medals, so the tests don't depend on its
    // layout.
    for (const MedalQuality medal : medals) user.BattleProgressT1.SetBattleMedal(battle++, medal);
    const Json all = Json::parse(engine::ToJson(user));
    // Copies just these three fields. The full record would contain each field with its default,
    // and the test couldn't show that a step adds no missing values.
    for (const char* key : {"_battleProgressT1Data", "_medalQualityT1Data", "_starlessT1Data"}) more[key] = all[key];
    return more;
}
// Returns one digit per battle for the first nine battles, 0 for no medal. With this, the effect
// of a step can be read off by comparing two texts.
static std::string MedalsOf(const Json& user) {
    const auto record = engine::FromJson<UserData>(user.dump());
    std::string medals;
    for (int battle = 0; battle < 9; ++battle)
        medals += std::to_string(int(record->BattleProgressT1.GetHighestMedalQuality(battle)));
    return medals;
}

using enum MedalQuality;

TEST_F(UpgradeStepTest, MedalsAreAdaptedToChangedBattles) {
    const Json user = WithMedals({Bronze, Silver, Bronze, Gold, Incomplete, Incomplete, Silver, Bronze},
                                 {{"_csb", 7}, {"_other", 5}});
    struct Case {
        void (*step)(StoredSave&);
        const char* medals;
    };
    // Before a step, the medals read 121300210. Step 4_5 turns each existing medal into 3, 6_7
    // gives 3 to the fifth and sixth battle, which had none, 8_9 takes the medals of the seventh
    // and eighth, and 9_10 raises the second to fourth to 4. Each case starts from the same user,
    // not from the result of the case before.
    for (const auto& [step, medals] : {Case{SaveUpgrade_4_5, "333300330"}, Case{SaveUpgrade_5_6, "333300310"},
                                       Case{SaveUpgrade_6_7, "121333210"}, Case{SaveUpgrade_7_8, "133300210"},
                                       Case{SaveUpgrade_8_9, "121300000"}, Case{SaveUpgrade_9_10, "144400210"}}) {
        Json after = After(step, {{"user_data", user}, {"user_quests", {{"1", 1}}}});
        EXPECT_EQ(MedalsOf(after["user_data"]), medals);
        EXPECT_EQ(after["user_data"]["_other"], 5) << "unknown values are kept";
        EXPECT_FALSE(after["user_data"].contains("_keys")) << "missing values aren't added";
    }
    // Runs this step once more, as `told` holds the messages of the last case by now. In this
    // text, "|" separates the lines of a message and "<" precedes a value that is put into a line.
    After(SaveUpgrade_7_8, {{"user_data", user}});
    EXPECT_EQ(told, "LOC_UP_7_8_HEADER|LOC_UP_7_8_UPGRADE_MESSAGE|LOC_UP_7_8_MEDALS_B<3|LOC_UP_7_8_REWARD_B");
}

TEST_F(UpgradeStepTest, PlayerGetsAGiftAndAtLeastOneShinyCreature) {
    const Json after =
        After(SaveUpgrade_6_7, {{"user_currency", {{"_HardCurrency", 5}}},
                                {"user_monster_collection", {{"0", {{"_mid", 0}, {"_tid", "5"}, {"_eft", 9.5}}}}}});
    // The gift of 800 is added to the 5 that the player has.
    EXPECT_EQ(after["user_currency"]["_HardCurrency"], 805);
    EXPECT_EQ(after["user_currency"]["_SubData"].size(), 3u);
    // No creature was shiny before, so this one becomes it. Comparing the dump also shows that no
    // other field was added and that _eft was set to 0.
    EXPECT_EQ(after["user_monster_collection"]["0"].dump(),
              R"({"_mid":0,"_tid":"5","_eft":0,"_locked":true,"_plus":true})");
}

TEST_F(UpgradeStepTest, PassedCavernCountsAsCleared) {
    auto& table = ContentLayer::Instance()->AddTable<ContentAchievementData>();
    const auto add = [&](unsigned pid, std::vector<Stats::ParamBase> goals) {
        auto& achievement = table.Add(pid);
        achievement._StatType = StatType::ClearCavern;
        achievement._Parameters = std::move(goals);
    };
    // Without goals, an achievement counts any cleared cavern. The second wants subchapter 5,
    // which this player has passed, and the third wants 6, which isn't reached.
    add(1, {});
    add(2, {Stats::SubchapterPID(5)});
    add(3, {Stats::SubchapterPID(6)});
    const Json progress = {{"1", {{"_PID", "1"}, {"_Progress", 2}, {"_RewardsCollected", 0}}}};
    Json after = After(SaveUpgrade_8_9, {{"user_data", {{"_csb", 204}}}, {"user_achievements", progress}});
    // The existing progress goes from 2 to 3, while the second achievement has no entry yet and
    // gets one that starts at 1.
    EXPECT_EQ(after["user_achievements"]["1"]["_Progress"], 3);
    EXPECT_EQ(after["user_achievements"]["2"]["_Progress"], 1);
    EXPECT_FALSE(after["user_achievements"].contains("3"));
    // 203 is one short of the value at which the cavern counts as passed, so no progress is
    // written.
    EXPECT_FALSE(After(SaveUpgrade_8_9, {{"user_data", {{"_csb", 203}}}}).contains("user_achievements"));
}

TEST_F(UpgradeStepTest, SurplusDuplicatesAreExchangedForGems) {
    // There are eleven entries for five places, so the step has to look for creatures that it may
    // exchange.
    Global::GConfig->MonsterStorageLimit = 5;
    Json monsters;
    const auto add = [&](int id, int species, int level) {
        monsters[std::to_string(id)] = {
            {"_mid", id}, {"_tid", std::to_string(species)}, {"_lvl", level}, {"_hh", true}};
    };
    // The first of each species. They are kept, although numbers 5 and 7 of the same species have
    // higher levels.
    for (int id = 1; id <= 4; ++id) add(id, id, 1);
    add(5, 1, 2);  // a duplicate
    add(6, 2, 2);  // stays: in a team
    add(7, 3, 6);  // a duplicate with a higher price
    add(8, 1, 9);  // stays: its level is too high
    // Still an egg, and therefore not exchanged even though its species exists several times.
    monsters["9"] = {{"_mid", 9}, {"_tid", "1"}, {"_lvl", 1}, {"_hh", false}};
    add(10, 1, 1);  // stays: in the arena's team
    add(11, 2, 1);
    monsters["11"]["_locked"] = true;
    // Teams are lists of creature IDs, in which -1 is an empty place.
    const Json records = {{"user_data", {{"_teams", "6,-1,-1"}}},
                          {"user_pvp_data", {{"_teams", "10,-1,-1"}}},
                          {"user_monster_collection", monsters}};
    Json after = After(SaveUpgrade_10_11, records);
    EXPECT_FALSE(after["user_monster_collection"].contains("5"));
    EXPECT_FALSE(after["user_monster_collection"].contains("7"));
    // Only two of the eleven may go, so nine are left. The step accepts that this is still above
    // the limit rather than taking a protected creature.
    EXPECT_EQ(after["user_monster_collection"].size(), 9u);
    // 2 gems for number 5 and 4 for number 7. The message lists each group with its count and its
    // gems.
    EXPECT_EQ(after["user_pending_rewards"]["Update10Gift"]["PendingReward"]["Quantity"], 2 + 4);
    EXPECT_EQ(told,
              "LOC_UP_7_8_HEADER|LOC_UP_9_10_MONSTER_LIMIT_TITLE|LOC_UP_9_10_MON_COMMON_CONV<1<2|"
              "LOC_UP_9_10_MON_UNCOMMON_CONV<1<4|LOC_UP_9_10_MONSTER_LIMIT_END");
    // Ten of the eleven creatures are hatched, so a limit of 10 leaves no surplus. Then neither
    // records nor messages may appear.
    Global::GConfig->MonsterStorageLimit = 10;
    EXPECT_TRUE(After(SaveUpgrade_10_11, records).empty());
    EXPECT_EQ(told, "");
}

TEST_F(UpgradeStepTest, SeasonalCurrenciesAreCorrected) {
    Json debt = After(SaveUpgrade_11_12, {{"user_currency", {{"_SeasonalBoost", -3}, {"_SeasonalSummon", 2}}}});
    // A negative amount is set to 0, and the player gets a gift for it in the stash. The other
    // currency keeps its value.
    EXPECT_EQ(debt["user_currency"].dump(), R"({"_SeasonalBoost":0,"_SeasonalSummon":2})");
    EXPECT_EQ(debt["user_pending_rewards"]["Halloween2020_SE"]["PendingReward"]["Quantity"], 50);
    // Zero is no debt, so there is neither a correction nor a gift.
    EXPECT_TRUE(After(SaveUpgrade_11_12, {{"user_currency", {{"_SeasonalBoost", 0}}}}).empty());

    const Json stash = {{"a", Reward(31, 4)}, {"b", Reward(32, 5)}, {"c", Reward(3, 6)}};
    const Json season = {{"_csb", 6}, {"_seasonal_event_data", {{"_ActiveSeasonalEvent", 7}}}};
    const Json paid =
        After(SaveUpgrade_12_13,
              {{"user_data", season}, {"user_currency", {{"_SeasonalBoost", 1}}}, {"user_pending_rewards", stash}});
    // While the event is active, its rewards are paid out: 5 are added to the boost of 1, and the
    // 4 create an amount that was missing. The reward of type 3 has nothing to do with the season
    // and stays in the stash.
    EXPECT_EQ(paid["user_currency"].dump(), R"({"_SeasonalBoost":6,"_SeasonalSummon":4})");
    EXPECT_EQ(paid["user_pending_rewards"].size(), 1u);
    Json over = After(
        SaveUpgrade_12_13,
        {{"user_data", {{"_csb", 6}}}, {"user_currency", {{"_SeasonalBoost", 1}}}, {"user_pending_rewards", stash}});
    // Without an active event, the seasonal rewards are dropped from the stash and nothing is paid
    // for them.
    EXPECT_FALSE(over.contains("user_currency"));
    EXPECT_EQ(over["user_pending_rewards"].size(), 1u);
}

TEST_F(UpgradeStepTest, BoostTextBecomesANumber) {
    // A single comma is read as the decimal point. "1,234.5" has two separators and can't be read,
    // so it becomes 0 like any other text without a number. An empty text and a real number are
    // kept.
    const std::pair<Json, Json> boosts[] = {{"0,5", 0.5}, {"0.1", 0.1}, {"1,234.5", 0},
                                            {"much", 0},  {"", ""},     {0.3, 0.3}};
    for (const auto& [before, after] : boosts)
        EXPECT_EQ(Monster(SaveUpgrade_13_14, {{"_bst", before}})["_bst"], after) << before;
}

TEST_F(UpgradeStepTest, StashIsClaimedForThePlayer) {
    const Json stash = {{"a", Reward(3, 10)},     {"b", Reward(26, 2)}, {"c", Reward(33, 1, 77)},
                        {"d", Reward(23, 3, 40)}, {"e", Reward(15, 9)}, {"f", Reward(7, 1)}};
    Json after = After(SaveUpgrade_15_16, {{"user_data", {{"_keys", 4}}}, {"user_pending_rewards", stash}});
    // The save has no currency and no booster record, so the step has to create both before it can
    // pay into them.
    EXPECT_EQ(after["user_currency"]["_SoftCurrency"], 10);
    EXPECT_EQ(after["user_currency"]["_MonsterTokens"].dump(), R"([{"PID":40,"Count":3}])");
    EXPECT_EQ(after["user_booster_data"]["_Boosters"].dump(), R"([{"PID":77,"Count":1}])");
    // The 2 keys of the stash are added to the 4 in the user record, since at this version the
    // keys aren't in a record of their own yet.
    EXPECT_EQ(after["user_data"]["_keys"], 6);
    // Of six rewards, one is left for the player to claim.
    EXPECT_EQ(after["user_pending_rewards"].size(), 1u);
    EXPECT_NE(told, "");
    // Without a stash there is nothing to claim, and the player must not get a message about it.
    EXPECT_TRUE(After(SaveUpgrade_15_16, {{"user_data", {{"_keys", 4}}}}).empty());
    EXPECT_EQ(told, "");
}

// ---- The step from version 16 to 17 ----

TEST_F(UpgradeStepTest, GradesAreConvertedAndShinyCreaturesGetABoost) {
    // Returns grade, two boosts and two runes as one text. A missing field appears as null, which
    // makes it different from a stored 0.
    const auto upgraded = [&](Json monster) {
        Json after = Monster(SaveUpgrade_16_17, std::move(monster));
        return Json({after.value("_grd", Json()), after.value("_bst", Json()), after.value("_bst_abt", Json()),
                     after.value("_rune_1", Json()), after.value("_rune_2", Json())})
            .dump();
    };
    // Grade 2 becomes 5, which has room for both runes. The shiny creature gains 0.1 on its boost
    // and gets a second boost of 0.1. A plain sum of the doubles 0.2 and 0.1 isn't exactly 0.3,
    // and the comparison would notice the remainder.
    EXPECT_EQ(
        upgraded({{"_tid", "5"}, {"_grd", 2}, {"_bst", 0.2}, {"_plus", true}, {"_rune_1", "8"}, {"_rune_2", "9"}}),
        R"([5,0.3,0.1,"8","9"])");
    // Grade 1 becomes 2, which has room for one rune, so the second place is set to "0". Without
    // _plus no boosts are added.
    EXPECT_EQ(upgraded({{"_tid", "5"}, {"_grd", 1}, {"_rune_1", "8"}, {"_rune_2", "9"}}), R"([2,null,null,"8","0"])");
    EXPECT_EQ(upgraded({{"_tid", "6"}, {"_grd", 0}, {"_rune_1", "8"}}), R"([2,null,null,"8",null])")
        << "the creature must get the lowest grade of its rarity";
    // The field _bst_hth marks a creature that has been through this step. Without this check, a
    // repeated run would convert grade 2 to 5.
    EXPECT_EQ(upgraded({{"_tid", "5"}, {"_grd", 2}, {"_bst_hth", 0}}), R"([2,null,null,null,null])")
        << "a creature that is upgraded already must keep its grade";
    EXPECT_EQ(upgraded({{"_rune_1", "8"}}), R"([null,null,null,"8",null])") << "neither grade nor species is known";
    EXPECT_EQ(Monster(SaveUpgrade_16_17, {{"_tid", "232"}, {"_grd", 1}, {"_bst", 0.1}})["_bgo"],
              "collection_bg_summer");

    // The lowest grade has no room for runes. Both are taken out and returned as items, and equal
    // ones are counted in a single entry.
    const Json monsters = {{"1", {{"_tid", "5"}, {"_grd", 0}, {"_rune_1", "8"}, {"_rune_2", "8"}}}};
    EXPECT_EQ(After(SaveUpgrade_16_17, {{"user_monster_collection", monsters}})["user_currency"]["_SubData"].dump(),
              R"([{"PID":8,"Count":2}])");
}

TEST_F(UpgradeStepTest, EggsBecomeItemsAndFuelIsPaidFor) {
    // Has no ID, because the same egg is also used as the content of a reward in the stash.
    const Json egg = {{"_hh", false}, {"_er", 1}};
    Json in_incubator = egg, in_bag = egg;
    in_incubator["_mid"] = 1;
    in_bag["_mid"] = 2;
    // Covers the places where an egg can be: in an incubator, in the collection only, and inside a
    // reward. The first incubator points to creature 1 by its ID, and -1 means that the second is
    // empty.
    Json after = After(
        SaveUpgrade_16_17,
        {{"user_data", {{"_monster_count", 5}, {"_egg_count", 2}, {"_cohort_data", {{{"_CohortName", "stamina"}}}}}},
         {"user_monster_collection", {{"1", in_incubator}, {"2", in_bag}, {"3", {{"_mid", 3}, {"_hh", true}}}}},
         {"user_incubators", {{"0", {{"_MID", 1}}}, {"1", {{"_MID", -1}}}}},
         {"user_currency", {{"_SubData", {{{"PID", 951781303}, {"Count", 3}}, {{"PID", 2652107006}, {"Count", 3}}}}}},
         {"user_pending_rewards",
          {{"a", Reward(17, 2, 951781303)}, {"b", Reward(10, 1)}, {"c", Reward(7, 1, 0, egg.dump())}}}});
    // The two eggs no longer count as creatures, so 5 becomes 3.
    EXPECT_EQ(after["user_data"]["_monster_count"], 3);
    EXPECT_TRUE(after["user_data"]["_cohort_data"].empty());
    EXPECT_EQ(after["user_monster_collection"].size(), 1u);
    // The incubator now names the kind of egg instead of a creature, as the creature is removed
    // from the collection. An empty incubator gets 0.
    EXPECT_EQ(after["user_incubators"]["0"]["_EggPID"], 601096407);
    EXPECT_EQ(after["user_incubators"]["1"]["_EggPID"], 0);
    // Contains only the egg from the collection. The egg in the incubator must not be added here
    // too, or the player would have it twice. The two former items are gone.
    EXPECT_EQ(after["user_currency"]["_SubData"].dump(), R"([{"PID":601096407,"Count":1}])");
    EXPECT_EQ(after["user_pending_rewards"].size(), 2u);
    // One gift pays for the fuel. It has a fixed key, so a repeated step would replace it instead
    // of adding a second one.
    EXPECT_EQ(after["user_pending_rewards"]["ConvertFuelToHC"]["PendingReward"]["Quantity"], 500);
    // The egg in the stash stays a reward, but becomes an item with type and object ID, like the
    // other eggs.
    EXPECT_EQ(after["user_pending_rewards"]["c"]["PendingReward"]["RewardType"], 35);
    EXPECT_EQ(after["user_pending_rewards"]["c"]["PendingReward"]["ObjectId"], "601096407");
}

TEST_F(UpgradeStepTest, ChampionsCanClaimTheirMilestonesAgain) {
    auto& leagues = ContentLayer::Instance()->AddTable<ContentLeagueData>();
    // Both references are used after the second Add(), so a table must not move its entries when
    // it grows.
    ContentLeagueData &gold = leagues.Add(1), &champion = leagues.Add(2);
    // The champion's league falls back to the category of the gold league, whose MinTrophies of 50
    // becomes the lower limit for the milestones.
    gold.LeagueCategory = champion.FallbackLeagueCategory = "GoldIII";
    gold.MinTrophies = 50;
    champion.LeagueCategory = "Champion";
    auto& road = ContentLayer::Instance()->AddTable<ContentTrophyRoadData>();
    // Uses the required trophies as ID, so 40, 60 and 90 below are both at once.
    for (const unsigned trophies : {40, 60, 90}) road.Add(trophies).TrophiesRequired = int(trophies);
    Json arena = {{"_currentLeaguePID", 2}, {"_trophies", 70}, {"_rewardStatus", Json::array()}};
    for (const int pid : {40, 60, 90}) arena["_rewardStatus"].push_back({{"_PID", pid}, {"_status", "Complete"}});
    Json after = After(SaveUpgrade_16_17, {{"user_pvp_data", arena}});
    // With 70 trophies, only the milestone at 60 can be claimed again: 40 lies below the limit of
    // 50, and 90 hasn't been reached.
    EXPECT_EQ(after["user_pvp_data"]["_rewardStatus"].dump(),
              R"([{"_PID":40,"_status":"Complete"},{"_PID":60,"_status":"Claim"},{"_PID":90,"_status":"Complete"}])");
    // The same player in the gold league keeps all milestones as they are, and the record isn't
    // written at all.
    arena["_currentLeaguePID"] = 1;
    EXPECT_FALSE(After(SaveUpgrade_16_17, {{"user_pvp_data", arena}}).contains("user_pvp_data"));
}

// ---- The steps from version 17 to 20 ----

TEST_F(UpgradeStepTest, KeysMoveToTheirOwnRecord) {
    // The amount and the time are taken over unchanged, and the new record gets a _key_l of 5.
    EXPECT_EQ(After(SaveUpgrade_17_18, {{"user_data", {{"_keys", 3}, {"_lkrt", 63'000'000'000}}}})["user_keys"].dump(),
              R"({"_keys":3,"_key_l":5,"_lkrt":63000000000})");
    // A user without stored keys starts with 10, not with 0.
    EXPECT_EQ(After(SaveUpgrade_17_18, {{"user_data", {{"_csb", 3}}}})["user_keys"]["_keys"], 10);
}

TEST_F(UpgradeStepTest, ArenaKeepsOneTeamAndOldTicketsAreReplaced) {
    const Json records = {{"user_data", {{"_csb", 20}, {"_tutorialProgressData", {1}}}},
                          {"user_currency", {{"_GachaRollTimes", {1, 2}}, {"_GachaTickets", {1, 2}}}},
                          {"user_pvp_data", {{"_teams", "1,2,3|4,5,6|7,8,9"}}}};
    Json after = After(SaveUpgrade_18_19, records);
    const auto user = engine::FromJson<UserData>(after["user_data"].dump());
    // Checked through UserData, because the stored form is packed. The save came with a single
    // stored value, and these tutorials must count as complete after the step.
    for (const int tutorial : {0, 20, 55, 66, 67, 70}) EXPECT_TRUE(user->IsTutorialComplete(tutorial)) << tutorial;
    // The old lists are emptied, and a single ticket in the new form with ID and count takes their
    // place.
    EXPECT_EQ(after["user_currency"].dump(), R"({"_GachaRollTimes":[],"_GachaTickets":[{"PID":10287842,"Count":1}]})");
    // The first team stays. The others are filled with -1 instead of being cut off, so the text
    // still has three teams.
    EXPECT_EQ(after["user_pvp_data"]["_teams"], "1,2,3|-1,-1,-1|-1,-1,-1");
}

TEST_F(UpgradeStepTest, LevelsAreScaledAndLostGradesArePaidFor) {
    const auto upgraded = [&](int species, int grade, int level) {
        const Json after =
            Monster(SaveUpgrade_19_20, {{"_tid", std::to_string(species)}, {"_grd", grade}, {"_lvl", level}});
        return std::pair(after["_grd"].get<int>(), after["_lvl"].get<int>());
    };
    // Level 1 stays 1, level 10 becomes 24, and level 25 reaches 50, which is the highest level of
    // grade 4 in SetUp().
    EXPECT_EQ(upgraded(5, 4, 1), std::pair(4, 1));
    EXPECT_EQ(upgraded(5, 4, 10), std::pair(4, 24));
    EXPECT_EQ(upgraded(5, 4, 25), std::pair(4, 50));
    EXPECT_EQ(told, "");
    // Rare creatures start at grade 2, so the grade is raised. The level is scaled as well, from 2
    // to 5.
    EXPECT_EQ(upgraded(6, 0, 2), std::pair(2, 5));
    // Grade 8 is above the limit of common creatures and falls to 5. The player is told about the
    // loss and what is paid for it; the message is from this call alone.
    EXPECT_EQ(upgraded(5, 8, 2), std::pair(5, 5));
    EXPECT_EQ(told, "LOC_SAVE_19_20_GRADE_REWARD_MESSAGE|LOC_SAVE_19_20_GRADE_LOSS_MESSAGE<10<1<350");

    // For a player this early in the game, only the tutorial progress is changed. The creature
    // isn't in the result, although its grade of 9 is above the limit, so it was neither scaled
    // nor paid for.
    const Json beginner =
        After(SaveUpgrade_19_20, {{"user_data", {{"_csb", 7}, {"_tutorialProgressData", {3}}}},
                                  {"user_monster_collection", {{"1", {{"_tid", "5"}, {"_grd", 9}, {"_lvl", 9}}}}}});
    EXPECT_EQ(beginner.dump(), R"({"user_data":{"_csb":7,"_tutorialProgressData":[2]}})");
}
