#pragma once
// The outside world, as the game sees it: who plays, what is kept for him, what the studio's servers answer, the shop
// of the device. One header a service, and here what they share:
//
//   const std::optional<Json> record = co_await RecordStore::Of("LIVE").Get("user_data/7");
//
// - Start comes first. It always answers: ready, or failed.
// - A call answers on a later frame, never inside the call. Calls to one service are answered in the order of asking;
//   only those that say so take the time that they need.
// - Absent is an answer (none). Failed is an exception that names the reason, so nobody takes one for the other.
// - What was written is on disk when the call returns, and stays there if the program is killed.
// - Values are copies, on the way in and on the way out.

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "engine/data/reader.h"

namespace services {

using engine::Async;
using engine::Json;  // include <nlohmann/json.hpp> to look inside

class Service {
public:
    virtual ~Service() = default;
    virtual Async<void> Start() = 0;
};

struct ServiceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// All that is kept on this machine is damaged, and so are its copies. RecordStore::BeginAnew is the way on.
struct DamagedRecords : ServiceError {
    DamagedRecords(const std::string& reason, std::vector<std::string> files)
        : ServiceError(reason), files(std::move(files)) {}
    std::vector<std::string> files;  // where they lie
};

// The player didn't want it.
struct Cancelled : ServiceError {
    Cancelled() : ServiceError("The player has cancelled it") {}
};

// Somebody hears of news as long as he keeps this. After Stop nothing arrives, not even what was on its way.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::shared_ptr<bool> listening) : listening_(std::move(listening)) {}
    Subscription(Subscription&& other) noexcept = default;
    Subscription& operator=(Subscription&& other) noexcept {
        std::swap(listening_, other.listening_);
        return *this;
    }
    ~Subscription() { Stop(); }

    void Stop() {
        if (listening_) *listening_ = false;
        listening_ = nullptr;
    }

private:
    std::shared_ptr<bool> listening_;
};

}  // namespace services
