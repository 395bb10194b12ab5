// Cheats for the arena: the player's profile, trophies and leaderboards.

#include "content/catalogue/arena.h"
#include "content/util/helpers.h"
#include "data/layer/data_layer.h"
#include "data/records/season_data.h"
#include "data/records/user_pvp_data.h"
#include "online/orvane_accounts.h"
#include "server/arena/leagues.h"
#include "server/cheats/dev_server_cheats.h"
#include "server/core/dev_server.h"

namespace game {

// Resets the stored profile in place: a default profile is copied into the object that LoadData
// returned, so the pointer stays the same and the reply is written from the reset record.
CheatReply<MCheatPvP> DevServerCheats::Serve(MCheatPvP::CMsg, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    UserPvPData fresh;
    fresh.SetDefaultData();
    engine::Resolver nothing_to_resolve;
    engine::TypeOf<UserPvPData>().Copy(profile.get(), &fresh, nothing_to_resolve);
    co_return MCheatPvP::SMsg{.Data = engine::ToJson(*profile)};
}

// No matter how many trophies are taken away, the player stays in their league.
CheatReply<MCheatPvPTrophies> DevServerCheats::Serve(MCheatPvPTrophies::CMsg request, PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    // This has to be read before the trophies change, because LeagueOf looks at the profile as it
    // is now.
    const int lowest = arena::LeagueOf(*profile).MinTrophies;
    profile->Trophies = UtilityMethods::AddCounts(profile->Trophies, request.Trophies);
    // Trophies keeps the real sum, and only the league and the milestones use the raised number.
    // In a league that starts at 600, a player with 650 who loses 200 has 450 trophies but is
    // counted with 600, and so stays there.
    const int counted = std::max(*profile->Trophies, lowest);
    profile->CurrentLeaugePID = arena::LeagueFor(counted).PID;
    MCheatPvPTrophies::SMsg reply{.ClaimMilestonePIDs = arena::ReachMilestones(*profile, counted)};
    reply.Trophies = profile->Trophies;
    reply.CurrentLeaugePID = profile->CurrentLeaugePID;
    co_return reply;
}

CheatReply<MCheatAddSeasonTrophies> DevServerCheats::Serve(MCheatAddSeasonTrophies::CMsg request,
                                                           PlayerRecords player) {
    const auto profile = co_await player.LoadData<UserPvPData>();
    UserArenaSeasonData& season = profile->SeasonData;
    season.SeasonTrophies = UtilityMethods::AddCounts(season.SeasonTrophies, request.SeasonTrophies);
    // The season leaderboard lists only players with PlayFightInSeason, so the cheat sets it as if
    // a fight had taken place. Without a data layer or a current season, LastDailyReceiveDay keeps
    // its former value.
    if (!season.PlayFightInSeason) {
        const auto running = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->GlobalSeasonLeaderboardData;
        if (running && running->IsSeasonExist()) season.LastDailyReceiveDay = running->Day;
        season.PlayFightInSeason = true;
    }
    profile->SetDirty();
    co_return MCheatAddSeasonTrophies::SMsg{.SeasonTrophies = season.SeasonTrophies,
                                            .PlayFightInSeason = true,
                                            .LastDailyReceiveDay = season.LastDailyReceiveDay};
}

// The requests run one after the other, and the reply is sent only when all three are done. The
// player's own records aren't touched.
CheatReply<MCheatAddFakeSeasonPlayers> DevServerCheats::Serve(MCheatAddFakeSeasonPlayers::CMsg, PlayerRecords) {
    const std::string user = OrvaneAccounts::UserID();
    co_await DevServer::SendGlobalFakeLeaderboardRequest(user);
    co_await DevServer::SendRegionFakeLeaderboardRequest(user);
    co_await DevServer::SendSeasonFakeLeaderboardRequest(user);
    co_return MCheatAddFakeSeasonPlayers::SMsg();
}

}  // namespace game
