/*
 * Shows one of two covers over a chapter and fades it out, and separately hides objects by the
 * height of the camera. SetDisplayStatus chooses the cover at once; FadeOutExternal starts a
 * routine that ends in the Disabled status. Both share Opacity, CapStatus and IsTransitioning.
 */
#include "map/fx/cavern_preview.h"

#include "core/optional_parts.h"
#include "engine/core/clock.h"
#include "engine/view/renderer.h"

namespace game {

REGISTER(CavernPreviewCapController, CavernOpaqueVisibilityController, CavernRoot)

namespace {

const std::string kTint = "_TintColor";

void Trigger(const engine::Ref<engine::Animator>& animator, const char* name) {
    if (animator) animator->Trigger(name);
}

}  // namespace

void CavernPreviewCapController::OnEnable() {
    Trigger(LoadingWidgetAnimatorFogged, "Reset");
    Trigger(LoadingWidgetAnimatorUnfogged, "Reset");
}

void CavernPreviewCapController::SetOpacity(const engine::Object* cap, float opacity) {
    // Stored even without a cap or renderer, because FadeOut counts down on this value and would
    // otherwise never end.
    Opacity = opacity;
    auto* renderer = cap ? cap->Get<engine::Renderer>() : nullptr;
    if (!renderer) return;
    // Starts from the present overrides, so that just the alpha of the tint changes.
    engine::MaterialValues values = renderer->Overrides();
    values.SetColor(kTint, values.GetColor(kTint).WithAlpha(opacity));
    renderer->SetOverrides(values);
}

void CavernPreviewCapController::SetDisplayStatus(DisplayStatus status) {
    // A fade left running would later hide the new cap and set the status to Disabled. A stopped
    // routine can't clear its own flag, so that is done here.
    fading_.Stop();
    IsTransitioning = false;
    const bool fogged = status == DisplayStatus::ShowFogged, unfogged = status == DisplayStatus::ShowUnfogged;
    // An earlier fade leaves its cap at opacity 0, so it has to be made opaque again.
    SetOpacity(fogged ? FoggedPreviewCap.Get() : unfogged ? UnfoggedPreviewCap.Get() : nullptr, 1);
    SetShown(FoggedPreviewCap, fogged);
    SetShown(UnfoggedPreviewCap, unfogged);
    if (!unfogged) Trigger(LoadingWidgetAnimatorFogged, "Reset");
    if (!fogged) Trigger(LoadingWidgetAnimatorUnfogged, "Reset");
    CapStatus = status;
}

void CavernPreviewCapController::FadeOutExternal() {
    if (CapStatus == DisplayStatus::Disabled) return;
    const bool fogged = CapStatus == DisplayStatus::ShowFogged;
    Trigger(fogged ? LoadingWidgetAnimatorFogged : LoadingWidgetAnimatorUnfogged, "Fade");
    // A repeated call during a fade triggers the animator again but doesn't restart the fade.
    if (!IsTransitioning) fading_ = Start(FadeOut(fogged ? FoggedPreviewCap : UnfoggedPreviewCap));
}

engine::Routine CavernPreviewCapController::FadeOut(engine::Ref<engine::Object> cap) {
    IsTransitioning = true;
    SetOpacity(cap, 1);
    while (Opacity >= 0.01f) {
        // Takes off a share of what is left. At 60 frames per second and a Smoothing of 4, a frame
        // keeps about 93%, so the fade lasts about 67 frames. Smoothing must be above 0 for it to
        // end.
        SetOpacity(cap, engine::Lerp(Opacity, 0.0f, engine::Clock::Delta() * Smoothing));
        co_await engine::NextFrame();
    }
    SetOpacity(cap, 0);
    IsTransitioning = false;
    SetShown(cap, false);
    CapStatus = DisplayStatus::Disabled;
}

void CavernOpaqueVisibilityController::Update() {
    if (!camera_ || VisibilityObjects.empty() || !VisibilityObjects.front()) return;
    // With the default values, objects show while the camera is 8 to 62 units above this one: at
    // 50, this gives 15, within 27; at 70, it gives 35, too high.
    const float above = camera_->Position().y - GetObject()->Position().y - DistanceOffset;
    WithinLowerBounds = above >= -DistanceThresholdLower;
    WithinUpperBounds = above <= DistanceThresholdUpper;
    for (const auto& object : VisibilityObjects) SetShown(object, WithinLowerBounds && WithinUpperBounds);
}

}  // namespace game
