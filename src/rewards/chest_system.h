#pragma once
// Chests: what they look like, and how they open.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/draw/sprite.h"
#include "rewards/reward_data.h"

namespace game {

class ChestSystem final : public MonoSingleton<ChestSystem> {
public:
    void Initialise() { NOT_BUILT("chests"); }

    engine::Sprite GetChestIcon(const std::string& chestName) const {  // none for an unknown one
        NOT_BUILT("the pictures of chests");
        return {};
    }

    // The named chest lands, and opens. Over when the player has seen what is in it.
    engine::Routine ShowRewards(std::string chest, std::vector<RewardData> rewards) {
        NOT_BUILT("chests");
        co_return;
    }

    DESCRIBE(ChestSystem)
};

}  // namespace game
