/*
 * Keeps reminders in the local tree and shows them on the desktop when their time comes. Schedule
 * stores a row and notes the earliest due time; ShowDue compares that with the clock in each
 * frame, takes due rows out of the tree and passes them to the desktop. Shown ones are remembered,
 * so that a click, which brings only an id, can be traced to its intent. Open then records the
 * intent and tells the listeners.
 */
#include "services/notifications.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/loop.h"
#include "engine/data/formats.h"
#include "services/backend.h"
#include "services/local/desktop_notifications.h"
#include "services/local/tree.h"

namespace services {
namespace {

constexpr const char* kChannels = "notifications/channels";
constexpr const char* kScheduled = "notifications/scheduled";  // by id

// The intent of the latest click, which remains available to callers that weren't listening at the
// time.
std::string opened_with;

std::string ChildPath(const char* path, const std::string& key) {
    return std::string(path) + '/' + key;
}

// Notifications aren't essential: if they can't be read or stored, the game continues without them.
std::optional<Json> TryRead(const std::string& path) {
    try {
        return tree::Get(path);
    } catch (const ServiceError& error) {
        engine::LogWarning(std::string("The reminders can't be read: ") + error.what());
        return std::nullopt;
    }
}
bool TryStore(const std::string& path, const Json& value) {
    // Shared by all paths. A success resets it, so the next failure after that is logged again.
    static bool has_failed = false;  // so that repeated failures are logged only once
    try {
        tree::Set(path, value);
        has_failed = false;
    } catch (const ServiceError& error) {
        if (!std::exchange(has_failed, true))
            engine::LogWarning(std::string("The reminders can't be saved: ") + error.what());
    }
    // At this point the flag tells whether this very call failed.
    return !has_failed;
}

// Seconds since the Unix epoch, in UTC, the same scale as Notification::time.
double Now() {
    return (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds();
}

// Stores notifications, and shows them on the desktop when they are due. While the program is closed, none is shown.
class LocalNotifications final : public Notifications {
public:
    LocalNotifications() {
        // Clicks arrive while ShowDue calls Step, so listeners run on the thread of the game loop.
        desktop_.Clicked = [this](int id) { Open(id); };
        engine::Loop::On(engine::Phase::Posted, [this] { ShowDue(); });
    }

    void AddChannel(NotificationChannel channel) override {
        TryStore(ChildPath(kChannels, channel.id), engine::ToRow(channel));
    }

    int Schedule(Notification notification) override {
        // The channel must have been added before. 0 is never a valid id here and tells the caller
        // that nothing was scheduled; this also happens if the channel can't be read.
        if (!TryRead(ChildPath(kChannels, notification.channel))) {
            engine::LogError("There is no channel for notifications named " + notification.channel);
            return 0;
        }
        const std::vector<Notification> others = All();
        notification.id = others.empty() ? 1 : others.back().id + 1;
        // Notifications that were shown still need their ids, because the player may click them.
        for (const Notification& shown : shown_) notification.id = std::max(notification.id, shown.id + 1);
        // The row is stored first, so a failure leaves neither an id in own_ nor a due time.
        if (!TryStore(ChildPath(kScheduled, engine::ToText(notification.id)), engine::ToRow(notification))) return 0;
        own_.insert(notification.id);
        // Keeps the earliest time, with 0 for none: 500 and a new 300 give 300.
        next_ = next_ == 0 ? notification.time : std::min(next_, notification.time);
        return notification.id;
    }

    // Works before and after the notification was shown: one step clears the stored row, the
    // others take back what is on the desktop. next_ may stay too early, which costs just one
    // extra look by ShowDue.
    void Cancel(int id) override {
        TryStore(ChildPath(kScheduled, engine::ToText(id)), nullptr);
        desktop_.Withdraw(id);
        std::erase_if(shown_, [id](const Notification& shown) { return shown.id == id; });
    }

    std::vector<Notification> Scheduled() override {
        std::vector<Notification> scheduled = All();
        // Rows that are due but that ShowDue hasn't removed yet don't count as scheduled.
        std::erase_if(scheduled, [now = Now()](const Notification& each) { return each.time <= now; });
        return scheduled;
    }

    std::string OpenedWith() override { return opened_with; }

    Subscription OnClicked(std::function<void(std::string)> call) override {
        // The flag is shared with the Subscription. Once it is false, the listener isn't called
        // any more, and the next Open removes it.
        auto listening = std::make_shared<bool>(true);
        listeners_.push_back({listening, std::move(call)});
        return Subscription(listening);
    }

    void Open(const std::string& intent) {
        opened_with = intent;
        std::erase_if(listeners_, [](const Listener& listener) { return !*listener.listening; });
        // Goes through a copy, because a listener may add others and so move the list. The flag is
        // read again before each call, since an earlier listener may have ended a later one's
        // subscription.
        for (const Listener& listener : std::vector(listeners_))
            if (*listener.listening) listener.call(opened_with);
    }

private:
    struct Listener {
        std::shared_ptr<bool> listening;
        std::function<void(std::string)> call;
    };

    void ShowDue() {
        // Comes before the early return, so that replies and clicks are handled even if nothing is
        // due.
        desktop_.Step();
        const double now = Now();
        // Saves reading the tree in every frame.
        if (next_ == 0 || now < next_) return;
        // Found anew from the rows that remain. At 100, rows for 90, 150 and 120 show the first
        // and leave 120.
        next_ = 0;
        for (Notification& each : All()) {
            if (each.time > now) {
                next_ = next_ == 0 ? each.time : std::min(next_, each.time);
                continue;
            }
            // Removed before it is shown, so that a later run doesn't find it again.
            TryStore(ChildPath(kScheduled, engine::ToText(each.id)), nullptr);
            // Erasing also tells whether the id was scheduled in this run, and makes sure that it
            // is shown once at most.
            if (own_.erase(each.id) == 0) continue;  // left over from an earlier run
            desktop_.Show(each);
            // Moved only after Show has read it.
            shown_.push_back(std::move(each));
        }
    }

    void Open(int id) {
        const auto clicked = std::ranges::find(shown_, id, &Notification::id);
        // A notification that was cancelled in the meantime is no longer in the list, and its
        // click is ignored. Others stay there after a click.
        if (clicked != shown_.end()) Open(clicked->intent);
    }

    static std::vector<Notification> All() {
        std::vector<Notification> all;
        // A missing or unreadable node counts as having no reminders.
        const Json rows = TryRead(kScheduled).value_or(Json::object());
        for (const auto& [id, row] : rows.items()) {
            Notification notification;
            // A row that can't be converted is left out, and the others are still used.
            if (engine::FromRow(notification, row, kScheduled)) all.push_back(std::move(notification));
        }
        return all;
    }

    DesktopNotifications desktop_;
    std::vector<Notification> shown_;
    std::set<int> own_;  // scheduled in this run
    double next_ = 0;    // when the next notification is due; 0: none
    std::vector<Listener> listeners_;
};

LocalNotifications& Local() {
    static LocalNotifications notifications;
    return notifications;
}

}  // namespace

Notifications& Notifications::Instance() {
    return Local();
}

// Takes the same path as a real click but needs no notification, since the intent is given
// directly.
void backend::ClickNotification(const std::string& intent) {
    Local().Open(intent);
}

}  // namespace services
