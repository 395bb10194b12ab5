// The daily wheel, and the greeting after a long absence.
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "core/input_gate.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/messages/rewards.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "devtools/background_work.h"
#include "engine/anim/animated.h"
#include "engine/base/contains.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view.h"
#include "game_test.h"
#include "meta/calendars/daily_bonus.h"
#include "meta/calendars/daily_bonus_system.h"
#include "meta/calendars/welcome_back_system.h"
#include "notify/ig_notification_system.h"
#include "services/ads.h"
#include "services/backend.h"
#include "services/injected_fault.h"
#include "shop/ads.h"

namespace game {

class WheelTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The player is replaced before any test here calls StartGame, so the game loads with the
        // experienced one.
        player = TestPlayer::Experienced();
    }
};

// Records the server's replies, and passes them on to DailyBonusSystem.
class Gains final : public ListenerHandlerComponent<IMessageHandler<MDailyBonus, MsgSender::Server>> {
public:
    // Grows by one for each reply, so its size tells a test how many spins the server has
    // answered.
    std::vector<MDailyBonus::SMsg> Replies;

private:
    // Lends the registration to DailyBonusSystem for one Send and then takes it back. Without the
    // first Register the message would come straight back to this handler; without the second, the
    // next reply would go unrecorded.
    engine::Routine Handle(MDailyBonus::SMsg reply) override {
        // The copy has to be made here, since the reply is moved away two lines below.
        Replies.push_back(reply);
        IMessageHandler<MDailyBonus, MsgSender::Server>::Register(DailyBonusSystem::Instance());
        Dispatcher::Send(std::move(reply));
        IMessageHandler<MDailyBonus, MsgSender::Server>::Register(this);
        co_return;
    }
};

// Follows CanPlayDailyBonus through its values: Ad after the free turn, False after a finished ad,
// and True again when a new day begins.
TEST_F(WheelTest, TurnsOnceForFreeAndOnceForAnAd) {
    StartGame();
    LandingView::Instance()->ShowPopup();
    RunUntilCalm();
    EXPECT_EQ(TextOf("ToWheel"), Localise("LOC_DAILY_BONUS_PANEL_TITLE"));
    Press("ToWheel");
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::DailyLogin>() && !StateManager::IsChangingState(); }));
    DailyBonusSystem& wheel = *DailyBonusSystem::Instance();
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    ASSERT_EQ(wheel.Wheel.Tokens.size(), 3u);
    // The buttons count from 1 and Chosen counts from 0, so "2" picks Tokens[1]. The chosen token
    // must then also lead the list of prizes.
    Press("2");
    EXPECT_EQ(wheel.Chosen, 1u);
    EXPECT_EQ(wheel.Wheel.Prizes[0].ObjectId, wheel.Wheel.Tokens[1].ObjectId);
    TakePicture("wheel_ready");
    // Raised by hand, so that the check after the spin shows that spinning takes it away.
    IGNotificationSystem::Instance()->Notify(IGNType::DailyBonusAvailable);
    Press("Spin");
    wheel.Spin();  // must be ignored while the wheel turns
    engine::Loop::RunFrames(100);
    TakePicture("wheel_turns");
    ASSERT_TRUE(RunUntil([&] { return purse.CanPlayDailyBonus() == DailyBonusCanPlayResult::Ad; }));
    ASSERT_TRUE(RunUntil([] {
        const engine::Object* again = engine::Object::Find("Again");
        return again && again->ActiveInHierarchy();
    }));
    RunUntilCalm();
    TakePicture("wheel_stands");
    EXPECT_FALSE(IGNotificationSystem::Instance()->IsNotificationActive(IGNType::DailyBonusAvailable));
    const auto is_ready = [] { return Ads::Instance()->IsReady(AdPlacementID::DailySpin); };
    {
        // The fault lasts until the end of this block. The "Again" pressed after the block
        // therefore gets an ad that plays to its end.
        const services::InjectedFault trouble(services::Ads::Instance(), {.player_cancels = true});
        Press("Again");
        ASSERT_TRUE(RunUntil(is_ready));
        // Leaves time for a wrongly granted turn to show up; checked at once, the value might not
        // have changed yet.
        engine::Loop::RunFrames(60);
        EXPECT_EQ(purse.CanPlayDailyBonus(), DailyBonusCanPlayResult::Ad)
            << "an ad that was left before its end must not count";
    }
    Press("Again");
    ASSERT_TRUE(RunUntil([&] { return purse.CanPlayDailyBonus() == DailyBonusCanPlayResult::False; }));
    ASSERT_TRUE(RunUntil([&] { return !engine::Object::Find("Again"); }));
    RunUntilCalm();
    TakePicture("wheel_rests");
    engine::Text& rests = wheel.ContentComponent->GetObject()->Part<engine::Text>("Content/Next");
    // Emptied by hand, so whatever text appears afterwards must have been written by the countdown
    // and can't be left over.
    rests.SetContent("");
    EXPECT_TRUE(RunUntil([&] { return !rests.Content().empty(); })) << "the countdown must go on";

    // The next day begins while the wheel is on screen.
    const int seed = wheel.Seed;
    // A changed Seed is the sign that the wheel has taken up the new day, so it is remembered
    // before the clock moves.
    AdvanceTo(engine::DateTime::FromSeconds(TimerManager::StartOfDay()).AddDays(1));
    ASSERT_TRUE(RunUntil([&] { return wheel.Seed != seed; }));
    EXPECT_EQ(purse.CanPlayDailyBonus(), DailyBonusCanPlayResult::True);

    // Another day begins while the wheel is turning, so the animation must not be sped up here.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const int turned = wheel.Seed;
    // A day has 86400 seconds, so this is three seconds before its end, and the spin started next
    // runs into the new day.
    AdvanceTo(engine::DateTime::FromSeconds(TimerManager::StartOfDay() + 86400 - 3));
    Press("Spin");
    EXPECT_TRUE(RunUntil([&] { return wheel.Seed != turned; })) << "the prizes of the new day must appear";
}

TEST_F(WheelTest, NewTokensAreCountedAtOnce) {
    StartGame();
    Open<State::DailyLogin>();
    Press("2");
    // The separator in front and the slash behind make the whole number count: looking for "7"
    // alone would also find it in "17/".
    const auto has = [](const std::string& tokens) { return engine::Contains(TextsIn("Votes"), " | " + tokens + "/"); };

    // Messages open on top of the wheel, and may contain tokens.
    DataLayer::Instance()->PendingRewards.Add("present", std::make_shared<PendingRewardsData>());
    // Each token on the wheel gets 7, so afterwards no counter may still read 0. One that does was
    // not refreshed.
    for (const RewardData& token : DailyBonusSystem::Instance()->Wheel.Tokens)
        RewardReceiver::ApplyReward(
            {.RewardType = ZXObjectType::MonsterToken, .Quantity = 7, .ObjectId = token.ObjectId});
    RemoveFromStash({"present"});
    EXPECT_TRUE(has("7") && !has("0")) << TextsIn("Votes");
    EXPECT_EQ(DailyBonusSystem::Instance()->Chosen, 1u) << "the player's choice must stay";

    // Tokens[1] is the one picked with "2" above. It has 7 already and the reply pays 5, hence the
    // 12 expected below.
    RewardData prize = DailyBonusSystem::Instance()->Wheel.Tokens[1];
    prize.Quantity = 5;
    // The reply has to be prepared before the press that asks for it.
    ReplyWith(MDailyBonus::SMsg{.Rewards = {prize}});
    Press("Spin");
    EXPECT_TRUE(RunUntil([&] { return has("12"); })) << TextsIn("Votes");
}

// A recharge tells the game how many keys there are in total. This includes the keys that the wheel has just paid.
TEST_F(WheelTest, KeysThatRechargeDuringTheSpinDontCountThePrizeTwice) {
    StartGame();
    Open<State::DailyLogin>();
    const DataLayer& records = *DataLayer::Instance();
    // Read before the spin, as both the prize and the recharge are measured against it. With 5
    // keys, the prize makes 7 and the recharge reports 7; adding the prize again would give 9.
    const int keys = records.UserKeyData->keys;
    ReplyWith(MDailyBonus::SMsg{.LastDailyBonusTime = TimerManager::GetTime(),
                                .Rewards = {{.RewardType = ZXObjectType::Key, .Quantity = 2}}});
    Press("Spin");
    ASSERT_TRUE(RunUntil([&] { return records.UserCurrencyData->CanPlayDailyBonus() == DailyBonusCanPlayResult::Ad; }));
    // Sent as soon as the purse shows that the free turn is used, without waiting for the wheel to
    // come to rest.
    Dispatcher::Send(MKeyRecharge::SMsg{.RechargeOK = true, .Keys = keys + 2});
    RunUntilCalm();
    EXPECT_EQ(records.UserKeyData->keys, keys + 2);
}

TEST_F(WheelTest, AnAdOverMidnightKeepsTheFreeTurnOfTheNewDay) {
    // Static, so that the lambdas can read it without a capture. It keeps its value between runs
    // in one process, which is why it is reset on the next line.
    static bool is_over;
    is_over = false;
    StartGame();
    // The ad stays open until the test sets is_over, so the test decides on which day it ends.
    services::backend::SetAdContent([]() -> engine::Async<bool> {
        co_await engine::Until([] { return is_over; });
        co_return true;
    });
    Open<State::DailyLogin>();
    Press("Spin");
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("Again")); }));
    Press("Again");
    // Five seconds into the next day in UTC, with the ad still open. The turn it earns was asked
    // for on the old day and must not use up the free one of the new day.
    IdleUntil(TimerManager::UtcNow().Date().AddDays(1) + engine::TimeSpan::FromSeconds(5));
    is_over = true;
    engine::Loop::RunFrames(120);
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->CanPlayDailyBonus(), DailyBonusCanPlayResult::True);
    EXPECT_TRUE(engine::Finger::CanTap(engine::Object::Find("Spin")));
}

TEST_F(WheelTest, ATapSkipsTheSpinAndTheNextTapCounts) {
    StartGame();
    Open<State::DailyLogin>();
    // At full speed-up the spin could be over within the 15 frames below, and there would be
    // nothing left to skip.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Press("Spin");
    // The server has answered by now, so the checks below fail only if the screen shows the result
    // too early.
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    engine::Loop::RunFrames(15);
    EXPECT_FALSE(engine::Object::Find("Again")) << "the wheel is still turning";
    EXPECT_FALSE(engine::Object::Find("Gems")) << "the counters would reveal the prize";
    ASSERT_TRUE(engine::Finger::Tap("1"));
    engine::Loop::RunFrames(5);
    EXPECT_TRUE(engine::Finger::CanTap(engine::Object::Find("Again")));
    EXPECT_TRUE(engine::Object::Find("Gems"));
    // The buttons being visible is not enough: the input gate must be open again as well, or the
    // next tap would be lost.
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Back"));
}

TEST_F(WheelTest, ADoubleClickDoesntSkipTheSpin) {
    StartGame();
    Open<State::DailyLogin>();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    engine::Loop::RunFrames(90);           // a button that has just appeared refuses taps
    engine::Input::double_tap_time = 0.7;  // the wheel begins to turn a moment after the first click
    // Clicks wherever the pointer is and looks for no button, because "Spin" has already gone when
    // this is used.
    const auto click = [] {
        const engine::Vec2 place = engine::Input::PointerPosition();
        engine::Input::Press(place);
        engine::Input::Release(place);
    };
    EXPECT_TRUE(engine::Finger::Tap("Spin"));
    ASSERT_TRUE(RunUntil([] { return !engine::Object::Find("Spin"); }));
    engine::Loop::RunFrames(5);
    // Comes soon after the tap on "Spin" and so counts as the second half of a double click, which
    // must leave the wheel turning. The click after it is a new one and has to end the spin.
    click();
    engine::Loop::RunFrames(15);
    EXPECT_FALSE(engine::Object::Find("Again")) << "the wheel is still turning";
    click();
    engine::Loop::RunFrames(5);
    EXPECT_TRUE(engine::Object::Find("Again")) << "another click must skip the spin";
    // This setting is shared by the whole program, so later tests would otherwise inherit the long
    // interval.
    engine::Input::double_tap_time = 0;
}

TEST_F(WheelTest, GivesAPrizeOnEachDayOfTheWeek) {
    StartGame();
    Open<State::DailyLogin>();
    const Gains& gains = *engine::Object::Create("Gains")->Add<Gains>();  // registered last, so it gets the replies
    // Seven days in a row cover every day of the week, whichever day the test starts on.
    for (size_t day = 1; day <= 7; ++day) {
        // The wheel is left before the day changes, so each round opens its screen afresh.
        Open<State::Map>();
        AdvanceTo(engine::DateTime::FromSeconds(TimerManager::StartOfDay()).AddDays(1));
        Open<State::DailyLogin>();
        Press("Spin");
        // The size must equal the day exactly: each spin adds one reply, and a second one would
        // make a later round fail.
        ASSERT_TRUE(RunUntil([&] { return gains.Replies.size() == day; }));
        EXPECT_FALSE(gains.Replies.back().Rewards.empty())
            << "on day " << int(TimerManager::UtcNow().DayOfWeek()) << " of the week";
    }
}

TEST_F(WheelTest, PlayerIsGreetedOnceAfterAWeekAway) {
    StartGame();
    WelcomeBackSystem& greeting = *WelcomeBackSystem::Instance();
    EXPECT_FALSE(greeting.DoWelecome());
    UserData& user = *DataLayer::Instance()->UserGameData;
    // The two launches are 604799 seconds apart, one short of a week, so no greeting is due. The
    // next pair is 604800 apart, which is just enough.
    user.LaunchTimes = std::vector<double>{1000, 1000 + 7 * 86400.0 - 1};
    EXPECT_FALSE(greeting.DoWelecome());
    user.LaunchTimes = std::vector<double>{1000, 1000 + 7 * 86400.0};
    ASSERT_TRUE(greeting.DoWelecome());
    // Read before the greeting opens, because opening it leads to the payment of 20 gems.
    const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
    EXPECT_TRUE(greeting.AutoOpen());
    ASSERT_TRUE(RunUntil([&] { return !greeting.DoWelecome(); }));
    RunUntilCalm();
    TakePicture("welcome_back");
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, gems + 20);
    // Once the present is paid, a second attempt to open must be refused.
    EXPECT_FALSE(greeting.AutoOpen());
    greeting.Close();
}

TEST_F(WheelTest, GreetingDependsOnDaysPlayedNotOnStarts) {
    const auto is_due = [] { return WelcomeBackSystem::Instance()->DoWelecome(); };
    StartGame();
    const engine::DateTime later = TimerManager::UtcNow().AddDays(8);
    // Eight days pass with the game left running. That alone makes no greeting due; it becomes due
    // only after the key press below.
    IdleUntil(later);
    EXPECT_FALSE(is_due());
    engine::Input::KeyDown(engine::Input::Key::Escape);
    EXPECT_TRUE(RunUntil(is_due));
    SetClockByFrames(later);
    Reload();
    ASSERT_TRUE(is_due()) << "the game was restarted before the present was given";
    EXPECT_TRUE(WelcomeBackSystem::Instance()->AutoOpen());
    EXPECT_TRUE(RunUntil([&] { return !is_due(); }));
    // The first reload must keep the greeting that is due, and this one must keep the fact that it
    // was given.
    Reload();
    EXPECT_FALSE(is_due());
    ExpectServerInSync();
}

TEST_F(WheelTest, PlayerIsGreetedAfterEachAbsenceIfTheGameWasLeftOpen) {
    StartGame();
    // The second round shows that one greeting doesn't use up those for later absences.
    for (int time = 0; time < 2; ++time) {
        Open<State::MonsterCollection>();
        // The start of the day is read again in each round, so the second absence is counted from
        // the new date.
        IdleUntil(engine::DateTime::FromSeconds(TimerManager::StartOfDay()).AddDays(8));
        // Read anew in each round, as every absence has to bring its own 20 gems.
        const int gems = DataLayer::Instance()->UserCurrencyData->HardCurrency;
        engine::Input::KeyDown(engine::Input::Key::Escape);  // leads to the town
        EXPECT_TRUE(RunUntil([&] { return DataLayer::Instance()->UserCurrencyData->HardCurrency == gems + 20; }))
            << time;
        RunUntilCalm();
        // The greeting has to be closed before the login calendar can finish opening, and only
        // then are client and server compared.
        WelcomeBackSystem::Instance()->Close();
        RunUntilCalm();
        ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }))
            << "the login calendar must finish opening";
        ExpectServerInSync();
    }
}

}  // namespace game
