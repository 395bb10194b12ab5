/*
 * Keeps the map camera on the target of the active path. Awake() finds the camera, chooses a path
 * and starts at its settings without a blend. After that, LateUpdate() reads the settings for the
 * current place, moves the smoothed copies towards them, and lets Aim() place the camera from
 * these copies alone. CameraTransitioned() skips the smoothing when the view has to jump.
 */
#include "map/camera/map_camera_controller.h"

#include "engine/core/clock.h"
#include "map/camera/camera_metadata.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "map/path/path_manager.h"
#include "map/path/scrollable_path_controller.h"
#include "ui/audio/sound_components.h"

namespace game {

using engine::Lerp;
using engine::Vec3;

SYSTEM(MapCameraController)

namespace {

// At 60 frames per second, each frame closes 4/60, or about 7%, of the remaining gap.
constexpr float kSmoothing = 4;  // per second

// Builds the rotation from pitch and yaw only, so the camera never rolls. For (0, -1, 1), the
// pitch is 45 degrees downwards and the yaw 0.
engine::Quaternion LookAlong(Vec3 way) {
    const float horizontal = std::sqrt(way.x * way.x + way.z * way.z);
    return engine::Quaternion::Euler(
        {std::atan2(-way.y, horizontal) * engine::kToDegrees, std::atan2(way.x, way.z) * engine::kToDegrees, 0});
}

}  // namespace

void MapCameraController::Awake() {
    // Must be set before Initialise(), which looks up its paths here.
    PathManager = game::PathManager::Instance();
    if (const engine::Object* tagged = engine::Object::FindWithTag("map_camera"))
        if (auto* camera = tagged->Get<engine::Camera>()) Camera = camera;
    if (!Camera) return;
    Initialise();
    engine::Object* listener = AudioListenerSingleton::Instance()->GetObject();
    // Remembered so that OnSingletonDestroy() can undo the move to the camera.
    LastAudioListenerRoot = listener->Parent();
    has_listener_ = true;
    listener->SetParent(Camera->GetObject());
}

void MapCameraController::Initialise() {
    const MapManager* map = MapManager::IsNull() ? nullptr : MapManager::Instance();
    const ChapterMap* chapter = map ? map->LoadedChapter() : nullptr;
    const Node* target = chapter && map->TargetNodeID != -1 ? chapter->FindNode(map->TargetNodeID) : nullptr;
    // Path 0 is the default. If the target node lies on the spline of another path, the loop below
    // switches to that one.
    if (!ActivePathController || !target) SetActivePath(0, false);
    if (const auto* point = target ? target->GetObject()->Parent()->Get<SplinePoint>() : nullptr)
        for (const auto& path : PathManager->PathControllers)
            if (path && path != ActivePathController && path->Spline == point->Owner()) SetActivePath(path, true);
    if (!ActivePathController) return;

    // The follower is placed first, because the position and the settings read next belong to its
    // place on the path.
    ActivePathController->Follower->SetDistance(StartPosition);
    TargetSmoothedPosition = LookAheadPosition = ActivePathController->Target()->Position();
    ReadMetadata();
    SmoothedCameraLookDir = CameraLookDir;
    SmoothedCameraDistance = CameraDistance;
    SmoothedCameraTargetOffset = CameraTargetOffset;
}

void MapCameraController::SetActivePath(int index, bool snapCamera) {
    PathController* path = PathManager ? PathManager->GetPathController(index) : nullptr;
    if (path)
        SetActivePath(path, snapCamera);
    else
        engine::LogError("The map has no path " + std::to_string(index));
}

// Null leaves the current path and enters no other, and LateUpdate() then does nothing.
void MapCameraController::SetActivePath(PathController* path, bool snapCamera) {
    const engine::Ref<PathController> next = path;
    if (ActivePathController) ActivePathController->LeavePath();
    ActivePathController = next;
    if (!next) return;
    next->EnterPath(snapCamera);
    // The look-ahead restarts from where the camera looks now, so that it glides to the new path.
    LookAheadPosition = TargetSmoothedPosition;
    // Null if the follower has no camera settings; ReadMetadata() then uses its fallback.
    ScrollableMetadataController = dynamic_cast<CameraMetadataFollower*>(next->Follower.Get());
}

void MapCameraController::HubView(bool enabled) {
    if (ActivePathController) ActivePathController->HubView(enabled);
}

// ---- Every frame ----

void MapCameraController::LateUpdate() {
    if (!ActivePathController) return;
    LookAhead();
    if (!Camera) return;
    const float part = engine::Clock::Delta() * kSmoothing;
    ReadMetadata();
    SmoothedCameraLookDir = Lerp(SmoothedCameraLookDir, CameraLookDir, part);
    SmoothedCameraDistance = Lerp(SmoothedCameraDistance, CameraDistance, part);
    SmoothedCameraTargetOffset = Lerp(SmoothedCameraTargetOffset, CameraTargetOffset, part);

    TargetSmoothedPosition = Lerp(TargetSmoothedPosition, Goal(), engine::Clock::Delta() * TargetSmoothing);
    if (PathPointRoot) PathPointRoot->SetPosition(ActivePathController->Target()->Position());
    Aim();
}

// The camera only looks ahead on the main path.
Vec3 MapCameraController::Goal() const {
    const bool is_main = dynamic_cast<ScrollablePathController*>(ActivePathController.Get());
    return is_main ? LookAheadPosition : ActivePathController->Target()->Position();
}

void MapCameraController::LookAhead() {
    const SplineFollower& follower = *ActivePathController->Follower;
    // At or below the threshold, the last direction stays, so the camera doesn't swing round when
    // scrolling stops.
    if (follower.Speed() > LookAheadDirectionalSpeedThreshold)
        MovementDirection = follower.MovementDirection == SplineFollower::Direction::Backward ? -1.0f : 1.0f;
    LookAheadPosition = Lerp(LookAheadPosition, Ahead(), engine::Clock::Delta() * kSmoothing);
}

Vec3 MapCameraController::Ahead() const {
    const float here = ActivePathController->Follower->Distance();
    // At distance 50 with a LookAheadDistance of 5, this is the point at 55 when moving forward,
    // and at 45 when moving backward.
    return ActivePathController->Spline->At(here + LookAheadDistance * MovementDirection);
}

void MapCameraController::ReadMetadata() {
    if (const CameraMetadataFollower* look = ScrollableMetadataController) {
        CameraLookDir = look->CameraLookDir;
        CameraDistance = look->CamDistance;
        CameraTargetOffset = look->CameraTargetOffset;
    } else {
        // Without settings from the path, the target offset keeps its last value.
        if (CameraPositionTarget) CameraLookDir = CameraPositionTarget->Position();
        CameraDistance = MaxCameraDistanceFromNode;
    }
}

void MapCameraController::Aim() {
    // The smoothed direction is a blend and can be shorter than 1, which would bring the camera
    // too close. From target (0, 0, 0), direction (0, 0.6, -0.8) and distance 40 give (0, 24,
    // -32).
    const Vec3 place = TargetSmoothedPosition + Normalized(SmoothedCameraLookDir) * SmoothedCameraDistance;
    Camera->GetObject()->SetPosition(place);
    Camera->GetObject()->SetRotation(
        LookAlong(Normalized(TargetSmoothedPosition + SmoothedCameraTargetOffset - place)));
}

void MapCameraController::CameraTransitioned() {
    // A snap that is still waiting is dropped, so that only the latest one runs.
    snap_.Stop();
    snap_ = Start(Snap());
}

engine::Routine MapCameraController::Snap() {
    co_await engine::NextFrame();
    // The path can have been left during the frame of waiting.
    if (!ActivePathController) co_return;
    ReadMetadata();
    SmoothedCameraLookDir = CameraLookDir;
    SmoothedCameraDistance = CameraDistance;
    SmoothedCameraTargetOffset = CameraTargetOffset;
    // Has to come before Goal(), which returns this position on the main path.
    LookAheadPosition = Ahead();
    TargetSmoothedPosition = Goal();
    if (Camera) Aim();
}

void MapCameraController::OnSingletonDestroy() {
    MonoSingleton::OnSingletonDestroy();
    // There is nothing to give back if Awake() found no camera, or if the listener is already
    // gone.
    if (!has_listener_ || AudioListenerSingleton::IsNull()) return;
    AudioListenerSingleton::Instance()->GetObject()->SetParent(LastAudioListenerRoot);
}

}  // namespace game
