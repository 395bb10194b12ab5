/*
 * Runs an effect's animation in two halves around the moment when the effect acts, and moves a
 * pooled object along curves. PlayAnimation() raises the start event, waits for the first half,
 * raises the completion event and then waits for the second. The lerp methods share
 * AnimatedObject: it has to be fetched before LerpToDestination() and released with the type it
 * was requested as.
 */
#include "combat/hud/combat_effect_procedural_animation.h"

#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"

namespace game {

namespace {

ProceduralAnimPool* RunningPool() {
    // Without a board there is no pool, so callers must accept null.
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board ? board->AnimPool() : nullptr;
}

}  // namespace

engine::Routine CombatEffectProceduralAnimation::PlayAnimation() {
    if (CombatSystemBase::IsNull() || !CombatSystemBase::Instance()->CombatFlow) co_return;
    CEPAStartedEvent.Raise(this, {EffectType});
    co_await PlayPreModiferAppicationAnimation();
    CEPACompleteEvent.Raise(this, {EffectType});
    co_await PlayPostModiferAppicationAnimation();
}

engine::Routine TransformLerpCEPA::LerpToDestination() {
    if (!AnimatedObject || !DestinationTransform) co_return;
    AnimatedObject->SetActive(true);
    const engine::Vec3 start = AnimatedObject->Position();
    const float distance = engine::Distance(start, DestinationTransform->Position());
    // Keeps the divisions below from dividing by zero. The object is already visible and stays
    // where it is.
    if (distance <= 0 || Speed <= 0) co_return;
    // The flight time is fixed at the start: 20 units at speed 10 take 2 seconds, even if the
    // destination moves away meanwhile.
    const float duration = distance / Speed;
    for (float elapsed = 0; elapsed <= duration; elapsed += engine::Clock::Delta()) {
        // Either object may be destroyed between two frames.
        if (!AnimatedObject || !DestinationTransform) co_return;
        const float progress = elapsed / duration;
        const engine::Vec3 place = engine::Lerp(start, DestinationTransform->Position(), ProgressCurve.At(progress));
        AnimatedObject->SetPosition(place + engine::Vec3(XOffsetCurve.At(progress), YOffsetCurve.At(progress)));
        co_await engine::NextFrame();
    }
}

void TransformLerpCEPA::GetAnimatedObject(ParticleType type) {
    ReleaseAnimatedObject(type);
    ProceduralAnimPool* pool = RunningPool();
    if (!pool) return;
    AnimatedObject = pool->RequestObject(type);
    if (!AnimatedObject) return;
    AnimatedObject->SetParent(GetObject(), engine::Keep::Local);
    AnimatedObject->SetLocalPosition({});
}

void TransformLerpCEPA::ReleaseAnimatedObject(ParticleType type) {
    if (!AnimatedObject) return;
    if (ProceduralAnimPool* pool = RunningPool()) {
        pool->ReleaseObject(type, AnimatedObject.Get());
        AnimatedObject = nullptr;
    }
}

}  // namespace game
