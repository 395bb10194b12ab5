// Cloud functions about other players of the arena: opponents for the player, and the leaderboards.

#include <algorithm>
#include <nlohmann/json.hpp>

#include "content/catalogue/arena.h"
#include "data/records/leaderboard_top_players.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/storage/remote_data_saver.h"
#include "engine/data/formats.h"
#include "online/clock/timer_manager.h"
#include "server/cloud/rivals.h"
#include "server/cloud/seasons.h"
#include "services/backend.h"

using engine::Async;
using engine::Json;

namespace game::cloud {
namespace {

constexpr size_t kOfferedRivals = 40;  // many more than the twenty recent opponents, which the server leaves out

// Returns the rivals whose trophies are closest to the player's, the closest first.
Async<Json> FindOpponents(std::string caller, Json arguments) {
    const auto profile = co_await RemoteDataSaver::Instance()->LoadData<UserPvPData>();
    const int trophies = profile ? *profile->Trophies : 0;
    std::vector<int> numbers(kRivals);
    for (int number = 0; number < kRivals; ++number) numbers[size_t(number)] = number;
    std::ranges::stable_sort(numbers, {}, [&](int number) { return std::abs(RivalTrophies(number) - trophies); });
    numbers.resize(kOfferedRivals);
    std::vector<RealPlayerPvPData> rivals;
    for (const int number : numbers) rivals.push_back(MakeRival(number));
    co_return engine::ToJson(rivals);
}

services::backend::Function LeaderboardOf(Board board) {
    return [board](std::string caller, Json) -> Async<Json> {
        const auto season = SeasonAt(TimerManager::UtcNow());
        const auto profile = co_await RemoteDataSaver::Instance()->LoadData<UserPvPData>();
        const bool of_season = board == Board::Season;
        if (of_season && !season->IsSeasonExist()) co_return "[]";

        std::vector<LeaderboardRealPlayerInfo> players;
        // The player comes first among players with equal trophies, as in the daily ranks.
        const bool takes_part =
            profile &&
            (!of_season || (profile->SeasonData.PlayFightInSeason && profile->SeasonIndex() == season->SeasonIndex));
        if (takes_part)
            players.push_back({.Key = caller,
                               .Name = profile->Name,
                               .CurrentLeaguePID = profile->CurrentLeaugePID,
                               .SeasonTrophies = of_season ? profile->SeasonData.SeasonTrophies : *profile->Trophies,
                               .Avatar = profile->Avatar,
                               .Region = profile->Region});
        // Each rival belongs to one of four groups. The player's continent decides which of them are the neighbours.
        const size_t neighbours = profile ? std::hash<std::string>()(profile->Continent) % 4 : 0;
        const int rivals = co_await RivalsOn(board);
        for (int number = 0; number < rivals; ++number) {
            if (board == Board::Neighbours && number < kRivals && size_t(number) % 4 != neighbours) continue;
            const int trophies = RivalTrophies(number);
            const ContentLeagueData* league = UtilityMethods::GetLeagueAt(trophies);
            const RealPlayerPvPData rival = MakeRival(number);
            players.push_back(
                {.Key = "rival_" + std::to_string(number),
                 .Name = rival.Name,
                 .CurrentLeaguePID = league ? league->PID : 0,
                 .SeasonTrophies = of_season ? RivalSeasonTrophies(number, season->SeasonIndex, season->Day) : trophies,
                 .Avatar = rival.Avatar,
                 .Region = rival.Region});
        }
        std::ranges::stable_sort(players, std::greater(), &LeaderboardRealPlayerInfo::SeasonTrophies);
        if (board == Board::Neighbours && players.size() > RegionPlayersMaxCount) players.resize(RegionPlayersMaxCount);
        co_return engine::ToJson(players);
    };
}

Async<Json> ResetRanks(std::string caller, Json) {
    co_await BeginRanks(std::move(caller));
    co_return nullptr;
}
services::backend::Function AddRivalsTo(Board board) {
    return [board](std::string, Json arguments) -> Async<Json> {
        co_await AddRivals(board, std::clamp(arguments.value("count", 0), 0, 100));
        co_return "true";
    };
}
// Called after a fight. Leaderboards are built on request, so only the player's rank at the end of a finished season
// may need an update.
Async<Json> NoteTrophies(std::string caller, Json) {
    co_await UpdateSeason(std::move(caller));
    co_return nullptr;
}

const bool served = [] {
    using services::backend::Serve;
    for (const char* players : {"", "Dev"}) {
        const std::string which = players;
        Serve("getSeasonalTopPlayers" + which, LeaderboardOf(Board::Season));
        Serve("getGlobalTopPlayers" + which, LeaderboardOf(Board::House));
        Serve("getRegionalTopPlayers" + which, LeaderboardOf(Board::Neighbours));
    }
    Serve("getPvPPlayerList", FindOpponents);
    Serve("getPvPPlayerDev", FindOpponents);
    Serve("resetUserLeaderboardDailyRanks", ResetRanks);
    Serve("addFakeSeasonTopPlayers", AddRivalsTo(Board::Season));
    Serve("addFakeGlobalTopPlayers", AddRivalsTo(Board::House));
    Serve("addFakeRegionTopPlayers", AddRivalsTo(Board::Neighbours));
    Serve("saveUserSeasonTrophiesInGlobalLeaderboard", NoteTrophies);
    return true;
}();

}  // namespace
}  // namespace game::cloud
