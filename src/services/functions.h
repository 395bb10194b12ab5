#pragma once
// Work that is done on the studio's servers: functions called by name. They know who calls, so nobody can speak for
// another player.
//
//   const Json region = co_await Functions::Of().Call("getRegion", {{"uid", user_id}, {"env", "LIVE"}});

#include <string>

#include "services/service.h"

namespace services {

class Functions : public Service {
public:
    static Functions& Of(const std::string& app = "");  // called by the user who is signed in there: see SignIn

    // Calls begin in the order of asking, and each takes its time.
    virtual Async<Json> Call(std::string name, Json arguments) = 0;
};

}  // namespace services
