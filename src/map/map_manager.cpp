#include "map/map_manager.h"

#include <algorithm>

#include "content/bundles/bundle_loader.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localisation_table.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/rules/lookup.h"
#include "engine/base/log.h"
#include "engine/core/scene.h"
#include "engine/platform/preferences.h"
#include "map/chapter_map.h"
#include "map/map_tap_area.h"
#include "map/node.h"
#include "map/path/path_manager.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"

namespace game {

using engine::Routine;
using engine::Until;

SYSTEM(MapManager)

namespace {
// Preferences: the furthest nodes of the main path whose opening, and whose celebration, the player has seen to the
// end, conversations included.
constexpr const char *kLastOpened = "LastNodeOpened", *kLastPassed = "LastNodePassed";
constexpr const char* kBarred = "NodeBarred";  // the last node where an obstacle has waited for the player
}  // namespace

void MapManager::OnAwake() {
    engine::Gestures::AddPicker(this, &MapTapArea::At);
}

// ---- Progress in all chapters ----

void MapManager::NoteOpened(const NodeDataTableEntry& node) {
    const bool is_next = UtilityMethods::User()->CurrentBattleTier() == BattleTier::Normal &&
                         node.PID == NodesDataTable::GetLatestNodePID(BattleTier::Normal);
    if (is_next) engine::Preferences::SetInt(kLastOpened, node.PID);
}

bool MapManager::HasSeenOpen(const NodeDataTableEntry& node) {
    return !ExtensionMethods::IsMainNode(node.NodeType) ||
           engine::Preferences::GetInt(kLastOpened, node.PID) >= node.PID;
}

void MapManager::NotePassed(const NodeDataTableEntry& node) {
    const bool is_story = UtilityMethods::User()->CurrentBattleTier() == BattleTier::Normal &&
                          ExtensionMethods::IsMainNode(node.NodeType);
    if (!is_story) return;
    for (const char* furthest : {kLastOpened, kLastPassed})
        engine::Preferences::SetInt(furthest, std::max(engine::Preferences::GetInt(furthest, -1), node.PID));
}

void MapManager::NoteBarred(const NodeDataTableEntry& node) {
    engine::Preferences::SetInt(kBarred, node.PID);
}

NodeMetaData* MapManager::FindNodeData(int nodePID) const {
    const NodeDataTableEntry* row = NodesDataTable::Instance()->GetValue(nodePID);
    const auto* chapter = row ? PersistentChapterData.Find(row->Chapter) : nullptr;
    return chapter ? (*chapter)->FindNode(nodePID) : nullptr;
}

// The game can end between a victory and the return to the map, or the player can look at another difficulty first.
// Whatever they missed of the celebration and the opening then becomes pending again.
void MapManager::RestoreOpening() {
    const UserData& user = *UtilityMethods::User();
    const int latest = NodesDataTable::GetLatestNodePID(BattleTier::Normal);
    NodeMetaData* opening = FindNodeData(latest);
    if (!opening) return;
    // Once the last node of the story is won, there is no next one that could open.
    const bool is_end = user.GetBattleProgressBit(opening->NodeData->BattlePID, BattleTier::Normal, true);
    const int last_won = is_end ? latest : latest - 1;
    // Without a stored value, the player counts as having seen everything. A value beyond their progress can be left
    // over from another player on this device.
    for (const auto& [name, furthest] : {std::pair(kLastOpened, latest), {kLastPassed, last_won}})
        if (!engine::Preferences::Has(name) || engine::Preferences::GetInt(name) > furthest)
            engine::Preferences::SetInt(name, furthest);
    if (user.CurrentBattleTier() != BattleTier::Normal) return;

    if (!is_end && opening->CheckForUnlock() && engine::Preferences::GetInt(kLastOpened) != latest) {
        opening->UnlockNodePending = true;
        opening->State = NodeState::Locked;
    }
    NodeMetaData* won = FindNodeData(last_won);
    if (!won || !won->CheckForPassed() || engine::Preferences::GetInt(kLastPassed) >= last_won) return;
    won->PassNodePending = true;
    won->State = NodeState::Unlocked;
    TargetNodeID = last_won;  // otherwise, after the last node of a chapter, the map would open in the next one
}

engine::Async<void> MapManager::SetupPersistentDataFireAndForget() {
    const engine::Ref<MapManager> self = this;
    co_await engine::Until([] {
        return DataLayer::UserDataInitialised && ChaptersDataTable::Instance()->IsLoaded &&
               NodesDataTable::Instance()->IsLoaded && BattlesDataTable::Instance()->IsInitialised;
    });
    if (!self) co_return;
    std::vector<int> chapters;
    for (const auto& [pid, chapter] : ChaptersDataTable::Instance()->Data) chapters.push_back(pid);
    std::ranges::sort(chapters);
    for (const int pid : chapters) {
        PersistentChapterData[pid] = std::make_shared<ChapterMetaData>();
        PersistentChapterData[pid]->Initialise(pid);
    }

    // A new player sees how the first node opens.
    const auto* first = PersistentChapterData.Find(0);
    NodeMetaData* first_node = first ? (*first)->FindNode(0) : nullptr;
    if (first_node && !DataLayer::Instance()->UserGameData->BattleProgressT1.IsBattleComplete(0)) {
        first_node->UnlockNodePending = true;
        first_node->State = NodeState::Locked;
    }
    RestoreOpening();

    // If this file can't be read, the data loader has already shown an error message that ends the game. So the error
    // is only logged here.
    try {
        using Places = engine::OrderedMap<unsigned, ResourceToNodeData>;
        const auto places =
            co_await DataLoader::Instance()->StreamBsonDataAsync<Places>("config/node_resources.bson.encrypted");
        if (self && places) ResourceToNode = std::move(*places);
    } catch (const std::exception& error) {
        engine::LogError(std::string("The list of battles that give tokens can't be loaded: ") + error.what());
    }
    if (self) HasPersistentData = true;
}

// ---- Choosing the chapter ----

namespace {

// Returns the chapter of the player's next battle. If the tables don't tell, returns the furthest chapter with an open
// node.
int LatestChapter() {
    const int latest = ChaptersDataTable::GetLatestChapterPID(BattleTier::TierCount);
    if (latest >= 0) return latest;
    int furthest = 0;
    for (const auto& [pid, chapter] : MapManager::Instance()->PersistentChapterData)
        for (const auto& [node_pid, node] : chapter->PersistentNodeData)
            if (node->State >= NodeState::Unlocked && !node->IsSideNode()) furthest = std::max(furthest, pid);
    return furthest;
}

}  // namespace

// Returns the chapter of the target node if there is one, else CurrentChapterIndex, else the player's latest.
const ChapterData* MapManager::ChooseChapter() {
    const NodesDataTable& nodes = *NodesDataTable::Instance();
    const NodeDataTableEntry* target = nullptr;
    if (TargetNodeID != -1)
        target = nodes.GetValue(TargetNodeID);
    else if (CurrentChapterIndex >= 0 && CurrentChapterIndex < LatestChapter())
        if (const auto all = nodes.GetNodesForChapter(CurrentChapterIndex); !all.empty()) target = all.back();
    TargetNodeID = target ? target->PID : -1;
    if (target) CurrentChapterIndex = target->Chapter;
    const ChaptersDataTable& chapters = *ChaptersDataTable::Instance();
    const int index = CurrentChapterIndex == -1 ? LatestChapter() : CurrentChapterIndex;
    // Without a target, the camera will go to the next battle, so its part of the chapter is the current one from the
    // start. Otherwise the music of another part would be prepared first.
    if (!target) target = nodes.GetValue(NodesDataTable::GetLatestNodePID(BattleTier::TierCount));
    CurrentSubchapterId = target && target->Chapter == index ? target->Subsection : 1;
    return chapters.GetValue(std::clamp(index, 0, std::max(int(chapters.Data.Size()) - 1, 0)));
}

bool MapManager::TakePendingChapter() {
    if (PendingChapterIndex == -1) return false;
    CurrentChapterIndex = std::exchange(PendingChapterIndex, -1);
    return true;
}

bool MapManager::IsCalm() const {
    if (StateManager::IsChangingState()) return false;
    if (!StateManager::IsState<State::Map>()) return true;
    const bool is_under_way = change_ || select_ || ShowSelectAtNode || TearingDown;
    return Initialised && loaded_chapter_ && !is_under_way && !loaded_chapter_->IsAnyNodePlaying() &&
           (ScreenTransition::IsNull() || !ScreenTransition::Instance()->IsTransitionActive());
}

bool MapManager::IsBarred(int nodePID) const {
    const Node* node = loaded_chapter_ ? loaded_chapter_->FindNode(nodePID) : nullptr;
    // A node that is loaded and up to date knows whether an obstacle blocks it. Of the others, only the one whose
    // obstacle the player has seen last is known to be blocked.
    if (node && !RefreshOnEnterMap) return node->WaitsForPlayer();
    const NodeMetaData* place = FindNodeData(nodePID);
    return place && place->UnlockNodePending && engine::Preferences::GetInt(kBarred, -1) == nodePID;
}

const ChapterData* MapManager::Shown() const {
    return loaded_chapter_ ? loaded_chapter_->ChapterData() : nullptr;
}

// ---- The scene of the chapter ----

Routine MapManager::Initialise() {
    if (Initialised) co_return;
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    co_await Until([this] {
        return HasPersistentData && DataLayer::UserDataInitialised && ChaptersDataTable::Instance()->IsLoaded;
    });
    const ChapterData* chapter = ChooseChapter();
    if (!chapter) throw std::runtime_error("The story has no chapters");
    co_await Populate(*chapter, TargetNodeID);
    Initialised = true;
    co_await engine::NextFrame();
    SubchapterChangedEvent.Raise({std::max(CurrentSubchapterPID(), 0), -1});
}

Routine MapManager::Populate(const ChapterData& mapData, int targetNodeID) {
    CurrentChapterIndex = mapData.PID;
    co_await BattlesDataTable::Instance()->LoadGroupForChapter(CurrentChapterIndex);
    co_await LocalisationTable::Instance()->LoadDialogueForChapter(CurrentChapterIndex);
    scene_ = co_await DataLoader::LoadSceneAsync(mapData.SceneName, mapData.BundleName, AssetBundleLoadType::Cached);
    engine::Scene::SetActive(scene_);
    for (const engine::Object* root : scene_->Roots())
        if (!loaded_chapter_) loaded_chapter_ = root->Get<ChapterMap>();
    if (!loaded_chapter_)
        throw std::runtime_error("Scene " + mapData.SceneName + " has no ChapterMap on any of its root objects");
    ListenToPaths(true);
    loaded_chapter_->Initialise(PersistentChapterData[CurrentChapterIndex], targetNodeID);
}

Routine MapManager::TearDownMap(bool changingChapter) {
    if (!Initialised || TearingDown) co_return;
    SubchapterChangedEvent.Raise({-1, CurrentSubchapterPID()});
    ListenToPaths(false);
    TearingDown = true;
    if (loaded_chapter_) {
        loaded_chapter_->ExitChapter();
        loaded_chapter_->Destroy();
    }
    loaded_chapter_ = nullptr;
    if (scene_) {
        const std::string name = scene_->Name();
        co_await engine::Scene::Unload(scene_);
        const StateRootComponent* root = StateManager::Instance()->GetRoot(State::Map());
        if (!root || !root->KeepContentInMemory) DataLoader::ReturnAsset(name, true, true, false);
    }
    co_await engine::Scene::FreeUnusedAssets();
    if (!changingChapter) {
        change_.Stop();
        select_.Stop();
    }
    Initialised = TearingDown = RefreshOnEnterMap = false;
}

// Waits until no node celebrates any more: leaving the old chapter would cut off the celebration and its conversation.
// If the player has gone to another screen in the meantime, the chapter stays.
Routine MapManager::ChangeChapter() {
    const auto is_here = [] { return StateManager::IsNextState<State::Map>(); };
    const auto is_passed = [](const engine::Ref<Node>& node) {
        return node && node->PersistentData && node->PersistentData->NodePassRunning;
    };
    co_await Until(
        [&] { return !is_here() || !loaded_chapter_ || std::ranges::none_of(loaded_chapter_->Nodes, is_passed); });
    if (!is_here()) co_return;
    const int last_node = CurrentNodeIndex;
    co_await ScreenTransition::Instance()->StartIntro();
    co_await TearDownMap(true);
    co_await TryInitialise();
    // If the new chapter can't be loaded, the map returns to where the player was.
    if (!Initialised) {
        TargetNodeID = last_node;
        co_await TryInitialise();
    }
    if (loaded_chapter_) loaded_chapter_->UpdateNodeCamera(TargetNodeID, [this] { ChooseLatestBattle(); });
    co_await ScreenTransition::Instance()->StartOutro();
}

// The engine has already logged the error. It is swallowed here, because the curtain still has to open.
Routine MapManager::TryInitialise() {
    try {
        co_await Initialise();
    } catch (const std::exception&) {
    }
}

void MapManager::ListenToPaths(bool listen) {
    if (PathManager::IsNull() && !listen) return;
    for (const auto& path : PathManager::Instance()->PathControllers) {
        if (!path) continue;
        path->NodeReachedEvent.RemoveAll(this);
        if (listen) path->NodeReachedEvent.Add(this, &MapManager::OnNodeReached);
    }
}

// ---- Entering and leaving screens ----

Routine MapManager::UnloadStateData() {
    TakePendingChapter();
    co_await TearDownMap(false);
}

bool MapManager::ShouldReload() {
    return Initialised && !(loaded_chapter_ && loaded_chapter_->FindNode(TargetNodeID));
}

Routine MapManager::Reload() {
    co_await TearDownMap(true);
    co_await Initialise();
}

void MapManager::OnEnterState(State::Map, State::Type) {
    if (!loaded_chapter_) return;
    if (scene_) engine::Scene::SetActive(scene_);
    if (!ScreenTransition::IsNull())
        ScreenTransition::Instance()->ScreenOutroCompleteEvent.Add(this, &MapManager::HandleScreenTransitionOutro);
    PathManager::Instance()->InitialiseInput();
    if (std::exchange(RefreshOnEnterMap, false)) loaded_chapter_->Reinitialise();
    loaded_chapter_->UpdateNodeCamera(TargetNodeID, {});
    ShowBattleSelectAtNode();
    SubchapterChangedEvent.Raise({CurrentSubchapterPID(), -1});
}

void MapManager::OnExitState(State::Map, State::Type nextState) {
    select_.Stop();
    ShowSelectAtNode = false;
    if (!ScreenTransition::IsNull()) ScreenTransition::Instance()->ScreenOutroCompleteEvent.RemoveAll(this);
    const Node* opening = loaded_chapter_ ? loaded_chapter_->FindOpeningNode() : nullptr;
    // An obstacle can wait for days. The map only returns to it if the player is standing in front of it.
    if (opening && opening->WaitsForPlayer() && CurrentNodeIndex != opening->PID() - 1) opening = nullptr;
    TargetNodeID = opening ? opening->PID() : CurrentNodeIndex;
    // After a victory, the player may have turned back while the camera was still on its way to the next node.
    if (loaded_chapter_ && !opening && !loaded_chapter_->IsNodePassRunning()) loaded_chapter_->PassedNodeData = nullptr;
    if (!PathManager::IsNull() && PathManager::Instance()->ScrollGesture)
        engine::Gestures::Remove(*PathManager::Instance()->ScrollGesture);
    const StateInfo* info = StateManager::Instance()->StateInfoCache.Find(State::Map());
    if (info && info->PreventUnload) RefreshOnEnterMap = true;
}

void MapManager::OnExitState(State::Battle, State::Type nextState) {
    // A player who returns to the map stays in the old chapter for now, because the victory is celebrated there.
    if (nextState != State::Map() && TakePendingChapter()) TargetNodeID = -1;
}

void MapManager::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    if (&e.Data != UtilityMethods::User().get()) return;  // a record that is still being loaded, or another player's
    if (e.Property == "CurrentChapterIndex") {
        PendingChapterIndex = e.Data.CurrentChapterIndex;
    } else if (e.Property == "CurrentBattleTier") {
        RefreshOnEnterMap = true;
        CurrentChapterIndex = TargetNodeID = -1;
        RestoreOpening();
    }
}

// ---- Moving to another node or chapter ----

void MapManager::TravelToNode(int nodePID) {
    SetTargetNode(nodePID, false);
    // Under another screen the chapter doesn't change yet, because that screen may need the battles of the old one.
    const bool is_here = Initialised && StateManager::IsState<State::Map>();
    StateManager::ChangeState<State::Map>();  // if the map is open already, this closes the inbox that may cover it
    if (!is_here || change_) return;          // a running change of chapter reads TargetNodeID itself
    if (loaded_chapter_ && loaded_chapter_->FindNode(nodePID))
        loaded_chapter_->ScrollToNode(nodePID, true, {});
    else
        change_ = Start(ChangeChapter());
}

void MapManager::TravelToUnlockedNode() {
    if (StateManager::IsChangingState()) return;
    const bool is_here = StateManager::IsState<State::Map>();
    if (!is_here) SetTargetNode(NodesDataTable::GetLatestNodePID(BattleTier::TierCount), true);
    StateManager::ChangeState<State::Map>();  // if the map is open already, this closes the inbox that may cover it
    if (!is_here || !Initialised || !loaded_chapter_ || change_) return;
    // A node that is just opening on the screen offers its battle on its own.
    const Node* opening = loaded_chapter_->FindOpeningNode();
    if (opening && opening->IsOpening() && std::abs(opening->PID() - CurrentNodeIndex) <= 1) return;
    if (CurrentChapterIndex == LatestChapter()) {
        // The battle selection covers the map at once, so the camera jumps. If the node hasn't opened yet, the camera
        // travels instead, so that the player sees the way.
        if (opening)
            loaded_chapter_->ScrollToNode(opening->PID(), false, {});
        else
            loaded_chapter_->ScrollToUnlockedNode({});
        // This isn't passed as the callback, because side paths don't call it when the camera returns to the main path.
        ChooseLatestBattle();
    } else {
        CurrentChapterIndex = TargetNodeID = -1;
        change_ = Start(ChangeChapter());
    }
}

void MapManager::ChooseLatestBattle() {
    if (loaded_chapter_)
        loaded_chapter_->OpenBattleSelectOnNode(BattlesDataTable::GetLatestBattlePID(BattleTier::TierCount));
}

void MapManager::GoToNextChapter() {
    const ChaptersDataTable& chapters = *ChaptersDataTable::Instance();
    const ChapterData* next = Shown() ? chapters.GetNextChapter(Shown()->PID) : nullptr;
    const NodeDataTableEntry* node = next ? chapters.FirstNodeOfChapter(next->PID) : nullptr;
    if (node) TravelToNode(node->PID);
}

void MapManager::GoToPreviousChapter() {
    const ChaptersDataTable& chapters = *ChaptersDataTable::Instance();
    const ChapterData* previous = Shown() ? chapters.GetPreviousChapter(Shown()->PID) : nullptr;
    const NodeDataTableEntry* node = previous ? chapters.LastNodeOfChapter(previous->PID) : nullptr;
    if (node) TravelToNode(node->PID);
}

void MapManager::ShowBattleSelectAtNode() {
    if (!ShowSelectAtNode || select_) return;
    Node* target = loaded_chapter_ ? loaded_chapter_->FindNode(TargetNodeID) : nullptr;
    if (!target) target = CurrentSelectedNode;
    if (target) select_ = Start(ShowBattleSelectDelayed(target));
}

// Opens the battle selection of the requested node, even if the camera is still on its way there or stops beside it. If
// the node is opening, waits for that first. If an obstacle waits for the player there, clears it instead: a main node
// then opens, and offers its battle on its own.
Routine MapManager::ShowBattleSelectDelayed(engine::Ref<Node> node) {
    const auto is_idle = [&] { return !StateManager::IsChangingState() && !(node && node->IsOpening()); };
    co_await Until(is_idle);
    if (node) node->TryShowBattleSelect(true);
    co_await Until(is_idle);
    ShowSelectAtNode = false;
}

// ---- Where the camera is ----

void MapManager::OnNodeReached(const NodeReachedArgs& args) {
    const NodeDataTableEntry* node = args.node ? args.node->NodeData() : nullptr;
    if (node) {
        CurrentNodeIndex = node->PID;
        CurrentSelectedNode = args.node;
    }
    NodeReachedEvent.Raise(args);
    if (!node || node->Subsection == CurrentSubchapterId || !Initialised) return;
    const int before = CurrentSubchapterPID();
    CurrentSubchapterId = node->Subsection;
    SubchapterChangedEvent.Raise({CurrentSubchapterPID(), before});
}

int MapManager::CurrentSubchapterPID() const {
    const ChapterData* chapter = Shown();
    const size_t part = size_t(CurrentSubchapterId - 1);
    return chapter && part < chapter->SubchapterPIDs.size() ? chapter->SubchapterPIDs[part] : 0;
}

bool MapManager::IsFirstChapter() const {
    return Shown() && Shown()->PID == 0;
}

bool MapManager::IsNextChapterUnlocked() const {
    const ChaptersDataTable& chapters = *ChaptersDataTable::Instance();
    const ChapterData* next = Shown() ? chapters.GetNextChapter(Shown()->PID) : nullptr;
    const NodeDataTableEntry* node = next ? chapters.FirstNodeOfChapter(next->PID) : nullptr;
    return node && BattlesDataTable::GetLatestBattlePID(UtilityMethods::User()->CurrentBattleTier()) >= node->BattlePID;
}

bool MapManager::IsCurrentNodeCompleted() const {
    return CurrentNodeIndex < BattlesDataTable::GetLatestBattlePID(UtilityMethods::User()->CurrentBattleTier());
}

bool MapManager::IsAtEnd(const NodeDataTableEntry* (ChaptersDataTable::*end)(int) const) const {
    const NodeDataTableEntry* node = Shown() ? (ChaptersDataTable::Instance()->*end)(Shown()->PID) : nullptr;
    return node && CurrentNodeIndex != -1 && node->PID == CurrentNodeIndex;
}

bool MapManager::IsFirstNodeInCurrentChapter() const {
    return IsAtEnd(&ChaptersDataTable::FirstNodeOfChapter);
}
bool MapManager::IsLastNodeInCurrentChapter() const {
    return IsAtEnd(&ChaptersDataTable::LastNodeOfChapter);
}

void MapManager::InteractableActivated(const NodePlacementData& passedNode) {
    if (passedNode.NodeID != -1) MapInteractableActivated.Raise({passedNode});
}

}  // namespace game
