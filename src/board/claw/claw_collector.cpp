/*
 * Runs a grab of the claw from the drop to the opening and keeps track of what it holds. Collect()
 * sets the order of the steps, and the zone callbacks update Collection as things enter or slip
 * out, until ProcessCollectables() freezes the list and collects what is left. The claw moves
 * through physics joints whose targets are changed step by step, so the sequence has to wait for
 * the body to come to rest. A full star meter adds a special item at the end.
 */
#include "board/claw/claw_collector.h"

#include <algorithm>

#include "board/claw/collectable_link.h"
#include "board/claw/combat_effect_collectable.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "engine/base/random.h"
#include "engine/core/clock.h"

namespace game {

REGISTER(ClawCollector)

void ClawCollector::OnStart() {
    if (StarAnimator) StarAnimator->speed = 0;
}

// ---- Contents of the claw ----

void ClawCollector::OnZoneEntered(engine::Collider2D& collider) {
    // Recorded even during processing, so that inside_ stays correct. A thing with several
    // colliders has several entries here, but only one in Collection.
    inside_.emplace_back(&collider);
    auto* collectable = collider.GetObject()->GetInParents<ICollectable>();
    if (ProcessingCollection || !collectable) return;
    if (!std::ranges::count(Collection, collectable, &engine::Ref<ICollectable>::Get))
        Collection.emplace_back(collectable);
}

void ClawCollector::OnZoneLeft(engine::Collider2D& collider) {
    // Also drops colliders that no longer exist, because `belongs` uses the remaining entries
    // without a null check.
    std::erase_if(inside_, [&](const auto& inside) { return !inside || inside.Get() == &collider; });
    auto* collectable = collider.GetObject()->GetInParents<ICollectable>();
    if (ProcessingCollection || !collectable) return;
    const auto belongs = [&](const auto& inside) {
        return inside->GetObject()->template GetInParents<ICollectable>() == collectable;
    };
    // Of a thing with three colliders, the first two may leave without effect; only the third
    // takes it out of Collection.
    if (std::ranges::any_of(inside_, belongs)) return;
    std::erase_if(Collection, [&](const auto& held) { return held.Get() == collectable; });
    if (auto* falling = dynamic_cast<CombatEffectCollectable*>(collectable)) falling->CanBreakCasings = true;
}

// ---- A grab ----

engine::Routine ClawCollector::Collect() {
    if (RailController) RailController->SetEnabled(false);
    SetSpringFrequency();
    DropClaw();
    // Gives the claw time to start falling. Without the pause, the next wait could find it still
    // at rest and end at once.
    co_await engine::Seconds(0.1f);
    co_await WaitUntilStill();
    // Closing runs beside the following steps, so the claw rises after TimeToWaitBeforeRaising
    // even if the fingers are still moving.
    closing_ = Start(CloseClaw());
    co_await engine::Seconds(TimeToWaitBeforeRaising);
    co_await RaiseClaw();
    if (RailController) co_await RailController->ReturnToRestPositionRoutine();
    // RaiseClaw() returns when the motor is near full speed, not when the claw is at the top, so
    // the wait for the end of the movement is here.
    co_await WaitUntilStill();
    co_await ProcessCollectables();
    // OpenClaw() changes the same joints and the same ClawClosingVelocityLeft, so a closing that
    // still runs would work against it.
    closing_.Stop();
    co_await OpenClaw();
    co_await SpawnSpecial();
    if (RailController) RailController->SetEnabled(true);
}

bool ClawCollector::IsClawInMotion() const {
    if (!ClawBaseRigidBody) return false;
    const engine::Vec2 speed = ClawBaseRigidBody->Velocity();
    // Compares squares, which saves the root: the limit of 0.01 stands for a speed of 0.1.
    return speed.x * speed.x + speed.y * speed.y > MinimumSpeedConsideredZero;
}

engine::Routine ClawCollector::WaitUntilStill() {
    constexpr float kClawTimeout = 8;  // seconds; a claw that is stuck and trembles would otherwise block the game
    co_await engine::UntilOrTimeout(kClawTimeout, [this] { return !IsClawInMotion(); });
}

void ClawCollector::SetSpringFrequency() {
    // Drawn once for both springs, so the two fingers have the same grip.
    const bool is_strong = engine::RandomFloat(0, 100) <= MaxSpringFrequencyChance;
    for (const auto& spring : {ClosingSpringJointLeft, ClosingSpringJointRight})
        if (spring) spring->SetFrequency(is_strong ? MaxSpringFrequency : MinSpringFrequency);
}

void ClawCollector::DropClaw() {
    if (!SliderJoint) return;
    if (RailController && RailController->RailBaseRigidBody) RailController->RailBaseRigidBody->SetFrozen(true);
    SliderJoint->SetUsesMotor(false);
}

engine::Routine ClawCollector::CloseClaw() {
    return MoveFingers(ClosedClawDistance, TimeToCloseClaw);
}
engine::Routine ClawCollector::OpenClaw() {
    return MoveFingers(OpenClawDistance, TimeToOpenClaw);
}

engine::Routine ClawCollector::MoveFingers(float distance, float time) {
    // Starts with the full stroke, not the real distance: |5 - 1| = 4 is above the threshold of
    // 0.05, so at least one step runs and then measures what is left.
    float remaining = std::abs(OpenClawDistance - ClosedClawDistance);
    while (ClosingSpringJointLeft && remaining > ClawDistanceThreshold) {
        co_await engine::PhysicsStep();
        // The joint can disappear during the wait, so it is checked again before use.
        if (!ClosingSpringJointLeft) co_return;
        const float next = engine::SmoothDamp(ClosingSpringJointLeft->Distance(), distance, ClawClosingVelocityLeft,
                                              time, engine::Clock::PhysicsStep());
        ClosingSpringJointLeft->SetDistance(next);
        if (ClosingSpringJointRight) ClosingSpringJointRight->SetDistance(next);
        remaining = std::abs(distance - next);
    }
}

engine::Routine ClawCollector::RaiseClaw() {
    if (!SliderJoint) co_return;
    SliderJoint->SetForce(MaxRaisingTorque);
    SliderJoint->SetSpeed(0);
    SliderJoint->SetUsesMotor(true);
    ClawDropVelocity = 0;
    // Upwards is negative. SmoothDamp nears its target ever more slowly, so 99 percent is enough:
    // with a MaximumRaiseSpeed of 5 the loop ends at -4.95.
    while (SliderJoint && SliderJoint->Speed() > -0.99f * MaximumRaiseSpeed) {
        co_await engine::PhysicsStep();
        if (!SliderJoint) co_return;
        SliderJoint->SetSpeed(engine::SmoothDamp(SliderJoint->Speed(), -MaximumRaiseSpeed, ClawDropVelocity,
                                                 RaiseTimeToMaxSpeed, engine::Clock::PhysicsStep()));
    }
}

namespace {

// Adds everything that is linked to these things, directly or through others.
std::vector<engine::Ref<ICollectable>> WithLinked(std::vector<engine::Ref<ICollectable>> things) {
    // Goes by index because the list grows during the loop, which would invalidate iterators. If A
    // is linked to B and B to C, [A] becomes [A, B] and then [A, B, C]. Things already listed
    // aren't added again, so circular links end too.
    for (size_t i = 0; i < things.size(); ++i) {
        if (!things[i]) continue;
        for (const CollectableLink* link : things[i]->GetObject()->GetAll<CollectableLink>()) {
            ICollectable* other = link->ConnectedCollectable;
            if (other && !std::ranges::count(things, other, &engine::Ref<ICollectable>::Get))
                things.emplace_back(other);
        }
    }
    return things;
}

}  // namespace

engine::Routine ClawCollector::ProcessCollectables() {
    ProcessingCollection = true;
    // Counts only what the claw holds; linked things are added afterwards.
    InvokeProcessingEvent(int(Collection.size()));
    const auto collection = WithLinked(Collection);
    // All Collect() routines start together, while the effects below are applied one after
    // another, in list order.
    for (const auto& item : collection)
        if (item) item->Start(item->Collect());
    for (const auto& item : collection)
        if (item) co_await item->ProcessCoroutine(true);
    constexpr float kSecondsLeft = 3;  // so that the particles of a collected thing can fade
    for (const auto& item : collection)
        if (item) item->GetObject()->DestroyLater(kSecondsLeft);
    Collection.clear();
    ProcessingCollection = false;
}

// ---- The star meter ----

void ClawCollector::IncrementItemSpawnCount(int IncrementValue) {
    if (Global::IsNull() || !Global::CConfig) return;
    const int full = Global::CConfig->SpecialSpawnCount;
    // The inner max keeps the upper bound from falling below 0, which std::clamp doesn't allow.
    // With 10 as full, 8 plus 5 stops at 10 and the animation plays at speed 1.
    ItemSpawnCount = std::clamp(ItemSpawnCount + IncrementValue, 0, std::max(full, 0));
    if (StarAnimator && full > 0) StarAnimator->speed = float(ItemSpawnCount) / float(full);
}

engine::Routine ClawCollector::SpawnSpecial() {
    if (Global::IsNull() || !Global::CConfig || !ItemSpawner) co_return;
    if (ItemSpawnCount < Global::CConfig->SpecialSpawnCount) co_return;
    // Emptied before the spawn, so that points gained while it runs count towards the next special
    // item.
    ItemSpawnCount = 0;
    if (StarAnimator) StarAnimator->speed = 0;
    co_await ItemSpawner->Spawn(nullptr);
}

}  // namespace game
