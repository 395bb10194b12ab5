#pragma once
// The nodes of the world map: where each is, which battle it starts, and what opens it.

#include "content/tables/data_table.h"
#include "content/types/vocabulary.h"

namespace game {

struct NodeDataTableEntry : DataTableEntryBase {
    int Act = 0, Chapter = 0;
    int Subsection = 0;  // the part of the chapter, from 1; 0: none
    int BattlePID = 0;
    int UnlockMedalCount = 0;
    std::string UnlockNodeSet;  // as for chapters
    std::string PreUnlockEventDialogueID, PostUnlockEventDialogueID, PostPassedEventDialogueID;
    std::string FriendlingTable;  // creatures that offer their help in the battle
    BattleType NodeType = BattleType::Invalid;
    std::string NavigationCriteria, NavigationBlockCriteria;
    std::string NodeName;       // a text id; empty for nodes with a number
    int NodeIndexInCavern = 0;  // from 1, once the table is loaded

    DESCRIBE(NodeDataTableEntry, base(DataTableEntryBase),
             fields(Act, Chapter, Subsection, BattlePID, UnlockMedalCount, UnlockNodeSet, PreUnlockEventDialogueID,
                    PostUnlockEventDialogueID, PostPassedEventDialogueID, FriendlingTable),
             stored(NodeType, "Type"), fields(NavigationCriteria, NavigationBlockCriteria, NodeName))
};

class NodesDataTable final : public DataTableBase<NodesDataTable, NodeDataTableEntry> {
public:
    using Nodes = std::vector<const NodeDataTableEntry*>;
    engine::OrderedMap<int, Nodes> ChapterNodes;  // once the table is loaded
    Nodes GetNodesForChapter(int chapterIndex) const;

    // What isn't there is null, or -1.
    const NodeDataTableEntry* GetNodeForBattle(int battlePID) const;
    int GetNodePIDForBattle(int battlePID) const;
    static int GetLatestNodePID(BattleTier battleTier);  // of the player's next battle
    int GetLastBattlePIDInSubChapter(int chapterIndex, int subSection) const;

    // What players call a node: its number, without the tutorial's that are gone, or its name.
    static int GetNodeDisplayID(int nodePID);
    std::optional<std::string> GetNodeDisplayString(int nodePID) const;  // none for a node that isn't there

    DESCRIBE(NodesDataTable)

protected:
    std::string ManifestFilePath() const override { return "config/nodes/nodes.manifest"; }
    void OnTableLoadComplete() override;
};

}  // namespace game
