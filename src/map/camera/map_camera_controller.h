#pragma once
// Controls the camera of the map. The camera goes with the follower of the active path, and turns and zooms as set at
// the points of the path. On the main path, it also looks ahead in the direction of travel.
//
//   MapCameraController::Instance()->SetActivePath(2, false);        to another path of the chapter

#include "core/base/singleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/camera.h"

namespace game {

class CameraMetadataFollower;
class PathController;
class PathManager;

class MapCameraController final : public MonoSingleton<MapCameraController> {
public:
    // ---- Set in the scene. A camera with the tag "map_camera" overrides the one here ----
    engine::Ref<engine::Camera> Camera;
    engine::Ref<engine::Object> CameraPositionTarget;  // its position is the view direction if the path sets none
    engine::Ref<engine::Object> PathPointRoot;         // is moved to the target of the path
    engine::Vec3 CameraTargetOffset;
    float TargetSmoothing = 4;             // per second
    float MaxCameraDistanceFromNode = 80;  // the camera's distance from its target if the path sets none
    float StartPosition = 0;
    float LookAheadDirectionalSpeedThreshold = 3;
    float LookAheadDistance = 6;

    // ---- Current state ----
    engine::Ref<PathController> ActivePathController;
    engine::Ref<game::PathManager> PathManager;
    engine::Ref<CameraMetadataFollower> ScrollableMetadataController;
    engine::Vec3 TargetSmoothedPosition, LookAheadPosition;
    engine::Vec3 CameraLookDir, SmoothedCameraLookDir, SmoothedCameraTargetOffset;
    float CameraDistance = 12, SmoothedCameraDistance = 12;
    float MovementDirection = 1;

    void SetActivePath(int index, bool snapCamera);
    void SetActivePath(PathController* path, bool snapCamera);
    void CameraTransitioned();  // in the next frame, moves the camera to its goal without smoothing
    void HubView(bool enabled);
    void Initialise();

    void Awake() override;
    void LateUpdate() override;
    int UpdateOrder() const override { return -10; }  // after the followers, before everything that uses the camera

    DESCRIBE(MapCameraController, base(engine::Component),
             fields(CameraTargetOffset, TargetSmoothing, MaxCameraDistanceFromNode, StartPosition,
                    LookAheadDirectionalSpeedThreshold, LookAheadDistance),
             optional(Camera, CameraPositionTarget, PathPointRoot))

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
    bool has_listener_ = false;  // the audio listener is attached to the camera
};

}  // namespace game
