#pragma once
// Messages that the device shows to the player while he does something else. They are the device's own affair and are
// dealt with inside the call: the game sends them while it ends.
//
// On this desktop they appear as long as the program runs, through the notification service of the session
// (org.freedesktop.Notifications). Where there is none, nobody sees them, and nothing fails.

#include <functional>
#include <string>
#include <vector>

#include "engine/data/describe.h"
#include "services/service.h"

namespace services {

struct NotificationChannel {  // what the player can silence
    std::string id, name, description;

    DESCRIBE(NotificationChannel, fields(id, name, description))
};

struct Notification {
    std::string channel, title, text;
    double time = 0;     // when it shows, in seconds since 1970
    std::string intent;  // what the game learns when it is opened with this message
    std::string icon;    // a file with a picture
    int id = 0;          // given when it is scheduled

    DESCRIBE(Notification, fields(channel, title, text, time, intent, icon, id))
};

class Notifications {
public:
    virtual ~Notifications() = default;
    static Notifications& Instance();

    virtual void AddChannel(NotificationChannel channel) = 0;
    virtual int Schedule(Notification notification) = 0;  // gives its id; 0 when there is no such channel, or no room
    virtual void Cancel(int id) = 0;                      // one that shows already disappears
    virtual std::vector<Notification> Scheduled() = 0;    // those that are still to come, by id
    virtual std::string OpenedWith() = 0;                 // the intent; empty when the player started the game as usual
    virtual Subscription OnClicked(std::function<void(std::string intent)> call) = 0;  // while the game runs
};

}  // namespace services
