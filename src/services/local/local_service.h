#pragma once
// The base of services that run inside this program.
//
//   class LocalRecords final : public LocalService<RecordStore> {
//       Async<std::optional<Json>> Get(std::string path) override {
//           return Now([&] { return tree::Get(path); });
//       }

#include <algorithm>
#include <utility>

#include "engine/core/loop.h"
#include "services/injected_fault.h"
#include "services/local/records_file.h"
#include "services/local/tree.h"

namespace services {

// Waits until a call may return: in the next frame, or later if the service is slow, and never before earlier calls.
class Turn final : public engine::task::Polled {
public:
    explicit Turn(double time) : Polled(Delay), time_(time) {}
    bool Ready() const { return false; }
    bool Done() override { return engine::Clock::RealNow() >= time_; }

private:
    double time_;
};

template <class Interface>
class LocalService : public Interface {
public:
    LocalService() {
        engine::Loop::OnReload([this] { last_turn_ = 0; });
    }

    Async<void> Start() override {
        return Now([] { records_file::Open(); });
    }

protected:
    // Does the work immediately, so that it can't get lost. The result arrives later. The work may capture locals by
    // reference.
    template <class Work>
    Async<std::invoke_result_t<Work>> Now(Work work) {
        const auto done = Do(std::move(work));
        co_await NextTurn();
        co_return co_await done;
    }

    // Does the work in a later frame, so that nothing changes during the call.
    template <class Work>
    Async<std::invoke_result_t<Work>> Later(Work work) {
        co_await NextTurn();
        InjectedFault::Check(*this);
        co_return work();
    }

    Turn NextTurn() {
        last_turn_ = std::max(last_turn_, engine::Clock::RealNow() + InjectedFault::Of(*this).delay);
        return Turn(last_turn_);
    }
    bool Forgets() const { return InjectedFault::Of(*this).forgets; }

private:
    template <class Work>
    Async<std::invoke_result_t<Work>> Do(Work work) {
        InjectedFault::Check(*this);
        co_return work();
    }

    double last_turn_ = 0;
};

}  // namespace services
