#pragma once
// The lake at dusk that the game is named after: hills, distant lights and their reflections under the first stars. It
// is the background of the first screens and of hatching, and fills its rectangle.
//
// The picture itself is "painted:lakeland". "painted:lakeland,night" is a night without stars, "painted:lakeland,stars"
// one with very many. "painted:wide_lakeland" shows more of the lake on both sides, in fewer pixels.

#include "engine/draw/sprite.h"
#include "engine/ui/graphic.h"

namespace game {

class Lakeland final : public engine::Graphic {
public:
    void Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) override;
    bool IsSolidAt(engine::Vec2) const override { return false; }
    void Awake() override;
    void OnStart() override;  // starts the particles among its children

    static constexpr float kShore = 0.47f;  // height of the far shore, as a share of the picture's height
    static constexpr float kBank = 0.19f;   // approximate height of the near shore, likewise

private:
    engine::Sprite picture_;

    DESCRIBE(Lakeland, base(engine::Graphic))
};

}  // namespace game
