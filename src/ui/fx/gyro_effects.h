#pragma once
// Objects that move when the player tilts the device, as if they had depth. On a device without a gyroscope they stay
// where they are.

#include "engine/core/object.h"

namespace game {

// Shifts its object.
class GyroParallaxer final : public engine::Component {
public:
    bool ApplyHorizontal = true, ApplyVertical = true;
    float HorizontalScale = 1, VerticalScale = 1;  // units, for a device that is turned by half a circle
    float MovementSpeed = 1;                       // per second
    engine::Vec3 StartingLocalPosition;

    void OnStart() override { StartingLocalPosition = GetObject()->LocalPosition(); }
    void Update() override;

    DESCRIBE(GyroParallaxer, base(engine::Component),
             fields(ApplyHorizontal, ApplyVertical, HorizontalScale, VerticalScale, MovementSpeed))
};

// Turns its object about its x and y axes. Angles are in degrees.
class GyroRotator final : public engine::Component {
public:
    bool ApplyHorizontal = true, ApplyVertical = true;
    float HorizontalScale = 1, VerticalScale = 1, MovementSpeed = 1;  // both scales are multiplied by the speed
    float MaxRotationX = 5, MaxRotationY = 5;

    // Follows how fast the device turns, instead of how it is held, and then swings back.
    bool AvoidGimbalLock = false;
    float SmoothingFactor = 4, ResetSmoothingFactor = 0.5f;  // per second: towards the new rotation, and back

    void OnEnable() override { XRotation = YRotation = 0; }
    void Update() override;

    DESCRIBE(GyroRotator, base(engine::Component),
             fields(ApplyHorizontal, ApplyVertical, HorizontalScale, VerticalScale, MovementSpeed, MaxRotationX,
                    MaxRotationY, AvoidGimbalLock, SmoothingFactor, ResetSmoothingFactor))

private:
    float XRotation = 0, YRotation = 0;
};

}  // namespace game
