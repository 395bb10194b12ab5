// Sprites for effects: white lights with soft edges, to be tinted. "painted:glow" is round and brightest in the middle,
// and "halo" looks the same. "puff" has a wide bright middle, "ring" is the front of a blast, "rays" surround something
// precious, "twinkle" is a star with four arms, "slash" the trace of a blade, "streak" a line of speed, and "beam" a
// column of light that fades towards the top.

#include "engine/draw/painting.h"

namespace engine {
namespace {

using outlines::Ease;

// Paints a white light. `shade` returns the brightness at a place, whose coordinates go from -1 to 1.
template <class Shade>
void PaintLight(Painting& p, Shade shade) {
    const Vec2 half{float(p.Width()) / 2, float(p.Height()) / 2};
    p.FillAll([=](Vec2 at) { return Color(1, 1, 1, Clamp01(shade(Vec2{at.x / half.x - 1, at.y / half.y - 1}))); });
}

void PaintGlow(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) {
        const float near = Clamp01(1 - Length(at));
        return near * near * (0.35f + 0.65f * near);
    });
}
void PaintPuff(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) { return Ease(1, 0.25f, Length(at)); });
}
void PaintRing(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) {
        const float far = Length(at), inner = Ease(0.45f, 0.88f, far);
        return Ease(0.98f, 0.86f, far) * inner * inner;
    });
}
void PaintRays(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) {
        const float far = Length(at), angle = std::atan2(at.y, at.x);
        const float ray = Ease(0.1f, 0.9f, 0.5f + 0.5f * std::sin(angle * 9)) * (0.7f + 0.3f * std::sin(angle * 5 + 1));
        return ray * Ease(1, 0.15f, far) * Ease(0.02f, 0.25f, far);
    });
}
void PaintTwinkle(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) {
        constexpr float kThin = 0.012f;
        const float far = Length(at), arms = kThin / (std::abs(at.x * at.y) + kThin);
        return arms * Ease(1, 0.1f, far) * Ease(0.98f, 0.7f, far) + Ease(0.3f, 0, far);
    });
}
void PaintSlash(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) {
        const float narrow = 1 - at.x * at.x, above = at.y - 0.35f + at.x * at.x * 0.9f;
        if (above > 0) return Ease(0.12f * narrow, 0, above);
        return Ease(-0.42f * narrow, 0, above) * Ease(1, 0.5f, std::abs(at.x));
    });
}
void PaintStreak(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) { return Ease(1, 0, std::abs(at.x)) * Ease(1, 0, std::abs(at.y)); });
}
void PaintBeam(Painting& p, std::string_view) {
    PaintLight(p, [](Vec2 at) { return Ease(1, 0.35f, std::abs(at.x)) * Ease(1, -1, at.y) * Ease(-1, -0.78f, at.y); });
}

PAINTED({"glow", 256, 256, PaintGlow}, {"halo", 256, 256, PaintGlow}, {"puff", 128, 128, PaintPuff},
        {"ring", 320, 320, PaintRing}, {"rays", 400, 400, PaintRays}, {"twinkle", 128, 128, PaintTwinkle},
        {"slash", 300, 112, PaintSlash}, {"streak", 256, 16, PaintStreak}, {"beam", 64, 256, PaintBeam})

}  // namespace
}  // namespace engine
