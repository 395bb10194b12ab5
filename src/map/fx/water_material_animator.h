#pragma once
// Water that is murky until it is cleared: blends the colours of its materials between a dirty and a clean look.

#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class WaterMaterialAnimator final : public engine::Component {
public:
    struct Look {
        engine::Color TintMain, TintPattern, TintScum, TintFoam;  // of the water itself
        engine::Color TintPipeMain, TintPipePattern;
        engine::Color ParticleColor{0.5f, 0.5f, 0.5f};
        engine::Color WhirlpoolTint, WhirlpoolColor;
        engine::Color FogColor;
        float ScumOffset = 0, ScumSoftness = 0;
        DESCRIBE(WaterMaterialAnimator::Look,
                 fields(TintMain, TintPattern, TintScum, TintFoam, TintPipeMain, TintPipePattern, ParticleColor,
                        WhirlpoolTint, WhirlpoolColor, FogColor, ScumOffset, ScumSoftness))
    };
    std::vector<std::string> MainWaterMaterials, PipeWaterMaterials, ParticleMaterials, WhirlpoolMaterials,
        FogMaterials;
    Look Dirty{.ScumOffset = 1.2f, .ScumSoftness = 0.05f}, Clean{.ScumOffset = 6, .ScumSoftness = 1};
    float BlendSmoothingFactor = 4;  // per second
    float BlendAmount = 0;           // 0: dirty, 1: clean
    float BlendTarget = 0;

    void SetBlend(float target, bool instant);
    engine::Routine Blend(float target);  // ends when the target is reached
    void UpdateState();                   // applies BlendAmount to the materials
    bool IsBlending() const { return is_blending_; }

    void OnStart() override { UpdateState(); }
    void OnDisable() override { is_blending_ = false; }

    DESCRIBE(WaterMaterialAnimator, base(engine::Component),
             fields(MainWaterMaterials, PipeWaterMaterials, ParticleMaterials, WhirlpoolMaterials, FogMaterials, Dirty,
                    Clean, BlendSmoothingFactor, BlendAmount))

private:
    bool is_blending_ = false;
};

}  // namespace game
