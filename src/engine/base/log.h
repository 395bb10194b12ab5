#pragma once
// The log: each message is a line with a channel. Errors are always printed, but if one keeps occurring, only its first
// line is. Tests can read all lines back.

#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error };

struct LogLine {
    LogLevel level;
    std::string channel;
    std::string text;
};

void Log(LogLevel level, std::string_view channel, std::string_view text);
inline void LogDebug(std::string_view text) {
    Log(LogLevel::Debug, "Engine", text);
}
inline void LogInfo(std::string_view text) {
    Log(LogLevel::Info, "Engine", text);
}
inline void LogWarning(std::string_view text) {
    Log(LogLevel::Warning, "Engine", text);
}
inline void LogError(std::string_view text) {
    Log(LogLevel::Error, "Engine", text);
}

// Lines below this level are not printed, but errors always are.
void SetLogLevel(LogLevel least);

// Keeps all lines, printed or not, while it lives: `LogCapture log; ...; EXPECT_TRUE(log.Has("Failed to find scene"));`
class LogCapture {
public:
    enum Printing { Printed, Silent };  // Silent: even errors are only kept, for tests that expect many of them
    explicit LogCapture(Printing printing = Printed);
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    const std::vector<LogLine>& Lines() const { return lines_; }
    bool Has(std::string_view part) const;  // in a line of any level
    int Count(LogLevel level) const;

private:
    friend void Log(LogLevel, std::string_view, std::string_view);
    Printing printing_;
    std::vector<LogLine> lines_;
    LogCapture* outer_;
};

}  // namespace engine
