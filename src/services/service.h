#pragma once
// Everything outside the game: accounts, stored records, the studio's servers, the store of the device. Each service
// has its own header. This one contains what they share.
//
//   const std::optional<Json> record = co_await RecordStore::Of("LIVE").Get("user_data/7");
//
// - Start throws if the service can't be used.
// - The result of an Async call arrives in a later frame, never during the call. Calls to the same service complete in
//   their order, unless they wait for the player or their comment says otherwise.
// - A failure is an exception with the reason, so it is never mistaken for missing data. But the functions that
//   link accounts return their failures.
// - When a call that writes data has completed, the data is safe even if the program is killed. A power cut may cost
//   what was written last.
// - Arguments and results are copies.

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

// The records on this machine can't be used, nor can any copy of them. RecordStore::BeginAnew starts without them.
struct DamagedRecords : ServiceError {
    DamagedRecords(const std::string& reason, std::vector<std::string> files)
        : ServiceError(reason), files(std::move(files)) {}
    std::vector<std::string> files;  // their paths
};

struct Cancelled : ServiceError {
    Cancelled() : ServiceError("The player has cancelled it") {}
};

// Callbacks are made as long as the subscriber keeps this object. After Stop there are none, not even pending ones.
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
