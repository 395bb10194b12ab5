#pragma once
// Shows the chest of a battle for a moment when something for it is found on the board.

#include <string>

#include "engine/anim/animator.h"
#include "engine/ui/image.h"

namespace game {

class RewardDrawer final : public engine::Component {
public:
    engine::Ref<engine::Image> BattleChestBase;
    engine::Ref<engine::Animator> DrawerAnimator;
    std::string LoadedChestID;

    engine::Async<void> Initialise(std::string rewardChestID);
    void ShowRewardDrawer(float showTime);  // slides in, and out after so many seconds; once at a time
    void TearDown();

    DESCRIBE(RewardDrawer, base(Component), fields(BattleChestBase, DrawerAnimator))

private:
    engine::Routine Display(float showTime);
    engine::TaskHandle DrawerDisplayRoutine;
};

}  // namespace game
