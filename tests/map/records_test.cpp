/*
 * Checks how recorded victories decide the state of map nodes and chapters, including medal gates,
 * navigation criteria and difficulties. The fixture fills the data tables with a chain of nodes;
 * the tests record victories through Win and read the outcome from the metadata objects. A node
 * works out its state when it is initialised, and later victories only mark changes as pending. So
 * it matters whether a test first asks for a node before or after it calls Win.
 */
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "data/rules/rules_test.h"
#include "map/map_manager.h"

using namespace game;
using enum NodeState;
using enum BattleTier;

namespace {

// A chapter with nodes 0 to 9: each victory opens the next node. Tests add side nodes, from 1000 on.
class MapRecords : public RulesTest {
protected:
    MapRecords() {
        ChaptersDataTable::Instance()->Add(0);
        group->GroupName = "_Chapter0";
        group->Chapter = 0;
        BattlesDataTable::Instance()->Groups["_Chapter0"] = group;
        // Node 0 gets an empty condition and is open from the start. Node 3, for example, gets "2"
        // and so waits for battle 2.
        for (int pid = 0; pid < 10; ++pid) AddNode(pid, pid ? std::to_string(pid - 1) : "");
    }

    NodeDataTableEntry& AddNode(int pid, const std::string& opened_by, BattleType type = BattleType::Normal) {
        NodeDataTableEntry& node = NodesDataTable::Instance()->Add(pid);
        node.BattlePID = pid;
        node.UnlockNodeSet = opened_by;
        node.NodeType = type;
        group->PIDs.push_back(pid);
        if (ExtensionMethods::IsSideNode(type)) group->SideBattlePIDs.push_back(pid);
        return node;
    }
    // Creates the node on first use and returns the same object afterwards. Its state comes from
    // the victories recorded up to that first call, so call this before Win to observe pending
    // changes.
    NodeMetaData& Node(int pid) {
        auto& node = nodes[pid];
        if (!node) (node = std::make_shared<NodeMetaData>())->Initialise(pid);
        return *node;
    }
    void Win(int battle, MedalQuality medal = MedalQuality::Silver, BattleTier tier = Normal) {
        user().SetBattleProgressBit(battle, tier, battle < 1000, medal);
    }

    std::shared_ptr<BattleTableGroup> group = std::make_shared<BattleTableGroup>();
    std::map<int, std::shared_ptr<NodeMetaData>> nodes;
};

TEST_F(MapRecords, TheStateOfANodeFollowsFromTheBattlesWon) {
    Win(0, MedalQuality::Gold);
    Win(1);
    Win(2, MedalQuality::CompletedStarless);
    // Battle 2 is won without a star, but it is listed as one that needs a single win. Node 2
    // therefore counts as completed, while node 1 with its silver medal doesn't.
    group->SingleCompleteBattlePIDs = {2};
    const std::pair<int, NodeState> expected[] = {{0, Cleared}, {1, Passed}, {2, Passed}, {3, Unlocked}, {4, Locked}};
    for (const auto& [pid, state] : expected) EXPECT_EQ(Node(pid).State, state) << pid;
    EXPECT_TRUE(Node(1).IsPassed());
    EXPECT_FALSE(Node(0).IsPassed() || Node(3).IsPassed()) << "node 0 was won with gold, and node 3 not at all";
    EXPECT_TRUE(Node(2).CheckForCompleted());
    EXPECT_FALSE(Node(1).CheckForCompleted());
    EXPECT_EQ(Node(77).State, Locked) << "the table has no such node";
}

TEST_F(MapRecords, ANodeOpensWhenOneOfItsAlternativesIsMet) {
    struct Case {
        const char* text;
        bool after_3, after_3_and_4, after_9;
    };
    // "&" binds more tightly than "|", so "3&4|9" is met by 3 and 4 together or by 9 alone.
    // Spaces, the non-number x and empty alternatives are ignored. An empty condition and the
    // unknown 777 leave the node open, and "0&3" stays closed because battle 0 is never won here.
    for (const Case& row : {Case{"3&4", false, true, false},
                            {"3&4|9", false, true, true},
                            {" 3 & x&4||", false, true, false},
                            {"", true, true, true},
                            {"777", true, true, true},
                            {"0&3", false, false, false}}) {
        AddNode(1000, row.text, BattleType::Side);
        // Victories outlast a row of the table, so they are cleared here, and again below so that
        // battle 9 is tested on its own.
        user().BattleProgressT1 = {};
        const auto opens = [&] {
            // Uses a new object each time, because Node(1000) would keep the state from its first
            // call.
            NodeMetaData node;
            node.Initialise(1000);
            return node.State == Unlocked;
        };
        Win(3);
        EXPECT_EQ(opens(), row.after_3) << row.text;
        Win(4);
        EXPECT_EQ(opens(), row.after_3_and_4) << row.text;
        user().BattleProgressT1 = {};
        Win(9);
        EXPECT_EQ(opens(), row.after_9) << row.text;
    }
    group->ExcludedBattleTiers[4] = {true, false, false};
    AddNode(1001, "4", BattleType::Side);
    EXPECT_EQ(Node(1001).State, Unlocked) << "a battle that the difficulty doesn't have counts as won";
}

TEST_F(MapRecords, AVictoryOnlyMarksChangesAsPending) {
    Win(0);
    // Initialised after battle 0 but before battle 1, so node 1 starts unlocked and node 2 locked.
    NodeMetaData &won = Node(1), &next = Node(2), &far = Node(5);
    Win(1);
    EXPECT_TRUE(won.PassNodePending && next.UnlockNodePending);
    EXPECT_EQ(won.State, Unlocked);
    EXPECT_EQ(next.State, Locked);
    EXPECT_FALSE(won.ClearNodePending || far.UnlockNodePending);
    Win(2);  // the player continues without seeing the map in between
    EXPECT_TRUE(next.PassNodePending);

    // Node 0 is first created here, after its silver medal, so it starts as passed. The gold medal
    // then makes the change to cleared pending.
    NodeMetaData& passed = Node(0);
    Win(0, MedalQuality::Gold);
    EXPECT_TRUE(passed.ClearNodePending);
}

TEST_F(MapRecords, AGateOpensOnceThePlayerHasEnoughMedals) {
    // The numbers fit bronze as one medal and silver as two: battle 0 gives 2, a bronze in battle
    // 1 makes 3, and a silver there makes 4, which is enough.
    AddNode(1000, "0", BattleType::Side).UnlockMedalCount = 4;
    Win(0);
    NodeMetaData& gate = Node(1000);
    EXPECT_EQ(gate.State, MedalLocked);
    EXPECT_TRUE(gate.MedalUnlockPending);
    Win(1, MedalQuality::Bronze);
    EXPECT_FALSE(gate.UnlockNodePending);
    Win(1);
    EXPECT_TRUE(gate.UnlockNodePending);
}

TEST_F(MapRecords, VictoriesOnlyCountAtTheirOwnDifficulty) {
    for (int battle = 0; battle < 4; ++battle) Win(battle);
    NodeMetaData& node = Node(4);
    Win(4);
    EXPECT_TRUE(node.PassNodePending);
    NodeMetaData& next = Node(5);
    // Node 5 was created after battle 4 was won, so it is unlocked already and has nothing
    // pending. The flag is set by hand to show that a change of difficulty clears it.
    next.UnlockNodePending = true;
    user().SetCurrentBattleTier(Hard);
    EXPECT_FALSE(node.PassNodePending || next.UnlockNodePending);
    next.SetInitialState();
    EXPECT_EQ(next.State, Locked);
    user().CurrentBattleTierID = 17;  // from another version of the game: counts as the first difficulty
    next.SetInitialState();
    EXPECT_EQ(next.State, Unlocked);
}

TEST_F(MapRecords, VictoriesOpenAndCloseThePathPastANode) {
    NodeDataTableEntry& row = AddNode(1000, "", BattleType::Side);
    row.NavigationCriteria = "NodePassed|2";
    // The block wins over the permission: after battles 2 and 3 both criteria are met, and the
    // node is closed again.
    row.NavigationBlockCriteria = "NodePassed|3";
    NodeMetaData& node = Node(1000);
    EXPECT_FALSE(node.IsNavigable());
    Win(2);
    EXPECT_TRUE(node.IsNavigable() && node.NavStateChanged);
    node.NavStateChanged = false;
    Win(4);
    EXPECT_FALSE(node.NavStateChanged);
    Win(3);
    EXPECT_FALSE(node.IsNavigable());
    for (const char* text : {"", "NodePassed", "NodePassed|1|2", "Weather|3"})
        EXPECT_FALSE(PathNavigationCriteria::Parse(text)) << text;
    // This text does parse, as it has a known name and one argument, but a node that isn't a
    // number can't be passed.
    EXPECT_FALSE(PathNavigationCriteria::Parse("NodePassed|x")->IsCriteriaMet());
}

TEST_F(MapRecords, AChapterOnlyOpensAfterVictoriesAtNormalDifficulty) {
    ChapterData& row = ChaptersDataTable::Instance()->Add(1);
    NodesDataTable::Instance()->Add(40).Chapter = 1;
    NodesDataTable::Instance()->Fill(R"({"DataList":[]})");  // assigns the nodes to their chapters
    const auto state = [&](const char* opened_by) {
        row.UnlockNodeSet = opened_by;
        ChapterMetaData chapter;
        chapter.Initialise(1);
        EXPECT_TRUE(chapter.FindNode(40));
        return chapter.State;
    };
    EXPECT_EQ(state(""), CavernState::Unlocked);
    EXPECT_EQ(state("0|5"), CavernState::Locked);
    // Initialised while the condition is still "0|5" and neither battle is won, so it has to react
    // to the victories below.
    ChapterMetaData waiting;
    waiting.Initialise(1);
    user().SetCurrentBattleTier(Hard);
    Win(5, MedalQuality::Gold, Hard);
    EXPECT_TRUE(waiting.IsLocked());
    // This win is recorded at normal difficulty although hard is selected, and it opens the
    // chapter where the hard win didn't.
    Win(5);
    EXPECT_TRUE(waiting.IsUnlocked());
    EXPECT_EQ(state("0|5"), CavernState::Unlocked);
}

}  // namespace
