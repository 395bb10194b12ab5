#pragma once
// Squares and crosses are an event: the board dims, the shape lights up, a word flies, and the blocks burst.

#include "board/fx/block_transition.h"

namespace game {

class SpecialPatternVFXController final : public engine::Component {
public:
    engine::Ref<MultiStageAnimationVFXController> PatternAnimation;
    engine::Ref<engine::Object> PatternVFXCross;
    engine::Ref<BlockTransitionMaterialController> FlashMaterialController, ExplosionMaterialController;

    engine::Routine PlayPatternVFX(engine::Ref<engine::SpriteRenderer> targetSpriteRenderer, bool crossCenter);

    DESCRIBE(SpecialPatternVFXController, base(Component),
             fields(PatternAnimation, PatternVFXCross, FlashMaterialController, ExplosionMaterialController))
};

class ShapeHighlightController final : public engine::Component {
public:
    engine::Ref<engine::Animator> HighlightAnimator;
    bool IsPlaying = false;
    engine::Routine PlayHighlight();
    void AnimationComplete() { IsPlaying = false; }

    DESCRIBE(ShapeHighlightController, base(Component), fields(HighlightAnimator), method(AnimationComplete))
};

class SpecialFlyingTexts final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Animator>> CrossCutFXs, SquareStrikeFXs;
    engine::Ref<engine::Animator> FreeCross, FreeSquare;
    void PlayCrossCutFX(engine::Vec3 position);
    void PlaySquareStrikeFX(engine::Vec3 position);

    DESCRIBE(SpecialFlyingTexts, base(Component), fields(CrossCutFXs, SquareStrikeFXs))
};

}  // namespace game
