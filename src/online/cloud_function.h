#pragma once
// A function that runs in the cloud, called as the player who is signed in. Empty until the accounts have started.
//
//   if (const CloudFunction region = accounts->GetRegionFunction())
//       text = co_await region.CallAsync({{"uid", id}, {"env", "LIVE"}});

#include "services/functions.h"

namespace game {

class CloudFunction {
public:
    CloudFunction() = default;
    CloudFunction(services::Functions* functions, std::string name) : functions_(functions), name_(std::move(name)) {}
    explicit operator bool() const { return functions_; }

    // Calls the function once, and throws if that fails. For retries, see ExponentialFallOff.
    engine::Async<engine::Json> CallAsync(engine::Json arguments) const;

private:
    services::Functions* functions_ = nullptr;
    std::string name_;
};

}  // namespace game
