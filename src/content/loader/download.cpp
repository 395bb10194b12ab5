/*
 * Downloads a file with repeated attempts and growing pauses, and returns the first successful
 * answer. When the attempts are used up, it reports a critical error and doesn't return to its
 * caller.
 */
#include "content/loader/download.h"

#include "core/log/orvane_debug.h"
#include "core/text/extension_methods.h"
#include "engine/platform/http.h"
#include "persistence/server_connector.h"

namespace game {
namespace {

constexpr int kAttempts = 10;

engine::Async<engine::HttpAnswer> Get(const std::string& address) {
    const engine::Completion<engine::HttpAnswer> completion;
    engine::HttpGet(ExtensionMethods::URLAntiCacheRandomizer(address),
                    [completion](const engine::HttpAnswer& answer) { completion.Complete(answer); });
    return completion.Get();
}

}  // namespace

engine::Seconds PauseAfter(int attempt) {
    // The pause doubles each time: 0.5 seconds after attempt 1, 1 after attempt 2, 128 after
    // attempt 9. The shift needs a small, non-negative attempt.
    return engine::Seconds(0.25f * float(1 << attempt));
}

engine::Async<std::string> Download(std::string address, std::string path) {
    for (int attempt = 1; attempt <= kAttempts; ++attempt) {
        // Waiting for the connection comes before the request, so time spent offline uses up no
        // attempt.
        const engine::Signal online = ServerConnector::Instance()->InternetConnectivityWaitHandle;
        co_await online;
        engine::HttpAnswer answer = co_await Get(address);
        if (answer.Succeeded()) co_return std::move(answer.body);
        OrvaneDebug::LogError(path + " can't be downloaded from " + address + ": " +
                                  (answer.error.empty() ? "it is empty" : answer.error),
                              OrvaneDebug::Channel::Network);
        // What is missing on this very machine will not come by waiting.
        if (answer.http_error && address.starts_with("file:")) break;
        co_await PauseAfter(attempt);
    }
    ServerConnector::Instance()->CriticalError(ErrorType::GCDownloadFailed, "", path);
    // Nothing completes this Async, so the caller stays suspended and never works with the empty
    // text below.
    co_await engine::Async<void>();
    co_return "";
}

}  // namespace game
