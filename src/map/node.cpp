/*
 * Shows one node of a chapter according to the player's record and answers taps on it.
 * Initialise() ties the node to its chapter and record, then Reinitialise() either starts the
 * coroutine for a pending unlock or pass, or sets the settled state directly. Obstacle, camera
 * stop and footprints are adjusted after that, since they depend on the state. From then on the
 * paths report which node the camera has reached, which decides whether this one is selected and
 * whether its signs are shown. A tap on an unselected node scrolls to it; a tap on the selected
 * one opens the battle selection.
 */
#include "map/node.h"

#include <algorithm>

#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "content/tables/nodes_data_table.h"
#include "content/types/states.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/core/loop.h"
#include "map/camera/camera_metadata.h"
#include "map/chapter_map.h"
#include "map/events/node_event_group.h"
#include "map/fx/footprint_controller.h"
#include "map/fx/map_section_reveal_controller.h"
#include "map/map_manager.h"
#include "map/node_icons.h"
#include "map/path/path_manager.h"
#include "navigation/state_manager.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using enum NodeState;

REGISTER(Node)

namespace {

// The pointer is static, so without this it would keep its value across a reload.
const bool reset = engine::Loop::OnReload([] { Node::SelectedNode = nullptr; });
constexpr float kToolTipHeight = 120;

}  // namespace

int Node::PID() const {
    return NodeData() ? NodeData()->PID : -1;
}
int Node::IndexInChapter() const {
    return NodeData() ? NodeData()->NodeIndexInCavern : 0;
}
bool Node::WaitsForPlayer() const {
    return IsUnlockPending() && BlockingObstacle && BlockingObstacle->WaitsForPlayer();
}
// An obstacle that waits for the player pauses the opening, so a node with a pending unlock
// doesn't count as opening until the obstacle stops waiting.
bool Node::IsOpening() const {
    return IsOfferingBattle || (IsUnlockPending() && !WaitsForPlayer());
}

// ---- Listening ----

void Node::OnEnable() {
    // The recognizer is created and bound once, then only added and removed, so enabling the node
    // again doesn't add a second tap handler.
    if (!TapRecognizer) {
        TapRecognizer = std::make_unique<engine::TapGesture>();
        TapRecognizer->BindTo(GetObject());
        TapRecognizer->Changed.Add(this, &Node::TapGestureUpdate);
    }
    engine::Gestures::Add(*TapRecognizer);
    // On the first enabling Initialise() may not have run yet, and it does the listening itself.
    // Later enablings must repeat it, because OnDisable() removes the handlers.
    if (IsInitialised) ListenToPaths();
}

void Node::OnDisable() {
    SelectedNode = nullptr;
    if (!PathManager::IsNull())
        for (const auto& path : PathManager::Instance()->PathControllers)
            if (path) path->NodeReachedEvent.RemoveAll(this);
    if (TapRecognizer) engine::Gestures::Remove(*TapRecognizer);
}

void Node::ListenToPaths() {
    for (const auto& path : PathManager::Instance()->PathControllers) {
        if (!path) continue;
        // Both OnEnable() and Initialise() can lead here; removing first keeps one handler per
        // path.
        path->NodeReachedEvent.RemoveAll(this);
        path->NodeReachedEvent.Add(this, &Node::OnNodeReached);
    }
}

// ---- Following the player's record ----

void Node::Initialise(ChapterMap* chapter, std::shared_ptr<NodeMetaData> persistentData) {
    if (IsInitialised) return;
    PersistentData = std::move(persistentData);
    // The scene only says which node it is; the rest is in the tables.
    if (const NodeDataTableEntry* data = NodeData())
        PlacementData = {data->Act, data->Chapter, data->Subsection, PlacementData.NodeID, data->BattlePID};
    OwningChapter = chapter;
    if (FootPrintTrail) FootPrintTrail->SetIncomplete();
    if (NodeUI) NodeUI->Initialise(PersistentData);
    ListenToPaths();
    // A change of screens towards the map counts as shown already. Otherwise the node's state is
    // left alone until the map is entered.
    const bool is_shown = StateManager::IsState<State::Map>() ||
                          (StateManager::IsChangingState() && StateManager::IsNextState<State::Map>());
    if (is_shown)
        Reinitialise();
    else
        MapManager::Instance()->RefreshOnEnterMap = true;
    IsInitialised = true;
}

// A pending unlock takes precedence over a pending pass or clear. In both cases the node first
// shows the state from the record, and the coroutine takes it from there. The obstacle and the
// camera stop come last because they read the record that the branches may have changed.
void Node::Reinitialise() {
    if (PersistentData->UnlockNodePending) {
        if (NodeUI) NodeUI->SetInactive();
        SetNodeState(PersistentData->State, false, true);
        Start(TryUnlockNodeCoroutine(false));
    } else if (PersistentData->PassNodePending || PersistentData->ClearNodePending) {
        SetNodeState(PersistentData->State, false, true);
        Start(TryPassNodeCoroutine(false));
    } else {
        SetInitialState();
        // If the map was loaded while another screen was open, the signs were shown before they had a state.
        if (NodeUI && NodeUI->GetObject()->ActiveSelf()) NodeUI->Show(IsSelected);
    }
    if (BlockingObstacle) InitialiseObstacle();
    SetNavState();
    if (NodeUI) NodeUI->InitMedals();
}

// Derives the state from the record's checks, where the highest one reached wins. A node that is
// passed and cleared but not completed becomes Cleared, and is the one case where the monster coin
// is left out. A closed node that needs 5 medals becomes MedalLocked, and one that needs none
// Locked.
void Node::SetInitialState() {
    NodeMetaData& data = *PersistentData;
    const bool is_open = data.CheckForPassed() || data.CheckForUnlock();
    if (is_open) {
        const bool completed = data.CheckForCompleted(), cleared = !completed && data.CheckForCleared();
        const NodeState passed = completed ? Completed : cleared ? Cleared : Passed;
        SetNodeState(data.CheckForPassed() ? passed : Unlocked, false, !cleared);
        return TogglePersistentStatesOn();
    }
    const int medals = NodeData()->UnlockMedalCount;
    SetNodeState(medals < 1 ? Locked : MedalLocked, false, true);
    if (medals >= 1 && data.IsSideNode() && NodeUI) NodeUI->SetLockedMedalCount(medals);
    TogglePersistentStatesOff();
}

void Node::InitialiseObstacle() {
    BlockingObstacle->Init();
    // Relies on the order of NodeState: Unlocked and everything above it count as open. An open
    // node's obstacle can still block the way, and then shows as Broken.
    if (PersistentData->State >= Unlocked)
        return BlockingObstacle->SetState(BlockingObstacle->IsNavBlocked() ? UnlockableState::Broken
                                                                           : UnlockableState::Passed);
    BlockingObstacle->SetState(UnlockableState::Locked);
    if (FootPrintTrail) FootPrintTrail->GetObject()->SetActive(false);
}

// If the player can't pass this node, the camera doesn't stop here when it moves along the main path. The footprints to
// the next node are hidden, too, unless that is the last node.
void Node::SetNavState() {
    auto* look = GetObject()->Parent() ? GetObject()->Parent()->Get<CameraMetadata>() : nullptr;
    if (!look || PersistentData->IsNavigable()) return;
    look->Params.SnapCamera = false;
    const auto& nodes = OwningChapter->Nodes;
    const auto next = std::ranges::find(nodes, this, [](const auto& node) { return node.Get(); }) + 1;
    // With five nodes counted from 0, node 2 hides the trail of node 3, but node 3 leaves that of
    // node 4 alone.
    if (next < nodes.end() - 1 && (*next)->FootPrintTrail) (*next)->FootPrintTrail->GetObject()->SetActive(false);
}

// Also updates signs that are hidden because the camera is far away.
void Node::SetNodeState(NodeState state, bool reveal, bool showMonsterCoin) {
    // The record is written even if the node has no signs. The signs change in a routine of their
    // own, which isn't waited for here.
    PersistentData->State = state;
    if (NodeUI) Start(NodeUI->SetState(state, showMonsterCoin));
}

void Node::TogglePersistentStatesOn() {
    if (FootPrintTrail) FootPrintTrail->CompleteInstant();
    if (LightingRevealController) LightingRevealController->SetLightBlend(1);
    for (const auto& toggle : PersistentStateToggles)
        if (toggle) toggle->TurnOn();
}

void Node::TogglePersistentStatesOff() {
    if (FootPrintTrail) FootPrintTrail->SetIncomplete();
    if (LightingRevealController) LightingRevealController->SetLightBlend(0);
    for (const auto& toggle : PersistentStateToggles)
        if (toggle) toggle->TurnOff();
}

// ---- Taps ----

void Node::TapGestureUpdate(const engine::Gesture& gesture) {
    if (gesture.State() != engine::GestureState::Ended || !StateManager::IsState<State::Map>() || !PersistentData)
        return;
    // Taps are dropped while any node of the chapter is playing, not just this one.
    if (!OwningChapter || OwningChapter->IsAnyNodePlaying()) return;
    TryShowBattleSelect(false);
}

// The order of the checks matters. A waiting obstacle takes the tap even if the node isn't
// selected. With force the node counts as selected, so the scrolling is skipped. An unselected
// node whose signs are hidden ignores the tap.
void Node::TryShowBattleSelect(bool force) {
    if (!PersistentData) return;
    if (WaitsForPlayer()) return BlockingObstacle->Clear();
    if (force) IsSelected = true;
    if (!IsSelected) {
        if (NodeUI && NodeUI->GetObject()->ActiveInHierarchy()) OwningChapter->ScrollToNode(PID(), false, {});
        return;
    }
    if (ShowWhatIsMissing() || PersistentData->State < Unlocked) return;
    SelectedNode = this;
    if (MapManager::Instance()->ShowSelectAtNode)
        // Leaves out the map, so that "Back" leads to the screen that sent the player here.
        StateManager::ReplaceState(State::BattleSelect());
    else
        StateManager::ChangeState<State::BattleSelect>();
    MapManager::Instance()->NodeSelectedEvent.Raise({PlacementData});
    ZXAudioManager::PlayOneShot(SoundEvent::MapNodeSelect);
}

// Returning true ends the tap, even if there is no text to show. If a node needs 30 medals and the
// player has 24, the text is made for 6. A locked main node that lacks no medals returns false,
// and the caller then stops silently at its state check.
bool Node::ShowWhatIsMissing() const {
    const int missing = NodeData()->UnlockMedalCount - UtilityMethods::User()->medals();
    std::string text;
    if (NodeData()->UnlockMedalCount > 0 && missing > 0) {
        if (LocalisationManager::Instance()->Exists("TOOLTIP_NODE_LOCKED"))
            text = LocaliseCount("TOOLTIP_NODE_LOCKED", missing);
    } else if (!PersistentData->IsSideNode() || PersistentData->State >= Unlocked) {
        return false;
    } else {
        text = DescribeUnmetNode(*NodeData(), "TOOLTIP_NODE_FIRST");
    }
    if (!text.empty())
        ToolTipManager::Instance()->ShowFromWorldObject(text, GetObject(), kToolTipHeight,
                                                        StateManager::Instance()->CurrentSceneCamera, {}, false);
    return true;
}

void Node::OnNodeReached(const NodeReachedArgs& args) {
    if (args.node) UpdateVisibility(true, args.node->IndexInChapter(), false);
}

void Node::UpdateVisibility(bool visible, int selectedNode, bool ignorePending) {
    // Set before the early returns, so the selection is right even for nodes without signs or out
    // of range.
    IsSelected = selectedNode == IndexInChapter();
    if (!NodeUI) return;
    // With a threshold of 2 and node 5 selected, nodes 3 to 7 show their signs.
    const bool is_near = std::abs(selectedNode - IndexInChapter()) <= RenderDistanceThreshold;
    NodeUI->GetObject()->SetActive(visible && is_near);
    if (!visible || !is_near) return;
    // Keeps the signs inactive while the unlock is still to be played, unless the caller asks to
    // ignore that.
    if (IsUnlockPending() && PersistentData->State < Unlocked && !ignorePending)
        NodeUI->SetInactive();
    else
        NodeUI->Show(IsSelected);
}

}  // namespace game
