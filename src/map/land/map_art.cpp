// Pictures of the ways on the map, and of the air above the land.
//
//   painted:place,won        the disc of a node; also open, closed, boss, side, plain
//   painted:paw              a footprint, white
//   painted:wave             a ring that lies on the ground, white
//   painted:mist,2           a bank of fog, nearly white
//   painted:map_sky,...      see PaintSky

#include "engine/base/colors.h"
#include "engine/base/text.h"
#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Clamp01;
using engine::CloudNoise;
using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Oval;
using engine::Painting;
using engine::Rgb;
using engine::SmoothNoise;
using engine::Vec2;
using engine::outlines::Ease;

// ---- The way ----

struct Disc {
    std::string_view name;
    Color top, shade, side, rim, inner;
};
const Disc kDiscs[] = {
    {"won", Rgb(0xf5cf86), Rgb(0xc98a4e), Rgb(0x8a5440), Rgb(0xfff0c4), Rgb(0xe0a860)},
    {"open", Rgb(0xffe9a8), Rgb(0xf5b13f), Rgb(0xa8642c), Rgb(0xffffff), Rgb(0xffc95a)},
    {"closed", Rgb(0x9a93b8), Rgb(0x5f5a86), Rgb(0x3a3660), Rgb(0xc4bde0), Rgb(0x7a749e)},
    {"boss", Rgb(0xd0707a), Rgb(0x7a2f54), Rgb(0x481a40), Rgb(0xffb0a0), Rgb(0x9a4060)},
    {"side", Rgb(0xa8e0c8), Rgb(0x4f9a8c), Rgb(0x2c5a60), Rgb(0xe4fff0), Rgb(0x74c0a8)},
    {"plain", Rgb(0xf0f0f0), Rgb(0xb4b4b4), Rgb(0x707070), Rgb(0xffffff), Rgb(0xd0d0d0)},  // to be tinted
};

void PaintPlace(Painting& p, std::string_view which) {
    const auto found = std::ranges::find(kDiscs, which, &Disc::name);
    const Disc& disc = found == std::end(kDiscs) ? kDiscs[0] : *found;
    const Vec2 middle{160, 138};
    p.Fill(Oval(middle - Vec2{-6, 46}, 142, 84), Rgb(0x0a0a20, 0.28f));
    for (int down = 34; down >= 0; --down)
        p.Fill(Oval(middle - Vec2{0, float(down)}, 132, 82),
               [&](Vec2 at) { return Times(disc.side, 1.25f - 0.6f * Clamp01((at.x - 28) / 264)); });
    p.Fill(Oval(middle, 132, 82), {disc.rim, disc.shade});
    p.Fill(Oval(middle - Vec2{0, 1}, 122, 74), {disc.shade, disc.top});
    p.Fill(Oval(middle - Vec2{0, 3}, 106, 63), [&](Vec2 at) {
        return Times(Lerp(disc.top, disc.inner, (at.x - 60) / 200), 0.95f + 0.1f * SmoothNoise(at.x / 9, at.y / 6, 4));
    });
}

void PaintPaw(Painting& p, std::string_view) {
    p.Fill(Oval({40, 24}, 19, 15), Color());
    for (int toe = 0; toe < 4; ++toe)
        p.Fill(Oval({13 + float(toe) * 18, toe == 1 || toe == 2 ? 55.0f : 46.0f}, 7.5f, 9), Color());
}

void PaintWave(Painting& p, std::string_view) {
    p.FillAll([](Vec2 at) {
        const float out = Length(Vec2{(at.x - 150) / 146, (at.y - 95) / 91}), edge = (out - 0.84f) / 0.07f;
        return Color(1, 1, 1, out < 1 ? std::exp(-edge * edge) : 0);
    });
}

// ---- The air ----

void PaintMist(Painting& p, std::string_view which) {
    const int seed = 20 + engine::ParseNumber<int>(which).value_or(0);
    p.FillAll([seed](Vec2 at) {
        const Vec2 from{(at.x - 320) / 310, (at.y - 140) / 135};
        const float body = Clamp01(1.15f - Dot(from, from)), cloud = CloudNoise(at.x / 95, at.y / 62, seed, 5);
        const float thick = Ease(0, 1, body * 1.5f * (0.25f + cloud) - 0.22f);
        const float lit = 0.55f + from.y * 0.45f + (cloud - 0.5f) * 1.2f;
        return Lerp(Rgb(0xc9bfe0), Color(), lit).WithAlpha(thick * 0.93f);
    });
}

// Parameters as in "5/2a1a58/8a4a80/ff9a70/54406a/3a2c58/sun": a seed; the colours of the sky at the top, in the middle
// and at the horizon; those of the far and the near hills; and sun, moon, moonback (its far side), stars or nothing.
void PaintSky(Painting& p, std::string_view which) {
    const auto parts = engine::Split(which, '/', engine::Empty::Drop);
    const auto color = [&](size_t i) {
        return engine::ParseColor("#" + std::string(i < parts.size() ? parts[i] : "404060")).value_or(Color());
    };
    const int seed = parts.empty() ? 1 : engine::ParseNumber<int>(parts[0]).value_or(1);
    const Color above = color(1), middle = color(2), low = color(3), far = color(4), near = color(5);
    const std::string light = parts.size() > 6 ? parts[6] : "";
    const float width = float(p.Width()), height = float(p.Height()), ground = 60;

    const bool is_night = light.starts_with("moon") || light == "stars";
    p.FillAll([=](Vec2 at) {
        const float up = Clamp01((at.y - ground) / (height - ground));
        Color sky = up < 0.42f ? Lerp(low, middle, up / 0.42f) : Lerp(middle, above, (up - 0.42f) / 0.58f);
        const float streak = CloudNoise(at.x / 240, at.y / 34 + 0.3f * SmoothNoise(at.x / 160, 0, 4), seed, 4);
        sky = Lerp(sky, Lerp(low, Color(), 0.35f), Ease(0.56f, 0.8f, streak) * 0.5f * (1 - up));
        if (is_night && HashNoise(int(at.x / 3), int(at.y / 3), seed + 9) > 0.9985f)
            sky = Lerp(sky, Color(), (0.35f + 0.6f * HashNoise(int(at.x / 3), int(at.y / 3), 3)) * up);
        return sky;
    });

    // Sun and moon stay clear of the name of the place, in the middle of the screen, and of the medals to its right.
    const Vec2 place{width * (seed % 2 ? 0.22f : 0.725f), light == "sun" ? ground + 92 : height * 0.5f};
    if (light == "sun") {
        p.Shine(place, 330, Lerp(low, Color(), 0.3f).WithAlpha(0.8f));
        p.Fill(Oval(place, 58, 58), {Rgb(0xfff6d8), Lerp(low, Rgb(0xfff0b0), 0.6f)});
    } else if (light.starts_with("moon")) {
        const bool is_back = light == "moonback";
        p.Shine(place, 290, Rgb(0xbfe4ff, 0.5f));
        p.Fill(Oval(place, 68, 68), [=](Vec2 at) {
            const float spots = CloudNoise(at.x / 22, at.y / 22, 4, 3);
            return Times(is_back ? Rgb(0xe6dcff) : Rgb(0xf4fbff), 0.84f + 0.2f * spots);
        });
    }
    // Two rows of hills; single lamps burn in the nearer ones.
    const auto hills = [&](const Color& tone, float high, float size, int row) {
        const auto edge = [=](float x) {
            return ground - 10 + high * (0.35f + 0.65f * CloudNoise(x / size + 9, float(row), seed + row, 4));
        };
        p.Fill({{0, 0}, {0, height}, {width, height}, {width, 0}}, [=](Vec2 at) {
            const float under = edge(at.x) - at.y;
            return Lerp(tone, low, Clamp01(1 - at.y / (ground + high)) * 0.55f).WithAlpha(Clamp01(under));
        });
    };
    hills(far, 150, 230, 1);
    hills(near, 88, 130, 2);
    for (int lamp = 0; lamp < 9; ++lamp)
        p.Shine({width * HashNoise(lamp, 1, seed), ground + 4 + 22 * HashNoise(lamp, 2, seed)}, 9, Rgb(0xffd27a));
}

PAINTED({"place", 320, 240, PaintPlace}, {"paw", 80, 70, PaintPaw}, {"wave", 300, 190, PaintWave},
        {"mist", 640, 300, PaintMist}, {"map_sky", 1080, 640, PaintSky})

}  // namespace
}  // namespace game
