// Letters and their presents, with the real server and the shipped content.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/types/states.h"
#include "data/messages/records.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/monster_init_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_message.h"
#include "data/rules/lookup.h"
#include "engine/anim/animated.h"
#include "engine/ui/finger.h"
#include "engine/ui/hit_test.h"
#include "engine/ui/input.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/text.h"
#include "frame/nav_bar_view.h"
#include "game_test.h"
#include "map/hub/building_type.h"
#include "map/hub/hub_controller.h"
#include "notify/ig_notification_system.h"
#include "notify/letter_sheet.h"
#include "notify/message_menu_content.h"
#include "notify/message_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "server/users/letters.h"

using namespace game;

namespace {

// Runs the game together with the server's letter code and follows letters from their creation to
// the inbox. Letters come either from WriteDueLetters, which decides what is due at the current
// game time, or from update messages that a test sends through the Dispatcher as the server would.
// The tests then press named objects in the inbox and compare the client's records, the badge and
// the visible texts. The player's history must be set before StartGame, and Records() shows the
// live state afterwards. RunUntilCalm suits tests with hurried animations, while those that turn
// the hurry off use Wait, which counts real seconds.
class PostTest : public GameTest {
protected:
    void BeginDaysAgo(double days) {
        // The creation time is in milliseconds, so the seconds since the epoch are reduced first
        // and then multiplied by 1000. One day takes off 86400 seconds, or 86400000 milliseconds.
        // Call this before StartGame, so that the game starts with the changed date.
        player.user->SaveCreationTime = ((engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() - days * 86400) * 1000;
    }
    static DataLayer& Records() { return *DataLayer::Instance(); }
    static bool HasBadge() { return IGNotificationSystem::Instance()->IsNotificationActive(IGNType::NewMessage); }
    static void OpenPost() {
        MessageSystem::Instance()->Show();
        // Show does not promise that the menu is there when it returns, so this waits for its
        // content. A failed ASSERT leaves just this helper, and the calling test goes on.
        ASSERT_TRUE(RunUntil([] { return bool(MessageSystem::Instance()->MenuContent); }));
        RunUntilCalm();
    }
    // Opens the inbox of a player who has received one letter.
    void OpenFirstPost() {
        // This single win is what brings the one letter. The other battles stay unmarked, so tests
        // can rely on a count of 1.
        player.user->SetBattleProgressBit(9, BattleTier::Normal, true, MedalQuality::Gold);
        StartGame();
        Open<State::Hub>();
        OpenPost();
    }
    static void ClosePost() {
        Press("Back");
        // Either sign will do: the object has gone, or the message system has let go of its
        // content.
        ASSERT_TRUE(RunUntil([] { return !engine::Object::Find("Post") || !MessageSystem::Instance()->MenuContent; }));
    }
    static void Wait(double seconds) {
        const double until = engine::Clock::RealNow() + seconds;
        EXPECT_TRUE(RunUntil([=] { return engine::Clock::RealNow() >= until; }));
    }
};

TEST_F(PostTest, DueLettersArriveOnceAndTheirPresentsCanBeTakenOnce) {
    // Battles 0 to 28 are won, and five of these wins bring a letter. Together with the letter for
    // the second day that makes six.
    for (int battle = 0; battle <= 28; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    BeginDaysAgo(1);
    StartGame();
    Open<State::Hub>();
    RunUntilCalm();
    EXPECT_EQ(Records().Messages.Count(), 6) << "letters for five battles, and one for the second day";
    EXPECT_TRUE(HasBadge());
    // From here animations take their normal time, so that the pictures and the second tap fall in
    // the middle of them. The waits below are therefore in seconds.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);

    OpenPost();
    Wait(0.5);
    TakePicture("post");
    EXPECT_EQ(TextOf("TakeAll"), "Take all 6 presents");
    Press("Letter");
    Wait(0.6);
    TakePicture("post_letter");
    // The place of the button is noted before it is pressed, because afterwards something else may
    // be there.
    const auto finger = engine::Finger::FindPlace(engine::Object::Find("Take"));
    Press("Take");
    Wait(0.4);
    TakePicture("post_taken");
    // Delete has to exist by now, or the comparison below would prove nothing.
    ASSERT_TRUE(finger && engine::Object::Find("Delete"));
    // Looks up what a tap on the old place of Take would reach, without making the tap.
    EXPECT_NE(engine::FindHandler<engine::IClickHandler>(engine::TopElementAt(*finger)), engine::Object::Find("Delete"))
        << "a second tap after Take must not delete the letter";
    Wait(2);
    EXPECT_EQ(TextOf("TakeAll"), "Take all 5 presents");
    EXPECT_TRUE(engine::Object::Find("Parcel")->Child("Taken")->ActiveInHierarchy())
        << "the letter still shows what the present was";
    Press("Close");
    Wait(0.5);
    Press("TakeAll");
    Wait(0.5);
    TakePicture("post_all");
    Wait(2);
    // The exact sums below show that each of the six presents was paid once: neither the single
    // Take nor TakeAll may count one twice.
    EXPECT_EQ(Records().PendingRewards.Count(), 0);
    EXPECT_FALSE(IGNotificationSystem::Instance()->IsNotificationActive(IGNType::StashedReward));
    EXPECT_EQ(Records().UserCurrencyData->SoftCurrency, 250);
    EXPECT_EQ(Records().UserCurrencyData->HardCurrency, 10);
    TakePicture("post_read");

    // A second check by the server: no letter is sent twice.
    const PlayerRecords server(player.user ? OrvaneAccounts::UserID() : "");
    // WriteDueLetters runs over several frames, so the test keeps the loop going until it is done.
    const auto again = WriteDueLetters(server);
    ASSERT_TRUE(RunUntil([&] { return again.IsDone(); }));
    server.Rollback();
    EXPECT_EQ(Records().Messages.Count(), 6);
    // Opening a letter marks it as read, but taking all presents does not. One of the six was
    // opened, which leaves five.
    EXPECT_TRUE(HasBadge()) << "five letters are unread";
    for (int i = 0; i < 6; ++i) {
        Press("Letter");
        Wait(0.4);
        // There are two ways to close a letter, and the first round uses the tap beside the sheet.
        Press(i == 0 ? "Beside" : "Close");
        Wait(0.4);
    }
}

TEST_F(PostTest, LetterForTheNextDayArrivesWhileTheGameStaysOpen) {
    // A game begun today has no letter due yet, which gives the count of 0 below.
    BeginDaysAgo(0);
    StartGame();
    Open<State::Hub>();
    EXPECT_EQ(Records().Messages.Count(), 0);
    OpenPost();
    // Goes to the start of the next day, not to 24 hours from now, since letters are due by the
    // day.
    AdvanceTo(engine::DateTime::FromSeconds(TimerManager::StartOfDay()).AddDays(1));
    EXPECT_TRUE(RunUntil([] { return Records().Messages.Count() == 1; }));
    EXPECT_TRUE(HasBadge());
    EXPECT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("Letter")); }))
        << "the letter must appear in the open inbox";
    ExpectServerInSync();
}

// Records which letters the game reports to the server as read.
class Reading final : public ListenerHandlerComponent<IMessageHandler<MReadMessage, MsgSender::Client>> {
public:
    std::vector<std::string> letters;

private:
    engine::Routine Handle(MReadMessage::CMsg request) override {
        // One request may carry several IDs. They are appended in the order of arrival, so the
        // list also shows the order in which messages were read.
        letters.insert(letters.end(), request.MessageIDs.begin(), request.MessageIDs.end());
        co_return;
    }
};

TEST_F(PostTest, UrgentMessagesOpenByThemselvesNewestFirst) {
    StartGame();
    // The listener sits in the boot scene and not in that of a screen, because the test changes
    // screens while it listens.
    const Reading& reading = *engine::Object::Create("Reading", *engine::Scene::Boot())->Add<Reading>();
    const auto send = [](const std::string& id, const std::string& subject, double time) {
        auto message = std::make_shared<UserMessage>();
        message->ID = id;
        message->Subject = subject;
        message->Message = "The lake is where it always was. We are looking into it.";
        message->Urgent = true;
        // Only the order of the times matters here: "newer" is 100 after "older", and "last" is
        // 200 after it.
        message->TimeStamp = std::int64_t(time);
        SerialisableDataList<UserMessage> news;
        news.Add(message);
        Dispatcher::Send(MMessageUpdate::SMsg{.Data = engine::ToJson(news)});
    };
    Open<State::MonsterCollection>();
    send("older", "The lake", 6.39e10);
    send("newer", "The other lake", 6.39e10 + 100);
    // These frames give a message the chance to open wrongly before the check.
    engine::Loop::RunFrames(5);
    EXPECT_FALSE(engine::Object::Find("Confirm")) << "no message opens while the player looks at their creatures";
    EXPECT_TRUE(HasBadge());
    Open<State::Hub>();
    RunUntilCalm();
    EXPECT_EQ(TextOf("Subject"), "The other lake");
    TakePicture("urgent");
    // This one is the newest of the three but arrives while "newer" is open. It has to wait for
    // that one to close and then goes ahead of "older", which gives the order newer, last, older.
    send("last", "The third lake", 6.39e10 + 200);
    RunUntilCalm();
    EXPECT_EQ(TextOf("Subject"), "The other lake") << "a newer message must not replace the open one";
    Press("Confirm");
    RunUntilCalm();
    EXPECT_EQ(TextOf("Subject"), "The third lake");
    Press("Confirm");
    RunUntilCalm();
    EXPECT_EQ(TextOf("Subject"), "The lake");
    Press("Confirm");
    RunUntilCalm();
    EXPECT_FALSE(engine::Object::Find("Subject"));
    EXPECT_FALSE(HasBadge());
    EXPECT_EQ(reading.letters, (std::vector<std::string>{"newer", "last", "older"}))
        << "unreported messages would open again at the next start";
    OpenPost();
    const std::string letters = TextsIn("Letters");
    // The texts are joined in the order of the list, so the smaller position belongs to the letter
    // higher up. The inbox sorts by time, not by when the messages were read.
    EXPECT_LT(letters.find("The third lake"), letters.find("The other lake")) << letters;
}

TEST_F(PostTest, DoubleTapClosesOnlyOneUrgentMessage) {
    StartGame();
    const auto send = [](const std::string& id, double time) {
        auto message = std::make_shared<UserMessage>();
        // The subject repeats the ID, so the text on the screen tells which message is open.
        message->ID = message->Subject = id;
        message->Urgent = true;
        message->TimeStamp = std::int64_t(time);
        SerialisableDataList<UserMessage> news;
        news.Add(message);
        Dispatcher::Send(MMessageUpdate::SMsg{.Data = engine::ToJson(news)});
    };
    Open<State::MonsterCollection>();
    send("older", 6.39e10);
    send("newer", 6.39e10 + 100);
    Open<State::Hub>();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Wait(0.6);
    // A second press within 0.4 seconds of the first now counts as part of a double tap. The
    // animations also run at normal speed, so the second press comes while the first message is
    // still making way.
    engine::Input::double_tap_time = 0.4;
    Press("Confirm");
    Press("Confirm");
    // If both presses had counted, "older" would be closed too.
    EXPECT_EQ(TextOf("Subject"), "older");
    // The wait is longer than the 0.4 seconds, so the next press counts as a new tap.
    Wait(0.8);
    Press("Confirm");
    Press("Confirm");
    // The setting is shared by the whole program, so it must not stay on for what follows.
    engine::Input::double_tap_time = 0;
    Wait(0.6);
    EXPECT_FALSE(engine::Object::Find("Confirm"));
    // A message that arrives after the double taps must still open and close with one press.
    send("last", 6.39e10 + 200);
    Wait(0.6);
    EXPECT_EQ(TextOf("Subject"), "last");
    Press("Confirm");
    Wait(0.6);
    EXPECT_FALSE(engine::Object::Find("Confirm"));
}

TEST_F(PostTest, LeavingTheScreenClosesTheInboxAndPutsOutTheBadge) {
    OpenFirstPost();
    ASSERT_EQ(Records().Messages.Count(), 1);
    Press("Letter");
    EXPECT_TRUE(HasBadge());
    // The only letter has been opened, so leaving the screen leaves nothing unread.
    Open<State::Map>();
    EXPECT_FALSE(HasBadge());

    StateManager::ChangeState<State::Hub>();  // the player taps the inbox while the screen is changing
    MessageSystem::Instance()->Show();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Hub>() && !StateManager::IsChangingState(); }));
    RunUntilCalm();
    // ChangeState returns before the change is over, so the call to Show came too early. The inbox
    // must not turn up once the town is ready.
    EXPECT_FALSE(MessageSystem::Instance()->MenuContent);
    // The stash is left open on purpose, so that the next change of screen has to close it.
    MessageSystem::Instance()->ShowStash();
    Open<State::Map>();
    RunUntilCalm();
    EXPECT_FALSE(engine::Object::Find("LostProperty"));
}

TEST_F(PostTest, ExpiredPresentIsNotOfferedWithItsLetter) {
    OpenFirstPost();
    for (const auto& [id, present] : Records().PendingRewards) {
        // The presents expire while the inbox is already open. The letter sheet must therefore
        // look at the time when it opens, and not rely on what was valid before.
        present->PendingReward.RemovalTime = TimerManager::GetTime() - 1;
        present->PendingReward.RemovalSpan = 0;
    }
    Press("Letter");
    RunUntilCalm();
    EXPECT_TRUE(engine::Object::Find("Paper"));
    EXPECT_FALSE(engine::Object::Find("Take"));
}

TEST_F(PostTest, ClearingUpDeletesLettersAndTakesTheirPresents) {
    OpenFirstPost();
    // With letters present, this asks for confirmation first, and nothing is deleted until Confirm
    // is pressed.
    Press("ClearAll");
    RunUntilCalm();
    TakePicture("post_lake");
    Press("Confirm");
    ASSERT_TRUE(RunUntil([] { return Records().PendingRewards.Count() == 0; }))
        << "the player gets the letter's present";
    RunUntilCalm();
    TakePicture("post_empty");
    EXPECT_EQ(Records().Messages.Count(), 0);
    EXPECT_TRUE(engine::Object::Find("Nothing"));
    // The present was paid out with its letter and has not been moved to the lost things.
    EXPECT_FALSE(engine::Object::Find("Lost"));
    EXPECT_FALSE(HasBadge());
    ClosePost();
}

TEST_F(PostTest, LetterThatArrivesBeforeClearingIsConfirmedIsKept) {
    OpenFirstPost();
    // The question is now open, and the letters to delete are those that were there when it was
    // asked.
    Press("ClearAll");
    SerialisableDataList<UserMessage> late;
    late.Add(std::make_shared<UserMessage>());
    // The late letter has an ID and otherwise default values, which is enough to tell it from the
    // first one.
    late.DataList[0]->ID = "late";
    Dispatcher::Send(MMessageUpdate::SMsg{.Data = engine::ToJson(late)});
    ASSERT_TRUE(RunUntil([] { return Records().Messages.Count() == 2; }));
    Press("Confirm");
    // Of the two letters, just the one from before the question goes.
    ASSERT_TRUE(RunUntil([] { return Records().Messages.Count() == 1; }));
    EXPECT_TRUE(Records().Messages.ContainsKey("late"));
    EXPECT_TRUE(HasBadge());
}

TEST_F(PostTest, EachWeekOneOfTheCreaturesThatLeftWrites) {
    const auto species = [](const char* name) {
        // The name must occur in the monster table, because the record found is used without a
        // check.
        return UtilityMethods::FirstRecord<ContentMonsterData>([&](const auto& row) { return row.TrackingID == name; })
            ->PID;
    };
    BeginDaysAgo(1);
    StartGame();
    const unsigned dawdle = species("dawdle_name"), mizzle = species("mizzle_name");
    const PlayerRecords server(OrvaneAccounts::UserID());
    const auto send_both_away = [&] {
        // The user's record is loaded afresh from the server's side, since SayGoodbye needs it to
        // note who left and where to.
        const auto loading = server.LoadData<UserData>();
        EXPECT_TRUE(RunUntil([&] { return loading.IsDone(); }));
        const auto monster_of = [](unsigned kind) {
            auto monster = std::make_shared<MonsterInitData>();
            monster->tid = kind;
            return monster;
        };
        SayGoodbye(server, *loading.Result(), {monster_of(dawdle)}, NewHome::Lake);
        SayGoodbye(server, *loading.Result(), {monster_of(mizzle)}, NewHome::Work);
    };
    const auto writers_after_check = [&] {  // sends letters that are due, and returns who has written so far
        const auto due = WriteDueLetters(server);
        EXPECT_TRUE(RunUntil([&] { return due.IsDone(); }));
        // Letters are written into the server's records first. They are pushed before the client's
        // messages are read, or the new ones would not be among them.
        const auto stored = server.PushData();
        EXPECT_TRUE(RunUntil([&] { return stored.IsDone(); }));
        std::vector<unsigned> writers;
        // WriterOf gives no value for letters that no creature wrote, such as those for battles or
        // days, so these don't disturb the count.
        for (const auto& [id, message] : Records().Messages)
            if (const auto writer = ContentLetterData::WriterOf(id)) writers.push_back(*writer);
        return writers;
    };
    // Later dates are counted from this fixed day, because the current time moves with each
    // AdvanceTo.
    const engine::DateTime today = TimerManager::UtcNow();
    send_both_away();
    using Writers = std::vector<unsigned>;
    // Both have only just left, and nobody writes in the same week.
    EXPECT_EQ(writers_after_check(), Writers());
    AdvanceTo(today.AddDays(7));
    // Only one letter comes in a week although both creatures could write. The one that left first
    // is the first to do so.
    EXPECT_EQ(writers_after_check(), Writers{dawdle});
    EXPECT_EQ(writers_after_check(), Writers{dawdle}) << "a second check in the same week sends nothing";
    AdvanceTo(today.AddDays(14));
    EXPECT_EQ(writers_after_check(), (Writers{dawdle, mizzle}));
    AdvanceTo(today.AddDays(21));
    EXPECT_EQ(writers_after_check(), (Writers{dawdle, mizzle})) << "both have written, and no other creature has left";
    ExpectServerInSync();
    for (const auto& [id, message] : Records().Messages)
        if (const auto writer = ContentLetterData::WriterOf(id))
            EXPECT_EQ(ReadLetter(*message).sender, writer == dawdle ? "Dawdle" : "Mizzle");
    Open<State::Hub>();
    OpenPost();
    TakePicture("post_from_away");
}

// When all letters have been used, other creatures write them again, but not within half a year.
TEST_F(PostTest, CreaturesThatLeftWriteEveryWeekForTwoYears) {
    StartGame();
    const PlayerRecords server(OrvaneAccounts::UserID());
    const auto send_away = [&](UserData& user) {
        // The count starts again at 0 in each call, so the same six species, 0 to 5, leave every
        // week: two for each of the three homes. There is thus a steady supply of possible
        // writers.
        unsigned species = 0;
        for (const NewHome home : {NewHome::Lake, NewHome::Work, NewHome::Houses})
            for (int i = 0; i < 2; ++i) {
                auto monster = std::make_shared<MonsterInitData>();
                monster->tid = species++;
                SayGoodbye(server, user, {monster}, home);
            }
    };
    struct Written {
        int week = 0;
        // An empty writer means that the letter has not been used yet.
        std::optional<unsigned> writer{};
    };
    std::map<unsigned, Written> written;
    // Messages pile up over the weeks, so the IDs already seen are kept to pick out the new ones.
    std::set<std::string> known;
    const engine::DateTime today = TimerManager::UtcNow();
    // The weeks 0 to 109 span more than two years. They bring 109 letters, far more than the 30
    // that creatures can write, so letters must come round again.
    for (int week = 0; week < 110; ++week) {
        AdvanceTo(today.AddDays(7 * week));
        const auto loading = server.LoadData<UserData>();
        ASSERT_TRUE(RunUntil([&] { return loading.IsDone(); }));
        send_away(*loading.Result());
        const auto due = WriteDueLetters(server);
        ASSERT_TRUE(RunUntil([&] { return due.IsDone(); }));
        const auto stored = server.PushData();
        ASSERT_TRUE(RunUntil([&] { return stored.IsDone(); }));
        int letters = 0;
        for (const auto& [id, message] : Records().Messages) {
            const auto writer = ContentLetterData::WriterOf(id);
            // The writer is tested first, so letters from elsewhere never enter the set. For the
            // others, insert reports false if the ID was seen in an earlier week.
            if (!writer || !known.insert(id).second) continue;
            ++letters;
            // The entry is keyed by the letter's PID and not by the message ID, which differs from
            // writer to writer. A letter that is new to the map gets a blank entry.
            Written& before = written[ContentLetterData::Find(id)->PID];
            if (before.writer) {
                // Half a year is 26 weeks: a letter last used in week 3 may return in week 29 at
                // the earliest.
                EXPECT_GE(week - before.week, 26) << id;
                EXPECT_NE(writer, before.writer) << id;
            }
            before = {week, writer};
        }
        // The comparison becomes 0 or 1 as a number: no letter in week 0, when the first creatures
        // leave, and exactly one in each later week.
        ASSERT_EQ(letters, week > 0) << "in week " << week;
    }
    ExpectServerInSync();
}

TEST_F(PostTest, GiftsAndNewsToAllPlayersReachClientAndServer) {
    StartGame();
    Open<State::Hub>();
    auto gift = std::make_shared<DevPendingRewardsData>();
    gift->PID = "gift";
    gift->TimeStamp = TimerManager::GetTime();
    gift->ValidDuration = 1e6;
    gift->RewardString = "SoftCurrency,30";
    gift->Message[Language::English] = "From all of us";
    Dispatcher::Send(MDevPendingRewardUpdate::SMsg{.Data = gift});
    ASSERT_TRUE(RunUntil([] { return Records().DevPendingRewards.Count() == 1; }));

    OpenPost();
    // The gift reached the client as an offer to all players. Opening the inbox turns it into a
    // present of this player, and the server must agree on that.
    ASSERT_TRUE(RunUntil([] { return Records().PendingRewards.Count() == 1; }));
    ExpectServerInSync();
    TakePicture("post_only_lost");
    EXPECT_FALSE(engine::Object::Find("Nothing"));
    // A present without a letter is not an empty inbox, so a different notice is shown.
    EXPECT_TRUE(engine::Object::Find("OnlyLost"));

    // News that arrives while the inbox is open only appears there when it is next opened.
    auto news = std::make_shared<DevUserMessageData>();
    news->ID = "news";
    news->TimeStamp = TimerManager::GetTime();
    news->ValidDuration = 1e6;
    news->Subject[Language::English] = news->Message[Language::English] = "The lake is full.";
    Dispatcher::Send(MDevUserMessageUpdate::SMsg{.Data = news});
    ASSERT_TRUE(RunUntil(HasBadge));
    Press("ClearAll");
    // No Confirm is pressed here, so the present has to be taken straight away.
    ASSERT_TRUE(RunUntil([] { return Records().PendingRewards.Count() == 0; }))
        << "without letters, the player isn't asked to confirm";
    RunUntilCalm();
    ClosePost();
    // The news arrived while the inbox was open and was not listed, so closing the inbox must not
    // count it as read.
    EXPECT_TRUE(HasBadge());
    OpenPost();
    // Opening the inbox again turns the news into a message of this player, as it did with the
    // gift.
    ASSERT_TRUE(RunUntil([] { return Records().Messages.Count() == 1; }));
    ExpectServerInSync();
}

TEST_F(PostTest, NavigationBarButtonOfTheCurrentScreenClosesTheInbox) {
    player = TestPlayer::Experienced();
    StartGame();
    NavBarView& bars = *NavBarView::Instance();
    const auto is_closed = [] { return !MessageSystem::Instance()->MenuContent; };
    // Each row names a screen, a button that leads to that same screen, and a label for failures.
    // The last row reaches the shop through the coin counter and not through the shop's own
    // button.
    const std::tuple<State::Type, void (NavBarView::*)(), const char*> ways[] = {
        {State::Hub(), &NavBarView::ToHub, "the town"},
        {State::Map(), &NavBarView::ToMap, "the map"},
        {State::Shop(), &NavBarView::ToShop, "the market"},
        {State::Shop(), &NavBarView::TapSoftCurrency, "more coins"}};
    for (const auto& [screen, tap, name] : ways) {
        SCOPED_TRACE(name);
        Open(screen);
        OpenPost();
        (bars.*tap)();
        // No frame has run since the tap, so the button must close the inbox at once and not
        // through a later change of screen.
        EXPECT_TRUE(is_closed());
        RunUntilCalm();
        EXPECT_EQ(StateManager::CurrentState(), screen);
    }
}

TEST_F(PostTest, TapsOnTheInboxDoNotReachTheTownBelow) {
    for (int battle = 0; battle <= 5; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    StartGame();
    Open<State::Hub>();
    const engine::SubscriptionOwner visitor;
    int visits = 0;
    // Counts taps that get through to a building. The expected result is that this is never
    // called.
    HubController::Instance()->HubBuildingTappedEvent.Add(&visitor, [&](BuildingType) { ++visits; });
    OpenPost();
    // The grid has three columns and ten rows, from 500 to 1400, which makes 30 taps across the
    // inbox.
    for (const float x : {200.0f, 540.0f, 800.0f})
        for (float y = 500; y < 1500; y += 100) {
            engine::Input::Press({x, y});
            // Press and release fall in different frames, so that the input code sees both and can
            // take them for a tap.
            engine::Loop::RunFrames(2);
            engine::Input::Release({x, y});
            engine::Loop::RunFrames(2);
        }
    EXPECT_EQ(visits, 0);
}

TEST_F(PostTest, NoLetterIsCutOff) {
    player = TestPlayer::Experienced();
    player.user->starter_pid = 3;
    // These wins add more battle letters to those that the experienced player gets anyway.
    for (int battle = 80; battle <= 84; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    StartGame();
    Open<State::Hub>();
    RunUntilCalm();
    SerialisableDataList<UserMessage> away;
    for (const auto& [pid, letter] : ContentLayer::GetTableContents<ContentLetterData>()) {
        // Letters without a home are not written by creatures that left, so they have to come by
        // the normal way.
        if (letter->From == NewHome::None) continue;
        auto message = std::make_shared<UserMessage>();
        // The message carries just its ID, made for writer 3. The sheet has to find the text and
        // the sender from that.
        message->ID = letter->MessageID(3);
        away.Add(message);
    }
    EXPECT_EQ(away.DataList.size(), 30u);
    Dispatcher::Send(MMessageUpdate::SMsg{.Data = engine::ToJson(away)});
    OpenPost();
    const int count = Records().Messages.Count();
    // The 30 letters from creatures come on top of 12 that the player's own progress has brought.
    // If content is added, both this number and the 30 above may need to change.
    EXPECT_EQ(count, 42);
    Press("Letter");
    for (int i = 0; i < count; ++i) {
        engine::Loop::RunFrames(10);
        TakePicture("letter_" + std::to_string(i));
        // The title, the body and any other text on the sheet are checked, in each of the 42
        // letters.
        for (const engine::Text* text : engine::Object::Find("Paper")->GetAllInChildren<engine::Text>())
            EXPECT_FALSE(text->IsTruncated()) << text->Content();
        // Next is pressed 41 times for 42 letters, because there is nothing to go on to after the
        // last.
        if (i + 1 < count) Press("Next");
    }
    Press("Close");
    RunUntilCalm();
    TakePicture("post_full");
}

}  // namespace
