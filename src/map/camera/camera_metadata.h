#pragma once
// Camera settings at a point of a path: view direction, distance, and what the camera looks at. Between two points, the
// view changes gradually from one to the other.

#include "engine/base/curve.h"
#include "engine/data/curve_fields.h"
#include "map/path/spline.h"

namespace game {

struct CameraMetaDataParams {
    float DistanceFromTarget = 40;
    engine::Vec3 TargetOffset{0, 1, 0};  // from the target to where the camera looks, in this object's space
    bool SnapCamera = true;              // scrolling can stop here
    engine::Vec3 LocalViewDirection;     // from the target to the camera, in this object's space ...
    engine::Vec2 ViewDirRotation;        // ... rotated by these degrees about x and y
    engine::Curve BlendCurve = engine::Curve::EaseInOut(0, 0, 1, 1);  // for the change to the next point

    engine::Vec3 WorldTargetOffset{0, 1, 0}, WorldViewDirection;  // in world space

    DESCRIBE(CameraMetaDataParams,
             fields(DistanceFromTarget, TargetOffset, SnapCamera, LocalViewDirection, ViewDirRotation, BlendCurve))
};

class CameraMetadata final : public engine::Component {
public:
    CameraMetaDataParams Params;

    // Returns distance, view direction and target offset at a fraction of the way to the next point, the latter two in
    // world space. If `next` is null, returns this point's own settings.
    CameraMetaDataParams Interpolate(const CameraMetadata* next, float fraction) const;

    void Awake() override { StoreWorldView(); }

    DESCRIBE(CameraMetadata, base(engine::Component), fields(Params))

private:
    void StoreWorldView();
};

// A follower that provides the camera settings at its position.
class CameraMetadataFollower final : public SplineFollower {
public:
    engine::Vec3 CameraLookDir, CameraTargetOffset;
    float CamDistance = 1;

    DESCRIBE(CameraMetadataFollower, base(SplineFollower))

protected:
    void Moved() override;
};

}  // namespace game
