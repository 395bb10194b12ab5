#pragma once
// The eye over the map. It goes with the follower of the path that is entered, looks ahead in the direction of travel,
// and turns and zooms as the places on the way say.
//
//   MapCameraController::Instance()->SetActivePath(2, false);        to another path of the chapter

#include "core/base/singleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/camera.h"

namespace game {

class AudioListenerSingleton;
class CameraMetadataFollower;
class PathController;
class PathManager;

class MapCameraController final : public MonoSingleton<MapCameraController> {
public:
    // ---- Of the scene. The camera is the one with the tag "map_camera", if there is one ----
    engine::Ref<engine::Camera> Camera;
    engine::Ref<engine::Object> CameraPositionTarget;  // its place is the direction to look from, where a path has none
    engine::Ref<engine::Object> PathPointRoot;         // is where the path's target is
    engine::Vec3 CameraTargetOffset;
    float TargetSmoothing = 4;  // a second
    float MaxCameraDistanceFromNode = 80;
    float StartPosition = 0;
    float LookAheadDirectionalSpeedThreshold = 3;
    float LookAheadDistance = 6;

    // ---- How it stands ----
    engine::Ref<PathController> ActivePathController;
    engine::Ref<game::PathManager> PathManager;
    engine::Ref<CameraMetadataFollower> ScrollableMetadataController;
    engine::Vec3 TargetSmoothedPosition, LookAheadPosition;
    engine::Vec3 CameraLookDir, SmoothedCameraLookDir, SmoothedCameraTargetOffset;
    float CameraDistance = 12, SmoothedCameraDistance = 12;
    float MovementDirection = 1;

    void SetActivePath(int index, bool snapCamera);
    void SetActivePath(PathController* path, bool snapCamera);
    void CameraTransitioned();  // from the next frame on it is where it belongs, without a glide
    void HubView(bool enabled);
    void Initialise();

    void Awake() override;
    void LateUpdate() override;
    int UpdateOrder() const override { return -10; }  // after the followers, before whoever asks what it sees

    DESCRIBE(MapCameraController, base(engine::Component),
             fields(Camera, CameraPositionTarget, PathPointRoot, CameraTargetOffset, TargetSmoothing,
                    MaxCameraDistanceFromNode, StartPosition, LookAheadDirectionalSpeedThreshold, LookAheadDistance))

private:
    void OnSingletonDestroy() override;
    engine::Routine Snap();
    void ReadMetadata();
    void LookAhead();
    engine::Vec3 Ahead() const;
    engine::Vec3 Goal() const;
    void Aim();

    engine::TaskHandle snap_;
    engine::Ref<engine::Object> LastAudioListenerRoot;
    bool has_ear_ = false;
};

}  // namespace game
