#pragma once
// Lays the sprites below it out in a row or a column, so that together they fill its own.

#include "engine/view/renderer.h"

namespace game {

class SpriteLayout final : public engine::Component {
public:
    engine::Vec2 Padding;  // taken off its width and its height
    bool Horizontal = false, Vertical = false;

    void Init();
    void Recalculate();

    void OnStart() override { Init(); }
    void OnChildrenChanged() override { RecalculateSoon(); }
    void OnParentChanged(engine::Keep) override { RecalculateSoon(); }

    DESCRIBE(SpriteLayout, base(engine::Component), fields(Padding, Horizontal, Vertical), method(Recalculate))

private:
    void RecalculateSoon();
    engine::Routine DeferredRecalculate();

    engine::Ref<engine::SpriteRenderer> Renderer;
};

// On a child that the layout leaves alone.
class SpriteLayoutElement final : public engine::Component {
    DESCRIBE(SpriteLayoutElement, base(engine::Component))
};

}  // namespace game
