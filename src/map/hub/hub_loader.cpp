#include "map/hub/hub_loader.h"

namespace game {

REGISTER(HubLoader)

engine::Routine HubLoader::Fly(std::string way) {
    const auto tell = [](const engine::Ref<engine::Animator>& animator, const std::string& trigger) {
        if (animator) animator->Trigger(trigger);
    };
    tell(TransitionAnim, "PlayTransition");
    co_await engine::Seconds(WaitFor);
    tell(CameraAnim, way);
    co_await engine::Seconds(WaitFor);
    tell(TransitionAnim, "EndTransition");
}

}  // namespace game
