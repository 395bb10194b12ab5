#pragma once
// A canvas that stands on the map, in land units. It is seen through the eye of the map, before what is farther away,
// and fades in the mist.

#include "engine/ui/canvas.h"

namespace game {

class MapCanvas final : public engine::Component {
public:
    int above = 1;  // of several things at one place

    void Awake() override;
    void LateUpdate() override;

    DESCRIBE(MapCanvas, base(engine::Component), fields(above))

private:
    engine::Ref<engine::CanvasGroup> group_;
};

}  // namespace game
