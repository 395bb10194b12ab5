#pragma once
// The projection of the map. The ground curves away like the side of a large barrel. So distant things don't become
// tiny, and treetops rise from behind the horizon. Position and direction come from the camera on the same object.
//
// Pictures stand upright on the ground of the world: x to the right, y up, z away from the viewer. The land is painted
// in land units, which have the size of screen units at the point of the path that the camera has come to.

#include "engine/ui/camera.h"

namespace game {

class MapLens final : public engine::Component, public engine::ILens {
public:
    static constexpr float kLandUnits = 37;  // land units in one unit of the world

    // A point of the picture, in units from the middle of its lower edge. The picture is 1080 units wide.
    struct Spot {
        engine::Vec2 at;
        float scale;  // of things that stand there
        float depth;  // land units beyond the point of the path that the camera has come to
    };
    Spot See(engine::Vec3 place) const;
    float Horizon() const;                               // its height in the picture
    engine::Vec3 Ground(float side, float depth) const;  // the point of the world at this side and depth

    engine::Vec3 ToScreen(engine::Vec3 place) const override;
    float PixelsPerUnit(engine::Vec3 place) const override;
    static engine::Affine Picture();  // from units of the picture to pixels
    static float Height();            // of the picture

    // Returns the sorting order of things at a place: the nearer they are, the higher.
    static int OrderAt(engine::Vec3 place) { return 3000 - 4 * int(std::lround(place.z)); }

    static const MapLens* Now();  // the lens of the active camera, or else the latest one; null: none

    void Awake() override;
    void OnDestroy() override;
    void LateUpdate() override { Look(); }
    int UpdateOrder() const override { return 0; }  // after the camera has moved

    static constexpr float kFarthest = 1780;  // depth of the horizon
    static constexpr float kNearest = -1500;  // depth at which the projection ends, below the lower edge of the screen

    DESCRIBE(MapLens, base(engine::Component))

private:
    void Look();
    engine::Vec2 focus_;  // on the ground, in land units
    engine::Vec2 right_{1, 0}, away_{0, 1};
    float zoom_ = 1, tilt_ = 1;
};

}  // namespace game
