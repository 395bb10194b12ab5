/*
 * Copies a tree in three passes: first the objects, then their components with unset fields, then
 * the fields. The order matters, because a field that refers to another part of the tree is
 * translated by CopyOf, which needs the counterpart to exist already. No table of counterparts is
 * kept: CopyOf finds them by position, so both trees must keep the same shape during Run.
 */
#include "engine/scene/copying.h"

#include "engine/base/log.h"

namespace engine {

Component* AddByType(Object& object, const TypeInfo& type) {
    auto* component = static_cast<Component*>(type.Cast(type.Create(), TypeOf<Component>()));
    return object.Attach(std::unique_ptr<Component>(component));
}

void Copying::Run() {
    CopyObjects(original_, copy_);
    AddComponents(original_, copy_);
    // A dynamic_cast to a void pointer gives the address of the whole object, which can differ
    // from that of its Component base.
    for (const Pair& pair : components_)
        pair.type->Copy(WholeObject(pair.to), const_cast<void*>(dynamic_cast<const void*>(pair.from)), *this);
}

void Copying::CopyObjects(const Object& from, Object& to) {
    to.SetTag(from.Tag());
    to.SetLayer(from.Layer());
    to.SetLocalPosition(from.LocalPosition());
    to.SetLocalRotation(from.LocalRotation());
    to.SetLocalScale(from.LocalScale());
    for (const Object* child : from.Children()) {
        Object* copy =
            child->ActiveSelf() ? Object::Create(child->Name(), &to) : Object::CreateInactive(child->Name(), &to);
        CopyObjects(*child, *copy);
    }
}

void Copying::AddComponents(const Object& from, Object& to) {
    for (const auto& component : from.Components()) {
        const TypeInfo* type = TypeOfComponent(*component);
        if (type && type->IsA(TypeOf<Component>()))
            components_.push_back({type, component.get(), AddByType(to, *type)});
        else
            LogDebug("A copy of '" + from.Path() + "' lacks a component that isn't registered");
    }
    // CopyObjects made the children in the same order, so equal indices are counterparts.
    for (size_t i = 0; i < from.Children().size(); ++i) AddComponents(*from.Children()[i], *to.Children()[i]);
}

// Climbs to the original, then descends by sibling index on the way back. An object outside the
// tree ends at one without a parent and gives null.
Object* Copying::CopyOf(const Object& object) const {
    if (&object == &original_) return &copy_;
    if (!object.Parent()) return nullptr;
    const Object* parent = CopyOf(*object.Parent());
    return parent ? parent->Children()[size_t(object.SiblingIndex())] : nullptr;
}

Component* Copying::CopyOf(const Component& component) const {
    const Object* object = CopyOf(*component.GetObject());
    if (!object) return nullptr;
    int before = 0;  // components of the same class that come before it
    for (const auto& owned : component.GetObject()->Components()) {
        const Component& other = *owned;
        if (&other == &component) break;
        before += typeid(other) == typeid(component);
    }
    for (const auto& owned : object->Components()) {
        Component& other = *owned;
        // For the second of two, `before` is 1: the first match lowers it to 0, the second is
        // returned.
        if (typeid(other) == typeid(component) && before-- == 0) return &other;
    }
    return nullptr;
}

}  // namespace engine
