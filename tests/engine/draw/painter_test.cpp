/*
 * Draws small scenes into offscreen painters, reads the pixels back and compares colours at chosen
 * points, or whole frames. Picture begins a frame when it is made; a test then draws through it,
 * calls End() to finish the frame and copy the pixels, and only after that asks At() for colours.
 * Tests of redrawing keep one painter over several frames and hold its output against that of a
 * new painter, which has no earlier frame to reuse. Further tests count allocations or send
 * pictures through PNG files.
 */
#include "engine/draw/painter.h"
#include "allocations.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/draw/painting.h"

using namespace engine;

namespace {

const Color kNight(0, 0, 0.2f), kRed(1, 0, 0), kGreen(0, 1, 0), kWhite(1, 1, 1);

// A frame of 100 x 100 units, with two pixels per unit. After End(), At() returns the colour at a point.
class Picture {
public:
    Picture() : painter_(Painter::Offscreen(200, 200)) {
        painter_->Begin(kNight);
        painter_->SetView(FitView({100, 100}, painter_->PixelSize()));
    }
    Painter* operator->() { return painter_.get(); }
    // Copies the pixels that At() reads, so it must come before At(). picture->End() is another
    // call: it goes to the painter and leaves seen_ as it was.
    void End() {
        painter_->End();
        seen_ = painter_->Read();
    }
    // Units have y pointing up and bitmap rows count down, so y is flipped: At(50, 88) reads
    // column 100, row 24. With x = 100 or y = 0 the pixel would be number 200, one past the last.
    Color At(float x, float y) const { return seen_.At(int(x * 2), int((100 - y) * 2)); }

private:
    std::unique_ptr<Painter> painter_;
    Bitmap seen_;
};

// The channel that is furthest off decides. The tolerance of 0.03 is about 7 steps of 255 and
// absorbs rounding; alpha isn't compared.
testing::AssertionResult Near(Color seen, Color wanted) {
    const float off = std::max({std::abs(seen.r - wanted.r), std::abs(seen.g - wanted.g), std::abs(seen.b - wanted.b)});
    if (off < 0.03f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "saw " << seen.r << ", " << seen.g << ", " << seen.b << " instead of "
                                       << wanted.r << ", " << wanted.g << ", " << wanted.b;
}

}  // namespace

TEST(Painter, ShapesHaveRoundCornersBordersAndGradients) {
    Picture picture;
    picture->Draw(Sprite::Parse("round:20 #ff0000..#00ff00 border:#ffffff,4"), Rect{10, 10, 80, 80});
    picture.End();
    // The corner's circle has its centre at (30, 30) and radius 20. This point is 25.5 units away
    // from the centre, so it lies outside the shape though inside its rectangle.
    EXPECT_TRUE(Near(picture.At(12, 12), kNight)) << "outside the round corner";
    EXPECT_TRUE(Near(picture.At(50, 88), kWhite)) << "the border";
    EXPECT_TRUE(Near(picture.At(11, 50), kWhite));
    EXPECT_TRUE(Near(picture.At(50, 50), Color(0.5f, 0.5f, 0)));
    EXPECT_GT(picture.At(50, 80).r, 0.8f) << "y points up, so the gradient's first colour is at the top";
    EXPECT_GT(picture.At(50, 20).g, 0.8f);
}

TEST(Painter, ShapesWithNearlyEqualCornersKeepTheirWholeBorder) {
    Picture picture;
    picture->Draw(Sprite::Parse("round:10 #ff0000 border:#ffffff,1"), Rect{5, 5, 40, 40});
    picture->Draw(Sprite::Parse("round:10.02 #ff0000 border:#ffffff,1"), Rect{55, 5, 40, 40});
    picture.End();
    for (const float left : {5.0f, 55.0f})
        for (const Vec2 edge : {Vec2{0.2f, 20}, {39.8f, 20}, {20, 0.2f}, {20, 39.8f}})
            EXPECT_TRUE(Near(picture.At(left + edge.x, 5 + edge.y), kWhite)) << left << ": " << edge.x << " " << edge.y;
}

TEST(Painter, ALipShowsBelowTheFaceOfAShape) {
    Picture picture;
    picture->Draw(Sprite::Parse("round:10 #ff0000 lip:#ffffff,20"), Rect{0, 0, 100, 100});
    picture.End();
    EXPECT_TRUE(Near(picture.At(50, 30), kRed));
    EXPECT_TRUE(Near(picture.At(50, 10), kWhite));
    EXPECT_TRUE(Near(picture.At(2, 2), kNight));
}

TEST(Painter, SpritesFollowTheirPlacePivotAndTint) {
    Picture picture;
    const Sprite bar = Sprite::Parse("gradient:#ffffff size:20x10 pivot:0,0.5");
    picture->Draw(bar, Affine::Moved({50, 50}) * Affine::Rotated(90), kRed);  // rotated to point up
    // Mirrored at the pivot, the bar covers x 30 to 50 instead of 50 to 70, which leaves (60, 50)
    // dark. Half of green over kNight gives (0, 0.5, 0.1).
    picture->Draw(bar, Affine::Moved({50, 50}) * Affine::Scaled(-1, 1), kGreen.WithAlpha(0.5f));
    // The corners go clockwise from the lower left. At y = 35 the slanted bar reaches from x =
    // 78.75 to 88.75, so 84 is inside it and 72 isn't.
    picture->Draw(bar, {Vec2{70, 0}, {80, 40}, {90, 40}, {80, 0}}, kWhite);
    picture.End();
    EXPECT_TRUE(Near(picture.At(50, 65), kRed));
    EXPECT_TRUE(Near(picture.At(60, 50), kNight));
    EXPECT_TRUE(Near(picture.At(40, 50), Color(0, 0.5f, 0.1f))) << "the mirrored bar is half transparent";
    EXPECT_TRUE(Near(picture.At(84, 35), kWhite)) << "the bar that is stretched over four corners";
    EXPECT_TRUE(Near(picture.At(72, 35), kNight));
}

TEST(Painter, AdditiveColoursAddUpToWhiteAtMost) {
    Picture picture;
    const Sprite area = Sprite::Parse("gradient:#ffffff");
    // Three layers add 0.9 red and 1.5 green to kNight. Green stops at 1, and blue keeps the
    // background's 0.2.
    for (int i = 0; i < 3; ++i) picture->Draw(area, Rect{0, 0, 50, 100}, {}, Paint(Color(0.3f, 0.5f, 0), true));
    picture.End();
    EXPECT_TRUE(Near(picture.At(25, 50), Color(0.9f, 1, 0.2f)));
    EXPECT_TRUE(Near(picture.At(75, 50), kNight));
}

TEST(Painter, WhitePaintLeavesOnlyTheShape) {
    Bitmap red(10, 10);
    for (int y = 0; y < 10; ++y) std::fill_n(red.Row(y), 5, 0xffff0000);  // the right half stays transparent
    for (const Sprite& thing : {Sprite::Of(red, "red"), Sprite::Parse("gradient:#ff0000")}) {
        Picture picture;
        Paint hit;
        hit.white = 0.5f;
        picture->Draw(thing, Rect{0, 0, 100, 50}, {}, hit);
        // Full white replaces the sprite's red before the tint is applied, so the result is pure
        // green. In the other order the tint would be lost and the result white.
        hit.white = 1;
        hit.tint = kGreen;
        picture->Draw(thing, Rect{0, 50, 100, 50}, {}, hit);
        picture.End();
        EXPECT_TRUE(Near(picture.At(25, 25), Color(1, 0.5f, 0.5f)));
        EXPECT_TRUE(Near(picture.At(25, 75), kGreen));
        if (!thing.Content()->IsShape()) EXPECT_TRUE(Near(picture.At(75, 75), kNight));
    }
}

TEST(Painter, PicturesStretchOverAnyFourCorners) {
    Bitmap flag(40, 40);  // red above, green below
    for (int y = 0; y < 40; ++y) std::fill_n(flag.Row(y), 40, y < 20 ? 0xffff0000 : 0xff00ff00);
    Picture picture;
    const Color half(1, 1, 1, 0.5f);
    // Each corner is a position, a point of the picture and an optional colour. The picture's
    // points run from 0 to 1 with 0 at the bottom, so 0.6 to 0.9 in the second piece lies entirely
    // in the red upper half.
    const MeshPiece pieces[] = {
        {{{{0, 0}, {0, 0}}, {{20, 80}, {0, 1}}, {{40, 80}, {1, 1}}, {{60, 0}, {1, 0}}}},
        {{{{60, 0}, {0, 0.6f}}, {{60, 99}, {0, 0.9f}}, {{99, 99}, {1, 0.9f}, half}, {{99, 0}, {1, 0.6f}, half}}}};
    picture->Draw(Sprite::Of(flag, "flag"), pieces);
    picture.End();
    EXPECT_TRUE(Near(picture.At(30, 70), kRed));
    EXPECT_TRUE(Near(picture.At(30, 10), kGreen));
    EXPECT_TRUE(Near(picture.At(5, 70), kNight));
    EXPECT_TRUE(Near(picture.At(61, 10), kRed)) << "the second piece shows only the upper part of the flag";
    EXPECT_TRUE(Near(picture.At(98, 10), Color(0.5f, 0, 0.1f))) << "the second piece fades out to the right";
}

TEST(Painter, AFlatStripAtTheBottomEdgeShowsItsOwnPart) {
    Bitmap flag(100, 100);  // red on the left, green on the right
    for (int y = 0; y < 100; ++y)
        for (int x = 0; x < 100; ++x) flag.Row(y)[x] = x < 50 ? 0xffff0000 : 0xff00ff00;
    Picture picture;
    constexpr float kLean = 0.0012f;  // an eighth of a texel
    // The strip is 0.5 units tall, just one pixel. It covers the centre of row 198, at y = 0.75,
    // which is the row that At() reads for y = 0.6.
    const MeshPiece strip[] = {{{{{0, 0.4f}, {0, 0.4f}},
                                 {{0, 0.9f}, {kLean, 0.5f}},
                                 {{100, 0.9f}, {1 + kLean, 0.5f}},
                                 {{100, 0.4f}, {1, 0.4f}}}}};
    picture->Draw(Sprite::Of(flag, "strip"), strip);
    picture.End();
    EXPECT_TRUE(Near(picture.At(46, 0.6f), kRed));
    EXPECT_TRUE(Near(picture.At(54, 0.6f), kGreen));
}

TEST(Painter, RotatedPicturesAreCompleteAtTheEdgeOfTheScreen) {
    Bitmap flag(40, 40);  // red above, green below
    for (int y = 0; y < 40; ++y) std::fill_n(flag.Row(y), 40, y < 20 ? 0xffff0000 : 0xff00ff00);
    // The flag is 50 units wide. It lies first wholly on the screen, then sticks out at the right,
    // the top, the left and the bottom.
    for (const Vec2 at : {Vec2{30, 20}, {70, 20}, {30, 70}, {-20, 20}, {30, -20}}) {
        Picture picture;
        picture->PushClip({0, 0, 100, 100});
        const auto [x, y] = at;  // rotated clockwise: the flag's top is on the right
        const MeshPiece lying{
            {{{x, y + 50}, {0, 0}}, {{x + 50, y + 50}, {0, 1}}, {{x + 50, y}, {1, 1}}, {{x, y}, {1, 0}}}};
        picture->Draw(Sprite::Of(flag, "flag"), {&lying, 1});
        picture->PopClip();
        picture.End();
        const float row = std::clamp(y + 25, 5.0f, 95.0f);
        // The colours meet at x + 25. With x = -20 the green point would fall on the screen's edge
        // at 0, so only the red one, at 8, is checked there.
        if (x + 20 > 0) EXPECT_TRUE(Near(picture.At(x + 20, row), kGreen)) << x << " " << y;
        if (x + 28 < 100) EXPECT_TRUE(Near(picture.At(x + 28, row), kRed)) << x << " " << y;
    }
}

// Red at full size, green in the small version.
void PaintBadge(Painting& p, std::string_view) {
    p.FillAll(p.Width() == 64 ? kRed : kGreen);
}
PAINTED({"test/badge", 64, 64, PaintBadge, 16})

TEST(Painter, SmallSpritesUseTheSmallVersionOfAPainting) {
    Picture picture;
    const Sprite badge = Sprite::Parse("painted:test/badge");
    picture->Draw(badge, Rect{10, 10, 30, 30});
    // 8 units are 16 pixels, which is the small version's size; the 30 units above are 60 pixels
    // and still use the full one.
    picture->Draw(badge, Rect{60, 60, 8, 8});
    picture.End();
    EXPECT_TRUE(Near(picture.At(25, 25), kRed));
    EXPECT_TRUE(Near(picture.At(64, 64), kGreen));
}

TEST(Painter, NestedClipsIntersectUntilTheyArePopped) {
    Picture picture;
    const Sprite area = Sprite::Parse("gradient:#ffffff");
    const Rect all{0, 0, 100, 100};
    picture->PushClip({0, 0, 50, 100});
    // Only x 25 to 50 and y 0 to 50 remains. The points at x = 10 and x = 60 each lie in one of
    // the two clips, so they catch a clip that replaces the other instead of narrowing it.
    picture->PushClip({25, 0, 75, 50});
    picture->Draw(area, all, {}, kRed);
    picture->PopClip();
    // Turned by 45 degrees, the square reaches 14.1 units from (25, 75) up, down and sideways.
    // (16, 66) is outside it but within its upright bounding box, so clipping to that box would
    // fail here.
    picture->PushClip({-10, -10, 20, 20}, Affine::Moved({25, 75}) * Affine::Rotated(45));
    picture->Draw(area, all, {}, kGreen);
    picture->PopClip();
    picture->PopClip();
    picture->Draw(area, Rect{90, 90, 10, 10});
    picture.End();
    EXPECT_TRUE(Near(picture.At(30, 25), kRed));
    EXPECT_TRUE(Near(picture.At(10, 25), kNight));
    EXPECT_TRUE(Near(picture.At(60, 25), kNight));
    EXPECT_TRUE(Near(picture.At(25, 63), kGreen)) << "inside the lowest corner of the rotated clip";
    EXPECT_TRUE(Near(picture.At(16, 66), kNight)) << "outside the rotated clip";
    EXPECT_TRUE(Near(picture.At(95, 95), kWhite));
}

TEST(Painter, ClipsCanHaveRoundCornersAndFadingEdges) {
    const Sprite area = Sprite::Parse("gradient:#ff0000");
    const Rect all{0, 0, 100, 100};
    Picture picture;
    picture->PushClip({0, 0, 50, 100}, {}, {.round = 20});
    picture->Draw(area, all);
    picture->PopClip();
    // Fades over 40 units at the bottom and the top, and not at the sides. 20 units up, half of
    // the red is left; 10 units below the top, a quarter.
    picture->PushClip({50, 0, 50, 100}, {}, {.fade = {0, 40}});
    picture->Draw(area, all, {}, kWhite);
    picture->PopClip();
    picture.End();
    EXPECT_TRUE(Near(picture.At(3, 3), kNight));
    EXPECT_TRUE(Near(picture.At(46, 96), kNight));
    EXPECT_TRUE(Near(picture.At(8, 8), kRed));
    EXPECT_TRUE(Near(picture.At(25, 1), kRed));
    EXPECT_TRUE(Near(picture.At(51, 50), kRed)) << "the left edge doesn't fade";
    EXPECT_TRUE(Near(picture.At(75, 20), Color(0.5f, 0, 0.1f)));
    EXPECT_TRUE(Near(picture.At(75, 90), Color(0.25f, 0, 0.15f)));
}

TEST(Painter, DrawingBetweenPixelsKeepsSoftColoursAndSmallDots) {
    Bitmap glow(200, 200);
    const auto light = [](int x, int y) {
        return std::max(0.0f, 1 - std::hypot(float(x) - 100, float(y) - 100) / 100);
    };
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 200; ++x) glow.Row(y)[x] = 0xff000000 | uint32_t(light(x, y) * 255) << 16;
    Bitmap star = glow;
    for (int i = 0; i < 9; ++i) star.Row(41 + i / 3)[41 + i % 3] = 0xffffffff;
    Paint moves;
    moves.between_pixels = true;
    for (const Bitmap& bitmap : {glow, star}) {
        Picture picture;
        // The bitmap's 200 pixels cover 100 units of two pixels each, so one of its pixels meets
        // one of the screen, and column x can be checked against light(x, 100) directly.
        picture->Draw(Sprite::Of(bitmap, "light"), Rect{0, 0, 100, 100}, {}, moves);
        picture.End();
        for (const int x : {20, 60, 99, 150})
            EXPECT_TRUE(Near(picture.At(float(x) / 2, 50), Color(light(x, 100), 0, 0)));
        if (bitmap.pixels == star.pixels) EXPECT_TRUE(Near(picture.At(21, 78.9f), kWhite)) << "the white dot";
    }
}

TEST(Painter, LettersCanBeMovedOneByOne) {
    TextLayout text;
    text.Set("II", {.size = 60, .color = kRed, .bold = true});
    const auto draw = [&](std::span<const LetterPose> poses) {
        Picture picture;
        picture->Draw(text, Affine::Moved({10, 100}), {}, 1 << 30, poses);
        picture.End();
        std::string seen;  // "above " or "below " for each letter that crosses an upper or a lower line
        // Steps by one pixel and counts a letter where red begins, so a stem several pixels wide
        // counts once.
        for (const float y : {75.0f, 25.0f})
            for (float x = 0; x < 100; x += 0.5f)
                if (picture.At(x, y).r > 0.9f && (seen.empty() || picture.At(x - 0.5f, y).r <= 0.9f))
                    seen += y > 50 ? "above " : "below ";
        return seen;
    };
    EXPECT_EQ(draw({}), "above above ");
    // Poses go to the letters in order: the first stays, and the second sinks by 40 units, off the
    // upper line and onto the lower one.
    const LetterPose poses[] = {{}, {.moved = {0, -40}}};
    EXPECT_EQ(draw(poses), "above below ");
}

// The painter redraws only the parts that have changed. Each frame must look as if it had redrawn everything.
TEST(Painter, AfterASpriteMovesTheFrameEqualsAFullRedraw) {
    const auto painter = Painter::Offscreen(400, 400);
    const Sprite fox = Sprite::Emoji("🦊"), ground = Sprite::Parse("gradient:#203050..#506080");
    const auto draw = [&](Painter& on, float x) {
        on.Begin();
        on.Draw(ground, Rect{0, 0, 400, 400});
        // Half transparent, so a fox drawn over its own remains from the last frame would look too
        // strong.
        on.Draw(fox, Rect{x, 100, 90, 90}, Affine::Moved({0, 0}), Paint(Color(1, 1, 1, 0.5f)));
        on.Draw(fox, Rect{200, 300, 50, 50});
        on.End();
        return on.Read().pixels;
    };
    // The second 10 repeats the frame unchanged, 180 moves the fox clear of its old place, and at
    // 333 it sticks out at the right edge, since 333 + 90 is 423.
    for (const float x : {10.0f, 10.0f, 180.0f, 333.0f})
        EXPECT_EQ(draw(*painter, x), draw(*Painter::Offscreen(400, 400), x)) << x;
}

// Draws many overlapping sprites, of which a few are replaced, added or removed in each frame.
TEST(Painter, AfterRandomChangesTheFrameLooksLikeAFullRedraw) {
    struct Thing {
        Sprite sprite;
        Affine place;
        Color tint;
        bool shines;
    };
    Random random(7);
    const Sprite looks[] = {Sprite::Parse("round:12 #3060c0..#102040 border:#ffffff,2 size:60x40"),
                            Sprite::Parse("circle:#ffe08a glow:#ffcf70,30 size:30x30"), Sprite::Emoji("🦊"),
                            Sprite::Parse("gradient:#208040 size:150x90")};
    const auto new_thing = [&] {
        const Affine place = Affine::Moved({float(random.Next(0, 300)), float(random.Next(0, 300))}) *
                             Affine::Rotated(random.Next(0, 2) ? 0 : float(random.Next(0, 360)));
        return Thing{looks[random.Next(0, int(std::size(looks)))], place, Color(1, 1, 1, float(random.Next(1, 5)) / 4),
                     random.Next(0, 4) == 0};
    };
    const auto draw = [](Painter& painter, const std::vector<Thing>& things) {
        painter.Begin(kNight);
        for (const Thing& thing : things) painter.Draw(thing.sprite, thing.place, Paint(thing.tint, thing.shines));
        painter.End();
        return painter.Read();
    };
    const auto lasting = Painter::Offscreen(300, 300);
    std::vector<Thing> things(40);
    std::ranges::generate(things, new_thing);
    for (int frame = 0; frame < 120; ++frame) {
        const size_t lowest = frame < 60 ? 20 : 3;  // sprites below this index stay unchanged
        // The number of things moves between 39 and 40, so it stays above lowest and the range is
        // never empty.
        const size_t which = lowest + size_t(random.Next(0, int(things.size() - lowest)));
        if (frame % 5 == 0) things.erase(things.begin() + std::ptrdiff_t(which));
        if (frame % 5 == 3) things.insert(things.begin() + std::ptrdiff_t(which), new_thing());
        // After an erase, which may be one past the end: with 40 things and which = 39, index 38
        // is then the last. The last thing gets the same new value, so the top of the pile changes
        // in each frame as well.
        things[std::min(which, things.size() - 1)] = things.back() = new_thing();

        const Bitmap seen = draw(*lasting, things), wanted = draw(*Painter::Offscreen(300, 300), things);
        int most = 0;
        for (size_t i = 0; i < seen.pixels.size(); ++i)
            for (int shift = 0; shift < 32; shift += 8)
                most =
                    std::max(most, std::abs(int(seen.pixels[i] >> shift & 255) - int(wanted.pixels[i] >> shift & 255)));
        ASSERT_LE(most, 3) << "the picture differs from a full redraw in frame " << frame;
    }
}

TEST(Painter, AFillAmountShowsOnlyThatPart) {
    struct Case {
        // The optional angle is where a radial fill starts, counted counter-clockwise from 3
        // o'clock, so 90 is 12 o'clock; the flag after it chooses clockwise.
        FillAmount fill;
        // Points on both sides of the fill's end. 0.3 of 80 units is 24, so FromLeft ends at x =
        // 34, between 25 and 37. 0.6 of a turn is 216 degrees: (45, 35) lies at 198 and (45, 65)
        // at 342.
        Vec2 shown, hidden;
    };
    const Case cases[] = {
        {{FillAmount::FromLeft, 0.3f}, {25, 50}, {37, 50}},
        {{FillAmount::FromRight, 0.3f}, {75, 50}, {63, 50}},
        {{FillAmount::FromBottom, 0.3f}, {50, 25}, {50, 37}},
        {{FillAmount::FromTop, 0.3f}, {50, 75}, {50, 63}},
        {{FillAmount::Radial, 0.25f}, {55, 55}, {45, 55}},             // clockwise from 12 o'clock
        {{FillAmount::Radial, 0.6f}, {45, 35}, {45, 65}},              // more than half a turn
        {{FillAmount::Radial, 0.25f, 90, false}, {45, 55}, {55, 55}},  // counter-clockwise
        {{FillAmount::Radial, 0.4f, 0, true}, {55, 45}, {55, 55}},     // clockwise from 3 o'clock
    };
    for (const Case& c : cases) {
        Picture picture;
        picture->Draw(Sprite::Parse("gradient:#ff0000"), Rect{10, 10, 80, 80}, {}, Paint({}, c.fill));
        picture.End();
        EXPECT_TRUE(Near(picture.At(c.shown.x, c.shown.y), kRed)) << c.fill.kind << " " << c.fill.amount;
        EXPECT_TRUE(Near(picture.At(c.hidden.x, c.hidden.y), kNight)) << c.fill.kind << " " << c.fill.amount;
    }
}

TEST(Painter, SlicedPicturesKeepTheWidthOfTheirEdges) {
    Bitmap frame(12, 12);
    for (int y = 0; y < 12; ++y)
        for (int x = 0; x < 12; ++x) frame.Row(y)[x] = std::min({x, y, 11 - x, 11 - y}) < 4 ? 0xffff0000 : 0xffffffff;
    Picture picture;
    // Without the slice, the red edges would stretch to a third of the width, 33 units, and cover
    // x = 7 and x = 93.
    picture->Draw(Sprite::Of(frame, "frame").WithSlice(4), Rect{0, 0, 100, 60});
    picture.End();
    EXPECT_TRUE(Near(picture.At(2, 30), kRed));
    EXPECT_TRUE(Near(picture.At(7, 30), kWhite));
    EXPECT_TRUE(Near(picture.At(93, 10), kWhite));
    EXPECT_TRUE(Near(picture.At(50, 58), kRed));
}

TEST(Painter, TinyPicturesStayVisibleWhenRotated) {
    Bitmap red(2, 2);
    std::ranges::fill(red.pixels, 0xffff0000);
    Picture picture;
    picture->Draw(Sprite::Of(red, "red"), Affine::Moved({50, 50}) * Affine::Rotated(20) * Affine::Scaled(20, 20));
    picture.End();
    EXPECT_TRUE(Near(picture.At(50, 50), kRed));
}

TEST(Painter, DrawingTheSameFrameAgainAllocatesNothing) {
    const auto painter = Painter::Offscreen(540, 960);
    const Sprite panel = Sprite::Parse("round:24 #1b2a4a..#101a30 border:#e8b64a shadow:#00000080");
    const Sprite fire = Sprite::Emoji("🔥");
    TextLayout text;
    const auto draw = [&] {
        painter->Begin(kNight);
        painter->SetView(FitView({1080, 1920}, painter->PixelSize()));
        painter->PushClip({0, 0, 1000, 1000}, Affine::Rotated(5));
        painter->Draw(panel, Rect{100, 100, 500, 300});
        painter->Draw(fire, Affine::Moved({300, 300}) * Affine::Rotated(10));
        text.Set("Level <b>27</b> 🐉 <u>now</u>", {.size = 50, .outline_width = 3}, {400, 200});
        painter->Draw(text, Affine::Moved({120, 120}));
        painter->PopClip();
        painter->End();
    };
    // Two frames first, so that what the painter and the text keep for reuse exists before the
    // counting starts.
    draw();
    draw();
    // Every 60th frame, PaintQueue::EvictUnseen() looks for pictures to evict, which allocates. Which frame that is
    // depends on the tests that ran before. So one of these frames may allocate.
    int allocating_frames = 0;
    for (int frame = 0; frame < 3; ++frame) {
        const size_t before = allocations;
        draw();
        allocating_frames += allocations > before;
    }
    EXPECT_LE(allocating_frames, 1);
}

TEST(Painter, AFrameCanBeSavedAsPngAndLoadedAgain) {
    Picture picture;
    picture->Draw(Sprite::Parse("gradient:#ff0000"), Rect{0, 0, 50, 100});
    picture->End();
    ASSERT_TRUE(picture->SavePng(testing::TempDir() + "picture.png"));
    // Maps names after "file:" to paths. The function is shared by all sprites, so it's reset
    // right after loading.
    Sprite::SetFiles([](const std::string& name) { return testing::TempDir() + "/" + name; });
    const Sprite loaded = Sprite::Parse("file:picture.png");
    Sprite::SetFiles({});
    std::filesystem::remove(testing::TempDir() + "picture.png");  // another user couldn't overwrite it
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded.Size(), Vec2(200, 200));
    EXPECT_TRUE(Near(loaded.Content()->Pixels().At(50, 100), kRed));

    LogCapture log;
    EXPECT_FALSE(picture->SavePng("/nowhere/picture.png"));
    EXPECT_TRUE(log.Has("/nowhere/picture.png"));
}

TEST(Painter, ATransparentPictureStaysTransparentInAPngFile) {
    const std::string file = testing::TempDir() + "transparent.png";
    Bitmap picture(2, 1);
    // One pixel is fully transparent and one about half, with alpha 0x80 in the top byte. Both
    // must come back bit for bit.
    picture.pixels = {0, 0x80402000};
    ASSERT_TRUE(SavePng(picture, file));
    EXPECT_EQ(LoadPicture(file).pixels, picture.pixels);
    std::filesystem::remove(file);
}
