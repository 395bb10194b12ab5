#pragma once
// Templates: objects that are described once, in a file, and copied as often as they are needed. The original is
// inactive: it never runs and no search finds it, but its components can be read like any others.
//
//   Object* original = Template::Load("cards/monster");       // assets/templates/cards/monster.json, see object_file.h
//   Object* card = Copy(original, hand);                      // with everything below it; active unless the file has
//                                                             // "active": false
//   card->Get<MonsterCard>()->Show(monster);
//
// A component that makes copies usually has a field for the template, which its scene file sets. The field can also
// refer to an object of the scene, to copy that:
//
//   Ref<MonsterCard> card_template;                           // "card_template": "template:cards/monster"
//   MonsterCard* card = Copy(card_template, hand);

#include "engine/core/object.h"

namespace engine {

namespace Template {

Object* Load(std::string_view path);  // reads each file once; null, and a log line, if it is missing
bool Exists(std::string_view path);
// Like Load, for a file with objects that copy this template. Null while the template itself is being read, because it
// can't contain itself.
const Object* Part(std::string_view path);
// Creates an original that Load doesn't find. The caller has to destroy it.
Object* Make(std::string name, std::string_view text, std::string source);
// For tests and tools: as Load, from a text instead of a file. It may leave out references that files must set.
Object* Define(std::string_view path, std::string_view text);

}  // namespace Template

// Copies an object and everything below it, with the described fields of all registered components. Where the original
// refers to its own parts, the copy refers to its own; other references stay the same. Unless a position is given, the
// copy has the original's local placement. Without a parent, it is a root of the active scene. Returns null for null.
Object* Copy(const Object* original, Object* parent = nullptr);
Object* CopyAt(const Object* original, Vec3 world_position, Object* parent = nullptr);

// Copies the object of a component, and returns the same component of the copy.
Component* CopyWith(const Component* original, Object* parent, const Vec3* world_position);
template <class T>
T* Copy(const Ref<T>& original, Object* parent = nullptr) {
    return dynamic_cast<T*>(CopyWith(dynamic_cast<Component*>(original.Get()), parent, nullptr));
}
template <class T>
T* CopyAt(const Ref<T>& original, Vec3 world_position, Object* parent = nullptr) {
    return dynamic_cast<T*>(CopyWith(dynamic_cast<Component*>(original.Get()), parent, &world_position));
}
inline Object* Copy(const Ref<Object>& original, Object* parent = nullptr) {
    return Copy(original.Get(), parent);
}
inline Object* CopyAt(const Ref<Object>& original, Vec3 world_position, Object* parent = nullptr) {
    return CopyAt(original.Get(), world_position, parent);
}

}  // namespace engine
