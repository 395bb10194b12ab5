/*
 * Ignores the id: NOT_BUILT is told of the table, and the return value is an empty sprite.
 */
#include "content/localisation_image_manager.h"

#include "engine/base/not_built.h"

namespace game {

engine::Sprite LocalisationImageManager::LocaliseImageFromId(const std::string&) const {
    NOT_BUILT("the table of localised images");
    return {};
}

}  // namespace game
