#pragma once
// References in scene files: a Ref<Object> or Ref<SomeComponent> stands there as a short text, null for none.
//
//   "Panel/Title"            a child. It is looked for below the object itself, then below its parent, and so on
//                            outwards; the objects passed on the way count, too. So a button finds the panel it is in
//   "/Canvas/Panel"          from the top of the file
//   "."                      the object itself
//   "template:cards/gold"    the sleeping original of a template, for making copies (see template.h)

#include "engine/core/object.h"
#include "engine/data/codec.h"

namespace engine {

// Whoever loads a scene makes all its objects first, then fills their fields with one of these at hand.
class SceneResolver : public Resolver {
public:
    virtual Object* Find(std::string_view path) const = 0;  // as seen from the object that is being filled
    virtual std::string PathOf(const Object& object) const { return object.Path(); }
};

namespace reference {
Object* Read(Reader& in);  // these two report what they don't find
Object* Find(std::string_view path, const Reader& in);
void Write(const Object* object, Writer& out);
// What stands for it in the copy of its surroundings; itself when it isn't among what is copied.
Object* CopyOf(Object* original, const Resolver& copying);
Component* CopyOf(Component* original, const Resolver& copying);
}  // namespace reference

template <class T>
struct Codec<Ref<T>> {
    static void Read(Ref<T>& value, Reader& in) {
        value = nullptr;
        Object* object = reference::Read(in);
        if (!object) return;
        if constexpr (std::is_same_v<T, Object>) {
            value = object;
        } else {
            value = object->Get<T>();
            if (!value) in.Report("'" + object->Path() + "' has no such component");
        }
    }
    static void Write(const Ref<T>& value, Writer& out) {
        if constexpr (std::is_same_v<T, Object>) {
            reference::Write(value, out);
        } else {
            const auto* component = dynamic_cast<const Component*>(value.Get());
            reference::Write(component ? component->GetObject() : nullptr, out);
        }
    }
    static void Copy(Ref<T>& to, const Ref<T>& from, const Resolver& copying) {
        if constexpr (std::is_same_v<T, Object>)
            to = reference::CopyOf(from.Get(), copying);
        else
            to = dynamic_cast<T*>(reference::CopyOf(dynamic_cast<Component*>(from.Get()), copying));
    }
};

}  // namespace engine
