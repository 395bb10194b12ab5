#pragma once
// One chapter of the map, as it is shown: the top of its scene. It brings the nodes together with what is known of
// them, and the camera to the one that matters.

#include <functional>

#include "engine/scene/reference.h"
#include "map/chapter_meta_data.h"

namespace game {

class Node;

class ChapterMap final : public engine::Component {
public:
    std::vector<engine::Ref<Node>> Nodes;  // those below it, in their order, where the scene doesn't say others
    std::shared_ptr<ChapterMetaData> PersistentData;
    std::shared_ptr<NodeMetaData> PassedNodeData;  // the node that celebrates now; null when none is due to

    const game::ChapterData* ChapterData() const { return PersistentData ? PersistentData->ChapterData : nullptr; }
    Node* FirstNode() const;
    Node* FindNode(int nodePID) const;  // null when it isn't here
    Node* FindOpeningNode() const;      // on the main path, and the player hasn't seen it open yet; null for none

    bool IsNodePassRunning() const;    // a node celebrates that it was won, or is about to
    bool IsNodeUnlockRunning() const;  // a node opens, or is about to
    // Either of them, up to its last word. Not while a node waits for the player to clear the way to it.
    bool IsAnyNodePlaying(const Node* except = nullptr) const;

    using Callback = std::function<void()>;
    void Initialise(std::shared_ptr<ChapterMetaData> persistentData, int targetNodeID);
    void Reinitialise();  // as the player's record says now
    void GetPassedNode();
    void ExitChapter();

    // ---- Where the camera goes. A node that isn't here stands for the latest ----
    void UpdateNodeCamera(int targetNodeID, Callback onScrollComplete);
    void ScrollToNode(int targetNodeID, bool tryInstantScroll, Callback onScrollComplete);
    void ScrollToUnlockedNode(Callback onScrollComplete);

    void OpenBattleSelectOnNode(int targetNodeID);
    void SetNodeUIVisibility(bool visible);

    void Awake() override;

    DESCRIBE(ChapterMap, base(engine::Component), fields(Nodes))

private:
    void ScrollTo(Node* node, bool tryInstantScroll, Callback onScrollComplete);
    engine::Routine ShowBattleSelect(engine::Ref<Node> node);
};

}  // namespace game
