/*
 * Answers requests for the season and the player's ranks with JSON loaded from the cloud, and
 * passes later changes on to the client. Both handlers load their record first and then register a
 * listener, guarded by a flag so that repeated requests don't register it twice. The calls that
 * load records or update the season go through CallWithRetries. Cleanup removes the listeners and
 * clears the flags, so a later request can register again.
 */
#include "server/arena/dev_server_leaderboard_data.h"

#include <nlohmann/json.hpp>

#include "data/records/season_data.h"
#include "data/storage/remote_data_saver.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "online/exponential_fall_off.h"
#include "online/orvane_accounts.h"
#include "server/cloud/seasons.h"
#include "server/core/dev_server.h"

namespace game {

SERVER_CLASS(DevServerLeaderboardData)

namespace {

// Makes the callback for a listener, with Update as the message to send. A change that comes
// without a value sends nothing.
template <class Update>
RemoteDataSaver::Changed ForwardToClient() {
    return [](std::optional<engine::Json> value) {
        if (value) Dispatcher::Send(typename Update::SMsg{.Data = value->dump()});
    };
}

// Runs a request to the cloud. Retries it after failures, and waits while the device is offline.
template <class Start>
auto CallWithRetries(Start start) {
    // Takes a function rather than a running request, so that a new attempt can start a new
    // request.
    return ExponentialFallOff(std::move(start), {.errorType = ErrorType::ServerBackendConnectionFailure,
                                                 .callingFunctionName = "LeaderboardData"});
}
template <class T>
auto Load(const std::string& path) {
    // The path is captured by value, since a retry may run after the caller's string is gone.
    return CallWithRetries([path] { return RemoteDataSaver::Instance()->LoadData<T>(path); });
}
auto UpdateSeason() {
    return CallWithRetries([] { return cloud::UpdateSeason(OrvaneAccounts::UserID()); });
}

}  // namespace

Reply<MGlobalSeasonLeaderboardData> DevServerLeaderboardData::Serve(MGlobalSeasonLeaderboardData::CMsg, PlayerRecords) {
    const std::string path = GlobalSeasonLeaderboardDataPath;
    midnight_.Call(this, [] { UpdateSeason(); });  // set before the first update, which may last until after midnight
    // The update comes before the load, so that the reply doesn't hold the season from before it.
    co_await UpdateSeason();
    const auto season = co_await Load<GlobalSeasonLeaderboardData>(path);
    // The exchange tests and sets the flag in one step, with no co_await between.
    if (!std::exchange(RegisteredForGlobalSeasonLeaderboardChanges, true))
        RemoteDataSaver::Instance()->RegisterForDBChanges<DevServerLeaderboardData>(
            path, ForwardToClient<MGlobalSeasonLeaderboardDataUpdate>());
    co_return MGlobalSeasonLeaderboardData::SMsg{.Data = season ? engine::ToJson(*season) : ""};
}

Reply<MUserSeasonLeaderboardRankData> DevServerLeaderboardData::Serve(MUserSeasonLeaderboardRankData::CMsg request,
                                                                      PlayerRecords) {
    // Kept in a member because Cleanup must unregister with the same path.
    rank_path_ = *engine::Format(LeaderboardRankDataPath, OrvaneAccounts::UserID());
    const auto ranks = co_await Load<UserSeasonLeaderboardRankData>(rank_path_);
    // Asks for the ranks to be reset if there are none. They aren't loaded again here, so this
    // reply still has empty data.
    if (!ranks) co_await DevServer::SendResetUserLeaderboardRanksRequest(request.UserID);
    if (!std::exchange(RegisteredForLeaderboardRankChanges, true))
        RemoteDataSaver::Instance()->RegisterForDBChanges<DevServerLeaderboardData>(
            rank_path_, ForwardToClient<MUserSeasonLeaderboardRankDataUpdate>());
    co_return MUserSeasonLeaderboardRankData::SMsg{.Data = ranks ? engine::ToJson(*ranks) : ""};
}

void DevServerLeaderboardData::Cleanup() {
    if (IsNull() || RemoteDataSaver::IsNull()) return;
    DevServerLeaderboardData& self = *Instance();
    if (std::exchange(self.RegisteredForGlobalSeasonLeaderboardChanges, false))
        RemoteDataSaver::Instance()->UnregisterForDBChanges<DevServerLeaderboardData>(GlobalSeasonLeaderboardDataPath);
    if (std::exchange(self.RegisteredForLeaderboardRankChanges, false))
        RemoteDataSaver::Instance()->UnregisterForDBChanges<DevServerLeaderboardData>(self.rank_path_);
}

}  // namespace game
