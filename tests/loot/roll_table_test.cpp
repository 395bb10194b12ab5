// The older kind of loot tables, built in code or read from files.

#include "loot/roll_table.h"

#include <gtest/gtest.h>

#include "content/loader/published_content.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "loot/loot_tables.h"
#include "loot/roll_table_loader.h"

namespace game {

// Reads tables from a text instead of a file.
class Ponds final : public ZXRollTableInteraface<Ponds, ZXRollTableMonsterObjectData> {
public:
    // Parses and builds in one call, so the tables can be looked up as soon as this returns, with
    // no task to wait for.
    void Read(std::string_view json) { CreateRollTables(ParseEntries(json, "ponds")); }
    DESCRIBE(Ponds)

protected:
    // No test here loads by this name, because Read is handed the text itself.
    std::string RollTableSourceFileName() const override { return "ponds.json"; }
};

SYSTEM(Ponds)

}  // namespace game

using namespace game;

namespace {

// A weight of 0 makes an entry that always drops, any other weight one that competes in the draws.
// The lambda fills in the data first because the constructor takes it complete.
std::shared_ptr<RollTableObjectBase> Entry(const std::string& id, float weight, bool unique = false) {
    return std::make_shared<RollTableObjectBase>([&] {
        RollTableObjectBaseData data;
        data.ObjectID = id;
        data.DropWeight = weight;
        data.AlwaysDrop = weight == 0;
        data.IsUnique = unique;
        data.DropEnabled = true;
        return data;
    }());
}

// Joins the IDs in roll order without a separator, so "abc" means a, then b, then c. This stays
// readable only while each ID is one character long.
std::string Ids(const RollTableBase::Objects& rolled) {
    std::string ids;
    for (const auto& entry : rolled) ids += entry->ObjectID;
    return ids;
}

}  // namespace

TEST(RollTableTest, EntriesThatAlwaysDropCountAsDraws) {
    RollTableBase table;
    table.Contents = {Entry("a", 0), Entry("b", 0), Entry("c", 5)};
    // a and b use up two of the three draws, and the one left can only go to c.
    EXPECT_EQ(Ids(table.Roll(3)), "abc");
    // Entries that always drop aren't cut to the number of draws: both still come, and nothing is
    // left for c.
    EXPECT_EQ(Ids(table.Roll(1)), "ab");
    // With the last argument true, a and b use up no draws, so the single draw still goes to c.
    EXPECT_EQ(Ids(table.Roll(1, nullptr, true)), "abc");
}

TEST(RollTableTest, UniqueEntryDropsOnce) {
    RollTableBase table;
    // u holds 9 of the total weight of 10. Without the limit, about 97% of rolls of three would
    // contain it more than once.
    table.Contents = {Entry("u", 9, true), Entry("c", 1)};
    for (int seed = 1; seed < 20; ++seed) {
        engine::Random rng(seed);
        const std::string rolled = Ids(table.Roll(3, &rng));
        // The draws that u may no longer win aren't lost. They go to c, which therefore appears
        // two or three times.
        EXPECT_EQ(rolled.size(), 3u);
        EXPECT_LE(std::ranges::count(rolled, 'u'), 1);
    }
    table.Contents = {Entry("u", 9, true), std::make_shared<NullValueObject>()};
    table.Contents[1]->DropWeight = 5;
    EXPECT_EQ(Ids(table.Roll(3)), "u") << "the only other entry is a blank";
}

TEST(RollTableTest, ChangesByHandlersLastForOneRoll) {
    const engine::SubscriptionOwner guard;
    RollTableBase table;
    table.Contents = {Entry("a", 1), Entry("b", 1)};
    int dropped = 0;
    table.RegisterObjectPreRoll<RollTableObjectBase>(
        &guard, [](RollTableObjectBase& entry) { entry.DropEnabled = entry.ObjectID == "b"; });
    table.RegisterObjectsPostRollSuccess<RollTableObjectBase>(&guard, [&](RollTableObjectBase&) { ++dropped; });
    // The handler turned a off for this roll, so all three draws fall on b.
    EXPECT_EQ(Ids(table.Roll(3)), "bbb");
    // The handler runs for each drop, not for each distinct entry: b counts three times.
    EXPECT_EQ(dropped, 3);
    EXPECT_TRUE(table.Contents[0]->DropEnabled);
    // A second handler is added so that the next call has two to remove. Unregistering without an
    // owner has to take away both of them for the type.
    table.RegisterObjectPreRoll<RollTableObjectBase>(&guard, [](RollTableObjectBase& entry) { entry.DropWeight = 0; });
    table.UnregisterObjectPreRoll<RollTableObjectBase>();
    table.RegisterObjectsPostRollSuccess<RollTableObjectBase>(&guard, [&](RollTableObjectBase&) { ++dropped; });
    // Removes by owner, again with two handlers present. If either stayed, the 50 rolls below
    // would push the count past 3.
    table.UnregisterObjectsPostRollSuccess<RollTableObjectBase>(&guard);
    std::string many;
    // Both entries are back at equal weight, so the chance that a is missing from 50 rolls is 1 in
    // 2^50. That is why no seed is needed.
    for (int i = 0; i < 50; ++i) many += Ids(table.Roll(1));
    EXPECT_EQ(dropped, 3);
    EXPECT_NE(many.find('a'), many.npos);
}

TEST(RollTableTest, FindsEntriesOfInnerTables) {
    const auto table = std::make_shared<RollTableBase>("A"), inner = std::make_shared<RollTableBase>("B");
    inner->Contents = {Entry("i", 1)};
    const auto reference = std::make_shared<RollTableReferenceObject>();
    reference->ObjectID = "r";
    reference->LootTable = inner;
    table->Contents = {Entry("a", 1), reference, Entry("b", 1)};
    // The reference itself is left out, so it can't turn up in the searches by roll type below.
    for (const auto& entry : {table->Contents[0], table->Contents[2], inner->Contents[0]})
        entry->Type = ZXRollType::Rune;
    // With true the search goes into inner tables and lists their entries where the reference
    // stands: i comes between a and b.
    EXPECT_EQ(Ids(table->GetLootObjectsByRollType(ZXRollType::Rune, true)), "aib");
    EXPECT_EQ(Ids(table->GetLootObjectsByRollType(ZXRollType::Rune, false)), "ab");
    // Excluding the reference type hides only r itself. The table behind it is still searched, so
    // i is found.
    EXPECT_EQ(Ids(table->GetLootObjectsExcludingType<RollTableReferenceObject>()), "aib");
    table->RemoveEntry(inner->Contents[0].get());  // does nothing: the entry is in another table
    table->RemoveEntry(table->Contents[0].get());
    EXPECT_EQ(Ids(table->Contents), "rb");
}

using RollTableLoaderTest = EngineTest;

// Gives every loader's Instance the same signature, so that the functions fit into one constant
// array. The instance is fetched only when the function is called in a running test.
template <class T>
static RollTableLoader* LoaderOf() {
    return T::Instance();
}

TEST_F(RollTableLoaderTest, EntriesCanReferToLaterTables) {
    // Has to exist before Read, because the errors checked below are logged while the entries are
    // turned into tables.
    const engine::LogCapture log;
    Ponds& ponds = *Ponds::Instance();
    // The first row names B before any row of B has been read. Of the five rows for A only this
    // one is kept: C has no rows of its own, and the types of x, y and z give no entry here.
    ponds.Read(R"({"DataList":[
        {"ParentTableID":"A","ObjectID":"B","ObjectType":"Table","DropWeight":1,"DropEnabled":true,"SubTableRollCount":2},
        {"ParentTableID":"B","ObjectID":"7","ObjectType":"Rune","DropWeight":3,"DropEnabled":true,"ObjectValueMin":5.9,
         "ObjectValueMax":3},
        {"ParentTableID":"A","ObjectID":"C","ObjectType":"Table"},
        {"ParentTableID":"A","ObjectID":"x","ObjectType":"EnlistTable"},
        {"ParentTableID":"A","ObjectID":"y","ObjectType":"Fuel"},
        {"ParentTableID":"A","ObjectID":"z","ObjectType":"Quest"},
        {"ParentTableID":"B","ObjectID":"12","ObjectType":"MonsterDrop","Grade":"C"}]})");
    EXPECT_EQ(ponds.Tables.At(0).first, "A");
    // Only a ParentTableID creates a table. C is merely referred to, so it doesn't count.
    EXPECT_EQ(ponds.Tables.Size(), 2u);
    const auto table = ponds.GetTable("A");
    EXPECT_EQ(table->Contents.size(), 1u);
    // The whole weight comes from the Rune row. The MonsterDrop row gives no weight and adds
    // nothing.
    EXPECT_EQ(ponds.GetTable("B")->TotalWeight, 3);
    const auto rolled = table->Roll(1);
    // One draw from A picks the reference, whose SubTableRollCount of 2 then rolls B twice.
    ASSERT_EQ(Ids(rolled), "77");
    // The minimum of 5.9 is cut to 5, not rounded to 6. The maximum of 3 lies below it, and the
    // result is then the minimum.
    EXPECT_EQ(dynamic_cast<const IntegerValueObject&>(*rolled[0]).GetRandomValueInRange(), 5);
    const auto monster = table->GetLootObjectsByType<MonsterRewardTableObject>(true);
    ASSERT_EQ(monster.size(), 1u);
    EXPECT_EQ(monster[0]->Grade, MonsterGrade::C);
    // The row has no level, so this is the default.
    EXPECT_EQ(monster[0]->Level, 1);
    EXPECT_TRUE(log.Has("Failed to create item: y of type: Fuel with parent table: A"));
    EXPECT_TRUE(log.Has("Failed to create item: z of type: Quest with parent table: A"));
    // Just y and z are errors. The reference to the absent C and the EnlistTable row are dropped
    // without one.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
    EXPECT_FALSE(ponds.GetTable("C"));
}

// This includes loaders that the game no longer uses.
TEST_F(RollTableLoaderTest, EachLoaderReadsItsFile) {
    // Holds functions instead of instances, since the array is a compile-time constant.
    constexpr std::pair<RollTableLoader* (*)(), const char*> kLoaders[] = {
        {LoaderOf<TeamBuildingRewardTables>, "roll_table_team_building_rewards"},
        {LoaderOf<FounderRewardTables>, "roll_table_founder_rewards"},
        {LoaderOf<FactionSeasonRewardTables>, "roll_table_season_rewards"},
        {LoaderOf<MonsterPoolRollTables>, "roll_table_monster_pools"},
        {LoaderOf<BattleRewardTables>, "roll_table_battle_rewards"},
        {LoaderOf<DailyBonusMonsterPoolTable>, "roll_table_dailybonus_monsters"},
        {LoaderOf<MysteryBoxTables>, "mystery_box_tables"},
        {LoaderOf<QuestTable>, "roll_table_quests"},
    };
    PublishedContent content;
    for (const auto& [loader, file] : kLoaders) {
        // The quest loader needs rows of its own type. Ponds above shows that a Quest row can be
        // refused by another loader.
        const std::string type = loader == LoaderOf<QuestTable> ? "Quest" : "MonsterDrop";
        content.AddText("roll/" + std::string(file) + ".json",
                        R"({"DataList":[{"ParentTableID":"A","ObjectID":"7","ObjectType":")" + type +
                            R"(","DropWeight":1,"DropEnabled":true}]})");
    }
    content.Start();
    for (const auto& [loader, file] : kLoaders) {
        const engine::TaskHandle loading = loader()->LoadTableAsync();
        // The handle turns false when the task has ended, and only then is the table looked up.
        WaitUntil([&] { return !loading; });
        const auto table = loader()->GetTable("A");
        ASSERT_TRUE(table) << file;
        EXPECT_EQ(Ids(table->Roll(1)), "7") << file;
    }
}

// A page that is needed soon doesn't have to wait for all pages before it.
TEST_F(RollTableLoaderTest, PrioritisedPageIsLoadedBeforeEarlierOnes) {
    PublishedContent content;
    std::string pages;
    for (const char page : {'a', 'b', 'c', 'd'}) {
        const std::string name = std::string("friendlings/") + page + ".json";
        // The PID follows from the letter: a holds 0 and d holds 3, so 4 belongs to no page.
        pages += (pages.empty() ? "" : ",") +
                 (R"({"Filename":")" + name + R"(","PIDs":[)" + engine::ToText(page - 'a') + "]}");
        content.AddText(name, R"({"DataList":[{"ParentTableID":")" + std::string(1, page) +
                                  R"(","ObjectID":"7","ObjectType":"Rune","DropWeight":1,"DropEnabled":true}]})");
    }
    content.AddText("roll/friendlings/roll_table_friendlings.manifest", R"({"DataList":[)" + pages + "]}");
    content.Start();
    FriendlingRollTables& tables = *FriendlingRollTables::Instance();
    const engine::TaskHandle loading = tables.LoadTableAsync();
    // The end of this task means that the manifest can be asked about, not that the pages are
    // there. IsLoaded tells that later.
    WaitUntil([&] { return !loading; });
    ASSERT_TRUE(tables.GetManifstInfoForPID(3));
    EXPECT_EQ(tables.GetManifstInfoForPID(3)->Filename, "friendlings/d.json");
    EXPECT_FALSE(tables.GetManifstInfoForPID(4));
    // Has to come right after the manifest is read. Any further wait here could let the pages load
    // in their usual order.
    tables.PrioritiseDataPage("friendlings/d.json");
    // Stops as soon as d is there, which is what makes the check for the absent c meaningful.
    WaitUntil([&] { return tables.GetTable("d"); });
    EXPECT_FALSE(tables.GetTable("c")) << "page d was loaded in its usual place, after page c";
    // Moving d forward must not lose the pages it overtook, so c has to arrive as well.
    WaitUntil([&] { return tables.IsLoaded; });
    EXPECT_TRUE(tables.GetTable("c"));
}
