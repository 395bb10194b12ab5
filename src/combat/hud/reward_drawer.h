#pragma once
// Where the rewards of a battle gather while it is fought.

#include <string>

#include "engine/core/object.h"

namespace game {

class RewardDrawer final : public engine::Component {
public:
    engine::Async<void> Initialise(std::string rewardChestID);
    void TearDown();
    DESCRIBE(RewardDrawer, base(Component))
};

}  // namespace game
