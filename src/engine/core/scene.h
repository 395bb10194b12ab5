#pragma once
// Scenes: groups of objects that are loaded and unloaded together. Several can be loaded; the boot scene always is.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"

namespace engine {

class Scene final : public RefTarget {
public:
    // Creates a scene that isn't loaded: its objects are inactive, and searches don't find them. Used for templates.
    explicit Scene(std::string name) : name_(std::move(name)) {}

    const std::string& Name() const { return name_; }
    bool IsLoaded() const { return loaded_; }
    const std::vector<Object*>& Roots() const { return roots_; }

    static Scene* Boot();    // the first one in Loaded(); never unloaded
    static Scene* Active();  // where new objects without a parent go
    static void SetActive(Scene* scene);
    static Scene* Find(std::string_view name);   // null if no loaded scene has this name
    static const std::vector<Scene*>& Loaded();  // Boot() first, then in the order of loading; some may still load

    // Loads a scene in addition to the others; several may load at once. Completes after the first frame of its
    // objects. Fails if there is no such scene, or if it is unloaded meanwhile.
    static Async<Scene*> Load(std::string name);
    static Async<void> Unload(Scene* scene);  // destroys its objects
    static Async<void> FreeUnusedAssets();    // only waits for the next frame; Sprite::FreeUnused() frees pictures

    // A source builds the objects of the named scene, or returns false if it doesn't know the name. The objects stay
    // inactive until all of them exist. The last source added is asked first; tests and tools add their own.
    using Source = std::function<bool(std::string_view name, Scene& scene)>;
    static void AddSource(Source source);
    void TakeOver(Scene& sleeping);  // moves its objects here; they become active together

private:
    friend class Object;
    void WakeUp();

    std::string name_;
    std::vector<Object*> roots_;
    bool awake_ = false;
    bool loaded_ = false;
};

}  // namespace engine
