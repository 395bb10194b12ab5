// The player's login calendars: each day has a reward, and no change of the clock takes one away.

#include "content/catalogue/events.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_currency_data.h"
#include "devtools/background_work.h"
#include "engine/platform/http.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "frame/auto_open_state_system.h"
#include "game_test.h"
#include "meta/calendars/login_calendar_nav_icon.h"
#include "meta/calendars/login_calendar_system.h"
#include "meta/events/seasonal_event_system.h"
#include "meta/quests/quest.h"
#include "notify/message_system.h"
#include "notify/push_notification_popup.h"
#include "notify/push_notification_system.h"

namespace game {

using engine::DateTime;

// Moves the game's clock through days, months and time zones and checks which calendar is active
// and how many of its days can be claimed. Begin() sets the player's progress and the clock before
// the game starts, and leaves the player on the map. From there a test moves time with
// AdvanceTo(), or with Visit() where the map has to look for new calendars, and then calls
// Claim(). Claims are counted in the active calendar's data, which is gone once the calendar ends.
// Dates are UTC, also in the tests that set another time zone.
class SheetsTest : public GameTest {
protected:
    const engine::TimeZoneOverride zone{"UTC"};  // days begin at midnight in the player's time zone

    void Begin(int battle, DateTime day) {
        player = TestPlayer::Experienced();
        player.user->ccb = battle;
        player.user->CalendarData->CompletedCalendars = {};
        SetClockByFrames(day);
        StartGame();
        Open<State::Map>();
        RunUntilCalm();
    }
    static LoginCalendarSystem& Sheets() { return *LoginCalendarSystem::Instance(); }
    // Lets the time pass on another screen, and then opens the map, which checks for new calendars.
    static void Visit(DateTime time) {
        Open<State::MonsterCollection>();
        AdvanceTo(time);
        Open<State::Map>();
        RunUntilCalm();
    }
    static int Active() {
        // The count is checked without ending the test, and 0 stands for no calendar. Where a
        // promotion may run beside the monthly calendar, the test passes the PID itself.
        const std::vector<int> pids = Sheets().ActiveCalendarPIDs();
        EXPECT_EQ(pids.size(), 1u);
        return pids.empty() ? 0 : pids[0];
    }
    // Gives 0 for a calendar that isn't active as well as for one without claims, which is why
    // Claim() also looks at whether the calendar still exists.
    static size_t Claimed(int pid) {
        const auto sheet = Sheets().GetActiveCalendarData(pid);
        return sheet ? sheet->ClaimedDays.size() : 0;
    }
    // Returns whether a day of this active calendar was claimed.
    static bool Claim(int pid) {
        const size_t before = Claimed(pid);
        Sheets().SelectedActiveCalendar = pid;
        Sheets().UpdateClaims();
        Sheets().UpdateClaims();  // the second tap must not claim another day
        RunUntilCalm();
        EXPECT_LE(Claimed(pid), before + 1);
        // Claiming the last day ends the calendar. Then Claimed() falls from 23 to 0 for one of 24
        // days, and the missing data counts as the claim. An inactive PID would give true here
        // too, so pass an active one.
        return Claimed(pid) == before + 1 || !Sheets().GetActiveCalendarData(pid);
    }
};

TEST_F(SheetsTest, NewPlayersFirstGetACalendarOfTheirOwn) {
    Begin(5, DateTime::From(2027, 1, 9, 20));
    EXPECT_EQ(Active(), 1);
    DataLayer::Instance()->UserGameData->ccb = 4;
    EXPECT_FALSE(Sheets().IsUnlocked()) << "calendars must not open one battle earlier";
    DataLayer::Instance()->UserGameData->ccb = 5;
    EXPECT_TRUE(Claim(1)) << "the first day can be claimed at once";
    EXPECT_FALSE(Claim(1));
    PushNotificationSystem::Instance()->SetNotificationAllowStatus(false);
    // Claims the days before the 14th. The 14th gives a creature, which the player sees hatch below.
    for (int day = 10; day < 22; ++day) {
        // Twelve claims, from the 10th to the 21st, follow the one of the 9th. That makes 13, so
        // the calendar's 14th day falls on 22 January.
        AdvanceTo(DateTime::From(2027, 1, day, 20));
        ASSERT_TRUE(Claim(1));
        // The question comes with the third claim, and it must be answered before the loop goes
        // on.
        if (day != 11) continue;
        EXPECT_TRUE(RunUntil([] { return PushNotificationPopup::IsOpen(); }))
            << "the game must ask whether the player wants reminders";
        Press("Later");
    }
    Visit(DateTime::From(2027, 1, 22, 20));
    Open<State::Hub>();
    RunUntilCalm();
    TakePicture("hub");
    Press("SheetIcon");
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::LoginCalendar>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    TakePicture("candle");
    Press("Open");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    ASSERT_TRUE(RunUntil([] {
        // Taps whenever the condition is checked, so the test needn't know when the button appears
        // or how often it has to be tapped.
        engine::Finger::Tap("Onwards");
        return !StateManager::IsState<State::Hatch>() && !StateManager::IsChangingState();
    }));
    EXPECT_TRUE(StateManager::IsState<State::LoginCalendar>()) << "the player must return to the calendar";
    RunUntilCalm();
    TakePicture("candle_later");
    EXPECT_EQ(Claimed(1), 14u);

    // The last day ends the calendar. When the player returns to it after the hatching, all its windows are lit.
    for (int day = 23; day < 36; ++day) {
        // AddDays() carries the count into February: day 32 is the 1st and day 35 the 4th. These
        // 13 claims bring the total from 14 to 27, which leaves the last day for the tap after
        // midnight below.
        AdvanceTo(DateTime::From(2027, 1, 1, 20).AddDays(day - 1));
        ASSERT_TRUE(Claim(1));
    }
    Visit(DateTime::From(2027, 2, 4, 21));
    Press("SheetIcon");
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::LoginCalendar>() && !StateManager::IsChangingState(); }));
    AdvanceTo(DateTime::From(2027, 2, 5));  // midnight comes while the calendar is open
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("Open")); }));
    Press("Open");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hatch>(); }));
    ASSERT_TRUE(RunUntil([] {
        engine::Finger::Tap("Onwards");
        return !StateManager::IsState<State::Hatch>() && !StateManager::IsChangingState();
    }));
    RunUntilCalm();
    TakePicture("candle_last");
    EXPECT_TRUE(StateManager::IsState<State::LoginCalendar>());
}

TEST_F(SheetsTest, EachDayCanBeClaimedFromMidnightLocalTime) {
    const engine::TimeZoneOverride zone("America/New_York");
    Begin(80, DateTime::From(2027, 3, 13, 12));  // the clocks go forward in the night
    const int sheet = Active();
    EXPECT_TRUE(Claim(sheet));
    // Times are UTC. Midnight in New York is 5:00 before the change and 4:00 after it, so the 14th
    // lasts 23 hours there. The pairs lie a minute before and a second after these moments. A day
    // reckoned as 24 hours would open the 15th an hour late.
    for (const auto& [time, opens] : {std::pair(DateTime::From(2027, 3, 14, 4, 59), false),
                                      {DateTime::From(2027, 3, 14, 5, 0, 1), true},
                                      {DateTime::From(2027, 3, 15, 3, 59), false},
                                      {DateTime::From(2027, 3, 15, 4, 0, 1), true},
                                      {DateTime::From(2027, 3, 25, 20), true},  // missed days aren't lost
                                      {DateTime::From(2027, 3, 25, 21), false}}) {
        AdvanceTo(time);
        EXPECT_EQ(Claim(sheet), opens) << engine::FormatDate(time, "yyyy-MM-dd HH:mm");
    }
    // The claim on the 13th and the three that open make 4. The long absence gives one claim, not
    // one for each day.
    EXPECT_EQ(Claimed(sheet), 4u);
}

TEST_F(SheetsTest, CalendarOpensOnANewDayOnceThePlayerIsIdle) {
    Begin(80, DateTime::From(2027, 5, 3, 12));
    const int sheet = Active();
    EXPECT_TRUE(Claim(sheet));
    AdvanceTo(DateTime::From(2027, 5, 4, 0, 1));
    // 40 x 60 = 2400 frames pass. The position changes between x = 100 and x = 101, so that each
    // call is a real movement.
    for (int i = 0; i < 40; ++i) {  // the pointer moves, so the player isn't idle
        engine::Input::Move({100 + float(i % 2), 300});
        engine::Loop::RunFrames(60);
    }
    EXPECT_TRUE(StateManager::IsState<State::Map>());
    MessageSystem::Instance()->Show();
    // The same 2400 frames without any input. Now the open messages are what holds the calendar
    // back, until Close().
    engine::Loop::RunFrames(40 * 60);
    EXPECT_TRUE(MessageSystem::Instance()->MenuContent) << "the messages must stay open";
    MessageSystem::Instance()->Close();
    const auto is_open = [] {
        return StateManager::IsState<State::LoginCalendar>() && !StateManager::IsChangingState();
    };
    EXPECT_TRUE(RunUntil(is_open));
    Open<State::Map>();
    engine::Loop::RunFrames(40 * 60);
    EXPECT_FALSE(is_open()) << "the calendar must open only once a day";
    EXPECT_TRUE(Claim(sheet)) << "the day can still be claimed";

    // On the evening when the ferryman shows the upper end of the town, the calendar is also due.
    constexpr int kBackOfTown = 26;
    UserData& user = *DataLayer::Instance()->UserGameData;
    // Now two things want to appear in the hub at once. The calendar goes first and the tutorial
    // stays incomplete. On the next visit the calendar has had its turn for the day, and the
    // ferryman gets his.
    user.SetTutorialIncomplete(kBackOfTown);
    AdvanceTo(DateTime::From(2027, 5, 5, 12));
    AutoOpenStateSystem::Instance()->Initialise();
    Open<State::Hub>();
    EXPECT_TRUE(RunUntil(is_open));
    EXPECT_FALSE(user.IsTutorialComplete(kBackOfTown))
        << "the ferryman must wait, because the calendar would hide what he shows";
    Open<State::Hub>();
    EXPECT_TRUE(RunUntil([&] { return user.IsTutorialComplete(kBackOfTown); }));
}

TEST_F(SheetsTest, AWrongClockDoesntBlockLaterDays) {
    Begin(80, DateTime::From(2027, 5, 3, 12));
    const int sheet = Active();
    AdvanceTo(DateTime::From(2029, 5, 3, 12));
    EXPECT_TRUE(Claim(sheet));
    AdvanceTo(DateTime::From(2027, 5, 3, 13));
    EXPECT_TRUE(Claim(sheet)) << "a claim from two years ahead must not block this one";
    EXPECT_FALSE(Claim(sheet));
    AdvanceTo(DateTime::From(2027, 5, 4, 8));
    EXPECT_TRUE(Claim(sheet));
    // 8:00 UTC on 4 May is 22:00 on 3 May in Honolulu, and that day has a claim already. So a
    // claim two years ahead is passed over, while one from the next day still blocks.
    const engine::TimeZoneOverride zone("Pacific/Honolulu");
    EXPECT_FALSE(Claim(sheet)) << "a flight back to yesterday evening must not allow another claim";
}

TEST_F(SheetsTest, ReturningBeforeTheReplyClaimsNothingTwice) {
    Begin(80, DateTime::From(2027, 5, 3, 12));
    const int sheet = Active();
    Sheets().SelectedActiveCalendar = sheet;
    Open<State::LoginCalendar>();
    // Holds back the reply, so that the claim is still open when the player leaves and comes back.
    engine::SetNetworkReachable(false);
    Sheets().UpdateClaims();
    Open<State::Map>();
    Open<State::LoginCalendar>();
    // The screen may not know of the first claim yet. Sent again, it must not count for the second
    // day.
    Sheets().UpdateClaims();
    engine::SetNetworkReachable(true);
    RunUntilCalm();
    EXPECT_EQ(Claimed(sheet), 1u) << "the second day can only be claimed tomorrow";
    AdvanceTo(DateTime::From(2027, 5, 4, 0, 0, 1));  // midnight comes while the calendar is open
    Press("Open");
    RunUntilCalm();
    EXPECT_EQ(Claimed(sheet), 2u);
}

TEST_F(SheetsTest, IconShowsTheNextDayIfThePlayerLeftBeforeTheReply) {
    Begin(80, DateTime::From(2027, 5, 3, 12));
    const engine::Object* icon = LoginCalendarNavIconArray::Instance()->GetNavIcon(0)->GetObject();
    EXPECT_TRUE(icon->Child("Badge")->ActiveSelf());
    const engine::Sprite first_gift = icon->Child("Gift")->Get<engine::Image>()->Sprite();
    Sheets().SelectedActiveCalendar = Active();
    Open<State::LoginCalendar>();
    engine::SetNetworkReachable(false);
    Sheets().UpdateClaims();
    // The player is back on the map before the network returns, so the icon has to follow the
    // reply and not the closing of the calendar.
    Open<State::Map>();
    engine::SetNetworkReachable(true);
    RunUntilCalm();
    EXPECT_EQ(Claimed(Active()), 1u);
    EXPECT_FALSE(icon->Child("Badge")->ActiveSelf());
    EXPECT_NE(icon->Child("Gift")->Get<engine::Image>()->Sprite(), first_gift) << "the icon must show the next reward";
    AdvanceTo(DateTime::From(2027, 5, 4, 0, 0, 1));
    EXPECT_TRUE(RunUntil([&] { return icon->Child("Badge")->ActiveSelf(); }))
        << "the badge must appear at midnight, while the map is open";
}

TEST_F(SheetsTest, EachMonthHasACalendarUnlessAnEarlierOneIsStillRunning) {
    Begin(80, DateTime::From(2027, 12, 30, 12));
    int sheet = Active();
    EXPECT_EQ(sheet, 1302202712);
    DateTime day = DateTime::From(2027, 12, 30, 12);
    // Window 1 is claimed on 30 December, window 3 on 1 January and window 24 on 22 January.
    // December's calendar thus runs on into the next month, and January's has to wait.
    for (int window = 1; window <= 24; ++window, day = day.AddDays(1)) {
        AdvanceTo(day);
        ASSERT_TRUE(Claim(sheet)) << window;
    }
    EXPECT_EQ(StateManager::CurrentState(), State::Map()) << "the player must not be taken to another screen";
    // It is January by now. That month's calendar begins at once, but its first day can only be claimed tomorrow.
    RunUntilCalm();
    EXPECT_EQ(Active(), 130220281);
    // The last window of December's calendar was claimed on this day, and there is one claim a day
    // across both.
    EXPECT_FALSE(Claim(Active()));
    // The player is away until the leap day. Then the unfinished calendar of January goes on.
    Visit(DateTime::From(2028, 2, 29, 12));
    EXPECT_EQ(Active(), 130220281);
    EXPECT_TRUE(Claim(Active()));
    Restart();
    AdvanceTo(DateTime::From(2028, 3, 1, 12));
    EXPECT_EQ(Active(), 130220281) << "the calendar must still be active after a restart";
    EXPECT_TRUE(Claim(Active()));
}

TEST_F(SheetsTest, LeapDayIsADayLikeAnyOther) {
    DateTime evening = DateTime::From(2028, 2, 28, 20);
    Begin(80, evening);
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    for (int day = 1; day <= 3; ++day, evening = evening.AddDays(1)) {
        SCOPED_TRACE("evening " + std::to_string(day));
        if (day > 1) Visit(evening);
        EXPECT_TRUE(Claim(Active()));
        EXPECT_EQ(Claimed(Active()), size_t(day));
        const std::vector<Quest> quests = Quest::OfList(QuestGroupType::Daily);
        ASSERT_FALSE(quests.empty());
        // The list ends at the next midnight: on 29 February at 20:00 that is 1 March, 0:00.
        EXPECT_EQ(*quests.front().Record->Expiry, evening.Date().AddDays(1).TotalSeconds());
        const auto* guest = SeasonalEventSystem::Instance()->ActiveSeasonalEventData;
        ASSERT_TRUE(guest);
        EXPECT_EQ(guest->_AvailableEnd, DateTime::From(2028, 3, 17).TotalSeconds());
        Open<State::DailyLogin>();
        Press("Spin");
        EXPECT_TRUE(RunUntil([&] { return purse.CanPlayDailyBonus() == DailyBonusCanPlayResult::Ad; }))
            << "the wheel must turn once for free";
        // The next round leaves this screen, so the wheel has to come to rest first. The button
        // may not exist yet, hence the check for null.
        EXPECT_TRUE(RunUntil([] {
            const engine::Object* again = engine::Object::Find("Again");
            return again && again->ActiveInHierarchy();
        })) << "the wheel must stop";
    }
    ExpectServerInSync();
}

TEST_F(SheetsTest, NewMonthBringsACalendarWhileTheMapIsOpen) {
    Begin(80, DateTime::From(2027, 1, 31, 20));
    EXPECT_TRUE(Sheets().ActiveCalendarPIDs().empty()) << "January's calendar ends before the last evening";
    Open<State::LoginCalendar>();
    RunUntilCalm();
    TakePicture("sheet_none");
    EXPECT_TRUE(engine::Object::Find("NoSheet")->ActiveInHierarchy());
    Open<State::Map>();
    // No screen is opened after this. The game must notice the new month by itself.
    AdvanceTo(DateTime::From(2027, 2, 1, 0, 1));
    EXPECT_TRUE(RunUntil([] { return !Sheets().ActiveCalendarPIDs().empty(); }));
}

// The content has no resetting calendar yet, but a promotion could have one.
TEST_F(SheetsTest, ResettingCalendarStartsOverAfterAMissedDay) {
    constexpr int kWeek = 77;
    Begin(80, DateTime::From(2027, 2, 1, 12));
    auto meta = std::make_shared<LoginCalendarMeta>();
    meta->GroupName = "week";
    meta->PID = kWeek;
    meta->calendarType = LoginCalendarConstants::ActivationType::Promotion;
    meta->calendarMode = LoginCalendarConstants::Mode::Resetting;
    meta->NumberOfDays = 7;
    auto week = std::make_shared<LoginCalendarEntry>();
    week->EntryName = "week";
    week->PID = kWeek;
    week->mode = meta->calendarMode;
    week->calendarLength = LoginCalendarConstants::Length::Seven;
    week->OwningGroup = meta;
    for (int day = 1; day <= 7; ++day) week->days.push_back({.PID = day, .Reward = {.Reward = "Key,2"}});
    // Group and entry go into their tables under one name, and the entry points to its group. The
    // Visit() below lets the map find them.
    LoginCalendarDataTable::Instance()->Groups.TryAdd("week", meta);
    LoginCalendarDataTable::Instance()->Entries.TryAdd("week", week);

    Visit(DateTime::From(2027, 2, 1, 13));
    EXPECT_TRUE(Claim(kWeek));
    Visit(DateTime::From(2027, 2, 2, 23, 59));
    EXPECT_TRUE(Claim(kWeek));
    // Claim() left kWeek selected, so this shows the week and not the monthly calendar.
    Open<State::LoginCalendar>();
    EXPECT_FALSE(engine::Finger::CanTap(engine::Object::Find("Open")));
    AdvanceTo(DateTime::From(2027, 2, 3));  // midnight comes while the calendar is open
    EXPECT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("Open")); }));
    // Noon of the third day: nothing was claimed on it yet, but it isn't missed until midnight, so
    // both claims stay.
    Visit(DateTime::From(2027, 2, 3, 12));
    EXPECT_EQ(Claimed(kWeek), 2u);
    Open<State::LoginCalendar>();
    RunUntilCalm();
    TakePicture("week");
    Visit(DateTime::From(2027, 2, 4, 0, 1));  // the third was missed
    EXPECT_EQ(Claimed(kWeek), 0u);
    Sheets().SelectedActiveCalendar = kWeek;
    Open<State::LoginCalendar>();
    RunUntilCalm();
    for (const char* card : {"2", "1", "1", "2"}) {  // only the first day can be claimed, and only once
        Press(card);
        RunUntilCalm();
    }
    EXPECT_EQ(Claimed(kWeek), 1u);
    TakePicture("week_again");
}

TEST_F(SheetsTest, OpeningTheScreenWithoutAnIconShowsTheFirstCalendar) {
    Begin(80, DateTime::From(2027, 1, 9, 18));
    Open<State::LoginCalendar>();
    EXPECT_EQ(Sheets().SelectedActiveCalendar, Active());
    EXPECT_EQ(TextOf("Lit"), "0 of 24");

    Visit(DateTime::From(2027, 2, 9, 18));
    // A selection can outlive its calendar. The screen must replace it instead of showing nothing.
    Sheets().SelectedActiveCalendar = 1302202612;  // the one of December, which isn't active
    Open<State::LoginCalendar>();
    EXPECT_EQ(Sheets().SelectedActiveCalendar, Active());
    EXPECT_EQ(TextOf("Lit"), "0 of 24");
}

TEST_F(SheetsTest, ClaimedDaysLightUpTheHouse) {
    Begin(80, DateTime::From(2027, 1, 9, 18));
    for (int day = 0; day < 8; ++day) {
        AdvanceTo(DateTime::From(2027, 1, 9 + day, 18));
        ASSERT_TRUE(Claim(Active()));
    }
    Visit(DateTime::From(2027, 1, 20, 18));
    TakePicture("map");
    const engine::Sprite promised = engine::Object::Find("SheetIcon")->Part<engine::Image>("Gift").Sprite();
    Press("SheetIcon");
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::LoginCalendar>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    TakePicture("sheet");
    EXPECT_EQ(engine::Object::Find("Open")->Part<engine::Image>("Gift/Sign").Sprite(), promised);
    Press("Open");
    // Few enough frames to catch the window while it opens.
    engine::Loop::RunFrames(12);
    TakePicture("sheet_opens");
    RunUntilCalm();
    TakePicture("sheet_open");
    // Eight claims were made from 9 to 16 January, and this one on the 20th is the ninth. The days
    // missed between don't count, so it isn't 12.
    EXPECT_EQ(Claimed(Active()), 9u);
    EXPECT_EQ(TextOf("Lit"), "9 of 24");
}

}  // namespace game
