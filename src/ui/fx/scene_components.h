#pragma once
// Small behaviours that scenes put on their objects.

#include "core/base/listeners.h"
#include "engine/anim/animator.h"
#include "engine/scene/reference.h"
#include "engine/ui/pointer_events.h"
#include "navigation/state_handlers.h"

namespace game {

// Turns to a target and goes after it.
class LookAtFollow final : public engine::Component {
public:
    engine::Ref<engine::Object> mTarget;
    float mSpeed = 10;     // units a second
    float mOffset = 0.1f;  // how close is close enough

    void Update() override;

    DESCRIBE(LookAtFollow, base(engine::Component), fields(mTarget, mSpeed, mOffset))
};

// For scenes that are played on their own: brings the game's systems in beside them, and hands over to those after
// five seconds.
class SceneLoader final : public engine::Component {
public:
    void OnStart() override { Start(Load()); }
    void RestartApp() {}  // for buttons of such scenes; there is nothing to start again

    DESCRIBE(SceneLoader, base(engine::Component), method(RestartApp))

private:
    engine::Routine Load();
};

// Lets clips and buttons pause the animator beside it.
class AnimatorEnabler final : public engine::Component {
public:
    void EnableAnimator() { Switch(true); }
    void DisableAnimator() { Switch(false); }

    DESCRIBE(AnimatorEnabler, base(engine::Component), method(EnableAnimator, DisableAnimator))

private:
    void Switch(bool on);
};

// Sets off "Touch" of the animator beside it when somebody presses the object.
class OnClickPlay final : public engine::Component, public engine::IPressHandler {
public:
    void OnPress(const engine::PointerEventData& event) override;
    void OnRelease(const engine::PointerEventData& event) override {}

    DESCRIBE(OnClickPlay, base(engine::Component))
};

// The sign at the end of the map: it stands still, and shows on the map only.
class ComingSoonAnimController final : public ListenerHandlerComponent<IStateHandler<State::Map>> {
public:
    engine::Ref<engine::Animator> Anims;

    void OnStart() override;
    void OnEnterState(State::Map, State::Type previousState) override { GetObject()->SetActive(true); }
    void OnExitState(State::Map, State::Type nextState) override { GetObject()->SetActive(false); }

    DESCRIBE(ComingSoonAnimController, base(engine::Component), fields(Anims))
};

}  // namespace game
