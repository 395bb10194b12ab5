/*
 * Checks pictures that are painted by code, by reading back single pixels and alpha values. A
 * small flag is registered under a name, and sprites whose text holds that name get what its
 * function paints, with the word after the comma passed on to it. The signs of buttons are sampled
 * on a coarse grid and compared with drawings made of characters. The last two tests paint
 * straight onto a Painting and probe points inside and outside its shapes.
 */
#include "engine/draw/painting.h"

#include <gtest/gtest.h>

#include "engine/draw/sprite.h"

using namespace engine;

namespace {

const Color kBrick(1, 0, 0), kBlue(0, 0, 1), kNothing(0, 0, 0, 0);

void PaintFlag(Painting& p, std::string_view which) {
    // The box covers only the left 20 of the 40 pixels, so the right half stays transparent for
    // the alpha check at 0.9 of the width.
    p.Box({0, 0, 20, 10}, which == "blue" ? kBlue : kBrick);
}
PAINTED({"test/flag", 40, 10, PaintFlag})

}  // namespace

TEST(Painting, CanBeUsedAsASpriteByItsName) {
    const Sprite red = Sprite::Parse("painted:test/flag"), blue = Sprite::Parse("painted:test/flag,blue");
    EXPECT_EQ(red.Size(), Vec2(40, 10)) << "the size is known before anything is painted";
    EXPECT_EQ(red.Content()->Pixels().At(5, 5), kBrick);
    EXPECT_EQ(blue.Content()->Pixels().At(5, 5), kBlue);
    EXPECT_EQ(red.AlphaAt({0.9f, 0.5f}), 0);
}

TEST(Painting, SignsOfButtonsLookLikeTheirNames) {
    constexpr int kDots = 6;
    const std::pair<const char*, std::string> signs[] = {
        // ? is near an edge, and can be either
        {"tick",
         "......\n"
         "....?.\n"
         ".?.??.\n"
         ".#??..\n"
         "..?...\n"
         "......\n"},
        {"cross",
         "......\n"
         ".#..#.\n"
         "..##..\n"
         "..##..\n"
         ".#..#.\n"
         "......\n"},
        {"arrow,right",
         "......\n"
         "..#?..\n"
         "..?#?.\n"
         "..?#?.\n"
         "..#?..\n"
         "......\n"},
        {"arrow,left",
         "......\n"
         "..?#..\n"
         ".?#?..\n"
         ".?#?..\n"
         "..?#..\n"
         "......\n"},
        {"arrow,up",
         "......\n"
         "..??..\n"
         ".?##?.\n"
         ".#??#.\n"
         "......\n"
         "......\n"},
        {"arrow,down",
         "......\n"
         "......\n"
         ".#??#.\n"
         ".?##?.\n"
         "..??..\n"
         "......\n"},
    };
    for (const auto& [name, look] : signs) {
        const Sprite sign = Sprite::Parse("painted:" + std::string(name));
        std::string seen;
        for (int row = 0; row < kDots; ++row) {
            for (int column = 0; column < kDots; ++column) {
                // Samples the centre of each cell. Rows are written from the top but y points up,
                // so row 0 gives y = 1 - 0.5 / 6, about 0.92.
                const Vec2 dot{(float(column) + 0.5f) / kDots, 1 - (float(row) + 0.5f) / kDots};
                // Both strings have a line break after six dots, so the length of `seen` is also
                // the index of the current dot in `look`.
                const bool is_edge = look[seen.size()] == '?';
                seen += is_edge ? '?' : sign.AlphaAt(dot) > 0.5f ? '#' : '.';
            }
            seen += '\n';
        }
        EXPECT_EQ(seen, look) << name;
    }
}

TEST(Painting, LaterColoursBlendWithThoseBelow) {
    Painting p(100, 100);
    p.Fill({{0, 0}, {50, 100}, {100, 0}}, {kBrick, kBlue});
    p.Line({0, 50}, {100, 50}, 4, Color(1, 1, 1, 0.5f));
    EXPECT_GT(p.At(50, 90).r, 0.85f) << "y points up, so the first colour is at the top";
    EXPECT_GT(p.At(50, 5).b, 0.85f);
    // At a height of 90 the triangle is only 10 pixels wide, from 45 to 55.
    EXPECT_EQ(p.At(5, 90), kNothing);
    EXPECT_NEAR(p.At(50, 50).g, 0.5f, 0.01f);
    // At a height of 50 the triangle begins at x = 25, so here the line lies on nothing and keeps
    // its own alpha.
    EXPECT_NEAR(p.At(1, 50).a, 0.5f, 0.01f);
    p.Shine({50, 20}, 10, Color(0, 1, 0));
    EXPECT_GT(p.At(50, 20).g, 0.8f);
    EXPECT_GT(p.At(50, 20).b, 0.7f) << "light is added to the blue below it";
}

TEST(Painting, SolidFillsAnOutlineAndDrawsItsRim) {
    Painting p(200, 100);
    p.MeasureFromCenter();  // 1 is half the width from now on: 100 pixels
    const Outline disc = [](Vec2 at) { return outlines::Circle(at, 0.4f); };
    p.Solid(disc, {.top = kBrick, .bottom = kBlue, .rim = Color(0, 1, 0), .gloss = 0});
    // The radius is 0.4 * 100 = 40 pixels around (100, 50), so the disc ends at a height of 90: 95
    // is outside, 88 just inside.
    EXPECT_EQ(p.At(100, 95), kNothing);
    EXPECT_GT(p.At(100, 88).g, 0.9f) << "the rim of the disc";
    EXPECT_GT(p.At(100, 50).r, 0.3f);

    Painting other(40, 40);
    other.Put(p.Finished(), Affine::Scaled(0.2f, 0.4f));  // squeezed from 200 x 100 to 40 x 40
    EXPECT_GT(other.At(20, 20).r, 0.3f);
    EXPECT_EQ(other.At(2, 20), kNothing);
}
