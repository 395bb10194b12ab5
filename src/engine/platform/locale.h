#pragma once
// The languages that this machine's user has set: first the list in LANGUAGE, then the first of LC_ALL, LC_MESSAGES and
// LANG that is set. If that one is "C" or "POSIX", the user has chosen no language, and LANGUAGE is ignored, too.

#include <string>
#include <vector>

namespace engine {

struct Locale {
    std::string language, country;  // "de", "CH"; the country can be empty
    bool operator==(const Locale&) const = default;
};
std::vector<Locale> PreferredLocales();  // the preferred one first; may be empty

}  // namespace engine
