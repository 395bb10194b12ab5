#pragma once
// The two bases of everything that listens. What a class listens to is written once, in its base list; it is
// registered when the component wakes and removed when it is destroyed, in the order of the list.
//
//   class UserSelection final : public ListenerHandlerSingleton<UserSelection,
//           IMessageHandler<MUserSelection, MsgSender::Server>, IStateHandler<State::UserSelect>> { ... };
//
// A handler interface is any class with `static void Register(H*)` and `static void Remove(H*)`: messages
// (dispatcher.h), screen states (navigation), rewards (data/layer) and combat modifiers (combat). Name the families in
// this order. Extend OnAwake and OnSingletonDestroy, or OnListenerAwake and OnListenerDestroy; the registration
// itself can't be skipped.

#include "core/base/singleton.h"

namespace game {

template <class T, class... Handlers>
class ListenerHandlerSingleton : public MonoSingleton<T>, public Handlers... {
protected:
    virtual void OnAwake() {}

    void Awake() final {
        // Reading the instance also names its object and enters it in the registry. A duplicate hears nothing.
        const T* instance = MonoSingleton<T>::Instance();
        if (instance == this)
            (Handlers::Register(this), ...);
        else if (instance)
            this->ReportSeveral(*this->GetObject());
        OnAwake();
    }

    // The instance is forgotten before its handlers go: who reads it meanwhile must not get a dying one.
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
