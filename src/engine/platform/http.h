#pragma once
// Downloads from web and file addresses on a separate thread. Several requests can run at once. Their callbacks run
// on the main thread, in a later frame.
//
//   HttpGet(address, [address](const HttpResponse& answer) {
//       if (!answer.Succeeded()) return LogError(address + ": " + answer.error);
//       Show(answer.body);
//   });

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace engine {

struct HttpResponse {
    bool network_error = false;  // no complete answer in time
    bool http_error = false;     // a status of 400 or more; a missing file counts as 404
    int status = 0;
    std::string error;  // describes the network_error or http_error
    std::string body;
    bool Succeeded() const { return !network_error && !http_error && !body.empty(); }
};

// A handle for a request. The request continues when the handle is destroyed.
class HttpRequest {
public:
    HttpRequest() = default;
    void Cancel();  // the callback won't be called; harmless if it has been
    bool IsRunning() const;

private:
    struct State;
    friend class HttpWorker;
    friend HttpRequest HttpGet(const std::string&, std::function<void(const HttpResponse&)>, double);
    explicit HttpRequest(std::shared_ptr<State> state) : state_(std::move(state)) {}
    std::shared_ptr<State> state_;
};

// At most 12 requests run at once. The timeout, in seconds, begins when a request starts, not while it waits.
HttpRequest HttpGet(const std::string& address, std::function<void(const HttpResponse&)> done, double timeout = 20);

// Whether the thread is still working on a request. Simulated games don't wait for real time between frames, so they
// wait until this is false. Otherwise a download would last for many frames.
bool HttpIsBusy();

// For a forked process that continues the game: starts a new thread, as fork copies none. No request may be running.
void HttpRestartAfterFork();

// Returns the "file:" address of a local file.
std::string FileAddress(const std::filesystem::path& path);

// Whether the network can be reached. If not, web requests fail, but files can still be fetched. The game's servers
// are part of this program, so only SetNetworkReachable changes this.
bool NetworkReachable();
void SetNetworkReachable(bool reachable);

}  // namespace engine
