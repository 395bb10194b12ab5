#pragma once
// A node of the map: one battle, where it stands in the land. It hangs on a point of a path, shows how far the player
// has come, and answers his taps. When a battle was won it celebrates, and when it opens it lights up.
//
//   Node::SelectedNode->NodeData()        whose battle the player is about to choose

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
    // ---- Of the scene ----
    NodePlacementData PlacementData;  // the NodeID says which node of the tables it is
    engine::Ref<FootprintController> FootPrintTrail;
    engine::Ref<MapSectionRevealController> LightingRevealController;
    std::vector<engine::Ref<INodeStateToggle>> PersistentStateToggles;
    std::vector<engine::Ref<NodeEventGroup>> UnlockEvents, PassedEvents;
    engine::Ref<INodeBlocker> BlockingObstacle;
    engine::Ref<NodeIcons> NodeUI;
    int RenderDistanceThreshold = 8;  // nodes farther from the camera's have no signs

    // ---- How it stands ----
    bool IsInitialised = false;
    bool IsSelected = false;        // the camera rests here
    bool IsOfferingBattle = false;  // the place has just opened and will offer its battle
    int PendingNodeEventCount = 0;
    engine::Ref<ChapterMap> OwningChapter;
    std::shared_ptr<NodeMetaData> PersistentData;  // null for one that the tables don't know
    const NodeDataTableEntry* NodeData() const { return PersistentData ? PersistentData->NodeData : nullptr; }
    int PID() const;             // -1 without data
    int IndexInChapter() const;  // from 1; 0 without data
    bool IsUnlockPending() const { return PersistentData && PersistentData->UnlockNodePending; }
    bool WaitsForPlayer() const;  // it could open, but something lies in the way that he has to clear
    bool IsOpening() const;       // or is about to, up to the offer of its battle

    static inline bool OffersItsBattle = true;     // when it has just been unlocked; else the player taps it
    static inline engine::Ref<Node> SelectedNode;  // whose battles are being chosen

    void Initialise(ChapterMap* chapter, std::shared_ptr<NodeMetaData> persistentData);
    void Reinitialise();  // as the player's record says now

    // What a tap on it does, and whatever else leads to its battle: it clears what lies in the way, or opens the choice
    // of battles, or says what is missing. Without `force`, a choice only when the camera rests on the node; otherwise it
    // goes there first.
    void TryShowBattleSelect(bool force);
    void UpdateVisibility(bool visible, int selectedNode, bool ignorePending);
    void SetNodeState(NodeState state, bool reveal, bool showMonsterCoin);
    void TogglePersistentStatesOn();
    void TogglePersistentStatesOff();
    void RunUnlockEvents() { RunNodeEvents(UnlockEvents); }
    void RunPassedEvents() { RunNodeEvents(PassedEvents); }
    engine::Routine TryUnlockNodeCoroutine(bool skipAllDialogue);  // node_sequences.cpp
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
             fields(PlacementData, FootPrintTrail, LightingRevealController, PersistentStateToggles, UnlockEvents,
                    PassedEvents, BlockingObstacle, NodeUI, RenderDistanceThreshold))
};

}  // namespace game
