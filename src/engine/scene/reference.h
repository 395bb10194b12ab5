#pragma once
// References in scene files. A Ref<Object> or Ref<SomeComponent> stands there as the path of an object ("Panel/Title"),
// null for none. Whoever loads a scene makes all its objects first, then fills their fields with a SceneResolver at
// hand.

#include "engine/core/object.h"
#include "engine/data/codec.h"

namespace engine {

class SceneResolver : public Resolver {
public:
    virtual Object* Find(std::string_view path) const = 0;  // as seen from the object that is being filled
    virtual std::string PathOf(const Object& object) const { return object.Path(); }
};

namespace reference {
Object* Read(Reader& in);  // reports what it doesn't find
void Write(const Object* object, Writer& out);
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
};

}  // namespace engine
