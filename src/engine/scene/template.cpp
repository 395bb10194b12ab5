/*
 * Keeps one original object for each template path and makes copies of objects. Find answers from
 * the map of originals or else reads the package file, and Read registers the path before it
 * creates the objects and fills their fields. Load and Part look at the same entry, but Part waits
 * until it is filled. The copying functions all end in MakeCopy, which takes any object, not only
 * an original.
 */
#include "engine/scene/template.h"

#include <unordered_map>

#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "engine/scene/copying.h"
#include "engine/scene/object_file.h"

namespace engine {
namespace {

// The game never frees these originals, because components that survive a reload refer to them.
struct Original {
    Object* root = nullptr;
    bool filled = false;
};

std::unordered_map<std::string, Original>& Originals() {
    static auto* originals = new std::unordered_map<std::string, Original>;
    return *originals;
}

Scene& TemplateScene() {
    static auto* shelf = new Scene("Templates");
    return *shelf;
}

std::string FileOf(std::string_view path) {
    return "templates/" + std::string(path) + ".json";
}

std::string NameOf(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

Original& Read(const std::string& path, std::string_view text, bool complete) {
    // The reference survives nested reads, because an unordered_map doesn't move its elements when
    // it grows.
    Original& original = Originals()[path];  // added before the file is read, because files may refer to each other
    ObjectFile file(text, FileOf(path), NameOf(path), TemplateScene());
    // The entry stays, with a null root, so Find returns null for this path from now on without
    // reading the file again.
    if (file.Roots().empty()) return original;
    // Set before Fill, so a reference back to this template gets the object through Load while its
    // fields are still being filled. Part returns null until `filled` is set.
    original.root = file.Roots().front();
    file.Fill(complete);
    original.filled = true;
    return original;
}

// Failures aren't remembered: without an entry, the next call tries the package and logs again.
Original Find(const std::string& path) {
    const auto known = Originals().find(path);
    if (known != Originals().end()) return known->second;
    const FileContent content = Package().Read(FileOf(path));
    if (content) return Read(path, content.bytes, true);
    LogError(content.text);
    return {};
}

struct Copied {
    Object* object = nullptr;
    Component* component = nullptr;  // the copy of the requested component
};
Copied MakeCopy(const Object& original, const Component* component, Object* parent, const Vec3* world_position) {
    // The copy stays inactive until its fields and position are set, so that it doesn't become
    // active half finished.
    Copied copy{Object::CreateInactive(original.Name(), parent)};
    Copying copying(original, *copy.object);
    copying.Run();
    if (component) copy.component = copying.CopyOf(*component);
    if (world_position) copy.object->SetPosition(*world_position);
    // Takes the original's own flag, not its state in the hierarchy: templates are inactive, yet
    // their copies are usually active.
    copy.object->SetActive(original.ActiveSelf());
    return copy;
}

}  // namespace

Object* Template::Load(std::string_view path) {
    return Find(std::string(path)).root;
}

const Object* Template::Part(std::string_view path) {
    const Original original = Find(std::string(path));
    return original.filled ? original.root : nullptr;
}

bool Template::Exists(std::string_view path) {
    return Originals().contains(std::string(path)) || Package().Exists(FileOf(path));
}

Object* Template::Make(std::string name, std::string_view text, std::string source) {
    ObjectFile file(text, std::move(source), std::move(name), TemplateScene());
    file.Fill();
    return file.Roots().empty() ? nullptr : file.Roots().front();
}

Object* Template::Define(std::string_view path, std::string_view text) {
    const auto known = Originals().find(std::string(path));
    if (known != Originals().end()) {
        if (known->second.root) known->second.root->Destroy();
        // Read needs a fresh entry. With the old one, a text without objects would return the root
        // that was just destroyed.
        Originals().erase(known);
    }
    return Read(std::string(path), text, false).root;
}

Object* Copy(const Object* original, Object* parent) {
    return original ? MakeCopy(*original, nullptr, parent, nullptr).object : nullptr;
}

Object* CopyAt(const Object* original, Vec3 world_position, Object* parent) {
    return original ? MakeCopy(*original, nullptr, parent, &world_position).object : nullptr;
}

Component* CopyWith(const Component* original, Object* parent, const Vec3* world_position) {
    return original ? MakeCopy(*original->GetObject(), original, parent, world_position).component : nullptr;
}

}  // namespace engine
