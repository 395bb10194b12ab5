/*
 * Blends one block picture into another and runs such effects in stages. The hook on an animator
 * state calls UpdateBlock on entry, update and exit, which shows the current BlendFactor, and it
 * tells the effect controller when the state begins or ends. The stage controller fills in a
 * stage's material, starts its effect, and afterwards moves on: PreviousStage is then the stage
 * just played and CurrentStage the one to play next. The glow of a moving block uses the same
 * material class and eases towards a target over several frames.
 */
#include "board/fx/block_transition.h"

#include <cmath>

#include "engine/scene/reference.h"

namespace game {

REGISTER(BlockTransitionMaterialController)
REGISTER(BlockAnimationEvents)
REGISTER(MultiStageAnimationVFXController)
REGISTER(BlockVFXController)
REGISTER(BoardBlockVFXController)
REGISTER(BlockBucketVFXData)

// ---- Blending pictures ----

void BlockTransitionMaterialController::UpdateBlock() {
    if (!MainSpriteRenderer) return;
    // The pictures are swapped halfway, when the flash is at its peak. Without an EndSprite the
    // first picture stays.
    const bool has_turned = BlendFactor >= 0.5f && EndSprite;
    MainSpriteRenderer->SetSprite(has_turned ? EndSprite : StartSprite);
    // The picture is brightest in the middle of the transition.
    const float turning = 1 - std::min(std::abs(BlendFactor - 0.5f) / std::max(HeadFade + TailFade, 0.01f), 1.0f);
    // With both fades at 0.2, a BlendFactor of 0.3 gives 1 - 0.2 / 0.4 = 0.5 white. At exactly 0
    // and 1 only Glow counts, since with wide fades a resting picture would otherwise stay partly
    // white.
    MainSpriteRenderer->SetWhite(std::max(Glow, BlendFactor > 0 && BlendFactor < 1 ? turning : 0));
    // Starts from the present overrides, so values not set here are kept.
    engine::MaterialValues values = MainSpriteRenderer->Overrides();
    values.SetFloat("_Blend", BlendFactor);
    values.SetFloat("_TailFade", TailFade);
    values.SetFloat("_HeadFade", HeadFade);
    values.SetFloat("_Glow", Glow);
    values.SetTexture("_DestTex", EndSprite);
    values.SetTexture("_NoiseTex", NoiseTexture);
    values.SetTexture("_GradientMap", GradientMap);
    MainSpriteRenderer->SetOverrides(values);
}

void BlockAnimationEvents::OnStateEnter(engine::Animator& animator) {
    // References that are already set take precedence; the animator's object is searched only for
    // those left empty.
    if (!MaterialSettings) MaterialSettings = animator.Get<BlockTransitionMaterialController>();
    if (!VFXController) VFXController = animator.Get<AnimationDrivenVFXController>();
    if (Mode == EventMode::PlayAnim && VFXController) VFXController->OnAnimationStart();
    OnStateUpdate(animator);
}

void BlockAnimationEvents::OnStateUpdate(engine::Animator&) {
    if (MaterialSettings) MaterialSettings->UpdateBlock();
}

void BlockAnimationEvents::OnStateExit(engine::Animator& animator) {
    // Shows the last BlendFactor before the controller resets or ends the effect.
    OnStateUpdate(animator);
    if (!VFXController) return;
    if (Mode == EventMode::Reset)
        VFXController->PostReset();
    else
        VFXController->OnAnimationEnd();
}

// ---- Stages ----

BlockTransitionProperties* MultiStageAnimationVFXController::Stage(int index) {
    return index >= 0 && index < StageCount() ? &StageProperties[size_t(index)] : nullptr;
}

AnimationDrivenVFXController* MultiStageAnimationVFXController::CurrentStageController() const {
    return CurrentStage >= 0 && CurrentStage < StageCount() ? StageProperties[size_t(CurrentStage)].VFXController.Get()
                                                            : nullptr;
}

// Hides all stages first, so that at most the current one is visible afterwards.
void MultiStageAnimationVFXController::SetVisible(bool visible) {
    for (const BlockTransitionProperties& stage : StageProperties)
        if (stage.VFXController) stage.VFXController->SetVisible(false);
    if (AnimationDrivenVFXController* now = visible ? CurrentStageController() : nullptr) now->SetVisible(true);
}

// After the last stage CurrentStage wraps to 0: with three stages, this holds when PreviousStage
// is 2 and CurrentStage is 0.
bool MultiStageAnimationVFXController::LastStagePlayed() const {
    return StageCount() > 0 && CurrentStage == 0 && PreviousStage + 1 == StageCount();
}

void MultiStageAnimationVFXController::PlayStageByIndex(int index, float delay) {
    Start(PlayStage(index, delay, false));
}

// CurrentStage already is the next stage, because PlayStageInternal advances it when a stage ends.
void MultiStageAnimationVFXController::PlayNextStage(float delay) {
    Start(PlayStage(CurrentStage, delay, false));
}

engine::Routine MultiStageAnimationVFXController::PlayNextStageAndWaitForCompletion(float delay,
                                                                                    bool waitForPreviousState) {
    co_await PlayStage(CurrentStage, delay, waitForPreviousState);
}

engine::Routine MultiStageAnimationVFXController::PlayStage(int index, float delay, bool waitForPreviousState) {
    while (waitForPreviousState && CurrentStageRoutine) co_await engine::NextFrame();
    // Tested after the wait above, during which the object may have been deactivated.
    if (!GetObject()->ActiveInHierarchy()) co_return;
    // The local handle makes this call wait for its own stage, even if another call replaces
    // CurrentStageRoutine meanwhile.
    const engine::TaskHandle step = Start(PlayStageInternal(index, delay, waitForPreviousState));
    CurrentStageRoutine = step;
    while (step) co_await engine::NextFrame();
}

engine::Routine MultiStageAnimationVFXController::PlayStageInternal(int index, float delay, bool waitForPreviousState) {
    if (delay > 0) co_await engine::Seconds(delay);
    BlockTransitionProperties* stage = Stage(index);
    if (!stage) co_return;
    StageStartedEvent.Raise(this, {index});
    // The stage before is left only if it differs, so replaying a stage doesn't end its own effect
    // first.
    if (const BlockTransitionProperties* before = index != PreviousStage ? Stage(PreviousStage) : nullptr)
        if (before->VFXController) before->VFXController->OnExitStage(false);
    SetMaterialProperties(stage->MaterialController, *stage);
    const engine::Ref<AnimationDrivenVFXController> effect = stage->VFXController;
    if (effect) effect->PlayCollectionVFX();
    if (waitForPreviousState)
        while (effect && effect->IsCollectionVFXActive()) co_await engine::NextFrame();
    else
        co_await engine::NextFrame();
    // Advances only after the wait, so LastStagePlayed doesn't report a stage that is still being
    // waited for.
    PreviousStage = index;
    CurrentStage = (index + 1) % StageCount();
}

// Jumps to a stage without playing its effect. Here CurrentStage becomes the index itself, not the
// one after it, so PlayNextStage would then play this same stage.
void MultiStageAnimationVFXController::SetStage(int index) {
    BlockTransitionProperties* stage = Stage(index);
    if (!stage) return;
    PreviousStage = std::exchange(CurrentStage, index);
    if (const BlockTransitionProperties* before = index != PreviousStage ? Stage(PreviousStage) : nullptr)
        if (before->VFXController) before->VFXController->OnExitStage(false);
    SetMaterialProperties(stage->MaterialController, *stage);
    if (stage->VFXController) stage->VFXController->Reset();
}

void MultiStageAnimationVFXController::SetMaterialProperties(BlockTransitionMaterialController* materialController,
                                                             const BlockTransitionProperties& properties) {
    if (!materialController) return;
    using Source = BlockTransitionProperties::SpriteSource;
    const engine::SpriteRenderer* elemental = materialController->ElementalSpriteRenderer;
    // Existing leaves the material's sprite as it is, and so does Elemental when no elemental
    // renderer is set.
    const auto take = [&](engine::Sprite& sprite, Source source, const engine::Sprite& own) {
        if (source == Source::Elemental && elemental) sprite = elemental->Sprite();
        if (source == Source::Override) sprite = own;
    };
    take(materialController->StartSprite, properties.StartSpriteSource, properties.OverrideStartSprite);
    take(materialController->EndSprite, properties.EndSpriteSource, properties.OverrideEndSprite);
    materialController->ElementalAction = properties.ElementalAction;
    materialController->PostAnimAction = properties.PostAnimAction;
    materialController->UnderlyingSprite = properties.UnderlyingSprite;
}

void MultiStageAnimationVFXController::SetElementalSpriteOnAllStages(
    engine::Ref<engine::SpriteRenderer> elementalRenderer) {
    for (const BlockTransitionProperties& stage : StageProperties)
        if (stage.MaterialController) stage.MaterialController->ElementalSpriteRenderer = elementalRenderer;
}

// ---- Light around a moving block ----

void BoardBlockVFXController::SetGlow(float glow) {
    // Stored even without a material, as BlendGlowToTarget needs this value to change for its loop
    // to end.
    GlowCurrent = glow;
    if (!PullMaterialController) return;
    PullMaterialController->Glow = glow;
    PullMaterialController->UpdateBlock();
}

// One routine is enough: it reads GlowTarget anew each frame, so a running blend turns towards the
// new target.
void BoardBlockVFXController::StartGlowBlend(float target) {
    GlowTarget = target;
    if (!IsBlendingGlow) Start(BlendGlowToTarget());
}

engine::Routine BoardBlockVFXController::BlendGlowToTarget() {
    IsBlendingGlow = true;
    while (std::abs(GlowTarget - GlowCurrent) > 0.01f) {
        // Covers a share of the remaining distance: at 60 frames per second, 8 / 60 or about 13%
        // per frame. The clamp prevents overshooting in frames longer than 1/8 second. Such steps
        // only approach the target, hence the 0.01 limit and the exact value set at the end.
        SetGlow(engine::Lerp(GlowCurrent, GlowTarget, engine::Clamp01(engine::Clock::Delta() * 8)));
        co_await engine::NextFrame();
    }
    SetGlow(GlowTarget);
    IsBlendingGlow = false;
}

// Impact particles come from the lowest block only, but each landing block fades its glow.
void BoardBlockVFXController::EndDestinationMove(int stackIndex) {
    if (stackIndex == 0) PlayImpactParticles();
    StartGlowBlend(0);
}

}  // namespace game
