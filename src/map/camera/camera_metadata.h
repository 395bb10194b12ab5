#pragma once
// How the map looks from a place of the way: from where, how near, and where the eye rests. Each point of a path has
// its own; between two of them the view turns from one into the other.

#include "engine/base/curve.h"
#include "engine/data/curve_fields.h"
#include "map/path/spline.h"

namespace game {

struct CameraMetaDataParams {
    float DistanceFromTarget = 40;
    engine::Vec3 TargetOffset{0, 1, 0};  // from the target to where the camera looks; turns with the point
    bool SnapCamera = true;              // the way stops here
    engine::Vec3 LocalViewDirection;     // from the target to the camera, in the point's own directions ...
    engine::Vec2 ViewDirRotation;        // ... turned by these degrees, about x and y
    engine::Curve BlendCurve = engine::Curve::EaseInOut(0, 0, 1, 1);  // to the next point

    engine::Vec3 WorldTargetOffset{0, 1, 0}, WorldViewDirection;  // the two above, in the world

    DESCRIBE(CameraMetaDataParams,
             fields(DistanceFromTarget, TargetOffset, SnapCamera, LocalViewDirection, ViewDirRotation, BlendCurve))
};

class CameraMetadata final : public engine::Component {
public:
    CameraMetaDataParams Params;

    // What holds a part of the way further on. Without a next one, its own.
    CameraMetaDataParams Interpolate(const CameraMetadata* next, float fraction) const;

    void Awake() override { StoreWorldView(); }

    DESCRIBE(CameraMetadata, base(engine::Component), fields(Params))

private:
    void StoreWorldView();
};

// A follower that tells the camera how its place looks.
class CameraMetadataFollower final : public SplineFollower {
public:
    engine::Vec3 CameraLookDir, CameraTargetOffset;
    float CamDistance = 1;

    DESCRIBE(CameraMetadataFollower, base(SplineFollower))

protected:
    void Moved() override;
};

}  // namespace game
