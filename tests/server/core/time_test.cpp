#include "server/core/dev_server_time.h"

#include "content/loader/data_loader.h"
#include "engine/base/date.h"
#include "engine/platform/preferences.h"
#include "server/server_test.h"
#include "services/backend.h"
#include "services/functions.h"
#include "services/injected_fault.h"

namespace game {

class TimeTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        engine::SetDeviceClock([] { return engine::DateTime::FromSeconds(kDevice); });
        ServeTime(kDevice + 50);
    }
    void TearDown() override {
        engine::SetDeviceClock({});
        DataLoader::IsLoaded = false;
        ServerTest::TearDown();
    }
    static void ServeTime(double time) {
        const auto milliseconds = std::int64_t((time - engine::kUnixEpoch.TotalSeconds()) * 1000);
        services::backend::Serve(
            "requestTime",
            [=](std::string, engine::Json arguments) -> engine::Async<engine::Json> {
                ++measurements;
                least = arguments.at("least").get<double>() / 1000 + engine::kUnixEpoch.TotalSeconds();
                co_return milliseconds;
            },
            services::backend::Callers::Anybody);
    }
    // Returns by how many seconds the server's time is ahead of kDevice, the device's time at the start.
    double Ahead(double existing, bool force = false) {
        return Ask<MTime>({.ForceServerUpdate = force, .ExistingTime = kDevice + existing}).CurrentTime - kDevice;
    }

    static constexpr double kDevice = 63'800'000'000;
    static inline int measurements = 0;
    static inline double least = 0;  // the lower limit that the server sent with the latest measurement
};

TEST_F(TimeTest, TheServerFollowsTheClockOfTheCloud) {
    EXPECT_EQ(Ahead(100'000), 0) << "the offset hasn't been measured yet";
    DataLoader::IsLoaded = true;
    engine::Loop::RunFrames(5);
    EXPECT_NEAR(Ahead(0), 50, 0.01);

    measurements = 0;
    ServeTime(kDevice + 60);
    EXPECT_NEAR(Ahead(350), 50, 0.01);
    EXPECT_EQ(measurements, 0);
    EXPECT_NEAR(Ahead(351), 60, 0.01) << "the client's clock is off by more than the limit";
    ServeTime(kDevice + 70);
    Send<MTime>({.ForceServerUpdate = true});
    EXPECT_NEAR(Ahead(60, true), 70, 0.01);
    EXPECT_EQ(measurements, 2) << "both requests share a measurement";
}

// If the time were measured only at the start, the hours since then would be lost if the player put the device's clock
// back before the next start.
TEST_F(TimeTest, TheTimeIsMeasuredEachMinuteAndNeverGoesBack) {
    DataLoader::IsLoaded = true;
    engine::Loop::RunFrames(5);
    measurements = 0;
    for (int seconds = 0; seconds < 150; ++seconds) {
        Ahead(50);
        engine::Loop::Step(1);
    }
    EXPECT_EQ(measurements, 2);
    EXPECT_NEAR(least - kDevice, 50 + 122, 2);

    engine::SetDeviceClock([] { return engine::DateTime::FromSeconds(kDevice - 250); });
    EXPECT_NEAR(Ahead(200), 50 + 150, 2) << "the device's clock was put back, but the time went on";
}

TEST_F(TimeTest, DevelopersCanChangeTheTime) {
    Ask<MCheatTime>({.TimeToAdd = 3600});
    Ask<MCheatTime>({.TimeToAdd = 60});
    EXPECT_EQ(Ahead(0), 3660);
    EXPECT_EQ(engine::Preferences::GetInt("TimeCheat"), 3660);
    Ask<MCheatTime>({.Reset = true});
    EXPECT_EQ(Ahead(0), 0);
}

}  // namespace game
