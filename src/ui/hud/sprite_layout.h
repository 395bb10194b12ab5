#pragma once
// Lays out the child sprites in a row or a column, so that together they fill the sprite of this object.

#include "engine/view/renderer.h"

namespace game {

class SpriteLayout final : public engine::Component {
public:
    engine::Vec2 Padding;  // subtracted from the width and height that the children fill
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

// Marks a child that SpriteLayout ignores.
class SpriteLayoutElement final : public engine::Component {
    DESCRIBE(SpriteLayoutElement, base(engine::Component))
};

}  // namespace game
