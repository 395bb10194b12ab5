#pragma once
// What the game's systems and screens implement to take part in screen changes. Naming an interface in the base list
// of a listener is enough (see core/base/listeners.h).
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

// How an interface of state S gets into the lists of the StateManager.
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

// Hears that state S is entered and left; with State::All, that any state is. The listeners of State::All are told
// first, then those of the state; among them the higher priority first. None of them can start another change.
//
// A class that listens to several states has these operations for each: the tag tells them apart.
template <class S>
class IStateHandler : public state::Of<S, IHandlerBaseStates> {
public:
    virtual int StateListenerPriority(S) const { return 0; }
    // Everything is loaded, and CurrentState is the new one already.
    virtual void OnEnterState(S, State::Type previousState) {}
    // Everything is still as it was.
    virtual void OnExitState(S, State::Type nextState) {}

private:
    int Priority() const final { return StateListenerPriority(S()); }
    void Enter(State::Type previousState) final { OnEnterState(S(), previousState); }
    void Exit(State::Type nextState) final { OnExitState(S(), nextState); }
};

// Loads and releases what state S needs. The change waits for both; handlers of one state run one after the other.
class IBaseStateDataHandler {
public:
    virtual ~IBaseStateDataHandler() = default;
    virtual engine::Routine LoadStateData() = 0;
    virtual engine::Routine UnloadStateData() = 0;  // only after a load

    static void Register(State::Type state, IBaseStateDataHandler* handler);
    static void Remove(State::Type state, IBaseStateDataHandler* handler);
};
template <class S>
class IStateDataHandler : public state::Of<S, IBaseStateDataHandler> {};

// Runs when the content of major state S has been loaded or unloaded. The change waits for it.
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

// Asked when S is entered while its content is loaded already. One for each state: the last one registered.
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

// For components that listen to one state which their scene names.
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
