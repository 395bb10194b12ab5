/*
 * SpriteGlow writes its outline into the material overrides of the sprite beside it, and
 * Billboarder sets its object's rotation from the current scene camera.
 */
#pragma once
// Effects for sprites in the scene: a glowing outline, and turning towards the camera.

#include "engine/view/renderer.h"

namespace game {

class SpriteGlow final : public engine::Component {
public:
    engine::Color GlowColor;
    int OutlineWidth = 1;

    void UpdateOutline(bool outline);

    void OnEnable() override;
    // Written again at each update, so changes to GlowColor or OutlineWidth show without another
    // call.
    void Update() override { UpdateOutline(true); }
    void OnDisable() override { UpdateOutline(false); }

    DESCRIBE(SpriteGlow, base(engine::Component), fields(GlowColor, OutlineWidth))

private:
    engine::Ref<engine::SpriteRenderer> spriteRenderer;
};

class Billboarder final : public engine::Component {
public:
    bool OnlyUpdateOnStart = false;

    void UpdateOrientation();

    // Turns the sprite once even if OnlyUpdateOnStart stops the later updates.
    void OnStart() override { UpdateOrientation(); }
    void Update() override;

    DESCRIBE(Billboarder, base(engine::Component), fields(OnlyUpdateOnStart))
};

}  // namespace game
