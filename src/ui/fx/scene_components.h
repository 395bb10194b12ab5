#pragma once
// Small components for objects in scenes.

#include "core/base/listeners.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/pointer_events.h"
#include "engine/view/renderer.h"
#include "navigation/state_handlers.h"

namespace game {

// Turns towards a target and follows it.
class LookAtFollow final : public engine::Component {
public:
    engine::Ref<engine::Object> mTarget;
    float mSpeed = 10;     // units a second
    float mOffset = 0.1f;  // units; stops at this distance from the target

    void Update() override;

    DESCRIBE(LookAtFollow, base(engine::Component), fields(mTarget, mSpeed, mOffset))
};

// For scenes that are started on their own: also loads the scene "Root", which has the game's systems, and makes "Root"
// the active scene after five seconds.
class SceneLoader final : public engine::Component {
public:
    void OnStart() override { Start(Load()); }
    void RestartApp() {}  // for buttons; does nothing, as a scene started on its own has no Kernel to restart the game

    DESCRIBE(SceneLoader, base(engine::Component), method(RestartApp))

private:
    engine::Routine Load();
};

// Makes the sprite of a moving panel seem to lie far behind it. The sprite is centred while the panel is at the focal
// position.
class PanelParallaxController final : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> PanelRenderer;
    engine::Ref<engine::Object> FocalPositionTransform;

    void OnEnable() override;

    DESCRIBE(PanelParallaxController, base(engine::Component), fields(PanelRenderer, FocalPositionTransform))
};

// Lets animation clips and buttons pause the animator on the same object.
class AnimatorEnabler final : public engine::Component {
public:
    void EnableAnimator() { Switch(true); }
    void DisableAnimator() { Switch(false); }

    DESCRIBE(AnimatorEnabler, base(engine::Component), method(EnableAnimator, DisableAnimator))

private:
    void Switch(bool on);
};

// Triggers "Touch" on the object's animator when the player presses the object.
class OnClickPlay final : public engine::Component, public engine::IPressHandler {
public:
    void OnPress(const engine::PointerEventData& event) override;
    void OnRelease(const engine::PointerEventData& event) override {}

    DESCRIBE(OnClickPlay, base(engine::Component))
};

// A "coming soon" sign for the end of the map. Its animation is stopped, and it shows only on the map.
class ComingSoonAnimController final : public ListenerHandlerComponent<IStateHandler<State::Map>> {
public:
    engine::Ref<engine::Animator> Anims;

    void OnStart() override;
    void OnEnterState(State::Map, State::Type previousState) override { GetObject()->SetActive(true); }
    void OnExitState(State::Map, State::Type nextState) override { GetObject()->SetActive(false); }

    DESCRIBE(ComingSoonAnimController, base(engine::Component), fields(Anims))
};

}  // namespace game
