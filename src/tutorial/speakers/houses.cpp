// The heads of the two houses: "painted:lark,calm", glad, cross; "painted:moth,calm", weary, pained.

#include "tutorial/speakers/portrait.h"

namespace game::portrait {
namespace {

using engine::Lerp;

// Dame Philomel Larkspur: a lark in her morning dress, with a lamp for a brooch.
void PaintLark(Painting& p, std::string_view face) {
    // Calm has no flag of its own: it's what remains when neither of these is set, and so is any
    // unknown name.
    const bool glad = face == "glad", cross = face == "cross";
    const Color back = Rgb(0xc89a68), dark = Rgb(0x6a4248), breast = Rgb(0xfff2d4);
    // Her dress, blue as her flower, and a collar that has heard of restraint.
    FillRound(p, {{360, 60}, 280, 250, Rgb(0x6a86e8), Rgb(0x2a2c80)});
    // Pleats that draw together towards the neck: each top keeps 55 percent of its distance from x
    // 360. The first runs from 130 at the hem to 233.5.
    for (int i = 0; i < 7; ++i) {
        const float x = 130 + 77 * float(i);
        p.Line({x, 0}, {360 + (x - 360) * 0.55f, 250}, 5, Rgb(0x2a2c80, 0.35f));
    }
    for (int i = 0; i < 13; ++i) {
        // From pi to two pi, the lower half of an ellipse: the ruffles hang from x 174 through the
        // lowest at y 242 to x 546.
        const float angle = (1.0f + float(i) / 12) * engine::kPi;
        const Vec2 at = Vec2{360, 316} + Vec2{std::cos(angle) * 186, std::sin(angle) * 74};
        FillRound(p, {at, 40, 38, Rgb(0xffffff), Rgb(0xa8b0e8)});
    }

    // The head covers the upper ruffles, so it comes after the collar. Beak, brows and crest hang
    // on this point and rise with it.
    const Vec2 head{360, 466 + (glad ? 10.0f : 0.0f)};
    const Round skull{head, 200, 190, back, dark, Cover::Feathers, 26};
    // The crest tells her mood before she does.
    const float rise = glad ? 60 : cross ? -10 : 30;
    // The second feather is the tallest, and each step away from it costs 16. Calm, it reaches 214
    // + 30 = 244 above the head, the last one only 196. The tips lean further left with each
    // feather.
    for (int i = 0; i < 5; ++i) {
        const float x = -60 + 34 * float(i);
        FillRound(p,
                  Smoothed({head + Vec2{x - 26, 130},
                            head + Vec2{x - 44 - float(i) * 8, 214 + rise - std::abs(float(i) - 1) * 16},
                            head + Vec2{x + 34, 140}}),
                  skull);
    }
    // Painted after the crest to hide the roots of its feathers.
    FillRound(p, Disc(head, 196, 184, 0.03f, 4), skull);
    p.Fill(Smoothed({head + Vec2{-150, -20}, head + Vec2{-90, 20}, head + Vec2{0, -10}, head + Vec2{90, 20},
                     head + Vec2{150, -20}, head + Vec2{110, -140}, head + Vec2{0, -186}, head + Vec2{-110, -140}}),
           [&](Vec2 at) {
               // The share is 0 at 190 below the middle of the head and 1 from the middle upward,
               // so the pale face darkens towards the throat.
               return Textured(at, Lerp(Rgb(0xd8a888), breast, engine::Clamp01((at.y - head.y + 190) / 190)),
                               Cover::Feathers, 24);
           });
    for (const float side : {-1.0f, 1.0f}) {
        const Vec2 at = head + Vec2{side * 88, 30};
        // The first point is the inner end. Cross pulls it down to 74 and the outer end up to 116
        // for a frown; otherwise the brow is nearly level.
        Brow(p, head + Vec2{side * 40, cross ? 74.0f : 98.0f}, head + Vec2{side * 142, cross ? 116.0f : 92.0f}, 18,
             Rgb(0xfff0d0));
        if (glad)
            PaintClosedEye(p, at - Vec2{0, 18}, 100, 42, Rgb(0x3a1c2c));
        else
            PaintEye(p, {.at = at,
                         .radius = 50,
                         .iris = Rgb(0x8a5a3c),
                         .iris_edge = Rgb(0x4a2424),
                         .pupil = 0.66f,
                         .look = {-3, 2},
                         .upper = cross ? 0.3f : 0.14f,
                         .slant = cross ? -18.0f : -3.0f,
                         .lid = Rgb(0xd8a878),
                         .rim = Rgb(0x3a1c2c),
                         .outside_left = side < 0});
        // Lashes belong to open eyes only, so glad skips them. Each starts further out and lower
        // than the last.
        for (int lash = 0; lash < 3 && !glad; ++lash)
            p.Line(at + Vec2{side * (38 + 7 * float(lash)), 34 - 9 * float(lash)},
                   at + Vec2{side * (60 + 9 * float(lash)), 56 - 14 * float(lash)}, 7, 2, Rgb(0x3a1c2c));
        p.Dab(head + Vec2{side * 138, -44}, 40, Rgb(0xff8a80, 0.45f));
    }
    const Vec2 beak = head + Vec2{0, -36};
    // She opens her beak when glad and also when cross, though less wide. Zero means shut and
    // skips the lower half.
    const float open = glad ? 62 : cross ? 40 : 0;
    if (open > 0) {
        p.Fill({beak + Vec2{-30, -8}, beak + Vec2{0, -24 - open}, beak + Vec2{30, -8}}, {Rgb(0xc87a3c), Rgb(0x8a4a34)});
        p.Fill({beak + Vec2{-22, -8}, beak + Vec2{0, -10 - open}, beak + Vec2{22, -8}}, Rgb(0x6a1830));
    }
    // Comes last so that it overlaps the lower half. Its tip is at -58 when shut but only -14 when
    // open, which leaves the mouth in view.
    p.Fill(Smoothed({beak + Vec2{-36, 2}, beak + Vec2{0, 34}, beak + Vec2{36, 2},
                     beak + Vec2{0, open > 0 ? -14.0f : -58.0f}}),
           {Rgb(0xffd070), Rgb(0xc8742c)});

    // The lamp reaches up to y 242 and so overlaps the collar; it has to be painted after it. The
    // glow goes under the glass.
    const Vec2 lamp{360, 196};  // the brooch
    p.Shine(lamp, 130, Rgb(0xffc860, 0.55f));
    p.Fill(Disc(lamp, 40, 46), {Rgb(0xffe9a0), Rgb(0xc07a28)});
    p.Fill(Disc(lamp, 28, 34), {Rgb(0xfffbe0), Rgb(0xffb040)});
    p.Box({lamp.x - 3, lamp.y - 34, 6, 68}, Rgb(0xa8682c));
    p.Box({lamp.x - 28, lamp.y - 3, 56, 6}, Rgb(0xa8682c));
    Ball(p, lamp + Vec2{0, 52}, 11, Rgb(0xfff0b0), Rgb(0xb87428));
}

// Lord Halcyon Wintermoth: a moth who has not been to bed, in a dressing gown.
void PaintMoth(Painting& p, std::string_view face) {
    const bool weary = face == "weary", pained = face == "pained";
    // One number for how far he sags: a quarter of it lowers the head, and the antennae take more
    // the further out they are.
    const float droop = weary ? 40 : pained ? 70 : 0;
    // Wings, folded behind him, with the eyes that everybody remembers.
    for (const float side : {-1.0f, 1.0f}) {
        // One wing is described and side mirrors it about x 360. The wings come first so that
        // gown, collar and head lie over them.
        const Polygon wing = Smoothed({{360 + side * 80, 330},
                                       {360 + side * 250, 470},
                                       {360 + side * 345, 400},
                                       {360 + side * 330, 180},
                                       {360 + side * 250, 0},
                                       {360 + side * 60, 0}});
        FillRound(p, wing, {{360 + side * 210, 230}, 180, 260, Rgb(0xb8a8d8), Rgb(0x3a2c60), Cover::Fur, 40});
        const Vec2 mark{360 + side * 268, 300};
        p.Fill(Disc(mark, 52, 60), {Rgb(0xf0d8b8), Rgb(0x8a6a90)});
        p.Fill(Disc(mark, 34, 40), {Rgb(0x4a3a80), Rgb(0x1c1440)});
        // The glint isn't mirrored: in both spots it sits up and to the right, as if from one
        // light.
        p.Fill(Disc(mark + Vec2{10, 12}, 10, 12), Rgb(0xffffff, 0.8f));
    }
    // The gown, quilted, with a belt that has given up.
    FillRound(p, {{360, 40}, 220, 250, Rgb(0x7a3c78), Rgb(0x2c1440)});
    // Two sets of slanting lines, one leaning right and one left, cross into the diamonds of the
    // quilting.
    for (int i = -5; i <= 5; ++i) {
        p.Line({360 + float(i) * 52, 0}, {360 + float(i) * 52 + 110, 220}, 3, Rgb(0xffffff, 0.08f));
        p.Line({360 + float(i) * 52, 0}, {360 + float(i) * 52 - 110, 220}, 3, Rgb(0xffffff, 0.08f));
    }
    for (const float side : {-1.0f, 1.0f})
        p.Fill(
            Smoothed({{360 + side * 20, 0}, {360 + side * 96, 20}, {360 + side * 180, 236}, {360 + side * 120, 280}}),
            {Rgb(0xd8a0c0), Rgb(0x6a3470)});
    // A collar of his own fur.
    for (int i = 0; i < 11; ++i) {
        // A little more than the lower half of the ellipse, from 0.95 to 2.05 pi, so both ends of
        // the collar climb just above its centre and meet the head.
        const float angle = (0.95f + 1.1f * float(i) / 10) * engine::kPi;
        FillRound(p, {Vec2{360, 320} + Vec2{std::cos(angle) * 168, std::sin(angle) * 66}, 62, 56, Rgb(0xf4ecff),
                      Rgb(0x8a7ab0), Cover::Fur, 30});
    }

    const Vec2 head{360, 440 - droop * 0.25f};
    for (const float side : {-1.0f, 1.0f}) {  // antennae like ferns
        // The root stays put and the droop grows outward: 0, 0.4, 1 and 1.7 times. Pained, with
        // 70, the tip sinks from 262 to 143 and ends up below the bend before it.
        const Vec2 path[] = {head + Vec2{side * 60, 130}, head + Vec2{side * 120, 230 - droop * 0.4f},
                             head + Vec2{side * 200, 280 - droop}, head + Vec2{side * 270, 262 - droop * 1.7f}};
        for (int part = 0; part < 3; ++part)
            for (int i = 0; i < 8; ++i) {
                // The share stops at 7/8, so the barb at a joint is drawn once, by the part that
                // starts there.
                const Vec2 at = Lerp(path[part], path[part + 1], float(i) / 8),
                           way = engine::Normalized(path[part + 1] - path[part]), out{-way.y, way.x};
                // Barbs shrink along the whole antenna, counted across its three parts: 40 for the
                // first, about 15.5 for the 24th.
                const float length = 40 - 3.2f * (float(part) * 8 + float(i)) / 3;
                p.Line(at, at + out * length + way * 14, 8, 2, Rgb(0xe8d8ff));
                p.Line(at, at - out * length + way * 14, 8, 2, Rgb(0xb8a0d8));
            }
        // The stem follows its barbs and covers their feet; the head, painted next, covers the
        // root of the stem.
        p.Stroke(path, 11, Rgb(0x8a70b0), 0.8f);
    }
    FillRound(p, Disc(head, 186, 168, 0.08f, 12), {head, 190, 172, Rgb(0xf0e8ff), Rgb(0x7a68a8), Cover::Fur, 30});
    for (const float side : {-1.0f, 1.0f}) {
        // Weary lowers the upper lid furthest, pained slants the eye most and raises the lower
        // lid. At most one of the two is true, so the order in which they are tested doesn't
        // matter.
        PaintEye(p, {.at = head + Vec2{side * 84, 6},
                     .radius = 62,
                     .iris = Rgb(0x6a5ac0),
                     .iris_edge = Rgb(0x241a50),
                     .pupil = 0.62f,
                     .look = pained ? Vec2{0, 18} : Vec2{-4, -6},
                     .upper = weary    ? 0.66f
                              : pained ? 0.34f
                                       : 0.42f,
                     .lower = pained ? 0.16f : 0.06f,
                     .slant = pained  ? 26.0f
                              : weary ? 12.0f
                                      : 6.0f,
                     .lid = Rgb(0xc8b8e8),
                     .rim = Rgb(0x3a2858),
                     .outside_left = side < 0});
        // Pain lifts the inner end of the brow 42 above the outer one; in the other moods they
        // differ by 6.
        const float inner = pained ? 124 : 96, outer = pained ? 82 : 90;
        Brow(p, head + Vec2{side * 44, inner}, head + Vec2{side * 134, outer}, 15, Rgb(0x8a78b8));
        p.Dab(head + Vec2{side * 92, -74}, 36, Rgb(0x8a5aa0, weary ? 0.4f : 0.2f));
    }
    Mouth(p, head + Vec2{0, -92}, 62, pained ? -20.0f : weary ? -7.0f : 7.0f, weary ? 0.0f : 0.0f, Rgb(0x4a3468));
}

PAINTED({"lark", kWidth, kHeight, PaintLark}, {"moth", kWidth, kHeight, PaintMoth})

}  // namespace
}  // namespace game::portrait
