// The player: "painted:jade,calm", "painted:clay,startled". The only normal people here, and it shows.

#include "tutorial/speakers/portrait.h"

namespace game::portrait {
namespace {

using engine::Lerp;

// A palette filled by position in PaintJade and PaintClay, so a colour that moves here has to move
// in both lists. Surfaces come as a lit colour and its shade; iris stands alone, and PaintFace
// derives its edge from it.
struct Keeper {
    Color skin, skin_shade, hair, hair_shade, iris, coat, coat_shade, scarf, scarf_shade;
};

// Every place is an offset from head, so the whole face follows when a caller raises it. Paint
// goes on from back to front: skin, eyes, brows, cheeks, nose, mouth.
void PaintFace(Painting& p, const Keeper& who, Vec2 head, bool startled) {
    FillRound(p,
              Smoothed({head + Vec2{0, 170}, head + Vec2{130, 130}, head + Vec2{168, 0}, head + Vec2{120, -130},
                        head + Vec2{0, -184}, head + Vec2{-120, -130}, head + Vec2{-168, 0}, head + Vec2{-130, 130}}),
              {head, 176, 184, who.skin, who.skin_shade});
    // The inner end of a brow gets the whole lift and the outer end 0.6 of it. Startled, they
    // stand at 72 and 57.6 above the middle of the head instead of 46 and 42, so the brows tilt as
    // well as rise.
    const float high = startled ? 26 : 0;
    for (const float side : {-1.0f, 1.0f}) {
        // side mirrors the place and the outer corner, but not look: both eyes turn the same way.
        // A startled eye grows while its pupil shrinks, from 37 * 0.56 = 20.7 pixels to 42 * 0.42
        // = 17.6, and upper 0 leaves the lid out.
        PaintEye(p, {.at = head + Vec2{side * 72, -8},
                     .radius = startled ? 42.0f : 37.0f,
                     .iris = who.iris,
                     .iris_edge = Times(who.iris, 0.45f),
                     .pupil = startled ? 0.42f : 0.56f,
                     .look = startled ? Vec2{0, 2} : Vec2{-5, 0},
                     .upper = startled ? 0.0f : 0.14f,
                     .slant = 2,
                     .lid = Lerp(who.skin, who.skin_shade, 0.4f),
                     .rim = Rgb(0x2c1a28),
                     .outside_left = side < 0});
        Brow(p, head + Vec2{side * 40, 46 + high}, head + Vec2{side * 112, 42 + high * 0.6f}, 13,
             Times(who.hair_shade, 0.9f));
        p.Dab(head + Vec2{side * 104, -72}, 34, Rgb(0xff6a5a, 0.34f));
    }
    const Vec2 nose[] = {head + Vec2{4, -34}, head + Vec2{12, -62}, head + Vec2{-6, -68}};
    p.Stroke(nose, 8, Times(who.skin_shade, 0.86f), 0.6f);
    if (startled)
        p.Fill(Disc(head + Vec2{0, -114}, 17, 21), {Rgb(0x5a1430), Rgb(0xa84a50)});
    else
        Mouth(p, head + Vec2{4, -102}, 74, 12, 0, Rgb(0x7a2c34));
}

// Fixed in the picture, unlike the face: a startled head rises and the coat stays. The outline
// runs down to -60 so that its lower edge is cut off by the picture.
void PaintCoat(Painting& p, const Keeper& who) {
    FillRound(p, Smoothed({{60, -60}, {80, 130}, {180, 226}, {360, 262}, {540, 226}, {640, 130}, {660, -60}}),
              {{360, 60}, 300, 230, who.coat, who.coat_shade});
    for (const float side : {-1.0f, 1.0f})
        p.Line({360 + side * 110, 236}, {360 + side * 126, 0}, 34, {Times(who.coat, 1.15f), who.coat_shade});
    for (const float side : {-1.0f, 1.0f}) Ball(p, {360 + side * 118, 120}, 17, Rgb(0xffe9a0), Rgb(0xb87428));
    // Comes last to hide the upper ends of the two straps: they stop at 236, and the scarf covers
    // 188 to 312.
    FillRound(p, {{360, 250}, 158, 62, who.scarf, who.scarf_shade, Cover::Cloth, 30});
}

// A straw hat against a sun that has never been seen here.
void PaintHat(Painting& p, Vec2 at, Color band) {
    // Brim and crown share the weave but each gets its own middle and size, so each is lit as a
    // separate round thing.
    const auto straw = [](Vec2 middle, float wide, float high) {
        return Round{middle, wide, high, Rgb(0xffe0a0), Rgb(0xa8683c), Cover::Cloth, 22};
    };
    FillRound(p, Disc(at, 284, 66, 0.06f, 3), straw(at, 284, 66));
    // The crown's shadow has to fall between brim and crown: earlier the brim would hide it, later
    // it would darken the crown too.
    p.Fill(Disc(at + Vec2{0, -14}, 196, 26), Rgb(0x3a1c28, 0.35f));
    FillRound(p,
              Smoothed({at + Vec2{-152, 16}, at + Vec2{-132, 110}, at + Vec2{-60, 146}, at + Vec2{60, 146},
                        at + Vec2{132, 110}, at + Vec2{152, 16}, at + Vec2{0, -8}}),
              straw(at + Vec2{0, 70}, 152, 90));
    p.Fill(Smoothed({at + Vec2{-154, 14}, at + Vec2{-148, 54}, at + Vec2{0, 34}, at + Vec2{148, 54}, at + Vec2{154, 14},
                     at + Vec2{0, -10}}),
           {band, Times(band, 0.55f)});
}

void PaintJade(Painting& p, std::string_view face) {
    // Any other word, "calm" included, gives the calm face.
    const bool startled = face == "startled";
    const Keeper jade{Rgb(0xffd8b0), Rgb(0xc07a68), Rgb(0xd8683c), Rgb(0x6a2430), Rgb(0x6ad8a0),
                      Rgb(0x3fa88a), Rgb(0x14405a), Rgb(0xffd070), Rgb(0xb06a34)};
    const Vec2 head{360, 440 + (startled ? 8.0f : 0.0f)};
    // One Round serves both the hair behind the head and the fringe in front, so the light runs on
    // from one to the other.
    const Round hair{head, 230, 260, jade.hair, jade.hair_shade, Cover::Fur, 46};
    FillRound(p,
              Smoothed({head + Vec2{-190, 110}, head + Vec2{-208, -60}, head + Vec2{-150, -190}, head + Vec2{150, -190},
                        head + Vec2{208, -60}, head + Vec2{190, 110}, head + Vec2{0, 200}}),
              hair);
    // Covers the hair at the neck, and goes before the braid, which hangs in front of the coat.
    PaintCoat(p, jade);
    // A braid over the shoulder, with somebody's ribbon.
    for (int i = 0; i < 5; ++i)
        FillRound(p, {{212 - 9 * float(i), 300 - 50 * float(i)},
                      44 - 3 * float(i),
                      36,
                      jade.hair,
                      jade.hair_shade,
                      Cover::Fur,
                      30});
    // Sits on the tip of the braid: the last of its five pieces has its middle at 100 and ends at
    // 64.
    p.Fill(Disc({174, 66}, 30, 15), {Rgb(0xfff0b0), Rgb(0xd88a3c)});
    PaintFace(p, jade, head, startled);
    FillRound(p,
              Smoothed({head + Vec2{-186, 130}, head + Vec2{-176, 20}, head + Vec2{-128, 60}, head + Vec2{-30, 100},
                        head + Vec2{40, 74}, head + Vec2{120, 76}, head + Vec2{172, 20}, head + Vec2{186, 130},
                        head + Vec2{0, 190}}),
              hair);
    // Startled, the hat jumps further than the head: 18 pixels of its own on top of the head's 8,
    // from 568 to 594.
    PaintHat(p, head + Vec2{0, 128 + (startled ? 18.0f : 0.0f)}, Rgb(0x3fb890));
}

void PaintClay(Painting& p, std::string_view face) {
    const bool startled = face == "startled";
    const Keeper clay{Rgb(0xc88a5c), Rgb(0x6a3a3c), Rgb(0x5a3a34), Rgb(0x22141c), Rgb(0xc8904a),
                      Rgb(0xc8744a), Rgb(0x5a2440), Rgb(0x7ab0e8), Rgb(0x2c4484)};
    const Vec2 head{360, 440 + (startled ? 8.0f : 0.0f)};
    PaintCoat(p, clay);
    const Round hair{head, 210, 220, clay.hair, clay.hair_shade, Cover::Fur, 16};
    for (int i = 0; i < 15; ++i) {  // curls
        // Runs from -0.12 to 1.12 half turns, so the row begins and ends a little below the ears'
        // height. Steps of about 16 degrees keep the curls overlapping, and the face painted next
        // hides their inner halves.
        const float angle = (-0.12f + 1.24f * float(i) / 14) * engine::kPi;
        FillRound(p, Disc(head + Vec2{std::cos(angle) * 166, 18 + std::sin(angle) * 150}, 50, 48), hair);
    }
    PaintFace(p, clay, head, startled);
    // The fringe arches: its outer curls sit 77 above the middle of the head, the two middle ones
    // 107.
    for (int i = 0; i < 8; ++i)
        FillRound(p, Disc(head + Vec2{-140 + 40 * float(i), 112 - 10 * std::abs(float(i) - 3.5f)}, 38, 34), hair);
    for (const float side : {-1.0f, 1.0f})  // freckles
        for (int i = 0; i < 4; ++i)
            p.Fill(Disc(head + Vec2{side * (76 + 15 * float(i)), -54 - 9 * float(i % 2)}, 4, 4), Rgb(0x6a3430, 0.7f));
    PaintHat(p, head + Vec2{0, 128 + (startled ? 18.0f : 0.0f)}, Rgb(0xd85a4a));
}

PAINTED({"jade", kWidth, kHeight, PaintJade}, {"clay", kWidth, kHeight, PaintClay})

}  // namespace
}  // namespace game::portrait
