/*
 * Runs the world map screen, a tall scrolling column of chapters whose panels are streamed in and
 * out around the current one. WorldMapSystem receives the state callbacks and drives WorldMapView:
 * loading builds the column, entering refreshes it and scrolls to the player, exiting hides it and
 * unloading empties it. ChapterData, ChapterOffsets and StreamingRequests are filled in the same
 * order, and the index in them is also the key in LoadedChapters. CurrentStreamerIndex has to move
 * in step with the streamer's own index, so each scroll step changes both.
 */
#include "map/worldmap/world_map_view.h"

#include <algorithm>

#include "content/bundles/asset_streamer.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "map/chapter_map.h"
#include "map/hud/difficulties_panel.h"
#include "map/map_manager.h"
#include "map/worldmap/world_map_chapter.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "ui/controls/screen_fitting.h"

namespace game {

using engine::Routine;

SYSTEM(WorldMapView)
SYSTEM(WorldMapSystem)

// ---- The screen ----

Routine WorldMapSystem::LoadStateData() {
    ContentComponent = ScreenContent<WorldMapView>(State::WorldMap());
    if (!ContentComponent) co_return;
    ContentComponent->GetObject()->SetActive(true);
    if (SafeZoneScaler) {
        SafeZoneScaler->SafeRect = ContentComponent->SafeZone;
        SafeZoneScaler->ManualStart();
    }
    co_await ContentComponent->LoadState();
    // Checked again because the component may have gone while LoadState() was waiting. The screen
    // stays hidden until OnEnterState() shows it.
    if (ContentComponent) ContentComponent->GetObject()->SetActive(false);
}

Routine WorldMapSystem::UnloadStateData() {
    if (ContentComponent) co_await ContentComponent->UnLoadState();
    ContentComponent = nullptr;
}

void WorldMapSystem::OnEnterState(State::WorldMap, State::Type) {
    if (!ContentComponent) return;
    ContentComponent->GetObject()->SetActive(true);
    ContentComponent->RefreshUIElements();
    // Started as a routine of its own, because it waits for chapters to stream in and this
    // callback can't wait.
    ContentComponent->Start(ContentComponent->RefreshMapPosition());
}

void WorldMapSystem::OnExitState(State::WorldMap, State::Type) {
    if (ContentComponent) ContentComponent->GetObject()->SetActive(false);
}

// ---- Chapters ----

void WorldMapView::OnStart() {
    if (MapScrollRect) MapScrollRect->Changed.Add(this, &WorldMapView::OnMapScroll);
}

Routine WorldMapView::LoadState() {
    // A second load keeps the column and its requests, and only brings the numbers and the scroll
    // position up to date.
    if (IsInitialised) {
        RefreshUIElements();
        co_await RefreshMapPosition();
        co_return;
    }
    co_await InitialiseAssetStreamer();
    if (DifficultySelect) DifficultySelect->Initialise();
}

Routine WorldMapView::UnLoadState() {
    if (!IsInitialised) co_return;
    // Emptied before the wait below: with no chapters in the list, OnMapScroll() and
    // ChapterLoaded() return early if they are called while the streamer cleans up.
    ChapterData.clear();
    LoadedChapters.Clear();
    StreamingRequests.clear();
    co_await Streamer->CleanUpStreamer();
    IsInitialised = false;
}

Routine WorldMapView::InitialiseAssetStreamer() {
    ChapterData.clear();
    ChapterOffsets.clear();
    // A chapter without a height has no place in the column. Indexes therefore count only the
    // chapters kept here and can't be used as PIDs.
    for (const auto& [pid, chapter] : ChaptersDataTable::Instance()->Data)
        if (chapter->WorldMapPrefabHeight > 0) ChapterData.push_back(&*chapter);
    std::ranges::stable_sort(ChapterData, {}, &game::ChapterData::PID);

    // Offsets are running sums from the bottom. With a padding of 400 and chapters 900 and 1800
    // high, the offsets are 400 and 1300, and the full height is 400 + 900 + 1800 + 400 = 3500.
    ScrollContentFullHeight = ContentEndsPaddingHeight;
    for (const game::ChapterData* chapter : ChapterData) {
        StreamedAsset panel{.Index = int(ChapterOffsets.size()),
                            .AssetPath = chapter->WorldMapResourcePath,
                            .BundleName = chapter->WorldMapAssetBundleName};
        // Both handlers hold a plain pointer to this view, so they must not be called after it is
        // destroyed.
        panel.RequestCompletedEvent = [this](const AssetStreamEventArgs& e) { ChapterLoaded(e); };
        panel.StreamedObjectDeletedEvent = [this](const AssetStreamEventArgs& e) { ChapterDeleted(e); };
        StreamingRequests.push_back(Streamer->AddStreamingRequest(std::move(panel)));
        ChapterOffsets.push_back(ScrollContentFullHeight);
        ScrollContentFullHeight += chapter->WorldMapPrefabHeight;
    }
    ScrollContentFullHeight += ContentEndsPaddingHeight;
    ScrollContent->SetSize(engine::Axis::Vertical, ScrollContentFullHeight);

    CurrentStreamerIndex = Streamer->StartingIndex = GetHighestUnlockedStreamingIndex();
    co_await Streamer->Initialise(false);
    CenterStreamer();
    ScrollToCurrentSubsection();
    IsInitialised = true;
}

int WorldMapView::GetHighestUnlockedStreamingIndex() const {
    // Depends on the difficulty, because the latest chapter is looked up for the current one. With
    // PIDs 1, 2 and 4 in the list, a latest chapter of 4 gives index 2. A PID that isn't in the
    // list gives 0, the lowest chapter.
    const int latest = std::max(0, ChaptersDataTable::GetLatestChapterPID(UtilityMethods::User()->CurrentBattleTier()));
    const auto found = std::ranges::find(ChapterData, latest, &game::ChapterData::PID);
    return found == ChapterData.end() ? 0 : int(found - ChapterData.begin());
}

void WorldMapView::ChapterLoaded(const AssetStreamEventArgs& e) {
    const size_t index = size_t(e.StreamingRequest.Index);
    auto* chapter = e.LoadedInstance ? e.LoadedInstance->Get<WorldMapChapter>() : nullptr;
    // Leaves out a load that brought no instance, a panel without a WorldMapChapter, and an index
    // that no longer fits because the list was cleared.
    if (index >= ChapterData.size() || !chapter) return;
    LoadedChapters[int(index)] = chapter;
    e.LoadedInstance->SetParent(ScrollContent->GetObject(), engine::Keep::Local);
    if (auto* rect = engine::RectTransform::Of(e.LoadedInstance)) rect->SetAnchoredPosition({0, ChapterOffsets[index]});
    // The lowest chapter is drawn last. Otherwise, the land above could hide the head of the player's figure.
    for (int i = 0; i < int(ChapterData.size()); ++i)
        if (const auto* loaded = LoadedChapters.Find(i); loaded && *loaded) (*loaded)->GetObject()->SetSiblingIndex(0);
    chapter->Initialise(ChapterData[index]->PID);
}

void WorldMapView::ChapterDeleted(const AssetStreamEventArgs& e) {
    LoadedChapters.Remove(e.StreamingRequest.Index);
}

// ---- Scrolling ----

void WorldMapView::RefreshUIElements() {
    if (MedalCountText) MedalCountText->SetContent(std::to_string(UtilityMethods::User()->medals()));
    if (DifficultySelect) DifficultySelect->Refresh();
    for (const auto& [index, chapter] : LoadedChapters)
        if (chapter) chapter->Refresh();
}

void WorldMapView::CenterStreamer() {
    // The streamer is moved one chapter at a time until it reaches the player's latest chapter. If
    // it is already there, neither loop runs.
    CurrentStreamerIndex = GetHighestUnlockedStreamingIndex();
    while (Streamer->CurrentIndex < CurrentStreamerIndex) Streamer->MoveUpOrderedList();
    while (Streamer->CurrentIndex > CurrentStreamerIndex) Streamer->MoveDownOrderedList();
}

Routine WorldMapView::RefreshMapPosition() {
    CenterStreamer();
    co_await engine::NextFrame();
    // A copy, because UnLoadState() may clear the list during the waits below, which would break a
    // loop over the member. The shared pointers also keep the requests alive until then.
    const auto requests = StreamingRequests;
    for (const auto& request : requests)
        co_await engine::Until([request] { return request->IsAssetStreamed || !request->StreamingRequestInUse(); });
    CenterStreamer();  // again, because OnMapScroll() may have moved the streamer in the meantime
    ScrollToCurrentSubsection();
}

// Shows the player's part of the story a little below the middle of the window, because a header covers the top.
void WorldMapView::ScrollToCurrentSubsection() {
    constexpr float kLower = 50;
    if (size_t(CurrentStreamerIndex) >= ChapterOffsets.size()) return;
    // Without a loaded panel, the bottom of the chapter has to do as the focus.
    float focus = ChapterOffsets[size_t(CurrentStreamerIndex)];
    const auto* chapter = LoadedChapters.Find(CurrentStreamerIndex);
    if (chapter && *chapter) focus += (*chapter)->GetFocusHeightRelativeToBottom();
    const auto* window = engine::RectTransform::Of(ScrollContent->GetObject()->Parent());
    StopScrolling();
    // Puts the point kLower above the focus in the middle of the window. With a focus of 900 and a
    // window 1600 high, y is -(900 + 50 - 800) = -150, so the focus appears at 750, which is 50
    // below the middle at 800.
    ScrollContent->SetAnchoredPosition({0, -(focus + kLower - (window ? window->Size().y : 0) / 2)});
}

void WorldMapView::StopScrolling() {
    if (MapScrollRect) MapScrollRect->StopMovement();
}

void WorldMapView::OnMapScroll(engine::Vec2) {
    const size_t current = size_t(CurrentStreamerIndex);
    if (current >= ChapterData.size()) return;
    const float height = ChapterData[current]->WorldMapPrefabHeight, offset = ChapterOffsets[current];
    const float scrolled = -ScrollContent->AnchoredPosition().y;
    // The current chapter changes half a chapter height beyond its offset, by one step per call at
    // most. With an offset of 1300 and a height of 900, it moves up above 1750 and down below 850.
    // The first and last chapters have no neighbour on one side, hence the checks of the index.
    if (scrolled > offset + height / 2 && current + 1 < ChapterData.size()) {
        ++CurrentStreamerIndex;
        Streamer->MoveUpOrderedList();
    } else if (scrolled < offset - height / 2 && current > 0) {
        --CurrentStreamerIndex;
        Streamer->MoveDownOrderedList();
    }
    // Raised even if the current chapter stays the same, because side nodes close their popups on
    // any movement.
    WorldMapScrolled.Raise();
}

void WorldMapView::ExitTo3DMap(int nodeID) {
    MapManager& map = *MapManager::Instance();
    // The target is set before the state changes, so that it is already in place when the map
    // opens.
    map.SetTargetNode(nodeID, false);
    if (ChapterMap* chapter = map.LoadedChapter()) chapter->GetPassedNode();
    StateManager::ChangeState<State::Map>();
}

}  // namespace game
