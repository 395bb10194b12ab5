#pragma once
// The trophy road: from the doormat up into the night, with a gift at every few trophies and the sign of a league where
// it begins. Where the player has been, it is lit. What he has reached he takes with a tap.

#include "core/base/dispatcher.h"
#include "core/state/state_components.h"
#include "data/messages/arena.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "rewards/hud/presents.h"

namespace game {

class ContentLeagueData;
class ContentTrophyRoadData;

// A gift beside the way.
class MilestoneReward final : public engine::Component {
public:
    void Set(const ContentTrophyRoadData& milestone);
    void Show();  // as its record says
    void SetState(eMilestoneRewardState state);
    unsigned GetPID() const;
    bool CanBeTaken() const { return MileStoneRewardState == eMilestoneRewardState::Claim; }
    void OnClickClaimButton();
    engine::Ref<engine::Object> Gift() const;  // what is shown of it

    DESCRIBE(MilestoneReward, base(Component),
             fields(Trophies, IncompleteState, ClaimState, CompleteState, RewardCard, RewardName, RewardsTransform,
                    Look, OpenLook, ClosedLook, TakenLook),
             method(OnClickClaimButton))

private:
    engine::Ref<engine::Text> Trophies, RewardName;
    engine::Ref<engine::Object> IncompleteState, ClaimState, CompleteState;  // one of them is shown
    engine::Ref<engine::Object> RewardCard;                                  // of a single thing
    engine::Ref<Presents> RewardsTransform;                                  // of several
    engine::Ref<engine::Image> Look;
    engine::Sprite OpenLook, ClosedLook, TakenLook;

    const ContentTrophyRoadData* _mileStoneData = nullptr;
    eMilestoneRewardState MileStoneRewardState = eMilestoneRewardState::Incomplete;
};

// Here a league begins.
class LeagueBracketPanel final : public engine::Component {
public:
    unsigned LeaguePID = 0;
    void ShowLeague(const ContentLeagueData& league);
    void SetReached(bool reached);

    DESCRIBE(LeagueBracketPanel, base(Component), fields(LeagueName, LeagueImage, Light))

private:
    engine::Ref<engine::Text> LeagueName;
    engine::Ref<engine::Image> LeagueImage;
    engine::Ref<engine::Object> Light;
};

// A league in the row above the road: how far the player has come in it, and whether one looks at it. Leads there.
class TrophyRoadPanel final : public engine::Component {
public:
    void SetLeague(const ContentLeagueData& league);
    void Show();
    void SetLookedAt(bool looked_at);
    void OnClickLeagueIcon();

    DESCRIBE(TrophyRoadPanel, base(Component), fields(LeagueIcon, LeagueProgressSlider, GlobalScrobleSliderHandler),
             method(OnClickLeagueIcon))

private:
    engine::Ref<engine::Image> LeagueIcon;
    engine::Ref<engine::Slider> LeagueProgressSlider;
    engine::Ref<engine::Object> GlobalScrobleSliderHandler;
    const ContentLeagueData* _leagueData = nullptr;
};

// Where the player stands: his face and trophies, and a plate with his name and region that folds away at a tap.
class PlayerProgressionPanel final : public engine::Component {
public:
    void ShowPlayerProgression();
    void ShowAnimation();
    void HideAnimation();
    void OnClickAvatar();

    DESCRIBE(PlayerProgressionPanel, base(Component), fields(Avatar, Region, Trophies, Name, ProgressionAnimator),
             method(ShowAnimation, HideAnimation, OnClickAvatar))

private:
    engine::Ref<engine::Image> Avatar, Region;
    engine::Ref<engine::Text> Trophies, Name;
    engine::Ref<engine::Animator> ProgressionAnimator;
};

class TrophyRoadView final : public StateContentComponent<IMessageHandler<MPvPClaimMilestone, MsgSender::Server>,
                                                          IStateHandler<State::TrophyRoad>> {
public:
    void ScrollToPlayerProgress();
    void ScrollToLeaguePosition(unsigned leaguePID);
    void OnScrollTrophyRoad();
    void OnClickBackButton();
    void OnClickClaimAllButton();

    void OnEnable() override;
    void OnExitState(State::TrophyRoad, State::Type nextState) override;

    DESCRIBE(TrophyRoadView, base(Component), base(StateCameras),
             fields(TrophyScrollList, ListRoot, Ground, Light, LightMask, Scenery, MilestonePrefab, LeagueBracketPrefab,
                    PostPrefab, TrophyRoadPrefab, ProgressionTransform, PlayerProgression, ClaimAll),
             method(OnScrollTrophyRoad, OnClickBackButton, OnClickClaimAllButton))

private:
    void OnListenerAwake() override { Load(); }
    void Load();
    void Plant(float height);
    engine::Object* Place(const engine::Ref<engine::Object>& made_from, engine::Vec2 at);
    float HeightOf(int trophies) const;
    void ScrollTo(float height);
    void ShowClaimAll();
    engine::Routine Handle(MPvPClaimMilestone::SMsg reply) override;

    engine::Ref<engine::ScrollView> TrophyScrollList;
    engine::Ref<engine::RectTransform> ListRoot, LightMask;
    engine::Ref<PlayerProgressionPanel> PlayerProgression;
    engine::Ref<engine::Object> Ground, Light, MilestonePrefab, LeagueBracketPrefab, PostPrefab, TrophyRoadPrefab,
        ProgressionTransform, ClaimAll;
    std::vector<engine::Ref<engine::Object>> Scenery;

    struct Stop {
        int trophies;
        float height;
    };
    std::vector<Stop> stops_;  // from the bottom up
    struct Thing {
        engine::Ref<engine::Object> object;
        float height;
    };
    std::vector<Thing> things_;  // only those in sight are active
    std::vector<engine::Ref<MilestoneReward>> Milestones;
    std::vector<engine::Ref<LeagueBracketPanel>> LeagueBrackets;
    std::vector<engine::Ref<TrophyRoadPanel>> _trophyRoadPanels;
    bool takes_all_ = false;
};

}  // namespace game
