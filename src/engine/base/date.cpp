/*
 * Converts ticks to and from calendar dates, local time and text. Calendar work goes through
 * std::chrono, whose days count from 1970, and local time through the C library, which follows the
 * TZ environment variable. Formatting replaces a pattern run by run. Parsing collects optional
 * fields piece by piece in a DateReader, and Read combines them into a moment in UTC at the end.
 */
#include "engine/base/date.h"

#include <time.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdlib>

#include "engine/base/number.h"
#include "engine/base/text.h"

namespace engine {
namespace {

using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr int kUnixDay = int(kUnixEpoch.ticks / kTicksPerDay);
constexpr std::int64_t kTicksPerMillisecond = kTicksPerSecond / 1000;

std::function<DateTime()> device_clock;

constexpr std::array<std::string_view, 12> kMonths = {"January",   "February", "March",    "April",
                                                      "May",       "June",     "July",     "August",
                                                      "September", "October",  "November", "December"};
constexpr std::array<std::string_view, 7> kWeekdays = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                                       "Thursday", "Friday", "Saturday"};

// The division drops the time of day, so callers that need it must add it again, as AddMonths
// does. Tick 0 is day -719162, which is 1 January of year 1.
year_month_day Calendar(DateTime date) {
    return sys_days(std::chrono::days(date.ticks / kTicksPerDay - kUnixDay));
}

DateTime FromCalendar(year_month_day date) {
    return {(sys_days(date).time_since_epoch().count() + kUnixDay) * kTicksPerDay};
}

year_month_day MakeDate(int year, int month, int day) {
    return {std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
}

// Rounds to whole milliseconds before scaling: 1.2345678 seconds are 1235 milliseconds, or
// 12,350,000 ticks.
std::int64_t TicksOf(double seconds) {
    return RoundToInt<std::int64_t>(seconds * 1000) * kTicksPerMillisecond;
}

// Seconds since 1970, and the ticks left over.
std::pair<time_t, std::int64_t> UnixSeconds(DateTime date) {
    // Taking the rest off first makes the division exact, also before 1970, where it would
    // otherwise round towards zero. Half a second before 1970 gives -1 second and 5,000,000 ticks.
    const std::int64_t rest = date.ticks % kTicksPerSecond;
    return {(date.ticks - kUnixEpoch.ticks - rest) / kTicksPerSecond, rest};
}

}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    return {TicksOf(seconds)};
}
DateTime DateTime::FromSeconds(double seconds) {
    return {TicksOf(seconds)};
}

DateTime DateTime::From(int year, int month, int day, int hour, int minute, int second) {
    const year_month_day date = MakeDate(year, month, day);
    // Only the date is checked. The time is simply added, so hour 24 is midnight of the next day.
    if (!date.ok()) return {};
    return {FromCalendar(date).ticks + (hour * 3600LL + minute * 60 + second) * kTicksPerSecond};
}

int DateTime::Year() const {
    return int(Calendar(*this).year());
}
int DateTime::Month() const {
    return int(unsigned(Calendar(*this).month()));
}
int DateTime::Day() const {
    return int(unsigned(Calendar(*this).day()));
}

DateTime DateTime::AddMonths(int months) const {
    year_month_day date = Calendar(*this) + std::chrono::months(months);
    // Adding months keeps the day number, so 31 January plus one month is first 31 February, which
    // isn't ok, and then becomes the 28th or 29th.
    if (!date.ok()) date = date.year() / date.month() / std::chrono::last;
    return FromCalendar(date) + TimeOfDay();
}

DateTime UtcNow() {
    if (device_clock) return device_clock();
    const auto since = std::chrono::system_clock::now().time_since_epoch();
    // A tick is 100 nanoseconds.
    return {kUnixEpoch.ticks + std::chrono::duration_cast<std::chrono::nanoseconds>(since).count() / 100};
}

void SetDeviceClock(std::function<DateTime()> clock) {
    device_clock = std::move(clock);
}

DateTime ToLocal(DateTime utc) {
    const auto [seconds, rest] = UnixSeconds(utc);
    tm local{};
    localtime_r(&seconds, &local);
    // tm_gmtoff is the offset in seconds east of UTC at this very moment, summer time included.
    // Adding it to the ticks keeps the fraction of a second, which `tm` can't hold.
    return {utc.ticks + local.tm_gmtoff * kTicksPerSecond};
}

DateTime ToUtc(DateTime local) {
    tm parts{};
    parts.tm_year = local.Year() - 1900, parts.tm_mon = local.Month() - 1, parts.tm_mday = local.Day();
    parts.tm_hour = local.Hour(), parts.tm_min = local.Minute(), parts.tm_sec = local.Second();
    parts.tm_isdst = -1;  // mktime finds out whether it is summer time
    // mktime knows only whole seconds, so the ticks below a second are added back.
    return {kUnixEpoch.ticks + mktime(&parts) * kTicksPerSecond + UnixSeconds(local).second};
}

TimeZoneOverride::TimeZoneOverride(const std::string& zone) {
    // Copies the old value, because setenv may invalidate the pointer that getenv returned. The
    // variable belongs to the whole process, so nested overrides must end in reverse order.
    if (const char* previous = std::getenv("TZ")) previous_ = previous;
    setenv("TZ", zone.c_str(), 1);
    // Makes the C library read TZ again.
    tzset();
}

TimeZoneOverride::~TimeZoneOverride() {
    if (previous_)
        setenv("TZ", previous_->c_str(), 1);
    else
        unsetenv("TZ");
    tzset();
}

std::string_view MonthName(int month) {
    return month >= 1 && month <= 12 ? kMonths[size_t(month - 1)] : "";
}
std::string_view WeekdayName(Weekday day) {
    return kWeekdays[size_t(day)];
}

// ---- Text ----

namespace {

// Pads with zeros but never shortens: 2024 with one digit wanted stays "2024".
std::string Digits(int value, size_t min_digits) {
    std::string text = std::to_string(value);
    return text.size() < min_digits ? std::string(min_digits - text.size(), '0') + text : text;
}

// Formats `count` equal letters of a pattern; nullopt if the letter has no meaning.
std::optional<std::string> DatePart(DateTime date, char letter, size_t count) {
    // Maps 0 to 12, 12 to 12 and 13 to 1.
    const auto hour12 = [&] { return (date.Hour() + 11) % 12 + 1; };
    switch (letter) {
        case 'd':
            if (count < 3) return Digits(date.Day(), count);
            return std::string(WeekdayName(date.DayOfWeek()).substr(0, count == 3 ? 3 : std::string::npos));
        case 'M':
            if (count < 3) return Digits(date.Month(), count);
            return std::string(MonthName(date.Month()).substr(0, count == 3 ? 3 : std::string::npos));
        case 'y':
            // One or two letters show the year within its century, so 2005 is "5" for y and "05"
            // for yy.
            return Digits(count < 3 ? date.Year() % 100 : date.Year(), count);
        case 'H':
            return Digits(date.Hour(), count);
        case 'h':
            return Digits(hour12(), count);
        case 'm':
            return Digits(date.Minute(), count);
        case 's':
            return Digits(date.Second(), count);
        case 'f':
            // Pads to three digits before cutting, so that 45 milliseconds are "045" and a single
            // f shows "0", the tenths. More than three letters still give three digits.
            return Digits(date.Millisecond(), 3).substr(0, count);
        case 't':
            return std::string(date.Hour() < 12 ? "AM" : "PM").substr(0, count);
        default:
            return std::nullopt;
    }
}

}  // namespace

std::string FormatDate(DateTime date, std::string_view pattern) {
    std::string text;
    for (size_t i = 0; i < pattern.size();) {
        const char letter = pattern[i];
        if (letter == '\'') {
            // Without a closing quote the rest of the pattern is copied. `end` is then the
            // pattern's size, and i goes beyond it, which ends the loop.
            const size_t end = std::min(pattern.find('\'', i + 1), pattern.size());
            text += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
            continue;
        }
        // The run holds at least the letter itself, so the loop always advances: "yyyy-MM" is read
        // as "yyyy", "-" and "MM".
        const size_t count = std::min(pattern.find_first_not_of(letter, i), pattern.size()) - i;
        text += DatePart(date, letter, count).value_or(std::string(count, letter));
        i += count;
    }
    return text;
}

namespace {

// Reads a date piece by piece. Year, month, day, time and offset may each occur once.
class DateReader {
public:
    explicit DateReader(std::string_view text) : rest_(text) {}

    std::optional<DateTime> Read(Zone without_zone) {
        while (SkipBlanks(), !rest_.empty())
            if (!Piece()) return std::nullopt;
        // The day may be absent: "March 2024" is the first of March. A time without a date is
        // refused.
        if (!year_ || !month_) return std::nullopt;
        const year_month_day date = MakeDate(*year_, *month_, day_.value_or(1));
        if (!date.ok() || *year_ < 1 || *year_ > 9999) return std::nullopt;
        // 12 AM becomes hour 0, 12 PM stays 12 and 6 PM becomes 18. Done here because the hour is
        // read before the word that follows it.
        if (afternoon_) {
            if (hour_ < 1 || hour_ > 12) return std::nullopt;
            hour_ = hour_ % 12 + (*afternoon_ ? 12 : 0);
        }
        const DateTime moment = FromCalendar(date) + TimeSpan{hour_ * 3600 * kTicksPerSecond + ticks_};
        // The offset tells how far the written time is ahead of UTC, so it is subtracted: 18:30
        // +01:00 is 17:30.
        if (offset_) return moment - TimeSpan{*offset_ * 60 * kTicksPerSecond};
        return without_zone == Zone::Local ? ToUtc(moment) : moment;
    }

private:
    static bool IsDigit(char c) { return c >= '0' && c <= '9'; }
    static bool IsLetter(char c) { return (c | 32) >= 'a' && (c | 32) <= 'z'; }

    void SkipBlanks() { rest_.remove_prefix(std::min(rest_.find_first_not_of(" ,\t"), rest_.size())); }

    bool Take(char c) {
        if (!rest_.starts_with(c)) return false;
        rest_.remove_prefix(1);
        return true;
    }

    // Reads a number; returns nullopt if there is none, or if it has more than `max_digits` digits.
    std::optional<int> Number(size_t max_digits) {
        size_t count = 0;
        while (count < rest_.size() && IsDigit(rest_[count])) ++count;
        if (count == 0 || count > max_digits) return std::nullopt;
        const auto number = ParseNumber<int>(rest_.substr(0, count));
        rest_.remove_prefix(count);
        return number;
    }

    // Decides by the first character, and for a number by what follows it. A sign begins an offset
    // only after a time. A lone number is a year if it has four digits, otherwise a day.
    bool Piece() {
        if (IsLetter(rest_[0])) return Word();
        if ((rest_[0] == '+' || rest_[0] == '-') && has_time_) return Offset();
        const size_t before = rest_.size();
        const auto number = Number(4);
        if (!number) return false;
        const size_t digits = before - rest_.size();
        if (rest_.starts_with(':')) return Time(*number);
        for (char mark : {'-', '/', '.'})
            if (Take(mark)) return Date(*number, digits == 4, mark);
        if (digits == 4) return Set(year_, *number);
        return Set(day_, *number);
    }

    // Refuses a second value for the same part, and also a missing one, so that callers can pass
    // on the result of Number unchecked.
    static bool Set(std::optional<int>& part, std::optional<int> value) {
        if (part || !value) return false;
        part = value;
        return true;
    }

    // Reads the year first, or the month first and the year last.
    bool Date(int first, bool year_first, char mark) {
        const auto second = Number(2);
        if (!Take(mark)) return false;
        const size_t before = rest_.size();
        const auto third = Number(year_first ? 2 : 4);
        if (year_first) return Set(year_, first) && Set(month_, second) && Set(day_, third);
        return before - rest_.size() == 4 && Set(month_, first) && Set(day_, second) && Set(year_, third);
    }

    bool Time(int hour) {
        if (has_time_) return false;
        has_time_ = true;
        hour_ = hour;
        Take(':');
        const auto minute = Number(2);
        // Seconds are optional and count as 0, but a colon without digits after it fails.
        const auto second = Take(':') ? Number(2) : 0;
        if (!minute || !second || hour > 23 || *minute > 59 || *second > 59) return false;
        ticks_ = (*minute * 60 + *second) * kTicksPerSecond;
        if (!Take('.')) return true;
        std::int64_t unit = kTicksPerSecond;
        while (!rest_.empty() && IsDigit(rest_[0])) {
            // Each digit is worth a tenth of the one before: ".25" adds 2,000,000 and 500,000
            // ticks. From the eighth digit on the unit is 0, so more digits are read but add
            // nothing.
            unit /= 10;
            ticks_ += (rest_[0] - '0') * unit;
            rest_.remove_prefix(1);
        }
        // An unchanged unit means that no digit followed the dot.
        return unit != kTicksPerSecond;
    }

    // Stores the offset in minutes. Without a colon, "+2" gives 120 and "+0130" is the number 130,
    // split into 1 hour and 30 minutes, or 90. "+01:30" gives 90 too.
    bool Offset() {
        const int sign = rest_[0] == '-' ? -1 : 1;
        rest_.remove_prefix(1);
        const auto first = Number(4);
        if (!first) return false;
        if (!Take(':')) return Set(offset_, sign * (*first > 99 ? *first / 100 * 60 + *first % 100 : *first * 60));
        const auto minutes = Number(2);
        return minutes && Set(offset_, sign * (*first * 60 + *minutes));
    }

    bool Word() {
        size_t count = 0;
        while (count < rest_.size() && IsLetter(rest_[count])) ++count;
        const std::string word = ToLower(rest_.substr(0, count));
        rest_.remove_prefix(count);
        // The T between date and time counts only once a year has been read.
        if (word == "t") return year_.has_value();
        if (word == "z" || word == "utc" || word == "gmt") return Set(offset_, 0);
        if (word == "am" || word == "pm") {
            afternoon_ = word == "pm";
            return has_time_;
        }
        // Three letters or more of a name are enough, in any case: "feb" and "Sept" both work.
        const auto names = [&](std::string_view name) { return word.size() >= 3 && ToLower(name).starts_with(word); };
        for (int month = 1; month <= 12; ++month)
            if (names(MonthName(month))) return Set(month_, month);
        // A week day is accepted but not compared with the date.
        return std::ranges::any_of(kWeekdays, names);
    }

    std::string_view rest_;
    std::optional<int> year_, month_, day_, offset_;
    std::optional<bool> afternoon_;
    bool has_time_ = false;
    int hour_ = 0;
    std::int64_t ticks_ = 0;  // since the last full hour
};

}  // namespace

std::optional<DateTime> ParseDate(std::string_view text, Zone without_zone) {
    return DateReader(text).Read(without_zone);
}

}  // namespace engine
