#pragma once
// How the land of the map is seen. The ground rolls away like the side of a large barrel: so what is far doesn't get
// tiny, and treetops rise from behind the horizon. Where it looks follows from the camera on the same object.
//
// Upright pictures stand on the ground at a place of the world: x to the right, z away from us, y up. Land units are
// those in which the land is painted: as large as the units of a screen where the camera rests.

#include "engine/ui/camera.h"

namespace game {

class MapLens final : public engine::Component, public engine::ILens {
public:
    static constexpr float kLandUnits = 37;  // in one unit of the world

    // A place in the picture: units from the middle of its lower edge, 1080 wide.
    struct Spot {
        engine::Vec2 at;
        float scale;  // of what stands there
        float depth;  // land units from where the camera rests; less is nearer
    };
    Spot See(engine::Vec3 place) const;
    float Horizon() const;                               // how high it is
    engine::Vec3 Ground(float side, float depth) const;  // the place of the world, seen from where the camera rests

    engine::Vec3 ToScreen(engine::Vec3 place) const override;
    float PixelsPerUnit(engine::Vec3 place) const override;
    static engine::Affine Picture();  // from those units to pixels
    static float Height();            // of the picture

    // For things that hide each other: the nearer, the higher.
    static int OrderAt(engine::Vec3 place) { return 3000 - 4 * int(std::lround(place.z)); }

    static const MapLens* Now();  // the one through which the scene is seen now; null when there is none

    void Awake() override;
    void OnDestroy() override;
    void LateUpdate() override { Look(); }
    int UpdateOrder() const override { return 0; }  // after the camera has moved

    static constexpr float kFarthest = 1780;  // depth of the horizon
    static constexpr float kNearest = -1500;  // of the lower edge, in the highest picture

    DESCRIBE(MapLens, base(engine::Component))

private:
    void Look();
    engine::Vec2 focus_;  // on the ground, in land units
    engine::Vec2 right_{1, 0}, away_{0, 1};
    float zoom_ = 1, tilt_ = 1;
};

}  // namespace game
