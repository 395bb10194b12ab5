#pragma once
// Tells every component of the loaded scenes that something has happened to the whole program. Whoever fails at that
// ends only his own work: the others still hear it, and the program ends as it should.

#include "engine/core/event.h"
#include "engine/core/object.h"

namespace engine::objects {

template <class Call>
void TellEach(Call call) {
    Tell([&](Component& component) {
        try {
            call(component);
        } catch (...) {
            event::LogFailure();
        }
    });
}

}  // namespace engine::objects
