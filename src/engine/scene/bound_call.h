#pragma once
// A call that a file binds to an event: a described method of a component, by name, with an argument.
//
//   "Button": { "clicked": "Panel.Close" }                    // see reference.h for how objects are named
//   "Button": { "clicked": ["Show(gold)", { "target": "/Sounds", "call": "Play", "with": "tap" }] }
//
// The short form of the first call has no target: it goes to the object itself.

#include "engine/data/describe.h"
#include "engine/scene/reference.h"

namespace engine {

struct BoundCall {
    Ref<Object> target;  // any of its components that knows the method
    std::string call;
    Argument with;

    void Call(const Argument& value = {}) const;  // `value` is the argument where the file gives none

    DESCRIBE(BoundCall, fields(target, call, with))
};

template <>
struct Codec<BoundCall> {
    static void Read(BoundCall& call, Reader& in);
    static void Write(const BoundCall& call, Writer& out) { TypeOf<BoundCall>().Write(&call, out); }
    static void Copy(BoundCall& to, const BoundCall& from, Resolver& copying) {
        TypeOf<BoundCall>().Copy(&to, &from, copying);
    }
};

}  // namespace engine
