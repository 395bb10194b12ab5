#pragma once
// For tests, and for whoever wants to see what the game does then: makes a service fail, slow or unreachable for as
// long as this lives.
//
//   const Trouble trouble(RecordStore::Of("DEV"), {.failure = "The database is closed for the night"});

#include <string>

#include "services/service.h"

namespace services {

struct Condition {
    std::string failure;          // each call fails, for this reason
    bool offline = false;         // as do all calls while engine::NetworkReachable() is false
    double delay = 0;             // seconds of real time until the answer
    bool forgets = false;         // writes succeed, and nothing is stored
    bool player_cancels = false;  // the player closes whatever the service asks or shows
};

class Trouble {
public:
    Trouble(const Service& service, Condition condition);
    ~Trouble();
    Trouble(const Trouble&) = delete;
    Trouble& operator=(const Trouble&) = delete;

    static Condition Of(const Service& service);  // the latest counts
    static void Check(const Service& service);    // throws when a call can't succeed now

private:
    const Service& service_;
    const Condition condition_;
};

}  // namespace services
