#include "combat/hud/reward_drawer.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(RewardDrawer)

engine::Async<void> RewardDrawer::Initialise(std::string rewardChestID) {
    NOT_BUILT("battles");
    return engine::Arrived();
}

void RewardDrawer::TearDown() {
    NOT_BUILT("battles");
}

}  // namespace game
