#pragma once
// How the game talks to the network: it tries while the device is online, and pauses longer after each failure. When
// all attempts have failed, the player is told that the game can't go on, and the caller never does. So whoever awaits
// these has a result, or nothing to worry about. While nothing can be saved it goes on trying: he reads why, and loses
// nothing when he sees to it.
//
//   const std::string region = co_await ExponentialFallOff(
//       [=] { return functions->Call("getRegion", user); },
//       {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = "GetRegion"});

#include "core/messages/error_type.h"
#include "engine/core/task.h"

namespace game {

struct FallOff {
    ErrorType errorType = ErrorType::Generic;  // the player reads its number,
    std::string additionalError;               // and this
    std::string callingFunctionName;           // begins the lines in the log
    int maxAttempts = 6;
    int timeoutSec = 20;         // after which the player is told that it takes long
    bool isDispensable = false;  // the game goes on without it: the caller gets an empty result, the log an error
};

namespace fall_off {
// Lets the player know while something takes too long; he no longer sees that when this is gone.
class Watch {
public:
    explicit Watch(int timeoutSec);
    ~Watch() { over_.Set(); }
    Watch(const Watch&) = delete;
    Watch& operator=(const Watch&) = delete;

private:
    engine::Signal over_;
};

engine::Signal Online();
engine::Seconds PauseAfter(int failures);  // half a second, a second, two ...
// How often to fetch what arrives damaged. What lies on this machine is damaged for good, or just being published.
int AttemptsAt(const std::string& address, int most);
int CountFailure(const FallOff& how, int failures, std::exception_ptr error);  // gives how many there are now
engine::Async<void> GiveUp(FallOff how);                                       // never ends
}  // namespace fall_off

// Starts the operation anew for each attempt, so it must be one that may happen twice.
template <class Start>
std::invoke_result_t<Start> ExponentialFallOff(Start taskToRun, FallOff how = {}) {
    {
        const fall_off::Watch watch(how.timeoutSec);
        for (int failures = 0; failures < how.maxAttempts;) {
            if (failures > 0) co_await fall_off::PauseAfter(failures);
            try {
                co_await fall_off::Online();
                co_return co_await taskToRun();
            } catch (...) {
                failures = fall_off::CountFailure(how, failures, std::current_exception());
            }
        }
    }
    using Result = decltype(std::declval<std::invoke_result_t<Start>>().Result());
    if constexpr (std::is_default_constructible_v<Result>)
        if (how.isDispensable) co_return Result();
    for (;;) co_await fall_off::GiveUp(how);
}

// What lies at the address.
engine::Async<std::string> WebRequestExponentialFallOff(std::string webRequestPath, FallOff how);

}  // namespace game
