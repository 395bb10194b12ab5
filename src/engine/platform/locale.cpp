#include "engine/platform/locale.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/text.h"

namespace engine {
namespace {

std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Reads a name like "de_CH.UTF-8@euro".
Locale Parse(const std::string& text) {
    const std::string name = text.substr(0, text.find_first_of(".@"));
    const size_t end = name.find('_');
    return {name.substr(0, end), end == name.npos ? "" : name.substr(end + 1)};
}

}  // namespace

// Doesn't use SDL_GetPreferredLocales, which ignores LC_ALL and LC_MESSAGES and puts LANG before LANGUAGE.
std::vector<Locale> PreferredLocales() {
    std::string own = Setting("LC_ALL");
    if (own.empty()) own = Setting("LC_MESSAGES");
    if (own.empty()) own = Setting("LANG");
    if (own == "C" || own == "POSIX") return {};  // these don't mean that the user has chosen a language
    std::vector<Locale> locales;
    for (const std::string& each : Split(Setting("LANGUAGE") + ":" + own, ':')) {
        const Locale locale = Parse(each);
        const bool is_new = std::ranges::find(locales, locale) == locales.end();
        if (!locale.language.empty() && locale.language != "C" && is_new) locales.push_back(locale);
    }
    return locales;
}

}  // namespace engine
