#pragma once
// The effects of squares and crosses: the board dims, the shape lights up, a word flies, and the blocks burst.

#include "board/fx/block_transition.h"

namespace game {

class SpecialPatternVFXController final : public engine::Component {
public:
    engine::Ref<MultiStageAnimationVFXController> PatternAnimation;
    engine::Ref<engine::Object> PatternVFXCross;
    engine::Ref<BlockTransitionMaterialController> FlashMaterialController, ExplosionMaterialController;

    engine::Routine PlayPatternVFX(engine::Ref<engine::SpriteRenderer> targetSpriteRenderer, bool crossCenter);

    DESCRIBE(SpecialPatternVFXController, base(Component),
             fields(PatternAnimation, PatternVFXCross, FlashMaterialController), optional(ExplosionMaterialController))
};

class ShapeHighlightController final : public engine::Component {
public:
    engine::Ref<engine::Animator> HighlightAnimator;
    bool IsPlaying = false;
    engine::Routine PlayHighlight(float pace = 1);
    void AnimationComplete() { IsPlaying = false; }

    static inline const engine::Expects<ShapeHighlightController> expects{{"Play", {"AnimationComplete"}}};
    DESCRIBE(ShapeHighlightController, base(Component), fields(HighlightAnimator), method(AnimationComplete))
};

// Hook on the state that follows the highlight's animation. Tells the controller that the highlight has ended.
class ShapeHighlightEvent final : public engine::StateHook {
public:
    engine::Ref<ShapeHighlightController> Controller;
    void OnStateEnter(engine::Animator& animator) override;
    DESCRIBE(ShapeHighlightEvent, base(engine::StateHook), optional(Controller))
};

// Keeps a word near the edge of the board completely on the screen.
class SpecialFlyingText final : public engine::Component {
public:
    engine::Ref<engine::Object> TextHolder;
    void SetTextPosition();
    DESCRIBE(SpecialFlyingText, base(Component), fields(TextHolder), method(SetTextPosition))
};

class SpecialFlyingTexts final : public engine::Component {
public:
    std::vector<engine::Ref<engine::Animator>> CrossCutFXs, SquareStrikeFXs;
    engine::Ref<engine::Animator> FreeCross, FreeSquare;
    void PlayCrossCutFX(engine::Vec3 position);
    void PlaySquareStrikeFX(engine::Vec3 position);

    DESCRIBE(SpecialFlyingTexts, base(Component), fields(CrossCutFXs, SquareStrikeFXs))
};

// Tints a picture. An animation can change the colour in every frame.
class MeshFXColorPropertySetterAnimatable final : public engine::Component {
public:
    engine::Color TintColor;
    void SetColor(engine::Color colour);

    void OnEnable() override { Update(); }
    void Update() override;

    DESCRIBE(MeshFXColorPropertySetterAnimatable, base(Component), fields(TintColor))
};

// A picture that circles around its parent, and spins the other way.
class TransitionItemProxy final : public engine::Component {
public:
    float RotationSpeed = 100;  // degrees per second
    engine::Ref<engine::SpriteRenderer> ProxyRenderer;
    void SetSprite(const engine::Sprite& sprite);

    void Update() override;

    DESCRIBE(TransitionItemProxy, base(Component), fields(RotationSpeed), optional(ProxyRenderer))
};

}  // namespace game
