#pragma once
// Fetches what lies at an https or file address, on a thread of its own. Answers come back on the main thread, on a
// later frame, several requests at a time.
//
//   HttpGet(address, [](const HttpAnswer& answer) {
//       if (!answer.Succeeded()) return LogError(address + ": " + answer.error);
//       Show(answer.body);
//   });

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

namespace engine {

struct HttpAnswer {
    bool network_error = false;  // nobody answered, or not in time
    bool http_error = false;     // the answer was a refusal; a missing file counts as 404
    int status = 0;
    std::string error;  // what went wrong, for people
    std::string body;
    bool Succeeded() const { return !network_error && !http_error && !body.empty(); }
};

// A running request. It goes on when this handle is dropped.
class HttpRequest {
public:
    HttpRequest() = default;
    void Cancel();  // the answer will not arrive; harmless when it has
    bool IsRunning() const;

private:
    struct State;
    friend class HttpWorker;
    friend HttpRequest HttpGet(const std::string&, std::function<void(const HttpAnswer&)>, double);
    explicit HttpRequest(std::shared_ptr<State> state) : state_(std::move(state)) {}
    std::shared_ptr<State> state_;
};

HttpRequest HttpGet(const std::string& address, std::function<void(const HttpAnswer&)> done, double timeout = 20);

// Whether an answer is still on its way: for runs whose time must not pass meanwhile.
bool HttpIsBusy();

// For a process that was forked while the game ran, and goes on with it: threads stay behind. Nothing may be on its way.
void HttpGoOnInFork();

// The file address of a file on this machine.
std::string FileAddress(const std::filesystem::path& path);

// Whether the network can be reached. Without it https requests fail; files can still be fetched.
// The game brings its own servers along, so it is out of reach only when somebody says so.
bool NetworkReachable();
void SetNetworkReachable(bool reachable);

}  // namespace engine
