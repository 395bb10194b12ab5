#pragma once
// Retries for network requests: they wait until the device is online, and pause longer after each failure. When all
// attempts have failed, the player gets a message that ends the game, and the caller is never resumed. So callers don't
// have to handle errors, unless they set isOptional. While the device can't save anything, ExponentialFallOff doesn't
// give up: the player is told why, and loses nothing if they solve the problem.
//
//   const std::string region = co_await ExponentialFallOff(
//       [=] { return functions->Call("getRegion", user); },
//       {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = "GetRegion"});

#include "core/messages/error_type.h"
#include "engine/core/task.h"

namespace game {

struct RetryOptions {
    ErrorType errorType = ErrorType::Generic;  // the message to the player shows its number
    std::string additionalError;               // text that is added to the message to the player
    std::string callingFunctionName;           // begins the lines in the log
    int maxAttempts = 6;
    int timeoutSec = 20;      // after this time, the player is told that the server is slow
    bool isOptional = false;  // after a failure, ExponentialFallOff returns an empty result and doesn't end the game
};

namespace fall_off {
// Tells the player if something takes longer than `timeoutSec`. The message disappears when this object is destroyed.
class Watch {
public:
    explicit Watch(int timeoutSec);
    ~Watch() { over_.Set(); }
    Watch(const Watch&) = delete;
    Watch& operator=(const Watch&) = delete;

private:
    engine::Signal over_;
};

engine::Signal UntilOnline();
engine::Seconds PauseAfter(int failures);  // half a second, a second, two ...
// Returns how often to try to fetch a file that arrives damaged. A file on this machine gets one retry only: either it
// is being published right now, or it will stay damaged.
int AttemptsAt(const std::string& address, int most);
// Returns the new number of failures: `maxAttempts` if a retry can't help.
int CountFailure(const RetryOptions& how, int failures, std::exception_ptr error);
engine::Async<void> GiveUp(RetryOptions how);  // ends the game; never completes
}  // namespace fall_off

// Calls `taskToRun` for each attempt, so it must be an operation that can safely run more than once.
template <class Start>
std::invoke_result_t<Start> ExponentialFallOff(Start taskToRun, RetryOptions how = {}) {
    {
        const fall_off::Watch watch(how.timeoutSec);
        for (int failures = 0; failures < how.maxAttempts;) {
            if (failures > 0) co_await fall_off::PauseAfter(failures);
            try {
                co_await fall_off::UntilOnline();
                co_return co_await taskToRun();
            } catch (...) {
                failures = fall_off::CountFailure(how, failures, std::current_exception());
            }
        }
    }
    using Result = decltype(std::declval<std::invoke_result_t<Start>>().Result());
    if constexpr (std::is_default_constructible_v<Result>)
        if (how.isOptional) co_return Result();
    for (;;) co_await fall_off::GiveUp(how);
}

// Returns the content at the address.
engine::Async<std::string> WebRequestExponentialFallOff(std::string webRequestPath, RetryOptions how);

}  // namespace game
