// Osk, the ferryman: an owl in a cap and a scarf. "painted:ferryman,calm", startled, weary, guilty.

#include "tutorial/speakers/portrait.h"

namespace game::portrait {
namespace {

// All that differs between his moods. LookOf fills it by position, so a new or moved field means
// changing each of its rows.
struct Look {
    float ears, eye, pupil, upper, slant, brow, rise, beak;
    Vec2 gaze;
};

// The last row is calm, and it also serves any name that isn't known.
Look LookOf(std::string_view face) {
    if (face == "startled") return {66, 74, 0.34f, 0, 0, 40, 16, 1, {0, 0}};
    if (face == "weary") return {-6, 62, 0.6f, 0.62f, 6, -4, -8, 0, {4, -16}};
    if (face == "guilty") return {-20, 64, 0.5f, 0.3f, 16, 26, -12, 0, {-26, 4}};
    return {10, 64, 0.6f, 0.4f, -2, -6, 0, 0, {9, -6}};
}

void PaintFerryman(Painting& p, std::string_view face) {
    const Look look = LookOf(face);
    const Color down = Rgb(0xb98a68), dark = Rgb(0x5a3a48), pale = Rgb(0xf3dcb8);

    FillRound(p, {{360, 110}, 290, 260, Rgb(0x3c4f94), Rgb(0x161d4a)});  // the coat
    // The feathers on his chest go from the darker down at y 0 to pale at 330, halfway at 165.
    p.Fill({{300, 0}, {318, 320}, {402, 320}, {420, 0}}, [&](Vec2 at) {
        return Textured(at, engine::Lerp(pale, down, engine::Clamp01(1 - at.y / 330)), Cover::Feathers, 30);
    });
    for (int i = 0; i < 3; ++i) Ball(p, {282, 60 + float(i) * 72}, 13, Rgb(0xffe9a0), Rgb(0xb87428));
    FillRound(p, {{360, 296}, 190, 56, Rgb(0xe8604e), Rgb(0x7a2440), Cover::Cloth, 34});  // the scarf
    p.Fill({{440, 280}, {500, 262}, {520, 96}, {446, 108}}, [](Vec2 at) {
        const Color wool = engine::Lerp(Rgb(0x9a2f46), Rgb(0xe0584a), at.y / 280);
        // Stripes 20 high, every third one brighter: y 180 to 199 is band 9 and is lit, while
        // bands 10 and 11 are not.
        return Times(wool, int(at.y / 20) % 3 == 0 ? 1.25f : 1);
    });

    // Half of rise moves the head, and brows and cap add their own share on top. Startled, with
    // 16, puts the head at 478 and the cap 175.6 above it instead of 150.
    const Vec2 head{360, 470 + look.rise * 0.5f};
    const Round skull{head, 230, 230, down, dark, Cover::Feathers, 28};
    // The ears value moves a tuft's tip up and inward. Startled, 66, puts it at 167 across and 256
    // up from the head; guilty, -20, at 210 and 170, so that it droops outward.
    for (const float side : {-1.0f, 1.0f})
        FillRound(p,
                  {head + Vec2{side * 60, 130}, head + Vec2{side * (200 - look.ears * 0.5f), 190 + look.ears},
                   head + Vec2{side * 206, 40}},
                  skull);
    FillRound(p, Disc(head, 222, 190, 0.03f, 5), skull);
    for (const float side : {-1.0f, 1.0f}) {
        const Vec2 at = head + Vec2{side * 92, -8};
        p.Fill(Disc(at, 112, 116, 0.03f, 9), [&](Vec2 place) {
            const Vec2 d = (place - at) / 112;
            // 34 faint rays round each eye. The factor must be a whole number, or a seam would
            // show where atan2 jumps from pi to -pi.
            const float ray = 0.93f + 0.1f * std::sin(std::atan2(d.y, d.x) * 34);
            const float far = engine::outlines::Ease(0, 1, engine::Length(d));
            return Times(engine::Lerp(pale, engine::Lerp(down, pale, 0.35f), far), ray * (1.02f - 0.16f * d.x));
        });
        PaintEye(p, {.at = at,
                     .radius = look.eye,
                     .pupil = look.pupil,
                     .look = look.gaze,
                     .upper = look.upper,
                     .slant = look.slant,
                     .outside_left = side < 0});
        const float high = 84 + look.rise * 1.5f;
        // The first corner is the inner end of the brow. A positive brow lifts it and lowers the
        // outer end, which looks alarmed; a negative one does the reverse and looks stern.
        p.Fill({at + Vec2{-side * 84, high + look.brow - 14}, at + Vec2{-side * 40, high + 22 + look.brow * 0.3f},
                at + Vec2{side * 98, high + 26 - look.brow * 0.4f}, at + Vec2{side * 30, high - 4}},
               [](Vec2 place) { return Textured(place, Rgb(0x6a4450), Cover::Feathers, 14); });
    }

    const Vec2 beak = head + Vec2{0, -46};
    const bool open = look.beak > 0;
    // The lower beak and the mouth are painted first, so the upper beak covers their top edge.
    if (open) {
        p.Fill({beak + Vec2{-24, -16}, beak + Vec2{0, -84}, beak + Vec2{24, -16}}, {Rgb(0x9a4a2c), Rgb(0x6a2a2c)});
        p.Fill({beak + Vec2{-17, -16}, beak + Vec2{0, -64}, beak + Vec2{17, -16}}, Rgb(0x5a1430));
    }
    // An open beak has a shorter upper half, or it would hide the mouth below it.
    const float tip = open ? -26.0f : -52.0f;
    p.Fill({beak + Vec2{-30, 14}, beak + Vec2{0, 46}, beak + Vec2{30, 14}, beak + Vec2{6, tip}, beak + Vec2{-6, tip}},
           {Rgb(0xffc860), Rgb(0xc06a2c)});

    const Vec2 cap = head + Vec2{0, 150 + look.rise * 1.6f};
    FillRound(p, {cap + Vec2{0, 44}, 158, 74, Rgb(0x4c62ac), Rgb(0x1b2456)});
    p.Fill(Disc(cap, 168, 34), {Rgb(0x1a2150), Rgb(0x0e1334)});
    p.Fill(Disc(cap + Vec2{0, 9}, 160, 27), {Rgb(0xf2b84c), Rgb(0xa8622c)});
    const Vec2 badge = cap + Vec2{0, 38};
    Ball(p, badge, 27, Rgb(0xfff0b0), Rgb(0xc07a28));
    const Vec2 shank[] = {badge + Vec2{0, 14}, badge + Vec2{0, -14}},  // an anchor
        arms[] = {badge + Vec2{-14, -3}, badge + Vec2{-9, -13}, badge + Vec2{0, -16}, badge + Vec2{9, -13},
                  badge + Vec2{14, -3}},
               stock[] = {badge + Vec2{-8, 8}, badge + Vec2{8, 8}};
    // The strokes have 2, 5 and 2 points; spans let one loop take arrays of different lengths.
    for (const std::span<const Vec2> part :
         {std::span<const Vec2>(shank), std::span<const Vec2>(arms), std::span<const Vec2>(stock)})
        p.Stroke(part, 5, Rgb(0x7a3f22), 0.8f);
}

PAINTED({"ferryman", kWidth, kHeight, PaintFerryman})

}  // namespace
}  // namespace game::portrait
