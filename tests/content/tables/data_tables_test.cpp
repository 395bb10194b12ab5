// Tests each kind of table with a minimal table.
#include <gtest/gtest.h>

#include "content/loader/published_content.h"
#include "content/tables/binary_data_table.h"
#include "content/tables/data_table.h"
#include "content/tables/multi_data_table.h"
#include "engine/base/log.h"

using namespace game;

namespace {

// Name is filled in by default, so a record built in code needs nothing else, as where the
// damaged-file test publishes a bare ToolData().
struct ToolData : DataTableEntryBase {
    std::string Name = "spoon";
    DESCRIBE(ToolData, base(DataTableEntryBase), fields(Name))
};

class ToolsDataTable final : public SimpleDataTableBase<ToolsDataTable, ToolData> {
    std::string TableFilePath() const override { return "config/tools.json"; }
    DESCRIBE(ToolsDataTable)
};

class ManyToolsDataTable final : public DataTableBase<ManyToolsDataTable, ToolData> {
    std::string ManifestFilePath() const override { return "config/tools.manifest"; }
    DESCRIBE(ManyToolsDataTable)
};

// Each hook appends a word to heard, so one string comparison checks which events came, how often
// and in what order. The trailing space keeps the words apart.
class ToolBoxesDataTable final : public MultiDataTableBase<ToolBoxesDataTable, ToolData> {
public:
    std::string heard;

private:
    std::string ManifestFilePath() const override { return "config/boxes.manifest"; }
    void OnSubTableLoadComplete(SubTable& box) override { heard += box.IsInitialTable ? "initial " : "box "; }
    void OnTableLoadComplete() override { heard += "complete "; }
    void OnGroupLoaded(const std::string& group) override { heard += "+" + group + " "; }
    void OnGroupUnloaded(const std::string& group) override { heard += "-" + group + " "; }
    DESCRIBE(ToolBoxesDataTable)
};

struct TaleGroup : BinaryTableGroup {
    DESCRIBE(TaleGroup, base(BinaryTableGroup))
};
struct TaleEntry : BinaryTableEntry {
    DESCRIBE(TaleEntry, base(BinaryTableEntry))
};
class TalesDataTable final : public BinaryDataTableBase<TalesDataTable, TaleGroup, TaleEntry> {
    std::string ManifestFileName() const override { return "tales/tales.manifest.encrypted"; }
    DESCRIBE(TalesDataTable)
};

}  // namespace

namespace game {
SYSTEM(ToolsDataTable)
SYSTEM(ManyToolsDataTable)
SYSTEM(ToolBoxesDataTable)
SYSTEM(TalesDataTable)
}  // namespace game

namespace {

class DataTablesTest : public EngineTest {
protected:
    // Wraps the handle in a coroutine that ends when the task does, which gives Wait() an
    // Async<void> to run.
    static engine::Async<void> EndOf(engine::TaskHandle task) { co_await task; }
    static void Finish(engine::TaskHandle task) { Wait(EndOf(task)); }

    // Publishes records with their PIDs, for example "7,Spoon,8,Fork".
    void AddTools(const std::string& path, const std::string& tools) {
        // Empty words are dropped before pairing, so a record can't have an empty name:
        // "1,,2,Fork" would pair 1 with "2".
        const std::vector<std::string> words = engine::Split(tools, ',', engine::Empty::Drop);
        std::string rows;
        // Takes two words per step. A last word without a partner is ignored, and each record but
        // the first starts with a comma. Names are pasted without escaping, so they mustn't
        // contain quotes.
        for (size_t i = 0; i + 1 < words.size(); i += 2)
            rows += (i ? ",{\"PID\":" : "{\"PID\":") + words[i] + ",\"Name\":\"" + words[i + 1] + "\"}";
        content.AddText(path, "{\"DataList\":[" + rows + "]}");
    }
    template <class Records>
    static std::string Names(const Records& records) {
        // Names come in the order in which the table iterates, so callers can check the order of
        // loading as well as the content.
        std::string names;
        for (const auto& [pid, tool] : records) names += tool->Name + " ";
        return names;
    }

    // Publishes one file per PID and then the manifest. For example group "winter" with PID 1
    // gives the entry winter1, listed as Tales/winter1.bde.encrypted.
    void AddTales(const std::string& group, const std::vector<int>& pids, bool at_start = false) {
        auto tales = std::make_shared<TaleGroup>();
        tales->GroupName = group;
        tales->PIDs = pids;
        tales->LoadOnStart = at_start;
        for (int pid : pids) {
            TaleEntry tale;
            tale.EntryName = group + engine::ToText(pid);
            tale.PID = pid;
            tales->TableFiles.push_back("Tales/" + tale.EntryName + ".bde.encrypted");
            // The file is published in lower case while the manifest keeps the capital T, so
            // entries load only if the look-up copes with that difference.
            content.AddBinary(engine::ToLower(tales->TableFiles.back()), tale);
        }
        tales_[group] = tales;
        // The manifest has one path for all groups, so each call publishes it again with the
        // groups added so far.
        content.AddBinary("tales/tales.manifest.encrypted", tales_);
    }
    static std::string LoadedTales() {
        std::string names;
        for (const auto& tale : TalesDataTable::Instance()->LoadedEntries()) names += tale->EntryName + " ";
        return names;
    }

    PublishedContent content;
    engine::LogCapture log;

private:
    engine::OrderedMap<std::string, std::shared_ptr<TaleGroup>> tales_;
};

}  // namespace

// ---- One file ----

TEST_F(DataTablesTest, FirstOfTwoRecordsWithTheSamePidIsKept) {
    // PID 3 occurs twice, and 3 comes before 1 to show that records keep the order of the file
    // rather than that of their PIDs.
    AddTools("config/tools.json", "3,Fork,1,Spoon,3,Knife");
    content.Start();
    ToolsDataTable& tools = *ToolsDataTable::Instance();
    Finish(tools.LoadTableAsync());
    EXPECT_TRUE(tools.IsLoaded);
    EXPECT_EQ(Names(tools.Data), "Fork Spoon ");
    EXPECT_EQ(tools.GetValue(2), nullptr);
    EXPECT_TRUE(log.Has("Duplicate PID found: 3 in table: config/tools.json"));

    const ToolData* fork = tools.GetValue(3);
    Finish(tools.LoadTableAsync());
    EXPECT_EQ(tools.GetValue(3), fork) << "pointers to records stay valid";
    // The first load reports Knife only. The second meets 3, 1 and 3 while all of them are
    // present, which adds three errors: 1 + 3 = 4.
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 4);
}

TEST_F(DataTablesTest, ATableFinishesEvenIfItsFileIsDamaged) {
    // Each table gets another kind of damage: JSON that is cut off, text that isn't JSON, an empty
    // file, and a binary record of the wrong type where a map of groups belongs. Code that waits
    // for a table relies on the load ending in each case.
    content.AddText("config/tools.json", "{\"DataList\":[{\"PID\":1},");
    content.AddText("config/tools.manifest", "no list");
    content.AddText("config/boxes.manifest", "");
    content.AddBinary("tales/tales.manifest.encrypted", ToolData());
    content.Start();
    Finish(ToolsDataTable::Instance()->LoadTableAsync());
    Finish(ManyToolsDataTable::Instance()->LoadTableAsync());
    Finish(ToolBoxesDataTable::Instance()->LoadTableAsync());
    Finish(TalesDataTable::Instance()->InitAsync());
    EXPECT_TRUE(ToolsDataTable::Instance()->IsLoaded);
    EXPECT_TRUE(ManyToolsDataTable::Instance()->IsLoaded);
    EXPECT_TRUE(ToolBoxesDataTable::Instance()->IsLoaded);
    EXPECT_TRUE(TalesDataTable::Instance()->IsInitialised);
    EXPECT_TRUE(log.Has("config/tools.json: parse error"));
    EXPECT_TRUE(log.Has("tales/tales.manifest.encrypted"));
}

// ---- Pages ----

TEST_F(DataTablesTest, PageThatIsAwaitedIsReadNext) {
    content.AddText("config/tools.manifest", R"({"DataList":[{"Filename":"pages/a.json","PIDs":[1,7]},)"
                                             R"({"Filename":"pages/b.json","PIDs":[2,7]},)"
                                             R"({"Filename":"pages/c.json","PIDs":[3]}]})");
    AddTools("pages/a.json", "1,Awl,7,Anvil");
    AddTools("pages/b.json", "2,Brush,7,Broom");
    AddTools("pages/c.json", "3,Clamp");
    content.Start();
    ManyToolsDataTable& tools = *ManyToolsDataTable::Instance();
    // The handle is kept instead of finished at once. Stepping just until the manifest is known
    // leaves pages unread, so there is still an order to change.
    const engine::TaskHandle loading = tools.LoadTableAsync();
    while (!tools.ManifestPopulated) engine::Loop::Step();
    EXPECT_EQ(tools.GetManifstInfoForPID(7)->Filename, "pages/a.json");

    std::string seen;
    // The pointers are parameters and not captures, because a coroutine copies its parameters into
    // its frame but reaches captures through the lambda object, which may be gone when it resumes.
    const auto watch = [](ManyToolsDataTable* table, std::string* names) -> engine::Routine {
        const ToolData* clamp = co_await table->GetValueAsync(3);
        *names = clamp->Name + " before " + (table->GetValue(2) ? "nothing" : "the brush");
    };
    tools.Start(watch(&tools, &seen));
    Finish(loading);
    EXPECT_EQ(seen, "Clamp before the brush");
    // Page a comes first, then c overtakes b because clamp is awaited. Broom is missing since
    // Anvil, read earlier, already has PID 7.
    EXPECT_EQ(Names(tools.Data), "Awl Anvil Clamp Brush ");
    EXPECT_TRUE(tools.ManifestCompleted("b"));
    EXPECT_TRUE(log.Has("Duplicate PID found: 7 in table: config/tools.manifest"));

    // Results follow the order of the request, and the unknown PID 99 is left out instead of
    // giving a null entry.
    const std::vector<const ToolData*> some = tools.GetValues({3, 99, 1});
    ASSERT_EQ(some.size(), 2u);
    EXPECT_EQ(some[0]->Name + some[1]->Name, "ClampAwl");
    // Waiting for a page that the manifest lacks must end, or the caller would hang.
    Finish(tools.WaitOnPrioritiseDataPage("nowhere"));
}

// ---- Groups of text files ----

TEST_F(DataTablesTest, SubTablesAreLoadedAndUnloadedInGroups) {
    // The three entries cover the three ways to load: blue comes with the table itself, red with
    // its group, and green, which has no group, only by name.
    content.AddText("config/boxes.manifest", R"({"DataList":[{"Filename":"boxes/blue.json","Group":"Persistent"},)"
                                             R"({"Filename":"boxes/red.json","Group":"Winter"},)"
                                             R"({"Filename":"boxes/green.json"}]})");
    AddTools("boxes/blue.json", "1,Saw");
    AddTools("boxes/red.json", "1,Sledge,2,Skates");
    AddTools("boxes/green.json", "1,Spade");
    content.Put("package/boxes/first.json", R"({"DataList":[{"PID":5,"Name":"Lamp"}]})");
    ToolBoxesDataTable& early = *ToolBoxesDataTable::Instance();
    Finish(early.LoadFiles({{.Filename = "boxes/first.json", .Group = "Initial"}}));  // before anything is downloaded
    EXPECT_EQ(early.GetTable("first")->GetValue(5)->Name, "Lamp");

    content.Start();
    // The instance is fetched again after Start(), and heard is later expected to hold nothing
    // from the early load.
    ToolBoxesDataTable& boxes = *ToolBoxesDataTable::Instance();
    Finish(boxes.LoadTableAsync());
    EXPECT_TRUE(boxes.GetTable("blue"));
    EXPECT_FALSE(boxes.GetTable("red"));

    // Simultaneous loads read all their files, and each file only once.
    const auto both = [](engine::TaskHandle a, engine::TaskHandle b) -> engine::Async<void> {
        co_await engine::All(a, b);
    };
    Wait(both(boxes.LoadGroup("Winter"), boxes.LoadGroup("Winter")));
    Wait(both(boxes.LoadTable("green"), boxes.LoadTable("green")));
    // Blue gives "box complete". Red is read once, hence one "box", but both callers of
    // LoadGroup() cause a "+Winter". The last "box" is green, also read once.
    EXPECT_EQ(boxes.heard, "box complete box +Winter +Winter box ");
    // Blue, red and green all have a record with PID 1. That is no clash, since a PID is looked up
    // within its sub-table.
    EXPECT_EQ(boxes.GetTable("red")->GetValue(2)->Name, "Skates");
    EXPECT_TRUE(boxes.IsManifestEntryLoaded("boxes/green.json"));

    boxes.UnloadGroup("Winter");
    EXPECT_FALSE(boxes.GetTable("red"));
    EXPECT_TRUE(boxes.GetTable("green"));
    // Unknown groups and tables must finish too, without anything to load.
    Finish(boxes.LoadGroup("Summer"));
    Finish(boxes.LoadTable("nothing"));
}

// ---- Groups of binary files ----

TEST_F(DataTablesTest, LoadingAGroupReplacesThePreviousOne) {
    // Only winter is marked to load at the start, so InitAsync() without a name picks it.
    AddTales("winter", {1, 2}, true);
    AddTales("summer", {3, 4, 5});
    content.Start();
    TalesDataTable& tales = *TalesDataTable::Instance();
    Finish(tales.InitAsync());
    EXPECT_EQ(LoadedTales(), "winter1 winter2 ");
    EXPECT_TRUE(tales.ContainsEntry(4)) << "all groups are known";
    EXPECT_EQ(tales.GetEntry(4), nullptr);

    // Repeated calls wait for the same load. Entries of the replaced group are dropped if they arrive late.
    const auto held = tales.GetEntry(1);
    tales.UnloadAll();
    tales.LoadGroup("winter");
    tales.LoadGroup("summer");
    Finish(tales.LoadGroup("summer"));
    // Extra frames give late winter entries time to arrive. Without them the next check could pass
    // before a wrong entry turned up.
    engine::Loop::RunFrames(30);
    EXPECT_EQ(LoadedTales(), "summer3 summer4 summer5 ");
    EXPECT_EQ(tales.GetEntry(4)->OwningGroup->GroupName, "summer");
    EXPECT_EQ(held->EntryName, "winter1") << "pointers to entries stay valid";
    tales.UnloadGroup("summer");  // no effect, since LoadGroup() loaded it
    // PID 1 belongs to winter and is skipped, so 5 and 3 remain. This also shows that the call
    // above left summer loaded.
    EXPECT_EQ(tales.GetEntries({5, 1, 3}).size(), 2u);
}

TEST_F(DataTablesTest, GroupCanBeLoadedInAdditionToAnother) {
    AddTales("winter", {1, 2});
    AddTales("summer", {3});
    content.Start();
    TalesDataTable& tales = *TalesDataTable::Instance();
    // Neither group is marked to load at the start, so summer is loaded because it is named here.
    Finish(tales.InitAsync("summer"));
    Finish(tales.LoadGroupAdditive("winter"));
    Finish(tales.LoadGroupAdditive("autumn"));
    EXPECT_EQ(LoadedTales(), "summer3 winter1 winter2 ");
    // Unlike a group from LoadGroup(), one that was added with LoadGroupAdditive() can be unloaded
    // by name, and summer stays.
    tales.UnloadGroup("winter");
    EXPECT_EQ(LoadedTales(), "summer3 ");
}
