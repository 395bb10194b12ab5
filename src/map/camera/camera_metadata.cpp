/*
 * Supplies the camera settings along a path. Each point stores its view in world space when it
 * awakes. The follower finds the segment it is on and blends the settings of the points at both
 * ends.
 */
#include "map/camera/camera_metadata.h"

namespace game {

using engine::Lerp;
using engine::Quaternion;

REGISTER(CameraMetadata, CameraMetadataFollower)

void CameraMetadata::StoreWorldView() {
    const engine::Object* point = GetObject();
    const Quaternion turned = Quaternion::Euler({Params.ViewDirRotation.x, Params.ViewDirRotation.y, 0});
    // The object's matrix can contain a scale, so the length is set back to 1.
    Params.WorldViewDirection = Normalized(point->WorldMatrix().Direction(turned * Params.LocalViewDirection));
    Params.WorldTargetOffset = point->Rotation() * Params.TargetOffset;
}

CameraMetaDataParams CameraMetadata::Interpolate(const CameraMetadata* next, float fraction) const {
    if (!next) return Params;
    // The curve of the segment's first point shapes the blend. With the default curve, distances
    // 40 and 20 give 30 at fraction 0.5.
    const float way = Params.BlendCurve.At(fraction);
    CameraMetaDataParams between;
    between.WorldViewDirection = Lerp(Params.WorldViewDirection, next->Params.WorldViewDirection, way);
    between.DistanceFromTarget = Lerp(Params.DistanceFromTarget, next->Params.DistanceFromTarget, way);
    between.TargetOffset = Lerp(Params.WorldTargetOffset, next->Params.WorldTargetOffset, way);
    return between;
}

void CameraMetadataFollower::Moved() {
    const SplinePoint* here = Spline ? Spline->SegmentAt(Distance()) : nullptr;
    const auto* look = here ? here->Get<CameraMetadata>() : nullptr;
    if (!look) return;
    const SplinePoint* next = here->Next();
    // On a segment from 10 to 30, distance 15 gives 0.25.
    const float part = next ? engine::InverseLerp(here->Distance, next->Distance, Distance()) : 0;
    const CameraMetaDataParams now = look->Interpolate(next ? next->Get<CameraMetadata>() : nullptr, part);
    // Blending two unit vectors shortens them, to about 0.71 halfway between perpendicular ones.
    CameraLookDir = Normalized(now.WorldViewDirection);
    CamDistance = now.DistanceFromTarget;
    CameraTargetOffset = now.TargetOffset;
}

}  // namespace game
