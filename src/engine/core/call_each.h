#pragma once
// Calls all components of the loaded scenes, for events that concern the whole program. An exception in one of them is
// logged and doesn't keep the others from being called: otherwise the program might not end properly.

#include "engine/core/event.h"
#include "engine/core/object.h"

namespace engine::objects {

template <class Call>
void CallEach(Call call) {
    Tell([&](Component& component) {
        try {
            call(component);
        } catch (...) {
            event::LogFailure();
        }
    });
}

}  // namespace engine::objects
