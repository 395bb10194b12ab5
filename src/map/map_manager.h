#pragma once
// Manages the map: which chapter is shown, where its camera goes, and how far the player has come. A chapter's scene is
// only loaded while the map is. The progress in all chapters is derived from the player's record at the start. For how
// it follows later changes, see node_meta_data.h.
//
//   MapManager::Instance()->SetTargetNode(12, true);       // the map opens there next, with the battle selection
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

// The camera has come to another part of the chapter, or the map opens or closes. PIDs of the parts; -1: the map isn't
// open; 0: the chapter has no such part.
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
    // ---- Progress in all chapters, available once HasPersistentData is true ----
    engine::Async<void> SetupPersistentDataFireAndForget();  // called once, at the start
    bool HasPersistentData = false;
    engine::OrderedMap<int, std::shared_ptr<ChapterMetaData>> PersistentChapterData;  // by PID
    // Where tokens and mana stones can be won: by PID of the creature, or of the kind of stones.
    engine::OrderedMap<unsigned, ResourceToNodeData> ResourceToNode;

    // ---- What is shown ----
    ChapterMap* LoadedChapter() const { return loaded_chapter_.Get(); }  // null while none is loaded
    bool Initialised = false;                                            // the map is loaded and set up
    bool TearingDown = false;
    // Returns whether the map leaves room for a conversation, lesson or popup: the chapter isn't changing, and no node
    // is celebrating, opening or about to offer its battle. Other screens leave room, too, except while the screen is
    // changing. Doesn't check whether a conversation, lesson or popup is running already.
    bool IsCalm() const;
    // Returns whether the node could open, but an obstacle there waits for the player. Unless the node's chapter is
    // loaded and up to date, this is only known of the last such obstacle that the player has seen.
    bool IsBarred(int nodePID) const;
    int CurrentChapterIndex = -1;           // PID of the chapter to show, unless TargetNodeID decides; -1: the latest
    int CurrentNodeIndex = -1;              // PID of the node that the camera reached last, or whose battle began since
    engine::Ref<Node> CurrentSelectedNode;  // the node that the camera reached last
    int CurrentSubchapterPID() const;       // PID of the part that the camera is in; 0: none

    // ---- Where the map opens next ----
    void SetTargetNode(int nodePID, bool showSelect) {
        TargetNodeID = nodePID;
        ShowSelectAtNode = showSelect;
    }
    int GetTargetNode() const { return TargetNodeID; }
    void SetCurrentChapterIndex(int index) { CurrentChapterIndex = index; }
    int TargetNodeID = -1;           // -1: the player's next battle; in an earlier chapter, its last node
    bool ShowSelectAtNode = false;   // opens the battle selection there, too
    bool RefreshOnEnterMap = false;  // entering the map updates its nodes from the player's record
    int PendingChapterIndex = -1;    // PID of the chapter that the story has moved on to; -1: none

    // ---- Moving to another node or chapter now ----
    void TravelToNode(int nodePID);
    // Goes to the player's next battle, and opens its battle selection, or clears the obstacle there. Does nothing
    // during a change of screens.
    void TravelToUnlockedNode();
    void GoToNextChapter();
    void GoToPreviousChapter();
    void ShowBattleSelectAtNode();  // only if ShowSelectAtNode is set

    bool IsFirstChapter() const;
    bool IsNextChapterUnlocked() const;
    bool IsCurrentNodeCompleted() const;
    bool IsFirstNodeInCurrentChapter() const;  // whether CurrentNodeIndex is the chapter's first main node
    bool IsLastNodeInCurrentChapter() const;

    // ---- Called by nodes and obstacles ----

    // NoteOpened() and NotePassed() do nothing for side nodes, or at higher difficulties.
    void NoteOpened(const NodeDataTableEntry& node);          // remembers that the player has seen the node open
    static bool HasSeenOpen(const NodeDataTableEntry& node);  // always true for side nodes
    void NotePassed(const NodeDataTableEntry& node);          // remembers that the player has seen the node celebrate
    void NoteBarred(const NodeDataTableEntry& node);          // remembers that the player has seen its obstacle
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
    NodeMetaData* FindNodeData(int nodePID) const;  // in any chapter; null if there is none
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
    const ChapterData* Shown() const;  // the loaded chapter; null if there is none
    bool IsAtEnd(const NodeDataTableEntry* (ChaptersDataTable::*end)(int) const) const;

    engine::Ref<ChapterMap> loaded_chapter_;
    engine::Ref<engine::Scene> scene_;
    engine::TaskHandle change_, select_;
    int CurrentSubchapterId = -1;  // number of the part within its chapter, from 1; 0 or less: none
};

}  // namespace game
