#pragma once
// The curtain between two screens.

#include "core/base/singleton.h"
#include "core/curtain.h"
#include "engine/ui/canvas.h"
#include "navigation/transition_mask_controller.h"

namespace game {

class ScreenTransition final : public MonoSingleton<ScreenTransition>, public Curtain {
public:
    // Draws it with another camera for a while.
    void SetCamera(engine::Ref<engine::Camera> camera, float planeDistance);
    void ResetCamera();

    void Awake() override;

private:
    void ShowPictures() override;
    void OnIntro() override;
    void OnOutro() override;
    void OnSingletonDestroy() override;

    engine::Ref<TransitionMaskController> MaskController;
    engine::Ref<engine::Canvas> BaseCanvas;
    // What is shown once the player has chosen his first creature, and what until then.
    std::vector<engine::Ref<engine::Object>> AfterStarterMonster, BeforeStarterMonster;

    engine::Ref<engine::Camera> DefaultCamera;
    float DefaultPlaneDistance = 0;

    DESCRIBE(ScreenTransition, base(engine::Component), base(Curtain),
             fields(MaskController, BaseCanvas, AfterStarterMonster, BeforeStarterMonster))
};

// Marks the buttons that lead to another screen. The puzzle board leaves a touch on them to the button.
class TransitionButton final : public engine::Component {
    DESCRIBE(TransitionButton, base(engine::Component))
};

}  // namespace game
