#include "engine/base/log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>

namespace engine {
namespace {

LogLevel least_printed = LogLevel::Info;
LogCapture* innermost = nullptr;
std::mutex mutex;  // other threads report, too

}  // namespace

void Log(LogLevel level, std::string_view channel, std::string_view text) {
    static constexpr const char* kMarks[] = {"debug", "", "warning", "error"};
    std::lock_guard lock(mutex);
    for (LogCapture* capture = innermost; capture; capture = capture->outer_)
        capture->lines_.push_back({level, std::string(channel), std::string(text)});
    if (level < least_printed && level != LogLevel::Error) return;
    const char* mark = kMarks[static_cast<int>(level)];
    std::fprintf(stderr, "[%.*s]%s%s %.*s\n", int(channel.size()), channel.data(), *mark ? " " : "", mark,
                 int(text.size()), text.data());
}

void SetLogLevel(LogLevel least) { least_printed = least; }

LogCapture::LogCapture() {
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
