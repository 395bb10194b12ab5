/*
 * Checks how screens that want to open by themselves take turns, and how other flows wait for a
 * quiet moment. Offers are put into a queue and add a line to the story when they are asked to
 * open; the tests let time pass in small steps and compare the lines. After one offer has opened,
 * the next has to wait until the first is reported as finished, and the player must be on the map
 * or the hub. A waiting offer also holds back flows that need an idle game.
 */
#include "frame/auto_open_state_system.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "engine/base/text.h"
#include "frame/action_wait_system.h"
#include "game_test.h"
#include "meta/calendars/login_calendar_system.h"
#include "navigation/state_test.h"
#include "online/clock/standing_clock.h"

namespace {

// The result of AutoOpen tells the queue whether a screen has really opened: after false, it must
// go on to the next offer at once. An exception must not stop the queue either, so Broken throws
// before it can leave a line in the story.
struct Offer : engine::Component, IAutoOpenScreen {
    bool has_something = true;
    bool AutoOpen() override {
        if (Name() == "Broken") throw std::runtime_error("out of order");
        Tell(Name() + (has_something ? " opens" : " has nothing left"));
        return has_something;
    }
};

class AutoOpenStateSystemTest : public StateTest {
protected:
    void SetUp() override {
        StateTest::SetUp();
        EventSystemSingleton::Instance();
        layer = DataLayer::Instance();
        SignIn();
        SetLoaded(true);
        ContentLayer::Instance()->AddTable<ContentFactionData>().IsLoaded = true;
        queue = AutoOpenStateSystem::Instance();
    }
    void SetLoaded(bool loaded) {
        layer->LoadMetaData[typeid(UserData)].Finished = loaded;
        layer->LoadMetaData[typeid(UserCurrencyData)].Finished = loaded;
    }
    static Offer* AddOffer(const char* name) { return Object::Create(name)->Add<Offer>(); }
    // Returns what happens during this many seconds.
    static std::string In(double seconds) {
        // Earlier lines are dropped first, so the result covers just this period. Adding 0.5
        // rounds to the nearest number of steps: 0.4 seconds are 4 steps, even if the product is
        // slightly below 4.
        story.clear();
        for (int frame = 0; frame < int(seconds * 10 + 0.5); ++frame) Step(0.1);
        return std::exchange(story, {});
    }
    static bool IsInputLimited() { return EventSystemSingleton::Instance()->InputLimited; }

    DataLayer* layer = nullptr;
    AutoOpenStateSystem* queue = nullptr;
};

}  // namespace

TEST_F(AutoOpenStateSystemTest, ScreensOpenOneAfterTheOther) {
    Offer *hat = AddOffer("Hat"), *boots = AddOffer("Boots"), *old = AddOffer("Old"), *coat = AddOffer("Coat");
    Offer *broken = AddOffer("Broken"), *gone = AddOffer("Gone");
    old->has_something = false;
    queue->Initialise();
    queue->Add(gone);
    EXPECT_TRUE(queue->IsAnyStateToAutoOpen());
    gone->Destroy();
    EXPECT_FALSE(queue->IsAnyStateToAutoOpen());
    // Hat is added twice but must open once. Old, which has nothing to show, and Broken stand
    // before Coat, to prove that the queue gets past both.
    for (Offer* offer : {hat, boots, hat, old, broken, coat}) queue->Add(offer);
    EXPECT_EQ(In(2), "") << "nothing may open before the player is on the map";

    Change<State::Map>();
    Step();
    EXPECT_TRUE(IsInputLimited());
    // The first screen opens after a pause that ends between 0.4 and 0.6 seconds from here. Input
    // is refused until then, so that the player can't start something else.
    EXPECT_EQ(In(0.4), "");
    EXPECT_EQ(In(0.2), "Hat opens\n");
    EXPECT_FALSE(IsInputLimited());
    EXPECT_EQ(In(2), "");
    EXPECT_TRUE(queue->IsAnyStateToAutoOpen());

    // A report from a screen that isn't the open one must change nothing. The second argument
    // decides what follows: true lets the next offer open during this visit, false leaves it for a
    // later one.
    queue->FinishCurrentOpenedScreen(AddOffer("Stranger"), true);
    EXPECT_EQ(In(2), "");
    queue->FinishCurrentOpenedScreen(hat, true);
    EXPECT_EQ(In(2), "Boots opens\n");
    queue->FinishCurrentOpenedScreen(boots, false);
    EXPECT_EQ(In(2), "") << "the queue must wait for the next visit to the map or the hub";
    Change<State::Hub>();
    EXPECT_EQ(In(2), "Old has nothing left\nCoat opens\n");
    queue->FinishCurrentOpenedScreen(coat, true);
    EXPECT_FALSE(queue->IsAnyStateToAutoOpen());
}

TEST_F(AutoOpenStateSystemTest, ChecksWaitForTheRecords) {
    SetLoaded(false);
    queue->Initialise();
    Change<State::Map>();
    Step();
    EXPECT_TRUE(queue->IsCheckingForAutoOpenStates);
    SetLoaded(true);
    Step();
    Step();
    EXPECT_FALSE(queue->IsCheckingForAutoOpenStates);
}

TEST_F(AutoOpenStateSystemTest, ACalendarOpensOnTheDayItCanBeClaimed) {
    constexpr double kNow = 63'800'000'000;
    engine::TimeZoneOverride zone("UTC");
    const StandingClock clock(kNow);
    const auto define = [](int pid, int days, double interval = 0) {
        auto meta = std::make_shared<LoginCalendarMeta>();
        meta->PID = pid;
        meta->NumberOfDays = days;
        meta->ClaimIntervalOverride = interval;
        LoginCalendarDataTable::Instance()->Groups.TryAdd(engine::ToText(pid), meta);
    };
    define(1, 2), define(2, 7, 60), define(3, 7);
    const auto add = [&](int pid, std::vector<int> claimed, double age) {
        auto calendar = std::make_shared<PlayerActiveCalendarData>();
        calendar->PID = pid;
        calendar->ClaimedDays = std::move(claimed);
        calendar->PreviousClaimTime = kNow - age;
        layer->UserGameData->CalendarData->ActiveCalendars.push_back(calendar);
    };
    const auto target = [&] {
        // Each call repeats the checks from the start, so it sees what the test has changed in the
        // records since the last call.
        queue->Initialise();
        return queue->IsAnyStateToAutoOpen() ? queue->CalendarTarget : -1;
    };
    layer->UserGameData->ccb = 9;
    EXPECT_EQ(target(), -1);
    add(99, {}, 1e6);     // a calendar that no longer exists
    add(1, {1, 2}, 1e6);  // complete
    // Calendar 2 can be claimed every 60 seconds, so 59 seconds after the last claim it is still
    // too early.
    add(2, {1}, 59);
    EXPECT_EQ(target(), -1);
    add(3, {1}, 86400);
    // The target isn't the PID, which is 3: among the three defined calendars, this one has
    // position 2, counted from 0.
    EXPECT_EQ(target(), 2);
    layer->UserGameData->ccb = 8;
    EXPECT_EQ(target(), -1) << "no calendar may open at the beginning of the story";
}

TEST_F(AutoOpenStateSystemTest, FlowsWaitUntilTheGameIsIdleOnTheRightScreen) {
    using enum ActionWaitSystem::Option;
    Change<State::Map>();
    const auto wait = [&](ActionWaitSystem::Option option, const char* name, float delay = 0) {
        queue->Start(ActionWaitSystem::WaitForOption(option, [name] { Tell(name); }, delay));
    };
    story.clear();
    wait(All_Map, "map");
    EXPECT_EQ(story, "map\n") << "the action must run in the same frame";
    wait(ActionWaitSystem::Option(9), "no option");
    wait(All_Hub, "hub");
    wait(All_Any, "any", 1);
    EXPECT_EQ(In(0.9), "");
    EXPECT_TRUE(IsInputLimited());
    EXPECT_EQ(In(0.2), "any\n");
    EXPECT_FALSE(IsInputLimited());

    Offer* passing = AddOffer("Passing");
    // The flow runs on the offer, not on the queue, so it ends together with the offer's object.
    // It has already limited the input by then, and must release it on the way out.
    passing->Start(ActionWaitSystem::WaitForOption(All_Any, [] { Tell("too late"); }, 1));
    EXPECT_TRUE(IsInputLimited());
    passing->GetObject()->Destroy();
    EXPECT_EQ(In(2), "");
    EXPECT_FALSE(IsInputLimited()) << "stopping the task must allow input again";

    Offer* offer = AddOffer("Hat");
    queue->Add(offer);
    // The waiting offer holds back the first of these flows but not the second, which runs at
    // once. Removing the offer is enough to let the first one go.
    wait(All_Any, "after the hat");
    wait(ForAutoOpen, "meanwhile");
    EXPECT_EQ(story, "meanwhile\n");
    EXPECT_EQ(In(1), "");
    queue->Remove(offer);
    EXPECT_EQ(In(0.1), "after the hat\n");
    // The flow for the hub has been waiting since the beginning of the test, and must have
    // survived everything in between.
    EXPECT_NE(Change<State::Hub>().find("hub\n"), std::string::npos);
}
