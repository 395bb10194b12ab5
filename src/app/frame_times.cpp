#include "app/frame_times.h"

#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <sstream>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"

namespace app {
namespace {

constexpr double kLateFrameSeconds = 0.033;  // two frames at 60 frames per second

double Read(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// Returns when the program was started, on CLOCK_BOOTTIME. So the times include how long it took to load the program.
double ProgramStart() {
    std::ifstream file("/proc/self/stat");
    std::string text(std::istreambuf_iterator<char>(file), {});
    std::istringstream words(text.substr(std::min(text.rfind(')') + 1, text.size())));
    constexpr int kStartTime = 20;  // the start time is the 20th word after the program's name
    std::string word;
    for (int i = 0; i < kStartTime; ++i) words >> word;
    return engine::ParseNumber<double>(word).value_or(0) / double(sysconf(_SC_CLK_TCK));
}

}  // namespace

FrameTimes::Moment FrameTimes::Now() {
    return {Read(CLOCK_BOOTTIME), Read(CLOCK_THREAD_CPUTIME_ID), Read(CLOCK_PROCESS_CPUTIME_ID)};
}

void FrameTimes::Begin() {
    begun_ = Now();
}

void FrameTimes::Stepped() {
    stepped_ = Now().clock - begun_.clock;
}

void FrameTimes::End(std::string screen) {
    static const double start = ProgramStart();
    const Moment now = Now();
    frames_.push_back({begun_.clock - start, now.clock - begun_.clock, stepped_, now.main - begun_.main,
                       now.all - begun_.all, engine::Clock::RealNow(), now.all, std::move(screen)});
}

bool FrameTimes::Save(const std::string& file) const {
    std::ofstream out(file);
    out << "at_s,frame_ms,of_that_game_ms,processor_main_ms,processor_all_ms,screen\n";
    for (const Frame& frame : frames_)
        out << *engine::Format("{0:0.000},{1:0.0},{2:0.0},{3:0.0},{4:0.0},", frame.at, frame.took * 1000,
                               frame.stepped * 1000, frame.main * 1000, frame.all * 1000)
            << frame.screen << "\n";
    out.close();
    if (!out) engine::LogError("The frame times can't be written to " + file);
    return bool(out);
}

// Returns how much of a core the game needs for the full frame rate, measured between two times of Clock::RealNow(). If
// the machine was too busy to reach that rate, the game took less than this.
double FrameTimes::ShareOfCore(double from, double to) const {
    const auto first = std::ranges::lower_bound(frames_, from, {}, &Frame::played),
               last = std::ranges::upper_bound(frames_, to, {}, &Frame::played);
    if (last - first < 2) return 0;
    const auto frames = double(last - first - 1);
    return (last[-1].spent - first->spent) / frames * engine::Clock::TargetFrameRate();
}

std::string FrameTimes::Summary() const {
    if (frames_.empty()) return "No frames";
    const auto late = std::ranges::count_if(frames_, [](const Frame& frame) { return frame.took > kLateFrameSeconds; });
    const Frame& slowest = *std::ranges::max_element(frames_, {}, &Frame::took);
    constexpr double kSecondsBeforeMeasuring = 3;  // after a screen has opened
    constexpr double kSecondsMeasured = 7;
    const Frame& end = frames_.back();
    const auto opened = std::ranges::find_if(frames_.rbegin(), frames_.rend(),
                                             [&](const Frame& frame) { return frame.screen != end.screen; });
    const double at = opened == frames_.rend() ? 0 : opened->played;
    return *engine::Format(
        "{0} frames, {1} of them over {2:0} ms. The slowest: {3:0} ms on {4}, {5:0.0} s after the start. "
        "{6} took {7:0} % of a core soon after it had opened, and {8:0} % at the end",
        frames_.size(), late, kLateFrameSeconds * 1000, slowest.took * 1000, slowest.screen, slowest.at, end.screen,
        ShareOfCore(at + kSecondsBeforeMeasuring, at + kSecondsBeforeMeasuring + kSecondsMeasured) * 100,
        ShareOfCore(end.played - kSecondsMeasured, end.played) * 100);
}

}  // namespace app
