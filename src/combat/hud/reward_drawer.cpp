/*
 * Sets the chest's picture for a battle and runs the drawer's way in and out as one routine, whose
 * handle keeps a second from starting.
 */
#include "combat/hud/reward_drawer.h"

#include "engine/scene/reference.h"
#include "rewards/chests/chest_system.h"

namespace game {

REGISTER(RewardDrawer)

engine::Async<void> RewardDrawer::Initialise(std::string rewardChestID) {
    // Without a chest the whole object is switched off.
    GetObject()->SetActive(!rewardChestID.empty());
    LoadedChestID = rewardChestID;
    if (BattleChestBase && !rewardChestID.empty())
        BattleChestBase->SetSprite(ChestSystem::Instance()->GetChestIcon(rewardChestID));
    return engine::CompletedAsync();
}

void RewardDrawer::ShowRewardDrawer(float showTime) {
    // A call during a display is dropped; it doesn't lengthen the time.
    if (!DrawerDisplayRoutine) DrawerDisplayRoutine = Start(Display(showTime));
}

engine::Routine RewardDrawer::Display(float showTime) {
    if (DrawerAnimator) DrawerAnimator->Trigger("On");
    co_await engine::Seconds(showTime);
    if (DrawerAnimator) DrawerAnimator->Trigger("Off");
}

void RewardDrawer::TearDown() {
    if (BattleChestBase) BattleChestBase->SetSprite({});
    LoadedChestID.clear();
}

}  // namespace game
