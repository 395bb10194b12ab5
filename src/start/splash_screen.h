#pragma once
// The first thing that the player sees while the game loads: a lake, and the name of the game rising over it. The lake
// stays behind the loading screen until the first real screen is ready, and then reveals it.

#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace game {

class SplashScreenLogo final : public engine::Component {
public:
    void Play();
    void OnAnimFinished() { IsFinished = true; }  // called by the animation
    bool IsFinished = false;

private:
    engine::Ref<engine::Animator> LogoAnim;

    DESCRIBE(SplashScreenLogo, base(engine::Component), fields(LogoAnim), method(OnAnimFinished))
};

class LoadingBackground final : public engine::Component {
public:
    // A special background for a certain time, for example a holiday.
    struct TimedBGData {
        engine::Sprite BGSprite;
        std::string AvailableFrom, AvailableUntil;  // dates; local time if they have no zone

        DESCRIBE(TimedBGData, fields(BGSprite, AvailableFrom, AvailableUntil))
    };
    engine::Ref<engine::Image> BGImage;
    engine::Sprite DefaultBG;
    std::vector<TimedBGData> TimeBGDataList;

    engine::Ref<engine::Object> Name;  // the name of the game, shown after the logo's animation

    void SetBackground();  // chooses today's background; the last one if several match
    void Arrive();         // appears out of the dark
    void ShowName(bool show);
    engine::Async<void> Leave();  // disappears, and reveals what is behind it

    DESCRIBE(LoadingBackground, base(engine::Component), fields(BGImage, DefaultBG, TimeBGDataList, Name))
};

class SplashScreen final : public engine::Component {
public:
    engine::Routine PlaySplashVideo();  // ends when the name has been shown
    bool IsPlaying() const { return bool(SplashLogo); }
    void ShowBackground();   // shows the lake and the name without the logo's animation
    void LoadingComplete();  // closes the splash screen when the logo has ended and the next screen is painted

    static bool IsShown();        // covers the game; true until it has disappeared completely
    static bool IsIntroducing();  // the name is appearing: other texts wait until it has ended
    static bool IsWaiting();      // the game is loaded, but the logo still plays, or the next screen isn't painted

private:
    engine::Object* Make(const std::string& path) const;  // null if there is no such template
    void MakeBackground();
    void Show(bool show);
    void Clear();
    engine::Routine ArriveWhenPainted();
    engine::Routine Leave();

    engine::TaskHandle leaving_;
    bool waits_ = false;

    engine::Ref<engine::Canvas> Canvas;
    engine::Ref<engine::Camera> Camera;
    std::string LoadingBackgroundPath, SplashLogoPath;
    engine::Ref<engine::Object> InstantiationContainer;

    engine::Ref<engine::Object> LoadingBackground;
    engine::Ref<game::LoadingBackground> Background;  // the component of LoadingBackground
    engine::Ref<SplashScreenLogo> SplashLogo;

    DESCRIBE(SplashScreen, base(engine::Component),
             fields(Canvas, LoadingBackgroundPath, SplashLogoPath, InstantiationContainer), optional(Camera))
};

}  // namespace game
