#pragma once
// Fog over an area of the map, and particles. SetFogDisable() and WaitForFogDisable() lift the fog and then play the
// particles; SetFogDisableSmooth() only lifts the fog.

#include "engine/anim/particles.h"
#include "engine/scene/reference.h"

namespace game {

class AreaFogController final : public engine::Component {
public:
    std::vector<std::string> blendMaterials;
    std::vector<engine::Ref<engine::Particles>> particleSystems;
    float smoothTime = 1;  // seconds
    float targetThreshold = 0.01f;
    float longestTransition = 10;  // seconds, after which the fog jumps to its target
    float darken = 0, darkenTarget = 1;
    bool inTransition = false, fogSetToEnable = true;

    void Initialise();
    void SetFogEnable() { SetFog(true); }
    void SetFogDisable();
    void SetFogEnableSmooth() { Glide(true); }
    void SetFogDisableSmooth() { Glide(false); }
    engine::Routine WaitForFogEnable();  // both WaitFor functions end when the transition is over
    engine::Routine WaitForFogDisable();
    void SetParticlesEnabled();
    void SetParticlesDisabled();
    void SetShaderPivotVariables();

    void OnDisable() override { inTransition = false; }

    DESCRIBE(AreaFogController, base(engine::Component),
             fields(blendMaterials, smoothTime, targetThreshold, longestTransition), optional(particleSystems),
             method(Initialise, SetFogEnable, SetFogDisable, SetFogEnableSmooth, SetFogDisableSmooth,
                    SetParticlesEnabled, SetParticlesDisabled))

private:
    void SetFog(bool enabled);
    void Glide(bool enabled);
    engine::Routine Transition();
    void Show();
};

}  // namespace game
