/*
 * Wraps the LocalisationManager's lookups for code that needs a plain string, and also copes with
 * a manager that doesn't exist yet.
 */
#include "content/localisation/localise_count.h"

#include "content/localisation/localisation_manager.h"
#include "content/util/time_text.h"
#include "engine/base/log.h"

namespace game {

std::string LocaliseOr(const std::string& id, const std::string& other) {
    const LocalisationManager* texts = LocalisationManager::Instance();
    // An existing but empty translation is returned as it is; `other` replaces only a missing one.
    return texts ? texts->LocaliseTextFromId(id).value_or(other) : other;
}

std::string Localise(const std::string& id) {
    const LocalisationManager* texts = LocalisationManager::Instance();
    if (!texts || id.empty()) return "";
    if (auto text = texts->LocaliseTextFromId(id)) return *text;
    engine::LogWarning("There is no text '" + id + "'");
    return "#" + id + "#";
}

std::string LocaliseForm(const std::string& id, int count) {
    const LocalisationManager* texts = LocalisationManager::Instance();
    const auto text = texts ? texts->LocaliseTextFromId(id, count) : std::nullopt;
    // Without a text, Localise takes over, logs the warning and returns "#id#".
    return text ? *text : Localise(id);
}

std::string WriteCount(int count) {
    return UtilityMethods::LocaliseNumberSeperators(count);
}
std::string WriteAmount(int count) {
    return "x" + WriteCount(count);
}
std::string WriteShortly(int count) {
    // The sign doesn't matter: 9,999 and -9,999 are written in full, 10,000 and -10,000 are
    // abbreviated.
    return std::abs(count) < 10000 ? WriteCount(count) : UtilityMethods::GetLocalisedNumberAbbreviation(count);
}

}  // namespace game
