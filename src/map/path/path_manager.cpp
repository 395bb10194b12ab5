/*
 * Gathers the paths of the chapter, has them initialised and registers the pan gesture that they
 * share.
 */
#include "map/path/path_manager.h"

namespace game {

SYSTEM(PathManager)

namespace {
constexpr float kPanThreshold = 0.35f;  // inches
}

void PathManager::Awake() {
    const engine::Object* chapter = GetObject()->Parent();
    // A list that is already filled stays as it is, and with it the index of each path.
    if (!PathControllers.empty() || !chapter) return;
    for (PathController* path : chapter->GetAllInChildren<PathController>(true)) PathControllers.emplace_back(path);
}

void PathManager::Initialise() {
    InitialiseInput();
    // Goes through a copy, so a change of the list during Initialise can't invalidate the loop.
    const auto paths = PathControllers;
    for (const engine::Ref<PathController>& path : paths)
        if (path) path->Initialise();
}

void PathManager::InitialiseInput() {
    if (!ScrollGesture) ScrollGesture = std::make_unique<engine::PanGesture>(kPanThreshold);
    engine::Gestures::Add(*ScrollGesture);
}

PathController* PathManager::GetPathController(int index) const {
    return index >= 0 && index < int(PathControllers.size()) ? PathControllers[size_t(index)].Get() : nullptr;
}

void PathManager::OnSingletonDestroy() {
    MonoSingleton::OnSingletonDestroy();
    // Has to come before the gesture is destroyed.
    if (ScrollGesture) engine::Gestures::Remove(*ScrollGesture);
    ScrollGesture = nullptr;
    PathControllers.clear();
}

}  // namespace game
