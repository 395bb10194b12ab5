// Tests of notifications on the desktop. The test has its own session bus, and stands in for the desktop's notification
// service.
#include "services/local/desktop_notifications.h"

#include <dbus/dbus.h>
#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/base/date.h"
#include "services/notifications.h"
#include "services/services_test.h"

namespace services {
namespace {

// Starts a dbus-daemon of its own, which prints its address on the first line and its process
// number on the second. If it can't be started, `address` stays empty and the test is skipped.
// Thanks to `exec`, the daemon takes the place of the shell.
class Bus {
public:
    Bus() {
        daemon_ =
            popen("exec dbus-daemon --session --nofork --nopidfile --print-address=1 --print-pid=1 2>/dev/null", "r");
        char line[512] = "";
        if (daemon_ && std::fgets(line, sizeof line, daemon_))
            address = std::string(line, std::string(line).find('\n'));
        if (daemon_ && std::fgets(line, sizeof line, daemon_)) pid_ = std::atoi(line);
    }
    ~Bus() {
        // The signal has to come first: pclose waits for the end of the daemon, which wouldn't end
        // by itself.
        if (pid_ > 0) kill(pid_, SIGTERM);
        if (daemon_) pclose(daemon_);
    }
    std::string address;

private:
    FILE* daemon_ = nullptr;
    int pid_ = 0;
};

// Stands in for the notification service of the session.
class Desktop {
public:
    explicit Desktop(const std::string& address) {
        // A private connection isn't shared with other users of libdbus in this process, where the
        // game's end of the bus runs as well. It has to be closed explicitly before it is
        // released.
        bus_ = dbus_connection_open_private(address.c_str(), nullptr);
        dbus_connection_set_exit_on_disconnect(bus_, false);
        dbus_bus_register(bus_, nullptr);
        dbus_bus_request_name(bus_, "org.freedesktop.Notifications", 0, nullptr);
    }
    ~Desktop() {
        dbus_connection_close(bus_);
        dbus_connection_unref(bus_);
    }

    // Answers the calls that have arrived, without waiting for more. The test can therefore run
    // both ends of the bus in turns on a single thread.
    void Step() {
        dbus_connection_read_write(bus_, 0);
        while (DBusMessage* call = dbus_connection_pop_message(bus_)) {
            if (dbus_message_is_method_call(call, "org.freedesktop.Notifications", "Notify")) Show(call);
            if (dbus_message_is_method_call(call, "org.freedesktop.Notifications", "CloseNotification")) ++closed;
            dbus_message_unref(call);
        }
    }
    void Click(dbus_uint32_t id) {
        const char* action = "default";
        DBusMessage* signal =
            dbus_message_new_signal("/org/freedesktop/Notifications", "org.freedesktop.Notifications", "ActionInvoked");
        dbus_message_append_args(signal, DBUS_TYPE_UINT32, &id, DBUS_TYPE_STRING, &action, DBUS_TYPE_INVALID);
        dbus_connection_send(bus_, signal, nullptr);
        // Sends the signal now; otherwise it could stay in the queue until the next Step.
        dbus_connection_flush(bus_);
        dbus_message_unref(signal);
    }

    std::vector<std::string> texts;
    int closed = 0;

private:
    void Show(DBusMessage* call) {
        const char *app = "", *icon = "", *title = "", *text = "";
        // Computed before the text is added, so the first notification gets the id 7 and the
        // second 8.
        dbus_uint32_t replaces = 0, id = dbus_uint32_t(texts.size()) + 7;
        // Reads only the first five arguments of Notify. The strings belong to the message, so
        // they are copied into `texts` before the caller releases it.
        dbus_message_get_args(call, nullptr, DBUS_TYPE_STRING, &app, DBUS_TYPE_UINT32, &replaces, DBUS_TYPE_STRING,
                              &icon, DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &text, DBUS_TYPE_INVALID);
        texts.push_back(std::string(title) + ": " + text);
        // The caller needs the id in this reply to close the notification later and to recognise
        // clicks on it.
        DBusMessage* reply = dbus_message_new_method_return(call);
        dbus_message_append_args(reply, DBUS_TYPE_UINT32, &id, DBUS_TYPE_INVALID);
        dbus_connection_send(bus_, reply, nullptr);
        dbus_connection_flush(bus_);
        dbus_message_unref(reply);
    }

    DBusConnection* bus_ = nullptr;
};

using DesktopNotificationsTest = ServicesTest;

TEST_F(DesktopNotificationsTest, NotificationsAreShownWhenTheyAreDueAndAClickGivesTheirIntent) {
    const Bus bus;
    if (bus.address.empty()) GTEST_SKIP() << "there is no dbus-daemon here";
    // Set before the notifications are first used here, so that they go to the test's bus and not
    // to the real desktop.
    setenv("DBUS_SESSION_BUS_ADDRESS", bus.address.c_str(), 1);
    Desktop desktop(bus.address);
    Notifications& notifications = Notifications::Instance();
    const double now = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds();
    notifications.AddChannel({.id = "news", .name = "News"});
    notifications.Schedule(
        {.channel = "news", .title = "Duskmere", .text = "Keys", .time = now + 0.1, .intent = "Map"});
    const int eggs =
        notifications.Schedule({.channel = "news", .title = "Duskmere", .text = "Eggs", .time = now + 0.1});
    notifications.Schedule({.channel = "news", .title = "Duskmere", .text = "Later", .time = now + 90});

    std::vector<std::string> clicked;
    const Subscription subscription =
        notifications.OnClicked([&](const std::string& intent) { clicked.push_back(intent); });
    // Runs the game and the desktop in turns until the condition holds, or gives up after 500
    // rounds of at least 5 ms, about 2.5 seconds.
    const auto until = [&](const auto& condition) {
        for (int i = 0; i < 500 && !condition(); ++i) {
            engine::Loop::Step();
            desktop.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return condition();
    };
    ASSERT_TRUE(until([&] { return desktop.texts.size() == 2; }));
    EXPECT_EQ(desktop.texts, (std::vector<std::string>{"Duskmere: Keys", "Duskmere: Eggs"}));
    // The one that is left is due in 90 seconds.
    EXPECT_EQ(notifications.Scheduled().size(), 1u);

    // This one is already on display, so cancelling has to reach the desktop as a call to
    // CloseNotification.
    notifications.Cancel(eggs);
    EXPECT_TRUE(until([&] { return desktop.closed == 1; })) << "a cancelled notification disappears";
    desktop.Click(99);  // a notification of another program
    // The id 7 belongs to "Keys", the first one shown. Signals arrive in order, so a wrongly
    // accepted 99 would already be in `clicked`.
    desktop.Click(7);
    ASSERT_TRUE(until([&] { return !clicked.empty(); }));
    EXPECT_EQ(clicked, std::vector<std::string>{"Map"});
    EXPECT_EQ(notifications.OpenedWith(), "Map");
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
}

// Nothing listens at this address. The test has no expectations of its own: it passes if the three
// calls return without an exception or a crash.
TEST_F(DesktopNotificationsTest, NothingFailsWithoutANotificationService) {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere/at/all", 1);
    DesktopNotifications notes;
    notes.Show({.title = "Duskmere", .text = "Keys", .id = 1});
    notes.Step();
    notes.Withdraw(1);
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
}

}  // namespace
}  // namespace services
