// main(): reads the options, opens folders, window and audio device, loads the first scene, and runs the game.

#include <malloc.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <optional>
#include <set>
#include <thread>

#include "app/contact_sheet.h"
#include "app/crash_notice.h"
#include "app/frame_pacer.h"
#include "app/frame_times.h"
#include "app/music_log.h"
#include "app/options.h"
#include "app/refusal.h"
#include "app/window.h"
#include "content/config/build_settings.h"
#include "devtools/background_work.h"
#include "devtools/beginner_bot.h"
#include "devtools/console/debug_console.h"
#include "devtools/developer_mode.h"
#include "devtools/test_player.h"
#include "engine/audio/audio.h"
#include "engine/base/date.h"
#include "engine/base/disk_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/event_system.h"
#include "engine/ui/finger.h"
#include "navigation/state_manager.h"
#include "online/server_connector.h"
#include "services/record_store.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"
#include "start/splash_screen.h"
#include "tutorial/dialogue/dialogue_system.h"

namespace {

using Time = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr double kLongestFrame = 0.25;  // seconds; otherwise the game would jump ahead after the machine has slept

// Seconds since the machine started, including those that it slept.
double SecondsSinceBoot() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// Finds the files that come with the program. If the game is installed, they are in share/games/duskmere, because
// ~/.local/share/duskmere holds the player's data. Otherwise the assets are beside the build folder, and the content
// that the game downloads is inside it.
struct GameFolders {
    std::filesystem::path assets, content;
};
GameFolders FindGame() {
    std::error_code error;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
    const std::filesystem::path installed = program.parent_path() / "share/games/duskmere";
    if (std::filesystem::is_directory(installed, error)) return {installed / "assets", installed / "content"};
    return {program.parent_path() / "assets", program / "content"};
}

// Tells the player why the game can't start, also in a dialog if there is no terminal. Returns the exit code.
int Refuse(const app::Options& options, const std::string& reason) {
    const std::string text = app::InPlayersLanguage("The game can't start. " + reason);
    std::fprintf(stderr, "%s\n", text.c_str());
    if (!options.headless && options.seconds == 0 && !isatty(STDERR_FILENO)) app::ShowMessage(text);
    return 1;
}

constexpr const char* kHowToRestore = ". Building or installing the game again restores its files";

// Returns why the game can't start, and what the player can do about that. Empty if all folders are open.
std::string OpenFolders(const std::filesystem::path& data) {
    const GameFolders folders = FindGame();
    engine::FileStatus status = engine::OpenPackage(folders.assets);
    if (status) status = game::OpenContent(folders.content);
    if (!status) return status.text + kHowToRestore;
    status = engine::OpenPlayerData(data);
    if (status) status = engine::Preferences::Check();
    if (status) status = services::RecordStore::Check();
    return status ? "" : status.text + ". To use another folder: --data FOLDER";
}

// A single screen or scene is opened with an invented player.
bool HasInventedPlayer(const app::Options& options) {
    return !options.screen.empty() || !options.scene.empty();
}

// The folder of the player's data. Without --data, an invented player has a temporary one, which is deleted at the end.
class PlayerFolder {
public:
    explicit PlayerFolder(const app::Options& options) : path_(options.data) {
        if (!options.data.empty()) return;
        path_ = engine::DefaultDataFolder("duskmere");
        if (!HasInventedPlayer(options)) return;
        std::string name = (std::filesystem::temp_directory_path() / "duskmere-XXXXXX").string();
        path_ = mkdtemp(name.data());
        is_temporary_ = true;
    }
    ~PlayerFolder() {
        std::error_code error;
        if (is_temporary_) std::filesystem::remove_all(path_, error);
    }
    PlayerFolder(const PlayerFolder&) = delete;
    const std::filesystem::path& Path() const { return path_; }

private:
    std::filesystem::path path_;
    bool is_temporary_ = false;
};

// A file that marks the data of an invented player, which another invented player may replace. It is removed as soon as
// a real player uses the folder.
constexpr const char* kInvented = "made_up";

void MarkFolder(const std::filesystem::path& folder, bool is_invented) {
    std::error_code error;
    if (is_invented)
        std::ofstream(folder / kInvented);
    else
        std::filesystem::remove(folder / kInvented, error);
}

bool MayReplacePlayer(const std::filesystem::path& folder) {
    std::error_code error;
    return !services::RecordStore::HasPlayer(folder) || std::filesystem::exists(folder / kInvented, error);
}

// In a fast run the device's clock advances with the frames. With the real time, the game's timers would be too slow.
void SetClock(const app::Options& options) {
    if (!options.fast && options.date.empty()) return;
    const engine::DateTime start = engine::ParseDate(options.date, engine::Zone::Utc).value_or(engine::UtcNow());
    engine::SetDeviceClock([start, fast = options.fast, boot = SecondsSinceBoot()] {
        return start + engine::TimeSpan::FromSeconds(fast ? engine::Clock::RealNow() : SecondsSinceBoot() - boot);
    });
}

std::string failure;                // why the game or the requested scene can't start
std::optional<double> begun = 0.0;  // when the time of --seconds began; empty: it hasn't begun yet

void QueueTaps(const app::Options& options) {
    for (const std::string& name : options.taps) engine::Finger::TapWhenPossible(name);
}

// Runs the commands of --do. The time of --seconds begins when the last command is done.
void FollowOrders(const app::Options& options) {
    begun.reset();
    const auto begin = [] { begun = engine::Clock::RealNow(); };
    if (options.orders.empty()) return begin();
    for (const std::string& order : options.orders)
        game::DebugConsole::Instance()->Run(order, &order == &options.orders.back() ? begin : std::function<void()>());
}

engine::Async<void> OpenScreen(app::Options options) {
    begun.reset();
    const bool is_open = co_await game::TestPlayer::Experienced().StartGame(game::State::Type::Find(options.screen));
    if (!is_open) co_return;
    FollowOrders(options);
    QueueTaps(options);
}

// Starts the game, or the single screen or scene that was requested.
engine::Async<void> Begin(app::Options options) {
    if (!options.screen.empty()) co_return co_await OpenScreen(options);
    QueueTaps(options);
    if (options.scene.empty()) {
        game::Kernel::Boot();
        FollowOrders(options);
        co_return;
    }
    try {
        co_await engine::Scene::Load(options.scene);
    } catch (const std::exception& error) {
        failure = error.what();
        engine::Loop::Quit();
    }
}

bool IsOpen(const std::string& screen) {
    return !game::StateManager::IsNull() && !game::StateManager::IsChangingState() &&
           game::StateManager::CurrentState().Name() == screen && !game::SplashScreen::IsShown();
}

// Returns the name of the current screen. Changes of screens and the loading screen have names of their own.
std::string ScreenName() {
    if (game::SplashScreen::IsShown()) return "Loading";
    if (game::StateManager::IsNull()) return "Start";
    const std::string now(game::StateManager::CurrentState().Name());
    if (!game::StateManager::IsChangingState()) return now;
    return now + " to " + std::string(game::StateManager::NextState().Name());
}

void Play(const app::Options& options, app::Window& window, app::ContactSheet& film, app::FrameTimes& times,
          app::MusicLog& music) {
    Time::time_point due = Time::now();
    double last = SecondsSinceBoot();
    game::BeginnerBot beginner;
    app::FramePacer pace;
    while (!engine::Loop::IsQuitting()) {
        pace.Watch();
        const Seconds frame(options.fast ? 1.0 / engine::Clock::TargetFrameRate() : pace.Frame());
        double passed = frame.count();
        if (options.fast) {
            game::WaitForBackgroundWork();
        } else {
            // Don't catch up after a late frame: that would shorten the next ones.
            due = std::max(due + std::chrono::duration_cast<Time::duration>(frame), Time::now());
            std::this_thread::sleep_until(due);
            const double now = SecondsSinceBoot(), since = now - std::exchange(last, now);
            passed = std::min(since, kLongestFrame);
            engine::Clock::Miss(since - passed);
        }
        if (options.offline > 0) engine::SetNetworkReachable(engine::Clock::RealNow() >= options.offline);
        times.Begin();
        window.TakeInput();
        if (options.beginner) beginner.Play();
        engine::Loop::Step(passed);
        engine::Audio::Advance(float(passed));
        times.Stepped();
        if (pace.IsPictureDue()) window.Show();
        if (!options.frames.empty()) times.End(ScreenName());
        if (!options.music.empty()) music.Listen(ScreenName());
        if (!options.film.empty() && film.IsDue(engine::Clock::RealNow()))
            film.Add(window.Picture(), engine::Clock::RealNow());
        if (options.seconds > 0 && begun && engine::Clock::RealNow() >= *begun + options.seconds) break;
        if (!options.until.empty() && begun && IsOpen(options.until)) break;
        // Without a window, nobody can close the message about the error. This would run forever.
        const bool has_limit = options.seconds > 0 && begun;
        if (window.IsHeadless() && !has_limit && game::ServerConnector::HasFailed()) break;
    }
    const double played = engine::Clock::RealNow();
    if (played == 0) return;
    engine::LogInfo(*engine::Format("Played {0:0.0} s at {1:0} frames a second", played, pace.Pictures() / played));
}

// Returns the names of all objects that could be tapped now.
std::set<std::string> NamesInReach() {
    std::set<std::string> names;
    for (const engine::Object* object : engine::Finger::Choices()) names.insert(object->Name());
    return names;
}

}  // namespace

int main(int count, char** words) {
    mallopt(M_ARENA_MAX, 1);             // otherwise each thread keeps the memory of the pictures it has painted
    mallopt(M_MMAP_THRESHOLD, 4 << 20);  // blocks from 4 MB on are freed at once; that is too slow for smaller ones
    const app::Options options = app::ParseOptions({words + 1, words + count});
    if (!options.error.empty()) {
        std::fprintf(stderr, "%s\nTo list all options: --help\n", options.error.c_str());
        return 2;
    }
    if (options.help) {
        std::printf("%s", app::OptionList().c_str());
        return 0;
    }

    engine::ReadDevice();
    app::AnnounceCrashes();
    engine::Device().command_line.assign(words, words + count);
    const PlayerFolder data(options);
    if (data.Path().empty())
        return Refuse(options, "HOME isn't set, so there is no folder for your progress. Choose one: --data FOLDER");
    if (HasInventedPlayer(options) && !MayReplacePlayer(data.Path())) {
        const std::string advice = options.screen.empty()
                                       ? "--scene doesn't need --data"
                                       : "To open the screen as that player: --do \"open " + options.screen + '"';
        return Refuse(options, "The folder has the data of a player, which would be replaced. " + advice);
    }
    if (const std::string reason = OpenFolders(data.Path()); !reason.empty()) return Refuse(options, reason);
    MarkFolder(data.Path(), HasInventedPlayer(options));
    engine::SharedDiskCache().Open(engine::PlayerData().PathOf(engine::kCacheFolder));
    engine::LoadSounds(engine::Package());
    engine::Loop::On(engine::Phase::EndOfFrame, engine::Preferences::SaveChanges);
    SetClock(options);
    if (options.developers) game::DeveloperMode::Open();

    app::Window window(options.headless);
    if (window.IsHeadless() && !options.headless)
        return Refuse(options, "There is no display. To run it without a window: --headless");
    if (!window.IsHeadless()) engine::Audio::OpenDevice();
    if (window.IsHeadless()) game::DialogueSystem::AutoContinueDelay = 2;
    engine::EventSystem::Make();

    Begin(options);
    app::ContactSheet film(options.apart, options.large);
    app::FrameTimes times;
    app::MusicLog music;
    Play(options, window, film, times, music);

    bool done = true;
    if (!begun && !options.orders.empty()) {
        engine::LogError("The game ended before all commands of --do had run");
        done = false;
    }
    if (!options.orders.empty() && game::DebugConsole::HasFailed()) {
        engine::LogError("A command of --do couldn't be run: see above");
        done = false;
    }
    if (!engine::Finger::WaitsFor().empty()) {
        engine::LogError("'" + engine::Finger::WaitsFor() +
                         "' couldn't be tapped. What can be tapped here: " + engine::Join(NamesInReach(), ", "));
        done = false;
    }
    if (!options.until.empty() && !IsOpen(options.until)) {
        engine::LogError("The screen '" + options.until + "' did not open");
        done = false;
    }
    if (!options.frames.empty()) {
        engine::LogInfo(times.Summary());
        done &= times.Save(options.frames);
    }
    done &= !game::ServerConnector::HasFailed();
    if (!options.music.empty()) done &= music.Save(options.music);
    if (!options.film.empty()) done &= film.Save(options.film);
    if (!options.screenshot.empty()) done &= window.Save(options.screenshot);
    engine::Loop::Quit();
    done &= engine::Preferences::Save();
    engine::Audio::CloseDevice();
    engine::ClosePlayerData();
    if (!game::Kernel::Failure().empty()) failure = game::Kernel::Failure() + kHowToRestore;
    if (!failure.empty()) return Refuse(options, failure);
    return done ? 0 : 1;
}
