#include "engine/scene/bound_call.h"

#include "engine/base/log.h"

namespace engine {

void BoundCall::Call() const {
    if (!target) return;  // almost any reference of a scene may be empty
    for (const auto& component : target->Components())
        if (CallMethod(*component, call, with)) return;
    LogError("No component of '" + target->Path() + "' has a method '" + call + "'");
}

void Codec<BoundCall>::Read(BoundCall& call, Reader& in) {
    if (!in.IsText()) return TypeOf<BoundCall>().Read(&call, in);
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

}  // namespace engine
