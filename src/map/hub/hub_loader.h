#pragma once
// Flies from the map into the town or back, in a scene that shows both: the picture is covered, the camera moves, and
// the picture is uncovered again. Doesn't change to another screen of the game.

#include "engine/anim/animator.h"
#include "engine/scene/reference.h"

namespace game {

class HubLoader final : public engine::Component {
public:
    engine::Ref<engine::Animator> TransitionAnim, CameraAnim;
    float WaitFor = 1;  // seconds for each step

    void GoToHub() { Start(Fly("in")); }
    void GoToMap() { Start(Fly("out")); }

    DESCRIBE(HubLoader, base(engine::Component), fields(TransitionAnim, CameraAnim, WaitFor), method(GoToHub, GoToMap))

private:
    engine::Routine Fly(std::string camera_trigger);
};

}  // namespace game
