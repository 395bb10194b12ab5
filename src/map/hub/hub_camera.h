#pragma once
// The eye over the town. A drag moves it; released, it glides on and brakes. A little past the edge it can be pulled,
// and comes back by itself. Code can lead it to a building.

#include "core/base/singleton.h"
#include "engine/scene/reference.h"
#include "engine/ui/camera.h"
#include "engine/ui/gesture.h"

namespace game {

class PannableHubCameraController final : public engine::Component {
public:
    // ---- Of the scene. What is moved is the handle, along its own x and z; the camera hangs on it ----
    engine::Ref<engine::Camera> HubCamera;
    engine::Ref<engine::Object> CameraHandle;
    engine::Vec2 CameraInitialPosition;
    float DragActiveScale = 1800, DragReleaseScale = 90;  // how far a drag across the screen leads, and its glide
    float ReleaseSpeedBraking = 5, FocusOnPointSpeed = 3, OvershootReturnSpeed = 6;  // a second
    float LeftBounds = 0, RightBounds = 0, LowerBounds = 0, UpperBounds = 0;
    engine::Vec2 OvershootAllowance{4, 0};

    enum class HubCameraState { Idle, ActiveTouch, FocussingOnPoint };
    HubCameraState CurrentState = HubCameraState::Idle;
    engine::Vec2 CurrentOvershoot, CameraVelocity;

    void EnableCamera();  // and back to where it begins
    void DisableCamera();
    engine::Routine FocusOnPoint(engine::Vec3 focusTarget, float speed);  // over when that place is in the middle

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
