#pragma once
// The signs of the trophy road: the beginning of each league, the row of all leagues above the road, and the player's
// position.

#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

namespace game {

class ContentLeagueData;

// The sign at the beginning of a league.
class LeagueBracketPanel final : public engine::Component {
public:
    unsigned LeaguePID = 0;

    void ShowLeague(const ContentLeagueData& league);
    void SetReached(bool reached);
    void SetContentActive(bool active) { Content->SetActive(active); }  // inactive while it is out of view
    engine::RectTransform* GetRectTransform() const { return Get<engine::RectTransform>(); }

    DESCRIBE(LeagueBracketPanel, base(Component), fields(Content, LeagueName, Trophies, LeagueImage, Light))

private:
    engine::Ref<engine::Object> Content, Light;
    engine::Ref<engine::Text> LeagueName, Trophies;
    engine::Ref<engine::Image> LeagueImage;
};

// A league in the row above the road. A tap on it scrolls there. While the league is in view, a plate below the row
// shows its name, its range of trophies, and the player's progress in it.
class TrophyRoadPanel final : public engine::Component {
public:
    void SetLeague(const ContentLeagueData& league);
    void Show();
    void ShowScroll(float position);  // updates the plate; position: how far the road is scrolled, 0 to 1
    void Clear() { GetObject()->Destroy(); }
    void OnClickLeagueProgressionButton();  // scrolls to the player
    void OnClickLeagueIcon();               // scrolls to the beginning of the league

    DESCRIBE(TrophyRoadPanel, base(Component),
             fields(Place, Plate, LeagueName, LeagueTrophies, LeagueIcon, AvatarIcon, CurrentTrophiesCount,
                    LeagueProgressSlider, LeagueProgressHandler, GlobalScrobleSlider, GlobalScrobleSliderHandler,
                    LeagueProgressObject, GlobalLeagueProgressObject),
             method(OnClickLeagueProgressionButton, OnClickLeagueIcon))

private:
    engine::Ref<engine::RectTransform> Place;  // the league's part of the row
    engine::Ref<engine::Text> LeagueName, LeagueTrophies, CurrentTrophiesCount;
    engine::Ref<engine::Image> LeagueIcon, AvatarIcon;
    engine::Ref<engine::Slider> LeagueProgressSlider, GlobalScrobleSlider;
    engine::Ref<engine::Object> Plate, LeagueProgressHandler, GlobalScrobleSliderHandler, LeagueProgressObject,
        GlobalLeagueProgressObject;
    const ContentLeagueData* _leagueData = nullptr;
};

// The player's position: avatar and trophies, and a plate with name and region. A tap opens or closes the plate.
class PlayerProgressionPanel final : public engine::Component {
public:
    void ShowPlayerProgression();
    void ShowAnimation();
    void HideAnimation();
    void OnClickAvatar();
    engine::RectTransform* GetRectTransform() const { return Get<engine::RectTransform>(); }

    DESCRIBE(PlayerProgressionPanel, base(Component), fields(Avatar, Region, Trophies, Name, ProgressionAnimator),
             method(ShowAnimation, HideAnimation, OnClickAvatar))

private:
    engine::Ref<engine::Image> Avatar, Region;
    engine::Ref<engine::Text> Trophies, Name;
    engine::Ref<engine::Animator> ProgressionAnimator;
};

}  // namespace game
