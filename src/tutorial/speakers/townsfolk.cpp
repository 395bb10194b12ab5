// Those who work here: "painted:badger" at the customs, "painted:goose" at the hatchery, "painted:hamster" at the
// market stall, "painted:stone" at the arena's door. And "painted:moon", whom nobody has seen from this side.

#include "tutorial/speakers/portrait.h"

namespace game::portrait {
namespace {

using engine::Lerp;

// The Barrowclerk, behind his glasses. When he is glad, he has stamped something.
void PaintBadger(Painting& p, std::string_view face) {
    // Only "glad" changes him; any other word gives the open eyes and the slight frown.
    const bool glad = face == "glad";
    const Color grey = Rgb(0x9a96a8), dark = Rgb(0x3a3448);
    FillRound(p, {{360, 60}, 268, 240, grey, dark, Cover::Fur, 34});
    p.Fill(Smoothed({{230, 290}, {490, 290}, {560, -40}, {160, -40}}), {Rgb(0x5a8a5c), Rgb(0x1f4440)});  // a waistcoat
    // Not passed through Smoothed, so the shirt front keeps its sharp corners. The two halves of
    // the bow tie go over it and meet at its middle line.
    p.Fill({{300, 290}, {420, 290}, {360, 130}}, {Rgb(0xfff6e0), Rgb(0xc8a890)});
    p.Fill(Smoothed({{360, 232}, {300, 266}, {300, 204}}), {Rgb(0xd85a4a), Rgb(0x7a2034)});
    p.Fill(Smoothed({{360, 232}, {420, 266}, {420, 204}}), {Rgb(0xe86a54), Rgb(0x8a2438)});
    // The buttons sit at 110, 54 and -2, so the picture's lower edge cuts the last one in half.
    for (int i = 0; i < 3; ++i) Ball(p, {360, 110 - 56 * float(i)}, 12, Rgb(0xffe9a0), Rgb(0xb87428));

    const Vec2 head{360, 430};
    // Ears go before the head, which then covers their inner parts.
    for (const float side : {-1.0f, 1.0f}) {
        FillRound(p, {head + Vec2{side * 164, 140}, 50, 50, Rgb(0x5a5466), Rgb(0x1c1828)});
        p.Fill(Disc(head + Vec2{side * 164, 140}, 26, 26), Rgb(0xe8e0f0));
    }
    // Both halves are written out, so a corner moved on one side needs its twin moved on the
    // other.
    const Polygon outline =
        Smoothed({head + Vec2{0, 186}, head + Vec2{120, 160}, head + Vec2{200, 50}, head + Vec2{190, -70},
                  head + Vec2{90, -150}, head + Vec2{0, -174}, head + Vec2{-90, -150}, head + Vec2{-190, -70},
                  head + Vec2{-200, 50}, head + Vec2{-120, 160}});
    FillRound(p, outline, {head, 206, 186, Rgb(0xfffaf0), Rgb(0xa89ab8), Cover::Fur, 26});
    // Each stripe has a Round of its own instead of the head's, so it gets its own light and
    // shade. The eyes come after, since they lie on the stripes.
    for (const float side : {-1.0f, 1.0f})  // the two lines that everything is written between
        FillRound(p,
                  Smoothed({head + Vec2{side * 44, 182}, head + Vec2{side * 126, 150}, head + Vec2{side * 150, 20},
                            head + Vec2{side * 118, -80}, head + Vec2{side * 46, -110}, head + Vec2{side * 36, 10}}),
                  {head + Vec2{side * 90, 20}, 90, 160, Rgb(0x5a5468), Rgb(0x16121f), Cover::Fur, 26});
    for (const float side : {-1.0f, 1.0f}) {
        const Vec2 at = head + Vec2{side * 88, 10};
        // The closed eye is drawn in a pale line, unlike those of the others, because it lies on
        // the dark stripe. Its ends are set 12 lower, so a bow of 32 peaks 20 above the eye's
        // middle. Open, the eye looks down by 9 and the pupil's top is at about 13, just under the
        // lid's edge at about 17.
        if (glad)
            PaintClosedEye(p, at - Vec2{0, 12}, 76, 32, Rgb(0xf8f0ff));
        else
            PaintEye(p, {.at = at,
                         .radius = 37,
                         .iris = Rgb(0xb8803c),
                         .iris_edge = Rgb(0x4a2a20),
                         .pupil = 0.6f,
                         .look = {0, -9},
                         .upper = 0.3f,
                         .lid = Rgb(0x6a6478),
                         .rim = Rgb(0x100c18),
                         .outside_left = side < 0});
        std::vector<Vec2> rim;
        // A stroke doesn't close itself, so the ring has to: 40 steps of 0.1571 make 6.284, a full
        // turn, and the last point lands on the first.
        for (int i = 0; i <= 40; ++i)
            rim.push_back(at + Vec2{std::cos(float(i) * 0.1571f), std::sin(float(i) * 0.1571f)} * 62);
        // The glass goes over the finished eye to tint it, and before the frame, which hides the
        // edge of the glass.
        p.Fill(Disc(at, 60, 60), Rgb(0xd8f0ff, 0.14f));
        p.Stroke(rim, 10, Rgb(0xf0c060), 0.85f);
    }
    // Ends at 28 on either side, while the frames come in to about 26, so the bridge meets both
    // without a gap.
    const Vec2 bridge[] = {head + Vec2{-28, 18}, head + Vec2{0, 28}, head + Vec2{28, 18}};
    p.Stroke(bridge, 9, Rgb(0xf0c060), 0.85f);
    Ball(p, head + Vec2{0, -84}, 34, Rgb(0x5a5068), Rgb(0x0c0814));
    Mouth(p, head + Vec2{0, -128}, 70, glad ? 16.0f : -3.0f, 0, Rgb(0x3a3048));
    // From here on only the stamp is painted. Whatever both faces share has to stand above this
    // line.
    if (!glad) return;
    // Handle, knob and foot are all centred on x 586, and the foot comes last to cover the
    // handle's lower end. Move the three together.
    p.Box({566, 150, 40, 120}, {Rgb(0xc88a5c), Rgb(0x6a3a34)});  // the stamp
    Ball(p, {586, 286}, 36, Rgb(0xe8a868), Rgb(0x7a4438));
    p.Box({532, 116, 108, 40}, {Rgb(0xd85a4a), Rgb(0x7a2034)});
}

// The Aunt. Whose? Nobody has ever complained.
void PaintGoose(Painting& p, std::string_view face) {
    const bool glad = face == "glad";
    const Color white = Rgb(0xffffff), shade = Rgb(0x9a94c8);
    FillRound(p, {{360, 30}, 290, 230, white, shade, Cover::Feathers, 40});
    p.Fill(Smoothed({{220, 240}, {500, 240}, {580, -60}, {140, -60}}), [](Vec2 at) {  // an apron for every day
        // Checks of 44 pixels with lines of 9. The 200 keeps fmod's argument above zero where the
        // apron runs below the picture: a negative remainder would count as less than 9 and fill
        // in solid.
        const bool line = std::fmod(at.x, 44) < 9 || std::fmod(at.y + 200, 44) < 9;
        return Lerp(line ? Rgb(0xd85a6a) : Rgb(0xfff2ea), Rgb(0x5a3a78), engine::Clamp01((at.x - 300) / 700 + 0.1f));
    });
    // Starts at 200, below the apron's upper edge at 240, and is painted after it, so the neck
    // stands in front. Its feathers are smaller than the body's, 30 against 40.
    FillRound(p, Smoothed({{270, 200}, {282, 400}, {300, 520}, {430, 520}, {446, 400}, {462, 200}}),
              {{360, 350}, 110, 230, white, shade, Cover::Feathers, 30});
    const Vec2 head{360, 560};
    FillRound(p, Disc(head, 146, 136, 0.02f, 3), {head, 146, 136, white, shade});
    // A kerchief, tied once and for all.
    p.Fill(Smoothed({head + Vec2{-156, -20}, head + Vec2{-130, 110}, head + Vec2{0, 178}, head + Vec2{130, 110},
                     head + Vec2{156, -20}, head + Vec2{112, 50}, head + Vec2{0, 92}, head + Vec2{-112, 50}}),
           [&](Vec2 at) {
               // Measures from the middle of a 46 pixel cell, so every cell gets one dot of radius
               // 8. The cells are counted from the picture's corner, not from the head: a moved
               // head would slide under the pattern.
               const Vec2 cell{std::fmod(at.x, 46.0f) - 23, std::fmod(at.y, 46.0f) - 23};
               const Color cloth = engine::Length(cell) < 8 ? Rgb(0xfff2ea) : Rgb(0xe8607a);
               return Times(cloth, 1.05f - 0.4f * engine::Clamp01((at.x - head.x + 60) / 260));
           });
    // The ends of the kerchief meet at 418, just under the head, which reaches down to 424.
    p.Fill(Smoothed({{360, 418}, {300, 446}, {296, 392}}), {Rgb(0xe8607a), Rgb(0x8a2c50)});
    p.Fill(Smoothed({{360, 418}, {424, 446}, {428, 392}}), {Rgb(0xf07088), Rgb(0x9a3458)});
    for (const float side : {-1.0f, 1.0f}) {
        const Vec2 at = head + Vec2{side * 72, 14};
        if (glad)
            PaintClosedEye(p, at - Vec2{0, 10}, 62, 28, Rgb(0x2c2448));
        else
            PaintEye(p, {.at = at,
                         .radius = 31,
                         .iris = Rgb(0x5a8ad8),
                         .iris_edge = Rgb(0x1c2c6a),
                         .pupil = 0.62f,
                         .look = {-2, 0},
                         .upper = 0.06f,
                         .slant = 6,
                         .lid = Rgb(0xdcd8f4),
                         .rim = Rgb(0x2c2448),
                         .outside_left = side < 0});
        // Has to come before the bill: the blush begins about 76 from the middle, and the bill
        // reaches out to 84 and covers that part.
        p.Dab(head + Vec2{side * 108, -34}, 32, Rgb(0xff8a9a, 0.5f));
    }
    const Vec2 bill = head + Vec2{0, -34};
    // When she is glad, only the lowest point of the bill drops, by 16 pixels, to make room for
    // the deeper smile drawn on it.
    p.Fill(Smoothed({bill + Vec2{-84, 4}, bill + Vec2{-40, 38}, bill + Vec2{40, 38}, bill + Vec2{84, 4},
                     bill + Vec2{50, -38}, bill + Vec2{0, glad ? -66.0f : -50.0f}, bill + Vec2{-50, -38}}),
           {Rgb(0xffb050), Rgb(0xc85a34)});
    Mouth(p, bill + Vec2{0, -2}, 150, glad ? 34 : 20, 0, Rgb(0x8a3428));
    for (const float side : {-1.0f, 1.0f}) p.Fill(Disc(bill + Vec2{side * 18, 20}, 5, 7), Rgb(0x8a3428));
}

// Mrs Tuck, whose goods are safe with her. That is her trouble.
void PaintHamster(Painting& p, std::string_view face) {
    // Three faces: glad, weary, and a plain one for any other word. The two are never true
    // together, so the open eyes below only need to ask about weary.
    const bool glad = face == "glad", weary = face == "weary";
    const Color fur = Rgb(0xf2b87a), dark = Rgb(0x8a4c44), cream = Rgb(0xfff2dc);
    FillRound(p, {{360, 40}, 284, 230, fur, dark, Cover::Fur, 30});
    p.Fill(Smoothed({{200, 210}, {520, 210}, {610, -60}, {110, -60}}), {Rgb(0x7a9ae0), Rgb(0x2c3480)});
    p.Box({270, 30, 180, 92}, {Rgb(0x8aaaf0), Rgb(0x3c4898)});
    // Painted after the pocket, so they show whole: they reach from 106 to 154 and the pocket ends
    // at 122.
    for (int i = 0; i < 3; ++i) Ball(p, {310 + 50 * float(i), 130}, 24, Rgb(0xffd070), Rgb(0xa8642c));  // not for sale

    const Vec2 head{360, 390};
    for (const float side : {-1.0f, 1.0f}) {
        FillRound(p, {head + Vec2{side * 150, 176}, 66, 66, fur, dark});
        p.Fill(Disc(head + Vec2{side * 148, 168}, 40, 40), {Rgb(0xf8b0a0), Rgb(0xb86a6a)});
    }
    // Weary, each cheek falls in by 16 pixels. The Round below keeps its 268, so only the outline
    // changes, not the light.
    const float cheeks = weary ? 252 : 268;
    FillRound(p,
              Smoothed({head + Vec2{0, 196}, head + Vec2{140, 166}, head + Vec2{210, 30}, head + Vec2{cheeks, -70},
                        head + Vec2{190, -170}, head + Vec2{0, -176}, head + Vec2{-190, -170},
                        head + Vec2{-cheeks, -70}, head + Vec2{-210, 30}, head + Vec2{-140, 166}}),
              {head, 268, 196, fur, dark, Cover::Fur, 24});
    // The two pouches overlap by 12 pixels in the middle, 118 out with a radius of 124. The muzzle
    // painted next hides most of that seam.
    for (const float side : {-1.0f, 1.0f})
        FillRound(p, {head + Vec2{side * 118, -84}, 124, 92, cream, Rgb(0xd09a88), Cover::Fur, 22});
    FillRound(p, {head + Vec2{0, -30}, 76, 66, cream, Rgb(0xd8a890)});
    for (const float side : {-1.0f, 1.0f}) {
        const Vec2 at = head + Vec2{side * 96, 46};
        // Weary, the lid's edge comes down to about 8 pixels above the eye's middle, while the
        // pupil, 30 in radius and looking down by 8, would reach 22: the lid cuts into it. The
        // slant of 16 then lowers the outer corner further.
        if (glad)
            PaintClosedEye(p, at - Vec2{0, 14}, 86, 36, Rgb(0x3a1c28));
        else
            PaintEye(p, {.at = at,
                         .radius = 42,
                         .iris = Rgb(0x7a4a3c),
                         .iris_edge = Rgb(0x2c1420),
                         .pupil = 0.72f,
                         .look = weary ? Vec2{0, -8} : Vec2{-3, 2},
                         .upper = weary ? 0.42f : 0.06f,
                         .slant = weary ? 16.0f : 0.0f,
                         .lid = Rgb(0xe0a470),
                         .rim = Rgb(0x2c1420),
                         .outside_left = side < 0});
        // Painted for all three faces, closed eyes too. Weary brows fall by 30 pixels towards the
        // outside; otherwise they are almost level.
        Brow(p, head + Vec2{side * 62, weary ? 122.0f : 106.0f}, head + Vec2{side * 136, weary ? 92.0f : 104.0f}, 13,
             Rgb(0xa8603c));
        // The whiskers start 18 pixels apart but fan out: the first rises by 18, the second falls
        // by 4, the third by 26.
        for (int i = 0; i < 3; ++i) {
            const Vec2 from = head + Vec2{side * 120, -44 - 18 * float(i)};
            p.Line(from, from + Vec2{side * 130, 18 - 22 * float(i)}, 4, 1, Rgb(0xffffff, 0.7f));
        }
    }
    Ball(p, head + Vec2{0, 0}, 20, Rgb(0xf0a0a0), Rgb(0x9a4a5a));
    Mouth(p, head + Vec2{0, -42}, glad ? 70 : 50, weary ? -9.0f : glad ? 12.0f : 7.0f, glad ? 16 : 0, Rgb(0x5a2430));
    // Follows the mouth so that the teeth lie over it. When she is glad they begin at 54 below the
    // head's middle, exactly where the upper lip hangs, and cover the opening down to the lower
    // lip at 70. The weary mouth bends upwards in the middle and goes without them.
    if (!weary) p.Box({head.x - 11, head.y - 74, 22, 20}, {Rgb(0xffffff), Rgb(0xd8d0e8)});
}

// Doorstop has one face, and it will do.
void PaintStone(Painting& p, std::string_view) {
    const Vec2 middle{360, 250};
    const Polygon outline =
        Smoothed({{70, -60}, {84, 170}, {150, 380}, {270, 500}, {420, 520}, {560, 420}, {640, 220}, {656, -60}});
    // Filled through a function of its own instead of FillRound, because the round light has to be
    // multiplied by the noise: broad clouds about 90 pixels across, and specks in squares of 4.
    p.Fill(outline, [&](Vec2 at) {
        const float cloud = engine::CloudNoise(at.x / 90, at.y / 90, 5),
                    speck = engine::HashNoise(int(at.x / 4), int(at.y / 4), 2);
        return Times(Round{middle, 300, 280, Rgb(0xc0bccc), Rgb(0x4a4462)}.At(at),
                     0.74f + 0.44f * cloud + 0.07f * speck);
    });
    const Vec2 crack[] = {{500, 470}, {470, 400}, {500, 350}, {476, 300}};
    p.Stroke(crack, 7, Rgb(0x3a3450, 0.8f), 0.7f);
    for (int i = 0; i < 40; ++i) {  // moss, like a cap that nobody took off
        // Both numbers are hashed from i, with 1 and 2 to keep them apart, so the tufts look
        // scattered and yet need no stored list. along also feeds the sine, which lifts the cap by
        // 46 in the middle and by nothing at its ends.
        const float along = engine::HashNoise(i, 1, 4), x = 190 + 300 * along;
        const float high = 470 + 46 * std::sin(along * engine::kPi) - 26 * engine::HashNoise(i, 2, 4);
        FillRound(p, {{x, high}, 30, 22, Rgb(0xa8d070), Rgb(0x3a6a4c)});
    }
    for (const float side : {-1.0f, 1.0f}) {
        // The 10 moves both eyes to the left, centred on x 350; the mouth is shifted to match.
        // Change one and the other has to follow.
        const Vec2 at = middle + Vec2{side * 92 - 10, 50};
        p.Fill(Disc(at, 46, 30), {Rgb(0x2c2640), Rgb(0x16121f)});
        p.Fill(Disc(at - Vec2{0, 4}, 17, 15), {Rgb(0xffe9a0), Rgb(0xd88a3c)});
        // The brow does the work of a lid. It is painted after the socket, whose top reaches 30,
        // and its thick stroke at 32 covers that upper edge.
        const Vec2 brow[] = {at + Vec2{-62, 32}, at + Vec2{62, 32}};
        p.Stroke(brow, 30, {Rgb(0xb8b4c8), Rgb(0x6a6480)}, 0.8f);
    }
    const Vec2 mouth[] = {middle + Vec2{-84, -74}, middle + Vec2{66, -74}};
    p.Stroke(mouth, 13, Rgb(0x2c2640), 0.8f);
}

// Otherface: the moon from behind. Shy, and full of questions.
void PaintMoon(Painting& p, std::string_view face) {
    // Glad closes the eyes and opens the mouth; startled widens the eyes and rounds the mouth. Any
    // other word gives the shy look.
    const bool glad = face == "glad", startled = face == "startled";
    const Vec2 middle{360, 372};
    // The glow reaches 350 and the disc 290. Painted first, it is left showing only as a halo
    // around the moon.
    p.Shine(middle, 350, Rgb(0x9a8af0, 0.5f), 1.6f);
    p.Fill(Disc(middle, 290, 290), [&](Vec2 at) {
        const float cloud = engine::CloudNoise(at.x / 120, at.y / 120, 8);
        return Times(Round{middle, 290, 290, Rgb(0xc0b4ec), Rgb(0x3c3474)}.At(at), 0.8f + 0.36f * cloud);
    });
    // The first entry names std::pair and so gives the list its type; the rest can then be plain
    // braces. The craters go on before the face, so eyes and cheeks lie over them.
    for (const auto& [at, radius] : {std::pair{Vec2{180, 520}, 46.0f},
                                     {Vec2{540, 540}, 34.0f},
                                     {Vec2{590, 300}, 50.0f},
                                     {Vec2{130, 330}, 30.0f},
                                     {Vec2{400, 612}, 26.0f},
                                     {Vec2{270, 140}, 36.0f},
                                     {Vec2{480, 150}, 24.0f}}) {
        p.Fill(Disc(at, radius, radius * 0.9f), {Rgb(0x4c4284, 0.8f), Rgb(0x8a7cc0, 0.8f)});
        // The floor of the crater is smaller and shifted down, which leaves a wide wall above and
        // a narrow one below: for a radius of 50, about 18 pixels against 6.
        p.Fill(Disc(at - Vec2{3, 6}, radius * 0.78f, radius * 0.66f), {Rgb(0x6a5ea4, 0.9f), Rgb(0xa89adc, 0.9f)});
    }
    for (const float side : {-1.0f, 1.0f}) {
        // Both eyes look up and to the left, as look isn't multiplied by side. Startled, they grow
        // from 52 to 62 while the pupils shrink from about 31 to 25.
        const Vec2 at = middle + Vec2{side * 98, 24};
        if (glad)
            PaintClosedEye(p, at - Vec2{0, 20}, 104, 46, Rgb(0x241c50));
        else
            PaintEye(p, {.at = at,
                         .radius = startled ? 62.0f : 52.0f,
                         .iris = Rgb(0xfff0b0),
                         .iris_edge = Rgb(0xc89ae0),
                         .pupil = startled ? 0.4f : 0.6f,
                         .look = startled ? Vec2{0, 4} : Vec2{-10, 10},
                         .upper = startled ? 0.0f : 0.12f,
                         .slant = 8,
                         .lid = Rgb(0xa898dc),
                         .rim = Rgb(0x241c50),
                         .outside_left = side < 0});
        p.Dab(middle + Vec2{side * 164, -48}, 52, Rgb(0xff9ac8, 0.5f));
    }
    // The round mouth replaces the drawn one. Otherwise the corners stay at 282, and the glad
    // mouth, with a smile of 30 and an opening of 40, hangs 70 below them.
    if (startled)
        p.Fill(Disc(middle + Vec2{0, -106}, 26, 32), {Rgb(0x2c1c50), Rgb(0x7a4a8a)});
    else
        Mouth(p, middle + Vec2{0, -90}, glad ? 120 : 70, glad ? 30 : 12, glad ? 40 : 0, Rgb(0x241c50));
}

// The name in front is the word after "painted:"; what follows the comma there reaches the
// function as face. All of them share one signature, which is why PaintStone takes a face that it
// ignores.
PAINTED({"badger", kWidth, kHeight, PaintBadger}, {"goose", kWidth, kHeight, PaintGoose},
        {"hamster", kWidth, kHeight, PaintHamster}, {"stone", kWidth, kHeight, PaintStone},
        {"moon", kWidth, kHeight, PaintMoon})

}  // namespace
}  // namespace game::portrait
