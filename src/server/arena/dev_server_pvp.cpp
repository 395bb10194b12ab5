/*
 * Copies the player's name, region, avatar and teams from requests into the UserPvPData record,
 * and forwards reports of profane names.
 */
#include "server/arena/dev_server_pvp.h"

#include "data/records/user_pvp_data.h"
#include "server/core/dev_server.h"

namespace game {

SERVER_CLASS(DevServerPvP)

// ---- The player's public profile ----

Reply<MPvPNameRegionUpdate> DevServerPvP::Serve(MPvPNameRegionUpdate::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    profile->Name = request.Name;
    profile->Region = request.Region;
    profile->Avatar = request.Avatar;
}

Reply<MPvPTeamUpdate> DevServerPvP::Serve(MPvPTeamUpdate::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    profile->FromTeamString(request.Teams);
    profile->SetDirty();
}

Reply<MReportProfaneName> DevServerPvP::Serve(MReportProfaneName::CMsg request, PlayerRecords) {
    // An empty name gets the default reply, and no request is sent.
    if (request.ProfaneName.empty()) co_return MReportProfaneName::SMsg{};
    const auto status = co_await DevServer::SendReportProfaneNameRequest(request.UserID, request.ProfaneName);
    // Counts as reported if the request returned a status and its content isn't empty.
    co_return MReportProfaneName::SMsg{.reported = status && !status->empty()};
}

}  // namespace game
