/*
 * Moves or turns objects with the device's motion sensors. GyroParallaxer eases towards a place
 * offset from its start; GyroRotator either takes its angles straight from the attitude, or adds
 * up turning rates into a goal that fades back to zero.
 */
#include "ui/fx/gyro_effects.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/platform/device.h"

namespace game {

REGISTER(GyroParallaxer, GyroRotator)

void GyroParallaxer::Update() {
    const engine::Quaternion tilt = engine::Device().attitude;
    const engine::Vec3 here = GetObject()->LocalPosition();
    engine::Vec3 goal{StartingLocalPosition.x, StartingLocalPosition.y, here.z};
    // A quaternion's x is the sine of half the angle: a turn of 60 degrees about x alone gives
    // 0.5, so half of HorizontalScale.
    if (ApplyHorizontal) goal.x += tilt.x * HorizontalScale;
    if (ApplyVertical) goal.y += tilt.y * VerticalScale;
    GetObject()->SetLocalPosition(engine::Lerp(here, goal, engine::Clock::Delta() * MovementSpeed));
}

void GyroRotator::Update() {
    engine::Object& self = *GetObject();
    if (!AvoidGimbalLock) {
        const engine::Quaternion tilt = engine::Device().attitude;
        const float x = ApplyHorizontal ? tilt.x * HorizontalScale * MovementSpeed : 0;
        const float y = ApplyVertical ? tilt.y * VerticalScale * MovementSpeed : 0;
        self.SetLocalAngles({std::clamp(x, -MaxRotationX, MaxRotationX), std::clamp(y, -MaxRotationY, MaxRotationY),
                             self.LocalAngles().z});
        return;
    }
    const engine::Vec3 rate = engine::Device().rotation_rate;
    XRotation = std::clamp(XRotation - rate.x, -MaxRotationX, MaxRotationX);
    YRotation = std::clamp(YRotation - rate.y, -MaxRotationY, MaxRotationY);
    const float step = engine::Clock::Delta();
    const auto approach = [&](float angle, float goal) {
        // DeltaAngle() takes the short way round, from 359 to 1 by 2 degrees. The clamp prevents
        // overshooting in a long frame: 0.5 s * 4 would be 2.
        return angle + engine::DeltaAngle(angle, goal) * engine::Clamp01(step * SmoothingFactor);
    };
    const engine::Vec3 angles = self.LocalAngles();
    self.SetLocalAngles({approach(angles.x, XRotation), approach(angles.y, YRotation), approach(angles.z, 0)});
    // The goal shrinks after use, so the object swings back once the device is still.
    XRotation = engine::Lerp(XRotation, 0.0f, step * ResetSmoothingFactor);
    YRotation = engine::Lerp(YRotation, 0.0f, step * ResetSmoothingFactor);
}

}  // namespace game
