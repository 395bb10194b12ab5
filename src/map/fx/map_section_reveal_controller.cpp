/*
 * Holds one blend value between dark and lit, and writes it to shared materials and, on request,
 * to probe groups, which mix two stored sets of coefficients for their receivers. Two coroutines
 * do this over time: one eases the value towards a target, the other shows whatever value an
 * animation has set, frame by frame. Each runs while its own flag is set, so clearing the flag
 * ends it. Without the section component, nothing is shown.
 */
#include "map/fx/map_section_reveal_controller.h"

#include "engine/view/material_values.h"
#include "map/fx/blend.h"
#include "navigation/state_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(LightmapScenarioSectionRuntime, CustomLightProbeGroup, MapSectionRevealController)

// ---- Probes ----

void CustomLightProbeGroup::AssignProbeCoefficients(float) {
    const size_t width = size_t(CoeffWidth), depth = size_t(CoeffDepth), count = size_t(CoeffLength) * width * depth;
    // Both sets must cover every probe, or the last result stays and the receivers aren't called.
    // Two probes of 3 channels with 9 coefficients need 54 numbers in each set.
    if (ProbeCoefficientsA.size() < count || ProbeCoefficientsB.size() < count || count == 0) return;
    SavedProbes.assign(size_t(CoeffLength), {});
    for (size_t probe = 0; probe < SavedProbes.size(); ++probe)
        for (size_t channel = 0; channel < std::min<size_t>(width, LightProbe::kChannels); ++channel)
            for (size_t i = 0; i < std::min<size_t>(depth, LightProbe::kCoefficients); ++i) {
                // Coefficients lie together by channel, and channels by probe: with 3 channels of
                // 9, coefficient 4 of channel 2 in probe 1 is at 4 + 9 * (2 + 3 * 1) = 49. The
                // stored sizes set the stride, even where the loops copy fewer.
                const size_t at = i + depth * (channel + width * probe);
                SavedProbes[probe].values[channel][i] =
                    engine::Lerp(ProbeCoefficientsA[at], ProbeCoefficientsB[at], LightBlend);
            }
    for (const engine::Ref<engine::Object>& object : ReceiverObjects)
        if (auto* receiver = object ? object->Get<ICustomLightProbeReceiver>() : nullptr)
            receiver->ApplyProbeData(SavedProbes);
}

void CustomLightProbeGroup::Grab(const std::vector<LightProbe>& scene, std::vector<float>& into) {
    into.clear();
    for (const LightProbe& probe : scene)
        for (const auto& channel : probe.values) into.insert(into.end(), std::begin(channel), std::end(channel));
    // Both sets share these sizes and the last grab sets them, so both must be taken from the same
    // number of probes.
    CoeffLength = int(scene.size());
    CoeffWidth = LightProbe::kChannels;
    CoeffDepth = LightProbe::kCoefficients;
}

// ---- A part of the land ----

const engine::Expects<MapSectionRevealController> MapSectionRevealController::expects{
    {"Reveal", {"StartAnimatorDrive", "StopAnimatorDrive"}}};

void MapSectionRevealController::Awake() {
    ScenarioSectionRuntime = Get<LightmapScenarioSectionRuntime>();
    RevealAnimator = Get<engine::Animator>();
}

void MapSectionRevealController::Show(bool probes_too) {
    if (!ScenarioSectionRuntime) return;
    bool has_materials = false;
    for (const std::string& material : ScenarioSectionRuntime->RemappedMaterials) {
        if (material.empty()) continue;
        engine::MaterialValues::Shared(material).SetFloat("_LightmapBlend", CurrentLightmapBlend);
        has_materials = true;
    }
    if (!probes_too || !has_materials) return;
    for (const engine::Ref<CustomLightProbeGroup>& group : ProbeGroups) {
        if (!group) continue;
        group->LightBlend = CurrentLightmapBlend;
        group->AssignProbeCoefficients(CurrentLightmapBlend);
    }
}

void MapSectionRevealController::SetLightBlend(float target) {
    LightmapBlendTarget = CurrentLightmapBlend = target;
    Show(false);
    is_blending_ = false;
}

void MapSectionRevealController::BlendTo(float target) {
    LightmapBlendTarget = target;
    // A running blend reads the target anew each frame, so it just changes course; a second one
    // would move the value twice per frame.
    if (!is_blending_) Start(Blend());
}

engine::Routine MapSectionRevealController::Blend() {
    for (is_blending_ = true; is_blending_; co_await engine::NextFrame()) {
        const bool there = BlendStep(CurrentLightmapBlend, LightmapBlendTarget, LightmapBlendSmoothing);
        Show(!there);
        if (there) is_blending_ = false;
    }
}

// Also starts the usual blend, because the map's animation doesn't change the light itself. Besides, IsBlending() would
// otherwise be false until the animation calls StartAnimatorDrive(), and callers that wait for the end wouldn't wait.
void MapSectionRevealController::RevealUsingAnimator() {
    BlendTo(1);
    engine::Play(RevealAnimator, "Reveal", this);
}

void MapSectionRevealController::ResetUsingAnimator() {
    LightmapBlendTarget = CurrentLightmapBlend = 0;
    if (RevealAnimator) RevealAnimator->Trigger("Reset");
    is_blending_ = false;
}

void MapSectionRevealController::StartAnimatorDrive() {
    // A repeated call while driven would add a second loop and play the sound again.
    if (animator_driven_ || !ScenarioSectionRuntime) return;
    animator_driven_ = true;
    if (StateManager::IsState<State::Map>()) ZXAudioManager::PlayOneShot(SoundEvent::MapReveal);
    Start(FollowAnimator());
}

engine::Routine MapSectionRevealController::FollowAnimator() {
    for (; animator_driven_; co_await engine::NextFrame()) Show(true);
}

}  // namespace game
