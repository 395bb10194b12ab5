#pragma once
// Pictures that differ from language to language, by their id: the digits on level badges, for one.

#include <string>

#include "core/base/singleton.h"
#include "engine/draw/sprite.h"

namespace game {

class LocalisationImageManager final : public MonoSingleton<LocalisationImageManager> {
public:
    DESCRIBE(LocalisationImageManager)
    static LocalisationImageManager* Convert() { return Instance(); }

    engine::Sprite LocaliseImageFromId(const std::string& id) const;  // none for an unknown id
};

}  // namespace game
