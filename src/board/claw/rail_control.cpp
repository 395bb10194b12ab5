/*
 * Turns the value of a UI slider into the speed of the joint that moves the carriage. Initialise
 * subscribes to the slider, and each change sets the speed anew, so nothing has to poll it. Reset
 * bypasses the joint and places the bodies directly.
 */
#include "board/claw/rail_control.h"

namespace game {

REGISTER(RailControl)

void RailControl::Initialise() {
    if (!RailSliderControl || !RailSlider) return;
    // Avoids a second subscription if Initialise is called again.
    RailSliderControl->Changed.Remove(this, &RailControl::RailControlValueChanged);
    RailSliderControl->Changed.Add(this, &RailControl::RailControlValueChanged);
}

// Reads the slider rather than the argument: a value of 0.5 with a MaxSliderSpeed of 4 gives a
// speed of 2.
void RailControl::RailControlValueChanged(float) {
    if (RailSliderControl && RailSlider) RailSlider->SetSpeed(RailSliderControl->Value() * MaxSliderSpeed);
}

void RailControl::SliderControlReleased() {
    if (RailSliderControl) RailSliderControl->SetValue(0);
}

void RailControl::SetEnabled(bool Enable) {
    if (RailSliderControl) RailSliderControl->SetInteractable(Enable);
    // The joint would otherwise keep its last speed while the slider is locked.
    if (!Enable && RailSlider) RailSlider->SetSpeed(0);
}

void RailControl::Reset() {
    const auto to_middle = [](const engine::Ref<engine::RigidBody2D>& body) {
        if (!body) return;
        const engine::Vec3 place = body->GetObject()->Position();
        body->GetObject()->SetPosition({0, place.y, place.z});
    };
    // The bodies are moved one after the other, which would stretch an active spring.
    if (RailAnchorSpring) RailAnchorSpring->SetEnabled(false);
    to_middle(RailBaseRigidBody);
    to_middle(RailSwingRigidBody);
    if (RailAnchorSpring) RailAnchorSpring->SetEnabled(true);
}

engine::Routine RailControl::ReturnToRestPositionRoutine() {
    // ClawCollector::DropClaw has frozen the carriage. Once it is free, RailSlider keeps it upright and at its height.
    if (RailBaseRigidBody && RailSlider) RailBaseRigidBody->SetFrozen(false);
    co_return;
}

}  // namespace game
