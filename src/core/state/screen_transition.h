#pragma once
// The curtain between two screens. While it is down, nothing can be touched and everything behind it may change.
//
//   co_await ScreenTransition::Instance()->StartIntro();     // the screen is covered now
//   ...
//   co_await ScreenTransition::Instance()->StartOutro();

#include "core/base/singleton.h"
#include "core/state/transition_mask_controller.h"
#include "engine/anim/animator.h"
#include "engine/core/event.h"
#include "engine/ui/canvas.h"

namespace game {

class ScreenTransition final : public MonoSingleton<ScreenTransition> {
public:
    engine::Routine StartIntro();  // over at once while a transition is under way
    engine::Routine StartOutro();
    bool IsTransitionActive() const { return is_active_; }  // from the begin of the intro to the end of the outro
    bool Intro() const { return intro_; }
    bool Outro() const { return outro_; }

    engine::Event<> ScreenIntroBeginEvent, ScreenIntroCompleteEvent, ScreenOutroCompleteEvent;

    // Draws it with another camera for a while.
    void SetCamera(engine::Ref<engine::Camera> camera, float planeDistance);
    void ResetCamera();

    // ---- Called by the animation ----
    void ScreenIntroComplete();
    void ScreenOutroComplete();

    void Awake() override;

private:
    void ShowStarterPictures();

    engine::Ref<engine::Animator> AnimatorComponent;
    engine::Ref<TransitionMaskController> MaskController;
    engine::Ref<engine::Canvas> BaseCanvas;
    // What is shown once the player has chosen his first creature, and what until then.
    std::vector<engine::Ref<engine::Object>> AfterStarterMonster, BeforeStarterMonster;

    engine::Ref<engine::Camera> DefaultCamera;
    float DefaultPlaneDistance = 0;
    bool is_active_ = false, intro_ = false, outro_ = false;

    void OnSingletonDestroy() override;

    DESCRIBE(ScreenTransition, base(engine::Component),
             fields(AnimatorComponent, MaskController, BaseCanvas, AfterStarterMonster, BeforeStarterMonster),
             method(ScreenIntroComplete, ScreenOutroComplete))
};

// Marks the buttons that lead to another screen. The puzzle board leaves a touch on them to the button.
class TransitionButton final : public engine::Component {
    DESCRIBE(TransitionButton, base(engine::Component))
};

}  // namespace game
