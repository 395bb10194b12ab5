// Tests of the rules that all services share, with RecordStore as the example.
#include "engine/platform/http.h"
#include "services/injected_fault.h"
#include "services/record_store.h"
#include "services/services_test.h"

namespace services {
namespace {

RecordStore& Records() {
    return RecordStore::Of("DEV");
}

// Reads a record, and notes its path when the result has arrived.
Async<void> Note(std::vector<std::string>& answered, std::string path) {
    // The coroutine goes on in a later frame, so the path is its own copy, while the caller must
    // keep the list alive until then.
    const std::optional<Json> value = co_await Records().Get(path);
    answered.push_back(path + (value ? "" : ": absent"));
}

using ServiceTest = ServicesTest;

TEST_F(ServiceTest, ResultsArriveInALaterFrameInTheOrderOfTheCalls) {
    std::vector<std::string> answered;
    // Nobody waits for this write, but the read of b below already finds it, because calls take
    // effect in order.
    Records().Set("b", 1);
    Note(answered, "a");
    Note(answered, "b");
    EXPECT_TRUE(answered.empty());
    engine::Loop::Step();
    EXPECT_EQ(answered, (std::vector<std::string>{"a: absent", "b"}));
}

TEST_F(ServiceTest, LaterCallsAlsoWaitForASlowResult) {
    std::vector<std::string> answered;
    {
        // The delay belongs to the call made within this block and stays with it after the fault
        // has ended.
        const InjectedFault trouble(Records(), {.delay = 1});
        Note(answered, "slow");
    }
    Note(answered, "quick");
    // After 0.9 seconds the slow call still lacks 0.1. The second step reaches 1.1 and releases
    // both results, the slow one first.
    engine::Loop::Step(0.9);
    EXPECT_TRUE(answered.empty());
    engine::Loop::Step(0.2);
    EXPECT_EQ(answered, (std::vector<std::string>{"slow: absent", "quick: absent"}));
}

TEST_F(ServiceTest, AFailureIsNotTakenForMissingData) {
    Wait(Records().Set("user_data/7/lvl", 3));
    {
        const InjectedFault trouble(Records(), {.failure = "closed"});
        EXPECT_EQ(Failure(Records().Get("user_data/7")), "closed");
        EXPECT_EQ(Failure(Records().Set("user_data/7/lvl", 4)), "closed");
        EXPECT_EQ(Failure(Records().Start()), "closed");
        EXPECT_EQ(Failure(RecordStore::Of("LIVE").Get("user_data/7")), "") << "only the service with the trouble fails";
    }
    {
        const InjectedFault trouble(Records(), {.offline = true});
        EXPECT_EQ(Failure(Records().Get("user_data/7")), "The network cannot be reached");
    }
    // This switch affects the whole engine, so it must be turned back on before the last read.
    engine::SetNetworkReachable(false);
    EXPECT_EQ(Failure(Records().Get("user_data/7")), "The network cannot be reached");
    engine::SetNetworkReachable(true);
    // The value is still 3, so the failed attempt to write 4 has stored nothing.
    EXPECT_EQ(Wait(Records().Get("user_data/7/lvl")), 3);
}

}  // namespace
}  // namespace services
