// Pictures of the obstacles on the map, such as "painted:obstacle,barrier". The others are called cabinet, bed, door
// and anchor; pointer, the arrow that asks for a tap; and post and boom, the parts of a gate that opens on its own.

#include "engine/base/colors.h"
#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Lerp;
using engine::Oval;
using engine::Painting;
using engine::Polygon;
using engine::Rgb;
using engine::SmoothNoise;
using engine::Vec2;

// Each picture here is 300 units wide and high, with y running upwards: feet stand at y = 4 and
// lamps sit near the top. Plank and PaintAnchor also divide x by this size to fade the light, so
// changing it alters their shading but moves no shape.
constexpr int kSize = 300;
const engine::Color kInk = Rgb(0x2a1830), kWood = Rgb(0xb07848), kDarkWood = Rgb(0x5e3840), kLamp = Rgb(0xffb84a);

// Boards with a grain, lit from the left.
engine::Ink Boards(engine::Color color, float left, float width) {
    // The brightness falls in a straight line from 1.2 at `left` to 0.7 at `left + width`; for the
    // cabinet's body that is from x = 66 to x = 234. The noise is stretched far more along x than
    // along y, which makes level streaks of grain. `width` must not be zero.
    return [=](Vec2 at) {
        const float grain = 0.9f + 0.2f * SmoothNoise(at.x / 26, at.y / 4, 5);
        return Times(color, grain * (1.2f - 0.5f * (at.x - left) / width));
    };
}

// The outline reaches 5 units beyond `area` on each side, so leave that much room around a plank.
void Plank(Painting& p, const engine::Rect& area) {
    p.Box({area.x - 5, area.y - 5, area.width + 10, area.height + 10}, kInk);
    p.Box(area, [=](Vec2 at) {
        // The stripes are 34 units wide and repeat every 68. They depend on the place in the
        // picture, not on `area`, so both planks of the barrier share one slanting pattern: 10
        // units higher up, a stripe lies 8 further left.
        const bool is_red = engine::Wrap(at.x + at.y * 0.8f, 68) < 34;
        const float light = (1.1f - 0.35f * at.x / kSize) * (0.86f + 0.2f * (at.y - area.y) / area.height);
        return Times(is_red ? Rgb(0xd8503c) : Rgb(0xfff0d0), light);
    });
}

void PaintBarrier(Painting& p) {
    for (const float x : {62.0f, 216.0f}) {
        p.Fill({{x - 6, 4}, {x + 2, 196}, {x + 26, 196}, {x + 34, 4}}, kInk);
        p.Fill({{x, 10}, {x + 7, 190}, {x + 21, 190}, {x + 28, 10}}, {kWood, kDarkWood});
    }
    Plank(p, {22, 54, 256, 32});
    Plank(p, {16, 118, 268, 50});
    // Each lamp stands over the middle of a leg: a leg is 28 wide at its foot, so 62 + 14 = 76 and
    // 216 + 14 = 230. Move both lists together.
    for (const float x : {76.0f, 230.0f}) {
        p.Shine({x, 222}, 70, kLamp.WithAlpha(0.8f));
        p.Box({x - 17, 190, 34, 12}, kInk);
        p.Fill(Oval({x, 220}, 23, 25), kInk);
        p.Fill(Oval({x, 220}, 17, 19), {Rgb(0xfff6d0), Rgb(0xff9a30)});
    }
}

void PaintCabinet(Painting& p) {
    p.Box({58, 4, 184, 284}, kInk);
    p.Box({66, 12, 168, 268}, Boards(kWood, 66, 168));
    for (int row = 0; row < 3; ++row) {
        // The drawers start at 22, 108 and 194. The open one moves down by 14 and grows by 14 on
        // both sides, which makes it look nearer: its outline spans x from 60 to 240 instead of 74
        // to 226.
        const float low = 22 + 86 * float(row), out = row == 1 ? 14.0f : 0.0f;  // one drawer is open
        // The sheets begin at y = 176, just above the open front, which ends at 168. Their tips
        // reach past 194 and are covered by the top drawer, which is painted in the next round.
        if (row == 1)
            for (int sheet = 0; sheet < 4; ++sheet)
                p.Fill({{88 + 30 * float(sheet), 176},
                        {84 + 32 * float(sheet), 204},
                        {112 + 30 * float(sheet), 208},
                        {112 + 28 * float(sheet), 176}},
                       {Rgb(0xfff8e4), Rgb(0xd0c4b8)});
        p.Box({74 - out, low - out, 152 + 2 * out, 74}, kInk);
        p.Box({80 - out, low + 6 - out, 140 + 2 * out, 62}, Boards(Rgb(0xd09a60), 80, 140));
        p.Box({118, low + 38 - out, 64, 20}, {Rgb(0xfff8e4), Rgb(0xe0d0b8)});
        p.Fill(Oval({150, low + 22 - out}, 11, 9), {Rgb(0xffe08a), Rgb(0xa86a20)});
    }
}

void PaintBed(Painting& p) {
    // Both outlines must begin at the lower left corner and end at the lower right one, because
    // the loop at the end takes the middle from the first and last points.
    const Polygon head{{14, 4}, {14, 196}, {36, 216}, {58, 196}, {58, 4}},
        foot{{244, 4}, {244, 126}, {264, 142}, {286, 126}, {286, 4}};
    p.Box({40, 38, 220, 62}, kInk);
    p.Box({48, 44, 204, 50}, {Rgb(0xfff4e4), Rgb(0xb8a8b8)});
    p.Fill(Oval({92, 112}, 46, 27), kInk);
    p.Fill(Oval({92, 112}, 40, 21), {Rgb(0xffffff), Rgb(0xd4cce4)});
    p.Fill({{112, 30}, {112, 108}, {150, 136}, {214, 132}, {256, 106}, {258, 30}}, kInk);
    p.Fill({{119, 36}, {119, 104}, {152, 129}, {212, 125}, {250, 102}, {252, 36}}, [](Vec2 at) {
        // A check is light where the column and row numbers add up to an odd number: at (30, 60)
        // they are 1 + 2 = 3. All places on the blanket are positive, so cutting off the fraction
        // gives even checks.
        const bool is_light = (int(at.x / 27) + int(at.y / 27)) % 2;
        return Times(is_light ? Rgb(0x8ab0f0) : Rgb(0x5a70c8), 0.7f + at.y / 260);
    });
    // The ends come last because they must cover the ends of the mattress and the blanket.
    for (const Polygon& end : {head, foot}) {
        p.Fill(end, kInk);
        Polygon inner = end;
        const float middle = (end.front().x + end.back().x) / 2;
        // Shrinking towards the middle leaves an edge of ink: for the head, x = 14 becomes about
        // 21, and the tip at 216 drops to about 209.
        for (Vec2& at : inner) at = {middle + (at.x - middle) * 0.68f, 8 + (at.y - 4) * 0.95f};
        p.Fill(inner, Boards(kWood, end.front().x, 44));
    }
}

// A door without a house, and with a light behind it.
void PaintDoor(Painting& p) {
    p.Shine({150, 130}, 160, kLamp.WithAlpha(0.45f));
    p.Box({62, 4, 176, 288}, kInk);
    p.Box({70, 4, 160, 280}, Boards(kDarkWood, 70, 160));
    p.Box({84, 4, 132, 266}, {Rgb(0xfff0b0), kLamp});
    p.Box({92, 4, 124, 262}, Boards(Rgb(0x7a5ac0), 92, 124));
    // These are the lower edge and the height of each panel. The inner box starts 6 further right
    // and ends 6 lower, so a dark strip stays at the left and the top only.
    for (const auto& [low, high] : {std::pair(22.0f, 92.0f), {132.0f, 114.0f}}) {
        p.Box({108, low, 92, high}, Rgb(0x40287c));
        p.Box({114, low, 86, high - 6}, Boards(Rgb(0x8c6cd4), 114, 86));
    }
    p.Fill(Oval({157, 192}, 27, 27), {Rgb(0xfff6d0), kLamp});
    // This disc is close to the panel in colour and covers the upper right of the bright one,
    // leaving a crescent.
    p.Fill(Oval({168, 198}, 23, 23), Rgb(0x8464cc));  // a moon
    p.Fill(Oval({106, 122}, 9, 9), {Rgb(0xffe8a0), Rgb(0xa86a20)});
}

void PaintAnchor(Painting& p) {
    // Paints the whole anchor, with each stroke wider by `more`. The dark pass must be finished
    // before the coloured one; outlining part by part would draw dark edges across the joints.
    const auto draw = [&](float more, const engine::Ink& ink) {
        Polygon ring, arms;
        for (int i = 0; i <= 24; ++i) {
            // The ring goes once round and repeats its first point to close. The arms run through
            // the lower half only, from 1.08 to 1.92 times pi, and are lowest halfway, at y = 134
            // - 112 = 22.
            const float round = float(i) / 24 * 2 * engine::kPi, below = engine::kPi * (1.08f + 0.84f * float(i) / 24);
            ring.push_back(Vec2{150, 258} + Vec2{std::cos(round), std::sin(round)} * 22);
            arms.push_back(Vec2{150, 134} + Vec2{std::cos(below) * 104, std::sin(below) * 112});
        }
        p.Stroke(ring, 13 + more, ink, 0.9f);
        p.Line({150, 236}, {150, 26}, 26 + more, ink);
        p.Line({92, 204}, {208, 204}, 20 + more, ink);
        p.Stroke(arms, 26 + more, ink, 0.9f);
        for (const float side : {-1.0f, 1.0f}) {
            const Vec2 tip{150 + side * 112, 152 + more / 2};
            p.Fill({tip, tip + Vec2{-side * (44 + more / 2), -34}, tip + Vec2{side * (16 + more / 2), -52 - more / 2}},
                   ink);
        }
    };
    draw(13, kInk);
    draw(0, [](Vec2 at) {
        // Squaring keeps rust to the patches where the noise is high: 0.5 gives only a quarter of
        // the rust colour.
        const float rust = SmoothNoise(at.x / 14, at.y / 14, 3);
        return Times(Lerp(Rgb(0x9ab4cc), Rgb(0xb8785a), rust * rust), 1.2f - 0.5f * at.x / kSize);
    });
}

void PaintGatePost(Painting& p) {
    p.Fill({{104, 4}, {116, 196}, {184, 196}, {196, 4}}, kInk);
    p.Fill({{113, 10}, {124, 190}, {176, 190}, {187, 10}}, [](Vec2 at) {
        // The lowest 4 of every 46 units are darkened as a joint between stones.
        const float stone = SmoothNoise(at.x / 20, at.y / 12, 8), joint = engine::Wrap(at.y, 46) < 4 ? 0.6f : 1.0f;
        return Times(Rgb(0xa89cb8), (0.8f + 0.3f * stone) * joint * (1.5f - at.x / 220));
    });
    p.Box({94, 190, 112, 24}, kInk);
    p.Box({100, 195, 100, 13}, {Rgb(0xd8ccdc), Rgb(0x8a7c9c)});
    p.Shine({150, 250}, 46, kLamp.WithAlpha(0.7f));
    p.Fill(Oval({150, 244}, 27, 31), kInk);
    p.Fill(Oval({150, 244}, 20, 24), {Rgb(0xfff6d0), Rgb(0xff9a30)});
}

// The boom turns about the bolt near its left end.
void PaintGateBoom(Painting& p) {
    // Plank, end piece and bolt all have their middle at y = 150, so they stay in line when the
    // boom turns about (62, 150).
    Plank(p, {20, 136, 270, 28});
    p.Box({4, 118, 46, 64}, kInk);
    p.Box({10, 124, 34, 52}, {Rgb(0x8a7c9c), Rgb(0x4a4060)});
    p.Fill(Oval({62, 150}, 11, 11), kInk);
    p.Fill(Oval({62, 150}, 7, 7), Rgb(0xffe08a));
}

void PaintPointer(Painting& p) {
    const Polygon arrow{{150, 30}, {54, 132}, {112, 132}, {112, 262}, {188, 262}, {188, 132}, {246, 132}};
    Polygon inner = arrow;
    // Scaling about the middle of the picture lifts the tip from y = 30 to about 44 and lowers the
    // top from 262 to about 249, which leaves the ink visible all round.
    for (Vec2& at : inner) at = Vec2{150, 150} + (at - Vec2{150, 150}) * Vec2{0.8f, 0.88f};
    p.Shine({150, 140}, 150, kLamp.WithAlpha(0.4f));
    p.Fill(arrow, kInk);
    p.Fill(inner, {Rgb(0xfff0b0), Rgb(0xf0a030)});
}

void PaintObstacle(Painting& p, std::string_view which) {
    // A new picture needs an entry here. A name that isn't listed paints nothing.
    static constexpr std::pair<std::string_view, void (*)(Painting&)> kAll[] = {
        {"barrier", PaintBarrier}, {"cabinet", PaintCabinet}, {"bed", PaintBed},       {"door", PaintDoor},
        {"anchor", PaintAnchor},   {"pointer", PaintPointer}, {"post", PaintGatePost}, {"boom", PaintGateBoom}};
    for (const auto& [name, paint] : kAll)
        if (which == name) return paint(p);
}

PAINTED({"obstacle", kSize, kSize, PaintObstacle})

}  // namespace
}  // namespace game
