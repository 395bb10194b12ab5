#pragma once
// Briefly shows the chest of a battle when currency from the board flies there.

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
    void ShowRewardDrawer(float showTime);  // slides in for `showTime` seconds, unless it is already visible
    void TearDown();

    DESCRIBE(RewardDrawer, base(Component), fields(BattleChestBase, DrawerAnimator))

private:
    engine::Routine Display(float showTime);
    engine::TaskHandle DrawerDisplayRoutine;
};

}  // namespace game
