/*
 * Downloads a file over HTTP as a coroutine, which waits for its turn, sends the request and
 * sleeps until the callback completes it.
 */
#include "services/files.h"

#include "engine/platform/http.h"
#include "services/local/local_service.h"

namespace services {
namespace {

class Downloads final : public LocalService<Files> {
public:
    Async<std::optional<std::string>> Get(std::string address) override {
        co_await NextTurn();
        InjectedFault::Check(*this);
        const engine::Completion<engine::HttpResponse> done;
        engine::HttpGet(address, [done](const engine::HttpResponse& answer) { done.Complete(answer); });
        engine::HttpResponse answer = co_await done.Get();
        // Tested before the errors, so a missing file gives an empty result, while other failures
        // throw.
        if (answer.status == 404) co_return std::nullopt;
        if (answer.network_error || answer.http_error) throw ServiceError(address + ": " + answer.error);
        co_return std::move(answer.body);
    }
};

}  // namespace

Files& Files::Instance() {
    static Downloads files;
    return files;
}

}  // namespace services
