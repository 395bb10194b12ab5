#pragma once
// Dates and times: 100-nanosecond ticks since 0001-01-01 00:00, in UTC or local time.
//
//     DateTime now = UtcNow();
//     FormatDate(ToLocal(now), "d MMMM yyyy")    "3 February 2024"

#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

constexpr std::int64_t kTicksPerSecond = 10'000'000, kTicksPerDay = 86400 * kTicksPerSecond;

enum class Weekday { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

struct TimeSpan {
    std::int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds);  // rounded to milliseconds
    double TotalSeconds() const { return double(ticks) / kTicksPerSecond; }

    int Days() const { return int(ticks / kTicksPerDay); }  // whole days; the next three functions return the rest
    int Hours() const { return int(ticks / (3600 * kTicksPerSecond) % 24); }
    int Minutes() const { return int(ticks / (60 * kTicksPerSecond) % 60); }
    int Seconds() const { return int(ticks / kTicksPerSecond % 60); }

    friend TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.ticks + b.ticks}; }
    friend TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.ticks - b.ticks}; }
    auto operator<=>(const TimeSpan&) const = default;
};

struct DateTime {
    std::int64_t ticks = 0;

    // Returns 1 January of year 1 if there is no such date.
    static DateTime From(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime FromSeconds(double seconds);  // since year 1; rounded to milliseconds
    double TotalSeconds() const { return double(ticks) / kTicksPerSecond; }

    int Year() const;
    int Month() const;  // 1 to 12
    int Day() const;    // 1 to 31
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return int(ticks % kTicksPerSecond / 10'000); }
    Weekday DayOfWeek() const { return Weekday((ticks / kTicksPerDay + 1) % 7); }
    DateTime Date() const { return {ticks - ticks % kTicksPerDay}; }  // at midnight
    TimeSpan TimeOfDay() const { return {ticks % kTicksPerDay}; }

    DateTime AddDays(int days) const { return {ticks + days * kTicksPerDay}; }
    DateTime AddMonths(int months) const;  // a day that the new month lacks becomes its last day

    friend DateTime operator+(DateTime a, TimeSpan b) { return {a.ticks + b.ticks}; }
    friend DateTime operator-(DateTime a, TimeSpan b) { return {a.ticks - b.ticks}; }
    friend TimeSpan operator-(DateTime a, DateTime b) { return {a.ticks - b.ticks}; }
    auto operator<=>(const DateTime&) const = default;
};

constexpr DateTime kUnixEpoch{719162 * kTicksPerDay};

// Returns the time of the device's clock.
DateTime UtcNow();
// Replaces the device's clock, for tests and for play on another date or faster than real time. An empty function
// restores the real one.
void SetDeviceClock(std::function<DateTime()> clock);

// These use the device's time zone, including summer time.
DateTime ToLocal(DateTime utc);
DateTime ToUtc(DateTime local);

// While this object exists, the program uses another time zone: "Europe/Berlin", or "CET-1CEST,M3.5.0,M10.5.0/3".
class TimeZoneOverride {
public:
    explicit TimeZoneOverride(const std::string& zone);
    ~TimeZoneOverride();
    TimeZoneOverride(const TimeZoneOverride&) = delete;
    TimeZoneOverride& operator=(const TimeZoneOverride&) = delete;

private:
    std::optional<std::string> previous_;
};

// English names.
std::string_view MonthName(int month);  // 1 to 12
std::string_view WeekdayName(Weekday day);

// Patterns consist of d dd (day), ddd dddd (week day), M MM (month), MMM MMMM (its name), y yy yyyy, H HH h hh, m mm,
// s ss, fff (milliseconds) and tt (AM, PM). Text in single quotes and all other characters are copied.
std::string FormatDate(DateTime date, std::string_view pattern);
constexpr std::string_view kDateAndTime = "M/d/yyyy h:mm:ss tt";

// Reads "2024-02-03", "2024-02-03T18:30:00Z", "2/3/2024 6:30 PM" (month first), "3 February 2024 18:30 +01:00" and the
// like, and returns the time in UTC, or nullopt. `without_zone` is the time zone of texts that name none.
enum class Zone { Local, Utc };
std::optional<DateTime> ParseDate(std::string_view text, Zone without_zone);

}  // namespace engine
