#pragma once
// A function that runs in the cloud, as whoever is signed in. None before the accounts have started.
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

    // Calls it once: a failure throws. See ExponentialFallOff for more patience.
    engine::Async<engine::Json> CallAsync(engine::Json arguments) const;

private:
    services::Functions* functions_ = nullptr;
    std::string name_;
};

}  // namespace game
