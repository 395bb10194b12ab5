#pragma once
// Templates: objects that are described once, in a file, and copied as often as they are needed. The original sleeps:
// nothing of it runs and no search finds it, but its components can be asked like any others.
//
//   Object* original = Template::Load("cards/monster");       // assets/templates/cards/monster.json, see object_file.h
//   Object* card = Copy(original, hand);                      // awake, with all that is below it
//   card->Get<MonsterCard>()->Show(monster);
//
// Components usually have their templates wired in their own file. A live object can be copied the same way:
//
//   Ref<MonsterCard> card_template;                           // "card_template": "template:cards/monster"
//   MonsterCard* card = Copy(card_template, hand);

#include "engine/core/object.h"

namespace engine {

namespace Template {

Object* Load(std::string_view path);  // null, and a log line, when it is missing; read once
bool Exists(std::string_view path);
const Object* Part(std::string_view path);  // for use in other files: also null while it is being read itself
// An original that nobody finds by its path. Whoever makes it destroys it.
Object* Make(std::string name, std::string_view text, std::string source);
// For tests and tools: as Load, from a text instead of a file.
Object* Define(std::string_view path, std::string_view text);

}  // namespace Template

// Copies an object and all that is below it, with the fields that are described. References inside point into the copy,
// others stay. It keeps its local placement under the parent; without one it goes to the active scene. Null gives null.
Object* Copy(const Object* original, Object* parent = nullptr);
Object* CopyAt(const Object* original, Vec3 world_position, Object* parent = nullptr);

// The same by one of its components: gives that of the copy.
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
