#pragma once
// Shows notes on the desktop, through whoever does that in this session (org.freedesktop.Notifications on the session
// bus). It never waits for him: Step looks once a frame whether he has said something.

#include <functional>
#include <string>
#include <vector>

struct DBusConnection;
struct DBusMessage;

namespace services {

struct Notification;

class DesktopNotes {
public:
    ~DesktopNotes() { Disconnect(); }

    void Show(const Notification& notification);
    void Withdraw(int id);
    void Step();

    std::function<void(int id)> Clicked;

private:
    struct Note {
        int id = 0;
        unsigned request = 0, shown_as = 0;  // the number of the call; the number that the desktop gave it, 0 so far
        bool withdrawn = false;              // before the desktop had answered
    };
    bool Connect();
    void Disconnect();
    void Take(DBusMessage& message);
    void Close(unsigned shown_as);

    DBusConnection* bus_ = nullptr;
    std::vector<Note> notes_;  // those that show, or soon will
};

}  // namespace services
