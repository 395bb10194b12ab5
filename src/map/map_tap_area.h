#pragma once
// The area in which a thing on the map responds to taps. The player can still start to drag the map there. The gestures
// in engine/ui/gesture.h find things in the scene through these areas.

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class MapTapArea final : public engine::Component {
public:
    engine::Vec2 size{200, 140}, offset;  // land units, around the object's position
    bool fits_rect = false;               // the object's rectangle is the area, instead of the above
    bool is_on_top = false;               // gets taps before all areas without this, even nearer ones

    static engine::Object* At(engine::Vec2 screen_point);  // the object that gets a tap at that point; null: none

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(MapTapArea, base(engine::Component), fields(size, offset, fits_rect, is_on_top))

private:
    bool Contains(engine::Vec2 screen_point, engine::Vec2 from_object) const;
};

}  // namespace game
