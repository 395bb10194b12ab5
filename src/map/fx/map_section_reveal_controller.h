#pragma once
// Lights up a part of the land, for example when a node opens. The light is blended between dark, 0, and lit, 1: in the
// materials of that part, and on objects that are lit by probes. At a node of the main path, the mist lifts with it.
//
//   controller->SetLightBlend(1);               at once, but not on objects that are lit by probes
//   controller->PlayReveal();                   gradually
//   controller->RevealUsingAnimator();          with its animation

#include "engine/anim/animator.h"
#include "engine/scene/reference.h"

namespace game {

// The materials of a part of the land.
class LightmapScenarioSectionRuntime final : public engine::Component {
public:
    std::vector<std::string> RemappedMaterials;

    DESCRIBE(LightmapScenarioSectionRuntime, base(engine::Component), fields(RemappedMaterials))
};

// The light that reaches one point from all sides, as spherical harmonics: nine coefficients for each of three colours.
struct LightProbe {
    static constexpr int kChannels = 3, kCoefficients = 9;
    float values[kChannels][kCoefficients] = {};
};

class ICustomLightProbeReceiver {
public:
    virtual ~ICustomLightProbeReceiver() = default;
    virtual void ApplyProbeData(const std::vector<LightProbe>& probes) = 0;
};

class CustomLightProbeGroup final : public engine::Component {
public:
    std::vector<LightProbe> SavedProbes;                        // result of the last blend
    std::vector<float> ProbeCoefficientsA, ProbeCoefficientsB;  // for LightBlend 0 and 1, one probe after another
    // Numbers of probes, of channels and of coefficients.
    int CoeffLength = 0, CoeffWidth = LightProbe::kChannels, CoeffDepth = LightProbe::kCoefficients;
    std::vector<engine::Ref<engine::Object>> ReceiverObjects;
    float LightBlend = 0;

    void AssignProbeCoefficients(float);  // uses LightBlend and ignores the parameter
    void GrabLightProbesA(const std::vector<LightProbe>& scene) { Grab(scene, ProbeCoefficientsA); }
    void GrabLightProbesB(const std::vector<LightProbe>& scene) { Grab(scene, ProbeCoefficientsB); }

    void Awake() override { AssignProbeCoefficients(LightBlend); }

    DESCRIBE(CustomLightProbeGroup, base(engine::Component),
             fields(ProbeCoefficientsA, ProbeCoefficientsB, CoeffLength, CoeffWidth, CoeffDepth, ReceiverObjects,
                    LightBlend))

private:
    void Grab(const std::vector<LightProbe>& scene, std::vector<float>& into);
};

class MapSectionRevealController final : public engine::Component {
public:
    // Components of the same object, looked up on Awake.
    engine::Ref<LightmapScenarioSectionRuntime> ScenarioSectionRuntime;
    engine::Ref<engine::Animator> RevealAnimator;

    float LightmapBlendSmoothing = 4;  // higher: reaches the target sooner
    float LightmapBlendTarget = 0;
    float CurrentLightmapBlend = 0;  // the reveal animation can change it, too
    std::vector<engine::Ref<CustomLightProbeGroup>> ProbeGroups;

    void PlayReveal() { BlendTo(1); }
    void ToggleReveal() { BlendTo(LightmapBlendTarget == 1 ? 0.0f : 1.0f); }
    void SetLightBlend(float target);
    void RevealUsingAnimator();
    void ResetUsingAnimator();
    bool IsBlending() const { return is_blending_ || animator_driven_; }

    // ---- Called by the reveal animation ----
    void StartAnimatorDrive();
    void StopAnimatorDrive() { animator_driven_ = false; }

    void Awake() override;
    void OnDisable() override { is_blending_ = animator_driven_ = false; }

    static const engine::Expects<MapSectionRevealController> expects;
    DESCRIBE(MapSectionRevealController, base(engine::Component),
             fields(LightmapBlendSmoothing, CurrentLightmapBlend, ProbeGroups),
             method(PlayReveal, ToggleReveal, RevealUsingAnimator, ResetUsingAnimator, StartAnimatorDrive,
                    StopAnimatorDrive))

private:
    void BlendTo(float target);
    engine::Routine Blend();
    engine::Routine FollowAnimator();
    void Show(bool probes_too);

    bool is_blending_ = false, animator_driven_ = false;
};

}  // namespace game
