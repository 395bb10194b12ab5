#pragma once
// Small components by which scenes take part in screen changes: buttons that lead somewhere, and objects that show on
// some screens only.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/camera.h"
#include "navigation/state_handlers.h"

namespace game {

// For buttons: goes to a screen.
class StateChanger final : public engine::Component {
public:
    State::Type StateQualifiedName = State::Loading();
    std::function<void()> AlternativeBackAction;  // a screen's own way back, while it is open

    void ChangeState();
    void ChangeStateDelay(float delay) { ChangeState(); }

    DESCRIBE(StateChanger, base(engine::Component), fields(StateQualifiedName), method(ChangeState, ChangeStateDelay))
};

// Base of what hears every screen, and only cares for the one that is entered.
class StateEnterListener : public ListenerHandlerComponent<IStateHandler<State::All>> {};

// Its object shows on one screen only; inverse: on all others.
class StateComponentActivator final : public StateEnterListener {
public:
    State::Type State;
    bool Inverse = false;

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(StateComponentActivator, base(engine::Component), fields(State, Inverse))
};

// Its object shows on several screens.
class StatesComponentActivator final : public StateEnterListener {
public:
    std::vector<State::Type> States;

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(StatesComponentActivator, base(engine::Component), fields(States))
};

// Other objects show on one screen only.
class ObjectStateListener final : public DynamicListenerBase {
public:
    std::vector<engine::Ref<engine::Object>> Objects;

    void OnEnterState() override;
    void OnExitState() override;

    DESCRIBE(ObjectStateListener, base(DynamicListenerBase), fields(Objects))
};

// Which objects show on which screen. One that is listed for several shows on each of them.
class StateObjectManager final : public StateEnterListener {
public:
    struct StateObjectData {
        State::Type StateName;
        std::vector<engine::Ref<engine::Object>> Objects;

        DESCRIBE(StateObjectData, fields(StateName, Objects))
    };
    std::vector<StateObjectData> Objects;

    const std::vector<engine::Ref<engine::Object>>* GetUIObject(State::Type state) const;  // null when it isn't listed

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(StateObjectManager, base(engine::Component), fields(Objects))
};

// What a screen's content may take over when the screen is entered; nothing where they aren't set.
struct StateCameras {
    virtual ~StateCameras() = default;
    engine::Ref<engine::Camera> UICameraOverride, SceneCameraOverride;

    DESCRIBE(StateCameras, fields(UICameraOverride, SceneCameraOverride))
};

// Base of the component on top of every screen's content.
//
//   class ShopContent final : public StateContentComponent<IDataObserver<UserData>> {    // hears the player's record
//       DESCRIBE(ShopContent, base(engine::Component), base(StateCameras), fields(...))
//   };
template <class... Handlers>
class StateContentComponent : public ListenerHandlerComponent<Handlers...>, public StateCameras {};

}  // namespace game
