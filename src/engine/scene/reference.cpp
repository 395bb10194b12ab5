#include "engine/scene/reference.h"

namespace engine::reference {

Object* Read(Reader& in) {
    if (in.IsNull()) return nullptr;
    std::string path;
    if (!in.Get(path) || path.empty()) return nullptr;
    const auto* resolver = in.ResolverAs<SceneResolver>();
    Object* found = resolver ? resolver->Find(path) : nullptr;
    if (!found) in.Report("there is no object '" + path + "'");
    return found;
}

void Write(const Object* object, Writer& out) {
    if (!object) return out.Null();
    const auto* resolver = out.ResolverAs<SceneResolver>();
    out.Put(std::string_view(resolver ? resolver->PathOf(*object) : object->Path()));
}

}  // namespace engine::reference
