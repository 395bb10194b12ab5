#include "server/core/dev_server_time.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "content/config/client_config.h"
#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/util/time_text.h"
#include "engine/base/date.h"
#include "engine/platform/preferences.h"
#include "online/exponential_fall_off.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"

namespace game {

SERVER_CLASS(DevServerTime)

double DevServerTime::CurrentTime() const {
    return ServerOffset + engine::UtcNow().TotalSeconds() + CheatTimeOffset;
}

Reply<MTime> DevServerTime::Serve(MTime::CMsg request, PlayerRecords) {
    const double difference = std::abs(CurrentTime() - request.ExistingTime);
    const bool strays = difference > Global::CConfig->TimeDiffToForceServerUpdate && InitialServerOffsetCalculated;
    if (request.ForceServerUpdate || strays) {
        Measure();
        co_await engine::Until([this] { return !measuring_; });
    }
    co_return MTime::SMsg{.CurrentTime = CurrentTime()};
}

Reply<MCheatTime> DevServerTime::Serve(MCheatTime::CMsg request, PlayerRecords) {
    if (ServerConnector::Env() == OrvaneEnvironment::LIVE) throw Refusal(ErrorType::ClientVerificationFailed);
    CheatTimeOffset = (request.Reset ? 0 : CheatTimeOffset) + request.TimeToAdd;
    engine::Preferences::SetInt("TimeCheat", CheatTimeOffset);
    co_return MCheatTime::SMsg();
}

// ---- The measurement ----

void DevServerTime::Measure() {
    if (!measuring_) measuring_ = Start(GetServerTime());
}

bool DevServerTime::IsCloudFunctionReady() {
    return DataLoader::IsLoaded && !OrvaneAccounts::IsNull() && OrvaneAccounts::Instance()->Initialised &&
           OrvaneAccounts::Instance()->GetTimeFunction();
}

engine::Routine DevServerTime::GetServerTime() {
    co_await engine::Until(IsCloudFunctionReady);
    const engine::Json now = co_await ExponentialFallOff(
        [] { return OrvaneAccounts::Instance()->GetTimeFunction().CallAsync(engine::Json::object()); },
        {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = "AsyncGetTime"});
    if (now.is_number_integer())
        ServerOffset = UtilityMethods::ConvertTimeFromUnix(now.get<double>()) - engine::UtcNow().TotalSeconds();
    else
        engine::LogError("The cloud tells no time, but " + now.dump());
    InitialServerOffsetCalculated = true;
}

}  // namespace game
