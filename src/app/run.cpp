/*
 * Starts what the options ask for, steers the run in each frame, and judges it at the end. Begin
 * opens a screen, a scene or the whole game and sets begun_, from which the time limit and the
 * wait for a screen count. BeforeStep keeps the network, the automatic player and the time of the
 * last save up to date. IsOver reads this state to end the run, and HasSucceeded and Failure
 * explain how it went.
 */
#include "app/run.h"

#include <set>

#include "app/bad_news.h"
#include "devtools/background_work.h"
#include "devtools/console/debug_console.h"
#include "devtools/developer_mode.h"
#include "devtools/straight_to_screen.h"
#include "devtools/test_player.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/ui/finger.h"
#include "navigation/state_manager.h"
#include "online/server_connector.h"
#include "start/kernel.h"
#include "start/splash_screen.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace app {

engine::Async<void> Run::Begin() {
    // A date from the options takes precedence over the day that belongs to the screen.
    const auto date = options_.date ? options_.date : game::DayFor(options_.screen);
    // In a fast run, the device's clock must advance with the frames. Otherwise the game's timers would be too slow.
    if (options_.fast || date) game::SetClockByFrames(date.value_or(engine::UtcNow()));
    if (options_.headless) game::DialogueSystem::AutoContinueDelay = 2;  // nobody is there to tap
    if (options_.developers) game::DeveloperMode::Open();

    const game::State::Type screen = options_.screen;
    // If the screen can't be started, begun_ stays empty, so neither the time limit nor the wait
    // for a screen can end the run.
    if (screen && !co_await game::TestPlayer::Experienced().StartGame(screen)) co_return;
    // Taps are handed over before the scene or the game opens, because they wait for their objects
    // by themselves.
    for (const std::string& name : options_.taps) engine::Finger::TapWhenPossible(name);
    if (!screen && !options_.scene.empty()) co_return co_await OpenScene();
    if (!screen && !game::Kernel::Boot()) co_return;

    const auto begin = [this] { begun_ = engine::Clock::RealNow(); };
    if (options_.orders.empty()) begin();
    // Only the last command gets the callback that starts the time. It is recognised by its
    // address, not its text, so the same command given twice doesn't start it too early.
    for (const std::string& order : options_.orders)
        game::DebugConsole::Instance()->Run(order, &order == &options_.orders.back() ? begin : std::function<void()>());
}

engine::Async<void> Run::OpenScene() {
    // Zero counts as begun, since only an empty optional means not yet. The limit of a scene
    // therefore includes loading: with 5 seconds it ends when the clock shows 5.
    begun_ = 0;
    try {
        co_await engine::Scene::Load(options_.scene);
    } catch (const std::exception& error) {
        // Kept for Failure(), because the exception ends here.
        failure_ = error.what();
        engine::Loop::Quit();
    }
}

std::string Run::ScreenName() {
    if (game::SplashScreen::IsShown()) return "Loading";
    if (game::StateManager::IsNull()) return "Start";
    const std::string now(game::StateManager::CurrentState().Name());
    if (!game::StateManager::IsChangingState()) return now;
    // During a change the name differs from both screens, so IsOver waits until the requested one
    // has fully opened.
    return now + " to " + std::string(game::StateManager::NextState().Name());
}

void Run::BeforeStep() {
    if (options_.offline > 0) engine::SetNetworkReachable(engine::Clock::RealNow() >= options_.offline);
    if (options_.beginner) beginner_.Play();
    // Stands still while something is unsaved. If that begins at 40 seconds and lasts,
    // HasLostDisk() is true after 50.
    if (!engine::IsUnsaved()) saved_at_ = engine::Clock::RealNow();
}

// Whether nothing can be saved, for example because the disk is full, and further attempts haven't helped.
bool Run::HasLostDisk() const {
    constexpr double kSaveTimeout = 10;  // seconds
    return engine::Clock::RealNow() - saved_at_ > kSaveTimeout;
}

bool Run::IsOver() const {
    const bool has_limit = options_.seconds > 0 && begun_;
    if (has_limit && engine::Clock::RealNow() >= *begun_ + options_.seconds) return true;
    if (options_.until && begun_ && ScreenName() == options_.until.Name()) return true;
    // Without a window, nobody can close the message about the error. This would run forever.
    return options_.headless && !has_limit && (game::ServerConnector::HasFailed() || HasLostDisk());
}

bool Run::HasSucceeded() const {
    // Faults are collected rather than returned at the first one, so that the log names them all.
    std::vector<std::string> faults;
    if (!begun_ && !options_.orders.empty()) faults.emplace_back("The game ended before all commands of --do had run");
    if (!options_.orders.empty() && game::DebugConsole::HasFailed())
        faults.emplace_back("A command of --do couldn't be run: see above");
    if (const std::string& name = engine::Finger::WaitsFor(); !name.empty()) {
        // The set sorts the names and drops duplicates.
        std::set<std::string> names;
        for (const engine::Object* object : engine::Finger::Choices()) names.insert(object->Name());
        faults.push_back("'" + name + "' couldn't be tapped. What can be tapped here: " + engine::Join(names, ", "));
    }
    if (options_.until && ScreenName() != options_.until.Name())
        faults.push_back("The screen '" + std::string(options_.until.Name()) + "' did not open");
    if (HasLostDisk()) faults.emplace_back("The player's progress couldn't be saved: see above");
    for (const std::string& fault : faults) engine::LogError(fault);
    return faults.empty() && !game::ServerConnector::HasFailed();
}

std::string Run::Failure() const {
    const std::string& reason = game::Kernel::Failure();
    return reason.empty() ? failure_ : reason + kHowToRestore;
}

}  // namespace app
