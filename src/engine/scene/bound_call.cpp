#include "engine/scene/bound_call.h"

#include "engine/base/log.h"

namespace engine {

void BoundCall::Call() const {
    if (!target) return;  // almost any reference of a scene may be empty
    for (const auto& owned : target->Components()) {
        Component* component = owned.get();
        const TypeInfo* type = TypeRegistry::Instance().Find(typeid(*component));
        const Method* method = type ? type->FindMethod(call) : nullptr;
        if (!method) continue;
        method->Call(WholeObject(component), with);
        return;
    }
    LogError("No component of '" + target->Path() + "' has a method '" + call + "'");
}

}  // namespace engine
