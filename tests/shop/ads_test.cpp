// Advertisements are loaded before they are offered, and report how they ended.
#include "shop/ads.h"

#include "content/types/states.h"
#include "engine/anim/animated.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "navigation/state_manager.h"
#include "services/ads.h"
#include "services/injected_fault.h"

namespace game {
namespace {

// Keeps every callback as a word, in the order it came, so that a test can compare the whole
// history at once and would notice one call too many as well as a missing one.
class Screen final : public engine::Component, public IAdListener {
public:
    std::vector<std::string> heard;
    void OnAdLoaded() override { heard.emplace_back("loaded"); }
    void OnAdLoadFailed(const std::string&) override { heard.emplace_back("not loaded"); }
    // A result that is neither Finished nor Skipped is recorded as "failed"; the error message
    // isn't kept.
    void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) override {
        heard.emplace_back(result == AdFinishedResult::Finished  ? "finished"
                           : result == AdFinishedResult::Skipped ? "skipped"
                                                                 : "failed");
    }
};

using AdsTest = GameTest;
constexpr auto kPlace = AdPlacementID::DailyGacha;

TEST_F(AdsTest, TheListenerIsToldHowAnAdEnded) {
    SignIn();
    Ads& ads = *Ads::Instance();
    auto* screen = engine::Object::Create("Screen")->Add<Screen>();
    ads.ShowAd(kPlace);  // no-op: no film is loaded yet
    ads.Initialise();
    ASSERT_TRUE(RunUntil([&] { return ads.IsReady(kPlace); }));
    EXPECT_FALSE(ads.IsReady(AdPlacementID::DailyShopItem));

    // The ad was ready before this registration, yet the history below begins with "loaded": a
    // listener that comes late must still be told.
    ads.RegisterAdListener(screen, kPlace);
    ads.ShowAd(kPlace);
    EXPECT_EQ(ads.GetAdStatus(kPlace), AdStatus::Showing);
    ASSERT_TRUE(RunUntil([&] { return ads.IsReady(kPlace); })) << "the next ad must be loaded by itself";
    {
        // The fault ends with this block, so that the ad shown after it can run to its end again.
        // The next ad must be ready before the block is left.
        const services::InjectedFault trouble(services::Ads::Instance(), {.player_cancels = true});
        ads.ShowAd(kPlace);
        ASSERT_TRUE(RunUntil([&] { return ads.IsReady(kPlace); }));
    }
    // The first ad gives "finished" and then "loaded" for its successor, and the cancelled one
    // gives "skipped" and "loaded".
    EXPECT_EQ(screen->heard, (std::vector<std::string>{"loaded", "finished", "loaded", "skipped", "loaded"}));

    screen->GetObject()->Destroy();
    // The listener went away with its object and was never unregistered by hand. As no new ad is
    // loaded, the status can stay at Finished.
    ads.ShowAd(kPlace);
    ASSERT_TRUE(RunUntil([&] { return ads.GetAdStatus(kPlace) == AdStatus::Finished; }))
        << "without a listener, no other ad may be loaded";
}

TEST_F(AdsTest, AnAdThatThePlayerClosesCountsAsSkipped) {
    StartGame();
    auto* screen = engine::Object::Create("Screen")->Add<Screen>();
    ASSERT_TRUE(RunUntil([] { return Ads::Instance()->IsReady(kPlace); }));
    Ads::Instance()->RegisterAdListener(screen, kPlace);
    // The film mustn't be hurried, or it could be over before the taps below.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Ads::Instance()->ShowAd(kPlace);
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("ShortFilm"); }));
    EXPECT_FALSE(engine::Finger::Tap("Level")) << "the ad must cover the screen";
    EXPECT_FALSE(engine::Finger::Tap("LeaveFilm")) << "the second half of a double tap must not close the ad";
    Press("LeaveFilm");
    // Entry 0 is the "loaded" from the registration, so a second entry means that the end of the
    // ad was reported.
    ASSERT_TRUE(RunUntil([&] { return screen->heard.size() > 1; }));
    EXPECT_EQ(screen->heard[1], "skipped");
    EXPECT_EQ(engine::Object::Find("ShortFilm"), nullptr);
}

// Otherwise the listener on that screen would miss the end of the film, and no other film would be loaded.
TEST_F(AdsTest, EscapeNeverLeavesTheScreenBelowTheAd) {
    StartGame();
    Open<State::DailyLogin>();
    ASSERT_TRUE(RunUntil([] { return Ads::Instance()->IsReady(AdPlacementID::DailySpin); }));
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Ads::Instance()->ShowAd(AdPlacementID::DailySpin);
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("ShortFilm"); }));
    // Returns whether the film is gone after the key. Three frames give the screen below time to
    // react wrongly, which the check on the state would show.
    const auto escape = [] {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        engine::Loop::RunFrames(3);
        EXPECT_TRUE(StateManager::IsState<State::DailyLogin>() && !StateManager::IsChangingState());
        return !engine::Object::Find("ShortFilm");
    };
    EXPECT_FALSE(escape()) << "the player hasn't been warned yet that this costs the reward";
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("LeaveFilm"); }));
    EXPECT_TRUE(escape());
    EXPECT_TRUE(RunUntil([] { return Ads::Instance()->IsReady(AdPlacementID::DailySpin); }))
        << "the next ad must be loaded by itself";
}

}  // namespace
}  // namespace game
