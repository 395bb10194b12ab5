#pragma once
// Two base classes for systems and components that listen for as long as they live. A class names what it listens to
// once, in its list of bases. These handlers are registered when the component awakes, and removed when it is
// destroyed, in the order of the list.
//
//   class UserSelection final : public ListenerHandlerSingleton<UserSelection,
//           IMessageHandler<MUserSelection, MsgSender::Server>, IStateHandler<State::UserSelect>> { ... };
//
// A handler interface is any class with `static void Register(H*)` and `static void Remove(H*)`. There are handlers for
// messages (dispatcher.h), screen states (navigation), rewards (data/layer), combat modifiers (combat) and changes of
// records (core/record); name them in this order. Instead of Awake and OnDestroy, override OnAwake and
// OnSingletonDestroy, or OnListenerAwake and OnListenerDestroy. OnSingletonDestroy must call the base class.

#include "core/base/singleton.h"

namespace game {

template <class T, class... Handlers>
class ListenerHandlerSingleton : public MonoSingleton<T>, public Handlers... {
protected:
    virtual void OnAwake() {}

    void Awake() final {
        // Instance() also names the object and enters it in the registry. A duplicate's handlers aren't registered.
        const T* instance = MonoSingleton<T>::Instance();
        if (instance == this)
            (Handlers::Register(this), ...);
        else if (instance)
            this->ReportSeveral(*this->GetObject());
        OnAwake();
    }

    void OnSingletonDestroy() override {
        MonoSingleton<T>::OnSingletonDestroy();
        (Handlers::Remove(this), ...);
    }
};

template <class... Handlers>
class ListenerHandlerComponent : public engine::Component, public Handlers... {
protected:
    virtual void OnListenerAwake() {}
    virtual void OnListenerDestroy() {}

    void Awake() final {
        (Handlers::Register(this), ...);
        OnListenerAwake();
    }
    void OnDestroy() final {
        (Handlers::Remove(this), ...);
        OnListenerDestroy();
    }
};

}  // namespace game
