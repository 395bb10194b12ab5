// The icon for undo, white like the other small icons: "painted:undo".

#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace undo_sign {

using engine::Vec2;

// An arc that is open to the left, with an arrowhead at its upper end.
void PaintUndo(engine::Painting& p, std::string_view) {
    p.MeasureFromCenter();
    constexpr float kPen = 0.26f, kRadius = 0.5f;
    std::vector<Vec2> way;
    for (int degrees = -110; degrees <= 130; degrees += 15) {
        const float angle = float(degrees) * engine::kToRadians;
        way.push_back({0.1f + kRadius * std::cos(angle), -0.08f + kRadius * std::sin(angle)});
    }
    p.Stroke(way, kPen, engine::Color(), 1);
    const Vec2 tip = way.back();
    p.Stroke(std::vector<Vec2>{tip + Vec2{0.02f, 0.4f}, tip + Vec2{-0.14f, -0.14f}, tip + Vec2{0.4f, -0.16f}}, kPen,
             engine::Color(), 1);
}

PAINTED({"undo", 96, 96, PaintUndo})

}  // namespace undo_sign
}  // namespace game
