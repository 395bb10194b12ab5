#include "engine/scene/bound_call.h"

#include <algorithm>

#include "engine/base/log.h"

namespace engine {

void BoundCall::Call(const Argument& value) const {
    if (!target) return;  // almost any reference of a scene may be empty
    const Argument argument = std::holds_alternative<std::monostate>(with) ? value : with;
    for (const auto& component : target->Components())
        if (CallMethod(*component, call, argument)) return;
    LogError("No component of '" + target->Path() + "' has a method '" + call + "'");
}

namespace {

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
    if (const size_t open = text.find('('); open != text.npos) {
        if (!text.ends_with(')')) return in.Report("the closing bracket is missing");
        call.with = std::string(text.substr(open + 1, text.size() - open - 2));
        text = text.substr(0, open);
    }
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
    // Said while the file is at hand, not only when somebody presses the button.
    if (call.target && !HasMethod(*call.target, call.call))
        in.Report("no component of '" + call.target->Path() + "' has a method '" + call.call +
                  "' (DESCRIBE lists them)");
}

}  // namespace engine
