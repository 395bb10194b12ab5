#include "map/hub/hub_camera.h"

#include "core/input_gate.h"
#include "engine/core/clock.h"
#include "engine/platform/device.h"

namespace game {

using engine::Clamp01;
using engine::Lerp;
using engine::Vec2;
using engine::Vec3;
using enum PannableHubCameraController::HubCameraState;

REGISTER(PannableHubCameraController)

void PannableHubCameraController::EnableCamera() {
    if (PanGesture) return;
    SetCameraPosition(CameraInitialPosition);
    PanGesture = std::make_unique<engine::PanGesture>(0.1f);
    PanGesture->Changed.Add(this, &PannableHubCameraController::PanGestureUpdate);
    engine::Gestures::Add(*PanGesture);
}

void PannableHubCameraController::DisableCamera() {
    PanGesture = nullptr;
    CameraVelocity = {};
    if (CurrentState == ActiveTouch) CurrentState = Idle;
}

void PannableHubCameraController::PanGestureUpdate(const engine::Gesture& gesture) {
    const bool is_over = CurrentState == ActiveTouch && gesture.State() == engine::GestureState::Ended;
    const bool is_drag =
        gesture.State() == engine::GestureState::Began || gesture.State() == engine::GestureState::Executing;
    if (CurrentState == FocussingOnPoint || !HubCamera) return;
    // The end of a drag counts even if drags are no longer permitted. Otherwise the camera would stay in ActiveTouch.
    if (!is_over && !(is_drag && EventSystemSingleton::PermitDrag())) return;
    const Vec3 forward = HubCamera->GetObject()->Rotation() * Vec3(0, 0, 1);
    const Vec2 away = Normalized(Vec2{forward.x, forward.z}), side{-away.y, away.x};
    // The ground follows the finger.
    const auto way = [&](Vec2 drag) { return away * -drag.y + side * drag.x; };
    const float height = std::max(engine::Device().screen_size.y, 1.0f);
    switch (gesture.State()) {
        case engine::GestureState::Began:
            CurrentState = ActiveTouch;
            CameraVelocity = {};
            break;
        case engine::GestureState::Executing: {
            // The farther past the edge, the slower the camera. In a direction without any allowance, a drag doesn't
            // move it at all.
            const auto room = [](float allowance, float used) {
                return allowance == 0 ? 0 : (allowance - used) / allowance;
            };
            const Vec2 damping{room(OvershootAllowance.x, CurrentOvershoot.x),
                               room(OvershootAllowance.y, CurrentOvershoot.y)};
            CameraVelocity = way(gesture.Delta()) * damping * (DragActiveScale / height);
            break;
        }
        case engine::GestureState::Ended:
            CurrentState = Idle;
            CameraVelocity = way(gesture.Velocity()) * (DragReleaseScale / height);
            break;
        default:
            break;
    }
}

// ---- Moving ----

void PannableHubCameraController::Update() {
    if (!CameraHandle) return;
    const Vec3 place = CameraHandle->LocalPosition();
    SetCameraPosition(Vec2{place.x, place.z} + CameraVelocity * engine::Clock::Delta());
    CameraVelocity = Lerp(CameraVelocity, Vec2(), Clamp01(engine::Clock::Delta() * ReleaseSpeedBraking));
}

Vec2 PannableHubCameraController::Clamped(Vec2 place, Vec2 allowance) const {
    return {std::clamp(place.x, LeftBounds - allowance.x, std::max(RightBounds, LeftBounds) + allowance.x),
            std::clamp(place.y, LowerBounds - allowance.y, std::max(UpperBounds, LowerBounds) + allowance.y)};
}

void PannableHubCameraController::SetCameraPosition(Vec2 newPosition) {
    if (!CameraHandle) return;
    Vec2 place = Clamped(newPosition, OvershootAllowance);
    if (CurrentState == ActiveTouch) {
        const Vec2 inside = Clamped(newPosition, {});
        CurrentOvershoot = {std::abs(place.x - inside.x), std::abs(place.y - inside.y)};
    } else {
        const Vec2 inside = Clamped(place, {});
        if (inside != place) place = ProcessReturningToBounds(place, inside);
        CurrentOvershoot = {};
    }
    CameraHandle->SetLocalPosition({place.x, CameraHandle->LocalPosition().y, place.y});
}

// Returns a place that is one frame's step closer to the edge, and stops coasting in that direction.
Vec2 PannableHubCameraController::ProcessReturningToBounds(Vec2 from, Vec2 to) {
    const float part = Clamp01(engine::Clock::Delta() * OvershootReturnSpeed);
    const auto back = [part](float& velocity, float from, float to) {
        if (from == to) return from;
        velocity = 0;
        return engine::Lerp(from, to, part);
    };
    return {back(CameraVelocity.x, from.x, to.x), back(CameraVelocity.y, from.y, to.y)};
}

engine::Routine PannableHubCameraController::FocusOnPoint(Vec3 focusTarget, float speed) {
    if (!CameraHandle || !HubCamera) co_return;
    constexpr float kArrivalDistance = 0.5f;
    CameraVelocity = {};
    // The movement can be stopped at any moment. The player must be able to drag the camera again after that.
    struct Focussing {
        engine::Ref<PannableHubCameraController> camera;
        ~Focussing() {
            if (camera) camera->CurrentState = Idle;
        }
    } const focussing{this};
    CurrentState = FocussingOnPoint;
    // The camera has to move by the distance from the ground point in the centre of the screen to the target.
    const Vec3 eye = HubCamera->GetObject()->Position(), way = HubCamera->GetObject()->Rotation() * Vec3(0, 0, 1);
    const Vec3 middle = way.y < 0 ? eye + way * (eye.y / -way.y) : eye;
    const Vec3 handle = CameraHandle->LocalPosition();
    Vec2 place{handle.x, handle.z};
    const Vec2 target = place + Vec2{focusTarget.x - middle.x, focusTarget.z - middle.z};
    while (Distance(place, target) > kArrivalDistance) {
        place = Lerp(place, target, Clamp01(engine::Clock::Delta() * FocusOnPointSpeed * speed));
        SetCameraPosition(place);
        co_await engine::NextFrame();
    }
}

}  // namespace game
