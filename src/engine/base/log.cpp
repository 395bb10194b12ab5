#include "engine/base/log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <map>
#include <mutex>

#include <unistd.h>

#include "engine/base/log_color.h"

namespace engine {
namespace {

LogLevel least_printed = LogLevel::Info;
LogCapture* innermost = nullptr;
std::mutex mutex;  // any thread may write to the log

// The escape sequences of the channels that have a colour.
std::map<std::string, std::string, std::less<>>& Colors() {
    static auto* colors = new std::map<std::string, std::string, std::less<>>;
    return *colors;
}

std::string_view ColorOf(std::string_view channel) {
    static const bool in_terminal = isatty(fileno(stderr));
    const auto color = Colors().find(channel);
    return in_terminal && color != Colors().end() ? std::string_view(color->second) : std::string_view();
}

// Returns whether the same problem was reported a moment ago, and remembers this report. If all were printed, code that
// fails in each frame, or tries again every few seconds, would hide all other lines.
bool WasJustReported(LogLevel level, std::string_view channel, std::string_view text) {
    constexpr std::chrono::seconds kMinRepeatInterval{10};
    static auto* problems = new std::map<std::string, std::chrono::steady_clock::time_point>;
    if (level == LogLevel::Info) problems->clear();  // it may say that a problem is over, which can then occur again
    if (level < LogLevel::Warning) return false;
    const auto now = std::chrono::steady_clock::now();
    std::erase_if(*problems, [&](const auto& line) { return now - line.second > kMinRepeatInterval; });
    return !problems->insert_or_assign(std::string(channel) + ": " + std::string(text), now).second;
}

}  // namespace

void Log(LogLevel level, std::string_view channel, std::string_view text) {
    static constexpr const char* kMarks[] = {"debug", "", "warning", "error"};
    std::lock_guard lock(mutex);
    bool is_silent = false;
    for (LogCapture* capture = innermost; capture; capture = capture->outer_) {
        capture->lines_.push_back({level, std::string(channel), std::string(text)});
        is_silent |= capture->printing_ == LogCapture::Silent;
    }
    if (is_silent || (level < least_printed && level != LogLevel::Error)) return;
    if (WasJustReported(level, channel, text)) return;
    const char* mark = kMarks[static_cast<int>(level)];
    const std::string_view color = ColorOf(channel);
    std::fprintf(stderr, "[%.*s%.*s%s]%s%s %.*s\n", int(color.size()), color.data(), int(channel.size()),
                 channel.data(), color.empty() ? "" : "\033[0m", *mark ? " " : "", mark, int(text.size()), text.data());
}

void SetLogColor(std::string_view channel, Color color) {
    char start[32];
    std::snprintf(start, sizeof start, "\033[38;2;%d;%d;%dm", int(color.r * 255), int(color.g * 255),
                  int(color.b * 255));
    std::lock_guard lock(mutex);
    Colors()[std::string(channel)] = start;
}

void SetLogLevel(LogLevel least) {
    least_printed = least;
}

LogCapture::LogCapture(Printing printing) : printing_(printing) {
    std::lock_guard lock(mutex);
    outer_ = innermost;
    innermost = this;
}

LogCapture::~LogCapture() {
    std::lock_guard lock(mutex);
    innermost = outer_;
}

bool LogCapture::Has(std::string_view part) const {
    return std::ranges::any_of(lines_, [&](const LogLine& line) { return line.text.find(part) != std::string::npos; });
}

int LogCapture::Count(LogLevel level) const {
    return int(std::ranges::count_if(lines_, [&](const LogLine& line) { return line.level == level; }));
}

}  // namespace engine
