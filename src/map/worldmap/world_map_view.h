#pragma once
// The overview of the world: all chapters one above the other, as the player has walked them. Only those near the one
// he looks at are there; the others come and go as he scrolls. A tap leads to the place on the map.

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
    engine::Ref<engine::Object> HideTriggerTop, HideTriggerBot;  // between them titles show
    engine::Ref<DifficultiesPanel> DifficultySelect;

    engine::Event<> WorldMapScrolled;

    // ---- What it shows ----
    bool IsInitialised = false;
    engine::OrderedMap<int, engine::Ref<WorldMapChapter>> LoadedChapters;  // by place in the list
    std::vector<std::shared_ptr<AssetStreamingRequest>> StreamingRequests;
    std::vector<const game::ChapterData*> ChapterData;
    std::vector<float> ChapterOffsets;  // where each begins in the content
    int CurrentStreamerIndex = 0;
    float ScrollContentFullHeight = 0;

    engine::Routine LoadState();
    engine::Routine UnLoadState();
    engine::Routine InitialiseAssetStreamer();
    engine::Routine RefreshMapPosition();  // to where the player is in the story
    void RefreshUIElements();
    void ScrollToCurrentSubsection();
    int GetHighestUnlockedStreamingIndex() const;
    void StopScrolling();
    void OnMapScroll(engine::Vec2 scroll);
    void ExitTo3DMap(int nodeID);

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
    engine::Ref<WorldMapView> ContentComponent;  // while it is loaded
    engine::Ref<SafeZoneRectScaler> SafeZoneScaler;

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::WorldMap, State::Type previousState) override;
    void OnExitState(State::WorldMap, State::Type nextState) override;

    DESCRIBE(WorldMapSystem, base(engine::Component), fields(SafeZoneScaler))
};

}  // namespace game
