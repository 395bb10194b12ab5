/*
 * Checks how ExponentialFallOff repeats a failing call, with pauses that double, and what its
 * caller gets in the end. Ask() passes it Cloud::Call, which fails a set number of times and notes
 * when it was called. The tests then run short frames and compare these times, the answer and the
 * log.
 */
#include "online/exponential_fall_off.h"

#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/files.h"
#include "online/server_connector.h"

using namespace game;
using engine::Async;
using engine::Loop::Step;

namespace {

// Fails `faults` times before it works. `calls` has the times of all calls, in tenths of a second.
struct Cloud {
    int faults = 0;
    std::string calls;
    Async<int> Call() {
        // Rounds, because sums of 0.1 are not exact and a plain cast could give 5 for 0.6 seconds.
        calls += std::to_string(int(std::lround(engine::Clock::RealNow() * 10))) + " ";
        co_await engine::NextFrame();
        if (faults-- > 0) throw std::runtime_error("the cloud is dark");
        co_return 7;
    }
};

// Holds references across its pauses, so the cloud and the answer must outlive it. `answer`
// changes only if the call returns a result.
Async<void> Ask(Cloud& cloud, int& answer) {
    answer = co_await ExponentialFallOff([&cloud] { return cloud.Call(); }, {.errorType = ErrorType::CloudFunctionCall,
                                                                             .additionalError = "Bring an umbrella",
                                                                             .callingFunctionName = "Ask"});
}

class ExponentialFallOffTest : public EngineTest {
protected:
    void Wait(double seconds) {
        // Uses many short frames, because calls and pauses end on frames and one long step would
        // blur their times.
        for (int tenth = 0; tenth < int(std::lround(seconds * 10)); ++tenth) Step(0.1);
    }
    engine::LogCapture log;
    Cloud cloud;
    int answer = 0;
};

}  // namespace

TEST_F(ExponentialFallOffTest, RetriesAfterLongerAndLongerPauses) {
    cloud.faults = 2;
    Ask(cloud, answer);
    Wait(3);
    EXPECT_EQ(answer, 7);
    EXPECT_EQ(cloud.calls, "0 6 17 ");  // pauses of 0.5 and 1 second; each call also takes a frame of 0.1 seconds
    EXPECT_TRUE(log.Has("Ask Exception Attempt: 1"));
    EXPECT_TRUE(log.Has("Ask Exception: the cloud is dark"));
}

TEST_F(ExponentialFallOffTest, NeverResumesTheCallerIfAllAttemptsFail) {
    cloud.faults = 100;
    Ask(cloud, answer);
    Wait(30);
    EXPECT_EQ(answer, 0);
    // Six attempts in all. After 0.5 and 1, the pauses are 2, 4 and 8 seconds, the last two ending
    // a frame later than their sum.
    EXPECT_EQ(cloud.calls, "0 6 17 38 80 162 ");
    EXPECT_TRUE(log.Has("error 56, CloudFunctionCall: Bring an umbrella"));
}

TEST_F(ExponentialFallOffTest, FailedOptionalRequestReturnsAnEmptyResult) {
    cloud.faults = 100;
    // Starts at 5, so that 0 proves that the caller was resumed with an empty result.
    answer = 5;
    const auto send = [](Cloud& cloud, int& answer) -> Async<void> {
        answer = co_await ExponentialFallOff([&cloud] { return cloud.Call(); }, {.isOptional = true});
    };
    send(cloud, answer);
    Wait(30);
    EXPECT_EQ(answer, 0);
    EXPECT_FALSE(log.Has("The game has to close"));
}

TEST_F(ExponentialFallOffTest, KeepsTryingWhileTheDiskIsFull) {
    cloud.faults = 1000;
    engine::ReportUnsaved(engine::FileProblem::Full);
    Ask(cloud, answer);
    // Far longer than the 16 seconds or so after which the sixth attempt would otherwise have been
    // the last.
    Wait(60);
    EXPECT_FALSE(log.Has("error 56, CloudFunctionCall: Bring an umbrella"));
    engine::ReportUnsaved(engine::FileProblem::None);
    cloud.faults = 0;
    Wait(1);
    EXPECT_EQ(answer, 7);
}

TEST_F(ExponentialFallOffTest, DoesNotTryWhileOffline) {
    // Holds back even the first attempt. Once the handle is set, the same request goes on without
    // a second Ask().
    ServerConnector::Instance()->InternetConnectivityWaitHandle.Reset();
    Ask(cloud, answer);
    Wait(10);
    EXPECT_EQ(cloud.calls, "");
    ServerConnector::Instance()->InternetConnectivityWaitHandle.Set();
    Wait(1);
    EXPECT_EQ(answer, 7);
}
