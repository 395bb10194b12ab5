#pragma once
// The world map: which chapter is shown, and how far the player has come on it.

#include <string>
#include <vector>

#include "core/base/listeners.h"
#include "core/state/state_handlers.h"
#include "data/vocabulary.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"
#include "engine/core/event.h"

namespace game {

// How far the player has come at a node.
DESCRIBED_ENUM(NodeState, Locked, MedalLocked, Unlocked, Passed, Completed, Cleared)

struct NodeMetaData {
    NodeState State = NodeState::Locked;
};
struct ChapterMetaData {
    engine::OrderedMap<int, NodeMetaData> PersistentNodeData;  // by PID of the node
};

// A node whose battle gives something special, tokens of a creature for example.
struct ResourceNodeData {
    int NodePID = 0;
    std::string NodeDisplayName;
    int BattlePID = 0;
    DESCRIBE(ResourceNodeData, fields(NodePID, NodeDisplayName, BattlePID))
};
struct ResourceToNodeData {
    unsigned ResourcePID = 0;
    engine::OrderedMap<BattleTier, std::vector<ResourceNodeData>> NodeIDsByBattleTier;
    DESCRIBE(ResourceToNodeData, fields(ResourcePID, NodeIDsByBattleTier))
};

// One chapter of the map, as it is shown.
class ChapterMap final : public engine::Component {
public:
    bool IsNodePassRunning() const { return false; }    // a node celebrates that it was won
    bool IsNodeUnlockRunning() const { return false; }  // a node opens

private:
    DESCRIBE(ChapterMap, base(engine::Component))
};

// The player has come from one part of a chapter to another, or to none: PIDs, or -1.
struct MapTransitionEventArgs {
    int CurrentSubchapterId = -1, PreviousSubchapterId = -1;
};

class MapManager final
    : public ListenerHandlerSingleton<MapManager, IStateHandler<State::Map>, IStateDataHandler<State::Map>> {
public:
    void SetupPersistentData() { NOT_BUILT("what the player has done on the map"); }

    const ChapterMap* LoadedChapter() const {  // null while none is shown
        NOT_BUILT("the map");
        return nullptr;
    }

    engine::OrderedMap<unsigned, ResourceToNodeData> ResourceToNode;  // by PID of what can be won
    engine::OrderedMap<int, ChapterMetaData> PersistentChapterData;   // by index of the chapter

    // Where the map goes when it is entered next, and whether the choice of battles opens there.
    void SetTargetNode(int nodePID, bool showSelect) {
        TargetNodeID = nodePID;
        ShowSelectAtNode = showSelect;
    }
    int TargetNodeID = -1;  // -1: the latest
    bool ShowSelectAtNode = false;
    bool RefreshOnEnterMap = false;
    void TravelToUnlockedNode() {}  // goes there now

    bool Initialised = true;
    engine::Event<const MapTransitionEventArgs&> SubchapterChangedEvent, SubchapterExitEvent;

    engine::Routine LoadStateData() override { co_return; }
    engine::Routine UnloadStateData() override { co_return; }
    void OnEnterState(State::Map, State::Type) override;
    void OnExitState(State::Map, State::Type) override { ShowContent(false); }

    DESCRIBE(MapManager)

private:
    static void ShowContent(bool show);
};

}  // namespace game
