#pragma once
// Fog over a part of the world. It closes in and lifts again, or changes at once.

#include "engine/scene/reference.h"
#include "engine/view/renderer.h"

namespace game {

class FogController final : public engine::Component {
public:
    float CloseFogFade = 0, CloseFogAlpha = 0;  // while it is there,
    float FarFogFade = 0, FarFogAlpha = 0;      // and while it isn't
    float FogFadeTime = 0.5f, FogAlphaTime = 2;
    engine::Ref<engine::Renderer> FogRenderer;
    engine::Color FogColor;

    // Without `instant` it takes its time. A change that is under way turns to the new goal.
    void EnableFog(bool enabled, bool instant);
    engine::Routine EnableFog(bool enabled);  // ends when it is done

    bool Fogged() const { return fogged_; }

    DESCRIBE(FogController, base(engine::Component),
             fields(CloseFogFade, FarFogFade, CloseFogAlpha, FarFogAlpha, FogFadeTime, FogAlphaTime, FogRenderer,
                    FogColor))

private:
    // How softly it meets what stands in it, and how thick it is.
    struct Density {
        float fade = 0, alpha = 0;
    };

    void SetTarget(bool enabled);
    void SetFogToTarget();
    void Apply();
    engine::Routine Change();

    bool fogged_ = false;
    Density now_, target_;
    engine::TaskHandle change_;
};

}  // namespace game
