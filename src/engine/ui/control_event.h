#pragma once
// An event of a control. Raise() first makes the calls that the scene file binds to the event, then calls the listeners
// that code has added, in the order in which they were added. A bound call without an argument gets the new value:
// "changed": "Options.SetVolume" calls SetVolume(0.6f).

#include "engine/core/event.h"
#include "engine/scene/bound_call.h"

namespace engine {

template <class... Args>
class ControlEvent {
public:
    template <class... Handler>
    void Add(Handler... handler) {
        listeners_.Add(handler...);
    }
    template <class... Handler>
    void Remove(Handler... handler) {
        listeners_.Remove(handler...);
    }
    void RemoveAll() { listeners_.Clear(); }  // keeps the calls that the scene file binds

    void Raise(Args... args) const {
        const Event<Args...> listeners = listeners_;  // a copy: bound calls may add and remove listeners
        bound_.Call(ValueOf(args...));
        listeners.Raise(args...);
    }

private:
    friend struct Codec<ControlEvent>;
    static Argument ValueOf() { return {}; }
    template <class T>
    static Argument ValueOf(const T& value) {
        if constexpr (std::is_constructible_v<Argument, T>)
            return value;
        else
            return {};
    }

    BoundCalls bound_;
    Event<Args...> listeners_;
};

// In scene files the event is the list of its bound calls.
template <class... Args>
struct Codec<ControlEvent<Args...>> {
    static void Read(ControlEvent<Args...>& event, Reader& in) { Codec<BoundCalls>::Read(event.bound_, in); }
    static void Write(const ControlEvent<Args...>& event, Writer& out) { Codec<BoundCalls>::Write(event.bound_, out); }
    static void Copy(ControlEvent<Args...>& to, const ControlEvent<Args...>& from, Resolver& copying) {
        Codec<BoundCalls>::Copy(to.bound_, from.bound_, copying);
    }
};

}  // namespace engine
