/*
 * These dialogue actions steer the chapter map and the pending state of its nodes. Each one checks
 * that a MapManager exists before it uses it, and otherwise ends quietly. Two of them move the
 * view to a node. The others work on shared state: SetUnlockPendingNodeAction sets a node's
 * UnlockNodePending, UnlockPendingNodeAction clears it in the loaded chapter, and
 * WaitForNodePassAction holds the dialogue while any node still has it.
 */
#include "tutorial/actions/map_actions.h"

#include "content/util/extension_methods.h"
#include "map/chapter_map.h"
#include "map/chapter_meta_data.h"
#include "map/map_manager.h"
#include "map/node.h"

using engine::Routine;

namespace game {

STATEMENT_ACTIONS(GoToBattleSelectAction, GoToNodeAction, ResetMapNodeAction, WaitForNodePassAction,
                  SetUnlockPendingNodeAction, UnlockPendingNodeAction)

namespace {

// Accepts a null chapter, so callers can pass on a failed lookup unchecked. The result is null if
// the chapter or the node is absent.
NodeMetaData* FindNode(const ChapterMetaData* chapter, int pid) {
    const auto* node = chapter ? chapter->PersistentNodeData.Find(pid) : nullptr;
    return node ? node->get() : nullptr;
}

// Looks through all persistent chapters, not just the loaded one. The caller must have checked
// MapManager::IsNull().
bool IsAnyNodePending() {
    for (const auto& [chapter_pid, chapter] : MapManager::Instance()->PersistentChapterData)
        for (const auto& [pid, node] : chapter->PersistentNodeData)
            if (node->UnlockNodePending) return true;
    return false;
}

// Waits for the node to be selected: if the camera has jumped there, the node notices only in its next update.
Routine ShowBattleSelect(engine::Ref<Node> node) {
    constexpr float kSelectionTimeout = 1;  // seconds; after that, the player has probably scrolled elsewhere
    co_await engine::UntilOrTimeout(kSelectionTimeout, [node] { return node->IsSelected; });
    node->TryShowBattleSelect(false);
}

}  // namespace

Routine GoToBattleSelectAction::PerformAction() {
    ChapterMap* chapter = MapManager::IsNull() ? nullptr : MapManager::Instance()->LoadedChapter();
    if (!chapter) co_return;
    // The callback captures a checked reference and a copy of the ID, so it needs neither this
    // action nor a map that still exists. The node itself is looked up only when the callback
    // runs.
    chapter->ScrollToNode(BattleID, true, [map = engine::Ref(chapter), id = BattleID] {
        if (Node* node = map ? map->FindNode(id) : nullptr) node->Start(ShowBattleSelect(node));
    });
}

Routine GoToNodeAction::PerformAction() {
    if (!MapManager::IsNull()) MapManager::Instance()->TravelToNode(NodeID);
    co_return;
}

Routine ResetMapNodeAction::PerformAction() {
    if (MapManager::IsNull()) co_return;
    MapManager::Instance()->SetTargetNode(-1, false);
    MapManager::Instance()->SetCurrentChapterIndex(-1);
}

Routine WaitForNodePassAction::PerformAction() {
    // IsNull() is tested again at each poll and before the search, so the wait also ends if the
    // map manager goes away.
    co_await engine::Until([] { return MapManager::IsNull() || !IsAnyNodePending(); });
}

SetUnlockPendingNodeAction::SetUnlockPendingNodeAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement) {
    // "1|3" gives chapter 1 and node 3. With fewer than two numbers both stay -1.
    const std::vector<int> place = ExtensionMethods::SplitToInts(ActionUtilities::ActionStringToString(tag, ""), '|');
    if (place.size() < 2) return;
    ChapterPID = place[0];
    NodePID = place[1];
}

Routine SetUnlockPendingNodeAction::PerformAction() {
    if (MapManager::IsNull()) co_return;
    const auto* chapter = MapManager::Instance()->PersistentChapterData.Find(ChapterPID);
    if (NodeMetaData* node = FindNode(chapter ? chapter->get() : nullptr, NodePID)) {
        node->State = NodeState::Locked;
        node->UnlockNodePending = true;
    }
}

Routine UnlockPendingNodeAction::PerformAction() {
    const ChapterMap* chapter = MapManager::IsNull() ? nullptr : MapManager::Instance()->LoadedChapter();
    // Takes the chapter that is loaded now, whereas SetUnlockPendingNodeAction finds its chapter
    // by PID.
    if (NodeMetaData* node = FindNode(chapter ? chapter->PersistentData.get() : nullptr, NodePID)) {
        node->State = NodeState::Unlocked;
        node->UnlockNodePending = false;
    }
    co_return;
}

}  // namespace game
