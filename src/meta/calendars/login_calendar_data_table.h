#pragma once
// Login calendars, with a reward for each day on which the player comes back. They come from the content. For a month
// that has none there, one is generated.

#include <string>
#include <vector>

#include "content/catalogue/generic_conditional.h"
#include "content/tables/binary_data_table.h"
#include "content/util/avaliabilty_range.h"
#include "loot/reward_container.h"

namespace game {

struct ClientConfig;

struct LoginCalendarConstants {
    // The number of days. Together with the mode, it selects the layout on the screen.
    enum class Length { Seven = 7, Fourteen = 14, TwentyOne = 21, TwentyFour = 24, TwentyEight = 28, Max };
    // Which players get the calendar. At present, nobody gets those for ReturningUser.
    enum class ActivationType {
        FirstTimeUser,
        ReturningUser,
        Promotion,
        Standard,
        Max,
        Disabled,
        DisabledFirstTimeUser
    };
    enum class Mode { Standard, Resetting };  // Resetting: a missed day leads back to the first
};
DESCRIBE_ENUM(LoginCalendarConstants::Length, Seven, Fourteen, TwentyOne, TwentyFour, TwentyEight, Max)
DESCRIBE_ENUM(LoginCalendarConstants::ActivationType, FirstTimeUser, ReturningUser, Promotion, Standard, Max, Disabled,
              DisabledFirstTimeUser)
DESCRIBE_ENUM(LoginCalendarConstants::Mode, Standard, Resetting)

// What is known about a calendar before its days are loaded.
struct LoginCalendarMeta : BinaryTableGroup {
    int PID = 0;
    AvaliabiltyRange avaliabilty;
    LoginCalendarConstants::ActivationType calendarType{};
    LoginCalendarConstants::Mode calendarMode{};
    double ClaimIntervalOverride = 0;    // seconds between two days; 0: DailyCalendarClaimInterval
    bool InternalTypeExclusive = false;  // the player can't have another calendar of its type at the same time
    int NumberOfDays = 0;
    MultiConditional Conditional;

    bool IsAvaliable() const { return avaliabilty.IsAvaliable(); }
    double ClaimInterval() const;                       // in seconds
    bool HasMissedDay(double previousClaimTime) const;  // since that time

    DESCRIBE(LoginCalendarMeta, base(BinaryTableGroup),
             fields(PID, avaliabilty, calendarType, calendarMode, ClaimIntervalOverride, InternalTypeExclusive,
                    NumberOfDays, Conditional))
};

struct LoginCalendarDay {
    int PID = 0;  // stored in the player's record once the day is claimed
    std::string MultipleItemChestLoc;
    RewardContainer Reward;
    DESCRIBE(LoginCalendarDay, fields(PID, MultipleItemChestLoc, Reward))
};

struct LoginCalendarEntry : BinaryTableEntry {
    LoginCalendarConstants::ActivationType type{};
    LoginCalendarConstants::Mode mode{};
    LoginCalendarConstants::Length calendarLength = LoginCalendarConstants::Length::TwentyFour;
    std::string TitleLoc, DescriptionLoc;  // text ids
    std::string Background;                // name of an asset bundle and of the object in it; may be empty
    std::vector<LoginCalendarDay> days;    // in the order in which they are claimed

    const LoginCalendarDay* FinalDay() const { return days.empty() ? nullptr : &days.back(); }
    const LoginCalendarDay* GetDay(int pid) const;

    DESCRIBE(LoginCalendarEntry, base(BinaryTableEntry),
             fields(type, mode, calendarLength, TitleLoc, DescriptionLoc, Background, days))
};

// Returns the seconds since the start of the day of the last claim, in the player's local time. If that day is far in
// the future, it was claimed while the player's clock was wrong, and counts as if nothing had been claimed yet.
double SecondsSinceClaim(double previousClaimTime);

class LoginCalendarDataTable final
    : public BinaryDataTableBase<LoginCalendarDataTable, LoginCalendarMeta, LoginCalendarEntry> {
public:
    using ActivationType = LoginCalendarConstants::ActivationType;

    const engine::OrderedMap<std::string, Group>& CalendarMetas() const { return Groups; }
    const LoginCalendarMeta* GetCalendarMeta(int pid);  // null if there is none
    bool DoesCalendarExist(int pid) const;

    // Returns the calendars that are open now, in order of priority. The caller must check whether they are for this
    // player, and whether the player has had them already.
    std::vector<const LoginCalendarMeta*> AvaliableCalendars() const;
    bool ContainsFirstTimeCalendar(const std::vector<int>& pids) const;
    bool ContainsCalendarOfType(const std::vector<int>& pids, ActivationType type) const;
    bool ContainsInternalTypeExclusiveCalendar(const std::vector<int>& pids, ActivationType type) const;
    bool IsCalendarStandard(int pid);
    bool IsCalendarInternalTypeExclusive(int pid);

    // ---- Calendars generated for a month ----

    static constexpr std::string_view AutoCalendarPIDPrefix = "13";
    static constexpr int kDaysOfMonth = 24;  // the same for all months
    static const engine::DateTime InitialAutoCalendarDate;

    void GenerateAutomaticCalendar();  // for this month, unless it has one
    static int GenerateAutoCalendarPIDFromDate(engine::DateTime date, int monsterPoolVersion);  // 0 above version 99
    void GenerateCalendarMeta(int pid);
    std::vector<LoginCalendarDay> GenerateCalendarDays(int owningPID) const;
    static unsigned PickMonsterForAutoCalendarFromPID(int pid, const ClientConfig& cConfig);

    DESCRIBE(LoginCalendarDataTable)

protected:
    std::string ManifestFileName() const override { return "calendars/calendar.manifest.encrypted"; }
    engine::Routine Initialise(std::string initialGroupName) override;
    void LoadNonFileEntries(const Group& referencingGroup) override;

private:
    template <class Test>
    bool AnyOf(const std::vector<int>& pids, Test test) const;
};

}  // namespace game
