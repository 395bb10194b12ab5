#pragma once
// The way through the story: which chapter is shown, where its camera goes, and how far the player has come. A
// chapter's scene comes and goes with the map; what is known of all chapters is derived from his record once, and
// stays.
//
//   MapManager::Instance()->SetTargetNode(12, true);       // when the map is entered next: there, to choose the battle
//   StateManager::ChangeState<State::Map>();
//   MapManager::Instance()->TravelToNode(12);              // goes there now, also to another chapter

#include <string>
#include <vector>

#include "content/tables/chapters_data_table.h"
#include "content/tables/resource_places.h"
#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "engine/core/event.h"
#include "map/chapter_meta_data.h"
#include "navigation/state_handlers.h"

namespace engine {
class Scene;
}

namespace game {

class ChapterMap;
class Node;
class NodeMetaData;
class UserData;
struct NodeReachedArgs;

// The player has come from one part of a chapter to another, or to none: PIDs, or -1.
struct MapTransitionEventArgs {
    int CurrentSubchapterId = -1, PreviousSubchapterId = -1;
};
struct NodeSelectedEventArgs {
    NodePlacementData NodeData;
};

class MapManager final
    : public ListenerHandlerSingleton<MapManager, IStateHandler<State::Map>, IStateDataHandler<State::Map>,
                                      IStateReloadHandler<State::Map>, IStateHandler<State::Battle>>,
      public IDataObserver<UserData> {
public:
    // ---- What is known of all chapters, once the player's records are there ----
    engine::Async<void> SetupPersistentDataFireAndForget();  // once, at the start
    bool HasPersistentData = false;
    engine::OrderedMap<int, std::shared_ptr<ChapterMetaData>> PersistentChapterData;  // by PID
    engine::OrderedMap<unsigned, ResourceToNodeData> ResourceToNode;                  // by PID of what can be won

    // ---- What is shown ----
    ChapterMap* LoadedChapter() const { return loaded_chapter_.Get(); }  // null while none is
    bool Initialised = false;                                            // the map is loaded and set up
    bool TearingDown = false;
    // Nothing celebrates or opens there, and no battle is about to be offered: somebody may speak to the player. Always
    // so on other screens. Whether a conversation or a lesson runs is for those to say.
    bool IsCalm() const;
    // Something lies in the way there, which the player has to tap first. Elsewhere than on the map: if he has seen it.
    bool IsBarred(int nodePID) const;
    int CurrentChapterIndex = -1;           // its PID, or that of the one to show next; -1: where the player is
    int CurrentNodeIndex = -1;              // the PID of the node that the camera reached last
    engine::Ref<Node> CurrentSelectedNode;  // that node
    int CurrentSubchapterPID() const;       // of the part in which that node is; 0 for none

    // ---- Where it goes when it is entered next ----
    void SetTargetNode(int nodePID, bool showSelect) {
        TargetNodeID = nodePID;
        ShowSelectAtNode = showSelect;
    }
    int GetTargetNode() const { return TargetNodeID; }
    void SetCurrentChapterIndex(int index) { CurrentChapterIndex = index; }
    int TargetNodeID = -1;           // -1: the latest
    bool ShowSelectAtNode = false;   // and the player chooses the battle there
    bool RefreshOnEnterMap = false;  // the nodes are shown as his record says then
    int PendingChapterIndex = -1;    // the story has led to another chapter meanwhile

    // ---- Going somewhere now ----
    void TravelToNode(int nodePID);
    void TravelToUnlockedNode();  // the latest, to choose the battle there; from whatever screen
    void GoToNextChapter();
    void GoToPreviousChapter();
    void ShowBattleSelectAtNode();  // where that was asked for

    bool IsFirstChapter() const;
    bool IsNextChapterUnlocked() const;
    bool IsCurrentNodeCompleted() const;
    bool IsFirstNodeInCurrentChapter() const;  // of the main path
    bool IsLastNodeInCurrentChapter() const;

    // ---- Told by what stands on the map ----
    void NoteOpened(const NodeDataTableEntry& node);          // the player has seen it, and heard what is said there
    static bool HasSeenOpen(const NodeDataTableEntry& node);  // of the story
    void NotePassed(const NodeDataTableEntry& node);          // notes that the player has won there
    void NoteBarred(const NodeDataTableEntry& node);          // the player sees that something lies in the way there
    void OnNodePassed(const NodePlacementData& node) { NodePassedEvent.Raise({node}); }
    void InteractableActivated(const NodePlacementData& passedNode);
    void InteractableTapped() { MapInteractableTapped.Raise(); }

    engine::Event<const MapTransitionEventArgs&> SubchapterChangedEvent, SubchapterEnterEvent, SubchapterExitEvent;
    engine::Event<const NodeSelectedEventArgs&> NodeSelectedEvent, NodePassedEvent, MapInteractableActivated;
    engine::Event<> MapInteractableTapped;
    engine::Event<const NodeReachedArgs&> NodeReachedEvent;

    using IStateHandler<State::Map>::OnEnterState;
    using IStateHandler<State::Battle>::OnEnterState;
    using IStateHandler<State::Map>::StateListenerPriority;
    engine::Routine LoadStateData() override { return Initialise(); }
    engine::Routine UnloadStateData() override;
    bool ShouldReload() override;
    engine::Routine Reload() override;
    void OnEnterState(State::Map, State::Type previousState) override;
    void OnExitState(State::Map, State::Type nextState) override;
    int StateListenerPriority(State::Battle) const override { return -1; }
    void OnExitState(State::Battle, State::Type nextState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;

    DESCRIBE(MapManager)

private:
    void OnAwake() override;
    void RestoreOpening();
    NodeMetaData* FindNodeData(int nodePID) const;  // in whichever chapter
    engine::Routine Initialise();
    engine::Routine TryInitialise();
    engine::Routine Populate(const ChapterData& mapData, int targetNodeID);
    engine::Routine TearDownMap(bool changingChapter);
    engine::Routine ChangeChapter();
    engine::Routine ShowBattleSelectDelayed(engine::Ref<Node> node);
    const ChapterData* ChooseChapter();
    bool TakePendingChapter();
    void ChooseLatestBattle();
    void ListenToPaths(bool listen);
    void OnNodeReached(const NodeReachedArgs& args);
    void HandleScreenTransitionOutro() { ShowBattleSelectAtNode(); }
    const ChapterData* Shown() const;  // null while none is
    bool IsAtEnd(const NodeDataTableEntry* (ChaptersDataTable::*end)(int) const) const;

    engine::Ref<ChapterMap> loaded_chapter_;
    engine::Ref<engine::Scene> scene_;
    engine::TaskHandle change_, select_;
    int CurrentSubchapterId = -1;  // the number of the part in its chapter, from 1
};

}  // namespace game
