#pragma once
// Durations and numbers as the player reads them, and the times of the backend.

#include <string>

#include "engine/base/date.h"

namespace game::UtilityMethods {

using engine::TimeSpan;

// Up to so many units, the largest first: "2d 3h". Units of zero are left out unless forced, seconds excepted.
std::string GetLocalisedTimeString(TimeSpan span, int maxComponents, bool forceShowEmptyComponents = false);

std::string TimeLeft(double seconds);  // "2d 3h"; "0s" when it is over

std::string LocaliseTimeSpan(TimeSpan span);                    // the two largest units: "1h 0m"
std::string LocaliseTimeSpan(TimeSpan span, bool showSeconds);  // the same, but "1h" for a full hour, whatever the flag
std::string LocaliseTimeSpanShot(TimeSpan span);                // the largest unit alone
std::string LocaliseTimeSpanLong(TimeSpan span);                // the three largest

std::string GetLocalisedNumberAbbreviation(int number);  // "9999", "12.3K", "-1M"
std::string LocaliseNumberSeperators(int value);         // "1,234,567"

// Game time, in seconds since year 1, of a time in milliseconds since 1970.
double ConvertTimeFromUnix(double unixMilliseconds);

}  // namespace game::UtilityMethods
