#pragma once
// A canvas that stands on the land of the map or of the town. It covers what is farther away, and fades in the mist.

#include "engine/ui/canvas.h"

namespace game {

class MapCanvas final : public engine::Component {
public:
    int above = 1;                   // order among things at the same place
    std::string eye = "map_camera";  // the tag of the camera that sees it

    void Awake() override;
    void LateUpdate() override;

    DESCRIBE(MapCanvas, base(engine::Component), fields(above, eye))

private:
    engine::Ref<engine::CanvasGroup> group_;
    engine::Ref<engine::Camera> camera_;
};

}  // namespace game
