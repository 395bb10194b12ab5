// The program: reads the options, opens folders, window and loudspeakers, loads the first scene and keeps time.

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <thread>

#include "app/film.h"
#include "app/options.h"
#include "app/window.h"
#include "content/config/build_settings.h"
#include "core/state/state_manager.h"
#include "engine/audio/audio.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/draw/workshop.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "engine/platform/preferences.h"
#include "engine/ui/event_system.h"
#include "engine/ui/finger.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"
#include "start/splash_screen.h"

namespace {

using Time = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr double kLongestFrame = 0.25;  // after a pause of the machine the game goes on where it was

// Where the program was built. The assets lie beside this folder, and the content that it downloads is published in it.
std::filesystem::path BuildFolder() {
    std::error_code error;
    return std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
}

// Who started the game from a terminal reads it there, everybody else in a window.
int Refuse(const app::Options& options, const std::string& reason) {
    const std::string text = "The game can't start. " + reason;
    std::fprintf(stderr, "%s\n", text.c_str());
    if (!options.headless && options.seconds == 0 && !isatty(STDERR_FILENO)) app::ShowMessage(text);
    return 1;
}

engine::FileStatus OpenFolders(const app::Options& options) {
    const std::filesystem::path data =
        options.data.empty() ? engine::UsualDataFolder("duskmere") : std::filesystem::path(options.data);
    engine::FileStatus status = engine::OpenPackage(BuildFolder().parent_path() / "assets");
    if (status) status = game::OpenContent(BuildFolder() / "content");
    if (status) status = engine::OpenPlayerData(data);
    if (status) status = engine::Preferences::Check();
    return status;
}

// In a fast run the device's clock keeps step with the frames. The real one would hold the game's timers back.
void LetFramesSetTheClock() {
    engine::SetDeviceClock(
        [start = engine::UtcNow()] { return start + engine::TimeSpan::FromSeconds(engine::Clock::RealNow()); });
}

std::string failure;  // why the scene that was asked for can't be shown

// The game, or another scene that was asked for.
engine::Async<void> Begin(std::string scene) {
    if (scene.empty()) {
        game::Kernel::Boot();
        co_return;
    }
    try {
        co_await engine::Scene::Load(scene);
    } catch (const std::exception& error) {
        failure = error.what();
        engine::Loop::Quit();
    }
}

bool IsOpen(const std::string& screen) {
    return !game::StateManager::IsNull() && !game::StateManager::IsChangingState() &&
           game::StateManager::CurrentState().Name() == screen && !game::SplashScreen::IsShown();
}

void Play(const app::Options& options, app::Window& window, app::Film& film) {
    Time::time_point last = Time::now(), due = last;
    while (!engine::Loop::IsQuitting()) {
        const Seconds frame(1.0 / engine::Clock::TargetFrameRate());
        double passed = frame.count();
        if (options.fast) {
            // Time must not run away from the files and pictures that the game waits for.
            while (engine::HttpIsBusy() || engine::Workshop::Unfinished() > 0)
                std::this_thread::sleep_for(std::chrono::microseconds(100));
        } else {
            // A frame that came late takes nothing from the next one.
            due = std::max(due + std::chrono::duration_cast<Time::duration>(frame), Time::now());
            std::this_thread::sleep_until(due);
            const Time::time_point now = Time::now();
            passed = std::min(Seconds(now - last).count(), kLongestFrame);
            last = now;
        }
        if (options.offline > 0) engine::SetNetworkReachable(engine::Clock::RealNow() >= options.offline);
        window.TakeInput();
        engine::Loop::Step(passed);
        engine::Audio::Advance(float(passed));
        window.Show();
        if (!options.film.empty() && film.IsDue(engine::Clock::RealNow()))
            film.Add(window.Picture(), engine::Clock::RealNow());
        if (options.seconds > 0 && engine::Clock::RealNow() >= options.seconds) break;
        if (!options.until.empty() && IsOpen(options.until)) break;
    }
    const double played = engine::Clock::RealNow();
    if (played == 0) return;
    engine::LogInfo(
        *engine::Format("Played {0:0.0} s at {1:0} frames a second", played, engine::Clock::Frame() / played));
}

}  // namespace

int main(int count, char** words) {
    const app::Options options = app::ParseOptions({words + 1, words + count});
    if (options.help || !options.error.empty()) {
        if (!options.error.empty()) std::fprintf(stderr, "%s. The options are:\n", options.error.c_str());
        std::fprintf(options.error.empty() ? stdout : stderr, "%s", app::OptionList().c_str());
        return options.error.empty() ? 0 : 2;
    }

    engine::ReadDevice();
    engine::Device().command_line.assign(words, words + count);
    if (const engine::FileStatus status = OpenFolders(options); !status) return Refuse(options, status.text);
    engine::LoadSounds(engine::Package());
    engine::Loop::On(engine::Phase::EndOfFrame, engine::Preferences::SaveChanges);
    if (options.fast) LetFramesSetTheClock();

    app::Window window(options.headless);
    if (window.IsHeadless() && !options.headless)
        return Refuse(options, "There is no display. To let it play unseen: --headless");
    if (!window.IsHeadless()) engine::Audio::OpenDevice();
    engine::EventSystem::Make();
    for (const std::string& name : options.taps) engine::Finger::TapWhenPossible(name);

    Begin(options.scene);
    app::Film film(options.apart);
    Play(options, window, film);

    bool done = true;
    if (!engine::Finger::WaitsFor().empty()) {
        engine::LogError("'" + engine::Finger::WaitsFor() + "' could not be tapped");
        done = false;
    }
    if (!options.until.empty() && !IsOpen(options.until)) {
        engine::LogError("The screen '" + options.until + "' did not open");
        done = false;
    }
    if (!options.film.empty()) done &= film.Save(options.film);
    if (!options.screenshot.empty()) done &= window.Save(options.screenshot);
    engine::Loop::Quit();
    done &= engine::Preferences::Save();
    engine::Audio::CloseDevice();
    engine::ClosePlayerData();
    if (failure.empty()) failure = game::Kernel::Failure();
    if (!failure.empty()) return Refuse(options, failure);
    return done ? 0 : 1;
}
