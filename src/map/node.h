#pragma once
// A node of the map: the place of one battle. It belongs to a point of a path, shows how far the player has come there,
// and responds to taps. It lights up when it opens. On the main path, it celebrates when its battle has been won.
//
//   const Node* node = Node::SelectedNode;        // whose battle page was opened last; can be null

#include "engine/scene/reference.h"
#include "engine/ui/gesture.h"
#include "map/node_blocker.h"

namespace game {

class ChapterMap;
class FootprintController;
class MapSectionRevealController;
class NodeEventGroup;
class NodeIcons;
struct NodeReachedArgs;

class Node final : public engine::Component {
public:
    // ---- Set in the scene ----
    NodePlacementData PlacementData;  // the scene only sets NodeID, the PID in NodesDataTable
    engine::Ref<FootprintController> FootPrintTrail;
    engine::Ref<MapSectionRevealController> LightingRevealController;
    std::vector<engine::Ref<INodeStateToggle>> PersistentStateToggles;
    std::vector<engine::Ref<NodeEventGroup>> UnlockEvents, PassedEvents;
    engine::Ref<INodeBlocker> BlockingObstacle;
    engine::Ref<NodeIcons> NodeUI;
    int RenderDistanceThreshold = 8;  // signs are hidden if they are more nodes than this away from the camera

    // ---- Current state ----
    bool IsInitialised = false;
    bool IsSelected = false;        // the camera is at this node, or its battle was opened from elsewhere
    bool IsOfferingBattle = false;  // the node has just opened and is about to offer its battle
    int PendingNodeEventCount = 0;
    engine::Ref<ChapterMap> OwningChapter;
    std::shared_ptr<NodeMetaData> PersistentData;  // null if the tables have no such node
    const NodeDataTableEntry* NodeData() const { return PersistentData ? PersistentData->NodeData : nullptr; }
    int PID() const;             // -1 without data
    int IndexInChapter() const;  // from 1; 0 without data
    bool IsUnlockPending() const { return PersistentData && PersistentData->UnlockNodePending; }
    bool WaitsForPlayer() const;  // the node could open, but an obstacle waits for the player
    bool IsOpening() const;       // the node is due to open, opens, or offers its battle

    static inline bool OffersItsBattle = true;     // main nodes offer their battle once they open; off in most tests
    static inline engine::Ref<Node> SelectedNode;  // the node whose battle page was opened last; null: no such node

    void Initialise(ChapterMap* chapter, std::shared_ptr<NodeMetaData> persistentData);
    void Reinitialise();  // updates everything from the player's record

    // Does what a tap on the node does: clears a waiting obstacle, or else moves the camera to the node. If the camera
    // is there already, or `force` is set, opens the battle selection, or says what a closed side node still needs.
    void TryShowBattleSelect(bool force);
    void UpdateVisibility(bool visible, int selectedNode, bool ignorePending);
    void SetNodeState(NodeState state, bool reveal, bool showMonsterCoin);
    void TogglePersistentStatesOn();
    void TogglePersistentStatesOff();
    void RunUnlockEvents() { RunNodeEvents(UnlockEvents); }
    void RunPassedEvents() { RunNodeEvents(PassedEvents); }
    engine::Routine TryUnlockNodeCoroutine(bool skipAllDialogue);  // these two are in node_sequences.cpp
    engine::Routine TryPassNodeCoroutine(bool skipAllDialogue);

    void OnEnable() override;
    void OnDisable() override;

private:
    void SetInitialState();
    void InitialiseObstacle();
    void SetNavState();
    void ListenToPaths();
    void OnNodeReached(const NodeReachedArgs& args);
    void TapGestureUpdate(const engine::Gesture& gesture);
    bool ShowWhatIsMissing() const;
    void RunNodeEvents(const std::vector<engine::Ref<NodeEventGroup>>& groups);
    engine::Routine RunNodeEvent(engine::Ref<NodeEventGroup> group);
    engine::Routine RunDialogue(std::string id);

    std::unique_ptr<engine::TapGesture> TapRecognizer;

    DESCRIBE(Node, base(engine::Component),
             fields(PlacementData, FootPrintTrail, LightingRevealController, UnlockEvents, PassedEvents, NodeUI,
                    RenderDistanceThreshold),
             optional(PersistentStateToggles, BlockingObstacle))
};

}  // namespace game
