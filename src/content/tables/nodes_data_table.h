#pragma once
// The nodes of the map: their position in the story, the battle that each starts, and what opens it.

#include "content/tables/data_table.h"
#include "content/types/vocabulary.h"

namespace game {

struct NodeDataTableEntry : DataTableEntryBase {
    int Act = 0, Chapter = 0;
    int Subsection = 0;  // part of the chapter, from 1; 0: none
    int BattlePID = 0;
    int UnlockMedalCount = 0;
    std::string UnlockNodeSet;  // see ChapterData
    std::string PreUnlockEventDialogueID, PostUnlockEventDialogueID, PostPassedEventDialogueID;
    std::string FriendlingTable;  // loot table of the creatures that offer their help in the battle
    BattleType NodeType = BattleType::Invalid;
    std::string NavigationCriteria, NavigationBlockCriteria;
    std::string NodeName;       // a text id; empty for nodes that are called by their number
    int NodeIndexInCavern = 0;  // from 1; set when the table is loaded

    DESCRIBE(NodeDataTableEntry, base(DataTableEntryBase),
             fields(Act, Chapter, Subsection, BattlePID, UnlockMedalCount, UnlockNodeSet, PreUnlockEventDialogueID,
                    PostUnlockEventDialogueID, PostPassedEventDialogueID, FriendlingTable),
             stored(NodeType, "Type"), fields(NavigationCriteria, NavigationBlockCriteria, NodeName))
};

class NodesDataTable final : public DataTableBase<NodesDataTable, NodeDataTableEntry> {
public:
    using Nodes = std::vector<const NodeDataTableEntry*>;
    engine::OrderedMap<int, Nodes> ChapterNodes;  // by chapter; filled when the table is loaded
    Nodes GetNodesForChapter(int chapterIndex) const;

    // These return null or -1 if there is no such node.
    const NodeDataTableEntry* GetNodeForBattle(int battlePID) const;
    int GetNodePIDForBattle(int battlePID) const;
    static int GetLatestNodePID(BattleTier battleTier);  // of the next battle, or of the last one if all are won
    int GetLastBattlePIDInSubChapter(int chapterIndex, int subSection) const;

    // What players see: a node's name, or else its number, which leaves out the removed nodes of the tutorial.
    static int GetNodeDisplayID(int nodePID);
    std::optional<std::string> GetNodeDisplayString(int nodePID) const;  // nullopt if there is no such node

    DESCRIBE(NodesDataTable)

protected:
    std::string ManifestFilePath() const override { return "config/nodes/nodes.manifest"; }
    void OnTableLoadComplete() override;
};

}  // namespace game
