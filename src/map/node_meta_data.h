#pragma once
// How far the player has come at a node of the map. This isn't stored: it is derived from the battles that the player
// has won, at each start and when the map shows the node. In between, changes are at most marked as pending. The map
// plays them when it next shows the node, and then changes the state.
//
//   const NodeMetaData& node = *MapManager::Instance()->PersistentChapterData.at(0)->PersistentNodeData.at(3);
//   if (node.State >= NodeState::Unlocked) ...

#include <memory>
#include <string>
#include <vector>

#include "content/types/vocabulary.h"
#include "core/record/data_object.h"
#include "map/path/navigation_criteria.h"

namespace game {

class UserData;
struct NodeDataTableEntry;

DESCRIBED_ENUM(NodeState, Locked, MedalLocked, Unlocked, Passed, Completed, Cleared)

// The position of a node in the story; -1: unspecified.
struct NodePlacementData {
    int ActID = -1, ChapterID = -1, SubsectionID = -1, NodeID = -1, BattleID = -1;
    bool operator==(const NodePlacementData&) const = default;
    DESCRIBE(NodePlacementData, fields(ActID, ChapterID, SubsectionID, NodeID, BattleID))
};

// The nodes that have to be won to open a chapter or a node. In the tables, "12&14|20" means: 12 and 14, or 20.
struct NodeUnlockSet {
    struct NodeList {
        std::vector<NodePlacementData> Nodes;
    };
    std::vector<NodeList> NodeSet;

    static NodeUnlockSet Parse(const std::string& text, int act, int chapter);
    // Returns the battles of each list. Nodes that the tables don't have are left out.
    std::vector<std::vector<int>> Battles() const;
};

// Returns whether all battles of at least one list are won, or there are no lists. Battles that the difficulty doesn't
// have count as won.
bool IsAnyWon(const std::vector<std::vector<int>>& battles, BattleTier tier);

// Returns the last node among the conditions that the player hasn't won at their difficulty, or null if all are won. It
// may belong to an alternative that they don't need.
const NodeDataTableEntry* GetUnmetNodeReq(const NodeDataTableEntry& node);
// Returns the result of GetUnmetNodeReq as a text such as "Battle 14 first", or an empty text if there is none.
std::string DescribeUnmetNode(const NodeDataTableEntry& node, const std::string& text_id = "WMAP_NODE_REQ_MSG");

class NodeMetaData final : public engine::RefTarget, public IDataObserver<UserData> {
public:
    NodeState State = NodeState::Locked;
    const NodeDataTableEntry* NodeData = nullptr;  // null if the table has no such node

    // ---- Changes, until the map has played them ----
    bool UnlockNodePending = false, PassNodePending = false, ClearNodePending = false;
    bool NodePassRunning = false;     // the victory is being celebrated
    bool FirstPassRunning = false;    // the first victory is being celebrated, not a later gold medal
    bool MedalUnlockPending = false;  // a check found that only medals are missing; false again once the node opens
    bool NavStateChanged = false;     // a victory may have opened or shut the way past here; reset when the map closes

    NodeUnlockSet UnlockNodeSet;
    std::vector<std::vector<int>> UnlockBattles;
    std::unique_ptr<PathNavigationCriteria> NavigationCriteria, BlockedNavigationCriteria;

    void Initialise(int nodePID);
    void ParseUnlockSet(const std::string& text);
    static void ParseNavigationCriteria(std::unique_ptr<PathNavigationCriteria>& criteria, const std::string& text) {
        criteria = PathNavigationCriteria::Parse(text);
    }
    void SetInitialState();

    // ---- What the player's record says ----
    bool CheckForUnlock();               // the player may fight its battle, and hasn't won it yet
    bool MayTry(BattleTier tier) const;  // conditions and medals are met, whether or not the battle is won
    bool CheckForPassed() const;
    bool CheckForCleared() const;    // won with gold
    bool CheckForCompleted() const;  // won, and the battle has no medals
    bool IsNavigable() const;

    bool IsSideNode() const;  // unlike ExtensionMethods::IsSideNode, false for BattleType::SideBranch
    bool IsLocked() const { return State == NodeState::Locked; }
    bool IsUnlocked() const { return State == NodeState::Unlocked; }
    bool IsPassed() const { return State == NodeState::Passed; }
    bool IsCleared() const { return State == NodeState::Cleared; }

    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

private:
    bool IsOnMainPath() const;
    bool NotePassOrUnlock();  // returns whether it has marked a change as pending
};

}  // namespace game
