/*
 * Turns durations and numbers into localised texts. Durations take one of two paths over the table
 * kUnits: GetLocalisedTimeString() passes over units of 0 and fills its limit with later ones,
 * while the LocaliseTimeSpan functions go through LargestUnits(), which writes adjacent units even
 * if they are 0. So 2 days and 5 minutes, limited to two units, gives days and minutes on the
 * first path, but days and 0 hours on the second.
 */
#include "content/util/time_text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise.h"
#include "core/text/string_util.h"
#include "engine/base/log.h"
#include "engine/base/number.h"

namespace game::UtilityMethods {
namespace {

struct Unit {
    const char* id;
    int (TimeSpan::*part)() const;
};
// The order matters: the loops take the first match as the largest unit, and kSecondsUnit must
// stay the index of the last entry.
constexpr std::array<Unit, 4> kUnits = {{{"LOC_TIME_DAY", &TimeSpan::Days},
                                         {"LOC_TIME_HOUR", &TimeSpan::Hours},
                                         {"LOC_TIME_MINUTE", &TimeSpan::Minutes},
                                         {"LOC_TIME_SECOND", &TimeSpan::Seconds}}};
constexpr size_t kSecondsUnit = 3;

std::string UnitText(const Unit& unit, TimeSpan span) {
    return StringUtil::BuildStringFormat(LocaliseOr(unit.id), (span.*unit.part)());
}

// Like LocaliseOr(), but logs an error if there is no text.
std::string Demand(const char* id) {
    std::string text = LocaliseOr(id);
    if (text.empty()) engine::LogError("There is no text '" + std::string(id) + "'");
    return text;
}

// Seconds are the fallback and aren't tested, so a span of 0 still gets a text.
size_t LargestUnit(TimeSpan span) {
    for (size_t i = 0; i < kSecondsUnit; ++i)
        if ((span.*kUnits[i].part)() >= 1) return i;
    return kSecondsUnit;
}

// Writes `count` units, beginning with the largest that isn't 0. The others may be 0.
std::string LargestUnits(TimeSpan span, size_t count, const std::string& separator) {
    const size_t first = LargestUnit(span);
    std::vector<std::string> texts;
    // The limit keeps the loop inside the table: for 45 seconds, `first` is 3, and only the
    // seconds are written even if `count` is 2.
    for (size_t i = first; i < std::min(first + count, kUnits.size()); ++i)
        texts.push_back(StringUtil::BuildStringFormat(Demand(kUnits[i].id), (span.*kUnits[i].part)()));
    return engine::Join(texts, separator);
}

}  // namespace

std::string GetLocalisedTimeString(TimeSpan span, int maxComponents, bool forceShowEmptyComponents) {
    std::vector<std::string> texts;
    for (const Unit& unit : kUnits) {
        // Seconds are shown even at 0 if there is room, so the text of an empty span isn't empty,
        // and exactly one hour gives "1h 0s".
        const bool shown = forceShowEmptyComponents || (span.*unit.part)() >= 1 || &unit == &kUnits[kSecondsUnit];
        if (shown && int(texts.size()) < maxComponents) texts.push_back(UnitText(unit, span));
    }
    return engine::Join(texts, LocaliseOr("LOC_TIME_SPACE"));
}

std::string TimeLeft(double seconds) {
    return GetLocalisedTimeString(TimeSpan::FromSeconds(std::max(0.0, seconds)), 2);
}

std::string LocaliseTimeSpan(TimeSpan span) {
    return LargestUnits(span, 2, LocaliseOr("LOC_TIME_SPACE"));
}

std::string LocaliseTimeSpan(TimeSpan span, bool) {
    // Only hours and minutes can be shortened. 1 hour, 0 minutes and 30 seconds becomes "1h",
    // since only the next unit is tested. The test against kSecondsUnit must come before the
    // access to first + 1, which would otherwise leave the table.
    const size_t first = LargestUnit(span);
    // Days always show their hours, too.
    const bool round = first > 0 && first < kSecondsUnit && (span.*kUnits[first + 1].part)() == 0;
    return round ? LocaliseTimeSpanShot(span) : LocaliseTimeSpan(span);
}

std::string LocaliseTimeSpanShot(TimeSpan span) {
    return LargestUnits(span, 1, "");
}
std::string LocaliseTimeSpanLong(TimeSpan span) {
    return LargestUnits(span, 3, " ");
}

std::string GetLocalisedNumberAbbreviation(int number) {
    // Converts before taking the absolute value, since the smallest int has no positive
    // counterpart.
    const double size = std::abs(double(number));
    if (size < 10000) return engine::ToText(number);
    int digits = int(engine::ToText(std::int64_t(size)).size());
    // Keeps three significant digits: 12345 has 5 digits and becomes 0.123, which line up below as
    // 0.123 * 10^(5 - 6 + 3) = 12.3 thousand. 999,999 rounds to 1, so it becomes 0.1 with 7
    // digits, which gives 1 million.
    double fraction = engine::RoundToDecimals(size / std::pow(10, digits), 3);
    if (fraction >= 1) {  // otherwise 999,999 would be 1000K
        fraction /= 10;
        ++digits;
    }
    struct Scale {
        int digits;  // for numbers up to this length
        const char* id;
    };
    constexpr Scale kScales[] = {
        {6, "LOC_NUM_ABBREV_THOUSAND"}, {9, "LOC_NUM_ABBREV_MILLION"}, {12, "LOC_NUM_ABBREV_BILLION"}};
    // The search can't fail, since an int has at most 10 digits and the last scale reaches 12.
    const Scale& scale = *std::ranges::find_if(kScales, [&](const Scale& s) { return digits <= s.digits; });
    const double value = std::copysign(fraction * std::pow(10, digits - scale.digits + 3), number);
    const LocalisationManager* manager = LocalisationManager::Instance();
    // Without a manager, only numbers of 10000 and more give an empty text; smaller ones have
    // already returned.
    if (!manager) return "";
    return StringUtil::BuildStringFormat(LocaliseOr(scale.id), manager->LocalizeDecimal(value, 2));
}

std::string LocaliseNumberSeperators(int value) {
    return engine::FormatNumber(value, "N0", {.group = LocaliseOr("LOC_SEP")});
}

double ConvertTimeFromUnix(double unixMilliseconds) {
    return (engine::kUnixEpoch + TimeSpan::FromSeconds(unixMilliseconds / 1000)).TotalSeconds();
}

}  // namespace game::UtilityMethods
