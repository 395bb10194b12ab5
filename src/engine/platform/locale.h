#pragma once
// Which languages this machine's user reads: LANGUAGE is a list of them, and stands before LC_ALL, LC_MESSAGES and LANG,
// of which the first one counts.

#include <string>
#include <vector>

namespace engine {

struct Locale {
    std::string language, country;  // "de", "CH"; the country can be empty
    bool operator==(const Locale&) const = default;
};
std::vector<Locale> PreferredLocales();  // the dearest first; none where nobody has said so

}  // namespace engine
