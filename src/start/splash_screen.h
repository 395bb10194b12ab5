#pragma once
// What the player sees first: the lake, and the name of the game rising over it, while the game loads. The lake stays
// behind the loading screen until the first real screen is there, and lets that come through.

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
    // Another picture for some days of the year.
    struct TimedBGData {
        engine::Sprite BGSprite;
        std::string AvailableFrom, AvailableUntil;  // dates; without a zone they are local

        DESCRIBE(TimedBGData, fields(BGSprite, AvailableFrom, AvailableUntil))
    };
    engine::Ref<engine::Image> BGImage;
    engine::Sprite DefaultBG;
    std::vector<TimedBGData> TimeBGDataList;

    engine::Ref<engine::Object> Name;  // of the game, as it stands there when the logo has gone

    void SetBackground();  // that of today; of several the last one
    void Arrive();         // out of the dark
    void ShowName(bool show);
    engine::Async<void> Leave();  // gives way to what is behind it

    DESCRIBE(LoadingBackground, base(engine::Component), fields(BGImage, DefaultBG, TimeBGDataList, Name))
};

class SplashScreen final : public engine::Component {
public:
    engine::Routine PlaySplashVideo();  // over when the name has been read
    bool IsPlaying() const { return bool(SplashLogo); }
    void ShowBackground();   // the lake and the name, at rest
    void LoadingComplete();  // all of it goes, as soon as the name has been read

    static bool IsShown();        // nothing behind it can be seen or touched yet
    static bool IsIntroducing();  // the name is just coming: whatever else wants to be read waits for it
    static bool IsWaiting();      // the game is there, but what shows next is still being painted

private:
    engine::Object* Make(const std::string& path) const;  // null when there is no such template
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
    engine::Ref<game::LoadingBackground> Background;  // of that object
    engine::Ref<SplashScreenLogo> SplashLogo;

    DESCRIBE(SplashScreen, base(engine::Component),
             fields(Canvas, Camera, LoadingBackgroundPath, SplashLogoPath, InstantiationContainer))
};

}  // namespace game
