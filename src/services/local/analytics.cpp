/*
 * Appends each event as one line of JSON to a log in the player's data, with the time and the
 * current user. SetUser and SetUserProperty fill user_, which later calls of Log copy into their
 * lines.
 */
#include "services/analytics.h"

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"

namespace services {
namespace {

constexpr const char* kFullLog = "analytics.old.log";  // the previous log
constexpr size_t kMostBytes = 1 << 20;

class LocalAnalytics final : public Analytics {
public:
    bool StaysOnDevice() const override { return true; }
    // Replaces the whole object, so properties that were set before this call are dropped.
    void SetUser(std::string id) override { user_ = {{"id", std::move(id)}}; }
    void SetUserProperty(std::string name, std::string value) override { user_[name] = std::move(value); }

    void Log(std::string event, Json parameters) override {
        const std::filesystem::path path = engine::PlayerData().PathOf(kAnalyticsLog);
        if (path.empty()) return;
        std::error_code ignored;
        // The size is checked before writing: a log of exactly 1,048,576 bytes still gets another
        // line, and the next call moves it away, replacing the previous old log.
        if (std::filesystem::exists(path, ignored) && std::filesystem::file_size(path, ignored) > kMostBytes)
            std::filesystem::rename(path, engine::PlayerData().PathOf(kFullLog), ignored);

        const std::string time = engine::FormatDate(engine::UtcNow(), "yyyy-MM-dd HH:mm:ss");
        const Json line = {{"time", time}, {"event", event}, {"parameters", parameters}, {"user", user_}};
        std::ofstream file(path, std::ios::app);
        // By default, dump would throw on text that isn't valid UTF-8. The flush lets the check
        // below notice a failed write.
        file << line.dump(-1, ' ', false, Json::error_handler_t::replace) + "\n" << std::flush;
        if (!file) engine::LogWarning("What the player gets and pays can't be written to " + path.string());
    }

private:
    Json user_ = Json::object();
};

}  // namespace

Analytics& Analytics::Instance() {
    static LocalAnalytics analytics;
    return analytics;
}

}  // namespace services
