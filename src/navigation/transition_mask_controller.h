#pragma once
// Closes a round hole over the whole screen, and opens it again.

#include "engine/scene/reference.h"
#include "engine/ui/graphic.h"

namespace game {

// Everything but the hole, in its own colour, with a rim around the hole.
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
    void StartTransition(bool transitionIn);  // in: covers the screen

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
    float mask_scale_ = 0, aspect_ratio_ = 0.625f;  // of the screen: width to height
    engine::TaskHandle routine_;

    DESCRIBE(TransitionMaskController, base(engine::Component), fields(MaskImage, InTransitionTime, OutTransitionTime))
};

}  // namespace game
