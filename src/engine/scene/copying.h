#pragma once
// How objects are copied: a new tree like the old one, in which references that pointed into the old tree point into
// the new one. For templates and scene files; everybody else calls Copy (see template.h).

#include "engine/scene/reference.h"

namespace engine {

class Copying final : public Resolver {
public:
    Copying(const Object& original, Object& copy) : original_(original), copy_(copy) {}

    // `copy` is new and asleep, and gets everything but its name and its active flag.
    void Run();

    // None for what isn't part of the original.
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

// A new component of a registered type. It isn't filled yet, so the object should sleep.
Component* AddByType(Object& object, const TypeInfo& type);

}  // namespace engine
