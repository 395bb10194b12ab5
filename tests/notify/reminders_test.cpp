// Reminders on the device, with the real server and the shipped content.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/shop.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/types/object_type.h"
#include "core/input_gate.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/lookup.h"
#include "engine/anim/animated.h"
#include "engine/base/date.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/ui/finger.h"
#include "engine/ui/popup.h"
#include "engine/ui/toggle.h"
#include "frame/inventory/inventory_view.h"
#include "frame/landing/landing_view.h"
#include "frame/pop_up_handler.h"
#include "frame/settings/settings_menu.h"
#include "game_test.h"
#include "map/hub/hub_camera.h"
#include "map/hub/hub_controller.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/tokens/token.h"
#include "notify/notification_menu.h"
#include "notify/push_notification_popup.h"
#include "notify/push_notification_stat_listener.h"
#include "notify/push_notification_system.h"
#include "notify/scheduled_push_notification_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "rewards/chests/chests.h"
#include "services/backend.h"
#include "services/notifications.h"
#include "shop/short_film.h"
#include "teams/team_panels.h"
#include "ui/popups/generic_popup_canvas.h"

using namespace game;
using Category = PushNotificationCategory;

namespace {

// Sends the game to the background and checks which reminders it hands to the device, when they
// are due and what a click on one does. Many tests change the player's records, call
// OnPause(true), read the scheduled list through Due, Soon or Count, and call OnPause(false),
// which empties the list again. Expected times are hours from a set clock in a fixed time zone, so
// they can be worked out by hand. The other tests click reminders through the backend, or follow
// the question, the settings and the stored choices that decide whether reminders are sent.
constexpr int kQuestion = 65;  // the lesson in which the aunt asks whether the game may send reminders

// Starts each test at noon in Berlin with battles 0 to 10 won. Noon keeps the sums short: ten
// hours later is 22:00, when the quiet time begins, and twenty hours later is 8:00, when it ends.
class RemindersTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        engine::Device().has_window = true;  // without a window, no reminders are scheduled
        for (int battle = 0; battle <= 10; ++battle)
            player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
        // This has to happen before StartGame, so that the game starts with the lesson still open.
        if (!has_answered) player.user->SetTutorialIncomplete(kQuestion);
        StartGame();
        // The date is written in local time and converted, because AdvanceTo works in UTC.
        AdvanceTo(engine::ToUtc(engine::DateTime::From(2027, 1, 5, 12)));
    }
    // If this is false, the lesson kQuestion stays open. SetUp reads it, so a derived fixture has
    // to change it earlier than that.
    bool has_answered = true;
    void TearDown() override {
        // The device is not part of the fixture, so the flag has to be put back by hand for the
        // tests that follow.
        engine::Device().has_window = false;
        GameTest::TearDown();
    }
    static PushNotificationSystem& Reminders() { return *PushNotificationSystem::Instance(); }
    // Puts an egg that hatches after `hours` into a nest.
    static void Incubate(double hours) {
        auto incubator = std::make_shared<PlayerIncubatorData>();
        incubator->ID = 77;
        incubator->EggPID = 1;
        incubator->EndTime = TimerManager::GetTime() + hours * 3600;
        // The old egg goes first, so that a test can call this repeatedly and have a single egg
        // whose end time is the latest one.
        DataLayer::Instance()->PlayerIncubators.Remove(77);
        DataLayer::Instance()->PlayerIncubators.Add(77, incubator);
    }
    // Returns in how many hours the reminder whose text begins like this is due. Empty if there is none.
    static std::optional<double> Due(const std::string& beginning) {
        // Reminders carry their time as seconds since the Unix epoch, so the current time is
        // brought to the same scale before the difference is turned into hours.
        const double now = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds();
        // The first match in the scheduled list wins, so the beginning has to be long enough to
        // tell one reminder from the others.
        for (const services::Notification& reminder : services::Notifications::Instance().Scheduled())
            if (reminder.text.starts_with(beginning)) return (reminder.time - now) / 3600;
        return {};
    }
    // Returns the reminders of the next 25 hours, each with the screen that a click on it opens.
    static std::vector<std::string> Soon() {
        // The limit of 25 hours leaves room for reminders that were moved to the next morning, 20
        // hours after noon, and cuts off those that are days or weeks away.
        const double tomorrow = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() + 25 * 3600;
        std::vector<std::string> soon;
        for (const services::Notification& reminder : services::Notifications::Instance().Scheduled())
            if (reminder.time <= tomorrow) soon.push_back(reminder.text + " -> " + reminder.intent);
        return soon;
    }
    static size_t Count() { return services::Notifications::Instance().Scheduled().size(); }

    // As a member it is set before SetUp converts its date, and it lasts until after TearDown.
    // Without it, the expected hours would depend on the time zone of the machine that runs the
    // tests.
    const engine::TimeZoneOverride zone_{"Europe/Berlin"};
};

TEST_F(RemindersTest, RemindersAtNightAreMovedToTheMorning) {
    // ClampTime takes and returns seconds from now, not a time of day. The result therefore
    // depends on the clock: at noon, 10.01 hours means shortly after 22:00 and becomes 20 hours.
    const auto clamped = [](double hours) { return PushNotificationSystem::ClampTime(hours * 3600) / 3600; };
    EXPECT_DOUBLE_EQ(clamped(2), 2);
    EXPECT_DOUBLE_EQ(clamped(9.5), 9.5) << "21:30 is allowed";
    EXPECT_NEAR(clamped(10.01), 20, 0.01) << "22:00 is moved to 8:00 on the next morning";
    EXPECT_NEAR(clamped(11.5), 20, 0.01);
    EXPECT_NEAR(clamped(19.5), 20, 0.01) << "7:30 is moved to 8:00";
    EXPECT_NEAR(clamped(20.01), 20.01, 0.01);
    // From 23:00 to 8:00 the clocks show nine hours, but one of them is skipped in this night, so
    // eight really pass. Adding a fixed number of hours to midnight would give 9:00.
    AdvanceTo(engine::ToUtc(engine::DateTime::From(2027, 3, 27, 23)));
    EXPECT_NEAR(clamped(0), 8, 0.01) << "summer time begins in this night, so it is an hour less until 8:00";
}

TEST_F(RemindersTest, RemindersExistOnlyWhileTheGameIsInTheBackground) {
    Incubate(3);
    // With no keys left, the reminder about their return belongs in the list below.
    DataLayer::Instance()->UserKeyData->keys = 0;
    Reminders().OnPause(true);
    // The comparison covers the order of the list as well as texts and screens, so a new reminder
    // that falls within 25 hours has to be added here too.
    EXPECT_EQ(Soon(), (std::vector<std::string>{"The keys are back. They had a nice time. -> Map",
                                                "The Aunt has somebody for you. Free, but hungry. -> Gacha",
                                                "Somebody has hatched. Nobody looked. -> Incubation"}));
    EXPECT_NEAR(Due("Somebody has hatched").value_or(0), 3, 0.01);
    // The badge counts the whole list, including the reminders that lie beyond the 25 hours of
    // Soon.
    EXPECT_EQ(int(Count()), Reminders().BadgeCount);
    const size_t count = Count();
    // The second pause has to replace the list rather than add to it, or the player would get each
    // reminder twice.
    Reminders().OnPause(true);  // a game that quits in the background is paused a second time
    EXPECT_EQ(Count(), count);
    // Coming back to the game withdraws everything, so nothing is announced to somebody who is
    // already playing.
    Reminders().OnPause(false);
    EXPECT_EQ(Count(), 0u);

    // Switching a category off takes effect at the next pause, when the list is built anew.
    Reminders().SetWantedNotification(Category::Hatchery, false);
    Reminders().OnPause(true);
    EXPECT_FALSE(Due("Somebody has hatched"));
    Reminders().OnPause(false);

    Reminders().SetWantedNotification(Category::Hatchery, true);
    Incubate(11);  // at 23:00, so the reminder has to wait until 8:00
    Reminders().OnPause(true);
    EXPECT_NEAR(Due("Somebody has hatched").value_or(0), 20, 0.01);
    Reminders().OnPause(false);

    // The main switch wins over the categories: Hatchery is still wanted here, and yet the list
    // stays empty.
    Reminders().SetNotificationsEnabled(false);
    Reminders().OnPause(true);
    EXPECT_EQ(Count(), 0u);
}

// The general reminder is due 30 days after the pause. An egg that hatches 1.1 hours before or
// after that moment leaves it in place, while one at 0.9 hours, or 54 minutes, displaces it. Both
// sides are tried, since the distance counts in either direction.
TEST_F(RemindersTest, GeneralReminderIsDroppedWithinAnHourOfAnotherOne) {
    constexpr double kMonth = 30 * 24;
    const auto is_general_one_sent = [](double hours_until_hatched) {
        Incubate(hours_until_hatched);
        Reminders().OnPause(true);
        const double then = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() + kMonth * 3600;
        // The list is copied before OnPause(false) clears it.
        const std::vector<services::Notification> all = services::Notifications::Instance().Scheduled();
        Reminders().OnPause(false);
        // The general reminder is recognised by its time, not its text. The egg's own reminder
        // can't be mistaken for it, as it is at least 54 minutes away and the tolerance is one
        // minute.
        return std::ranges::any_of(all, [&](const auto& reminder) { return std::abs(reminder.time - then) < 60; });
    };
    // The hatching times lie between 10:54 and 13:06, far from the night, so no reminder is moved
    // and the distances stay as given.
    for (const double apart : {-1.1, 1.1}) EXPECT_TRUE(is_general_one_sent(kMonth + apart)) << apart;
    for (const double apart : {-0.9, 0.9}) EXPECT_FALSE(is_general_one_sent(kMonth + apart)) << apart;
}

TEST_F(RemindersTest, ReminderComesFourHoursBeforeADeliveryIsThrownAway) {
    Open<State::Hub>();
    // The scheduled reminders are set up while the town is open. A pause before that could miss
    // the reminder for reasons that have nothing to do with the delivery.
    ASSERT_TRUE(RunUntil([] { return ScheduledPushNotificationSystem::Instance()->IsInitialised(); }));
    const auto deliver = [](double hours) {
        auto paper = std::make_shared<PendingRewardsData>();
        paper->PID = "paper";
        // The time left is RemovalTime plus RemovalSpan minus now. As RemovalTime is now, the span
        // alone says how many seconds remain.
        paper->SetPendingReward({.RewardType = ZXObjectType::HardCurrency,
                                 .Quantity = 5,
                                 .RemovalTime = TimerManager::GetTime(),
                                 .RemovalSpan = hours * 3600,
                                 .TrackingSource = RewardSourceType::DailySubscription});
        DataLayer::Instance()->PendingRewards.Remove("paper");
        DataLayer::Instance()->PendingRewards.Add("paper", paper);
        Reminders().OnPause(true);
        const std::optional<double> due = Due("The paper");
        Reminders().OnPause(false);
        return due;
    };
    // 48 hours minus four is 44, which is 8:00 two days later. That is the first moment after the
    // night, so the reminder keeps its time.
    EXPECT_NEAR(deliver(48).value_or(0), 44, 0.01);
    EXPECT_FALSE(deliver(3)) << "there are less than four hours left";
    // Five days are 120 hours, and the limit is 96.
    EXPECT_FALSE(deliver(5 * 24)) << "there are more than four days left";
}

TEST_F(RemindersTest, NoMorningReminderOfANoticeThatEndedAtNight) {
    // A start time above zero picks a notice that is limited in time. The test takes its dates
    // from the shipped content, so there has to be at least one such notice.
    const auto* content = UtilityMethods::FirstRecord<ContentTBDraftData>(
        [](const ContentTBDraftData& draft) { return draft._AvailableBegin > 0; });
    ASSERT_TRUE(content);
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(27, BattleTier::Normal, true, MedalQuality::Gold);
    const auto due_before_end = [&](double hours) {
        // The clock is set relative to the end of the notice, which replaces the date from SetUp.
        AdvanceTo(engine::DateTime::FromSeconds(content->_AvailableEnd - hours * 3600));
        auto record = std::make_shared<PlayerTBDraftData>();
        record->PID = content->PID;
        DataLayer::Instance()->PlayerDrafts.Remove(content->PID);
        DataLayer::Instance()->PlayerDrafts.Add(content->PID, record);
        Reminders().OnPause(true);
        const std::optional<double> due = Due("A notice");
        Reminders().OnPause(false);
        return due;
    };
    // The notice ends at 1:00. Twelve hours earlier it is 13:00, and the reminder at 17:00 is four
    // hours away.
    EXPECT_NEAR(due_before_end(12).value_or(0), 4, 0.01) << "eight hours before the end, at 17:00";
    // Six hours before the end it is 19:00, so 17:00 has passed and the later reminder at 0:00 is
    // tried instead. The night would move it to 8:00, seven hours after the end, so it is dropped.
    EXPECT_FALSE(due_before_end(6)) << "an hour before the end is midnight, and the next morning is too late";
}

TEST_F(RemindersTest, ReminderComesAnHourBeforeAnOfferEnds) {
    constexpr unsigned kBox = 4711, kOffer = 4721;
    // The reminder's text begins with the name of the box, not of the offer, so the offer has to
    // point to a box that exists in the content.
    ContentLayer::GetTable<ContentBundleData>()->Add(kBox).InterfaceName = "A box of rain";
    ContentPAUConversionData& offer = ContentLayer::GetTable<ContentPAUConversionData>()->Add(kOffer);
    offer.BundlePID = kBox;
    offer.Duration = 86400;
    const auto due_before_end = [&](double hours) {
        UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
        purse.ConversionOffersSeen = {kOffer};
        // The offer runs for a day from the moment it was first seen, so that moment is placed in
        // the past. For 5 hours left it is 19 hours ago, and the reminder is due in 4.
        purse.ConversionOffersSeenTime[kOffer] = {kOffer, TimerManager::GetTime() - offer.Duration + hours * 3600};
        Reminders().OnPause(true);
        const std::optional<double> due = Due("A box of rain");
        Reminders().OnPause(false);
        return due;
    };
    EXPECT_NEAR(due_before_end(5).value_or(0), 4, 0.01);
    EXPECT_NEAR(due_before_end(1.5).value_or(0), 0.5, 0.01);
    // With 54 minutes left, the moment one hour before the end is already over.
    EXPECT_FALSE(due_before_end(0.9));
}

TEST_F(RemindersTest, RecurringEventsAreAnnouncedEachTime) {
    Open<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return ScheduledPushNotificationSystem::Instance()->IsInitialised(); }));
    // This sets the clock two days back from SetUp, to a Sunday, just before the guest's arrival
    // in the following night.
    AdvanceTo(engine::ToUtc(engine::DateTime::From(2027, 1, 3, 12)));
    // A seasonal guest who is already here could keep the new one from being announced.
    DataLayer::Instance()->UserGameData->SeasonalEventData->ActiveSeasonalEvent = 0;
    const auto due = [](const std::string& beginning) {
        Reminders().OnPause(true);
        // A missing reminder becomes 0, which is what the last check of this test looks for.
        const double hours = Due(beginning).value_or(0);
        Reminders().OnPause(false);
        return hours;
    };
    EXPECT_NEAR(due("The lake has come to town"), 20, 0.01)
        << "the guest arrives at night, so the reminder comes at 8:00";
    // From Sunday noon to Saturday noon are six days, and the market opens two hours before noon.
    EXPECT_NEAR(due("Market day"), 6 * 24 - 2, 0.01) << "next Saturday at 10:00";
    AdvanceTo(engine::ToUtc(engine::DateTime::From(2027, 1, 5, 12)));
    // The guest has arrived on 4 January, so its next visit is announced, twelve weeks later on 29
    // March. 83 days from now would be 13:00 in summer time, and five hours less is 8:00.
    EXPECT_NEAR(due("The lake has come to town"), 83 * 24 - 5, 0.01) << "summer time has begun by then";
    Reminders().SetWantedNotification(Category::Events, false);
    EXPECT_EQ(due("The lake has come to town"), 0);
}

TEST_F(RemindersTest, GuestIsAnnouncedUnlessAnotherOneOfItsKindIsHere) {
    Open<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return ScheduledPushNotificationSystem::Instance()->IsInitialised(); }));
    const auto is_announced = [](const std::string& beginning, unsigned season,
                                 unsigned tasks) {  // 0: no guest is here
        // Both records are written at each call, so that no guest is left over from the call
        // before.
        DataLayer::Instance()->UserGameData->SeasonalEventData->ActiveSeasonalEvent = season;
        DataLayer::Instance()->UserChallengeEventData->ActiveChallengeEvent = tasks;
        Reminders().OnPause(true);
        const bool is_due = Due(beginning).has_value();
        Reminders().OnPause(false);
        return is_due;
    };
    constexpr unsigned kSeason = 910001000, kTasks = 920001000;
    AdvanceTo(engine::ToUtc(engine::DateTime::From(2027, 1, 21, 12)));
    EXPECT_TRUE(is_announced("There is a gap on the map", kSeason, 0)) << "it comes the next day, whoever else is here";
    AdvanceTo(engine::ToUtc(engine::DateTime::From(2027, 1, 31, 12)));
    // A guest with tasks is of another kind and doesn't stand in the way of this one. In the next
    // check a seasonal guest does.
    EXPECT_TRUE(is_announced("Something large is asleep", 0, kTasks));
    EXPECT_FALSE(is_announced("Something large is asleep", kSeason, 0))
        << "this guest's event is over, but the guest waits at the door";
}

TEST_F(RemindersTest, ClickOpensAScreenUnlessTheCurrentOneIsNeeded) {
    Open<State::Map>();
    ASSERT_FALSE(StateManager::Instance()->HasScreen(State::Shop()))
        << "the market must not be loaded before the click";
    // Neither a screen that can't be opened from here nor an unknown name may start a change of
    // screen.
    services::backend::ClickNotification("Crafting");
    services::backend::ClickNotification("Nowhere");
    EXPECT_FALSE(StateManager::IsChangingState());

    ChestSystem& chests = *ChestSystem::Instance();
    chests.ShowRewards("ChestBaseCommon", {{.RewardType = ZXObjectType::SoftCurrency, .Quantity = 5}});
    // The chest has to be really open before the click, otherwise the refusal would prove nothing.
    ASSERT_TRUE(RunUntil([&] { return chests.ChestsRef(); }));
    services::backend::ClickNotification("Shop");
    EXPECT_FALSE(StateManager::IsChangingState()) << "a chest is open";
    chests.CleanUp();
    ServerWait::Show();
    services::backend::ClickNotification("Shop");
    EXPECT_FALSE(StateManager::IsChangingState())
        << "the server's reply may open another screen, such as the hatching one";
    ServerWait::Hide();
    const auto film = ShortFilm::Show();
    services::backend::ClickNotification("Shop");
    EXPECT_FALSE(StateManager::IsChangingState())
        << "the screen below must stay, because it pays the reward for the ad";
    engine::Object::FindFirst<ShortFilm>()->Leave();
    ASSERT_TRUE(RunUntil([&] { return film.IsDone(); }));
    // The film's object may need a moment to disappear after its result is there.
    engine::Loop::RunFrames(2);
    services::backend::ClickNotification("Shop");
    // The same click works once the chest, the wait and the film are gone, which shows that they
    // were the reason for the refusals above.
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Shop>() && !StateManager::IsChangingState(); }));
}

// The town opens at its lower end, and the tree with the runes is at the upper end.
TEST_F(RemindersTest, ClickScrollsTheTownToTheBuildingOfTheReminder) {
    Open<State::Hub>();
    // The generators arrive with the player's records, and the loop below would change nothing if
    // it ran too early.
    ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->PlayerGenerators.Count() > 0; }));
    // All runes are ripe in an hour, at 13:00, so their reminder is neither missing nor moved by
    // the night.
    for (const auto& [id, generator] : DataLayer::Instance()->PlayerGenerators)
        generator->EndTime = TimerManager::GetTime() + 3600;
    Reminders().OnPause(true);
    std::string intent;
    // The intent is taken from the real reminder instead of being written out here, so the test
    // also notices if the scheduler and the click handler no longer agree on it.
    for (const services::Notification& reminder : services::Notifications::Instance().Scheduled())
        if (reminder.text.starts_with("A rune is ripe")) intent = reminder.intent;
    Reminders().OnPause(false);

    const auto is_at_tree = [] {
        const PannableHubCameraController& camera = *HubController::Instance()->HubCamera;
        return camera.CameraHandle->LocalPosition().z > camera.UpperBounds - 1;  // the upper end of the town
    };
    EXPECT_FALSE(is_at_tree());
    services::backend::ClickNotification(intent);
    EXPECT_TRUE(RunUntil(is_at_tree)) << "the town must scroll even if it is open already";
    Open<State::Map>();
    services::backend::ClickNotification(intent);
    EXPECT_TRUE(RunUntil([&] { return StateManager::IsState<State::Hub>() && is_at_tree(); }));
    ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }));
    engine::Loop::RunFrames(60);  // until the town has stopped scrolling
    TakePicture("reminder_of_rune");
    Open<State::Map>();
    // The plain name of the town carries no building. The camera must start at the lower end
    // again, which shows that the target of the earlier click isn't kept.
    services::backend::ClickNotification("Hub");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hub>() && !StateManager::IsChangingState(); }));
    EXPECT_FALSE(is_at_tree());
}

// Opens popups from several systems over one screen and then clicks a reminder. A popup that
// survived the change would cover the new screen.
TEST_F(RemindersTest, ClickClosesAllPopupsOverTheScreen) {
    Open<State::MonsterCollection>();
    LandingView::Instance()->ShowPopup();
    InventoryView::Instance()->Show();
    // The inventory loads its content after Show, so the click has to wait until it is really
    // there.
    ASSERT_TRUE(RunUntil([] { return InventoryView::Instance()->ContentComponent; }));
    SettingsMenu* settings = engine::Object::FindAll<SettingsMenu>(true).front();
    settings->Open();
    settings->OnHelpPressed();

    services::backend::ClickNotification("Shop");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Shop>() && !StateManager::IsChangingState(); }));
    EXPECT_TRUE(RunUntil([] { return engine::Object::FindAll<engine::Popup>().empty(); }));
    // Closing it from outside must also reset the view's own state, or it would believe that it is
    // still open.
    InventoryView::Instance()->Show();
    EXPECT_TRUE(RunUntil([] { return InventoryView::Instance()->ContentComponent; }))
        << "the inventory can be opened again";
}

TEST_F(RemindersTest, ClickWorksWhileAMessageIsOpenOrACreatureIsBeingPlaced) {
    const auto is_in = [](State::Type screen) {
        return StateManager::CurrentState() == screen && !StateManager::IsChangingState();
    };
    Open<State::MonsterCollection>();
    // The call is made for its side effect: so many creatures don't fit, so it returns false and
    // opens a message about it.
    EXPECT_FALSE(MonsterCollectionSystem::Instance()->CanAddMonster(true, 1'000'000));
    RunUntilCalm();
    services::backend::ClickNotification("Shop");
    ASSERT_TRUE(RunUntil([&] { return is_in(State::Shop()); }));
    EXPECT_TRUE(RunUntil([] { return !GenericPopupCanvas::Instance()->IsShown(); }));

    Open<State::MonsterCollection>();
    // Using a creature from the team panel selects its token and limits input to placing it. Both
    // are checked before the click, so that the later check means something.
    engine::Object::FindAll<TeamMemberPanel>().front()->UseMonster();
    RunUntilCalm();
    ASSERT_TRUE(SelectedToken::Selected && EventSystemSingleton::Instance()->InputLimited);
    services::backend::ClickNotification("Shop");
    ASSERT_TRUE(RunUntil([&] { return is_in(State::Shop()); }));
    // If the limit outlived the change of screen, the player couldn't tap anything in the market.
    EXPECT_FALSE(SelectedToken::Selected || EventSystemSingleton::Instance()->InputLimited);
}

TEST_F(RemindersTest, WantedCategoriesAreStoredByName) {
    EXPECT_TRUE(Reminders().NotificationAllowStatus()) << "new players have reminders on";
    // The return value is the new state: Keys was on, so the call returns false.
    EXPECT_FALSE(Reminders().ToggleWantedNotification(Category::Keys));
    // With names instead of positions, a player's choices keep their meaning when categories are
    // added or reordered.
    EXPECT_EQ(engine::Preferences::GetText("WantedPushNotifications"),
              R"({"Events":true,"Keys":false,"Daily":true,"Arena":true,"Hatchery":true,"Bundle":true,"Other":true})");
}

// Follows the question through postponing, agreeing, and agreeing again after reminders were
// switched off. The purse is compared with an exact amount, so a second payment would show.
TEST_F(RemindersTest, AgreeingIsRewardedOnceAndLaterPostponesTheQuestionForADay) {
    Open<State::Hub>();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    // Lets the game run until real time has passed, as animations aren't hurried in this test.
    const auto wait = [](double seconds) {
        const double until = engine::Clock::RealNow() + seconds;
        EXPECT_TRUE(RunUntil([=] { return engine::Clock::RealNow() >= until; }));
    };
    ASSERT_FALSE(PushNotificationStatListener::IsNull())
        << "the listener has to exist from the start, to notice when it can ask";
    PushNotificationStatListener& moments = *PushNotificationStatListener::Instance();
    PopUpHandler::Instance()->ShowNotificationPopUp();
    wait(0.6);
    TakePicture("may_we_knock");
    // The categories are off already while the question is open, so a player who never answers
    // gets no reminders.
    EXPECT_FALSE(Reminders().IsWantedNotification(Category::Keys));
    Press("Later");
    EXPECT_FALSE(moments.CanShowNotificationPopup());
    // Stands for the day that has to pass after "Later".
    Reminders().SetNotificationPopUpNextAppearanceTime(0);
    EXPECT_TRUE(moments.CanShowNotificationPopup());

    // Two occasions to ask at the same time lead to one question only.
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::KeyUpdate, -1, {});
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::KeyUpdate, -1, {});
    ASSERT_TRUE(RunUntil([] { return PushNotificationPopup::IsOpen(); }));
    Press("Allow");
    // Had the second occasion opened another question, it would still be open after the single tap
    // on "Allow".
    ASSERT_TRUE(RunUntil([] { return !PushNotificationPopup::IsOpen(); }));
    wait(2);
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, 10);
    EXPECT_TRUE(Reminders().IsWantedNotification(Category::Keys));

    // The player switches reminders off and agrees again: this turns them on, but there is no second reward.
    Reminders().SetNotificationsEnabled(false);
    // Even with this flag lost, no reward is offered or paid below, so the payment must be
    // remembered elsewhere too.
    Reminders().SetNotificationRewardStatus(false);  // as if the game had ended right after the payment
    PopUpHandler::Instance()->ShowNotificationPopUp();
    wait(0.6);
    EXPECT_FALSE(engine::Object::Find("Reward"));
    Press("Allow");
    ASSERT_TRUE(RunUntil([] { return !PushNotificationPopup::IsOpen(); }));
    // A wrong payment would need time to arrive, so the purse is read only after a pause.
    wait(2);
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, 10);
    EXPECT_TRUE(Reminders().CheckNotifiationsEnabled());

    engine::Object::Find("SettingsCanvas")->GetInChildren<SettingsMenu>(true)->Show();
    wait(0.6);
    TakePicture("settings");
    Press("Choose");
    wait(0.6);
    TakePicture("reminders");
}

// If the player answers "Later" when asked about reminders, all categories are off.
TEST_F(RemindersTest, MainSwitchIsOnExactlyWhenRemindersCanCome) {
    Open<State::Hub>();
    SettingsMenu& settings = *engine::Object::FindAll<SettingsMenu>(true).front();
    settings.Open();
    const auto* row = settings.GetObject()->GetInChildren<NotificationSettingsButton>(true);
    const auto* main_switch = row->GetObject()->GetInChildren<engine::Toggle>(true);
    const auto are_reminders_sent = [] {
        Incubate(3);
        Reminders().OnPause(true);
        const bool is_due = Due("Somebody has hatched").has_value();
        Reminders().OnPause(false);
        return is_due;
    };
    // Compares what the switch shows with what really happens, by pausing the game with an egg
    // about to hatch. Either one alone could be right while the other is wrong.
    const auto expect = [&](bool on) {
        RunUntilCalm();
        EXPECT_EQ(main_switch->IsOn(), on);
        EXPECT_EQ(are_reminders_sent(), on);
    };
    expect(true);
    settings.Close();
    PopUpHandler::Instance()->ShowNotificationPopUp();
    RunUntilCalm();
    Press("Later");
    RunUntilCalm();
    settings.Open();
    expect(false);
    ASSERT_TRUE(engine::Finger::Tap(main_switch->GetObject()));
    expect(true);
    EXPECT_TRUE(Reminders().NotificationAllowStatus())
        << "otherwise the question would come back and turn everything off";

    Press("Choose");
    RunUntilCalm();
    Press("None");
    expect(false);
    // Hatchery is now the one wanted category. The menu is closed and opened again so that the
    // switch picks up this change, which was made behind its back.
    Reminders().SetWantedNotification(Category::Hatchery, true);
    settings.BackButtonpressed();
    settings.Close();
    settings.Open();
    // The first tap turns the switch off, so it must have been on after reopening, although a
    // single category was wanted.
    for (const bool on : {false, true}) {
        ASSERT_TRUE(engine::Finger::Tap(main_switch->GetObject()));
        expect(on);
    }
    EXPECT_FALSE(Reminders().IsWantedNotification(Category::Keys))
        << "the switch keeps the player's choice of categories";

    Reminders().SetWantedNotification(Category::Keys, true);
    Reminders().SetNotificationsEnabled(false);
    Press("Choose");
    RunUntilCalm();
    // The toggles are indexed by category, so they have to appear in the order of the enum.
    const auto* keys = engine::Object::FindAll<PushNotificationToggle>()[size_t(Category::Keys)];
    // The tap concerns Keys alone. Hatchery is still wanted, so the egg can show whether reminders
    // are sent again.
    ASSERT_TRUE(engine::Finger::Tap(keys->Toggle->GetObject()));
    expect(true);  // changing one category turns reminders back on
}

TEST_F(RemindersTest, CompletingAllDailyQuestsOffersReminders) {
    Open<State::Hub>();
    PushNotificationStatListener& moments = *PushNotificationStatListener::Instance();
    EXPECT_FALSE(moments.CanShowNotificationPopup()) << "the player has already agreed";
    // Takes the agreement back, as a player who has agreed isn't asked again.
    Reminders().SetNotificationAllowStatus(false);
    const QuestObjectiveDataTable& quests = *QuestObjectiveDataTable::Instance();
    ASSERT_TRUE(RunUntil([&] { return !quests.Entries.Empty(); }));
    // Reports one daily quest as complete. With last set it picks the quest for completing the
    // others, without it an ordinary one, and it returns after the first match.
    const auto finish = [&](bool last) {
        for (const auto& [name, group] : quests.Entries)
            for (const QuestObjective& quest : group->objectives) {
                if ((quest.QuestType == QuestType::Completion) != last) continue;
                if (quests.GetQuestGroupType(quest.PID) != QuestGroupType::Daily) continue;
                Stats::LogStat(OrvaneAccounts::UserID(), StatType::CompleteQuest, 1,
                               {Stats::PIDAlt(unsigned(quest.PID))});
                return RunUntilCalm();
            }
    };
    // An ordinary quest is no occasion to ask. Only the one that stands for the whole set is.
    finish(false);
    EXPECT_FALSE(PushNotificationPopup::IsOpen());
    finish(true);
    EXPECT_TRUE(PushNotificationPopup::IsOpen());
    // Leaving the screen closes the question without an answer, which must not use up this
    // occasion.
    Open<State::Map>();
    EXPECT_FALSE(moments.IsPopupTriggered(NotificationPopupTrigger::FinishDailyQuests))
        << "the player hasn't answered, so this moment can ask again";
    finish(true);
    EXPECT_TRUE(PushNotificationPopup::IsOpen());
    Press("Later");
    // "Later" is an answer, so this occasion is now marked as used.
    EXPECT_TRUE(moments.IsPopupTriggered(NotificationPopupTrigger::FinishDailyQuests));
}

class NewcomersRemindersTest : public RemindersTest {
protected:
    // The constructor is early enough, as the test framework calls SetUp after it.
    NewcomersRemindersTest() { has_answered = false; }
};

TEST_F(NewcomersRemindersTest, LessonAsksAboutRemindersInTheTown) {
    StateManager::ChangeState<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return PushNotificationPopup::IsOpen(); }));
    // The lesson must not count as done just because the question was shown, so it has to come
    // back after a restart.
    Restart();
    StateManager::ChangeState<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return PushNotificationPopup::IsOpen(); })) << "the player hasn't answered yet";
    RunUntilCalm();
    TakePicture("aunt_asks");
    Press("Allow");
    ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->UserGameData->IsTutorialComplete(kQuestion); }));
    EXPECT_TRUE(Reminders().NotificationAllowStatus());
    // The lesson limits what can be tapped. Once it is complete, a name it doesn't know must be
    // accepted again.
    EXPECT_TRUE(RunUntil([] { return EventSystemSingleton::PermitInput("Anything"); }));
}

}  // namespace
