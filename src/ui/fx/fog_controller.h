#pragma once
// Fog over a part of the world. It fades in and out, or changes at once.

#include "engine/scene/reference.h"
#include "engine/view/renderer.h"

namespace game {

class FogController final : public engine::Component {
public:
    // Alpha is how thick the fog is. Fade has no visible effect: the renderer ignores it. "Close" are the values with
    // fog, "Far" those without.
    float CloseFogFade = 0, CloseFogAlpha = 0;
    float FarFogFade = 0, FarFogAlpha = 0;
    float CurrentFogFade = 0, CurrentFogAlpha = 0;
    float FogFadeTime = 0.5f, FogAlphaTime = 2;
    engine::Ref<engine::Renderer> FogRenderer;
    engine::Color FogColor;

    // Without `instant`, the fog fades. A fade that is still running turns towards the new values.
    void EnableFog(bool enabled, bool instant);
    engine::Routine EnableFog(bool enabled);  // returns when the fade has ended
    void SetFogToTarget();                    // skips the fade
    void UpdateMaterialPropertyBlock();       // applies the current values to the renderer

    bool Fogged() const { return fogged_; }
    bool IsTransitioning() const { return bool(transition_); }

    DESCRIBE(FogController, base(engine::Component),
             fields(CloseFogFade, FarFogFade, CloseFogAlpha, FarFogAlpha, CurrentFogFade, CurrentFogAlpha, FogFadeTime,
                    FogAlphaTime, FogRenderer, FogColor))

private:
    engine::Routine Transition();

    bool fogged_ = false;
    float TargetFogFade = 0, TargetFogAlpha = 0;
    engine::TaskHandle transition_;
};

}  // namespace game
