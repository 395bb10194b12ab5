#pragma once
// Chests: what they look like, and how they open.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/draw/sprite.h"

namespace game {

class ChestSystem final : public MonoSingleton<ChestSystem> {
public:
    void Initialise() { NOT_BUILT("chests"); }

    engine::Sprite GetChestIcon(const std::string& chestName) const {  // none for an unknown one
        NOT_BUILT("the pictures of chests");
        return {};
    }

    DESCRIBE(ChestSystem)
};

}  // namespace game
