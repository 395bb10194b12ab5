/*
 * Answers questions about login calendars from the loaded groups, and builds a calendar for a
 * month when no group covers its first day. Everything about a generated calendar is derived from
 * its number: AutoPID splits it into pool version, year and month, from which the date range, the
 * creature and the ids of the days follow. Initialise first loads the groups and then adds one for
 * the current month if needed; LoadNonFileEntries later turns such a group into an entry with 24
 * days. GetCalendarMeta can also add a group for another month on demand, so it changes the shared
 * Groups.
 */
#include "meta/calendars/login_calendar_data_table.h"

#include <algorithm>
#include <array>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"

namespace game {

SYSTEM(LoginCalendarDataTable)

namespace {

// Two digits of prefix, two of version and four of year. With fewer, the fixed positions read
// below would be incomplete; the month needs at least one digit more.
constexpr size_t kShortestPID = 8;

// The id of a calendar that was generated for a month: 1302202712 is prefix 13, monster pool 02, year 2027, month 12.
struct AutoPID {
    int version = 0, year = 0, month = 0;

    // Returns nothing for a number that doesn't describe a month, which is how the rest of the
    // code tells generated calendars from those in the content.
    static std::optional<AutoPID> Of(int pid) {
        const std::string text = engine::ToText(pid);
        if (!text.starts_with(LoginCalendarDataTable::AutoCalendarPIDPrefix) || text.size() < kShortestPID)
            return std::nullopt;
        const auto number = [&](size_t from, size_t count) {
            return engine::ParseNumber<int>(text.substr(from, count)).value_or(0);
        };
        // The month comes last and may have one digit: 130220273 gives version 2, year 2027, month
        // 3. An id of exactly eight digits gets month 0 and is rejected below, as is a month that
        // can't be parsed.
        const AutoPID parts = {number(2, 2), number(4, 4), text.size() > 8 ? number(8, 2) : 0};
        return parts.month >= 1 && parts.month <= 12 ? std::optional(parts) : std::nullopt;
    }
    engine::DateTime Begin() const { return engine::DateTime::From(year, month, 1); }
};

// The pointers refer to string literals. If kMonth had fewer rows than kDaysOfMonth, it would
// still compile, but the last rows would hold null pointers, from which GenerateCalendarDays would
// build strings.
struct DayReward {
    const char *chest, *reward;
};
// {0} is the id of the month's creature. In a ManaStone reward, it is the id of the stone for that creature's element.
constexpr std::array<DayReward, LoginCalendarDataTable::kDaysOfMonth> kMonth = {{
    {"ChestBase_5", "NewGachaTicket,1,903748323"},
    {"ChestBase_5", "ManaStone,300,{0}"},
    {"ChestBaseRare", "Egg,1,596713184"},
    {"ChestBase_5", "Key,5"},
    {"ChestBase_5", "RaidTicket,5"},
    {"ChestBase_5", "MonsterToken,1,{0}"},
    {"ChestBase_5", "NewGachaTicket,1,255373090"},
    {"ChestBase_5", "ManaStone,325,{0}"},
    {"ChestBaseRare", "Egg,1,596713184"},
    {"ChestBase_5", "Key,5"},
    {"ChestBase_5", "RaidTicket,10"},
    {"ChestBase_5", "MonsterToken,2,{0}"},
    {"ChestBase_5", "NewGachaTicket,1,10287842"},
    {"ChestBase_5", "ManaStone,350,{0}"},
    {"ChestBaseRare", "Egg,1,596713184"},
    {"ChestBase_5", "Key,5"},
    {"ChestBase_5", "RaidTicket,15"},
    {"ChestBase_5", "MonsterToken,3,{0}"},
    {"ChestBase_5", "NewGachaTicket,1,10287842"},
    {"ChestBase_5", "ManaStone,400,{0}"},
    {"ChestBaseRare", "Egg,1,593118033"},
    {"ChestBase_5", "Key,5"},
    {"ChestBase_5", "RaidTicket,20"},
    {"ChestBase_5", "Monster,{0},1:0:True:False:0:0:0"},
}};

}  // namespace

// Month 0 of the rotation of creatures, and the earliest month that gets a calendar. Moving it
// shifts the creature of every generated month, including calendars that players have already
// begun.
const engine::DateTime LoginCalendarDataTable::InitialAutoCalendarDate = engine::DateTime::From(2022, 1, 1);

// An override of 0 or less falls back to the configured interval.
double LoginCalendarMeta::ClaimInterval() const {
    return ClaimIntervalOverride > 0 ? ClaimIntervalOverride : Global::CConfig->DailyCalendarClaimInterval;
}

// The next day is due after one interval and counts as missed after two. With an interval of
// 86400, that is from 172800 seconds on, the exact second included. A claim time in the future
// gives a negative difference, so nothing is missed.
bool LoginCalendarMeta::HasMissedDay(double previousClaimTime) const {
    return TimerManager::Now().TotalSeconds() - previousClaimTime >= 2 * ClaimInterval();
}

// The result can be negative: with now at 1000000, a claim at 1100000 gives -100000, because it is
// less than two days ahead. A claim at 1200000 is beyond that limit and gives 1000000, as if the
// claim time were 0.
double SecondsSinceClaim(double previousClaimTime) {
    constexpr double kAcrossTheWorld = 2 * 86400;  // seconds; a flight across the date line leads back to yesterday
    const double now = TimerManager::Now().TotalSeconds();
    return previousClaimTime > now + kAcrossTheWorld ? now : now - previousClaimTime;
}

// The pointer leads into the vector of this entry, so it becomes invalid when days is changed. An
// unknown id gives null.
const LoginCalendarDay* LoginCalendarEntry::GetDay(int pid) const {
    const auto day = std::ranges::find(days, pid, &LoginCalendarDay::PID);
    return day == days.end() ? nullptr : &*day;
}

// ---- Finding calendars ----

const LoginCalendarMeta* LoginCalendarDataTable::GetCalendarMeta(int pid) {
    // Groups are keyed by name, so finding one by its number takes a walk through them.
    for (const auto& [name, calendar] : Groups)
        if (calendar->PID == pid) return calendar.get();
    if (!AutoPID::Of(pid)) return nullptr;
    GenerateCalendarMeta(pid);  // a calendar of an earlier month, which the player hasn't finished
    // Relies on the new group having been added at the end of Groups. Anything that changes the
    // order of insertion must change this line too.
    return Groups.At(Groups.Size() - 1).second.get();
}

// Being const, this generates nothing: a number that reads as a month counts as existing even
// while Groups has no calendar for it.
bool LoginCalendarDataTable::DoesCalendarExist(int pid) const {
    return AutoPID::Of(pid) || AnyOf({pid}, [](const LoginCalendarMeta&) { return true; });
}

// The order of the types in this list is the priority; within a type, the order of Groups decides.
// The types Disabled and DisabledFirstTimeUser aren't in the list, so such calendars are never
// offered.
std::vector<const LoginCalendarMeta*> LoginCalendarDataTable::AvaliableCalendars() const {
    std::vector<const LoginCalendarMeta*> available;
    for (const ActivationType type : {ActivationType::FirstTimeUser, ActivationType::ReturningUser,
                                      ActivationType::Promotion, ActivationType::Standard}) {
        // For these two types the date range is ignored, but their Conditional must still hold.
        const bool at_any_time = type == ActivationType::FirstTimeUser || type == ActivationType::ReturningUser;
        for (const auto& [name, calendar] : Groups)
            if (calendar->calendarType == type && (at_any_time || calendar->IsAvaliable()) &&
                calendar->Conditional.CheckCondition())
                available.push_back(calendar.get());
    }
    return available;
}

// Looks only at calendars that are in Groups now. A number without a group is passed over, even if
// it reads as a month, and an empty list gives false.
template <class Test>
bool LoginCalendarDataTable::AnyOf(const std::vector<int>& pids, Test test) const {
    return std::ranges::any_of(Groups, [&](const auto& entry) {
        const LoginCalendarMeta& calendar = *entry.second;
        return engine::Contains(pids, calendar.PID) && test(calendar);
    });
}
// The disabled type counts as well, so a player who holds such a calendar is still recognised as
// having a first-time one.
bool LoginCalendarDataTable::ContainsFirstTimeCalendar(const std::vector<int>& pids) const {
    return ContainsCalendarOfType(pids, ActivationType::FirstTimeUser) ||
           ContainsCalendarOfType(pids, ActivationType::DisabledFirstTimeUser);
}
bool LoginCalendarDataTable::ContainsCalendarOfType(const std::vector<int>& pids, ActivationType type) const {
    return AnyOf(pids, [&](const auto& calendar) { return calendar.calendarType == type; });
}
// Both conditions must hold for the same calendar; an exclusive one of another type doesn't count.
bool LoginCalendarDataTable::ContainsInternalTypeExclusiveCalendar(const std::vector<int>& pids,
                                                                   ActivationType type) const {
    return AnyOf(pids,
                 [&](const auto& calendar) { return calendar.calendarType == type && calendar.InternalTypeExclusive; });
}
// Unlike the checks on lists above, this goes through GetCalendarMeta and may therefore add a
// group for another month. An unknown number gives false.
bool LoginCalendarDataTable::IsCalendarStandard(int pid) {
    const LoginCalendarMeta* calendar = GetCalendarMeta(pid);
    return calendar && calendar->calendarType == ActivationType::Standard;
}
bool LoginCalendarDataTable::IsCalendarInternalTypeExclusive(int pid) {
    const LoginCalendarMeta* calendar = GetCalendarMeta(pid);
    return calendar && calendar->InternalTypeExclusive;
}

// ---- Calendars generated for a month ----

engine::Routine LoginCalendarDataTable::Initialise(std::string initialGroupName) {
    // The groups must be there before the next step, which looks through them for a calendar of
    // this month.
    co_await BinaryDataTableBase::Initialise(std::move(initialGroupName));
    GenerateAutomaticCalendar();
}

void LoginCalendarDataTable::GenerateAutomaticCalendar() {
    // Goes back to the first of the month: on the 17th, 1 - 17 moves the date by -16 days.
    const engine::DateTime today = TimerManager::GetDateTimeUTC(), month = today.AddDays(1 - today.Day());
    // A calendar of any type blocks the generated one if its range includes this date. One that
    // opens later in the month doesn't.
    const auto has_month = [&](const auto& entry) { return entry.second->avaliabilty.IsWithin(month); };
    if (std::ranges::any_of(Groups, has_month)) return;
    const auto& pool = Global::CConfig->AutomaticContectData.Calendar.MonsterPool;
    const auto* monsters = pool.MonstersDataByVersion.Find(pool.CurentVersion());
    if (!monsters || monsters->empty() || month < InitialAutoCalendarDate) return;  // no creature for the last day
    // The number is 0 if none could be formed, and then no calendar is added.
    if (const int pid = GenerateAutoCalendarPIDFromDate(month, pool.CurentVersion())) GenerateCalendarMeta(pid);
}

// Must write what AutoPID::Of reads. The version is padded to two digits because the year is read
// from a fixed position, so a third digit would shift it. The month needs no padding, being last:
// pool 2 in March 2027 gives 130220273. Even version 99 in the year 9999 stays within an int.
int LoginCalendarDataTable::GenerateAutoCalendarPIDFromDate(engine::DateTime date, int monsterPoolVersion) {
    if (monsterPoolVersion > 99) return 0;
    const std::string version = (monsterPoolVersion < 10 ? "0" : "") + engine::ToText(monsterPoolVersion);
    return engine::ParseNumber<int>(std::string(AutoCalendarPIDPrefix) + version + engine::ToText(date.Year()) +
                                    engine::ToText(date.Month()))
        .value_or(0);
}

// Fields not set here keep their defaults: the mode is Standard, so a missed day doesn't lead back
// to the first, and the interval is the configured one.
void LoginCalendarDataTable::GenerateCalendarMeta(int pid) {
    const auto parts = AutoPID::Of(pid);
    if (!parts) return;
    auto calendar = std::make_shared<LoginCalendarMeta>();
    const auto date = [](engine::DateTime day) { return engine::FormatDate(day, "yyyy-MM-dd HH:mm:ss") + "Z"; };
    calendar->GroupName = engine::ToText(pid);
    calendar->PID = pid;
    calendar->calendarType = ActivationType::Standard;
    // Adding a month before taking off a day finds the last day whatever the length of the month:
    // February 2027 runs from 2027-02-01 00:00:00Z to 2027-02-28 00:00:00Z.
    calendar->avaliabilty = {date(parts->Begin()), date(parts->Begin().AddMonths(1).AddDays(-1))};
    calendar->InternalTypeExclusive = true;
    calendar->NumberOfDays = kDaysOfMonth;
    Groups.TryAdd(std::string(calendar->GroupName), calendar);
}

// Does nothing for groups whose number isn't that of a month. The entry leaves calendarLength at
// its default of TwentyFour, which has to agree with kDaysOfMonth.
void LoginCalendarDataTable::LoadNonFileEntries(const Group& referencingGroup) {
    if (!AutoPID::Of(referencingGroup->PID)) return;
    auto entry = std::make_shared<LoginCalendarEntry>();
    entry->EntryName = referencingGroup->GroupName;
    entry->PID = referencingGroup->PID;
    entry->type = referencingGroup->calendarType;
    entry->mode = referencingGroup->calendarMode;
    entry->TitleLoc = "LOC_CAL_6_DEC2020_NAME";
    entry->DescriptionLoc = "LOC_CAL_6_DEC2020_DESC";
    entry->days = GenerateCalendarDays(entry->PID);
    entry->OwningGroup = referencingGroup;
    Entries.TryAdd(std::string(entry->EntryName), entry);
}

// Takes the creatures of the pool in turn, one for each month.
unsigned LoginCalendarDataTable::PickMonsterForAutoCalendarFromPID(int pid, const ClientConfig& cConfig) {
    const auto parts = AutoPID::Of(pid);
    // An earlier month would make the count below negative, and the conversion to size_t would
    // turn it into a huge index.
    if (!parts || parts->Begin() < InitialAutoCalendarDate) return 0;
    // Counts months from the initial date, which has to be a January for the -1 to be right.
    // December 2027 gives 5 * 12 + 12 - 1 = 71; in a pool of five creatures, 71 % 5 = 1 picks the
    // second.
    const int months = (parts->year - InitialAutoCalendarDate.Year()) * 12 + parts->month - 1;
    // Uses the version inside the number, not the current one, so a calendar keeps its creature
    // when the pool moves on. Changing the length or order of an existing version's list can still
    // change it.
    const auto* monsters = cConfig.AutomaticContectData.Calendar.MonsterPool.MonstersDataByVersion.Find(parts->version);
    return monsters && !monsters->empty() ? (*monsters)[size_t(months) % monsters->size()].PID : 0;
}

std::vector<LoginCalendarDay> LoginCalendarDataTable::GenerateCalendarDays(int owningPID) const {
    // Drops the prefix and the version, leaving year and month: 1302202712 gives 202712, so day 3
    // gets the id 2027123. The number needs at least four digits, or substr throws;
    // LoadNonFileEntries checks it beforehand.
    const std::string prefix = engine::ToText(owningPID).substr(4);
    const unsigned monster = PickMonsterForAutoCalendarFromPID(owningPID, *Global::CConfig);
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(monster);
    const unsigned stone = species ? ContentManaStoneData::GetManaStonePID(species->Element) : 0;
    std::vector<LoginCalendarDay> days;
    for (const DayReward& day : kMonth) {
        const int index = int(days.size()) + 1;
        // The configuration can replace the reward of a day, counted from 1. The chest still comes
        // from kMonth.
        const std::string* configured = Global::CConfig->AutomaticContectData.Calendar.Days.Find(index);
        const std::string reward = configured ? *configured : day.reward, number = engine::ToText(index);
        // A configured reward is treated the same way, so it may contain {0} too. If formatting
        // fails, the text is used as it stands.
        const unsigned item = reward.starts_with("ManaStone") ? stone : monster;
        days.push_back({.PID = engine::ParseNumber<int>(prefix + number).value_or(0),
                        .Reward = {.RewardType = RewardType::RewardString,
                                   .Reward = engine::Format(reward, item).value_or(reward),
                                   .RewardChest = day.chest}});
    }
    return days;
}

}  // namespace game
