#pragma once
// What a control reports: first to the calls that the scene file binds to it, then to the listeners of the program, in
// the order in which they were added.

#include "engine/core/event.h"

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
    void RemoveAll() { listeners_.Clear(); }  // bound calls stay

    void Raise(Args... args) const { listeners_.Raise(args...); }

private:
    Event<Args...> listeners_;
};

}  // namespace engine
