/*
 * Reads the calls that files bind to events, and makes them when the event happens.
 * Codec<BoundCall> accepts a short text or an object with fields, and checks at once that the
 * target has the method. Call() then looks the method up by name among the target's components
 * each time. BoundCalls shares a constant list: reading and copying replace the pointer and leave
 * the old list as it is.
 */
#include "engine/scene/bound_call.h"

#include <algorithm>

#include "engine/base/log.h"

namespace engine {

void BoundCall::Call(const Argument& value) const {
    if (!target) return;  // not an error: nearly every reference in a scene may be empty
    // An argument from the file wins over the event's value: "Show(gold)" passes "gold" whatever
    // the event sends.
    const Argument argument = std::holds_alternative<std::monostate>(with) ? value : with;
    for (const auto& component : target->Components())
        if (CallMethod(*component, call, argument)) return;
    LogError("No component of '" + target->Path() + "' has a method '" + call + "'");
}

namespace {

// Asks the type descriptions and calls nothing. A component without a description counts as one
// without methods.
bool HasMethod(const Object& object, std::string_view method) {
    return std::ranges::any_of(object.Components(), [&](const auto& component) {
        const TypeInfo* type = TypeOfComponent(*component);
        return type && type->FindMethod(method);
    });
}

void ReadShort(BoundCall& call, Reader& in) {
    // "Panel/Shop.Show(gold)"
    std::string_view text = in.Text();
    call = {};
    // The brackets are cut off before the search for the dot, so the one in "Show(1.5)" doesn't
    // split the text. The argument is a text even if it looks like a number, and "Show()" passes
    // an empty text, not the event's value.
    if (const size_t open = text.find('('); open != text.npos) {
        if (!text.ends_with(')')) return in.Report("the closing bracket is missing");
        call.with = std::string(text.substr(open + 1, text.size() - open - 2));
        text = text.substr(0, open);
    }
    // "Panel/Shop.Show" splits at the last dot into "Panel/Shop" and "Show". Without a dot, npos +
    // 1 wraps to 0, so the whole text is the method, and "." stands for the object itself.
    const size_t dot = text.rfind('.');
    call.target = reference::Find(dot == text.npos ? "." : text.substr(0, dot), in);
    call.call = text.substr(dot + 1);
}

}  // namespace

void Codec<BoundCall>::Read(BoundCall& call, Reader& in) {
    if (in.IsText())
        ReadShort(call, in);
    else
        TypeOf<BoundCall>().Read(&call, in);
    // Reports a missing method now, while its place in the file is known, and not only when the player taps the button.
    if (call.target && !HasMethod(*call.target, call.call))
        in.Report("no component of '" + call.target->Path() + "' has a method '" + call.call +
                  "' (DESCRIBE lists them)");
}

// Goes by the described fields, so a call that was read from the short form is written in the long
// one.
void Codec<BoundCall>::Write(const BoundCall& call, Writer& out) {
    TypeOf<BoundCall>().Write(&call, out);
}
void Codec<BoundCall>::Copy(BoundCall& to, const BoundCall& from, Resolver& copying) {
    TypeOf<BoundCall>().Copy(&to, &from, copying);
}

void BoundCalls::Call(const Argument& value) const {
    const auto calls = calls_;  // kept, because a call may replace the list or destroy its owner
    if (!calls) return;
    for (const BoundCall& call : *calls) call.Call(value);
}

void Codec<BoundCalls>::Read(BoundCalls& calls, Reader& in) {
    // Reads into a new list, because a running Call() may still be going through the old one.
    std::vector<BoundCall> read;
    Codec<std::vector<BoundCall>>::Read(read, in);
    calls.calls_ = std::make_shared<const std::vector<BoundCall>>(std::move(read));
}
void Codec<BoundCalls>::Write(const BoundCalls& calls, Writer& out) {
    Codec<std::vector<BoundCall>>::Write(calls.calls_ ? *calls.calls_ : std::vector<BoundCall>(), out);
}
void Codec<BoundCalls>::Copy(BoundCalls& to, const BoundCalls& from, Resolver& copying) {
    // Sharing the pointer isn't enough here: the targets have to go through `copying`.
    std::vector<BoundCall> copy;
    if (from.calls_) Codec<std::vector<BoundCall>>::Copy(copy, *from.calls_, copying);
    to.calls_ = std::make_shared<const std::vector<BoundCall>>(std::move(copy));
}

}  // namespace engine
