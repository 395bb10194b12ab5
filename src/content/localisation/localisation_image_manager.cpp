/*
 * Reads the table of pictures once, then answers each lookup from memory with the sprite for the
 * current language.
 */
#include "content/localisation/localisation_image_manager.h"

#include "content/localisation/localisation_manager.h"
#include "content/tables/binary_table_file.h"
#include "engine/scene/atlas.h"

namespace game {

SYSTEM(LocalisationImageManager)

engine::Sprite LocalisationImageManager::LocaliseImageFromId(const std::string& id) const {
    const LocalisationImageDataEntry* entry = entries.Find(id);
    // Other modes give an empty sprite, like an unknown id.
    if (!entry || entry->Mode != LocalisationImageMode::WithinMonsterThumbnailsAtlas) return {};
    const std::string* sprite = entry->AtlasPairs.Find(LocalisationManager::Instance()->CurrentLanguage);
    return sprite ? engine::FindSprite("monster_thumbnails_atlas/" + *sprite) : engine::Sprite();
}

engine::Routine LocalisationImageManager::Load() {
    using Entries = engine::OrderedMap<std::string, LocalisationImageDataEntry>;
    if (const auto found = co_await ReadTableFileAs<Entries>("client/LocalisationImage.bde.encrypted"))
        entries = *found;
    // Set even if the table couldn't be read. The entries then stay as they were.
    IsLoaded = true;
}

}  // namespace game
