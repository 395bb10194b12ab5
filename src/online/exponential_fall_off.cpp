#include "online/exponential_fall_off.h"

#include "data/storage/remote_data_saver.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "online/server_connector.h"

namespace game {

fall_off::Watch::Watch(int timeoutSec) {
    ServerConnector::QueueTimeoutFireAndForget(timeoutSec, over_);
}

engine::Signal fall_off::UntilOnline() {
    return ServerConnector::Instance()->InternetConnectivityWaitHandle;
}

engine::Seconds fall_off::PauseAfter(int failures) {
    return engine::Seconds(0.25f * float(1 << failures));
}

int fall_off::AttemptsAt(const std::string& address, int most) {
    return address.starts_with("file:") ? std::min(most, 2) : most;
}

int fall_off::CountFailure(const RetryOptions& how, int failures, std::exception_ptr error) {
    // While nothing can be saved, only the first failure counts. A message tells the player the reason.
    if (engine::IsUnsaved() && failures > 0) return failures;
    engine::LogError(how.callingFunctionName + " Exception Attempt: " + std::to_string(failures));
    std::string reason = "unknown";
    bool is_final = false;
    try {
        std::rethrow_exception(error);
    } catch (const DamagedRecord& damage) {
        reason = damage.what();
        is_final = true;
    } catch (const std::exception& problem) {
        reason = problem.what();
    } catch (...) {
    }
    engine::LogError(how.callingFunctionName + " Exception: " + reason);
    return is_final ? how.maxAttempts : failures + 1;
}

engine::Async<void> fall_off::GiveUp(RetryOptions how) {
    ServerConnector::Instance()->CriticalError(how.errorType, "", how.additionalError);
    co_await engine::Async<void>();
}

namespace {

engine::Async<engine::HttpResponse> Get(std::string address, int timeoutSec) {
    const fall_off::Watch watch(timeoutSec);
    const engine::Completion<engine::HttpResponse> completion;
    engine::HttpGet(address, [completion](const engine::HttpResponse& answer) { completion.Complete(answer); });
    co_return co_await completion.Get();
}

}  // namespace

// After the first failure, the player is told this soon that something takes long. If the server refuses at once, the
// timeout of a request never passes, and all the retries would take minutes without a message.
constexpr int kTroubleAfter = 3;  // seconds

engine::Async<std::string> WebRequestExponentialFallOff(std::string webRequestPath, RetryOptions how) {
    std::optional<fall_off::Watch> trouble;
    for (int attempt = 1; attempt <= how.maxAttempts; ++attempt) {
        co_await fall_off::UntilOnline();
        engine::HttpResponse answer = co_await Get(webRequestPath, how.timeoutSec);
        if (answer.Succeeded()) co_return std::move(answer.body);
        const bool is_file = webRequestPath.starts_with("file:");  // the error then already names it
        const std::string address = webRequestPath.substr(0, webRequestPath.find('?')),
                          reason = answer.error.empty() ? address + " is empty"
                                   : is_file            ? answer.error
                                                        : address + ": " + answer.error;
        engine::LogError(how.callingFunctionName + " can't be loaded: " + reason);
        if (is_file) break;  // a retry doesn't help if a file on this machine is missing or empty
        if (!trouble) trouble.emplace(kTroubleAfter);
        co_await fall_off::PauseAfter(attempt);
    }
    trouble.reset();
    for (;;) co_await fall_off::GiveUp(how);
}

}  // namespace game
