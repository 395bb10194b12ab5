/*
 * Checks calendar arithmetic, formatting, conversion between zones, parsing and the replaceable
 * clock. Tests that use local time create a TimeZoneOverride first, so that their results don't
 * depend on the machine's own zone.
 */
#include "engine/base/date.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// A POSIX zone rule, in which the sign is reversed: CET-1 is one hour ahead of UTC. Summer time
// lasts from the last Sunday in March to the last Sunday in October.
constexpr const char* kBerlin = "CET-1CEST,M3.5.0,M10.5.0/3";

TEST(Date, CountsFromYearOne) {
    EXPECT_EQ(DateTime::From(1970, 1, 1), kUnixEpoch);
    EXPECT_EQ(kUnixEpoch.TotalSeconds(), 62135596800.0);
    const DateTime date = DateTime::From(2024, 2, 29, 23, 59, 58);
    EXPECT_EQ(FormatDate(date, "yyyy M d H m s"), "2024 2 29 23 59 58");
    EXPECT_EQ(date.DayOfWeek(), Weekday::Thursday);
    // The day is cut to the length of the new month: 31 January becomes 29 February.
    EXPECT_EQ(DateTime::From(2024, 1, 31).AddMonths(1), date.Date());
    EXPECT_EQ(DateTime::From(2024, 1, 31).AddMonths(-2), DateTime::From(2023, 11, 30));
    EXPECT_EQ(DateTime::FromSeconds(date.TotalSeconds()), date);
    // A day that doesn't exist gives the default date instead of rolling over to 1 March.
    EXPECT_EQ(DateTime::From(2023, 2, 29), DateTime());
}

TEST(Date, FormatsDatesByPattern) {
    const DateTime date = DateTime::From(2004, 3, 9, 0, 5, 7);
    EXPECT_EQ(FormatDate(date, "dd MMM y"), "09 Mar 4");
    EXPECT_EQ(FormatDate(date, "yyyyMMMM"), "2004March");
    EXPECT_EQ(FormatDate(date, kDateAndTime), "3/9/2004 12:05:07 AM");
    EXPECT_EQ(FormatDate(date, "dddd 'the' d, HH:mm:ss.fff"), "Tuesday the 9, 00:05:07.000");
}

TEST(Date, FollowsTheTimeZoneAndItsSummerTime) {
    const TimeZoneOverride zone(kBerlin);
    const DateTime winter = DateTime::From(2024, 1, 1, 12), summer = DateTime::From(2024, 7, 1, 12);
    EXPECT_EQ(ToLocal(winter).Hour(), 13);
    EXPECT_EQ(ToLocal(summer).Hour(), 14);
    EXPECT_EQ(ToUtc(ToLocal(summer)), summer);
    const DateTime fraction{summer.ticks + 1234567};
    EXPECT_EQ(ToUtc(ToLocal(fraction)), fraction);
}

TEST(Date, ReadsTheUsualForms) {
    const TimeZoneOverride zone(kBerlin);
    const DateTime evening = DateTime::From(2024, 2, 3, 18, 30);
    // The zone in the text wins over the argument: 19:30 at +01:00 and 13:30 at -0500 are both
    // 18:30 UTC.
    for (const char* text : {"2024-02-03T18:30:00Z", "2024-02-03 18:30 UTC", "2/3/2024 6:30 PM Z",
                             "3 February 2024 18:30 GMT", "Sat, 03 Feb 2024 18:30:00 GMT", "Feb 3, 2024 18:30Z",
                             "2024-02-03T19:30:00.000+01:00", "2024-02-03 13:30 -0500", "2024/2/3 18:30:00Z"})
        EXPECT_EQ(ParseDate(text, Zone::Local), evening) << text;
    EXPECT_EQ(ParseDate("2/3/2024 18:30", Zone::Utc), evening);
    // Without a zone in the text the argument decides: 19:30 in Berlin's winter is 18:30 UTC.
    EXPECT_EQ(ParseDate("2/3/2024 19:30", Zone::Local), evening);
    EXPECT_EQ(ParseDate("March 2024", Zone::Utc), DateTime::From(2024, 3, 1));
    EXPECT_EQ(ParseDate("2024-02-03T18:30:00.25Z", Zone::Utc)->Millisecond(), 250);
    for (const char* text : {"", "soon", "5", "2024", "31/12/2024", "2023-02-29", "2024-02-03 25:00",
                             "2024-02-03 13:00 PM", "1/2/24", "2024-02-03 2024-02-04", "2024-02", "10:00"})
        EXPECT_FALSE(ParseDate(text, Zone::Utc)) << text;
}

TEST(Date, TestsCanSetTheClock) {
    SetDeviceClock([] { return DateTime::From(2030, 1, 1); });
    EXPECT_EQ(UtcNow().Year(), 2030);
    // An empty function brings back the real clock; otherwise later tests in this process would
    // stay in 2030.
    SetDeviceClock({});
    EXPECT_NE(UtcNow(), DateTime::From(2030, 1, 1));
}

}  // namespace
}  // namespace engine
