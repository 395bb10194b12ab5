#pragma once
// The usual curtain over a change of screens. Battles in the arena begin with another one, ArenaScreenTransition.

#include "core/base/singleton.h"
#include "core/curtain.h"
#include "engine/ui/canvas.h"
#include "navigation/transition_mask_controller.h"

namespace game {

class ScreenTransition final : public MonoSingleton<ScreenTransition>, public Curtain {
public:
    // Draws the curtain with another camera until ResetCamera is called.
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
    // Pictures on the curtain that show only after, or only before the player has chosen their first creature.
    std::vector<engine::Ref<engine::Object>> AfterStarterMonster, BeforeStarterMonster;

    engine::Ref<engine::Camera> DefaultCamera;
    float DefaultPlaneDistance = 0;

    DESCRIBE(ScreenTransition, base(engine::Component), base(Curtain),
             fields(MaskController, BaseCanvas, AfterStarterMonster, BeforeStarterMonster))
};

// Marks a button that leads to another screen. When it lies over the puzzle board, the board ignores touches on it.
class TransitionButton final : public engine::Component {
    DESCRIBE(TransitionButton, base(engine::Component))
};

}  // namespace game
