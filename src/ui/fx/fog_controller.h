#pragma once
// Fog over a part of the world. It closes in and lifts again, or changes at once.

#include "engine/scene/reference.h"
#include "engine/view/renderer.h"

namespace game {

class FogController final : public engine::Component {
public:
    // How softly it meets what stands in it, and how thick it is: while it is there, and while it isn't.
    float CloseFogFade = 0, CloseFogAlpha = 0;
    float FarFogFade = 0, FarFogAlpha = 0;
    float CurrentFogFade = 0, CurrentFogAlpha = 0;
    float FogFadeTime = 0.5f, FogAlphaTime = 2;
    engine::Ref<engine::Renderer> FogRenderer;
    engine::Color FogColor;

    // Without `instant` it takes its time. A change that is under way turns to the new goal.
    void EnableFog(bool enabled, bool instant);
    engine::Routine EnableFog(bool enabled);  // ends when it is done
    void SetFogToTarget();                    // at once
    void UpdateMaterialPropertyBlock();       // shows the current values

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
