/*
 * Converts the season's end times to server time and formats season records as text.
 */
#include "data/records/season_data.h"

#include "content/util/time_text.h"
#include "engine/base/text.h"

namespace game {

void GlobalSeasonLeaderboardData::UpdateConvertedEndTimes() {
    // The conversion takes milliseconds, so 90 seconds are passed as 90000. Call this again
    // whenever EndTime or DailyEndTime changes, or the converted times stay behind.
    SeasonEndTimeUTC = UtilityMethods::ConvertTimeFromUnix(EndTime * 1000);
    DailyEndTimeUTC = UtilityMethods::ConvertTimeFromUnix(DailyEndTime * 1000);
}

std::string UserSeasonLeaderboardRankData::ToString() const {
    std::string text = *engine::Format("seasonIndex = {0}, ", SeasonIndex);
    for (const DailyRank& day : DailyRanks) text += *engine::Format(" Day = {0} & Rank = {1} ", day.Day, day.Rank);
    return text;
}

std::string ActiveSeasonData::ToString() const {
    return *engine::Format("Global current season {0}, {1}", SeasonIndex, TotalDaysInSeason);
}

}  // namespace game
