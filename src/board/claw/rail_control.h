#pragma once
// The rail that carries the claw. The player drags a slider, and the carriage rolls that way, with the claw below it.

#include "board/core/collector.h"
#include "engine/physics/joint.h"
#include "ui/controls/small_controls.h"

namespace game {

class RailControl final : public IGameController {
public:
    // The carriage, and the part that swings from it.
    engine::Ref<engine::RigidBody2D> RailBaseRigidBody, RailSwingRigidBody;
    engine::Ref<engine::SpringJoint2D> RailAnchorSpring;
    engine::Ref<CustomSlider> RailSliderControl;
    engine::Ref<engine::SliderJoint2D> RailSlider;
    float MaxSliderSpeed = 1;  // speed with the slider at 1

    void Initialise() override;
    void Reset() override;  // moves the carriage back to the middle
    void RailControlValueChanged(float Value);
    void SliderControlReleased();
    void SetEnabled(bool Enable);  // whether the player can move the claw
    void ReturnToRestPosition() { Start(ReturnToRestPositionRoutine()); }
    engine::Routine ReturnToRestPositionRoutine();

    void OnStart() override { Initialise(); }

    DESCRIBE(RailControl, base(IGameController),
             fields(RailBaseRigidBody, RailSliderControl, RailSlider, MaxSliderSpeed),
             optional(RailSwingRigidBody, RailAnchorSpring), method(SliderControlReleased))
};

}  // namespace game
