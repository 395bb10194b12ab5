#pragma once
// Shows notes on the desktop, through the notification service of the session (org.freedesktop.Notifications on the
// session bus). It doesn't wait for the service: Step checks once per frame whether that has replied.

#include <functional>
#include <string>
#include <vector>

struct DBusConnection;
struct DBusMessage;

namespace services {

struct Notification;

class DesktopNotifications {
public:
    ~DesktopNotifications() { Disconnect(); }

    void Show(const Notification& notification);
    void Withdraw(int id);
    void Step();

    std::function<void(int id)> Clicked;

private:
    struct Note {
        int id = 0;
        unsigned request = 0, shown_as = 0;  // the number of the call; the id of the note in the reply, 0 until then
        bool withdrawn = false;              // closed, or to be closed as soon as the reply brings its id
    };
    bool Connect();
    void Disconnect();
    void Take(DBusMessage& message);
    void Close(unsigned shown_as);

    DBusConnection* bus_ = nullptr;
    std::vector<Note> notes_;  // those that are shown, or were requested
};

}  // namespace services
