#pragma once
// The way through the story: which chapter is shown, and how far the player has come on it.

#include <string>
#include <vector>

#include "core/base/listeners.h"
#include "core/state/state_handlers.h"
#include "engine/base/not_built.h"
#include "engine/core/event.h"
#include "map/chapter_meta_data.h"

namespace game {

// A node whose battle gives something special, tokens of a creature for example.
struct ResourceNodeData {
    int NodePID = 0;
    std::string NodeDisplayName;
    int BattlePID = 0;
    DESCRIBE(ResourceNodeData, after_read(OnAfterRead), fields(NodePID, NodeDisplayName, BattlePID))

private:
    void OnAfterRead();  // nodes without a name are called by their number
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
    // ---- What is known of all chapters, once the player's records are there ----
    engine::Async<void> SetupPersistentDataFireAndForget();  // once, at the start
    bool HasPersistentData = false;
    engine::OrderedMap<int, std::shared_ptr<ChapterMetaData>> PersistentChapterData;  // by PID
    engine::OrderedMap<unsigned, ResourceToNodeData> ResourceToNode;                  // by PID of what can be won

    const ChapterMap* LoadedChapter() const {  // null while none is shown
        NOT_BUILT("the map");
        return nullptr;
    }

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
