#pragma once
// The lake that gave the game its name, at the hour that gave it the other half: hills, far lights and their
// reflections under the first stars. It lies behind the screens of the start and fills its rectangle.
//
// The picture alone is "painted:lakeland"; "painted:lakeland,night" is the same place later, and "lakeland,stars" when
// all of them are lit.

#include "engine/draw/sprite.h"
#include "engine/ui/graphic.h"

namespace game {

class Lakeland final : public engine::Graphic {
public:
    void Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) override;
    bool IsSolidAt(engine::Vec2) const override { return false; }
    void Awake() override;
    void OnStart() override;  // what flies over it sets out

    static constexpr float kShore = 0.47f;  // where land and water meet on the far side, as a part of the height
    static constexpr float kBank = 0.19f;   // how high our own shore is, about

private:
    engine::Sprite picture_;

    DESCRIBE(Lakeland, base(engine::Graphic))
};

}  // namespace game
