#include "game_test.h"

#include <cmath>
#include <filesystem>

#include "battle/battle_loader.h"
#include "build.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/config/build_settings.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "core/input_gate.h"
#include "data/messages/battles.h"
#include "data/messages/cheats.h"
#include "data/messages/player.h"
#include "devtools/background_work.h"
#include "devtools/developer_mode.h"
#include "devtools/record_check.h"
#include "engine/anim/animated.h"
#include "engine/anim/motion.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/finger.h"
#include "engine/ui/image.h"
#include "engine/ui/input.h"
#include "engine/ui/popup.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/view/view.h"
#include "frame/auto_open_state_system.h"
#include "map/node.h"
#include "map/path/path_controller.h"
#include "meta/calendars/welcome_back_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"
#include "server/core/player_records.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"
#include "ui/popups/fading_message.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {
namespace {

// The game's content, published once for all tests of a program. To run many programs, publish it once and set
// PUBLISHED_CONTENT to that folder. Each program uses a copy, since a change in the folder would reload the game.
class Published {
public:
    Published() {
        path_ = (std::filesystem::temp_directory_path() / "content-XXXXXX").string();
        EXPECT_TRUE(mkdtemp(path_.data()));
        if (const char* ready = std::getenv("PUBLISHED_CONTENT")) {
            std::filesystem::copy(ready, path_, std::filesystem::copy_options::recursive);
            return;
        }
        const engine::Folder sources(std::string(ASSETS_FOLDER) + "/content", true);
        engine::Folder folder(path_);
        EXPECT_TRUE(builder::Build(sources, *builder::LoadKeys(folder, "keys.json"), folder));
    }
    ~Published() { std::filesystem::remove_all(path_); }
    const std::string& Path() const { return path_; }

private:
    std::string path_;
};

// Makes a failed ASSERT in a called function end the test as well. Otherwise the test would continue, for example
// without the screen that never opened, and crash before it has reported the reason.
class ThrowAfterFatalFailure final : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult& result) override {
        // A failure without a file is an exception that has ended the test already. A second one would end the program.
        if (result.fatally_failed() && result.file_name()) throw testing::AssertionException(result);
    }
};

bool HasStarted() {
    return !GameBaseLoader::IsNull() && GameBaseLoader::Instance()->Loaded && !StateManager::IsNull() &&
           !StateManager::IsChangingState() && StateManager::Instance()->HasScreen(StateManager::CurrentState());
}

// Whether a component has a task that never ends, or only with a battle or a message. It doesn't count as a movement.
bool IsNeverCalm(const engine::Component* component) {
    return dynamic_cast<const ServerConnector*>(component) || dynamic_cast<const PathController*>(component) ||
           dynamic_cast<const TagTeamCombatFlow*>(component) || dynamic_cast<const TutorialSystem*>(component) ||
           dynamic_cast<const FadingMessage*>(component);
}

// Returns what is still under way, for the message of a failed test; empty if the game is calm.
std::string FindUnrest() {
    if (engine::Input::HasPendingInput()) return "the finger is still tapping or dragging";
    if (StateManager::IsChangingState()) return "the screen is changing";
    if (!Dispatcher::IsNull() && Dispatcher::Instance()->IsServerBusy()) return "the server is busy";
    if (const engine::Object* object = engine::Motion::FindMoving()) return object->Path() + " is moving";
    for (const engine::Component* owner : engine::task::OwnersOfTimedWaits())
        if (!IsNeverCalm(owner)) return (owner ? owner->GetObject()->Path() : "an Async") + " has a task that waits";
    for (const engine::Popup* popup : engine::Object::FindAll<engine::Popup>())  // it ignores some taps until then
        if (!popup->HasArrived()) return popup->GetObject()->Path() + " is still opening";
    for (const engine::ScrollView* view : engine::Object::FindAll<engine::ScrollView>())
        if (view->Velocity() != engine::Vec2()) return view->GetObject()->Path() + " is scrolling";
    return "";
}

// Lets the server load all records from the cloud again, as after a restart.
engine::Async<void> ForgetRecords(PlayerRecords player) {
    co_await player.LoadData<UserData>();  // waits until no request is changing the records
    player.Forget();
    player.Rollback();
}

}  // namespace

UserData& SignIn() {
    DataLayer& records = *DataLayer::Instance();
    records.UserGameData = std::make_shared<UserData>();
    records.UserCurrencyData = std::make_shared<game::UserCurrencyData>();
    DataLayer::UserDataInitialised = true;
    return *records.UserGameData;
}

void GameTest::SetUp() {
    static const Published content;
    [[maybe_unused]] static const bool once =
        (testing::UnitTest::GetInstance()->listeners().Append(new ThrowAfterFatalFailure), true);
    EngineTest::SetUp();
    engine::Animated::SetHurry(engine::Animated::Hurry::Everything);
    DialogueSystem::AutoContinueDelay = 0.5f;  // conversations continue on their own; their tests change this
    SetClockByFrames();
    player = {};  // created again: its records contain times, and the clock has just changed
    DeveloperMode::IsOn = true;
    Node::OffersItsBattle = false;  // otherwise the map would open battles on its own
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    ASSERT_TRUE(OpenContent(content.Path()));
    if (const char* language = std::getenv("GAME_LANGUAGE")) engine::Device().language = language;
}

void GameTest::TearDown() {
    engine::SetDeviceClock({});
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    EngineTest::TearDown();
}

void GameTest::StartGame() {
    const engine::Async<bool> start = player.StartGame();
    ASSERT_TRUE(RunUntil([&] { return start.IsDone(); })) << "the game doesn't reach its first screen";
    ASSERT_TRUE(start.Result());
    // Let everything that opens automatically do so now. Until then all input is refused.
    engine::Loop::RunFrames(10);
    ASSERT_TRUE(RunUntil([] { return EventSystemSingleton::PermitInput("Anything"); }));
    // Without this warning, a test that needs the creature would fail later for no obvious reason.
    for (const auto& monster : player.monsters)
        if (!monster->Content())
            engine::LogWarning("The game has no creature " + engine::ToText(*monster->tid) + ", whom the player owns");
}

void GameTest::Restart() {
    engine::Loop::Restart();
    ASSERT_TRUE(Kernel::Boot());
    ASSERT_TRUE(RunUntil(HasStarted)) << "the game doesn't start again";
}

void GameTest::Reload() {
    const engine::Ref<GameBaseLoader> before = GameBaseLoader::Instance();
    GameBaseLoader::Instance()->ReloadGame();
    ASSERT_TRUE(RunUntil([&] { return !before && HasStarted(); })) << "the game doesn't reload";
}

bool GameTest::RunUntil(const std::function<bool()>& condition) {
    for (int frame = 0; frame < 20'000; ++frame) {
        if (condition()) return true;
        engine::Loop::Step();
        WaitForBackgroundWork();
    }
    return condition();
}

void GameTest::RunUntilCalm() {
    constexpr int kCalmFrames = 5;  // what a tap sets off may begin a few frames later
    int frames = 0;
    std::string unrest;
    const bool is_calm = RunUntil([&] {
        unrest = FindUnrest();
        frames = unrest.empty() ? frames + 1 : 0;
        return frames > kCalmFrames;
    });
    ASSERT_TRUE(is_calm) << "the game never becomes calm: " << unrest;
}

void GameTest::ExpectServerInSync(const std::string& when) {
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); })) << when;
    const auto forgetting = ForgetRecords(PlayerRecords(OrvaneAccounts::UserID()));
    ASSERT_TRUE(RunUntil([&] { return forgetting.IsDone(); })) << when;
    const auto comparison = CompareRecords();
    ASSERT_TRUE(RunUntil([&] { return comparison.IsDone(); })) << when;
    EXPECT_EQ(engine::Join(comparison.Result(), "\n"), "") << when;
}

void GameTest::AdvanceTo(engine::DateTime time) {
    IdleUntil(time);
    Dispatcher::Send(MUserPlaysToday::CMsg{.UserID = OrvaneAccounts::UserID()});
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    AutoOpenStateSystem::Instance()->Remove(WelcomeBackSystem::Instance());
}

void GameTest::IdleUntil(engine::DateTime time) {
    const auto ask_for_time = [] {
        const engine::TaskHandle update = TimerManager::ForceUpdateServerTime();
        ASSERT_TRUE(RunUntil([&] { return !update; }));
    };
    ask_for_time();
    const double ahead = time.TotalSeconds() - TimerManager::GetTime();
    Dispatcher::Send(MCheatTime::CMsg{.UserID = OrvaneAccounts::UserID(), .TimeToAdd = int(std::round(ahead))});
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    ask_for_time();
}

void GameTest::Open(State::Type screen) {
    StateManager::ChangeState(screen);
    ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); })) << screen.Name() << " never opens";
    ASSERT_EQ(StateManager::CurrentState(), screen);
    engine::Loop::Step();
}

void GameTest::EnterBattle(bool for_key) {
    ASSERT_TRUE(RunUntil([] { return !BattlesDataTable::Instance()->Entries.Empty(); }));
    const auto battle = BattlesDataTable::Instance()->Entries.begin()->second;
    BattleLoader::Instance()->SetBattleParameters(BattleTier::Normal, 1, battle, {}, 10, for_key);
    StateManager::ChangeState<State::Battle>();
    Dispatcher::Send(MBattleEnter::CMsg{.UserID = OrvaneAccounts::UserID(), .BattleID = battle->PID});
    ASSERT_TRUE(
        RunUntil([] { return !StateManager::IsChangingState() && BattleLoader::Instance()->IsPostBattleInitialized; }));
}

void GameTest::Press(std::string_view name) {
    ToolTipManager* tips = ToolTipManager::Existing();
    if (tips && (tips->IsShowing || tips->IsTransitioning())) {  // the tap would only close it
        tips->CloseIfShowing();
        ASSERT_TRUE(RunUntil([&] { return !tips->IsTransitioning(); }));
    }
    ASSERT_TRUE(RunUntil([&] { return engine::Finger::Tap(name); })) << name << " can't be pressed";
    engine::Loop::RunFrames(2);
}

std::string GameTest::TextOf(std::string_view name) {
    const engine::Object* object = engine::Object::Find(name);
    const auto texts = object ? object->GetAllInChildren<engine::Text>() : std::vector<engine::Text*>();
    EXPECT_FALSE(texts.empty()) << name << " shows no text";
    return texts.empty() ? "" : texts.front()->Content();
}

std::string GameTest::TextsIn(std::string_view name) {
    const engine::Object* object = engine::Object::Find(name);
    EXPECT_TRUE(object) << name << " isn't shown";
    std::vector<std::string> texts;
    for (const auto* text : object ? object->GetAllInChildren<engine::Text>() : std::vector<engine::Text*>())
        if (!text->Content().empty() && engine::Canvas::AlphaOf(text->GetObject()) > 0)
            texts.push_back(text->Content());
    return engine::Join(texts, " | ");
}

void GameTest::TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    std::filesystem::create_directories(folder);
    EXPECT_TRUE(engine::SavePng(engine::View::Picture(), std::string(folder) + "/" + name + ".png"));
}

std::string GameTest::BlankImages() {
    const engine::Rect screen{0, 0, engine::Device().screen_size.x, engine::Device().screen_size.y};
    std::string blank;
    for (const engine::Image* image : engine::Object::FindAll<engine::Image>()) {
        const engine::Object* object = image->GetObject();
        const bool is_visible = screen.Contains(image->GetRect()->ScreenPoint(image->GetRect()->Area().Center())) &&
                                image->Color().a > 0 && engine::Canvas::AlphaOf(object) > 0;
        // In the navigation bar, only the chosen tab has a plate.
        if (is_visible && !image->Sprite() && object->Name() != "Plate") blank += object->Path() + " ";
    }
    return blank;
}

}  // namespace game
