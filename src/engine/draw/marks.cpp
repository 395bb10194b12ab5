// Small white signs for buttons and lists, to be tinted: "painted:tick", "painted:cross", "painted:arrow,left"; and
// "painted:tail", the trail of things that move.

#include "engine/draw/painting.h"

namespace engine {
namespace {

constexpr float kPen = 0.3f;  // width of the lines; 1 is half the picture

void PaintTick(Painting& p, std::string_view) {
    p.MeasureFromCenter();
    p.Stroke(std::vector<Vec2>{{-0.62f, -0.02f}, {-0.2f, -0.44f}, {0.64f, 0.48f}}, kPen, Color(), 1);
}

void PaintCross(Painting& p, std::string_view) {
    p.MeasureFromCenter();
    for (const float side : {-1.0f, 1.0f})
        p.Stroke(std::vector<Vec2>{{-0.52f, -0.52f * side}, {0.52f, 0.52f * side}}, kPen, Color(), 1);
}

void PaintArrow(Painting& p, std::string_view way) {
    p.MeasureFromCenter();
    const float turn = way == "left" ? 180 : way == "up" ? 90 : way == "down" ? -90 : 0;
    const Affine place = Affine::Rotated(turn);
    p.Stroke(std::vector<Vec2>{place * Vec2{-0.28f, 0.6f}, place * Vec2{0.32f, 0}, place * Vec2{-0.28f, -0.6f}}, kPen,
             Color(), 1);
}

// The tail fades in from its left end to its right one.
void PaintTail(Painting& p, std::string_view) {
    const auto width = float(p.Width()), height = float(p.Height());
    p.FillAll([=](Vec2 at) {
        const float away = std::abs(at.y / height * 2 - 1), along = at.x / width;
        return Color(1, 1, 1, outlines::Ease(1, 0, away) * along * along);
    });
}

PAINTED({"tick", 96, 96, PaintTick}, {"cross", 96, 96, PaintCross}, {"arrow", 96, 96, PaintArrow},
        {"tail", 128, 32, PaintTail})

}  // namespace
}  // namespace engine
