/*
 * Takes a player's login calendars from activation through daily claims to completion. An active
 * calendar holds its claimed days and the date of the last claim; once all days are claimed, it
 * leaves the active list and its PID joins the completed ones, which blocks another activation. A
 * reset clears the claimed days after a missed day, so claiming starts over. The handlers work on
 * the calendar data inside the user's record and finish a change with Store, which passes a copy
 * to the client.
 */
#include "server/events/dev_server_login_calendar.h"

#include <algorithm>

#include "content/types/object_type.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/rules/loot_rewards.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "meta/calendars/login_calendar_data_table.h"
#include "online/clock/timer_manager.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerLoginCalendar)

namespace {

// Returns a borrowed pointer, or null if the calendar isn't active. It dangles as soon as the
// calendar is removed from ActiveCalendars.
PlayerActiveCalendarData* FindActive(const PlayerCalendarData& calendars, int pid) {
    const auto found =
        std::ranges::find_if(calendars.ActiveCalendars, [&](const auto& calendar) { return calendar->PID == pid; });
    return found == calendars.ActiveCalendars.end() ? nullptr : found->get();
}

void Store(const PlayerRecords& player, UserData& user) {
    // The clone is made here, so this has to come after the last change to the calendars.
    user.SetDirty();
    ChangeClientCopy(player, &DataLayer::UserGameData,
                     [latest = user.CalendarData->Clone()](UserData& client) { client.CalendarData = latest; });
}

// Returns the creature if it is the only reward, since the client then shows it on its own. Otherwise returns null.
std::shared_ptr<MonsterData> OnlyMonster(const std::vector<RewardData>& rewards) {
    if (rewards.size() != 1 || rewards[0].RewardType != ZXObjectType::Monster) return nullptr;
    const auto monsters = GetMonstersOfReward(rewards[0]);
    return monsters.empty() ? nullptr : MonsterFactory::Instance()->GenerateMonsterData(monsters[0]);
}

}  // namespace

Reply<MActivateCalendar> DevServerLoginCalendar::Serve(MActivateCalendar::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    PlayerCalendarData& calendars = **user->CalendarData;
    if (!request.pacd) co_return MActivateCalendar::SMsg{};
    MActivateCalendar::SMsg reply{.CalendarPID = request.pacd->PID};
    const bool is_over = engine::Contains(*calendars.CompletedCalendars, reply.CalendarPID);
    if (is_over || FindActive(calendars, reply.CalendarPID)) {  // each calendar is given only once
        Store(player, *user);                                   // otherwise the client would repeat this request
        co_return reply;
    }
    // This must be worked out before the push below, after which the active list is never empty.
    reply.FirstActivatedCalendar = calendars.CompletedCalendars->empty() && calendars.ActiveCalendars.empty();
    calendars.ActiveCalendars.push_back(request.pacd->Clone());
    // If the player has finished a calendar before, neither the new one nor any other gives a reward until tomorrow.
    if (!calendars.CompletedCalendars->empty())
        for (const auto& calendar : calendars.ActiveCalendars)
            calendar->PreviousClaimTime = TimerManager::Now().Date().TotalSeconds();
    Store(player, *user);
    co_return reply;
}

Reply<MClaimCalendarDay> DevServerLoginCalendar::Serve(MClaimCalendarDay::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    PlayerCalendarData& calendars = **user->CalendarData;
    PlayerActiveCalendarData* calendar = FindActive(calendars, request.CalendarID);
    const auto entry = LoginCalendarDataTable::Instance()->GetEntry(request.CalendarID);
    MClaimCalendarDay::SMsg reply{.CalendarPID = request.CalendarID};
    if (!calendar || !entry) co_return reply;
    // Picks the first unclaimed day in the calendar's own order. With days 1, 2 and 3, of which 1
    // and 2 are claimed, this is day 3.
    const auto day =
        std::ranges::find_if(entry->days, [&](const auto& day) { return !calendar->IsDayClaimed(day.PID); });
    if (day == entry->days.end()) co_return reply;

    // Calendar 12 and day 3 give "12|3" as the origin of the rewards.
    const std::string source = engine::ToText(entry->PID) + "|" + engine::ToText(day->PID);
    calendar->ClaimedDays.push_back(day->PID);
    calendar->PreviousClaimTime = TimerManager::Now().Date().TotalSeconds();
    calendars.LoginsClaimed += 1;
    reply.DayClaimed = day->PID;
    // The day was added above, so it is included in the comparison: the seventh claim of a
    // calendar with 7 days finishes it.
    reply.CalendarFinished = calendar->ClaimedDays.size() == entry->days.size();
    if (reply.CalendarFinished) {
        calendars.CompletedCalendars->push_back(entry->PID);
        // This releases the calendar, so the pointer must not be used from here on. The code below
        // needs only the day, which belongs to the content's entry.
        std::erase_if(calendars.ActiveCalendars, [&](const auto& active) { return active.get() == calendar; });
    }
    reply.Rewards =
        day->Reward.GetRewards({.rewardSource = RewardSourceType::CalendarLogin, .rewardSourceData = source});
    if (day->Reward.RewardType != RewardType::RewardString) reply.Chest = day->Reward.GetChestName();
    reply.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(reply.Rewards));
    // This looks at the rewards as ApplyRewards returned them, not as they were drawn above.
    reply.MonsterData = OnlyMonster(reply.Rewards);
    Store(player, *user);
    co_return reply;
}

Reply<MResetCalendar> DevServerLoginCalendar::Serve(MResetCalendar::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    PlayerActiveCalendarData* calendar = FindActive(**user->CalendarData, request.CalendarPID);
    const LoginCalendarMeta* meta = LoginCalendarDataTable::Instance()->GetCalendarMeta(request.CalendarPID);
    if (!calendar || !meta) co_return MResetCalendar::SMsg{};
    if (meta->HasMissedDay(calendar->PreviousClaimTime)) {
        // With no day claimed, the next claim starts again at the first day. The time of the last
        // claim stays, and without a missed day nothing changes at all.
        calendar->ClaimedDays.clear();
        Store(player, *user);
    }
    co_return MResetCalendar::SMsg{};
}

}  // namespace game
