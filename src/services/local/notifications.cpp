#include "services/notifications.h"

#include <nlohmann/json.hpp>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/forms.h"
#include "services/backend.h"
#include "services/local/tree.h"

namespace services {
namespace {

constexpr const char* kChannels = "notifications/channels";
constexpr const char* kScheduled = "notifications/scheduled";  // by id

std::string opened_with;

std::string Below(const char* path, const std::string& key) {
    return std::string(path) + '/' + key;
}

// Keeps them; a desktop has nobody who would show them while the game is closed.
class LocalNotifications final : public Notifications {
public:
    void AddChannel(NotificationChannel channel) override {
        tree::Set(Below(kChannels, channel.id), engine::ToRow(channel));
    }

    int Schedule(Notification notification) override {
        if (!tree::Get(Below(kChannels, notification.channel))) {
            engine::LogError("There is no channel for notifications named " + notification.channel);
            return 0;
        }
        const std::vector<Notification> others = All();
        notification.id = others.empty() ? 1 : others.back().id + 1;
        tree::Set(Below(kScheduled, engine::ToText(notification.id)), engine::ToRow(notification));
        return notification.id;
    }

    void Cancel(int id) override { tree::Set(Below(kScheduled, engine::ToText(id)), nullptr); }

    std::vector<Notification> Scheduled() override {
        std::vector<Notification> scheduled = All();
        const double now = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds();
        std::erase_if(scheduled, [now](const Notification& each) { return each.time <= now; });
        return scheduled;
    }

    std::string OpenedWith() override { return opened_with; }

private:
    static std::vector<Notification> All() {
        std::vector<Notification> all;
        const Json rows = tree::Get(kScheduled).value_or(Json::object());
        for (const auto& [id, row] : rows.items()) {
            Notification notification;
            if (engine::FromRow(notification, row, kScheduled)) all.push_back(std::move(notification));
        }
        return all;
    }
};

}  // namespace

Notifications& Notifications::Instance() {
    static LocalNotifications notifications;
    return notifications;
}

void backend::OpenWithNotification(std::string intent) {
    opened_with = std::move(intent);
}

}  // namespace services
