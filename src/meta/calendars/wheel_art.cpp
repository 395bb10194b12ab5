// The daily wheel: eight fields and a golden rim with lamps. The screen adds the prizes.

#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace {

// Paints the disc by working out one colour for each point from its angle and its distance from
// the centre. Later steps lie over earlier ones, so the rim covers the outer ends of the fields.
void PaintWheel(engine::Painting& p, std::string_view) {
    using namespace engine;
    using outlines::Ease;
    p.MeasureFromCenter();
    const Outline round = [](Vec2 at) { return outlines::Circle(at, 0.93f); };
    p.Shadow(round, {.drop = 0.03f, .blur = 0.06f});
    constexpr uint32_t kFields[][2] = {{0xffd76a, 0xe08a1c}, {0x4a6ed0, 0x23387e}, {0x8a5ce0, 0x47208c},
                                       {0x3f9fd8, 0x174f8c}, {0xe0607a, 0x8a1f4c}, {0x4a6ed0, 0x23387e},
                                       {0x8a5ce0, 0x47208c}, {0x4fae7c, 0x1b5c4c}};
    p.FillAll([=](Vec2 at) {
        const float far = Length(at), turn = std::atan2(at.x, at.y) / (2 * kPi) * 8 + 0.5f;
        // The half added above centres field 0 on the positive y axis. Angles on one side are
        // negative, hence the 8 before the remainder: a turn of -1.5 has the floor -2 and gives
        // field 6.
        const int field = (int(std::floor(turn)) + 8) % 8;
        const float in = std::abs(turn - std::floor(turn) - 0.5f) * 2;
        Color color = Lerp(Rgb(kFields[field][1]), Rgb(kFields[field][0]), Ease(0.1f, 0.86f, far));
        color = Lerp(color, Color(), 0.1f * Ease(0.7f, 0, in));
        // (1 - in) * kPi / 8 is the angle to the nearest border. Times the distance from the
        // centre it is an arc length, so the line doesn't widen outwards.
        color = Lerp(color, Rgb(0xffe6a8), Ease(0.016f, 0.008f, (1 - in) * far * kPi / 8));
        const float rim = Ease(0.815f, 0.825f, far);
        const Color gold = Lerp(Rgb(0xfff0b4), Rgb(0xa85c10), Clamp01(std::abs(far - 0.86f) / 0.075f));
        color = Lerp(color, Lerp(gold, Rgb(0x7a3a08), Ease(0.4f, -0.9f, at.y) * 0.35f), rim);
        color = Lerp(color, Rgb(0x3a1a10), Ease(0.81f, 0.818f, far) * Ease(0.832f, 0.822f, far) * 0.7f);
        return color.WithAlpha(Ease(0.93f, 0.925f, far));
    });
    // Lamps are 15 degrees apart and fields span 45, so each field has lamps at -15, 0 and 15
    // degrees from its middle and none sits on a border.
    for (int lamp = 0; lamp < 24; ++lamp) {
        const float angle = float(lamp) / 24 * 2 * kPi;
        const Vec2 at = Vec2{std::sin(angle), std::cos(angle)} * 0.872f;
        p.Dab(at, 0.026f, Rgb(0x7a3a08, 0.8f), 0.7f);
        p.Dab(at, 0.02f, lamp % 2 ? Rgb(0xfff8dc) : Rgb(0xffc86a), 0.8f);
    }
}

PAINTED({"wheel", 960, 960, PaintWheel})

}  // namespace
}  // namespace game
