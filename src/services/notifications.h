#pragma once
// Messages that the device shows while the player does something else. Calls return their result at once, not in a
// later frame, because the game also schedules notifications while it closes.
//
// On a desktop they appear only if the program that has scheduled them is still running, through the notification
// service of the session (org.freedesktop.Notifications). Without such a service they aren't shown, and no call fails.

#include <functional>
#include <string>
#include <vector>

#include "engine/data/describe.h"
#include "services/service.h"

namespace services {

struct NotificationChannel {  // a category of notifications
    std::string id, name, description;

    DESCRIBE(NotificationChannel, fields(id, name, description))
};

struct Notification {
    std::string channel, title, text;
    double time = 0;     // when to show it, in seconds since 1970
    std::string intent;  // given to the game when the player clicks this message
    std::string icon;    // the path of a picture
    int id = 0;          // set by Schedule

    DESCRIBE(Notification, fields(channel, title, text, time, intent, icon, id))
};

class Notifications {
public:
    virtual ~Notifications() = default;
    static Notifications& Instance();

    virtual void AddChannel(NotificationChannel channel) = 0;
    virtual int Schedule(Notification notification) = 0;  // returns the id; 0: unknown channel, or it can't be stored
    virtual void Cancel(int id) = 0;                      // also removes it from the screen
    virtual std::vector<Notification> Scheduled() = 0;    // those that aren't due yet, sorted by id
    virtual std::string OpenedWith() = 0;                 // the intent of the last one that was clicked; empty: none
    virtual Subscription OnClicked(std::function<void(std::string intent)> call) = 0;  // while the game is running
};

}  // namespace services
