/*
 * Runs a flight as one coroutine of three animator triggers with WaitFor seconds between them; a
 * missing animator skips its trigger but not the pause.
 */
#include "map/hub/hub_loader.h"

namespace game {

REGISTER(HubLoader)

engine::Routine HubLoader::Fly(std::string camera_trigger) {
    const auto trigger = [](const engine::Ref<engine::Animator>& animator, const std::string& name) {
        if (animator) animator->Trigger(name);
    };
    trigger(TransitionAnim, "PlayTransition");
    co_await engine::Seconds(WaitFor);
    trigger(CameraAnim, camera_trigger);
    co_await engine::Seconds(WaitFor);
    trigger(TransitionAnim, "EndTransition");
}

}  // namespace game
