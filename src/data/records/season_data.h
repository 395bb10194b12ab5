#pragma once
// Seasons of the arena: the one that runs, and the player's part in it. Season 0 is none.

#include "content/types/rollable_data.h"
#include "core/record/data_object.h"

namespace game {

// The running season, the same for everybody.
class GlobalSeasonLeaderboardData final : public BaseDataObject<GlobalSeasonLeaderboardData> {
public:
    int SeasonIndex = 0;
    double EndTime = 0, DailyEndTime = 0;  // of the season and of its present day, in seconds since 1970
    int Day = 0, TotalDaysInSeason = 0;

    double SeasonEndTimeUTC = 0, DailyEndTimeUTC = 0;  // the same two in game time. Not stored
    void UpdateConvertedEndTimes();
    bool IsSeasonExist() const { return SeasonIndex != 0; }

    DESCRIBE(GlobalSeasonLeaderboardData, fields(SeasonIndex, EndTime, DailyEndTime, Day, TotalDaysInSeason))
};

struct DailyRank {
    int Day = 0, Rank = 0;
    DESCRIBE(DailyRank, fields(Day, Rank))
};

// The player's rank at the end of each day.
class UserSeasonLeaderboardRankData final : public BaseDataObject<UserSeasonLeaderboardRankData>,
                                            public IRollableConditionalData {
public:
    int SeasonIndex = 0;
    std::vector<DailyRank> DailyRanks;
    std::string ToString() const;  // for the log, as the others
    DESCRIBE(UserSeasonLeaderboardRankData, fields(SeasonIndex, DailyRanks))
};

struct ActiveSeasonData {
    int SeasonIndex = 0, TotalDaysInSeason = 0;
    std::string ToString() const;
    DESCRIBE(ActiveSeasonData, fields(SeasonIndex, TotalDaysInSeason))
};

struct UserArenaSeasonData {
    ActiveSeasonData Season;
    int SeasonTrophies = 0;  // won in it
    bool PlayFightInSeason = false;
    unsigned SeasonLeaderboardPID = 0;  // on which the player is ranked
    int LastDailyReceiveDay = 0;        // the first day whose reward is still to be paid

    void Reset() { *this = {}; }

    DESCRIBE(UserArenaSeasonData, stored(Season, "_season"), stored(SeasonTrophies, "_seasonTrophies"),
             stored(PlayFightInSeason, "_playFightInSeason"), stored(SeasonLeaderboardPID, "_seasonLeaderboardPID"),
             stored(LastDailyReceiveDay, "_lastDailyReceiveDay"))
};

}  // namespace game
