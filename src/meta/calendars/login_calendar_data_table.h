#pragma once
// Sheets with something for every day on which the player comes back. Those of the content, and one for each month that
// has none.

#include <string>
#include <vector>

#include "content/catalogue/generic_conditional.h"
#include "content/tables/binary_data_table.h"
#include "content/util/avaliabilty_range.h"
#include "loot/reward_container.h"

namespace game {

struct ClientConfig;

struct LoginCalendarConstants {
    // How many days the screen has room for.
    enum class Length { Seven = 7, Fourteen = 14, TwentyOne = 21, TwentyFour = 24, TwentyEight = 28, Max };
    // Who gets it.
    enum class ActivationType {
        FirstTimeUser,
        ReturningUser,
        Promotion,
        Standard,
        Max,
        Disabled,
        DisabledFirstTimeUser
    };
    enum class Mode { Standard, Resetting };  // whether a missed day begins it anew
};
DESCRIBE_ENUM(LoginCalendarConstants::Length, Seven, Fourteen, TwentyOne, TwentyFour, TwentyEight, Max)
DESCRIBE_ENUM(LoginCalendarConstants::ActivationType, FirstTimeUser, ReturningUser, Promotion, Standard, Max, Disabled,
              DisabledFirstTimeUser)
DESCRIBE_ENUM(LoginCalendarConstants::Mode, Standard, Resetting)

// What is known of a calendar before it is loaded.
struct LoginCalendarMeta : BinaryTableGroup {
    int PID = 0;
    AvaliabiltyRange avaliabilty;
    LoginCalendarConstants::ActivationType calendarType{};
    LoginCalendarConstants::Mode calendarMode{};
    double ClaimIntervalOverride = 0;    // seconds between two days; 0: as long as for all
    bool InternalTypeExclusive = false;  // no other one of its type beside it
    int NumberOfDays = 0;
    MultiConditional Conditional;

    bool IsAvaliable() const { return avaliabilty.IsAvaliable(); }
    double ClaimInterval() const;                       // in seconds
    bool HasMissedDay(double previousClaimTime) const;  // since then; a sheet that resets begins anew

    DESCRIBE(LoginCalendarMeta, base(BinaryTableGroup),
             fields(PID, avaliabilty, calendarType, calendarMode, ClaimIntervalOverride, InternalTypeExclusive,
                    NumberOfDays, Conditional))
};

struct LoginCalendarDay {
    int PID = 0;  // what the player's record remembers
    std::string MultipleItemChestLoc;
    RewardContainer Reward;
    DESCRIBE(LoginCalendarDay, fields(PID, MultipleItemChestLoc, Reward))
};

struct LoginCalendarEntry : BinaryTableEntry {
    LoginCalendarConstants::ActivationType type{};
    LoginCalendarConstants::Mode mode{};
    LoginCalendarConstants::Length calendarLength = LoginCalendarConstants::Length::TwentyFour;
    std::string TitleLoc, DescriptionLoc;  // text ids
    std::string Background;                // a bundle with a picture of its name
    std::vector<LoginCalendarDay> days;    // in the order in which they are claimed

    const LoginCalendarDay* FinalDay() const { return days.empty() ? nullptr : &days.back(); }
    const LoginCalendarDay* GetDay(int pid) const;

    DESCRIBE(LoginCalendarEntry, base(BinaryTableEntry),
             fields(type, mode, calendarLength, TitleLoc, DescriptionLoc, Background, days))
};

// Seconds since the start of the day of the last claim, by the player's own clock. A day that is still far ahead was
// claimed while the clock stood wrong: that is as long ago as if there had been none.
double SecondsSinceClaim(double previousClaimTime);

class LoginCalendarDataTable final
    : public BinaryDataTableBase<LoginCalendarDataTable, LoginCalendarMeta, LoginCalendarEntry> {
public:
    using ActivationType = LoginCalendarConstants::ActivationType;

    const engine::OrderedMap<std::string, Group>& CalendarMetas() const { return Groups; }
    const LoginCalendarMeta* GetCalendarMeta(int pid);  // null when there is none
    bool DoesCalendarExist(int pid) const;

    // That this player could get now, by the order in which he would.
    std::vector<const LoginCalendarMeta*> AvaliableCalendars() const;
    bool ContainsFirstTimeCalendar(const std::vector<int>& pids) const;
    bool ContainsCalendarOfType(const std::vector<int>& pids, ActivationType type) const;
    bool ContainsInternalTypeExclusiveCalendar(const std::vector<int>& pids, ActivationType type) const;
    bool IsCalendarStandard(int pid);
    bool IsCalendarInternalTypeExclusive(int pid);

    // ---- Calendars that fill themselves ----

    static constexpr std::string_view AutoCalendarPIDPrefix = "13";
    static const engine::DateTime InitialAutoCalendarDate;

    void GenerateAutomaticCalendar();  // for this month, unless the content has one
    static int GenerateAutoCalendarPIDFromDate(engine::DateTime date, int monsterPoolVersion);  // 0: there can't be one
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
