#pragma once
// What the studio learns about how its game is played. Here it stays on this machine, one line an event, in
// analytics.log in the player's data. Nobody waits for an answer, and the game goes on if it can't be written.

#include <string>

#include "services/service.h"

namespace services {

class Analytics {
public:
    virtual ~Analytics() = default;
    static Analytics& Instance();

    virtual bool StaysOnDevice() const = 0;    // nobody but the player can ever read it
    virtual void SetUser(std::string id) = 0;  // of all events from now on
    virtual void SetUserProperty(std::string name, std::string value) = 0;
    virtual void Log(std::string event, Json parameters) = 0;  // an object with numbers and texts, or null
};

}  // namespace services
