#pragma once
// All paths of the chapter that is shown, and the one gesture that drags them.

#include <memory>

#include "core/base/singleton.h"
#include "map/path/path_controller.h"

namespace game {

class PathManager final : public MonoSingleton<PathManager> {
public:
    // The first is the main path. Where that has branches, the others are theirs, in the same order. Those of the
    // chapter, where the scene doesn't say others.
    std::vector<engine::Ref<PathController>> PathControllers;
    std::unique_ptr<engine::PanGesture> ScrollGesture;

    void Initialise();
    void InitialiseInput();
    PathController* GetPathController(int index) const;  // null when there is none

    void Awake() override;

    DESCRIBE(PathManager, base(engine::Component), fields(PathControllers))

private:
    void OnSingletonDestroy() override;
};

}  // namespace game
