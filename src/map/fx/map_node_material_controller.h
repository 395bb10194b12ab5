#pragma once
// The looks of a node on the ground, with transitions between them: closed, open, won, and won with no medal left to
// earn.

#include "engine/view/renderer.h"

namespace game {

// The disc of a node. Its colours and glow are material values, which MapNodeMaterialController writes.
class MapNodeModel final : public engine::Renderer {
public:
    engine::Sprite sprite;
    float width = 205;  // land units

    void Draw(engine::Painter& painter, const DrawContext& context) const override;
    void OnStart() override;

    DESCRIBE(MapNodeModel, base(Renderer), fields(sprite, width))
};

class MapNodeMaterialController final : public engine::Component {
public:
    enum class DisplayState { Locked, Active, Completed, Aced };
    struct Look {
        engine::Color Tint, Glow;
        float ReflectionPower = 1, Metallic = 0;
    };

    engine::Color LockedTintColor{0.05629227f, 0.1604424f, 0.2169811f}, LockedGlowColor{0.08018869f, 0.398319f, 1, 0};
    engine::Color ActiveTintColor{0.2279726f, 0.3638946f, 0.4433962f}, ActiveGlowColor{0.08018869f, 0.398319f, 1, 1};
    engine::Color CompletedTintColor{0.2279726f, 0.3638946f, 0.4433962f},
        CompletedGlowColor{0.08018869f, 0.398319f, 1, 0};
    engine::Color AcedTintColor{0.5188679f, 0.3791727f, 0}, AcedGlowColor{1, 0.4744589f, 0, 0.5607843f};
    float BlendSpeed = 8;  // per second

    DisplayState CurrentState = DisplayState::Locked;
    void SetState(DisplayState newState, bool instant);
    void UpdateMaterial();
    bool IsBlending() const { return is_blending_; }
    const Look& Current() const { return current_; }

    void OnDisable() override { is_blending_ = false; }

    DESCRIBE(MapNodeMaterialController, base(engine::Component),
             fields(LockedTintColor, LockedGlowColor, ActiveTintColor, ActiveGlowColor, CompletedTintColor,
                    CompletedGlowColor, AcedTintColor, AcedGlowColor, BlendSpeed))

private:
    Look LookOf(DisplayState state) const;
    engine::Routine Blend();

    Look current_, target_;
    float blend_current_ = 0, blend_target_ = 0;
    bool is_blending_ = false;
};

}  // namespace game
