// The names that texts leave open.

#include "content/localisation/localisation_manager.h"

namespace game {

std::string LocalisationManager::ParseDynamicTag(std::string_view input) const {
    return std::string(input);
}

std::string LocalisationManager::GetDynamicString(std::string_view token) const {
    return std::string(token);
}

}  // namespace game
