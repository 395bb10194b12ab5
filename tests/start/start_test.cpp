// Starts the whole game with its own content: scenes, texts, tables, and the first replies of the server.

#include <malloc.h>

#include <set>

#include "app/frame_pacer.h"
#include "bodies/figure.h"
#include "content/bundles/bundle_loader.h"
#include "content/localisation/localisation_manager.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/game_session.h"
#include "core/input_gate.h"
#include "core/messages/session.h"
#include "data/layer/data_layer.h"
#include "engine/base/log.h"
#include "engine/platform/preferences.h"
#include "engine/ui/finger.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/clock/timer_manager.h"
#include "online/tcp_client.h"
#include "server/core/dev_server.h"
#include "shop/ads.h"
#include "shop/shop.h"
#include "start/game_base_loader.h"
#include "start/initial_save_handler.h"
#include "start/kernel.h"
#include "start/loading_bar.h"
#include "start/loading_screen.h"
#include "start/splash_screen.h"
#include "start/user_selection.h"
#include "tutorial/dialogue/dialogue_system.h"

using namespace game;
using engine::Object;

namespace {

using StartWithoutFilesTest = GameTest;

// Boots the real game and steps its loop until a condition holds, in most tests until the map is
// open. The first tests follow the normal way there; the later ones disturb it with a silent
// store, reloads at awkward moments, an unfinished request, a pause or a change of language. A
// reload replaces singletons such as GameBaseLoader, so tests keep an engine::Ref to the old one:
// it becomes false when that object is destroyed, which tells the new game from the old.
TEST_F(StartWithoutFilesTest, TheGameQuitsAndGivesTheReason) {
    ASSERT_TRUE(engine::OpenPackage(engine::PlayerData().Root()));  // a folder without scenes
    EXPECT_FALSE(Kernel::Boot());
    EXPECT_EQ(Kernel::Failure(), "The boot scene is missing or damaged");
    EXPECT_TRUE(engine::Loop::IsQuitting());
}

class StartTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        DialogueSystem::AutoContinueDelay = -1;  // the greeting of a new player stays open
    }
    // The state alone isn't enough: the change to the map may still be running, or the loading
    // screen may still be there.
    static bool IsOnMap() {
        return StateManager::IsState<State::Map>() && !StateManager::IsChangingState() &&
               !Object::FindFirst<LoadingScreen>();
    }
    // With the terms already accepted, loading doesn't stop to wait for a tap. The function
    // returns void because ASSERT_TRUE leaves it with a plain return.
    static void BootToMap() {
        engine::Preferences::SetInt("TermsAccepted", 1);
        ASSERT_TRUE(Kernel::Boot());
        ASSERT_TRUE(RunUntil(IsOnMap));
    }
    // Adds one for each root to the components found from it, so a root that was left behind
    // counts even if it has no components.
    static size_t ObjectCount() {
        size_t count = 0;
        for (const engine::Scene* scene : engine::Scene::Loaded())
            for (const Object* root : scene->Roots())
                count += root->GetAllInChildren<engine::Component>(true).size() + 1;
        return count;
    }
};

// Returns all progress that was reported to the loading bar.
std::string ReportedSteps(const engine::LogCapture& log) {
    // The prefix "Loaded: " has 8 characters. Each step is followed by a space, also the last one,
    // so an expected string must end with a space.
    std::string steps;
    for (const engine::LogLine& line : log.Lines())
        if (line.text.starts_with("Loaded: ")) steps += line.text.substr(8) + " ";
    return steps;
}

}  // namespace

TEST_F(StartTest, ANewPlayerAcceptsTheTermsAndComesToTheMap) {
    engine::LogCapture log;
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(Object::Find("AcceptTerms")); }));
    EXPECT_TRUE(Object::Find("Lake"));
    EXPECT_EQ(TextsIn("LoadingBackground"), "Duskmere") << "the first screen must show the lake and the game's name";
    // Loading stops at 60 percent until the player accepts the terms; the steps from 65% on come
    // after the tap.
    EXPECT_EQ(LoadingBar::Instance()->TargetPercentage, 0.6f);
    EXPECT_FALSE(GameBaseLoader::Instance()->GameReloadOnReconnect);
    engine::Finger::Tap("AcceptTerms");

    ASSERT_TRUE(RunUntil(IsOnMap));
    // The log was opened before Boot, so it has the first step too. The comparison is exact: a
    // step that is added, left out, repeated or moved changes this string.
    EXPECT_EQ(ReportedSteps(log), "10% 15% 30% 35% 40% 50% 60% 65% 70% 71% 72% 73% 74% 75% 76% 85% 90% 92% 96% 100% ");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    EXPECT_FALSE(TCPClient::IsNull()) << "the game must look up its server";
    EXPECT_GT(engine::Preferences::GetInt("TermsAccepted"), 0);
    EXPECT_EQ(DataLayer::Instance()->UserGameData->lvl, 1);
    EXPECT_TRUE(RunUntil([] { return DialogueSystem::Instance()->IsRunning(); })) << "a new player must be greeted";
    EXPECT_EQ(engine::Scene::Active()->Name(), "map_landing_stage");
}

TEST_F(StartTest, SeveralLoadingStepsRunPerPictureDuringTheSplashScreen) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    ASSERT_TRUE(Kernel::Boot());
    app::FramePacer pace;
    // Plays the part of the main loop and counts the steps that it takes until ten more pictures
    // are due. Nothing is drawn, so the answer of IsPictureDue isn't used.
    const auto frames_for_ten_pictures = [&] {
        int frames = 0;
        for (const int until = pace.Pictures() + 10; pace.Pictures() < until; ++frames) {
            pace.Watch();
            engine::Loop::Step(pace.Frame());
            pace.IsPictureDue();
        }
        return frames;
    };
    ASSERT_TRUE(RunUntil(SplashScreen::IsIntroducing));
    // More than 50 steps for ten pictures means more than five loading steps for each. After the
    // splash screen it must be exactly one.
    EXPECT_GT(frames_for_ten_pictures(), 50);
    ASSERT_TRUE(RunUntil([] { return !SplashScreen::IsIntroducing(); }));
    EXPECT_EQ(frames_for_ten_pictures(), 10);
}

TEST_F(StartTest, TextsTakeTurnsWhileThePlayerWaits) {
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil([] { return Object::Find("AcceptTerms"); }));
    std::vector<std::string> shown;
    std::vector<double> times;
    ASSERT_TRUE(RunUntil([&] {
        const std::string& text = Object::Find("CuteText")->Get<engine::Text>()->Content();
        // Notes a text only when it changes, together with the time. The check for an empty list
        // must come first, as back() needs an element.
        if (shown.empty() || shown.back() != text) shown.push_back(text), times.push_back(engine::Clock::RealNow());
        return shown.size() == 20;
    }));
    // The first interval is left out: the first text may have been on the screen for a while
    // before the test saw it, so times[0] isn't the moment when it appeared.
    for (size_t i = 2; i < shown.size(); ++i) EXPECT_NEAR(times[i] - times[i - 1], 2, 0.05) << shown[i];
    const std::set<std::string> all(shown.begin(), shown.end());
    EXPECT_GT(all.size(), 3u);
    // The number of different texts is the length of a turn. With 5 texts, for example, shown[5]
    // must equal shown[0], so no text returns before the others have been shown.
    for (size_t i = all.size(); i < shown.size(); ++i) EXPECT_EQ(shown[i], shown[i - all.size()]);
}

TEST_F(StartTest, AReturningPlayerStartsInTheTownOnceItIsOpen) {
    StartGame();
    EXPECT_EQ(StateManager::CurrentState(), State::Map());
    EXPECT_TRUE(InitialSaveHandler::IsNull());

    engine::Loop::Restart();
    player.user->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Gold);
    // This start isn't awaited at once, because the test has to add an object while it is under
    // way.
    const engine::Async<bool> start = player.StartGame();
    ASSERT_TRUE(RunUntil([] { return !DevServer::IsNull() && DevServer::Instance()->Initialised; }));
    // Once the server is initialised, but before the start is done, the test provides a root for
    // the Hub state, so the game finds one when it goes there.
    Object::Create("Hub")->Add<StateRootComponent>()->State = State::Hub();
    ASSERT_TRUE(RunUntil([&] { return start.IsDone(); }));
    EXPECT_EQ(StateManager::CurrentState(), State::Hub());
}

TEST_F(StartTest, TheGameWaitsForAStoreThatDoesNotAnswerAndTellsThePlayer) {
    engine::Preferences::SetInt("TermsAccepted", 1);
    ASSERT_TRUE(Kernel::Boot());
    // RunUntil calls this again and again, and each call marks the shop as not initialised. So a
    // store that answers in the meantime doesn't end the wait.
    const auto is_told = [] {
        Shop::IsInitialised = false;
        return !ShopInitializationFailPopUp::IsNull() && ShopInitializationFailPopUp::Instance()->IsActive;
    };
    ASSERT_TRUE(RunUntil(is_told));
    EXPECT_EQ(LoadingBar::Instance()->TargetPercentage, 0.9f);
    ShopInitializationFailPopUp::Instance()->IsActive = false;  // as if it had been closed
    const double closed = engine::Clock::Now();
    ASSERT_TRUE(RunUntil(is_told));
    // The message returns 20 seconds after it was closed, as long as the store is silent.
    EXPECT_NEAR(engine::Clock::Now() - closed, 20, 0.1);
    // This value stays, since is_told isn't called any more. Loading goes on, and the open message
    // must disappear without the player's help.
    Shop::IsInitialised = true;
    EXPECT_TRUE(RunUntil(IsOnMap));
    EXPECT_FALSE(ShopInitializationFailPopUp::Instance()->IsActive);
}

TEST_F(StartTest, APreferenceOverridesTheMemoryOfTheDevice) {
    // The wish counts the levels from 0, so 2 is the third one, Medium. A number beyond the last
    // level gives the highest.
    for (const auto& [wish, level] : {std::pair(0, DeviceMemoryLevel::VeryLow),
                                      {2, DeviceMemoryLevel::Medium},
                                      {99, DeviceMemoryLevel::VeryHigh}}) {
        engine::Loop::Restart();
        engine::Preferences::SetInt("MemoryOverride", wish);
        ASSERT_TRUE(Kernel::Boot());
        EXPECT_EQ(Kernel::MemoryLevel(), level);
    }
}

TEST_F(StartTest, AScreenIsLoadedWithTheBundlesThatItNeeds) {
    BootToMap();
    // The mode is queued before the change, so that it is there when the screen opens.
    UserSelection::Instance()->QueuedSelection = UserSelection::Mode::Monster;
    StateManager::ChangeState<State::UserSelect>();
    ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }));
    const Object* choice = Object::Find("Tindersnap");
    ASSERT_TRUE(choice);
    EXPECT_EQ(choice->Child("Frame/Picture")->Get<bodies::Figure>()->Creature(), "tindersnap");
    EXPECT_EQ(BundleLoader::Instance()->AssetBundleMetaData.at("selectioncanvas_bundle").Dependencies.size(), 1u);
}

TEST_F(StartTest, AHundredReloadsEndOnTheFirstScreenAndLeaveNothingBehind) {
    BootToMap();
    const std::string session = Kernel::SessionID();
    // The event system and the ads must outlive every reload, so these two references have to be
    // valid at the end, unlike the one to the loader.
    const engine::Ref<engine::EventSystem> events = EventSystemSingleton::Instance()->GlobalEventSystem;
    const engine::Ref<Ads> ads = Ads::Instance();
    size_t objects = 0, memory = 0;
    for (int round = 0; round < 100; ++round) {
        if (round % 2 == 1) {  // from another screen
            StateManager::ChangeState<State::Shop>();
            ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }));
        }
        const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
        GameBaseLoader::Instance()->ReloadGame();
        // Right after ReloadGame the old map is still open, so IsOnMap alone could be true at
        // once. The old loader must be gone first.
        ASSERT_TRUE(RunUntil([&] { return !before && IsOnMap(); }));
        RunUntilCalm();
        // The baseline is taken only in round 20, so memory that is filled once and then kept
        // doesn't count as a leak. The limit of 100,000 bytes is for the 79 rounds that follow,
        // about 1,265 bytes for each.
        if (round == 20) objects = ObjectCount(), memory = mallinfo2().uordblks;
    }
    EXPECT_EQ(ObjectCount(), objects);
    EXPECT_LE(mallinfo2().uordblks, memory + 100'000);
    EXPECT_EQ(engine::Scene::Loaded().size(), 4u);
    EXPECT_EQ(Kernel::SessionID(), session);
    EXPECT_TRUE(events && ads);
    EXPECT_FALSE(EventSystemSingleton::Instance()->InputLimited);
}

TEST_F(StartTest, AReloadDuringAScreenChangeHappensAfterIt) {
    BootToMap();
    for (int frames : {0, 1, 3}) {
        const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
        StateManager::ChangeState<State::Shop>();
        engine::Loop::RunFrames(frames);
        // If the change were already over, the test would pass without having tried anything.
        ASSERT_TRUE(StateManager::IsChangingState());
        // The second call must neither disturb the first nor break the change of screen.
        for (int time = 0; time < 2; ++time) GameBaseLoader::Instance()->ReloadGame();
        ASSERT_TRUE(RunUntil([&] { return !before && IsOnMap(); })) << frames;
    }
}

// Handles a request in two steps, as for a purchase: it debits at once, and delivers later.
class Purchase final : public ListenerHandlerComponent<IMessageHandler<MTime, MsgSender::Client>> {
    // Runs up to co_await within Send, which is why the test can check the debit without running a
    // frame. The 20 frames keep the request open while the reload is asked for.
    engine::Routine Handle(MTime::CMsg) override {
        debited = true;
        co_await engine::Frames(20);
        delivered = true;
    }

public:
    // These are static because the component is destroyed in the reload and the test reads them
    // afterwards. They also keep their values between tests, so they must be reset before use.
    static inline bool debited, delivered;
};

TEST_F(StartTest, AReloadWaitsUntilTheServerHasFinishedARequest) {
    BootToMap();
    Purchase::debited = Purchase::delivered = false;
    Object::Create("Till")->Add<Purchase>();
    Dispatcher::Send(MTime::CMsg());
    ASSERT_TRUE(Purchase::debited);
    const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
    EventSystemSingleton::SwitchInput(false);  // as while the game waits for a reply
    Object::FindFirst<Kernel>()->ReloadGame();
    Object::FindFirst<Kernel>()->ReloadGame();  // ignored
    ASSERT_TRUE(RunUntil([&] { return !before; }));
    // Checked as soon as the old loader is gone: by then the 20 frames of the request must have
    // passed, or the player would have paid for nothing.
    EXPECT_TRUE(Purchase::delivered);
    ASSERT_TRUE(RunUntil(IsOnMap));
    // The input was switched off before the reload, and the reply that would switch it on belonged
    // to the old game. The new one must accept input again.
    EXPECT_TRUE(EventSystemSingleton::Instance()->GlobalEventSystem->Enabled());
}

TEST_F(StartTest, NoRequestIsSentAfterTheServerHasBeenDestroyed) {
    BootToMap();
    // Opened after the start, so that only lines written from here on count.
    const engine::LogCapture log;
    const engine::Ref<DataLayer> before = DataLayer::Instance();
    TimerManager::AddTimer(0, 0, DataLayer::Instance(), [] { Dispatcher::Send(MTime::CMsg()); });
    GameBaseLoader::Instance()->ReloadGame();
    ASSERT_TRUE(RunUntil([&] { return !before && IsOnMap(); }));
    // This line would tell that a request was sent when no class of the server was there to take
    // it.
    EXPECT_FALSE(log.Has("No class of the server handles the request"));
}

TEST_F(StartTest, AReloadWorksAtAnyMomentOfLoading) {
    engine::Preferences::SetInt("TermsAccepted", 1);
    ASSERT_TRUE(Kernel::Boot());
    // Reloads after 2, 5, 8 and so on up to 59 frames, 20 times in all, to interrupt loading at
    // different steps.
    for (int frames = 2; frames < 60; frames += 3) {
        engine::Loop::RunFrames(frames);
        // A call during a reload would be ignored, so the last one must be over before the next
        // counts.
        ASSERT_TRUE(RunUntil([] { return !Kernel::Reloading(); }));
        Object::FindFirst<Kernel>()->ReloadGame();
    }
    ASSERT_TRUE(RunUntil(IsOnMap));
    // As many scenes as after undisturbed reloads. An interrupted start that left its scenes
    // loaded would raise the number.
    EXPECT_EQ(engine::Scene::Loaded().size(), 4u);
}

TEST_F(StartTest, TwoReloadsInARowStartTheGameOnce) {
    // The gap grows from 1 to 11 frames, so the second reload meets the first at different stages.
    // The terms aren't accepted here, so each round ends at their button.
    for (int between = 1; between < 12; ++between) {
        engine::Loop::Restart();
        ASSERT_TRUE(Kernel::Boot());
        engine::Loop::RunFrames(10);
        for (int time = 0; time < 2; ++time) {
            GameBaseLoader::Instance()->ReloadGame();
            engine::Loop::RunFrames(between);
        }
        ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(Object::Find("AcceptTerms")); })) << between;
    }
}

TEST_F(StartTest, RestoringTheWindowRestartsTheGameOnlyWhileItLoads) {
    engine::Preferences::SetInt("TermsAccepted", 1);
    ASSERT_TRUE(Kernel::Boot());
    engine::Loop::RunFrames(10);
    // Minimises and restores the window, then tells whether that led to a reload, either one under
    // way or one that shows as a change of state.
    const auto restarts = [] {
        GameBaseLoader::Instance()->OnPause(true);
        GameBaseLoader::Instance()->OnPause(false);
        return Kernel::Reloading() || StateManager::IsChangingState();
    };
    GameSession::IsAwayOnPurpose = true;
    EXPECT_FALSE(restarts()) << "the game itself has led the player to the other program";
    // The flag is static and would otherwise suppress the next restart too.
    GameSession::IsAwayOnPurpose = false;
    EXPECT_TRUE(restarts());
    ASSERT_TRUE(RunUntil([] { return !Kernel::Reloading() && IsOnMap(); }));
    EXPECT_FALSE(restarts()) << "the game has already been loaded";
}

TEST_F(StartTest, AnotherLanguageChangesEveryTextOnTheScreen) {
    BootToMap();
    const auto texts_in = [](Language language) {  // visible texts that differ in the other language
        const LocalisationManager& texts = *LocalisationManager::Instance();
        const Language other = language == Language::English ? Language::German : Language::English;
        std::set<std::string> known;
        // A text that is the same in both languages can't show which one is in use, so it is left
        // out.
        for (const auto& [id, entry] : texts.CachedData)
            if (*entry.In(language) != *entry.In(other)) known.insert(*entry.In(language));
        std::string shown;
        // Whole contents are compared, so a text whose placeholders have been filled in isn't
        // found.
        for (const engine::Text* text : Object::FindAll<engine::Text>())
            if (known.contains(text->Content())) shown += text->GetObject()->Path() + ": " + text->Content() + "\n";
        return shown;
    };
    const auto is_greeted = [] { return Object::Find("StatementButton") != nullptr; };
    // Waits for the greeting, so that its texts are on the screen and are checked too.
    ASSERT_TRUE(RunUntil(is_greeted));
    EXPECT_NE(texts_in(Language::English), "");
    EXPECT_EQ(texts_in(Language::German), "");

    const engine::Ref<LocalisationManager> before = LocalisationManager::Instance();
    LocalisationManager::Instance()->SetLanguage(Language::German);
    // Changing the language reloads the game, and the old LocalisationManager goes with it. The
    // greeting must be back before the texts are compared.
    ASSERT_TRUE(RunUntil([&] { return !before && IsOnMap() && is_greeted(); }));
    EXPECT_NE(texts_in(Language::German), "");
    // Both checks are needed: the one above finds translated texts, this one finds any that were
    // left in English.
    EXPECT_EQ(texts_in(Language::English), "");
}
