// main(): how the game starts, runs and ends.

#include <malloc.h>

#include <cstdio>

#include "app/bad_news.h"
#include "app/folders.h"
#include "app/frame_pacer.h"
#include "app/options.h"
#include "app/recorder.h"
#include "app/run.h"
#include "app/window.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/ui/event_system.h"

namespace {

// The name, the version, and the commit if it is known: "Duskmere 1.0.0 (ae2efad0)".
std::string Version() {
    // The included text completes this statement, so it has to be an expression that can
    // initialise a string.
    const std::string commit =
#include "app/commit.inc"  // written by CMake
        ;
    return "Duskmere " + engine::Device().app_version + (commit.empty() ? "" : " (" + commit + ")");
}

}  // namespace

// Exit codes: 2 for wrong options, 0 for success, and 1 if the run or a save failed; Refuse()
// chooses its own. Wrong options are reported before --help and --version are considered.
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
    if (options.version) {
        std::printf("%s\n", Version().c_str());
        return 0;
    }

    engine::LogInfo(Version());
    engine::ReadDevice();
    app::AnnounceCrashes();
    engine::Device().command_line.assign(words, words + count);
    // Opens the package and the player's data, which the sounds and the preferences below rely on,
    // so this has to come before them.
    if (const std::string reason = app::OpenFolders(options); !reason.empty()) return app::Refuse(options, reason);
    engine::LoadSounds(engine::Package());
    engine::Loop::On(engine::Phase::EndOfFrame, engine::Preferences::SaveChanges);

    app::Window window(options.headless);
    // The window can turn out headless without being asked to; only then is it an error.
    if (window.IsHeadless() && !options.headless)
        return app::Refuse(options, "There is no display. To run it without a window: --headless");
    if (!window.IsHeadless()) engine::Audio::OpenDevice();
    engine::EventSystem::Make();

    app::Run run(options);
    run.Begin();
    app::Recorder recorder(options, window);
    app::FramePacer pace;
    while (!engine::Loop::IsQuitting() && !run.IsOver()) {
        const double seconds = pace.Wait(options.fast);
        recorder.BeginFrame();
        // Input is taken before the step, so that the game reacts to it in the same frame.
        window.TakeInput();
        run.BeforeStep();
        engine::Loop::Step(seconds);
        engine::Audio::Advance(float(seconds));
        recorder.EndStep();
        // Only the picture is skipped when the game is idle; the step and the sound have already
        // advanced by the full time.
        if (pace.IsPictureDue()) window.Show();
        recorder.EndFrame();
    }
    // A run that ended before any time had passed would otherwise divide by zero.
    if (const double played = engine::Clock::RealNow(); played > 0)
        engine::LogInfo(*engine::Format("Played {0:0.0} s at {1:0} frames a second", played, pace.Pictures() / played));

    bool done = run.HasSucceeded();
    // Unlike &&, this operator evaluates its right side even after a failure, so a failed run
    // still saves its recordings and preferences.
    done &= recorder.Save();
    engine::Loop::Quit();
    // Comes after Quit(), so that changes made while quitting are included, and before the
    // player's data is closed.
    done &= engine::Preferences::Save();
    engine::Audio::CloseDevice();
    engine::ClosePlayerData();
    if (const std::string reason = run.Failure(); !reason.empty()) return app::Refuse(options, reason);
    return done ? 0 : 1;
}
