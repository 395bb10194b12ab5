// Films are ready when they are offered, tell how they went, and follow one another.
#include "shop/ads.h"

#include "content/types/states.h"
#include "engine/anim/animated.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "navigation/state_manager.h"
#include "services/ads.h"
#include "services/trouble.h"

namespace game {
namespace {

class Screen final : public engine::Component, public IAdListener {
public:
    std::vector<std::string> heard;
    void OnAdLoaded() override { heard.emplace_back("loaded"); }
    void OnAdLoadFailed(const std::string&) override { heard.emplace_back("not loaded"); }
    void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) override {
        heard.emplace_back(result == AdFinishedResult::Finished  ? "finished"
                           : result == AdFinishedResult::Skipped ? "skipped"
                                                                 : "failed");
    }
};

using AdsTest = GameTest;
constexpr auto kPlace = AdPlacementID::DailyGacha;

TEST_F(AdsTest, WhoOffersAFilmHearsHowItWent) {
    SignIn();
    Ads& ads = *Ads::Instance();
    auto* screen = engine::Object::Create("Screen")->Add<Screen>();
    ads.ShowAd(kPlace);  // none is there: nothing happens
    ads.Initialise();
    ASSERT_TRUE(Run([&] { return ads.IsReady(kPlace); }));
    EXPECT_FALSE(ads.IsReady(AdPlacementID::DailyShopItem));

    ads.RegisterAdListener(screen, kPlace);
    ads.ShowAd(kPlace);
    EXPECT_EQ(ads.GetAdStatus(kPlace), AdStatus::Showing);
    ASSERT_TRUE(Run([&] { return ads.IsReady(kPlace); })) << "the next one follows";
    {
        const services::Trouble trouble(services::Ads::Instance(), {.player_cancels = true});
        ads.ShowAd(kPlace);
        ASSERT_TRUE(Run([&] { return ads.IsReady(kPlace); }));
    }
    EXPECT_EQ(screen->heard, (std::vector<std::string>{"loaded", "finished", "loaded", "skipped", "loaded"}));

    screen->GetObject()->Destroy();
    ads.ShowAd(kPlace);
    ASSERT_TRUE(Run([&] { return ads.GetAdStatus(kPlace) == AdStatus::Finished; })) << "nobody waits for another";
}

TEST_F(AdsTest, WhoLeavesTheFilmHasNotSeenIt) {
    StartGame();
    auto* screen = engine::Object::Create("Screen")->Add<Screen>();
    ASSERT_TRUE(Run([] { return Ads::Instance()->IsReady(kPlace); }));
    Ads::Instance()->RegisterAdListener(screen, kPlace);
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Ads::Instance()->ShowAd(kPlace);
    ASSERT_TRUE(Run([] { return engine::Object::Find("ShortFilm"); }));
    EXPECT_FALSE(engine::Finger::Tap("Level")) << "it covers the screen";
    EXPECT_FALSE(engine::Finger::Tap("LeaveFilm")) << "a second tap on what led here doesn't leave it";
    Press("LeaveFilm");
    ASSERT_TRUE(Run([&] { return screen->heard.size() > 1; }));
    EXPECT_EQ(screen->heard[1], "skipped");
    EXPECT_EQ(engine::Object::Find("ShortFilm"), nullptr);
}

// On the screen below nobody would hear that the film is over, and no other one would follow.
TEST_F(AdsTest, EscapeNeverLeavesTheScreenBelowTheFilm) {
    StartGame();
    Open<State::DailyLogin>();
    ASSERT_TRUE(Run([] { return Ads::Instance()->IsReady(AdPlacementID::DailySpin); }));
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Ads::Instance()->ShowAd(AdPlacementID::DailySpin);
    ASSERT_TRUE(Run([] { return engine::Object::Find("ShortFilm"); }));
    const auto escape = [] {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        engine::Loop::RunFrames(3);
        EXPECT_TRUE(StateManager::IsState<State::DailyLogin>() && !StateManager::IsChangingState());
        return !engine::Object::Find("ShortFilm");
    };
    EXPECT_FALSE(escape()) << "nobody has told him yet that he would leave without the reward";
    ASSERT_TRUE(Run([] { return engine::Object::Find("LeaveFilm"); }));
    EXPECT_TRUE(escape());
    EXPECT_TRUE(Run([] { return Ads::Instance()->IsReady(AdPlacementID::DailySpin); })) << "the next one follows";
}

}  // namespace
}  // namespace game
