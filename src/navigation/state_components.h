#pragma once
// Small components that let scenes take part in screen changes: for buttons that lead to a screen, and for objects that
// show on some screens only.

#include "core/base/listeners.h"
#include "engine/scene/reference.h"
#include "engine/ui/camera.h"
#include "navigation/state_handlers.h"

namespace game {

// Lets a button open a screen.
class StateChanger final : public engine::Component {
public:
    State::Type StateQualifiedName = State::Loading();
    std::function<void()> AlternativeBackAction;  // if set, runs instead, for example to close an open hatchery

    void ChangeState();
    void ChangeStateDelay(float delay) { ChangeState(); }

    DESCRIBE(StateChanger, base(engine::Component), fields(StateQualifiedName), method(ChangeState, ChangeStateDelay))
};

// Base of components that are told whenever any screen is entered.
class StateEnterListener : public ListenerHandlerComponent<IStateHandler<State::All>> {};

// Shows its own object on one screen only, or with Inverse on all others.
class StateComponentActivator final : public StateEnterListener {
public:
    State::Type State;
    bool Inverse = false;

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(StateComponentActivator, base(engine::Component), fields(State, Inverse))
};

// Shows its own object on several screens only.
class StatesComponentActivator final : public StateEnterListener {
public:
    std::vector<State::Type> States;

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(StatesComponentActivator, base(engine::Component), fields(States))
};

// Shows other objects on one screen only.
class ObjectStateListener final : public DynamicListenerBase {
public:
    std::vector<engine::Ref<engine::Object>> Objects;

    void OnEnterState() override;
    void OnExitState() override;

    DESCRIBE(ObjectStateListener, base(DynamicListenerBase), fields(Objects))
};

// Shows different objects on each screen. An object that is listed for several screens shows on all of them.
class StateObjectManager final : public StateEnterListener {
public:
    struct StateObjectData {
        State::Type StateName;
        std::vector<engine::Ref<engine::Object>> Objects;

        DESCRIBE(StateObjectData, fields(StateName, Objects))
    };
    std::vector<StateObjectData> Objects;

    const std::vector<engine::Ref<engine::Object>>* GetUIObject(State::Type state) const;  // null if not listed

    void OnEnterState(State::All, State::Type previousState) override;

    DESCRIBE(StateObjectManager, base(engine::Component), fields(Objects))
};

// Cameras that replace the current ones when the screen is entered. Null keeps the current one.
struct StateCameras {
    virtual ~StateCameras() = default;
    engine::Ref<engine::Camera> UICameraOverride, SceneCameraOverride;

    DESCRIBE(StateCameras, optional(UICameraOverride, SceneCameraOverride))
};

// Base of the main component of a screen's content.
//
//   class ShopContent final : public StateContentComponent<IDataObserver<UserData>> {    // sees changes of UserData
//       DESCRIBE(ShopContent, base(engine::Component), base(StateCameras), fields(...))
//   };
template <class... Handlers>
class StateContentComponent : public ListenerHandlerComponent<Handlers...>, public StateCameras {};

}  // namespace game
