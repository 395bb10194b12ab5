/*
 * Names monthly seasons, turns those names back into dates and finds the rewards of a season. The
 * names are both parsed here and used as part of reward table names, so their format must stay the
 * same in all three places.
 */
#include "content/catalogue/factions.h"

#include "engine/base/text.h"
#include "loot/loot_tables.h"
#include "online/clock/timer_manager.h"

namespace game {

REGISTER(ContentFactionData)

namespace {

// Returns the ID of the season that begins `months` after the current one.
std::string SeasonID(int months) {
    const engine::DateTime date = engine::DateTime::FromSeconds(TimerManager::GetTime()).AddMonths(months);
    return engine::FormatDate(date, "yyyyMMMM");
}

}  // namespace

std::string ContentFactionData::GetCurrentSeasonID() {
    return SeasonID(0);
}
std::string ContentFactionData::GetNextSeasonID() {
    return SeasonID(1);
}
std::string ContentFactionData::GetPreviousSeasonID() {
    return SeasonID(-1);
}

engine::DateTime ContentFactionData::GetSeasonStartTime(const std::string& seasonID) {
    if (seasonID.size() < 5) return {};
    // "2021March" gives 2021 and month 3. The search runs down from December and stops at 1
    // without comparing, so an unknown month name counts as January.
    const int year = engine::ParseNumber<int>(seasonID.substr(0, 4)).value_or(0);
    int month = 12;
    while (month > 1 && engine::MonthName(month) != seasonID.substr(4)) --month;
    return engine::DateTime::From(year, month, 1);
}

double ContentFactionData::GetSeasonTimeRemaining() {
    // A season ends when the next one starts, so there is no gap between them.
    return GetSeasonStartTime(GetNextSeasonID()).TotalSeconds() - TimerManager::GetTime();
}

std::shared_ptr<RollTableBase> ContentFactionData::SeasonReward(const std::string& seasonID, bool won) {
    const FactionSeasonRewardTables& tables = *FactionSeasonRewardTables::Instance();
    const std::string place = won ? "_Winner" : "_Loser";
    // For example "SeasonRewards2021March_Winner", or "SeasonRewardsDefault_Winner" if that month
    // has no table of its own.
    const auto own = tables.GetTable("SeasonRewards" + seasonID + place);
    return own ? own : tables.GetTable("SeasonRewardsDefault" + place);
}

}  // namespace game
