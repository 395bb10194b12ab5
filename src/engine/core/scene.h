#pragma once
// Scenes: groups of objects that are loaded beside each other and go together. The boot scene is always there.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"

namespace engine {

class Scene final : public Mortal {
public:
    // One that nobody loads: its objects sleep, and searches don't find them. Templates lie in such a scene.
    explicit Scene(std::string name) : name_(std::move(name)) {}

    const std::string& Name() const { return name_; }
    bool IsLoaded() const { return loaded_; }
    const std::vector<Object*>& Roots() const { return roots_; }  // in order

    static Scene* Boot();    // index 0; never unloads
    static Scene* Active();  // where new objects go
    static void SetActive(Scene* scene);
    static Scene* Find(std::string_view name);   // a loaded one
    static const std::vector<Scene*>& Loaded();  // in the order of loading, the boot scene first

    // Beside the others; several may load at once. Ends after the first-frame steps of its objects have run.
    // Fails with "Failed to find scene <name>".
    static Async<Scene*> Load(std::string name);
    static Async<void> Unload(Scene* scene);  // its objects are destroyed as by Destroy
    static Async<void> FreeUnusedAssets();

    // Builds the objects of a scene by its name; tells whether it knows it. They sleep until all are there. The scene
    // files are the last source asked; tests and tools add their own.
    using Source = std::function<bool(std::string_view name, Scene& scene)>;
    static void AddSource(Source source);
    void TakeOver(Scene& sleeping);  // its objects come here and wake together

private:
    friend class Object;
    void WakeUp();

    std::string name_;
    std::vector<Object*> roots_;
    bool awake_ = false;
    bool loaded_ = false;
};

}  // namespace engine
