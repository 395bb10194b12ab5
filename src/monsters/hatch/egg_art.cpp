// Eggs, and the nest in which they hatch.
//
//   painted:egg,2            by rarity, from 0; "2_upper" and "2_lower" are the halves of the shell
//   painted:cracks,0         three stages, from 0; white lines for an egg of the same size
//   painted:nest,front       the side in front of the egg; painted:nest,back is the one behind it
//   painted:hatchery,fire    the picture behind a hatchery's name: see kRooms

#include <algorithm>
#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace {

using engine::Affine;
using engine::Clamp01;
using engine::Color;
using engine::Dot;
using engine::HashNoise;
using engine::Length;
using engine::Lerp;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Drop;
using engine::outlines::Ease;

// Negative inside the shell, 0 on its rim and positive outside. The egg and the cracks both
// measure with it, so a change of the shape here keeps the two pictures in step.
float EggOutline(Vec2 at) {
    return Drop(at + Vec2{0, 0.22f}, 0.62f, 0.4f, 0.56f);
}
// The line along which the shell breaks.
float Seam(float x) {
    // fold is a triangle wave between 0 and 1 that repeats every 1 / 4.2, about 0.24, and gives
    // the teeth of the break.
    const float t = x * 4.2f + 0.3f, fold = std::abs(t - std::floor(t) - 0.5f) * 2;
    // At x = 0, t is 0.3 and fold 0.4, so the height is 0.02 - 0.013 = 0.007. The line stays
    // between -0.075 and 0.115.
    return 0.02f + 0.13f * (fold - 0.5f) + 0.03f * std::sin(x * 17);
}

// Both pairs are mixed by the same amount of light, so the pattern follows the roundness of the
// shell.
struct Paints {
    Color shade, light;              // of the shell
    Color waves_shade, waves_light;  // of the waves and dots on the shell
};
const Paints kEggs[] = {{Rgb(0x7280b4), Rgb(0xfbf8ff), Rgb(0x5f7096), Rgb(0xb9c8e6)},
                        {Rgb(0x5c9a8c), Rgb(0xf6fff4), Rgb(0x1d7a48), Rgb(0x7fe3a2)},
                        {Rgb(0x5a78d8), Rgb(0xfdf6ff), Rgb(0x1c4cc0), Rgb(0x5cc8ff)},
                        {Rgb(0x8a5ad0), Rgb(0xfff4ff), Rgb(0x5a1cae), Rgb(0xcf96ff)},
                        {Rgb(0xd08a3a), Rgb(0xfffbe0), Rgb(0xd0480c), Rgb(0xffc43c)}};

void PaintEgg(Painting& p, std::string_view which) {
    // Reads one digit, so "2_upper" gives 2. An empty text means rarity 0, and other characters
    // are clamped, so the index stays within the five rows.
    const Paints& paints = kEggs[which.empty() ? 0 : std::clamp(which[0] - '0', 0, 4)];
    const bool upper = which.ends_with("upper"), lower = which.ends_with("lower");
    p.MeasureFromCenter();
    const float pixel = p.Pixel();
    p.FillAll([&paints, upper, lower, pixel](Vec2 at) {
        // Negative above the break, because y grows upwards. At (0, 0.1) it is 0.007 - 0.1 =
        // -0.093: the point belongs to the upper half, while the lower half sees +0.093 and drops
        // it.
        const float inside = EggOutline(at), seam = Seam(at.x) - at.y;
        const float edge = upper ? std::max(inside, seam) : lower ? std::max(inside, -seam) : inside;
        const float cover = Clamp01(0.5f - edge / pixel);
        if (cover <= 0) return Color(0, 0, 0, 0);
        // Shade the egg as a round body that is lit from the upper left.
        const Vec2 normal{at.x / 0.62f, (at.y + 0.08f) / 0.8f};
        const float lit = Clamp01(0.62f + Dot(normal, {-0.34f, 0.46f}));
        Color color = Lerp(paints.shade, paints.light, lit);
        const Color mark = Lerp(paints.waves_shade, paints.waves_light, lit);
        const float wave = std::sin(at.x * 7 + std::sin(at.y * 3) * 0.8f) * 0.07f;
        for (const float height : {-0.42f, 0.3f})
            color = Lerp(color, mark, Ease(0.075f, 0.06f, std::abs(at.y - height - wave)) * 0.95f);
        // The dots lie between the two bands. Their places depend on i alone, so the whole egg and
        // its halves carry the same dots.
        for (int i = 0; i < 13; ++i) {
            const Vec2 from{at.x - HashNoise(i, 5) * 1.1f + 0.55f, (at.y - HashNoise(i, 6) * 0.42f + 0.26f) * 0.9f};
            color = Lerp(color, mark, Ease(0.012f, -0.012f, Length(from) - 0.035f - 0.05f * HashNoise(i, 90)) * 0.9f);
        }
        const Vec2 gloss{(at.x + 0.2f) * 1.3f, (at.y - 0.34f) * 0.8f};
        color = Lerp(color, Color(), Ease(0.25f, 0, Length(gloss)) * 0.75f);
        color = Lerp(color, Rgb(0xffb08a), Ease(-0.12f, 0, inside) * Clamp01(normal.x * 0.9f) * 0.7f);
        color = Lerp(color, Rgb(0x1a1450), Ease(-0.03f, -0.012f, inside));
        // Light along the broken edge. It comes after the dark outline, so that it isn't covered
        // where the two meet; the whole egg has no such line.
        if (upper || lower) color = Lerp(color, Color(), Ease(0.045f, 0.02f, std::abs(seam)));
        return color.WithAlpha(cover);
    });
}

void PaintCracks(Painting& p, std::string_view which) {
    const int stage = which.empty() ? 0 : std::clamp(which[0] - '0', 0, 2);
    // Half the length of the main crack, and its thickness. Stage 0 runs from x = -0.15 to 0.25,
    // stage 2 from -0.65 to 0.75.
    constexpr float kReach[] = {0.2f, 0.42f, 0.7f}, kThick[] = {0.02f, 0.026f, 0.034f};
    const float reach = kReach[stage], thick = kThick[stage];
    p.MeasureFromCenter();
    p.FillAll([=](Vec2 at) {
        if (EggOutline(at) > -0.02f) return Color(1, 1, 1, 0);
        const float taper = Clamp01(1 - std::abs(at.x - 0.05f) / reach);
        // The divisor makes the line thinner towards its ends, from 1.4 down to 0.4. It doesn't
        // reach 0, so without the test of taper the crack would go on to the rim.
        float line = taper > 0 ? Ease(thick * 1.6f, thick * 0.7f, std::abs(at.y - Seam(at.x)) / (0.4f + taper)) : 0;
        for (int i = 0; i < 2 + stage * 2; ++i) {  // smaller cracks, up and down from the main one
            const float x = (HashNoise(i, 30) - 0.5f) * reach * 1.5f, up = i % 2 ? 1.0f : -1.0f;
            const float along = (at.y - Seam(x)) * up;
            const float length = (0.16f + 0.12f * HashNoise(i, 50)) * (1 + 0.5f * float(stage));
            if (along < 0 || along > length) continue;
            // Swings from 0 to -0.07 and back over a length of 2 / 9, plus a slant. It is 0 where
            // along is 0, so the branch starts on the main crack.
            const float zigzag =
                std::abs(std::fmod(along * 9, 2.0f) - 1) * 0.07f - 0.07f + (HashNoise(i, 70) - 0.5f) * along;
            line =
                std::max(line, Ease(thick * 1.5f, thick * 0.5f, std::abs(at.x - x - zigzag) / (1.2f - along / length)));
        }
        return Color(1, 1, 1, line);
    });
}

// Twigs around a hollow. The near side is drawn over the egg.
void PaintNest(Painting& p, std::string_view which) {
    const bool front = which != "back";
    const Vec2 middle{float(p.Width()) / 2, float(p.Height()) / 2};
    p.FillAll([=](Vec2 at) {
        const Vec2 from = at - middle;
        const float hollow = Length(Vec2{from.x / 292, (from.y + 4) / 90});
        const float mouth = Length(Vec2{from.x / 280, (from.y - 32) / 76});
        // The front leaves the mouth open, so that the egg behind it can be seen; the back fills
        // the whole hollow.
        const bool seen = hollow < 1 && (!front || (mouth > 1 && from.y < 34));
        return Rgb(0x241024, seen ? Ease(1, 0.94f, hollow) : 0);
    });
    for (int i = 0; i < 130; ++i) {
        const int seed = i * 7 + (front ? 500 : 900);
        const float angle = (front ? -1.0f : 1.0f) * (0.08f + 0.84f * HashNoise(seed)) * engine::kPi;
        const float high = HashNoise(seed + 1), wide = 262 + 46 * high, deep = front ? 84.0f : 56.0f;
        const Vec2 at =
            middle + Vec2{std::cos(angle) * wide, std::sin(angle) * deep + (front ? 40 - 50 * high : 44 - 26 * high)};
        Vec2 along = engine::Normalized(Vec2{-std::sin(angle) * wide, std::cos(angle) * deep});
        along = engine::outlines::Turned(along, (HashNoise(seed + 2) - 0.5f) * 64);
        const Vec2 half = along * (44 + 52 * HashNoise(seed + 3));
        const float width = 12 + 12 * HashNoise(seed + 5);
        const float tone = HashNoise(seed + 4) * (front ? 0.6f + float(i) / 320 : 0.5f);
        const Color wood = Lerp(Rgb(0x4a2638), Rgb(0xe0a060), tone);
        const Vec2 up{0, width * 0.16f};
        // Three strokes from wide to narrow, one over the other: at width 20, a dark border of 17,
        // wood of 12, and a lit stripe of 6.8 moved up by 3.2.
        p.Line(at - half, at + half, width * 0.6f + 5, width * 0.6f + 5, Rgb(0x1c0a20));
        p.Line(at - half, at + half, width * 0.6f, width * 0.6f, Lerp(wood, Rgb(0x14081c), 0.35f));
        p.Line(at - half * 0.96f + up, at + half * 0.96f + up, width * 0.34f, width * 0.34f,
               Lerp(wood, Rgb(0xffe0a8), 0.25f));
    }
}

// ---- The pictures behind the names of the hatcheries: eggs on straw, in lamplight ----

struct Room {
    std::string_view name;
    Color high, low, lamp, straw;
    // Rarities of the left, middle and right egg.
    int eggs[3];
};
const Room kRooms[] = {{"village", Rgb(0x5a3a5c), Rgb(0x2c1a3c), Rgb(0xffb45a), Rgb(0xe0a860), {0, 1, 0}},
                       {"good", Rgb(0x5a2a9c), Rgb(0x220c54), Rgb(0xff9ae0), Rgb(0xd89af0), {3, 4, 2}},
                       {"fire", Rgb(0x9c3a34), Rgb(0x3c1030), Rgb(0xff8a3a), Rgb(0xf0a04a), {0, 4, 1}},
                       {"water", Rgb(0x2c5ca8), Rgb(0x101c54), Rgb(0x6ad0ff), Rgb(0x8ab0d0), {2, 2, 0}},
                       {"earth", Rgb(0x3c6a48), Rgb(0x14283c), Rgb(0xc8f07a), Rgb(0xa8a860), {1, 0, 1}},
                       {"light_and_dark", Rgb(0x6a5aa8), Rgb(0x1c1440), Rgb(0xfff0b0), Rgb(0xc0a8c8), {4, 3, 0}}};

void PaintHatcheryRoom(Painting& p, std::string_view which) {
    const Room* room = std::ranges::find(kRooms, which, &Room::name);
    // An unknown name gets the first room, so the order of kRooms matters.
    if (room == std::end(kRooms)) room = kRooms;
    const float width = float(p.Width()), height = float(p.Height());
    const Vec2 lamp{250, height * 0.72f};
    p.FillAll([=](Vec2 at) {
        // 0 in the middle of a board and 1 at a joint. The noise shifts a joint by up to 9, so the
        // boards differ in width.
        const float board = std::abs(std::fmod(at.x + 9 * HashNoise(int(at.x / 92)), 92.0f) - 46) / 46;
        const float grain = engine::CloudNoise(at.x / 13, at.y / 150, 3, 2) - 0.5f;
        const Color wall = Lerp(room->low, room->high, Clamp01(at.y / height + 0.24f * grain));
        return Lerp(wall, room->low, Ease(0.94f, 1, board) * 0.6f);
    });
    p.Shine(lamp, 330, room->lamp.WithAlpha(0.55f));
    // `first` and `last` are also the seeds of the noise; the two calls use separate ranges, so
    // the straw in front doesn't repeat the straw behind.
    const auto straw = [&](int first, int last, float low, float tall) {
        for (int i = first; i < last; ++i) {
            const Vec2 at{width * HashNoise(i, 1), low + tall * HashNoise(i, 2)};
            const Vec2 along{26 + 26 * HashNoise(i, 3), 34 * (HashNoise(i, 4) - 0.5f)};
            const float near = Clamp01(1 - std::abs(at.x - lamp.x) / 620);
            const Color color = Lerp(room->low, room->straw, 0.25f + 0.7f * near * HashNoise(i, 5));
            p.Line(at - along, at + along, 7, 3, color);
        }
    };
    straw(0, 260, -8, 62);
    constexpr struct {
        float x, size, lean;
    } kPlaces[] = {{112, 180, 13}, {262, 236, -3}, {404, 166, -15}};
    for (int i = 0; i < 3; ++i) {
        const auto& place = kPlaces[i];
        Painting egg(int(place.size), int(place.size));
        PaintEgg(egg, std::to_string(room->eggs[i]));
        const Vec2 half{place.size / 2, place.size / 2};
        p.Dab({place.x, 40}, place.size * 0.42f, Rgb(0x100824, 0.5f));
        // Read from right to left: moves the middle of the egg to the origin, turns it there, then
        // puts it in its place. An egg of 180 has its middle at y = 120.
        p.Put(egg.Finished(),
              Affine::Moved({place.x, 30 + half.y}) * Affine::Rotated(place.lean) * Affine::Moved(-half));
    }
    // Drawn after the eggs, so that they seem to sit in the straw.
    straw(260, 420, -16, 44);

    // Cut the corners round, like those of a card.
    engine::Bitmap picture = p.Finished();
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const Vec2 from{float(x) + 0.5f - width / 2, float(y) + 0.5f - height / 2};
            if (engine::outlines::Box(from, {width / 2, height / 2}, 32) > 0) picture.Row(y)[x] = 0;
        }
    p.Become(std::move(picture));
}

// Egg and cracks need the same size, so that one fits over the other; the nest and the hatchery
// use distances in pixels that fit these sizes.
PAINTED({"egg", 560, 560, PaintEgg}, {"cracks", 560, 560, PaintCracks}, {"nest", 760, 300, PaintNest},
        {"hatchery", 1016, 296, PaintHatcheryRoom})

}  // namespace
}  // namespace game
