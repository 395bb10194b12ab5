// Measures a request and its reply, compared with creating and finishing two plain coroutines.

#include <benchmark/benchmark.h>

#include "../bare.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"

namespace {

using namespace game;

// Each iteration sends a CMsg through the Dispatcher. EchoServer handles it by sending an SMsg
// with the same number, and EchoClient adds that number to its sum. Both handlers are coroutines
// that finish without waiting, which is why the yardstick, TwoBareFrames, makes, runs and destroys
// two plain coroutines per iteration.
struct MEcho : MessageDefinition<MEcho> {
    static constexpr std::string_view Name() { return "MEcho"; }
    struct CMsg : ClientMessage {
        using Definition = MEcho;
        std::string UserID;
        int Number = 0;
    };
    struct SMsg : ServerMessage {
        using Definition = MEcho;
        int Number = 0;
    };
};

class EchoServer final : public ListenerHandlerSingleton<EchoServer, IMessageHandler<MEcho, MsgSender::Client>> {
public:
    DESCRIBE(EchoServer)
    engine::Routine Handle(MEcho::CMsg request) override {
        Dispatcher::Send(MEcho::SMsg{.Number = request.Number});
        co_return;
    }
};

class EchoClient final : public ListenerHandlerSingleton<EchoClient, IMessageHandler<MEcho, MsgSender::Server>> {
public:
    DESCRIBE(EchoClient)
    engine::Routine Handle(MEcho::SMsg reply) override {
        sum += reply.Number;
        co_return;
    }
    int64_t sum = 0;
};

}  // namespace

namespace game {
SYSTEM(EchoServer)
SYSTEM(EchoClient)
}  // namespace game

namespace {

void RequestAndReply(benchmark::State& state) {
    // Asks for both handlers before the loop, so that whatever their first use costs stays out of
    // the measured time.
    EchoServer::Instance();
    EchoClient::Instance();
    for (auto _ : state) Dispatcher::Send(MEcho::CMsg{.UserID = "keeper", .Number = 1});
    benchmark::DoNotOptimize(EchoClient::Instance()->sum);
}
BENCHMARK(RequestAndReply);

// Kept out of line, so that the compiler can't merge the coroutine into its caller and save the
// allocation of its frame.
[[gnu::noinline]] Bare Count(int64_t& sum) {
    ++sum;
    co_return;
}

void TwoBareFrames(benchmark::State& state) {
    int64_t sum = 0;
    for (auto _ : state) {
        for (int i = 0; i < 2; ++i) {
            const Bare coroutine = Count(sum);
            coroutine.handle.resume();
            // Bare also suspends at its end, so the frame outlives the body and has to be
            // destroyed by hand.
            coroutine.handle.destroy();
        }
    }
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(TwoBareFrames);

}  // namespace
