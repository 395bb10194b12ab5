/*
 * Mixes a dirty and a clean look by one amount and writes the result into shared materials, found
 * by name and grouped by what they colour. SetBlend() either jumps to the target or starts a
 * coroutine that steps the amount each frame until it arrives. The flag that marks this blend is
 * also what keeps it going, so disabling the component ends it.
 */
#include "map/fx/water_material_animator.h"

#include "engine/view/material_values.h"
#include "map/fx/blend.h"

namespace game {

using engine::MaterialValues;

REGISTER(WaterMaterialAnimator)

void WaterMaterialAnimator::SetBlend(float target, bool instant) {
    BlendTarget = target;
    if (instant) {
        BlendAmount = target;
        UpdateState();
    } else if (!is_blending_) {
        // A running blend reads BlendTarget every frame, so it needs no second start.
        Start(Blend(target));
    }
}

engine::Routine WaterMaterialAnimator::Blend(float target) {
    BlendTarget = target;
    for (is_blending_ = true; is_blending_; co_await engine::NextFrame()) {
        // Clearing the flag doesn't skip the update below, so the final amount still reaches the
        // materials.
        if (BlendStep(BlendAmount, BlendTarget, BlendSmoothingFactor)) is_blending_ = false;
        UpdateState();
    }
}

void WaterMaterialAnimator::UpdateState() {
    const auto color = [this](engine::Color Look::* which) { return Lerp(Dirty.*which, Clean.*which, BlendAmount); };
    // Takes a field by member pointer, so that both looks are read the same way: the default
    // ScumOffset of 1.2 and 6 gives 3.6 at a blend of 0.5.
    const auto number = [this](float Look::* which) { return engine::Lerp(Dirty.*which, Clean.*which, BlendAmount); };
    const auto each = [](const std::vector<std::string>& materials, auto change) {
        for (const std::string& material : materials)
            if (!material.empty()) change(MaterialValues::Shared(material));
    };
    each(MainWaterMaterials, [&](MaterialValues& water) {
        water.SetColor("_ColorA", color(&Look::TintMain));
        water.SetColor("_ColorB", color(&Look::TintPattern));
        water.SetColor("_ScumColor", color(&Look::TintScum));
        water.SetColor("_FoamColor", color(&Look::TintFoam));
        water.SetFloat("_DesaturateLightmap", BlendAmount);
        water.SetFloat("_ScumLevelOffset", number(&Look::ScumOffset));
        water.SetFloat("_ScumEdgeSoftness", number(&Look::ScumSoftness));
    });
    each(PipeWaterMaterials, [&](MaterialValues& pipe) {
        pipe.SetColor("_TintColor", color(&Look::TintPipeMain));
        pipe.SetColor("_WaterColor", color(&Look::TintPipePattern));
    });
    each(ParticleMaterials, [&](MaterialValues& drops) { drops.SetColor("_TintColor", color(&Look::ParticleColor)); });
    each(WhirlpoolMaterials, [&](MaterialValues& whirlpool) {
        whirlpool.SetColor("_TintColor", color(&Look::WhirlpoolTint));
        whirlpool.SetColor("_WaterColor", color(&Look::WhirlpoolColor));
    });
    each(FogMaterials, [&](MaterialValues& fog) { fog.SetColor("_TintColor", color(&Look::FogColor)); });
}

}  // namespace game
