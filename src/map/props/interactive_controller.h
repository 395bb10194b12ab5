#pragma once
// Things on the map that respond to taps. They only play an animation, or lead the camera to a side path, where an
// event can wait until the thing has played its animation.

#include "engine/anim/animator.h"
#include "engine/ui/gesture.h"
#include "engine/view/renderer.h"

namespace game {

class MapCameraController;
class PathController;
class PathManager;

class InteractiveController final : public engine::Component {
public:
    enum class InteractiveState { Undeployed, Deploying, Deployed, DeployedRepeat };

    engine::Ref<engine::Animator> m_Animator;
    std::vector<engine::Ref<engine::Renderer>> Meshes;  // they flash when the thing is tapped
    int PathIndex = 0;
    int LinkedEventID = 0;       // index of the event on path PathIndex that waits for the animation
    bool AnimationOnly = false;  // a tap only plays its animation
    bool touchable = true;
    InteractiveState CurrentState = InteractiveState::Undeployed;

    void InteractiveTouched();
    void SetState(InteractiveState state);
    void InteractiveDeployed();  // called by its animation
    void Reset();
    engine::Routine Flash(float endStrength, float endPower);
    void SetMaterialProperties(float strength, float power);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

    static const engine::Expects<InteractiveController> expects;
    DESCRIBE(InteractiveController, base(engine::Component),
             fields(m_Animator, PathIndex, LinkedEventID, AnimationOnly, touchable), optional(Meshes),
             method(InteractiveTouched, InteractiveDeployed, Reset))

private:
    void GoOrReturn();

    engine::Ref<game::PathManager> PathManager;
    engine::Ref<game::PathController> PathController;
    engine::Ref<MapCameraController> CameraController;
    std::unique_ptr<engine::TapGesture> touch_;
};

}  // namespace game
