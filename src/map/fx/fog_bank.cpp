/*
 * Draws three swaying clouds whose opacity follows the fog controller's darken and the visibility
 * of the land.
 */
#include "map/fx/fog_bank.h"

#include "engine/anim/endless.h"
#include "map/land/ground_painter.h"
#include "map/land/land.h"

namespace game {

using engine::Sprite;

REGISTER(FogBank)

void FogBank::OnStart() {
    // One below the order that a node's disc takes at the same place, so the clouds stay behind
    // it.
    SetSortingOrder(MapLens::OrderAt(GetObject()->Position()) - 1);
}

void FogBank::Draw(engine::Painter& painter, const DrawContext& context) const {
    const GroundPainter ground(painter);
    const engine::Vec3 place = GetObject()->Position();
    // Without a controller the clouds have full density.
    const float thick = (fog ? fog->darken : 1) * Land::VisibilityAt(place);
    if (!ground || thick < 0.01f) return;
    static const Sprite clouds[] = {Sprite::Parse("painted:mist,0"), Sprite::Parse("painted:mist,1"),
                                    Sprite::Parse("painted:mist,2")};
    // The depth shifts the phase, so banks at different depths don't sway in step.
    const float time = engine::EndlessTime() + place.z;
    const engine::Color color = Tint(context);
    for (int i = 0; i < 3; ++i) {
        // At a width of 420, the clouds stand at -140, 0 and 140, and each sways by up to 14.
        const float aside = (float(i) - 1) * width / 3 + 14 * std::sin(time * 0.4f + float(i) * 2);
        const float size = height * (i == 1 ? 1.15f : 0.9f + 0.05f * std::sin(time * 0.5f + float(i)));
        ground.Stand(clouds[i], place + engine::Vec3(aside / MapLens::kLandUnits, 0, 0), size,
                     engine::Paint(color.WithAlpha(color.a * thick)), {.up = -size * 0.1f});
    }
}

}  // namespace game
