#pragma once
// The world map: all chapters one above the other, with the player's progress. Only the chapters near the visible one
// are loaded; others are loaded and unloaded as the player scrolls. A tap on a stretch of the way, or on an open side
// node, opens the map there.

#include "content/tables/chapters_data_table.h"
#include "content/types/states.h"
#include "core/base/listeners.h"
#include "engine/base/ordered_map.h"
#include "engine/core/event.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"

namespace game {

class AssetStreamer;
class AssetStreamingRequest;
class DifficultiesPanel;
class SafeZoneRectScaler;
class WorldMapChapter;
struct AssetStreamEventArgs;

class WorldMapView final : public MonoSingleton<WorldMapView> {
public:
    engine::Ref<engine::Text> MedalCountText;
    engine::Ref<engine::RectTransform> SafeZone;
    engine::Ref<AssetStreamer> Streamer;
    engine::Ref<engine::RectTransform> ScrollContent;
    engine::Ref<engine::ScrollView> MapScrollRect;
    float ContentEndsPaddingHeight = 400;                        // below the first chapter and above the last
    engine::Ref<engine::Object> HideTriggerTop, HideTriggerBot;  // titles between these two stand out
    engine::Ref<DifficultiesPanel> DifficultySelect;

    engine::Event<> WorldMapScrolled;

    // ---- Content ----
    bool IsInitialised = false;
    engine::OrderedMap<int, engine::Ref<WorldMapChapter>> LoadedChapters;  // by index in ChapterData
    std::vector<std::shared_ptr<AssetStreamingRequest>> StreamingRequests;
    std::vector<const game::ChapterData*> ChapterData;
    std::vector<float> ChapterOffsets;  // y of each chapter within the content
    int CurrentStreamerIndex = 0;
    float ScrollContentFullHeight = 0;

    engine::Routine LoadState();
    engine::Routine UnLoadState();
    engine::Routine InitialiseAssetStreamer();
    engine::Routine RefreshMapPosition();  // scrolls to the player's place in the story
    void RefreshUIElements();
    void ScrollToCurrentSubsection();
    int GetHighestUnlockedStreamingIndex() const;
    void StopScrolling();
    void OnMapScroll(engine::Vec2 scroll);
    void ExitTo3DMap(int nodeID);  // opens the map at this node

    void OnStart() override;

    DESCRIBE(WorldMapView, base(engine::Component),
             fields(MedalCountText, SafeZone, Streamer, ScrollContent, MapScrollRect, ContentEndsPaddingHeight,
                    HideTriggerTop, HideTriggerBot, DifficultySelect))

private:
    void CenterStreamer();
    void ChapterLoaded(const AssetStreamEventArgs& e);
    void ChapterDeleted(const AssetStreamEventArgs& e);
};

class WorldMapSystem final : public ListenerHandlerSingleton<WorldMapSystem, IStateHandler<State::WorldMap>,
                                                             IStateDataHandler<State::WorldMap>> {
public:
    engine::Ref<WorldMapView> ContentComponent;  // null while the screen isn't loaded
    engine::Ref<SafeZoneRectScaler> SafeZoneScaler;

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::WorldMap, State::Type previousState) override;
    void OnExitState(State::WorldMap, State::Type nextState) override;

    DESCRIBE(WorldMapSystem, base(engine::Component), optional(SafeZoneScaler))
};

}  // namespace game
