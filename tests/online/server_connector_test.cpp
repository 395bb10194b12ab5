// The messages to the player about the connection, and what their buttons do.
#include "online/server_connector.h"

#include "content/loader/data_loader.h"
#include "core/input_gate.h"
#include "data/messages/battles.h"
#include "engine/anim/animated.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/http.h"
#include "game_test.h"
#include "navigation/state_manager.h"
#include "online/exponential_fall_off.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "start/game_base_loader.h"

using namespace game;
using engine::Object;

// Starts the whole game for each test. The messages are children of the object "(singleton)
// ServerConnector", found by a short name such as "End", "Offline" or "Slow", and the helpers look
// at those objects directly instead of asking the connector what it believes to be showing.
class ConnectionTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
    }
    // These two settings belong to the engine and not to the game, so they would leak into the
    // next test. googletest calls TearDown even after a failed ASSERT has ended the test early,
    // which makes this the right place to put them back.
    void TearDown() override {
        engine::SetNetworkReachable(true);
        engine::Device().system.clear();
        GameTest::TearDown();
    }
    // A connector or message that doesn't exist counts as not shown, so this can be polled at a
    // time when the object may still be missing.
    static bool IsShown(const char* message) {
        const Object* object = Object::Find("(singleton) ServerConnector");
        const Object* popup = object ? object->Child(message) : nullptr;
        return popup && popup->ActiveSelf();
    }
    // Joins title and text as "Title: Message". Unlike IsShown it needs the message to exist, and
    // it doesn't check that the message is visible.
    static std::string Read(const char* message) {
        const Object* panel = Object::Find("(singleton) ServerConnector")->Child(message)->Child("Panel");
        return panel->Child("Title")->Get<engine::Text>()->Content() + ": " +
               panel->Child("Message")->Get<engine::Text>()->Content();
    }
    // Moves the engine's time on in steps of 0.1 seconds, however long they really take. Rounding
    // can add a step: ten times 0.1 adds up to slightly less than 1, so Wait(1) makes eleven
    // steps. Checks close to a time limit need that much room.
    static void Wait(double seconds) {
        for (double time = 0; time < seconds; time += 0.1) engine::Loop::Step(0.1);
    }
    static ServerConnector& Connector() { return *ServerConnector::Instance(); }
};

// ---- Messages that end the game ----

TEST_F(ConnectionTest, CriticalErrorShowsItsNumberAndEndsTheGame) {
    // The input is limited beforehand so that the later check of InputLimited proves that a
    // critical error lifts the limit.
    EventSystemSingleton::LimitInput({});
    Dispatcher::Send(MDBAccessError::SMsg{.Error = ErrorType::GCDownloadFailed, .MessageID = "MUserLogin"});
    EXPECT_EQ(
        Read("End"),
        "Something came loose: A part of the game is missing or damaged. Please install the game again. You won't "
        "lose any progress. Error: 22");
    // A second error while the first is still showing replaces the text in the same message.
    Dispatcher::Send(MDBAccessError::SMsg{.Error = ErrorType::OrvaneAccountsError, .MessageID = "MUserLogin"});
    EXPECT_EQ(Read("End"),
              "Something came loose: The game can't go on like this. Please start it again. It goes on from what is "
              "saved. Error: 21");
    EXPECT_FALSE(EventSystemSingleton::Instance()->InputLimited);
    EventSystemSingleton::SwitchInput(false);
    Wait(0.5);
    TakePicture("end");
    EXPECT_TRUE(EventSystemSingleton::PermitInput("SystemMessageOK"))
        << "the button also works while a screen changes behind it";

    // The same 1.5 seconds without a network do open the offline message in
    // OfflineMessageDisappearsWhenTheConnectionIsBack, so its absence here is due to the message
    // that is already open.
    engine::SetNetworkReachable(false);
    Wait(1.5);
    EXPECT_FALSE(IsShown("Offline")) << "no other message may cover this one";
    Press("SystemMessageOK");
    EXPECT_TRUE(engine::Loop::IsQuitting());
}

TEST_F(ConnectionTest, RefusedRequestIsReportedAndReloadsTheGame) {
    // Stands for a caller that is waiting for the reply. The refusal has to end this wait as well,
    // or the cover would still lie over the reloaded game.
    ServerWait::Show();
    Dispatcher::Send(MBattleRaid::CMsg{.UserID = OrvaneAccounts::UserID(), .BattleID = 1});  // needs a raid ticket
    ASSERT_TRUE(RunUntil([] { return IsShown("TooLate"); }));
    Wait(0.5);
    TakePicture("too_late");
    Press("SystemMessageOK");
    // IsNull is asked before Instance because there may be no loader for a while during the
    // reload. The game may come back on the map or in the hub; either will do, once the change of
    // state is over.
    EXPECT_TRUE(RunUntil([] {
        return !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded && !StateManager::IsChangingState() &&
               (StateManager::IsState<State::Map>() || StateManager::IsState<State::Hub>());
    })) << "the game has to reload";
    EXPECT_FALSE(ServerWait::Showing() || engine::Loop::IsQuitting());
}

TEST_F(ConnectionTest, ExpiredSessionEndsTheGame) {
    Dispatcher::Send(MUvoSessionExpired::SMsg());
    Wait(0.5);
    TakePicture("elsewhere");
    EXPECT_TRUE(Read("Elsewhere").starts_with("You are elsewhere: "));
    Press("SystemMessageOK");
    EXPECT_TRUE(engine::Loop::IsQuitting());
}

TEST_F(ConnectionTest, VersionThatCannotBePlayedSaysWhy) {
    ServerConnector::ShowAppVersionPopup(nullptr);
    EXPECT_TRUE(Read("Version").starts_with("A new edition: ")) << Read("Version");
    // The same call with the same null entry now gives another message, because of the device's
    // system alone: 4.4 is below the 5.0 that the game needs.
    engine::Device().system = "Phone OS 4.4 / API-19 (k)";
    ServerConnector::ShowAppVersionPopup(nullptr);
    EXPECT_EQ(Read("Version"), "This is as far as it goes: Duskmere needs a newer system: version 5.0 or later.");
    // With an entry, its maintenance texts take precedence over the complaint about the system,
    // which is still set to 4.4. The title is a text id and turns into "Duskmere", while the body
    // isn't one and appears as it stands.
    VersionToServerEntry rest;
    rest.MaintenanceTitle = "LOC_APP_TITLE";
    rest.MaintenanceBody = "Back at six.";
    ServerConnector::ShowAppVersionPopup(std::make_shared<VersionToServerEntry>(rest));
    EXPECT_EQ(Read("Version"), "Duskmere: Back at six.") << "both text ids and plain texts are possible";
    Wait(0.5);
    Press("SystemMessageOK");
    EXPECT_TRUE(engine::Loop::IsQuitting());
}

// A conversation or a lesson behind a message may limit the input.
TEST_F(ConnectionTest, ButtonsOfMessagesWorkWhileInputIsLimited) {
    // No message is open at this point, so the search has to include inactive objects. The buttons
    // of a new message are covered as well, provided that their parent is called "Buttons".
    for (const auto* button : Connector().GetObject()->GetAllInChildren<engine::Button>(true))
        if (button->GetObject()->Parent()->Name() == "Buttons")
            EXPECT_TRUE(EventSystemSingleton::InputAlwaysAllowed(button->Name())) << button->GetObject()->Path();
}

TEST_F(ConnectionTest, NewContentIsReportedAtTheNextScreenChange) {
    // The flag alone doesn't interrupt the player. It is the change of state after it that brings
    // up the message.
    DataLoader::Instance()->PendingDataChanges = true;
    StateManager::ChangeState<State::Hub>();
    ASSERT_TRUE(RunUntil([] { return Connector().IsFatalErrorShown(); }));
    Wait(1);
    TakePicture("news");
    EXPECT_TRUE(Read("End").starts_with("News from the valleys: "));
    Press("SystemMessageOK");
    EXPECT_TRUE(engine::Loop::IsQuitting()) << "the button has to work though the curtain is down";
}

// ---- Messages after which the game continues ----

TEST_F(ConnectionTest, OfflineMessageDisappearsWhenTheConnectionIsBack) {
    engine::SetNetworkReachable(false);
    Wait(1.5);
    TakePicture("offline");
    EXPECT_TRUE(Read("Offline").starts_with("No way across: "));
    // The handle follows the connection together with the message: it is unset while the network
    // is away and set again afterwards, so whatever waits for it is held up for just that time.
    EXPECT_FALSE(Connector().InternetConnectivityWaitHandle.IsSet());
    engine::SetNetworkReachable(true);
    Wait(1.5);
    EXPECT_FALSE(IsShown("Offline"));
    EXPECT_TRUE(Connector().InternetConnectivityWaitHandle.IsSet());
}

TEST_F(ConnectionTest, SlowOperationShowsAMessageUntilItIsDone) {
    engine::Signal over, quick;
    // Both operations get 5 seconds. One is done after 4 and must not cause a message; the other
    // is still running after 6.5, so the message that shows then is due to that one alone, and
    // goes away when it is done.
    ServerConnector::QueueTimeoutFireAndForget(5, over);
    ServerConnector::QueueTimeoutFireAndForget(5, quick);
    Wait(4);
    EXPECT_FALSE(IsShown("Slow"));
    quick.Set();
    Wait(2.5);
    TakePicture("slow");
    EXPECT_TRUE(IsShown("Slow"));
    over.Set();
    Wait(1.5);
    EXPECT_FALSE(IsShown("Slow"));

    // The game tries a download that is refused for half a minute.
    const double start = engine::Clock::RealNow();
    WebRequestExponentialFallOff("http://127.0.0.1:1/", {});
    ASSERT_TRUE(RunUntil([] { return IsShown("Slow"); }));
    // Measured with the real clock, not in the steps of Wait, as the attempts to connect take real
    // time.
    EXPECT_LT(engine::Clock::RealNow() - start, 6) << "the player must soon be told why the game waits";
}

TEST_F(ConnectionTest, InputIsBlockedDuringASaveMigration) {
    // The caller has to end what it began: the message stays and input remains blocked until the
    // same method is called with false. "Anything" is no button's name; it stands for whatever the
    // player might touch.
    Connector().ShowSaveMigrationPopup(true);
    Wait(0.5);
    TakePicture("moving");
    EXPECT_TRUE(Read("Moving").starts_with("Moving house: "));
    EXPECT_FALSE(EventSystemSingleton::PermitInput("Anything"));
    Connector().ShowSaveMigrationPopup(false);
    Wait(0.5);
    EXPECT_FALSE(IsShown("Moving"));
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Anything"));
}

TEST_F(ConnectionTest, LostSessionReloadsTheGame) {
    // This reference becomes empty when its loader is destroyed. Asking Instance again wouldn't
    // tell a reload, since a new loader may already have taken the old one's place.
    const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
    Dispatcher::Send(MUserReconnection::SMsg{.Success = true});
    Wait(1);
    EXPECT_TRUE(before);
    ServerWait::Show();
    Dispatcher::Send(MUserReconnection::SMsg{.Success = false});
    // No frame runs between sending the message and this check, so the wait has to end while the
    // message is being handled.
    EXPECT_FALSE(ServerWait::Showing());
    EXPECT_TRUE(RunUntil([&] { return !before; }));
}

// ---- Waiting for the server ----

TEST_F(ConnectionTest, InputIsBlockedUntilTheWaitForTheServerEnds) {
    // The delay and the fading of the cover are what is measured here, so animations must run at
    // their normal speed.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    // Input is already off when the wait begins, and still Hide has to leave it permitted.
    EventSystemSingleton::SwitchInput(false);
    ServerWait::Show();
    const Object* veil = ServerWait::Instance()->GetObject()->Child("Content");
    Wait(0.2);
    EXPECT_EQ(engine::Canvas::AlphaOf(veil), 0) << "the cover appears later than most replies";
    Wait(0.8);
    EXPECT_EQ(engine::Canvas::AlphaOf(veil), 1);
    TakePicture("wait");
    EXPECT_TRUE(ServerWait::Showing());
    EXPECT_EQ(TextOf("Words"), "Waiting for an answer…");
    EXPECT_FALSE(EventSystemSingleton::PermitInput("Anything"));
    ServerWait::Hide();
    EXPECT_FALSE(ServerWait::Showing());
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Anything"));
}

TEST_F(ConnectionTest, SearchForAnOpponentCanBeCancelled) {
    int first = 0, second = 0;
    ServerWait::Show("Looking for somebody", "Never mind", "Zoë", 1200, [&] { ++first; });
    // The second call comes while the first wait is still showing, and replaces its texts and its
    // action instead of queueing behind it.
    ServerWait::Show("Found", "Never mind", "Clay", 900, [&] { ++second; });
    Wait(1);
    TakePicture("opponent");
    Press("Cancel");
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1) << "only the latest action is called";
    ServerWait::Hide();
}

namespace {

// The wait lives inside this coroutine, so its result has to be copied out before the coroutine
// ends. Both references are used after the first suspension, so the caller's variables must
// outlive it.
engine::Async<void> Ask(bool& answered, bool& timed_out) {
    WaitForServerResponse wait([&answered] { return answered; }, "MShopConfig", 30);
    co_await wait;
    timed_out = wait.TimedOut;
}

}  // namespace

TEST_F(ConnectionTest, MissingReplyEndsTheGame) {
    // timed_out starts as true so that the later false proves that Ask has run to its end and
    // written it.
    bool answered = false, timed_out = true;
    auto asking = Ask(answered, timed_out);
    Wait(20);
    answered = true;
    Wait(0.2);
    EXPECT_TRUE(asking.IsDone());
    EXPECT_FALSE(timed_out);

    answered = false;
    asking = Ask(answered, timed_out);
    engine::SetNetworkReachable(false);
    Wait(60);  // time without a connection doesn't count towards the limit of 30 seconds
    engine::SetNetworkReachable(true);
    for (int tenth = 0; tenth < 600; ++tenth) {  // time in which nothing can be saved doesn't count, either
        // Six hundred waits of one step each make 60 seconds, twice the limit, with the problem
        // reported anew before each step.
        engine::ReportUnsaved(engine::FileProblem::Full);
        Wait(0.1);
    }
    engine::ReportUnsaved(engine::FileProblem::None);
    // Of the time since the second question, just this part counts: 29 seconds are below the limit
    // of 30, and 2 more make 31, which ends the game.
    Wait(29);
    EXPECT_FALSE(IsShown("End"));
    Wait(2);
    EXPECT_TRUE(timed_out);
    EXPECT_TRUE(Read("End").ends_with("It goes on from what is saved. Error: 3"));
}
