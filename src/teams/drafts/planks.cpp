// The wood of the notice board: "painted:planks".

#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace planks {

using engine::Clamp01;
using engine::CloudNoise;
using engine::Color;
using engine::Lerp;
using engine::Painting;
using engine::Rgb;
using engine::outlines::Ease;

// Planks are 180 wide: at.x = 400 falls in plank 2 with x = 40. Adding the plank's number to the
// noise coordinates gives neighbours different grain, and the larger divisors for y stretch the
// grain along the plank.
void PaintPlanks(Painting& p, std::string_view) {
    constexpr float kWidth = 180;
    p.FillAll([](engine::Vec2 at) {
        const float plank = std::floor(at.x / kWidth), x = at.x - plank * kWidth;
        const float grain = CloudNoise(at.x / 9 + plank * 31, at.y / 260, 4),
                    broad = CloudNoise(at.x / 60 + plank * 7, at.y / 500, 8);
        Color wood = Lerp(Rgb(0x4a2c4c), Rgb(0x6e4458), broad);
        wood = Lerp(wood, Rgb(0x341c3c), 0.5f * Clamp01(grain * 2 - 0.8f));
        wood = Lerp(wood, Rgb(0x8a5a66), 0.4f * Ease(9, 2, x));
        // The smaller of x and 180 - x is the distance to the nearer edge.
        return Lerp(wood, Rgb(0x1c0e28), Ease(3, 0, std::min(x, kWidth - x)));
    });
}

PAINTED({"planks", 1080, 960, PaintPlanks})

}  // namespace planks
}  // namespace game
