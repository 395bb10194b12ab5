#pragma once
// Durations and numbers as texts for the player, and conversion of Unix times.

#include <string>

#include "engine/base/date.h"

namespace game::UtilityMethods {

using engine::TimeSpan;

// Writes up to `maxComponents` units, the largest first: "2d 3h". Skips units of 0, except seconds, unless forced.
std::string GetLocalisedTimeString(TimeSpan span, int maxComponents, bool forceShowEmptyComponents = false);

std::string TimeLeft(double seconds);  // "2d 3h"; "0s" if negative

std::string LocaliseTimeSpan(TimeSpan span);                    // the two largest units: "1h 0m"
std::string LocaliseTimeSpan(TimeSpan span, bool showSeconds);  // "1h" for a full hour; `showSeconds` has no effect
std::string LocaliseTimeSpanShot(TimeSpan span);                // only the largest unit
std::string LocaliseTimeSpanLong(TimeSpan span);                // the three largest units

std::string GetLocalisedNumberAbbreviation(int number);  // "9999", "12.3K", "-1M"
std::string LocaliseNumberSeperators(int value);         // "1,234,567"

// Converts milliseconds since 1970 into server time, which is in seconds since year 1.
double ConvertTimeFromUnix(double unixMilliseconds);

}  // namespace game::UtilityMethods
