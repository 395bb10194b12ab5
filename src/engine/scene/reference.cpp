/*
 * Reads, writes and copies references to objects. Paths are resolved by the SceneResolver of the
 * reader or writer, while copies get their targets from a Copying, if that is what the resolver
 * is.
 */
#include "engine/scene/reference.h"

#include "engine/scene/copying.h"

namespace engine::reference {

Object* Read(Reader& in) {
    std::string path;
    return !in.IsNull() && in.Get(path) ? Find(path, in) : nullptr;
}

Object* Find(std::string_view path, const Reader& in) {
    // An empty path means no reference and isn't reported; without a resolver, any other path is.
    if (path.empty()) return nullptr;
    const auto* resolver = in.ResolverAs<SceneResolver>();
    Object* found = resolver ? resolver->Find(path) : nullptr;
    if (!found) in.Report("there is no object '" + std::string(path) + "'");
    return found;
}

void Write(const Object* object, Writer& out) {
    if (!object) return out.Null();
    const auto* resolver = out.ResolverAs<SceneResolver>();
    out.Put(std::string_view(resolver ? resolver->PathOf(*object) : object->Path()));
}

template <class T>
static T* FindCopy(T* original, const Resolver& copying) {
    // A target outside the copied tree stays shared with the original, and null stays null.
    const auto* objects = original ? dynamic_cast<const Copying*>(&copying) : nullptr;
    T* copy = objects ? objects->CopyOf(*original) : nullptr;
    return copy ? copy : original;
}

Object* CopyOf(Object* original, const Resolver& copying) {
    return FindCopy(original, copying);
}
Component* CopyOf(Component* original, const Resolver& copying) {
    return FindCopy(original, copying);
}

}  // namespace engine::reference
