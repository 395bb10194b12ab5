#pragma once
// Seasons of the arena: the current one, and the player's part in it. Season 0 means that there is none.

#include "content/types/rollable_data.h"
#include "core/record/data_object.h"

namespace game {

// The current season, which is the same for all players.
class GlobalSeasonLeaderboardData final : public BaseDataObject<GlobalSeasonLeaderboardData> {
public:
    int SeasonIndex = 0;
    double EndTime = 0, DailyEndTime = 0;  // ends of the season and of its current day, in seconds since 1970
    int Day = 0, TotalDaysInSeason = 0;

    double SeasonEndTimeUTC = 0, DailyEndTimeUTC = 0;  // EndTime and DailyEndTime in server time. Not stored
    void UpdateConvertedEndTimes();
    bool IsSeasonExist() const { return SeasonIndex != 0; }

    DESCRIBE(GlobalSeasonLeaderboardData, fields(SeasonIndex, EndTime, DailyEndTime, Day, TotalDaysInSeason))
};

struct DailyRank {
    int Day = 0, Rank = 0;
    DESCRIBE(DailyRank, fields(Day, Rank))
};

// The player's rank at the end of each day; 0: none.
class UserSeasonLeaderboardRankData final : public BaseDataObject<UserSeasonLeaderboardRankData>,
                                            public IRollableConditionalData {
public:
    int SeasonIndex = 0;
    std::vector<DailyRank> DailyRanks;
    std::string ToString() const;  // for the log
    DESCRIBE(UserSeasonLeaderboardRankData, fields(SeasonIndex, DailyRanks))
};

struct ActiveSeasonData {
    int SeasonIndex = 0, TotalDaysInSeason = 0;
    std::string ToString() const;
    DESCRIBE(ActiveSeasonData, fields(SeasonIndex, TotalDaysInSeason))
};

struct UserArenaSeasonData {
    ActiveSeasonData Season;
    int SeasonTrophies = 0;
    bool PlayFightInSeason = false;
    unsigned SeasonLeaderboardPID = 0;  // the leaderboard on which the player is ranked
    int LastDailyReceiveDay = 0;        // the first day whose reward is still to be paid

    void Reset() { *this = {}; }

    DESCRIBE(UserArenaSeasonData, stored(Season, "_season"), stored(SeasonTrophies, "_seasonTrophies"),
             stored(PlayFightInSeason, "_playFightInSeason"), stored(SeasonLeaderboardPID, "_seasonLeaderboardPID"),
             stored(LastDailyReceiveDay, "_lastDailyReceiveDay"))
};

}  // namespace game
