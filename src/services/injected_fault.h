#pragma once
// Makes a service fail, or be slow or unreachable, as long as this object exists. For tests, and for trying out how the
// game deals with that.
//
//   const InjectedFault trouble(RecordStore::Of("DEV"), {.failure = "The database is closed for the night"});

#include <string>

#include "services/service.h"

namespace services {

struct Condition {
    std::string failure;          // if not empty, calls fail for this reason
    bool offline = false;         // calls fail, as if engine::NetworkReachable() were false
    double delay = 0;             // until the result arrives, in seconds of real time
    bool forgets = false;         // for records and documents: writes succeed, but nothing is stored
    bool player_cancels = false;  // the player cancels everything that the service asks or shows
};

class InjectedFault {
public:
    InjectedFault(const Service& service, Condition condition);
    ~InjectedFault();
    InjectedFault(const InjectedFault&) = delete;
    InjectedFault& operator=(const InjectedFault&) = delete;

    static Condition Of(const Service& service);  // set by the newest fault of this service, if any
    static void Check(const Service& service);    // throws if a call would fail now

private:
    const Service& service_;
    const Condition condition_;
};

}  // namespace services
