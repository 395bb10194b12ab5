#pragma once
// One chapter of the map as it is shown: the component at the top of its scene. It connects the nodes with the player's
// progress, and moves the camera to them.

#include <functional>

#include "engine/scene/reference.h"
#include "map/chapter_meta_data.h"

namespace game {

class Node;

class ChapterMap final : public engine::Component {
public:
    std::vector<engine::Ref<Node>> Nodes;  // set by the scene; otherwise all nodes below this object, in order
    std::shared_ptr<ChapterMetaData> PersistentData;
    // The furthest newly won node. Null if there is none, or once UpdateNodeCamera() has moved the camera for it, or
    // the player has left the map after its celebration.
    std::shared_ptr<NodeMetaData> PassedNodeData;

    const game::ChapterData* ChapterData() const { return PersistentData ? PersistentData->ChapterData : nullptr; }
    Node* FirstNode() const;
    Node* FindNode(int nodePID) const;  // null if this chapter doesn't have it
    Node* FindOpeningNode() const;      // the main node that is due to open, even behind an obstacle; null: none

    bool IsNodePassRunning() const;    // PassedNodeData celebrates, or is about to
    bool IsNodeUnlockRunning() const;  // a node opens, is about to, or waits behind an obstacle
    // Returns whether any node celebrates, opens or offers its battle, or is about to, conversations included. Nodes
    // behind an obstacle that waits for the player don't count, nor does the opening of `except`.
    bool IsAnyNodePlaying(const Node* except = nullptr) const;

    using Callback = std::function<void()>;
    void Initialise(std::shared_ptr<ChapterMetaData> persistentData, int targetNodeID);
    void Reinitialise();  // updates all nodes from the player's record
    void GetPassedNode();
    void ExitChapter();

    // ---- Moving the camera ----
    // If the chapter doesn't have the node, these go to the player's next battle, or nowhere if that isn't here either.

    // After a new victory, goes to the won node, or on the main path to the next one, if this chapter has it. Otherwise
    // goes to the given node. Only calls `onScrollComplete` if there is no new victory and the given node is -1.
    void UpdateNodeCamera(int targetNodeID, Callback onScrollComplete);
    void ScrollToNode(int targetNodeID, bool tryInstantScroll, Callback onScrollComplete);
    void ScrollToUnlockedNode(Callback onScrollComplete);

    void OpenBattleSelectOnNode(int targetNodeID);
    void SetNodeUIVisibility(bool visible);

    void Awake() override;

    DESCRIBE(ChapterMap, base(engine::Component), optional(Nodes))

private:
    void ScrollTo(Node* node, bool tryInstantScroll, Callback onScrollComplete);
    engine::Routine ShowBattleSelect(engine::Ref<Node> node);
};

}  // namespace game
