#pragma once
// Covers the screen except for a round hole, which closes and opens.

#include "engine/scene/reference.h"
#include "engine/ui/graphic.h"

namespace game {

// Paints everything outside of the hole in its own colour, with a rim around the hole.
class TransitionMask final : public engine::Graphic {
public:
    engine::Color rim;
    float opening = 1;  // 0: closed; 1: the hole is just larger than the rectangle

    void Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) override;
    bool IsSolidAt(engine::Vec2 local_point) const override { return false; }

    DESCRIBE(TransitionMask, base(engine::Graphic), fields(rim, opening))
};

class TransitionMaskController final : public engine::Component {
public:
    void StartTransition(bool transitionIn);  // true covers the screen, false uncovers it

    bool InTransition() const { return in_transition_; }
    float MaskScale() const { return mask_scale_; }  // 0: closed

    void OnStart() override;

private:
    engine::Routine MaskTransition(bool transitionIn);
    void UpdateAspectRatio();
    float OpenScale() const { return aspect_ratio_ * 4.5f; }
    void SetMaskScale(float scale);

    engine::Ref<TransitionMask> MaskImage;
    float InTransitionTime = 0.5f;
    float OutTransitionTime = 0.25f;

    bool in_transition_ = false;
    float mask_scale_ = 0, aspect_ratio_ = 0.625f;  // of the screen: width / height
    engine::TaskHandle routine_;

    DESCRIBE(TransitionMaskController, base(engine::Component), fields(MaskImage, InTransitionTime, OutTransitionTime))
};

}  // namespace game
