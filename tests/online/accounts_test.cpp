// The player's account: signing in, changing devices, and the questions about both.
#include <nlohmann/json.hpp>

#include "data/storage/remote_data_saver.h"
#include "devtools/background_work.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "online/server_connector.h"
#include "services/backend.h"
#include "services/document_store.h"
#include "services/identity_provider.h"
#include "services/injected_fault.h"
#include "start/fablecrest_orvane_accounts.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"
#include "start/loading_screen.h"
#include "start/sign_in_buttons.h"
#include "start/upgrade_messages_view.h"

using namespace game;
using engine::Json;
using engine::Object;
using services::Credential;
using services::IdentityProvider;
using AccountType = OrvaneAccounts::AccountType;

// Starts the game with different accounts, connections and saved files, and checks which player
// ends up signed in and what the player is told. Tests set what the providers know through the
// backend, boot the Kernel, press buttons and wait for IsPlaying or for a message. Comparing
// OrvaneAccounts::UserID before and after shows whether the player stayed the same. Faults are
// injected as local objects and last until the end of their block. A second sign-in named
// "elsewhere" plays the part of another device, while the record and document stores are shared by
// both.
class AccountsTest : public GameTest {
protected:
    void TearDown() override {
        // Connection and provider accounts are kept outside the fixture. They are reset here
        // rather than in the tests, so that a test that stops at a failed ASSERT leaves nothing
        // behind for the next one.
        engine::SetNetworkReachable(true);
        for (const char* provider :
             {services::kGameService, services::kGoogle, services::kFacebook, services::kApple}) {
            services::backend::SetProviderAccount(provider, {});
            IdentityProvider::Of(provider).SignOut();
        }
        GameTest::TearDown();
    }

    static OrvaneAccounts& Accounts() { return *OrvaneAccounts::Instance(); }
    // Loaded alone isn't enough, as the loading screen can still cover the game at that moment.
    static bool IsPlaying() {
        return !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded && !Object::FindFirst<LoadingScreen>();
    }
    static bool CanTap(const char* name) { return engine::Finger::CanTap(Object::Find(name)); }
    // The popup's object can exist while it is hidden, so its title must be active as well as have
    // the right words.
    static bool IsTold(const char* words) {
        const Object* report = Object::Find("(singleton) InformationPopUp");
        const Object* title = report ? report->Child("Group/Root/Title") : nullptr;
        return title && title->ActiveInHierarchy() && title->Get<engine::Text>()->Content() == words;
    }
    static bool IsToldOfFailure() { return IsTold("Not signed in"); }
    // Opens the same folder again, as a new start of the program would. Files that a test has
    // changed on disk are then read afresh. The path is copied first, because opening replaces the
    // object it comes from.
    static void CloseGame() {
        const std::filesystem::path folder = engine::PlayerData().Root();
        ASSERT_TRUE(engine::OpenPlayerData(folder));
    }
    // Restarts the program, up to the first screen.
    static void StartAgain() {
        engine::Loop::Restart();
        ASSERT_TRUE(Kernel::Boot());
        ASSERT_TRUE(RunUntil(IsPlaying));
    }
    template <class T>
    static T Wait(engine::Async<T> call) {
        EXPECT_TRUE(RunUntil([&] { return call.IsDone(); }));
        return call.Result();
    }
    // Creates a player who has used this account on another device, and returns their id.
    static std::string OtherPlayer(const Credential& credential, const Json& record) {
        services::SignIn& elsewhere = services::SignIn::Of("elsewhere");
        const services::User user = Wait(elsewhere.WithCredential(credential));
        if (!record.is_null()) Wait(services::RecordStore::Of("DEV").Set("user_data/" + user.id, record));
        Wait(elsewhere.SignOut());
        return user.id;
    }

    const Credential ada{.provider = services::kGoogle, .account = "ada", .name = "Ada", .email = "ada@example.org"};
    const Credential device{.provider = services::kGameService, .account = "1"};
    // The question about another player's progress shows these values. The _csb of 9 appears there
    // as battle 10.
    const Json record = {{"_lvl", 7}, {"_monster_count", 12}, {"_csb", 9}, {"_save", 20}};
};

// ---- The start ----

TEST_F(AccountsTest, NewPlayerIsNotAskedForAnAccountIfNoCompanyKnowsThem) {
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return CanTap("AcceptTerms"); }));
    Press("AcceptTerms");
    ASSERT_TRUE(RunUntil(IsPlaying)) << "no company knows the player on this device, so there is no question";
    EXPECT_EQ(Accounts().CurrentUserAccountType(), AccountType::Guest);
    const std::string player = OrvaneAccounts::UserID();

    // Accepting new terms must not lead to the question about accounts.
    services::backend::SetProviderAccount(services::kGoogle, ada);
    // Makes the game ask for the terms again, this time with a provider that knows the player.
    engine::Preferences::SetInt("TermsAccepted", 0);
    engine::Loop::Restart();
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return CanTap("AcceptTerms"); }));
    Press("AcceptTerms");
    // No button is pressed between the terms and the game. If the question about accounts came up,
    // this wait would fail.
    ASSERT_TRUE(RunUntil(IsPlaying));
    EXPECT_EQ(OrvaneAccounts::UserID(), player);
}

TEST_F(AccountsTest, GuestIsAskedOnceAndStaysTheSamePlayer) {
    services::backend::SetProviderAccount(services::kGoogle, ada);
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return CanTap("AcceptTerms"); }));
    Press("AcceptTerms");
    ASSERT_TRUE(RunUntil([] { return CanTap("PlayAsGuest"); }));
    RunUntilCalm();
    TakePicture("welcome");
    Press("PlayAsGuest");
    ASSERT_TRUE(RunUntil(IsPlaying));
    const std::string player = OrvaneAccounts::UserID();
    EXPECT_NE(player, "");
    EXPECT_EQ(Accounts().CurrentUserAccountType(), AccountType::Guest);
    // The guest's sign-in is kept on the device under this key, which is how the next start finds
    // the same player.
    EXPECT_TRUE(engine::Preferences::GetText("fc-account").starts_with("DEV_"));

    StartAgain();  // goes straight to the first screen, without a tap
    EXPECT_EQ(OrvaneAccounts::UserID(), player);
}

TEST_F(AccountsTest, SigningInWithAnUnusedAccountSaysThatTheGameStartsOver) {
    services::backend::SetProviderAccount(services::kGoogle, ada);
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return CanTap("AcceptTerms"); }));
    Press("AcceptTerms");
    ASSERT_TRUE(RunUntil([] { return CanTap("HasAccount"); }));
    Press("HasAccount");
    Press("GoogleButton");
    // Without this message, a player who picked the wrong account would think that their progress
    // is gone.
    ASSERT_TRUE(RunUntil([] { return IsTold("Nobody knows you there yet"); }));
    engine::Loop::RunFrames(15);
    TakePicture("begins_anew");
    // The message needs no answer, and the start goes on by itself.
    ASSERT_TRUE(RunUntil(IsPlaying));
    EXPECT_EQ(Accounts().CurrentUserAccountType(), AccountType::Full);
}

TEST_F(AccountsTest, StartWithoutAConnectionWaitsAndResumes) {
    services::backend::SetProviderAccount(services::kGoogle, ada);
    // With the terms already accepted, the start gets as far as the connection without a tap.
    engine::Preferences::SetInt("TermsAccepted", 1);
    engine::SetNetworkReachable(false);
    ASSERT_TRUE(Kernel::Boot());
    engine::Loop::RunFrames(200);
    // An empty id means that nobody is signed in yet.
    EXPECT_EQ(OrvaneAccounts::UserID(), "");
    EXPECT_TRUE(TextsIn("Offline").starts_with("No way across")) << "the player must be told why nothing happens";
    engine::SetNetworkReachable(true);
    ASSERT_TRUE(RunUntil([] { return CanTap("PlayAsGuest"); }));
    engine::SetNetworkReachable(false);  // the connection is lost once more
    Press("PlayAsGuest");
    engine::Loop::RunFrames(200);
    EXPECT_EQ(OrvaneAccounts::UserID(), "");
    engine::SetNetworkReachable(true);
    // The choice made without a connection is kept and carried out later, so the player doesn't
    // have to tap a second time.
    ASSERT_TRUE(RunUntil(IsPlaying));
    // Waiting for the connection must not run into the time limit that ends a start without a
    // reply.
    EXPECT_FALSE(ServerConnector::Instance()->IsFatalErrorShown());
}

TEST_F(AccountsTest, SignInWithoutAReplyEndsTheGameWithAMessage) {
    // The reply is held back so long that the start has to give up by itself. A message is better
    // than a loading screen that never ends.
    const services::InjectedFault trouble(services::SignIn::Of(), {.delay = 1000});
    ASSERT_TRUE(Kernel::Boot());
    EXPECT_TRUE(
        RunUntil([] { return !ServerConnector::IsNull() && ServerConnector::Instance()->IsFatalErrorShown(); }));
}

TEST_F(AccountsTest, DamagedRecordEndsTheGameAndIsNotOverwritten) {
    StartGame();
    const std::string path = "user_data/" + OrvaneAccounts::UserID();
    // The level is a word where a number is expected, so the record can be fetched but not
    // understood.
    Wait(services::RecordStore::Of("DEV").Set(path, {{"_save", 20}, {"_lvl", "many"}}));
    engine::Loop::Restart();
    ASSERT_TRUE(Kernel::Boot());
    EXPECT_TRUE(
        RunUntil([] { return !ServerConnector::IsNull() && ServerConnector::Instance()->IsFatalErrorShown(); }));
    // If the game went on with default values and saved them, the last copy of the player's
    // progress would be lost.
    EXPECT_EQ(Wait(services::RecordStore::Of("DEV").Get(path + "/_lvl")), Json("many"));

    // The next start uses a backup, so that the player isn't locked out.
    CloseGame();
    StartAgain();
    EXPECT_EQ(DataLayer::Instance()->UserGameData->lvl, 1);
    EXPECT_TRUE(RunUntil([] { return Object::Find("News"); })) << "the player has to be told that progress was lost";
}

TEST_F(AccountsTest, PlayerCanStartOverIfAllSavedDataIsDamaged) {
    ASSERT_TRUE(engine::PlayerData().Write("cloud.db", "wet"));
    // The copy from the last start is damaged as well, so there is no backup to fall back on.
    ASSERT_TRUE(engine::PlayerData().Write("cloud.last_start.db", "wet, too"));
    CloseGame();
    engine::Preferences::SetInt("TermsAccepted", 1);
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return CanTap("BeginAnew"); }));
    const std::string words = Object::Find("Damaged")->Child("Panel/Message")->Get<engine::Text>()->Content();
    // The message names both files, so that the player can find them and keep a copy.
    for (const char* file : {"cloud.db", "cloud.last_start.db"})
        EXPECT_NE(words.find(engine::PlayerData().PathOf(file)), words.npos) << words;
    engine::Loop::RunFrames(30);  // a tap beside a pop-up that has only just opened is ignored
    TakePicture("damaged");
    engine::Input::Press({20, 20});  // a tap beside the question must not close it, as it would never come back
    engine::Loop::RunFrames(2);
    engine::Input::Release({20, 20});
    for (int step = 0; step < 250; ++step) {  // 25 seconds, during which the game also loads its content
        engine::Loop::Step(0.1);
        // Game time runs faster than real time here. Waiting at each step lets the loading keep up
        // with it.
        WaitForBackgroundWork();
    }
    EXPECT_FALSE(Object::Find("Slow")) << "the network isn't to blame if the player takes their time";
    Press("BeginAnew");
    ASSERT_TRUE(RunUntil(IsPlaying));
    // Starting over sets the old file aside under another name instead of deleting it.
    EXPECT_EQ(engine::PlayerData().Read("cloud.damaged.db").bytes, "wet");
}

// ---- One device at a time ----

TEST_F(AccountsTest, SignInOnAnotherDeviceEndsThisSession) {
    StartGame();
    const std::string player = OrvaneAccounts::UserID();
    // Writes a foreign session id into the player's entry, as another device does when it signs
    // in, and gives the game a few frames to notice.
    const auto enter = [&](const char* device) {
        Wait(services::DocumentStore::Instance().Write("user_session_data", player, {{"session_id", device}}));
        engine::Loop::RunFrames(5);
    };
    // The game's own entry is written at the start as well and must not be taken for that of
    // another device.
    engine::Loop::RunFrames(60);
    EXPECT_FALSE(ServerConnector::Instance()->IsFatalErrorShown());
    enter("another device");
    EXPECT_TRUE(ServerConnector::Instance()->IsFatalErrorShown());
    // This device must not overwrite what the other one saves from now on.
    Wait(RemoteDataSaver::Instance()->SaveData("UserData", R"({"_lvl": 99})"));
    EXPECT_NE(Wait(services::RecordStore::Of("DEV").Get("user_data/" + player + "/_lvl")), Json(99));
    // Messages to the server have to stop too. The prepared reply records the requests that reach
    // it, and there must be none.
    auto& keys = ReplyWith(MKeyData::SMsg{});
    Dispatcher::Send(MKeyData::CMsg{.UserID = player});
    EXPECT_TRUE(keys.Requests.empty());

    // At the next start on this device, the record of the other device's session still exists. It must not end the new
    // session.
    StartAgain();
    engine::Loop::RunFrames(60);
    EXPECT_FALSE(ServerConnector::Instance()->IsFatalErrorShown());
    GameBaseLoader::Instance()->ReloadGame();
    // The reference turns false when the old loader is destroyed. Without it, IsPlaying would be
    // true at once, because the old loader is still there and loaded.
    const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
    ASSERT_TRUE(RunUntil([&] { return !before && IsPlaying(); }));
    engine::Loop::RunFrames(60);
    EXPECT_FALSE(ServerConnector::Instance()->IsFatalErrorShown());
    // Ignoring the old entry must not switch the watch off. A new sign-in elsewhere still has to
    // end the session after a reload.
    enter("another device");
    EXPECT_TRUE(ServerConnector::Instance()->IsFatalErrorShown());
}

TEST_F(AccountsTest, OldEntryOfAnotherDeviceDoesNotEndTheSession) {
    StartGame();
    Wait(services::DocumentStore::Instance().Write("user_session_data", OrvaneAccounts::UserID(),
                                                   {{"session_id", "another device"}}));
    engine::Loop::Restart();
    {
        // While the document store is closed, the game can't replace the entry of the other
        // device. It gets past the sign-in in this state, and the store opens again at the end of
        // the block.
        const services::InjectedFault closed(services::DocumentStore::Instance(), {.failure = "closed"});
        ASSERT_TRUE(Kernel::Boot());
        ASSERT_TRUE(RunUntil([] { return !OrvaneAccounts::UserID().empty(); }));
        engine::Loop::RunFrames(30);
    }
    ASSERT_TRUE(RunUntil(IsPlaying));
    engine::Loop::RunFrames(60);
    EXPECT_FALSE(ServerConnector::Instance()->IsFatalErrorShown());
    Wait(services::DocumentStore::Instance().Write("user_session_data", OrvaneAccounts::UserID(),
                                                   {{"session_id", "another device"}}));
    EXPECT_TRUE(RunUntil([] { return ServerConnector::Instance()->IsFatalErrorShown(); }))
        << "this device has written its own entry by now";
}

// ---- Accounts with other providers ----

TEST_F(AccountsTest, GuestWhoLinksAnAccountStaysTheSamePlayer) {
    StartGame();
    const std::string player = OrvaneAccounts::UserID();
    auto* accounts = FablecrestOrvaneAccounts::TypedInstance();
    const Object* settings = engine::Copy(engine::Template::Define("accounts_test/settings", R"({
        "OrvaneAccountsButton": { "SignInButton": "In", "SignOutButton": "Out" }, "children": [{ "name": "In" }, { "name": "Out" }]
    })"));
    auto* button = settings->Get<OrvaneAccountsButton>();
    button->RefreshButtonVisibility();
    EXPECT_FALSE(settings->ActiveSelf()) << "no company knows the player, so there is nothing to link";
    services::backend::SetProviderAccount(services::kGoogle, ada);
    button->RefreshButtonVisibility();
    // Exactly one of the two buttons may be visible, so the helper checks this each time before it
    // answers.
    const auto offers_sign_in = [&] {
        EXPECT_NE(settings->Child("In")->ActiveSelf(), settings->Child("Out")->ActiveSelf());
        return settings->Child("In")->ActiveSelf();
    };
    button->ShowAccountOptions();
    RunUntilCalm();
    TakePicture("options");
    EXPECT_FALSE(Object::Find("AppleButton")) << "only companies that know the player are offered";
    {
        const services::InjectedFault trouble(IdentityProvider::Of(services::kGoogle), {.player_cancels = true});
        Press("GoogleButton");
        ASSERT_TRUE(RunUntil(IsToldOfFailure));
    }
    // The handle has to be set after a failure as well, otherwise whoever waits for the choice
    // would wait forever.
    EXPECT_TRUE(accounts->AccountOptionsWaitHandle.IsSet());
    engine::Loop::RunFrames(10);
    TakePicture("failed");
    EXPECT_EQ(accounts->CurrentUserAccountType(), AccountType::Guest);

    EXPECT_TRUE(offers_sign_in());
    // A cancelled attempt must leave nothing behind that blocks the next one.
    button->ShowAccountOptions();
    Press("GoogleButton");
    ASSERT_TRUE(RunUntil([&] { return accounts->CurrentUser->name == "Ada"; }));
    EXPECT_EQ(accounts->CurrentUserAccountType(), AccountType::Full);
    // Linking adds the account to the existing player. A new id here would mean that the guest's
    // progress was left behind.
    EXPECT_EQ(OrvaneAccounts::UserID(), player);
    EXPECT_EQ(accounts->GetCurrentUserNameFromProvider(), "ada@example.org");
    // The button has to notice the change by itself within these frames, as nobody refreshes it
    // here.
    engine::Loop::RunFrames(2);
    EXPECT_FALSE(offers_sign_in());
}

TEST_F(AccountsTest, AccountOfAnotherPlayerIsOnlyUsedAfterAQuestion) {
    StartGame();
    // The other player signs in through a separate object, so the guest remains the current player
    // on this device.
    const std::string guest = OrvaneAccounts::UserID(), other = OtherPlayer(ada, record);
    services::backend::SetProviderAccount(services::kGoogle, ada);
    auto* accounts = FablecrestOrvaneAccounts::TypedInstance();
    accounts->HandleGoogleClicked();
    ASSERT_TRUE(RunUntil([] { return CanTap("UseSave"); }));
    EXPECT_EQ(TextOf("Level"), "Level 7");
    EXPECT_EQ(TextOf("Monsters"), "Creatures: 12");
    EXPECT_EQ(TextOf("Battle"), "Reached battle 10");
    RunUntilCalm();
    TakePicture("other");
    Press("Cancel");
    // Declining counts as a sign-in that failed, and the guest goes on playing.
    ASSERT_TRUE(RunUntil(IsToldOfFailure));
    EXPECT_EQ(OrvaneAccounts::UserID(), guest);

    accounts->HandleGoogleClicked();
    Press("UseSave");
    ASSERT_TRUE(RunUntil([] { return Object::Find("Moved"); }));
    EXPECT_EQ(OrvaneAccounts::UserID(), other);
    RunUntilCalm();
    TakePicture("moved");
    // The game still has the guest's records, and must not save them for the other player.
    Wait(RemoteDataSaver::Instance()->SaveData("UserData", R"({"_lvl": 1})"));
    EXPECT_EQ(Wait(services::RecordStore::Of("DEV").Get("user_data/" + other + "/_lvl")), Json(7));
    Press("SystemMessageOK");
    // The records in memory belong to the guest, so the game has to end and load those of the
    // other player at the next start.
    EXPECT_TRUE(engine::Loop::IsQuitting());
}

// ---- The device's game service, which needs no sign-in ----

TEST_F(AccountsTest, GameServiceSignsInNewPlayersAndIsLinkedToGuests) {
    engine::Preferences::SetInt("TermsAccepted", 1);
    services::backend::SetProviderAccount(services::kGameService, device);
    StartAgain();  // without a question
    const std::string player = OrvaneAccounts::UserID();
    EXPECT_EQ(Accounts().CurrentUserAccountType(), AccountType::Social);
    // No guest sign-in is stored, because the game service recognises the player at each start.
    EXPECT_EQ(engine::Preferences::GetText("fc-account"), "");

    Wait(services::SignIn::Of().SignOut());
    services::backend::SetProviderAccount(services::kGameService, {});
    engine::Loop::Restart();
    StartGame();
    const std::string guest = OrvaneAccounts::UserID();
    EXPECT_NE(guest, player);
    // Account 1 already belongs to the first player. A second, unused one is needed to show that
    // it is linked to the guest instead of starting a new player.
    services::backend::SetProviderAccount(services::kGameService,
                                          Credential{.provider = services::kGameService, .account = "2"});
    StartAgain();
    EXPECT_EQ(OrvaneAccounts::UserID(), guest);
    EXPECT_EQ(Accounts().CurrentUserAccountType(), AccountType::Social);
}

TEST_F(AccountsTest, GameServiceDoesNotReplaceTheProgressOfAGuest) {
    StartGame();
    const std::string guest = OrvaneAccounts::UserID(), other = OtherPlayer(device, record);
    services::backend::SetProviderAccount(services::kGameService, device);
    // The guest needs progress of their own, as without it there would be nothing to ask about.
    Wait(services::RecordStore::Of("DEV").Set("user_data/" + guest, record));
    engine::Loop::Restart();
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return CanTap("UseSave"); }));
    engine::Loop::RunFrames(4000);  // there is no time limit for the answer
    EXPECT_FALSE(ServerConnector::Instance()->IsFatalErrorShown());
    Press("Cancel");
    ASSERT_TRUE(RunUntil(IsPlaying));
    EXPECT_EQ(OrvaneAccounts::UserID(), guest);
    StartAgain();  // without the question: the player has declined

    // While the records can't be read, the guest may have progress to lose, and stays signed in.
    engine::Preferences::Delete("social-auth-canceled");
    engine::Loop::Restart();
    {
        const services::InjectedFault closed(services::RecordStore::Of("DEV"), {.failure = "closed"});
        ASSERT_TRUE(Kernel::Boot());
        ASSERT_TRUE(RunUntil([] { return !OrvaneAccounts::IsNull() && Accounts().Initialised; }));
        EXPECT_EQ(OrvaneAccounts::UserID(), guest);
    }
    // The decision was made while the store was closed, so the start goes on as the guest and no
    // question appears.
    ASSERT_TRUE(RunUntil(IsPlaying));
    EXPECT_EQ(OrvaneAccounts::UserID(), guest);

    Wait(services::RecordStore::Of("DEV").Remove("user_data/" + guest));
    engine::Preferences::Delete("social-auth-canceled");
    StartAgain();  // the guest has no progress to lose now, so the other player is signed in without a question
    EXPECT_EQ(OrvaneAccounts::UserID(), other);
}
