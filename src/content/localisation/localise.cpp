#include "content/localisation/localise.h"

#include "content/localisation/localisation_manager.h"
#include "engine/base/log.h"

namespace game {

std::string LocaliseOr(const std::string& id, const std::string& other) {
    const LocalisationManager* texts = LocalisationManager::Instance();
    return texts ? texts->LocaliseTextFromId(id).value_or(other) : other;
}

std::string Localise(const std::string& id) {
    const LocalisationManager* texts = LocalisationManager::Instance();
    if (!texts || id.empty()) return "";
    if (auto text = texts->LocaliseTextFromId(id)) return *text;
    engine::LogWarning("There is no text '" + id + "'");
    return "#" + id + "#";
}

}  // namespace game
