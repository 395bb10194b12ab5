/*
 * Estimates the cloud's time by adding the last measured offset to the device's clock, with a
 * lower limit that runs on the game's own clock. A time request starts a measurement if the last
 * one is old, but waits for it only if the request is forced or the client's time is far off. The
 * measuring routine updates the offset, the limit and the moment of measurement, from which later
 * replies are computed.
 */
#include "server/core/dev_server_time.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/util/time_text.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/core/clock.h"
#include "engine/platform/preferences.h"
#include "online/exponential_fall_off.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"

namespace game {

SERVER_CLASS(DevServerTime)

double DevServerTime::CurrentTime() const {
    return std::max(ServerOffset + engine::UtcNow().TotalSeconds(), EarliestTime()) + CheatTimeOffset;
}

double DevServerTime::EarliestTime() const {
    // If the cloud reports 1000 when the game has run for 20 seconds, begun_ becomes 979. At 80
    // seconds the limit is then 1059, whatever the device's clock says.
    return begun_ + engine::Clock::WorldNow();
}

Reply<MTime> DevServerTime::Serve(MTime::CMsg request, PlayerRecords) {
    const double difference = std::abs(CurrentTime() - request.ExistingTime);
    const bool is_wrong = difference > Global::CConfig->TimeDiffToForceServerUpdate && InitialServerOffsetCalculated;
    // The cloud stores the time at each measurement. So at most a minute is lost if the device's clock is put back
    // before the next start.
    constexpr double kMinute = 60;
    const bool is_old = engine::Clock::WorldNow() - measured_at_ > kMinute;
    if (request.ForceServerUpdate || is_wrong || is_old) Measure();
    // A measurement that is merely old goes on in the background, and this reply still uses the
    // previous offset.
    if (request.ForceServerUpdate || is_wrong) co_await engine::Until([this] { return !measuring_; });
    co_return MTime::SMsg{.CurrentTime = CurrentTime()};
}

Reply<MCheatTime> DevServerTime::Serve(MCheatTime::CMsg request, PlayerRecords) {
    if (ServerConnector::Env() == OrvaneEnvironment::LIVE) throw Refusal(ErrorType::ClientVerificationFailed);
    CheatTimeOffset = (request.Reset ? 0 : CheatTimeOffset) + request.TimeToAdd;
    engine::Preferences::SetInt("TimeCheat", CheatTimeOffset);
    co_return MCheatTime::SMsg();
}

// ---- Measuring the offset ----

void DevServerTime::Measure() {
    if (!measuring_) measuring_ = Start(GetServerTime());
}

bool DevServerTime::IsCloudFunctionReady() {
    return DataLoader::IsLoaded && !OrvaneAccounts::IsNull() && OrvaneAccounts::Instance()->Initialised &&
           OrvaneAccounts::Instance()->GetTimeFunction();
}

engine::Routine DevServerTime::GetServerTime() {
    co_await engine::Until(IsCloudFunctionReady);
    const auto ask = [this] {
        // Computed inside the lambda, so that each attempt sends the limit as it is at that
        // moment.
        const double least = EarliestTime() - engine::kUnixEpoch.TotalSeconds();
        return OrvaneAccounts::Instance()->GetTimeFunction().CallAsync({{"least", std::int64_t(least * 1000)}});
    };
    const engine::Json now = co_await ExponentialFallOff(
        ask, {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = "AsyncGetTime"});
    // Set even if the answer turns out to be unusable, so that the next requests don't count the
    // measurement as old and ask again at once.
    measured_at_ = engine::Clock::WorldNow();
    if (now.is_number_integer()) {
        const double time = UtilityMethods::ConvertTimeFromUnix(now.get<double>());
        ServerOffset = time - engine::UtcNow().TotalSeconds();
        constexpr double kLongFrame = 1;  // in seconds: WorldNow may lag behind by the length of the current frame
        begun_ = std::max(begun_, time - measured_at_ - kLongFrame);
    } else {
        engine::LogError("The cloud should have sent the time, but has sent " + now.dump());
    }
    InitialServerOffsetCalculated = true;
}

}  // namespace game
