#pragma once
// Footprints on the ground that lead to a node from the previous one. They appear one by one when the node opens, and
// stay.

#include "engine/view/renderer.h"

namespace game {

class FootprintController final : public engine::Renderer {
public:
    float Completion = 1;      // share of the way that has footprints
    float FadeInTime = 0.85f;  // seconds for the whole way
    bool PlayingTrail = false;
    engine::Sprite sprite;  // a single footprint

    void SetIncomplete() { Set(0); }
    void CompleteInstant() { Set(1); }
    engine::Routine PlayTrailAnim();

    void Draw(engine::Painter& painter, const DrawContext& context) const override;
    void OnDisable() override;

    DESCRIBE(FootprintController, base(Renderer), fields(Completion, FadeInTime, sprite))

private:
    void Set(float completion);
    double lit_since_ = -100;  // when the footprints began to appear, for their glow
};

}  // namespace game
