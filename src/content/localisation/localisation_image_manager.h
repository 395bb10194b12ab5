#pragma once
// Pictures that can differ between languages, by their id: for example the digits on level badges.

#include "content/localisation/language.h"
#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"
#include "engine/draw/sprite.h"

namespace game {

DESCRIBED_ENUM(LocalisationImageMode, Default, WithinMonsterThumbnailsAtlas)  // Default shows nothing

struct LocalisationImageDataEntry {
    LocalisationImageMode Mode = LocalisationImageMode::Default;
    std::string ImageID, BundleID;
    engine::OrderedMap<Language, std::string> AtlasPairs;  // names of sprites

    DESCRIBE(LocalisationImageDataEntry, fields(Mode, ImageID, BundleID, AtlasPairs))
};

class LocalisationImageManager final : public MonoSingleton<LocalisationImageManager> {
public:
    static LocalisationImageManager* Convert() { return Instance(); }

    engine::Sprite LocaliseImageFromId(const std::string& id) const;  // empty for an unknown id

    engine::TaskHandle LoadData() { return Start(Load()); }
    bool IsLoaded = false;
    engine::OrderedMap<std::string, LocalisationImageDataEntry> entries;  // by image id

    DESCRIBE(LocalisationImageManager)

private:
    engine::Routine Load();
};

}  // namespace game
