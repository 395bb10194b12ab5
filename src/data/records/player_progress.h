#pragma once
// Small records inside UserData: the player's cohorts, and their progress in calendars, seasons and events.

#include "core/record/data_object.h"
#include "data/records/player_active_calendar_data.h"

namespace game {

class PlayerCalendarData final : public BaseDataObject<PlayerCalendarData> {
public:
    Property<int> LoginsClaimed{this, "LoginsClaimed"};  // the number of days claimed, in all calendars together
    Property<std::vector<int>> CompletedCalendars{this, "CompletedCalendars"};
    RecordList<PlayerActiveCalendarData> ActiveCalendars;

    DESCRIBE(PlayerCalendarData, stored(LoginsClaimed, "_LoginsClaimed"),
             stored(CompletedCalendars, "_CompletedCalendars"), stored(ActiveCalendars, "_ActiveCalendars"))
};

// The player's group in one cohort: see cohort_data.h.
class PlayerCohortData final : public BaseDataObject<PlayerCohortData> {
public:
    Property<std::string> CohortName{this, "CohortName"};
    Property<std::string> CohortValue{this, "CohortValue"};

    DESCRIBE(PlayerCohortData, stored(CohortName, "_CohortName"), stored(CohortValue, "_CohortValue"))
};

// What the player contributed to their faction in one season.
class PlayerFactionData final : public BaseDataObject<PlayerFactionData> {
public:
    Property<std::string> Season{this, "Season"};
    Property<int> PointsAdded{this, "PointsAdded"};
    Property<bool> RewardsClaimed{this, "RewardsClaimed"};
    Property<int> PointsUnreported{this, "PointsUnreported"};  // part of PointsAdded; not reported to the cloud yet

    DESCRIBE(PlayerFactionData, stored(Season, "_Season"), stored(PointsAdded, "_PointsAdded"),
             stored(RewardsClaimed, "_RewardsClaimed"), stored(PointsUnreported, "_PointsUnreported"))
};

class PlayerSeasonalEventData final : public BaseDataObject<PlayerSeasonalEventData> {
public:
    Property<unsigned> ActiveSeasonalEvent{this, "ActiveSeasonalEvent"};
    Property<int> CurrentBoosts{this, "CurrentBoosts"};  // index in BoostIncrements of the guest's next boost
    Property<std::vector<int>> CompletedSeasonEvents{this, "CompletedSeasonEvents"};

    DESCRIBE(PlayerSeasonalEventData, stored(ActiveSeasonalEvent, "_ActiveSeasonalEvent"),
             stored(CurrentBoosts, "_CurrentBoosts"), stored(CompletedSeasonEvents, "_CompletedSeasonEvents"))
};

}  // namespace game
