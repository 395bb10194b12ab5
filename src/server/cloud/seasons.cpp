/*
 * Works out which 14-day season a moment falls in, and fills in the player's rank for the days
 * that have ended since the last update. UpdateSeason and BeginRanks both run Update, which loads
 * the player's arena profile and stored ranks, appends the missing days, and writes the ranks
 * before the shared season record. A rank isn't looked up but computed, by counting the rivals
 * with more trophies.
 */
#include "server/cloud/seasons.h"

#include <nlohmann/json.hpp>

#include "data/records/user_pvp_data.h"
#include "data/storage/remote_data_saver.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "online/clock/timer_manager.h"
#include "server/arena/dev_server_leaderboard_data.h"
#include "server/cloud/rivals.h"

namespace game::cloud {
namespace {

constexpr int kSeasonDays = 14;
const engine::DateTime kFirstSeason = engine::DateTime::From(2027, 1, 4);  // a Monday

double UnixTime(engine::DateTime time) {
    return (time - engine::kUnixEpoch).TotalSeconds();
}

// Ties go to the player: against rivals with 300, 200 and 200 trophies, a player with 200 has rank
// 2.
int RankOf(int trophies, int rivals, int season, int day) {
    int rank = 1;
    for (int number = 0; number < rivals; ++number) rank += RivalSeasonTrophies(number, season, day) > trophies;
    return rank;
}

// Compares parsed values rather than text, and skips the write if nothing has changed, so Update
// can be repeated freely.
engine::Async<void> Store(std::string path, std::string record) {
    const engine::Json now = engine::Json::parse(record);
    const auto before = co_await RemoteDataSaver::Instance()->LoadDataDictionary(path);
    if (before != now) co_await RemoteDataSaver::Instance()->SaveChanges({{path, now}});
}

engine::Async<void> Update(std::string user, bool afresh) {
    const engine::DateTime now = TimerManager::UtcNow();
    const auto season = SeasonAt(now);
    auto* records = RemoteDataSaver::Instance();
    const std::string path = *engine::Format(DevServerLeaderboardData::LeaderboardRankDataPath, user);
    const auto profile = co_await records->LoadData<UserPvPData>();
    auto ranks = co_await records->LoadData<UserSeasonLeaderboardRankData>(path);
    // The profile may still be in an earlier season than the running one. Its remaining days are
    // then completed first, under its own index.
    const int own_season = profile && profile->IsSeasonExist() ? profile->SeasonIndex() : season->SeasonIndex;
    if (!ranks || afresh || ranks->SeasonIndex != own_season) {
        ranks = std::make_shared<UserSeasonLeaderboardRankData>();
        ranks->SeasonIndex = own_season;
    }
    if (profile && profile->IsSeasonExist()) {
        // Today has no final rank yet: on day 5 the ranks go up to day 4, and on day 1 none is
        // added. A season that is over gets all 14 days.
        const int last_day = own_season < season->SeasonIndex ? kSeasonDays : season->Day - 1;
        const int rivals = co_await RivalsOn(Board::Season);
        const UserArenaSeasonData& own = profile->SeasonData;
        // A fight that ended after the season may have changed the rank of the last day: compute it again.
        if (last_day == kSeasonDays && ranks->DailyRanks.size() == size_t(kSeasonDays)) ranks->DailyRanks.pop_back();
        // The number of stored ranks tells which day is next: after 3 entries it is day 4. So a
        // day without a rank needs an entry too, with rank 0.
        for (int day = int(ranks->DailyRanks.size()) + 1; day <= last_day; ++day) {
            // There is no rank for days before the player's first fight, nor for days whose reward was already paid.
            const bool counts = own.PlayFightInSeason && day >= own.LastDailyReceiveDay;
            ranks->DailyRanks.push_back({day, counts ? RankOf(own.SeasonTrophies, rivals, own_season, day) : 0});
        }
    }
    co_await Store(path, engine::ToJson(*ranks));
    // The season is stored last, because the client requests the ranks as soon as it is notified of the new day.
    if (season->IsSeasonExist())
        co_await Store(DevServerLeaderboardData::GlobalSeasonLeaderboardDataPath, engine::ToJson(*season));
}

}  // namespace

std::shared_ptr<const GlobalSeasonLeaderboardData> SeasonAt(engine::DateTime now) {
    auto season = std::make_shared<GlobalSeasonLeaderboardData>();
    // Without this check, the division below would round the last days before the first season
    // towards zero, and count them as season 1.
    if (now < kFirstSeason) return season;
    // For example, 20 January 2027 is 16 days after the start: season 16 / 14 + 1 = 2, day 16 % 14
    // + 1 = 3. That season began on 18 January and ends as 1 February begins, and its day 3 ends
    // as 21 January begins.
    const int days = (now - kFirstSeason).Days();
    const engine::DateTime begin = kFirstSeason.AddDays(days / kSeasonDays * kSeasonDays);
    season->SeasonIndex = days / kSeasonDays + 1;
    season->Day = days % kSeasonDays + 1;
    season->TotalDaysInSeason = kSeasonDays;
    season->EndTime = UnixTime(begin.AddDays(kSeasonDays));
    season->DailyEndTime = UnixTime(begin.AddDays(season->Day));
    return season;
}

engine::Async<void> UpdateSeason(std::string user) {
    return Update(std::move(user), false);
}
engine::Async<void> BeginRanks(std::string user) {
    return Update(std::move(user), true);
}

}  // namespace game::cloud
