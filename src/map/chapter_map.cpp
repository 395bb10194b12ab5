/*
 * Connects the nodes of the scene with the player's records, picks one new victory to celebrate,
 * and sends the camera to nodes through the active path. Initialise() comes first: it stores the
 * records, settles their flags, hands them to the nodes, and then starts the paths and the camera.
 * PassedNodeData links the parts: GetPassedNode() chooses it, the queries about running
 * celebrations read it, and UpdateNodeCamera() aims by it and clears it when the scroll is over.
 */
#include "map/chapter_map.h"

#include <algorithm>

#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/states.h"
#include "content/util/extension_methods.h"
#include "map/camera/map_camera_controller.h"
#include "map/node.h"
#include "map/path/path_manager.h"
#include "map/path/scrollable_path_controller.h"
#include "navigation/state_manager.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace game {

REGISTER(ChapterMap)

void ChapterMap::Awake() {
    if (!Nodes.empty()) return;
    for (Node* node : GetObject()->GetAllInChildren<Node>(true)) Nodes.emplace_back(node);
}

Node* ChapterMap::FindNode(int nodePID) const {
    // Empty references in the list are skipped. A negative number stands for no node, so it gives
    // null even if some node reports that PID.
    const auto found = std::ranges::find_if(Nodes, [&](const auto& node) { return node && node->PID() == nodePID; });
    return found == Nodes.end() || nodePID < 0 ? nullptr : found->Get();
}

Node* ChapterMap::FindOpeningNode() const {
    // The order of the list decides if several main nodes are due. Nodes off the main path are
    // passed over, though IsNodeUnlockRunning() counts them.
    for (const engine::Ref<Node>& node : Nodes)
        if (node && node->IsUnlockPending() && ExtensionMethods::IsMainNode(node->NodeData()->NodeType)) return node;
    return nullptr;
}

Node* ChapterMap::FirstNode() const {
    const auto first =
        std::ranges::find_if(Nodes, [](const auto& node) { return node && node->IndexInChapter() == 1; });
    return first == Nodes.end() ? nullptr : first->Get();
}

bool ChapterMap::IsNodePassRunning() const {
    const NodeMetaData* passed = PassedNodeData.get();
    // The pending flags count too, so this is already true between GetPassedNode() and the start
    // of the celebration.
    return passed && (passed->NodePassRunning || passed->PassNodePending || passed->ClearNodePending);
}

bool ChapterMap::IsNodeUnlockRunning() const {
    return std::ranges::any_of(Nodes, [](const auto& node) { return node && node->IsUnlockPending(); });
}

bool ChapterMap::IsAnyNodePlaying(const Node* except) const {
    // `except` is only left out of the search through the nodes. A celebration of PassedNodeData
    // counts even if it belongs to that same node.
    return IsNodePassRunning() || std::ranges::any_of(Nodes, [except](const auto& node) {
               return node && node != except && node->PersistentData &&
                      (node->PersistentData->NodePassRunning || node->IsOpening());
           });
}

// ---- Setting up and leaving ----

void ChapterMap::Initialise(std::shared_ptr<ChapterMetaData> persistentData, int targetNodeID) {
    GetObject()->SetActive(true);
    PersistentData = std::move(persistentData);
    // Has to come before the nodes are initialised, because it changes the state and the flags in
    // the records that they are given.
    GetPassedNode();
    for (const engine::Ref<Node>& node : Nodes)
        if (const auto* record = PersistentData->PersistentNodeData.Find(node->PlacementData.NodeID))
            node->Initialise(this, *record);
    PathManager::Instance()->Initialise();
    MapCameraController::Instance()->Initialise();
}

void ChapterMap::Reinitialise() {
    GetPassedNode();
    for (const engine::Ref<Node>& node : Nodes)
        if (node->PersistentData) node->Reinitialise();
}

// Of several newly won nodes, only the furthest celebrates. The others just show that they were won.
void ChapterMap::GetPassedNode() {
    PassedNodeData = nullptr;
    // The comparison is strict, so with equal indexes the earlier record stays. If nodes with the
    // indexes 3, 5 and 4 are pending, 5 is chosen, and the loop below marks 3 and 4 as passed
    // without a celebration.
    for (const auto& [pid, node] : PersistentData->PersistentNodeData)
        if (node->PassNodePending &&
            (!PassedNodeData || node->NodeData->NodeIndexInCavern > PassedNodeData->NodeData->NodeIndexInCavern))
            PassedNodeData = node;
    // Needs a second loop, since the furthest node is known only after all records were seen.
    for (const auto& [pid, node] : PersistentData->PersistentNodeData) {
        if (!node->PassNodePending) continue;
        node->State = NodeState::Passed;
        // The chosen node keeps PassNodePending for its celebration, but drops a pending opening,
        // as it has already been won.
        if (node == PassedNodeData)
            node->UnlockNodePending = false;
        else
            node->PassNodePending = node->ClearNodePending = false;
    }
}

void ChapterMap::ExitChapter() {
    for (const auto& [pid, node] : PersistentData->PersistentNodeData) node->NavStateChanged = false;
}

// ---- Moving the camera ----

void ChapterMap::UpdateNodeCamera(int targetNodeID, Callback onScrollComplete) {
    if (!PassedNodeData) {
        if (targetNodeID == -1) return ScrollToUnlockedNode(std::move(onScrollComplete));
        return ScrollToNode(targetNodeID, true, {});
    }
    // On the main path, the camera goes to the next node, which can open now.
    int target = PassedNodeData->NodeData->PID;
    const bool is_main = ExtensionMethods::IsMainNode(PassedNodeData->NodeData->NodeType);
    // The next node on the main path has the PID that follows. After a victory at 12, the camera
    // goes to 13 if this chapter has a record for it, and otherwise stays with 12.
    if (is_main && PersistentData->FindNode(target + 1)) ++target;
    // The scroll can outlast this object, so the callback holds a reference and tests it before it
    // clears the victory.
    const engine::Ref<ChapterMap> self = this;
    ScrollToNode(target, true, [self] {
        if (self) self->PassedNodeData = nullptr;
    });
}

void ChapterMap::ScrollToNode(int targetNodeID, bool tryInstantScroll, Callback onScrollComplete) {
    if (Node* node = FindNode(targetNodeID))
        ScrollTo(node, tryInstantScroll, std::move(onScrollComplete));
    else
        ScrollToUnlockedNode(std::move(onScrollComplete));
}

void ChapterMap::ScrollToUnlockedNode(Callback onScrollComplete) {
    const int battle = BattlesDataTable::GetLatestBattlePID(BattleTier::TierCount);
    // The first node with this battle wins. If there is none, the callback is dropped without
    // being called.
    for (const engine::Ref<Node>& node : Nodes)
        if (node->NodeData() && node->NodeData()->BattlePID == battle)
            return ScrollTo(node, true, std::move(onScrollComplete));
}

void ChapterMap::ScrollTo(Node* node, bool tryInstantScroll, Callback onScrollComplete) {
    // Without an active path, nothing moves and the callback isn't called either.
    if (PathController* path = MapCameraController::Instance()->ActivePathController)
        path->ScrollToNode(node, tryInstantScroll, node == FirstNode(), std::move(onScrollComplete));
}

// ---- Battle selection and signs ----

void ChapterMap::OpenBattleSelectOnNode(int targetNodeID) {
    if (Node* node = FindNode(targetNodeID)) Start(ShowBattleSelect(node));
}

// If a conversation may be about to start, first waits until it is over or won't come. If the player leaves the map
// meanwhile, no battle selection opens.
engine::Routine ChapterMap::ShowBattleSelect(engine::Ref<Node> node) {
    // Tells after the wait which of the two reasons ended it. Leaving is tested first, so it wins
    // if the conversation ends in the same frame. The node is tested as well, since it can
    // disappear during the wait.
    bool has_left = false;
    co_await engine::Until([&] {
        has_left = has_left || !node || !StateManager::IsState<State::Map>() || StateManager::IsChangingState();
        return has_left || !DialogueSystem::Instance()->PendingPossibleDialogue;
    });
    if (!has_left) node->TryShowBattleSelect(true);
}

void ChapterMap::SetNodeUIVisibility(bool visible) {
    const auto* path =
        dynamic_cast<ScrollablePathController*>(MapCameraController::Instance()->ActivePathController.Get());
    // Stays null if there is no active path, if it is of another kind, or if it has no target
    // point. The nodes then keep their visibility.
    const Node* selected = path && path->TargetControlPoint ? NodeAt(*path->TargetControlPoint) : nullptr;
    if (!selected) return;
    for (const engine::Ref<Node>& node : Nodes)
        if (node->NodeUI) node->UpdateVisibility(visible, selected->IndexInChapter(), true);
}

}  // namespace game
