// Look-ups in the game's tables: where the player is on the map, which battle comes next, which quests there are.
#include "battle/battle_loader.h"
#include "content/catalogue/generic_conditional.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/localisation_manager.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/opponent_collector_config.h"
#include "content/tables/player_effects_data_table.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "data/layer/data_layer.h"
#include "engine/core/engine_test.h"
#include "game_test.h"

using namespace game;
using enum BattleTier;

namespace {

std::shared_ptr<GenericConditionalBase> Rule(bool holds) {
    auto rule = std::make_shared<MultiConditional>();
    rule->mode = holds ? MultiConditional::Mode::AND : MultiConditional::Mode::OR;  // if empty, AND holds, OR doesn't
    return rule;
}

class GameTablesTest : public EngineTest {
protected:
    // The base class is set up before the tables are fetched. The members are plain pointers that
    // own nothing and are fetched anew for each test.
    void SetUp() override {
        EngineTest::SetUp();
        battles = BattlesDataTable::Instance();
        nodes = NodesDataTable::Instance();
        chapters = ChaptersDataTable::Instance();
        user = &SignIn();
    }
    // Returns the same group that the table holds, so a test can go on changing it after it was
    // added. A second call for the same chapter replaces the group.
    std::shared_ptr<BattleTableGroup> AddChapterOfBattles(int chapter, std::vector<int> pids) {
        auto group = std::make_shared<BattleTableGroup>();
        group->Chapter = chapter;
        group->PIDs = std::move(pids);
        return battles->Groups[BattlesDataTable::BuildChapterGroupName(chapter)] = group;
    }
    // Writes the result straight into the user's progress, so no battle has to be run and the PID
    // needn't belong to any table.
    void Win(int battle, BattleTier tier = Normal) {
        user->SetBattleProgressBit(battle, tier, true, MedalQuality::Gold);
    }

    BattlesDataTable* battles = nullptr;
    NodesDataTable* nodes = nullptr;
    ChaptersDataTable* chapters = nullptr;
    UserData* user = nullptr;
};

}  // namespace

// ---- Battles ----

TEST_F(GameTablesTest, ChapterKindAndDifficultiesOfABattleAreKnown) {
    // Negative chapters are treated as chapter 0.
    EXPECT_EQ(BattlesDataTable::BuildChapterGroupName(-2), "_Chapter0");
    // Chapter 1 is added before chapter 0 on purpose: GetFirstBattle() below must go by the index
    // and not by the order of adding. Side battle 1000 is listed in both PIDs and SideBattlePIDs.
    AddChapterOfBattles(1, {10, 11, 1000})->SideBattlePIDs = {1000};
    const auto first = AddChapterOfBattles(0, {1, 2});
    // The flags are indexed by difficulty, and true means excluded. Battle 1 lacks Hard only,
    // while the list of battle 2 ends after Normal.
    first->ExcludedBattleTiers = {{1, {false, true, false}}, {2, {true}}};
    EXPECT_TRUE(battles->IsSideBattle(1000));
    EXPECT_TRUE(battles->IsCampaignBattle(11));
    // An unknown PID counts as a campaign battle, although it has no chapter.
    EXPECT_TRUE(battles->IsCampaignBattle(99));
    EXPECT_FALSE(battles->IsBossBattle(10));
    EXPECT_EQ(battles->GetBattleChapter(11), 1);
    EXPECT_EQ(battles->GetBattleChapter(99), -1);

    // The count is the number of false flags in the list: two for {false, true, false} and none
    // for {true}. A battle without a list has all three difficulties.
    EXPECT_EQ(battles->GetBattleTierCount(1), 2);
    EXPECT_EQ(battles->GetBattleTierCount(2), 0);
    EXPECT_EQ(battles->GetBattleTierCount(99), 3);
    EXPECT_TRUE(battles->IsBattleTierExcluded(1, Hard));
    EXPECT_FALSE(battles->IsBattleTierExcluded(1, Extreme));
    EXPECT_FALSE(battles->IsBattleTierExcluded(2, Hard)) << "difficulties that the list lacks are offered";
    EXPECT_EQ(battles->GetFirstBattle(Normal), 1) << "the first chapter is the one with the lowest index";
    // Battle 1 is excluded on Hard, so the search goes on to battle 2.
    EXPECT_EQ(battles->GetFirstBattle(Hard), 2);
}

TEST_F(GameTablesTest, NextBattleIsFoundAcrossSmallGapsBetweenPids) {
    EXPECT_EQ(BattlesDataTable::GetLatestBattlePID(Normal), 0) << "there are no battles";
    const auto group = AddChapterOfBattles(0, {3, 9});
    // Without any victory the latest battle is the first one to play, while the current battle,
    // the last one won, is -1.
    EXPECT_EQ(BattlesDataTable::GetLatestBattlePID(Normal), 3);
    EXPECT_EQ(BattlesDataTable::GetCurrentBattlePID(Normal), -1);
    Win(9);
    // After battle 9 the next PID is searched up to four further on: 10 and 13 (9 + 4) are found,
    // but 14 is too far away, so the result stays at 9.
    for (const auto& [listed, next] : {std::pair(10, 10), {13, 13}, {14, 9}}) {
        // The table shares this group, so the new list takes effect at once.
        group->PIDs = {3, 9, listed};
        EXPECT_EQ(BattlesDataTable::GetLatestBattlePID(Normal), next);
    }
    // Nothing is won on Hard yet, so the answer is the first battle, 3. On Normal it would be 9,
    // which tells the two difficulties apart.
    user->SetCurrentBattleTier(Hard);
    EXPECT_EQ(BattlesDataTable::GetLatestBattlePID(TierCount), 3)
        << "TierCount must stand for the difficulty that the player has chosen";
    Win(3, Hard);
    EXPECT_EQ(BattlesDataTable::GetCurrentBattlePID(Extreme), -1) << "each difficulty has its own progress";
}

TEST_F(GameTablesTest, BattleDataDependsOnTheChosenDifficulty) {
    BattleTableEntry battle;
    EXPECT_EQ(battle.MinimumMedalQuality(), MedalQuality::Incomplete);
    // There are only two ratings for three difficulties, so Extreme falls back to the last one,
    // 200. The multipliers have a value for each difficulty.
    battle.Ratings = {100, 200};
    battle.DangerZoneMultipliers = {1, 2, 3};
    // The reference stays valid because no further round is added. The round exists before the
    // difficulty is chosen, so the choice has to reach it through the battle.
    BattleTableRoundEntry& round = battle.Rounds.emplace_back();
    // Index 2 is Extreme, the difficulty chosen below.
    round.MonstersInternal[2] = {{.PID = 7, .Level = 30}};
    battle.SetUserSelectedTier(Extreme);
    EXPECT_EQ(battle.Rating(), 200);
    EXPECT_EQ(battle.GetRating(Normal), 100);
    EXPECT_EQ(battle.DangerZoneMultiplier(), 3);
    ASSERT_EQ(round.NumberOfMonsters(), 1);

    // A conditional list has no effect until its flag is set. Then it replaces the usual monsters,
    // and as its condition holds but it names no monsters, the count drops from 1 to 0.
    round.ConditionalMonsters.push_back({.Conditional = Rule(true)});
    EXPECT_EQ(round.NumberOfMonsters(), 1);
    round.UseConditionalMonsters = true;
    EXPECT_EQ(round.NumberOfMonsters(), 0);

    battle.SpawnTableOverrideInternal = "usual";
    battle.UseConditionalSpawnTableOverride = true;
    // The entry whose rule holds is used, so "first" is passed over. Once "second" is removed no
    // rule holds, and the usual table applies again.
    battle.ConditionalSpawnTables = {{Rule(false), "first"}, {Rule(true), "second"}};
    EXPECT_EQ(battle.SpawnTableOverride(), "second");
    battle.ConditionalSpawnTables.pop_back();
    EXPECT_EQ(battle.SpawnTableOverride(), "usual");
}

// ---- The map ----

TEST_F(GameTablesTest, ChaptersFollowEachOtherAcrossActs) {
    EXPECT_FALSE(chapters->IsLastChapter(0)) << "there are no chapters";
    // Chapter 3 stands between 0 and 1 in the file, so following the order of the file would give
    // wrong neighbours. The expected order is 0, 1, 3. The x in the list of subchapters isn't a
    // number and is skipped.
    chapters->Fill(
        R"({"DataList":[{"PID":0,"Act":1},{"PID":3,"Act":2},{"PID":1,"Act":1,"Subchapters":"12,13,x,14"}]})");
    EXPECT_EQ(chapters->GetValue(1)->SubchapterPIDs, NumberList({12, 13, 14}));
    EXPECT_EQ(chapters->GetNextChapter(1)->PID, 3);
    EXPECT_EQ(chapters->GetPreviousChapter(3)->PID, 1);
    EXPECT_EQ(chapters->GetNextChapter(3), nullptr);
    EXPECT_EQ(chapters->GetPreviousChapter(0), nullptr);
    EXPECT_TRUE(chapters->IsLastChapter(3));
    EXPECT_FALSE(chapters->IsLastChapter(1));
    EXPECT_EQ(chapters->GetChaptersForAct(1)->size(), 2u);
    // An unknown act gives null and not an empty list, so callers must check before they use the
    // result.
    EXPECT_EQ(chapters->GetChaptersForAct(5), nullptr);
    EXPECT_EQ(chapters->GetCavernData(1, 1)->PID, 1);
    EXPECT_EQ(chapters->GetCavernData(2, 1), nullptr);
}

TEST_F(GameTablesTest, BattlesAreFoundByTheirNodes) {
    chapters->Fill(R"({"DataList":[{"PID":2,"Act":1,"Subchapters":"7,8"}]})");
    // Node 41 is listed before node 40 to tell the order of the file from that of the PIDs. Picnic
    // is no known type and node 50 has none, so both become Invalid. Chapter 9 isn't in the
    // chapter table.
    nodes->Fill(R"({"DataList":[{"PID":41,"Chapter":2,"Subsection":1,"BattlePID":19,"Type":"SideBranch"},
                                {"PID":40,"Chapter":2,"Subsection":2,"BattlePID":20,"Type":"Normal"},
                                {"PID":42,"Chapter":2,"Subsection":3,"BattlePID":21,"Type":"Boss"},
                                {"PID":43,"Chapter":2,"Subsection":3,"BattlePID":22,"Type":"Picnic"},
                                {"PID":50,"Chapter":9,"Subsection":1,"BattlePID":30}]})");
    EXPECT_EQ(nodes->GetValue(41)->NodeType, BattleType::SideBranch);
    EXPECT_EQ(nodes->GetValue(43)->NodeType, BattleType::Invalid);
    EXPECT_EQ(nodes->GetValue(50)->NodeType, BattleType::Invalid);
    EXPECT_EQ(nodes->GetValue(41)->NodeIndexInCavern, 1) << "nodes are numbered in the order of the file";
    EXPECT_EQ(nodes->GetValue(40)->NodeIndexInCavern, 2);
    EXPECT_EQ(nodes->GetNodesForChapter(2).size(), 4u);
    EXPECT_EQ(nodes->GetNodesForChapter(7).size(), 0u);
    // Nodes 42 and 43 share subsection 3, and the later one in the file supplies the battle,
    // whatever its type.
    EXPECT_EQ(nodes->GetLastBattlePIDInSubChapter(2, 3), 22);
    EXPECT_EQ(nodes->GetLastBattlePIDInSubChapter(7, 3), -1);
    // Node 41 is a side branch and node 43 has an invalid type, so the main path runs from 40 to
    // 42.
    EXPECT_EQ(chapters->FirstNodeOfChapter(2)->PID, 40) << "nodes beside the main path don't count";
    EXPECT_EQ(chapters->LastNodeOfChapter(2)->PID, 42);
    EXPECT_EQ(chapters->FirstNodeOfChapter(9), nullptr);

    // Battle 20 is in subsection 2, and the second entry of "7,8" is 8. Subsections count from 1.
    EXPECT_EQ(SubchaptersDataTable::GetSubchapterPID(20), 8);
    EXPECT_EQ(SubchaptersDataTable::GetSubSectionPID(20), 2);
    EXPECT_EQ(SubchaptersDataTable::GetSubchapterPID(21), -1) << "the chapter has only two parts";
    EXPECT_EQ(SubchaptersDataTable::GetSubchapterPID(30), -1) << "there is no such chapter";
    EXPECT_EQ(SubchaptersDataTable::GetSubSectionPID(99), -1);

    // With 19 won the next battle is 20, which leads to node 40, then to chapter 2 and its second
    // part, 8.
    AddChapterOfBattles(2, {19, 20});
    Win(19);
    EXPECT_EQ(NodesDataTable::GetLatestNodePID(Normal), 40);
    EXPECT_EQ(ChaptersDataTable::GetLatestChapterPID(TierCount), 2);
    EXPECT_EQ(SubchaptersDataTable::GetLatestSubchapterPID(Normal), 8);
    EXPECT_EQ(ChaptersDataTable::GetChapterPID(99), -1);
    // Battle 60 is in no group and at no node, so progress there must not move the player off the
    // known map.
    Win(60);
    EXPECT_EQ(ChaptersDataTable::GetLatestChapterPID(Normal), 2) << "the story doesn't contain that battle any more";
}

TEST_F(GameTablesTest, NodesShowTheirNumberOrTheirName) {
    Global::CConfig->LastTutorialNodeID = 5;
    Global::CConfig->NumTutorialNodesRemoved = 2;
    // The number shown is the node plus 1, and from LastTutorialNodeID up to 998 the removed nodes
    // are subtracted too: 4 gives 5, but 5 gives 5 + 1 - 2 = 4, and 998 gives 997. From 999 on
    // nothing is subtracted: 999 gives 1000.
    for (const auto& [node, shown] : {std::pair(4, 5), {5, 4}, {998, 997}, {999, 1000}, {1000, 1001}})
        EXPECT_EQ(NodesDataTable::GetNodeDisplayID(node), shown);

    LocalisationManager::Instance()->CachedData["LOC_INN"].ENGLISH = "The Inn";
    // The three nodes have no name, a name that is a key for a translation, and a name without a
    // translation, which is shown as it stands.
    nodes->Fill(R"({"DataList":[{"PID":1},{"PID":2,"NodeName":"LOC_INN"},{"PID":3,"NodeName":"Old Oak"}]})");
    EXPECT_EQ(nodes->GetNodeDisplayString(1), "2");
    EXPECT_EQ(nodes->GetNodeDisplayString(2), "The Inn");
    EXPECT_EQ(nodes->GetNodeDisplayString(3), "Old Oak");
    // An unknown node has no text at all, which differs from a node without a name.
    EXPECT_EQ(nodes->GetNodeDisplayString(4), std::nullopt);
}

TEST_F(GameTablesTest, PartsOfAChapterHaveTheirOwnSoundsOrDefaults) {
    SubchaptersDataTable& parts = *SubchaptersDataTable::Instance();
    // Part 7 has a record but no map music, and part 8 has no record. The look-ups treat these
    // cases differently.
    parts.Fill(R"({"DataList":[{"PID":7,"AmbientBG":"AmbBg10101Loop","BattleMusic":"MusBattle101",
                                "AmbientRandomSounds":"AmbRndDrops|Hum|AmbRndSteam"}]})");
    EXPECT_EQ(parts.GetAmbientForSubchapterIdx(7), SoundEvent::AmbBg10101Loop);
    EXPECT_EQ(parts.GetAmbientForSubchapterIdx(8), SoundEvent::AmbBgFogLoop);
    // A record without map music gives Invalid. The default is for parts that have no record.
    EXPECT_EQ(parts.GetMusicForSubchapterIdx(7), SoundEvent::Invalid);
    EXPECT_EQ(parts.GetMusicForSubchapterIdx(8), SoundEvent::MusMapFog);
    const std::vector<SoundEvent> sounds = {SoundEvent::AmbRndDrops, SoundEvent::AmbRndSteam};
    // Hum doesn't name a sound and is left out, and the others keep their order.
    EXPECT_EQ(parts.GetAmbientRandomSoundsForSubchapterIdx(7), sounds);
    EXPECT_TRUE(parts.GetAmbientRandomSoundsForSubchapterIdx(8).empty());

    EXPECT_EQ(parts.GetBattleMusicForSubchapterIdx(7), SoundEvent::MusBattle101);
    EXPECT_EQ(parts.GetBattleMusicForSubchapterIdx(8), SoundEvent::Invalid);
    // Part 8 has no battle music of its own, so the type of the battle being loaded decides.
    // Before an entry is set there is nothing to go by, hence Invalid above.
    BattleLoader::Instance()->BattleEntry = std::make_shared<BattleTableEntry>();
    BattleLoader::Instance()->BattleEntry->BattleType = BattleType::Boss;
    EXPECT_EQ(parts.GetBattleMusicForSubchapterIdx(8), SoundEvent::MusBattleBoss);
}

// ---- Quests ----

TEST_F(GameTablesTest, QuestsAreRolledFromGroupsThatThePlayerCanGet) {
    QuestObjectiveDataTable& quests = *QuestObjectiveDataTable::Instance();
    // Adds a group in both places that the table reads: the description with its conditions in
    // LoadedGroups, and the quests in Entries under the PID as text. Group 10 holds quests 11 and
    // 12.
    const auto add = [&](int pid, QuestGroupType type, bool possible) {
        auto group = std::make_shared<QuestObjectiveGroupMeta>();
        group->PID = pid;
        group->PIDs = {pid + 1, pid + 2};
        group->type = type;
        if (!possible) group->Conditional.mode = MultiConditional::Mode::OR;  // without conditions OR never holds
        auto entry = std::make_shared<QuestObjectiveGroup>();
        entry->PID = pid;
        for (int quest : group->PIDs) entry->objectives.emplace_back().PID = quest;
        quests.LoadedGroups.push_back(group);
        quests.Entries[engine::ToText(pid)] = entry;
    };
    add(10, QuestGroupType::Daily, true);
    add(20, QuestGroupType::Daily, false);
    add(30, QuestGroupType::Weekly, true);
    add(40, QuestGroupType::Daily, true);

    EXPECT_EQ(quests.GetQuest(22)->PID, 22) << "quests are found even if the player can't get them now";
    EXPECT_EQ(quests.GetQuestGroup(42)->PID, 40);
    EXPECT_EQ(quests.GetQuestGroupType(31), QuestGroupType::Weekly);
    EXPECT_EQ(quests.GetQuestGroupType(99), QuestGroupType::Invalid);
    // 10 is the PID of a group and not of a quest.
    EXPECT_FALSE(quests.QuestExists(10));

    // Indexed by the PID of the group, so the size must exceed the highest one, 40.
    int rolled[50] = {};
    for (int seed = 0; seed < 100; ++seed) {
        // Both generators start from the same seed, so again gives the number that the roll draws.
        // Groups 10 and 40 share the range equally: up to 0.5 it is 10, above that 40. Group 20
        // can't be obtained and takes no share.
        engine::Random random(seed), again(seed);
        const auto group = quests.RollQuestGroup(QuestGroupType::Daily, &random);
        EXPECT_EQ(group->PID, again.NextDouble() <= 0.5 ? 10 : 40);
        ++rolled[group->PID];
    }
    // The seeds are fixed, so the counts are the same in every run. The limit of 30 in 100 only
    // rules out a lopsided choice.
    EXPECT_GT(rolled[10], 30);
    EXPECT_GT(rolled[40], 30);
    // Only one weekly group exists, so the result is certain even without a seeded generator.
    EXPECT_EQ(quests.RollQuestGroup(QuestGroupType::Weekly)->PID, 30);
    EXPECT_EQ(quests.RollQuestGroup(QuestGroupType::ChallengeEvent), nullptr);
}

// ---- Small tables ----

TEST_F(GameTablesTest, ListsAndNamesInRecordsAreParsed) {
    DropCollectionConfigDataTable& boards = *DropCollectionConfigDataTable::Instance();
    // Empty and non-numeric parts are dropped but repeated numbers are kept, so "40,30,,x,30"
    // gives 40, 30, 30.
    boards.Fill(R"({"DataList":[{"PID":1,"PrimaryElement":2,"SpawnWeights":"40,30,,x,30","DangerZoneDepth":"2"}]})");
    const DropCollectionConfigTableEntry* board = boards.GetEntryByID(1);
    EXPECT_EQ(board->SpawnWeightValues, NumberList({40, 30, 30}));
    EXPECT_EQ(board->DangerZoneDepthValues, NumberList({2}));
    EXPECT_EQ(board->PrimaryElement, ElementType::Fire);
    // Writing a record and reading it back must not lose the parsed list.
    EXPECT_EQ(engine::FromJson<DropCollectionConfigTableEntry>(engine::ToJson(*board))->SpawnWeightValues,
              board->SpawnWeightValues);

    const auto effect = engine::FromJson<PlayerEffect>(R"({"Name":"tea","Resolution":"ReplaceIfGreater"})");
    EXPECT_EQ(effect->Resolution, PlayerEffect::EffectMultipleResolution::ReplaceIfGreater);
    EXPECT_EQ(effect->Scope, PlayerEffect::EffectScope::Invalid);

    const auto opponent = engine::FromJson<OpponentCollectorConfigEntry>("{}");
    // A missing field keeps its default instead of becoming 0.
    EXPECT_EQ(opponent->EnemyHealingChanceAtMin, 0.8f);
}
