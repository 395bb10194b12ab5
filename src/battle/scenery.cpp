// The landscape around a battle. It is painted in white, and the templates that use it add the colour:
// "painted:ridge,1" is a range of wooded hills far away, "painted:knoll" the meadow on which creatures fight.

#include <charconv>
#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Color;
using engine::Vec2;
using engine::outlines::Ease;

// Fills the painting with white. `shade` returns the opacity at a point, whose coordinates go from -1 to 1.
template <class Shade>
void PaintLand(engine::Painting& p, Shade shade) {
    const Vec2 half{float(p.Width()) / 2, float(p.Height()) / 2};
    p.FillAll(
        [=](Vec2 at) { return Color(1, 1, 1, engine::Clamp01(shade(Vec2{at.x / half.x - 1, at.y / half.y - 1}))); });
}

void PaintRidge(engine::Painting& p, std::string_view which) {
    int number = 1;
    std::from_chars(which.data(), which.data() + which.size(), number);
    const auto seed = float(number);
    PaintLand(p, [=](Vec2 at) {
        const float x = at.x * 3;
        float top = 0.1f + 0.42f * std::sin(x * 0.9f + seed * 2.1f) + 0.18f * std::sin(x * 2.3f + seed) +
                    0.05f * std::sin(x * 7 + seed * 3);
        const float tree = at.x * 44 + seed * 7, cell = std::floor(tree), beside = std::abs(tree - cell - 0.5f) * 2;
        const float height = 0.16f + 0.3f * engine::HashNoise(int(cell), number);
        top += height * std::max(1 - beside * 1.25f, 0.0f) * (number % 2 == 1 ? 1.0f : 0.6f);
        return Ease(0.015f, -0.015f, at.y - top);
    });
}

void PaintKnoll(engine::Painting& p, std::string_view) {
    PaintLand(p, [](Vec2 at) {
        const float grass = 0.05f * std::abs(std::sin(at.x * 61)) + 0.03f * std::abs(std::sin(at.x * 143 + 1));
        return Ease(0.02f, -0.02f, at.y - (0.76f - 0.5f * at.x * at.x * at.x * at.x + grass));
    });
}

PAINTED({"ridge", 720, 200, PaintRidge}, {"knoll", 720, 160, PaintKnoll})

}  // namespace
}  // namespace game
