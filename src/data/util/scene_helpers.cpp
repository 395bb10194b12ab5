/*
 * Gives game code short calls for engine tasks: quitting, naming the platform, moving objects
 * between scenes and emptying layouts.
 */
#include "data/util/scene_helpers.h"

#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/platform/device.h"
#include "engine/ui/layout.h"

namespace game::UtilityMethods {

void QuitGame() {
    engine::Loop::Quit();
}

std::string GetPlatform() {
    return engine::Device().platform;
}

void TransferObjectToScene(engine::Object* object, const std::string& scene) {
    engine::Scene* target = engine::Scene::Find(scene);
    // The object stays where it is if the scene isn't found.
    if (!target) return engine::LogError("No scene " + scene + " is loaded for " + object->Name());
    object->MoveToScene(target);
}

void ClearUILayout(const engine::Object* parent) {
    const std::vector<engine::Object*> children = parent->Children();  // a copy: they leave at once
    // Children with a LayoutElement of their own stay.
    for (engine::Object* child : children)
        if (!child->Get<engine::LayoutElement>()) child->Destroy();
}

}  // namespace game::UtilityMethods
