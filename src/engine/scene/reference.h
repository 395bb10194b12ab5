#pragma once
// References in scene files: a Ref<Object> or Ref<SomeComponent> is written as a short text, or null for none. If one is
// left out, the log names it, unless its class lists it in optional(...) (see data/describe.h).
//
//   "Panel/Title"            an object by its path. The search begins below the object that has the reference, then
//                            continues below its parent, and so on up to the top of the file. These parents can be
//                            named, too: a button finds the panel that it is in
//   "/Canvas/Panel"          from the top of the file
//   "."                      the object that has the reference
//   "template:cards/gold"    the original of a template, for making copies (see template.h)

#include "engine/core/object.h"
#include "engine/data/codec.h"

namespace engine {

// Finds the targets of references. An ObjectFile first creates all its objects, then uses this to fill their fields.
class SceneResolver : public Resolver {
public:
    virtual Object* Find(std::string_view path) const = 0;  // as seen from the object whose fields are being filled
    virtual std::string PathOf(const Object& object) const { return object.Path(); }
};

namespace reference {
Object* Read(Reader& in);  // these two report missing objects
Object* Find(std::string_view path, const Reader& in);
void Write(const Object* object, Writer& out);
// Returns the counterpart of the original in the new tree, or the original if it has none.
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
    static bool IsUnset(const Ref<T>& value) { return !value; }
};

}  // namespace engine
