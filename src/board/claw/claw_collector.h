#pragma once
// The claw. It drops from its rail, closes around what lies there, rises and opens. It only collects what it still
// holds at the top: some things slip out on the way.

#include "board/claw/rail_control.h"
#include "board/claw/single_spawners.h"
#include "engine/anim/animator.h"
#include "engine/physics/collider.h"

namespace game {

class ClawCollector final : public ICollector, public engine::IZoneHandler2D {
public:
    // ---- Components ----
    engine::Ref<RailControl> RailController;
    engine::Ref<engine::RigidBody2D> ClawBaseRigidBody;
    // The length of these joints decides how far the fingers are open.
    engine::Ref<engine::SpringJoint2D> ClosingSpringJointLeft, ClosingSpringJointRight;
    engine::Ref<engine::SliderJoint2D> SliderJoint;  // lowers and raises the claw
    engine::Ref<ClawItemSpawner> ItemSpawner;
    engine::Ref<engine::Animator> StarAnimator;  // the star meter: the fuller it is, the faster it plays

    // ---- Settings ----
    float OpenClawDistance = 5, ClosedClawDistance = 1, ClawDistanceThreshold = 0.05f;
    float TimeToOpenClaw = 0.1f, TimeToCloseClaw = 1, TimeToWaitBeforeRaising = 2;  // seconds
    float MaximumRaiseSpeed = 5, MaxRaisingTorque = 1000, RaiseTimeToMaxSpeed = 0.5f;
    float MinimumSpeedConsideredZero = 0.01f;  // the square of a speed
    // A weak or a strong grip, and the chance of the strong one in percent.
    float MinSpringFrequency = 2, MaxSpringFrequency = 3, MaxSpringFrequencyChance = 60;

    float ClawClosingVelocityLeft = 0, ClawDropVelocity = 0;
    int ItemSpawnCount = 0;             // how full the star meter is
    bool ProcessingCollection = false;  // while true, things that enter or leave the claw don't change Collection

    engine::Routine Collect() override;
    engine::Routine ProcessCollectables() override;
    void CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e) override {}
    void IncrementItemSpawnCount(int IncrementValue) override;

    bool IsClawInMotion() const;
    void SetSpringFrequency();
    void DropClaw();
    engine::Routine CloseClaw();
    engine::Routine RaiseClaw();
    engine::Routine OpenClaw();

    void OnStart() override;
    void OnZoneEntered(engine::Collider2D& collider) override;
    void OnZoneLeft(engine::Collider2D& collider) override;

    DESCRIBE(ClawCollector, base(ICollector),
             fields(RailController, ClawBaseRigidBody, ClosingSpringJointLeft, ClosingSpringJointRight, SliderJoint,
                    ItemSpawner, StarAnimator, OpenClawDistance, ClosedClawDistance, ClawDistanceThreshold,
                    TimeToOpenClaw, TimeToCloseClaw, TimeToWaitBeforeRaising, MaximumRaiseSpeed, MaxRaisingTorque,
                    RaiseTimeToMaxSpeed, MinimumSpeedConsideredZero, MinSpringFrequency, MaxSpringFrequency,
                    MaxSpringFrequencyChance))

private:
    engine::Routine WaitUntilStill();
    engine::Routine MoveFingers(float distance, float time);
    engine::Routine SpawnSpecial();

    std::vector<engine::Ref<engine::Collider2D>> inside_;  // in the claw; a thing leaves with its last collider
    engine::TaskHandle closing_;
};

}  // namespace game
