#pragma once
// Functions that run on the studio's servers, and are called by name. They know which user calls them, so a client
// can't act for another player.
//
//   const Json region = co_await Functions::Of().Call("getRegion", {{"uid", user_id}, {"env", "LIVE"}});

#include <string>

#include "services/service.h"

namespace services {

class Functions : public Service {
public:
    static Functions& Of(const std::string& app = "");  // calls on behalf of the user who is signed in to this app

    // Calls start in their order, but may complete in a different one.
    virtual Async<Json> Call(std::string name, Json arguments) = 0;
};

}  // namespace services
