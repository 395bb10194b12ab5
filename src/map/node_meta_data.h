#pragma once
// How far the player has come at a node of the map. Nothing of it is stored: it follows from his battles each time when
// the game starts, and from then on these records watch him. What they find out they only note as pending; the map
// plays it when he sees the node, and changes the state.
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

// Where a node stands in the story; -1 where that isn't said.
struct NodePlacementData {
    int ActID = -1, ChapterID = -1, SubsectionID = -1, NodeID = -1, BattleID = -1;
    bool operator==(const NodePlacementData&) const = default;
    DESCRIBE(NodePlacementData, fields(ActID, ChapterID, SubsectionID, NodeID, BattleID))
};

// What opens a chapter or a node, as the tables say it: "12&14|20" is both 12 and 14, or else 20.
struct NodeUnlockSet {
    struct NodeList {
        std::vector<NodePlacementData> Nodes;
    };
    std::vector<NodeList> NodeSet;

    static NodeUnlockSet Parse(const std::string& text, int act, int chapter);
    // Of each list, the battles of those nodes that there are.
    std::vector<std::vector<int>> Battles() const;
};

// Whether all battles of one of the lists are won at a difficulty, or there are no lists.
bool IsAnyWon(const std::vector<std::vector<int>>& battles, BattleTier tier);

// What must be won first at the player's difficulty before he may try this one; null: nothing.
const NodeDataTableEntry* GetUnmetNodeReq(const NodeDataTableEntry& node);
// In these words: "First: 14"; empty.
std::string TellUnmetNode(const NodeDataTableEntry& node, const std::string& words = "WMAP_NODE_REQ_MSG");

class NodeMetaData final : public engine::Mortal, public IDataObserver<UserData> {
public:
    NodeState State = NodeState::Locked;
    const NodeDataTableEntry* NodeData = nullptr;  // null when the table has no such node

    // ---- Due to be played on the map ----
    bool UnlockNodePending = false, PassNodePending = false, ClearNodePending = false;
    bool NodePassRunning = false;     // is being played
    bool FirstPassRunning = false;    // and not merely the gold that came later
    bool MedalUnlockPending = false;  // only medals were missing when it was last looked at
    bool NavStateChanged = false;     // a battle was won that decides whether the player may pass here

    NodeUnlockSet UnlockNodeSet;
    std::vector<std::vector<int>> UnlockBattles;
    std::unique_ptr<PathNavigationCriteria> NavigationCriteria, BlockedNavigationCriteria;

    void Initialise(int nodePID);
    void ParseUnlockSet(const std::string& text);
    static void ParseNavigationCriteria(std::unique_ptr<PathNavigationCriteria>& criteria, const std::string& text) {
        criteria = PathNavigationCriteria::Parse(text);
    }
    void SetInitialState();

    // ---- What the player's record says now ----
    bool CheckForUnlock();               // whether the player may try its battle, and hasn't won it yet
    bool MayTry(BattleTier tier) const;  // has won what leads here, and has the medals; also if he has won it
    bool CheckForPassed() const;
    bool CheckForCleared() const;    // with gold
    bool CheckForCompleted() const;  // and there is no more to win
    bool IsNavigable() const;

    bool IsSideNode() const;
    bool IsLocked() const { return State == NodeState::Locked; }
    bool IsUnlocked() const { return State == NodeState::Unlocked; }
    bool IsPassed() const { return State == NodeState::Passed; }
    bool IsCleared() const { return State == NodeState::Cleared; }

    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

private:
    bool IsOnMainPath() const;
    bool NotePassOrUnlock();  // whether something is pending now
};

}  // namespace game
