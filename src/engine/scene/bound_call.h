#pragma once
// A call that a file binds to an event: the name of a described method of a component, and an argument.
//
//   "Button": { "clicked": "Panel.Close" }                    // see reference.h for how objects are named
//   "Button": { "clicked": ["Show(gold)", { "target": "/Sounds", "call": "Play", "with": "tap" }] }
//
// A short form without a target, like "Show(gold)", calls a method of the object itself.

#include "engine/data/describe.h"
#include "engine/scene/reference.h"

namespace engine {

struct BoundCall {
    Ref<Object> target;  // the first of its components that has the method is called
    std::string call;
    Argument with;

    void Call(const Argument& value = {}) const;  // `value` is used if the file gives no argument

    DESCRIBE(BoundCall, optional(target), fields(call, with))
};

template <>
struct Codec<BoundCall> {
    static void Read(BoundCall& call, Reader& in);
    static void Write(const BoundCall& call, Writer& out);
    static void Copy(BoundCall& to, const BoundCall& from, Resolver& copying);
};

// All calls of one event, in order. In files, they are a list or a single call.
class BoundCalls {
public:
    void Call(const Argument& value) const;

private:
    friend struct Codec<BoundCalls>;
    std::shared_ptr<const std::vector<BoundCall>> calls_;
};

template <>
struct Codec<BoundCalls> {
    static void Read(BoundCalls& calls, Reader& in);
    static void Write(const BoundCalls& calls, Writer& out);
    static void Copy(BoundCalls& to, const BoundCalls& from, Resolver& copying);
};

}  // namespace engine
