// Small flags in the wind, for the regions that players choose in the arena: "painted:thing,flag_japan". The words for
// each flag describe its layers from back to front:
//
//   "rows 000000 dd0000 ffce00"  horizontal stripes from the top; "columns" are vertical, from the left
//   "cross 30 16 ffffff"         a cross over the whole flag: its middle from the left, its width, its colour
//   "disc 50 50 24 bc002d"       its middle from the lower left, its radius, its colour; also "star", "moon" ...
//   "box 0 50 50 100 3c3b6e"     a rectangle: its lower left corner, its upper right corner, its colour
//   "edge 60 c60c30"             a triangle at the mast: its length, its colour
//   "lines 16 ffffff"            two diagonals from corner to corner: their width, their colour
//
// All numbers are hundredths of the flag. Radii and widths refer to its height.

#include <sstream>

#include "things/thing.h"

namespace things {
namespace {

// Half the width and half the height of the cloth, which is 168 by 116 before it waves.
constexpr float kWide = 84, kHigh = 58;

struct Flag {
    const char* name;
    const char* words;
};
// Later layers cover earlier ones: australia draws its lines and crosses over the whole flag, then
// hides them with two blue boxes everywhere but in the upper left quarter. A repeated colour
// widens its stripe: canada's four columns leave half the width white.
constexpr Flag kFlags[] = {
    {"argentina", "rows 74acdf ffffff 74acdf disc 50 50 13 f6b40e"},
    {"australia",
     "rows 00247d box 0 50 50 100 00247d lines 8 ffffff cross 25 14 ffffff cross 25 7 cf142b box 50 0 100 100 00247d "
     "box 0 0 50 50 00247d star 25 25 14 ffffff star 75 76 7 ffffff star 75 24 7 ffffff star 62 52 7 ffffff star 87 58 "
     "7 ffffff"},
    {"bangladesh", "rows 006a4e disc 45 50 28 f42a41"},
    {"brazil", "rows 009739 gem 50 50 44 ffdf00 disc 50 50 22 012169"},
    {"canada", "columns d52b1e ffffff ffffff d52b1e star 50 50 26 d52b1e"},
    {"china", "rows ee1c25 star 20 72 18 ffff00 star 40 88 6 ffff00 star 46 70 6 ffff00 star 40 54 6 ffff00"},
    {"finland", "rows ffffff cross 36 22 003580"},
    {"france", "columns 002395 ffffff ed2939"},
    {"germany", "rows 000000 dd0000 ffce00"},
    {"india", "rows ff9933 ffffff 138808 disc 50 50 11 000080 disc 50 50 8 ffffff disc 50 50 3 000080"},
    {"indonesia", "rows ce1126 ffffff"},
    {"israel", "rows ffffff box 0 78 100 90 0038b8 box 0 10 100 22 0038b8 sixfold 50 50 20 0038b8"},
    {"italy", "columns 009246 ffffff ce2b37"},
    {"japan", "rows ffffff disc 50 50 28 bc002d"},
    {"korea", "rows ffffff disc 50 50 24 cd2e3a box 30 18 70 50 ffffff disc 50 50 24 0047a0 half 50 50 24 cd2e3a"},
    {"malaysia",
     "rows cc0001 ffffff cc0001 ffffff cc0001 ffffff cc0001 ffffff box 0 46 50 100 010066 moon 20 73 16 ffcc00 star 36 "
     "73 13 ffcc00"},
    {"mexico", "columns 006847 ffffff ce1126 disc 50 50 12 9a6a3a"},
    {"newzealand",
     "rows 00247d lines 8 ffffff cross 25 14 ffffff cross 25 7 cc142b box 50 0 100 100 00247d box 0 0 50 50 00247d "
     "star 75 80 8 cc142b star 75 22 8 cc142b star 62 54 7 cc142b star 87 60 7 cc142b"},
    {"philippines", "rows 0038a8 ce1126 edge 52 ffffff disc 17 50 11 fcd116"},
    {"portugal", "columns 006600 006600 ff0000 ff0000 ff0000 disc 40 50 18 ffff00 disc 40 50 10 ff0000"},
    {"russia", "rows ffffff 0039a6 d52b1e"},
    {"singapore", "rows ef3340 ffffff moon 20 74 16 ffffff star 38 74 9 ffffff"},
    {"southafrica", "rows de3831 ffffff 007a4d 007a4d ffffff 002395 edge 62 007a4d edge 46 ffb612 edge 38 000000"},
    {"spain", "rows c60b1e ffc400 ffc400 c60b1e disc 30 50 10 c60b1e"},
    {"sweden", "rows 006aa7 cross 36 20 fecc00"},
    {"switzerland", "rows da291c box 42 20 58 80 ffffff box 29 40 71 60 ffffff"},
    {"turkey", "rows e30a17 moon 36 50 25 ffffff star 60 50 13 ffffff"},
    {"unitedkingdom", "rows 012169 lines 14 ffffff lines 5 c8102e cross 50 26 ffffff cross 50 15 c8102e"},
    {"unitedstates",
     "rows b22234 ffffff b22234 ffffff b22234 ffffff b22234 box 0 43 42 100 3c3b6e star 11 84 6 ffffff star 30 84 6 "
     "ffffff "
     "star 21 71 6 ffffff star 11 58 6 ffffff star 30 58 6 ffffff"},
    {"pirate", "rows 1c1428 disc 50 58 20 fff6e8 box 40 26 60 46 fff6e8 disc 42 58 6 1c1428 disc 58 58 6 1c1428"},
    {"pride", "rows e40303 ff8c00 ffed00 008026 24408e 732982"},
    {"peace", "rows 4a9af0 peace 50 50 34 ffffff"},
    {"lucky", "rows fff6e8 disc 41 60 15 3fa84a disc 59 60 15 3fa84a disc 41 36 15 3fa84a disc 59 36 15 3fa84a"},
    {"flower",
     "rows ffe0ec disc 50 74 14 ff7aa8 disc 68 58 14 ff7aa8 disc 61 32 14 ff7aa8 disc 39 32 14 ff7aa8 disc 32 58 14 "
     "ff7aa8 disc 50 50 11 ffd24a"},
    {"smiley", "rows 4a68d8 disc 50 50 34 ffd23a disc 41 60 5 3a1830 disc 59 60 5 3a1830 moonlike 50 42 14 3a1830"},
    {"crown", "rows 7a2c9a crown 50 46 30 ffca3a"},
    {"fire", "rows 2a1c4a flame 50 50 36 ff7a2a flame 50 42 20 ffd24a"},
};

// Returns the place of a point of the flag (0 to 1 in both directions) on its waving cloth.
Vec2 InWind(Vec2 part) {
    // The wave depends on x alone, so upright edges stay straight and only level ones bend. The
    // middle (0.5, 0.5) lands at x 6 and y 12 + 9 * sin(3.6), about 8. Values below 0 or above 1
    // give points outside the cloth.
    return {-kWide + 2 * kWide * part.x + 6, -kHigh + 2 * kHigh * part.y + 12 + 9 * std::sin(part.x * 6.2f + 0.5f)};
}
Polygon Field(float left, float low, float right, float high) {
    Polygon field;
    // The lower edge runs to the right and the upper one back to the left, so the outline doesn't
    // cross itself. Each has 13 points to follow the wave; the sides need none between their ends.
    for (int i = 0; i <= 12; ++i) field.push_back(InWind({left + (right - left) * float(i) / 12, low}));
    for (int i = 12; i >= 0; --i) field.push_back(InWind({left + (right - left) * float(i) / 12, high}));
    return field;
}

// At the start of each round, word holds the name of the next layer. Each branch has to read
// exactly its own numbers and colour, or the layers after it are misread.
void Print(Thing& t, const std::string& words) {
    std::istringstream in(words);
    std::string word;
    const auto number = [&] {
        float value = 0;
        in >> value;
        return value / 100;
    };
    const auto color = [&] {
        in >> word;
        return Rgb(uint32_t(std::stoul(word, nullptr, 16)));
    };
    in >> word;
    while (in) {
        const std::string kind = word;
        if (kind == "rows" || kind == "columns") {
            std::vector<Color> colors;
            // The list ends at the first word that isn't six hex digits, which is already the name
            // of the next layer; hence the continue below, which skips the read at the end of the
            // loop. A layer's name must not look like a colour: "facade" would be taken for one.
            while (in >> word && word.size() == 6 && word.find_first_not_of("0123456789abcdef") == std::string::npos)
                colors.push_back(Rgb(uint32_t(std::stoul(word, nullptr, 16))));
            for (size_t i = 0; i < colors.size(); ++i) {
                const float from = float(i) / float(colors.size()), to = float(i + 1) / float(colors.size());
                // The outer stripes reach past the cloth so that no white shows at the rim. Of
                // three rows, the first covers 0.67 to 1.2 of the height, the second 0.33 to 0.67
                // and the last -0.2 to 0.33.
                t.Mark(kind == "rows" ? Field(-0.1f, i + 1 == colors.size() ? -0.2f : 1 - to, 1.1f, i ? 1 - from : 1.2f)
                                      : Field(i ? from : -0.1f, -0.2f, i + 1 == colors.size() ? 1.1f : to, 1.2f),
                       colors[i], 0);
            }
            continue;
        }
        if (kind == "cross") {
            const float x = number(), half = number() / 2;
            const Color own = color();
            t.Mark(Field(-0.1f, 0.5f - half, 1.1f, 0.5f + half), own, 0);
            // Widths refer to the height, and 116 / 168 is about 0.69, so this factor makes both
            // bars nearly equally thick. With a width of 22, the level bar measures 0.22 * 116 =
            // 25.5 and the upright one 0.22 * 0.67 * 168 = 24.8.
            t.Mark(Field(x - half * 0.67f, -0.2f, x + half * 0.67f, 1.2f), own, 0);
        } else if (kind == "box") {
            const float left = number(), low = number(), right = number(), high = number();
            // Sides on the flag's edge are pushed past it: "0 50 50 100" becomes -0.1, 0.5, 0.5,
            // 1.2.
            t.Mark(
                Field(left > 0 ? left : -0.1f, low > 0 ? low : -0.2f, right < 1 ? right : 1.1f, high < 1 ? high : 1.2f),
                color(), 0);
        } else if (kind == "lines") {
            const float half = number() / 2;
            const Color own = color();
            // Only the corners go through InWind(), so the diagonals stay straight on the waving
            // cloth. The width is measured upright: 16 covers 0.08 above and below the diagonal.
            for (const bool up : {false, true}) {
                Polygon line;
                for (const auto& [x, y] :
                     {Vec2{-0.1f, -0.1f - half}, {1.1f, 1.1f - half}, {1.1f, 1.1f + half}, {-0.1f, -0.1f + half}})
                    line.push_back(InWind({x, up ? y : 1 - y}));
                t.Mark(line, own, 0);
            }
        } else if (kind == "edge") {
            const float far = number();
            t.Mark({InWind({-0.1f, -0.2f}), InWind({0, 0}), InWind({far, 0.5f}), InWind({0, 1}), InWind({-0.1f, 1.2f})},
                   color(), 0);
        } else {
            // Braces are evaluated from left to right, so x is read before y; the arguments of a
            // plain call would have no fixed order.
            const Vec2 at = InWind({number(), number()});
            // The shapes below are about 1 in radius, so this is their scale: 28 gives 0.28 * 116
            // = 32.5. An emblem moves with the wave but isn't bent by it.
            const float size = number() * 2 * kHigh;
            // The round shape serves "disc", and any name that the lines below don't know.
            Polygon shape = Ball({}, 1, 1);
            if (kind == "star") shape = Star(5, 1, 0.42f);
            if (kind == "sixfold") shape = Star(6, 1, 0.58f);
            if (kind == "gem") shape = {{-1.45f, 0}, {0, 0.95f}, {1.45f, 0}, {0, -0.95f}};
            if (kind == "moon") shape = At({-0.1f, 0}, Moon(), 1 / 48.0f);
            if (kind == "moonlike")
                shape = At({0, -0.2f}, Around({{-1, 0.4f}, {-1, 0.4f}, {0, 0}, {1, 0.4f}, {1, 0.4f}, {0, -0.7f}}));
            if (kind == "crown")
                shape = {{-0.9f, -0.7f}, {-1, 0.6f}, {-0.5f, 0.1f}, {0, 0.9f}, {0.5f, 0.1f}, {1, 0.6f}, {0.9f, -0.7f}};
            // The four bars are marked at once and in white; the colour from the words goes to the
            // ring alone.
            if (kind == "peace") {
                shape = Ring(shape, Ball({}, 0.78f, 0.78f));
                for (const float turn : {0.0f, 180.0f, 135.0f, 225.0f})
                    t.Mark(At(at, Box({0, 0.45f}, 0.11f, 0.45f, 0), size, turn), Rgb(0xffffff), 0.3f);
            }
            if (kind == "flame") shape = At({}, Flame(), 1 / 56.0f);
            if (kind == "half") {
                shape.clear();
                for (int i = 0; i <= 20; ++i) {
                    const float angle = engine::kPi * float(i) / 20;
                    shape.push_back({std::cos(angle), std::sin(angle)});
                }
            }
            t.Mark(At(at, shape, size), color(), 0.3f);
        }
        in >> word;
    }
}

bool Sew() {
    for (const Flag& flag : kFlags)
        AddThings({{std::string("flag_") + flag.name, [words = std::string(flag.words)](Thing& t) {
                        // The mast reaches 6 to each side of x -84, so its right edge is at -78,
                        // where the cloth begins.
                        t.Stuff(Tube({{-84, 84, 6}, {-84, -88, 6}}), kWood);
                        t.Stuff(Ball({-84, 86}, 9, 9), kGold);
                        // The white cloth has to be there before Print() marks it. The shadows of
                        // the folds, at x -20 and 46, come last, or the layers would cover them.
                        t.Stuff(Field(0, 0, 1, 1), {.color = Rgb(0xffffff), .gloss = 0.15f}, 0.5f);
                        Print(t, words);
                        for (int fold = 0; fold < 2; ++fold)
                            t.Tone({-20 + 66 * float(fold), 8}, 22, 90, Rgb(0x1a0a40), 0.26f);
                    }}});
    return true;
}
// Exists only so that Sew() registers the flags when the program starts.
const bool sewn = Sew();

}  // namespace
}  // namespace things
