#pragma once
// The camera of the town. The player drags it. After the release, it coasts and slows down. It can be pulled a little
// past the edge, and then returns. Code can move it to a building.

#include "core/base/singleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/camera.h"
#include "engine/ui/gesture.h"

namespace game {

class PannableHubCameraController final : public engine::Component {
public:
    // ---- Set in the scene. The camera is attached to the handle, which moves along its parent's x and z ----
    engine::Ref<engine::Camera> HubCamera;
    engine::Ref<engine::Object> CameraHandle;
    engine::Vec2 CameraInitialPosition;
    float DragActiveScale = 1800, DragReleaseScale = 90;  // camera speed for a drag, and after its release
    float ReleaseSpeedBraking = 5, FocusOnPointSpeed = 3, OvershootReturnSpeed = 6;  // per second
    float LeftBounds = 0, RightBounds = 0, LowerBounds = 0, UpperBounds = 0;
    engine::Vec2 OvershootAllowance{4, 0};

    enum class HubCameraState { Idle, ActiveTouch, FocussingOnPoint };
    HubCameraState CurrentState = HubCameraState::Idle;
    engine::Vec2 CurrentOvershoot, CameraVelocity;

    void EnableCamera();  // also moves the camera to its initial position
    void DisableCamera();
    // Moves the point to the centre, as far as the bounds allow. Ends on arrival.
    engine::Routine FocusOnPoint(engine::Vec3 focusTarget, float speed);

    void SetCameraPosition(engine::Vec2 newPosition);
    engine::Vec2 ProcessReturningToBounds(engine::Vec2 from, engine::Vec2 to);
    void PanGestureUpdate(const engine::Gesture& gesture);

    void Update() override;

    DESCRIBE(PannableHubCameraController, base(engine::Component),
             fields(HubCamera, CameraHandle, CameraInitialPosition, DragActiveScale, DragReleaseScale,
                    ReleaseSpeedBraking, FocusOnPointSpeed, OvershootReturnSpeed, LeftBounds, RightBounds, LowerBounds,
                    UpperBounds, OvershootAllowance))

private:
    engine::Vec2 Clamped(engine::Vec2 place, engine::Vec2 allowance) const;

    std::unique_ptr<engine::PanGesture> PanGesture;
};

}  // namespace game
