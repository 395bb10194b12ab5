#pragma once
// The signs of the trophy road: where a league begins, the row of all leagues above the road, and where the player is.

#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

namespace game {

class ContentLeagueData;

// Here a league begins.
class LeagueBracketPanel final : public engine::Component {
public:
    unsigned LeaguePID = 0;

    void ShowLeague(const ContentLeagueData& league);
    void SetReached(bool reached);
    void SetContentActive(bool active) { Content->SetActive(active); }  // off while it is out of sight
    engine::RectTransform* GetRectTransform() const { return Get<engine::RectTransform>(); }

    DESCRIBE(LeagueBracketPanel, base(Component), fields(Content, LeagueName, Trophies, LeagueImage, Light))

private:
    engine::Ref<engine::Object> Content, Light;
    engine::Ref<engine::Text> LeagueName, Trophies;
    engine::Ref<engine::Image> LeagueImage;
};

// A league in the row above the road, which leads there. While one looks at it, a plate below the row says what it is
// called, how many trophies it goes up to, and how far the player has come in it.
class TrophyRoadPanel final : public engine::Component {
public:
    void SetLeague(const ContentLeagueData& league);
    void Show();
    void ShowScroll(float position);  // of the road: whether that is in this league, and how far
    void Clear() { GetObject()->Destroy(); }
    void OnClickLeagueProgressionButton();  // to the player
    void OnClickLeagueIcon();               // to where it begins

    DESCRIBE(TrophyRoadPanel, base(Component),
             fields(Place, Plate, LeagueName, LeagueTrophies, LeagueIcon, AvatarIcon, CurrentTrophiesCount,
                    LeagueProgressSlider, LeagueProgressHandler, GlobalScrobleSlider, GlobalScrobleSliderHandler,
                    LeagueProgressObject, GlobalLeagueProgressObject),
             method(OnClickLeagueProgressionButton, OnClickLeagueIcon))

private:
    engine::Ref<engine::RectTransform> Place;  // in the row
    engine::Ref<engine::Text> LeagueName, LeagueTrophies, CurrentTrophiesCount;
    engine::Ref<engine::Image> LeagueIcon, AvatarIcon;
    engine::Ref<engine::Slider> LeagueProgressSlider, GlobalScrobleSlider;
    engine::Ref<engine::Object> Plate, LeagueProgressHandler, GlobalScrobleSliderHandler, LeagueProgressObject,
        GlobalLeagueProgressObject;
    const ContentLeagueData* _leagueData = nullptr;
};

// Where the player stands: his face and trophies, and a plate with his name and region that folds away at a tap.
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
