#pragma once
// Copies a tree of objects. Where the original refers to its own parts, the copy refers to its own, too. Only for
// templates and scene files; other code calls Copy (see template.h).

#include "engine/scene/reference.h"

namespace engine {

class Copying final : public Resolver {
public:
    Copying(const Object& original, Object& copy) : original_(original), copy_(copy) {}

    // Fills `copy`, which must be new and inactive. It keeps its own name and active flag. Poses, and components that
    // aren't registered, aren't copied.
    void Run();

    // These return null for anything that wasn't copied.
    Object* CopyOf(const Object& object) const;
    Component* CopyOf(const Component& component) const;

private:
    struct Pair {
        const TypeInfo* type;
        const Component* from;
        Component* to;
    };
    static void CopyObjects(const Object& from, Object& to);
    void AddComponents(const Object& from, Object& to);

    const Object& original_;
    Object& copy_;
    std::vector<Pair> components_;
};

// Adds a component of a registered type. Its fields aren't set yet, so the object should be inactive.
Component* AddByType(Object& object, const TypeInfo& type);

}  // namespace engine
