#pragma once
// Events that show the studio how its game is played. Here they stay on this machine: each is a line in analytics.log,
// in the player's data. When that file is full, it replaces analytics.old.log. A failure to write them is only logged.

#include <string>

#include "services/service.h"

namespace services {

inline constexpr const char* kAnalyticsLog = "analytics.log";  // exists as soon as somebody has played

class Analytics {
public:
    virtual ~Analytics() = default;
    static Analytics& Instance();

    virtual bool StaysOnDevice() const = 0;
    virtual void SetUser(std::string id) = 0;  // for all events from now on; removes all user properties
    virtual void SetUserProperty(std::string name, std::string value) = 0;
    virtual void Log(std::string event, Json parameters) = 0;  // parameters: an object with numbers and texts, or null
};

}  // namespace services
