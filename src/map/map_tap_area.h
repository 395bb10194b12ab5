#pragma once
// Where a thing on the map answers taps. It doesn't keep the player from dragging the map there: see
// engine/ui/gesture.h, whose gestures find what stands in the scene by these.

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class MapTapArea final : public engine::Component {
public:
    engine::Vec2 size{200, 140}, offset;  // land units about its place
    bool is_on_top = false;               // drawn over all that stands on the land

    static engine::Object* At(engine::Vec2 screen_point);  // the one that is seen there; null for none

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(MapTapArea, base(engine::Component), fields(size, offset, is_on_top))
};

}  // namespace game
