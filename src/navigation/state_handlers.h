#pragma once
// Interfaces for systems and screens that take part in screen changes. It is enough to name them in the base list of a
// listener (see core/base/listeners.h).
//
//   class Shop final
//       : public ListenerHandlerSingleton<Shop, IStateHandler<State::Shop>, IStateDataHandler<State::Shop>> {
//       Routine LoadStateData() override;                                // the screen is still covered
//       void OnEnterState(State::Shop, State::Type previousState) override;
//       void OnExitState(State::Shop, State::Type nextState) override;
//       Routine UnloadStateData() override;
//   };

#include "content/types/state_type.h"
#include "engine/core/object.h"

namespace game {
namespace state {

// Registers an interface for state S in the lists of StateManager.
template <class S, class Handler>
class Of : public Handler {
public:
    static void Register(Of* handler) { Handler::Register(S(), handler); }
    static void Remove(Of* handler) { Handler::Remove(S(), handler); }
};

}  // namespace state

class IHandlerBaseStates {
public:
    virtual ~IHandlerBaseStates() = default;
    virtual int Priority() const = 0;
    virtual void Enter(State::Type previousState) = 0;
    virtual void Exit(State::Type nextState) = 0;

    static void Register(State::Type state, IHandlerBaseStates* handler);
    static void Remove(State::Type state, IHandlerBaseStates* handler);
};

// Is told when state S is entered and left; with State::All, when any state is. Listeners of State::All are called
// first, then those of the state, each group in the order of priority, highest first. They can't start another change.
//
// A class that listens to several states implements these functions for each one. The first parameter says for which.
template <class S>
class IStateHandler : public state::Of<S, IHandlerBaseStates> {
public:
    virtual int StateListenerPriority(S) const { return 0; }
    // Called when everything is loaded. CurrentState() is already the new state.
    virtual void OnEnterState(S, State::Type previousState) {}
    // Called before anything is unloaded. CurrentState() is still the old state.
    virtual void OnExitState(S, State::Type nextState) {}

private:
    int Priority() const final { return StateListenerPriority(S()); }
    void Enter(State::Type previousState) final { OnEnterState(S(), previousState); }
    void Exit(State::Type nextState) final { OnExitState(S(), nextState); }
};

// Loads and unloads what state S needs. The change waits for both. Handlers of the same state run one after the other.
class IBaseStateDataHandler {
public:
    virtual ~IBaseStateDataHandler() = default;
    virtual engine::Routine LoadStateData() = 0;
    virtual engine::Routine UnloadStateData() = 0;  // only called if the state has been loaded

    static void Register(State::Type state, IBaseStateDataHandler* handler);
    static void Remove(State::Type state, IBaseStateDataHandler* handler);
};
template <class S>
class IStateDataHandler : public state::Of<S, IBaseStateDataHandler> {};

// Runs after the content of major state S has been loaded or unloaded. The change of screens waits for it.
class IBaseMajorStateTransitionHandler {
public:
    virtual ~IBaseMajorStateTransitionHandler() = default;
    virtual engine::Routine PostLoadMajorStateData() = 0;
    virtual engine::Routine PostUnloadMajorStateData() = 0;

    static void Register(State::Type state, IBaseMajorStateTransitionHandler* handler);
    static void Remove(State::Type state, IBaseMajorStateTransitionHandler* handler);
};
template <std::derived_from<State::IMajorState> S>
class IMajorStateTransitionHandler : public state::Of<S, IBaseMajorStateTransitionHandler> {};

// Decides whether state S reloads when it is entered while its content is still loaded. Each state has one handler: the
// last one that was registered.
class IBaseStateReloadHandler {
public:
    virtual ~IBaseStateReloadHandler() = default;
    virtual bool ShouldReload() = 0;
    virtual engine::Routine Reload() = 0;

    static void Register(State::Type state, IBaseStateReloadHandler* handler);
    static void Remove(State::Type state, IBaseStateReloadHandler* handler);
};
template <class S>
class IStateReloadHandler : public state::Of<S, IBaseStateReloadHandler> {};

// Base of components that listen to a single state. The scene sets which one.
class DynamicListenerBase : public engine::Component {
public:
    State::Type TypeName = State::Loading();

    virtual void OnEnterState() = 0;
    virtual void OnExitState() = 0;

    void OnStart() override;
    void OnDestroy() override;

private:
    State::Type registered_;

    DESCRIBE(DynamicListenerBase, base(engine::Component), fields(TypeName))
};

}  // namespace game
