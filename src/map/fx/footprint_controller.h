#pragma once
// Footprints on the ground that lead to a node from the one before it. They appear one after the other when it opens,
// and stay.

#include "engine/view/renderer.h"

namespace game {

class FootprintController final : public engine::Renderer {
public:
    float Completion = 1;      // the part of the way that has some
    float FadeInTime = 0.85f;  // seconds for all of it
    bool PlayingTrail = false;
    engine::Sprite sprite;  // of one

    void SetIncomplete() { Set(0); }
    void CompleteInstant() { Set(1); }
    engine::Routine PlayTrailAnim();

    void Draw(engine::Painter& painter, const Stand& stand) const override;
    void OnDisable() override;

    DESCRIBE(FootprintController, base(Renderer), fields(Completion, FadeInTime, sprite))

private:
    void Set(float completion);
    double lit_since_ = -100;  // they glow for a while
};

}  // namespace game
