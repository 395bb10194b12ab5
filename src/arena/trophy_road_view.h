#pragma once
// The trophy road: a long road upwards, with gifts that need more and more trophies, and a sign where each league
// begins. The part that the player has reached is lit. A tap claims a gift there.

#include "arena/trophy_road_gifts.h"
#include "arena/trophy_road_panels.h"
#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "data/messages/arena.h"
#include "engine/ui/scroll_view.h"
#include "navigation/state_components.h"

namespace game {

class TrophyRoadView final : public StateContentComponent<IMessageHandler<MPvPClaimMilestone, MsgSender::Server>> {
public:
    void Load();  // builds the road, once
    void EnterState();
    void ExitState() { GetObject()->SetActive(false); }
    void Initialize();  // updates everything from the player's records

    void ScrollToPlayerProgress(int trophies);
    void ScrollToLeaguePosition(unsigned leaguePID);
    void OnScrollTrophyRoad();
    void OnClickBackButton();

    DESCRIBE(TrophyRoadView, base(Component), base(StateCameras),
             fields(TrophyScrollList, ListRoot, Ground, Light, LightMask, End, Scenery, PostPrefab, EmptyGroupingPrefab,
                    LeagueBracketPrefab, TrophyRoadPrefab, ProgressionTransform, PlayerProgressionPrefab),
             method(OnScrollTrophyRoad, OnClickBackButton))

private:
    void SetArenaMilestones(const ContentLeagueData& league);
    void SetLeagueBrackets(const ContentLeagueData& league);
    void SetPlayerProgressionPosition();
    void LayOut();
    void PutGroundBelow(float height);
    void Plant(float height);
    void AddThing(const engine::Ref<engine::Object>& prefab, engine::Vec2 at);
    float HeightOf(int trophies) const;
    void ScrollTo(float height);
    engine::Routine Handle(MPvPClaimMilestone::SMsg reply) override;

    engine::Ref<engine::ScrollView> TrophyScrollList;
    engine::Ref<engine::RectTransform> ListRoot, LightMask;
    engine::Ref<engine::Object> Ground, Light, End, PostPrefab, EmptyGroupingPrefab, ProgressionTransform;
    engine::Ref<LeagueBracketPanel> LeagueBracketPrefab;
    engine::Ref<TrophyRoadPanel> TrophyRoadPrefab;
    engine::Ref<PlayerProgressionPanel> PlayerProgressionPrefab, _playerProgressionPanel;
    std::vector<engine::Ref<engine::Object>> Scenery;

    // For each league, the highest first.
    std::vector<engine::Ref<TrophyRoadPanel>> _trophyRoadPanels;
    std::vector<engine::Ref<ArenaMilestoneCollection>> ArenaMilestonesList;
    std::vector<engine::Ref<LeagueBracketPanel>> LeagueBrackets;

    struct Stop {
        int trophies;
        float height;
    };
    std::vector<Stop> stops_;                                 // from the bottom up
    std::vector<engine::Ref<engine::RectTransform>> things_;  // posts and scenery
};

// Opens and closes the screen.
class TrophyRoadSystem final : public ListenerHandlerSingleton<TrophyRoadSystem, IStateHandler<State::TrophyRoad>,
                                                               IStateDataHandler<State::TrophyRoad>> {
public:
    engine::Ref<game::TrophyRoadView> TrophyRoadView;  // null unless the screen is loaded

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::TrophyRoad, State::Type previousState) override;
    void OnExitState(State::TrophyRoad, State::Type nextState) override;

    DESCRIBE(TrophyRoadSystem, base(engine::Component))
};

}  // namespace game
