/*
 * Divides the sprite's size, less the padding, equally among the children and places them side by
 * side around the centre. Changes of children or parent don't lay out at once but start a routine
 * that calls Recalculate in the next frame.
 */
#include "ui/hud/sprite_layout.h"

namespace game {

using engine::Vec2;

REGISTER(SpriteLayout)
REGISTER(SpriteLayoutElement)

void SpriteLayout::Init() {
    Renderer = Get<engine::SpriteRenderer>();
}

void SpriteLayout::RecalculateSoon() {
    if (GetObject()->ActiveInHierarchy()) Start(DeferredRecalculate());
}

engine::Routine SpriteLayout::DeferredRecalculate() {
    co_await engine::NextFrame();
    Recalculate();
}

void SpriteLayout::Recalculate() {
    // Recalculate can also be called before OnStart has found the renderer.
    if (!Renderer) Init();
    std::vector<engine::Object*> cells;
    for (engine::Object* child : GetObject()->Children())
        if (!child->Get<SpriteLayoutElement>()) cells.push_back(child);
    if (!Renderer || cells.empty()) return;

    const float count = float(cells.size());
    const Vec2 room = Renderer->Size() - Padding;
    const Vec2 cell{room.x / (Horizontal ? count : 1), room.y / (Vertical ? count : 1)};
    // Three cells of width 20 start at -20, followed by 0 and 20. A column starts at the top and
    // goes down.
    Vec2 place{Horizontal ? (1 - count) * cell.x / 2 : 0, Vertical ? (count - 1) * cell.y / 2 : 0};
    for (engine::Object* object : cells) {
        auto* sprite = object->Get<engine::SpriteRenderer>();
        if (!sprite) continue;
        object->SetLocalScale({1, 1, 1});
        object->SetLocalPosition(place);
        sprite->SetSize(cell);
        if (Horizontal) place.x += cell.x;
        if (Vertical) place.y -= cell.y;
    }
}

}  // namespace game
