/*
 * Keeps the list of loaded scenes and takes a scene from loading to unloading. Load offers the
 * name to the sources until one accepts it, then lists the new scene, wakes its objects and waits
 * into a later frame before it counts as loaded. Unload takes the scene off the list at once but
 * leaves freeing it until its objects are gone. The boot scene is created on first use and stands
 * in when the active scene no longer exists.
 */
#include "engine/core/scene.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/log.h"

namespace engine {
namespace {

struct Scenes {
    std::vector<Scene*> loaded;
    std::vector<Scene::Source> sources;
    Ref<Scene> active;
};

Scenes& AllScenes() {
    static auto* scenes = new Scenes;
    return *scenes;
}

}  // namespace

Scene* Scene::Boot() {
    return Loaded().front();
}

const std::vector<Scene*>& Scene::Loaded() {
    if (AllScenes().loaded.empty()) {
        auto* boot = new Scene("Boot");
        boot->awake_ = boot->loaded_ = true;
        AllScenes().loaded.push_back(boot);
        AllScenes().active = boot;
    }
    return AllScenes().loaded;
}

Scene* Scene::Active() {
    Scene* active = AllScenes().active;
    return active ? active : Boot();
}

void Scene::SetActive(Scene* scene) {
    if (scene && scene->loaded_)
        AllScenes().active = scene;
    else
        LogError("Only a loaded scene can be the active one");
}

Scene* Scene::Find(std::string_view name) {
    auto place = std::ranges::find(Loaded(), name, &Scene::name_);
    return place == Loaded().end() ? nullptr : *place;
}

void Scene::AddSource(Source source) {
    // The newest source is asked first, so it can replace a scene of the same name from an older
    // one.
    AllScenes().sources.insert(AllScenes().sources.begin(), std::move(source));
}

Async<Scene*> Scene::Load(std::string name) {
    co_await NextFrame();
    auto* scene = new Scene(name);
    const bool known =
        std::ranges::any_of(AllScenes().sources, [&](const Source& source) { return source(name, *scene); });
    if (!known) {
        delete scene;
        throw std::runtime_error("Failed to find scene " + name);
    }
    // Creates the boot scene if nothing has done so yet, because Boot() returns whichever scene is
    // first in the list.
    Boot();
    AllScenes().loaded.push_back(scene);
    // The scene can be unloaded during the waits below. The Ref then reads as null, while the
    // plain pointer would dangle.
    const Ref<Scene> loaded = scene;
    scene->WakeUp();
    co_await EndOfFrame();
    co_await NextFrame();  // the first frame of the scene's objects is over by then
    if (!loaded) throw std::runtime_error("Scene " + name + " was unloaded while it loaded");
    scene->loaded_ = true;
    co_return scene;
}

// All objects are marked as active before the first callback runs, so that callbacks find them.
void Scene::WakeUp() {
    awake_ = true;
    std::vector<Ref<Component>> changed;
    for (Object* root : roots_) root->CollectChanged(true, changed);
    Object::TellChanged(changed);
}

void Scene::TakeOver(Scene& sleeping) {
    while (!sleeping.roots_.empty()) {
        // Unhook must take the root out of roots_, otherwise this loop would never end.
        Object* root = sleeping.roots_.front();
        root->Unhook();
        root->Hook(nullptr, this);
    }
    if (awake_) WakeUp();
}

Async<void> Scene::Unload(Scene* scene) {
    if (!scene || scene == Boot()) {
        LogError("The boot scene never unloads");
        co_return;
    }
    if (scene->Exists()) {  // otherwise it is already being unloaded
        // From here on Refs to the scene read as null, so Active() already returns the boot scene
        // while the objects are destroyed.
        scene->EndLife();
        scene->loaded_ = false;
        std::erase(AllScenes().loaded, scene);
        while (!scene->roots_.empty()) scene->roots_.back()->Destroy();
        objects::FreeLater(std::unique_ptr<Scene>(scene));
    }
    // The objects' last callbacks run at the end of the frame, so they are over when the caller
    // continues.
    co_await EndOfFrame();
    co_await NextFrame();
}

Async<void> Scene::FreeUnusedAssets() {
    co_await NextFrame();
}

}  // namespace engine
