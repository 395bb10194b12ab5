#pragma once
// A call that a scene file binds to an event: a described method of a component, by name, with an argument.
//
//   "Button": { "clicked": [{ "target": "Panel", "call": "Close" }, { "target": "/Sounds", "call": "Play", "with":
//   "Tap" }] }

#include "engine/data/describe.h"
#include "engine/scene/reference.h"

namespace engine {

struct BoundCall {
    Ref<Object> target;  // any of its components that knows the method
    std::string call;
    Argument with;

    void Call() const;

    DESCRIBE(BoundCall, fields(target, call, with))
};

}  // namespace engine
