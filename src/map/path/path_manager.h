#pragma once
// All paths of the chapter that is shown, and the drag gesture that they share.

#include <memory>

#include "core/base/singleton.h"
#include "map/path/path_controller.h"

namespace game {

class PathManager final : public MonoSingleton<PathManager> {
public:
    // The main path, followed by the side paths in the order of the main path's BranchSelectors. If the scene doesn't
    // set this list, it contains all paths of the chapter.
    std::vector<engine::Ref<PathController>> PathControllers;
    std::unique_ptr<engine::PanGesture> ScrollGesture;

    void Initialise();
    void InitialiseInput();
    PathController* GetPathController(int index) const;  // null when there is none

    void Awake() override;

    DESCRIBE(PathManager, base(engine::Component), optional(PathControllers))

private:
    void OnSingletonDestroy() override;
};

}  // namespace game
