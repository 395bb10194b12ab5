// Measures a battle at its busiest, drawn without a graphics card: creatures that breathe, a full board, lights
// everywhere. At 60 frames per second, each frame may take 16 ms.

#include <benchmark/benchmark.h>

#include "engine/draw/painter.h"
#include "engine/draw/painting.h"

namespace {

using namespace engine;

// ---- Pictures ----

void PaintStage(Painting& p, std::string_view) {
    p.FillAll([](Vec2 at) {
        const float up = at.y / 900;
        // Two gradients joined in the middle: at y = 450, up is 0.5, so the inner blend has just
        // reached its second colour and the outer one starts towards the third.
        return Lerp(Lerp(Rgb(0xf0775a), Rgb(0x4b2a74), up * 2), Rgb(0x140f3a), up * 2 - 1);
    });
    // The peaks stand 18 apart but are 28 wide, so they overlap into one ridge across all 1080
    // pixels.
    for (int i = 0; i < 60; ++i) {
        const float x = float(i) * 18, tall = 90 + 60 * HashNoise(i);
        p.Fill({{x - 14, 250}, {x, 250 + tall}, {x + 14, 250}}, Rgb(0x2a1c4a));
    }
    // Painted after the peaks, because it reaches up to 255 and hides their feet at 250.
    p.Box({0, 130, 1080, 125}, {Rgb(0xe8846a), Rgb(0x3a2a70)});
    p.Box({0, 0, 1080, 130}, Rgb(0x4a3272));
}

// Paints one kind of block. The text after the comma in the sprite's name arrives as which, and
// its first digit selects the colours and the shape: "3" takes the fourth entry of each table and
// passes 6 to the outline. The digit has to be 0 to 4, since each table has five colours.
void PaintBlock(Painting& p, std::string_view which) {
    constexpr Color kTop[] = {Rgb(0xff8a3c), Rgb(0x63cdff), Rgb(0x93e04a), Rgb(0xffe873), Rgb(0xb673ff)};
    constexpr Color kBottom[] = {Rgb(0xe02318), Rgb(0x1557d6), Rgb(0x1f8a3a), Rgb(0xf29a12), Rgb(0x5420b8)};
    const int kind = which[0] - '0';
    p.MeasureFromCenter();
    const Outline outline = [kind](Vec2 at) { return outlines::Regular(at, kind + 3, 0.9f, 0.16f); };
    p.Shadow(outline, {});
    p.Solid(outline, {kTop[kind], kBottom[kind], Rgb(0x101040)});
}

void PaintHalo(Painting& p, std::string_view) {
    // The light sits in the middle of the 260 by 260 picture, and 128 leaves two pixels free on
    // each side.
    p.Shine({130, 130}, 128, Color());
}

void PaintRays(Painting& p, std::string_view) {
    p.MeasureFromCenter();
    p.FillAll([](Vec2 at) {
        // Gives nine rays per turn, with the sine moved from -1..1 to 0..1. The factor has to be a
        // whole number, or a seam would show where atan2 jumps from pi to -pi.
        const float ray = 0.5f + 0.5f * std::sin(std::atan2(at.y, at.x) * 9);
        return Color(1, 1, 1, ray * outlines::Ease(1, 0.15f, Length(at)));
    });
}

// Sprites refer to these pictures by name, as "painted:bench/stage", so a name changed here has to
// be changed in Battle too.
PAINTED({"bench/stage", 1080, 900, PaintStage}, {"bench/block", 180, 180, PaintBlock},
        {"bench/halo", 260, 260, PaintHalo}, {"bench/rays", 400, 400, PaintRays})

// ---- The screen ----

class Battle {
public:
    // Prepares the blocks and lays out all texts once, so that Draw measures drawing and not the
    // layout of text.
    Battle() {
        for (int i = 0; i < 5; ++i) blocks_.push_back(Sprite::Parse("painted:bench/block," + std::to_string(i)));
        title_.Set("Splendid!", {.size = 190,
                                 .color = Rgb(0xffe27a),
                                 .bold = true,
                                 .outline_width = 14,
                                 .outline = Rgb(0x2a1050),
                                 .underlay = Color(0, 0, 0, 0.5f),
                                 .underlay_offset = {0, -12},
                                 .underlay_blur = 8});
        for (size_t i = 0; i < 12; ++i)
            numbers_[i].Set(std::to_string(1000 + i * 37), {.size = 40, .bold = true, .outline_width = 4});
    }

    // Draws one frame from back to front, so the order of the calls decides what covers what. All
    // movement follows from time, and the view fits the same 1080 by 1920 layout into any picture
    // size.
    void Draw(Painter& painter, float time) const {
        painter.SetView(FitView({1080, 1920}, painter.PixelSize()));
        painter.Draw(stage_, Rect{0, 1020, 1080, 900});
        for (int i = 0; i < 2; ++i) Creature(painter, i, time);
        Board(painter, time);
        Panels(painter);
        Lights(painter, time);
        // The rightmost transformation applies first: the title is stretched by up to 5% in width,
        // then tilted, then moved into place.
        painter.Draw(title_, Affine::Moved({100, 800}) * Affine::Rotated(-3) *
                                 Affine::Scaled(1 + 0.05f * std::sin(time * 6), 1));
    }

private:
    void Creature(Painter& painter, int which, float time) const {
        // The offset by which keeps the two creatures from breathing in step. Below, breath is
        // added to the height and taken from the width, so a creature gets narrower as it rises.
        const float breath = 0.02f * std::sin(time * 3 + float(which));
        Paint paint;
        paint.between_pixels = true;
        // Flashes during one half of each cycle, up to 0.5. The negative half of the sine is cut
        // off to 0.
        paint.white = std::max(0.0f, std::sin(time * 2)) * 0.5f;
        // Drawn before the creature so that it lies beneath it. Its middle, 1200 + 30, is the
        // height of the creature's feet, because the pivot 0.5,0 is at the bottom edge.
        painter.Draw(shadow_, Rect{which * 536.0f + 150, 1200, 240, 60});
        painter.Draw(creatures_[which],
                     Affine::Moved({272 + 536.0f * float(which), 1230}) * Affine::Scaled(2.6f - breath, 2.6f + breath),
                     paint);
    }

    void Board(Painter& painter, float time) const {
        painter.Draw(frame_, Rect{44, 0, 992, 1044});
        for (int column = 0; column < 7; ++column) {
            painter.Draw(lane_, Rect{74.0f + 134 * float(column), 90, 128, 930});
            for (int row = 0; row < 6; ++row) {
                // Only the top row moves. The absolute value keeps the offset between 0 and 40, so
                // a block bounces upwards and doesn't sink into the row below.
                const float falls = row == 5 ? 40 * std::abs(std::sin(time * 4 + float(column))) : 0;
                // Neighbours differ in kind: a step to the next column adds 3 and a step to the
                // next row adds 2, and neither is a multiple of 5.
                painter.Draw(blocks_[size_t(column * 3 + row * 2) % 5],
                             Rect{74.0f + 134 * float(column), 100 + 134 * float(row) + falls, 128, 128});
            }
            painter.Draw(blocks_[size_t(column) % 5], Rect{104.0f + 134 * float(column), 20, 62, 62});
        }
    }

    void Panels(Painter& painter) const {
        for (int side = 0; side < 2; ++side) {
            // Leaves a margin of 20 on both sides: the panels span 20 to 420 and 660 to 1060.
            const float x = side ? 660 : 20;
            painter.Draw(panel_, Rect{x, 1776, 400, 124});
            painter.Draw(bar_, Rect{x + 100, 1820, 270, 34}, {},
                         Paint(Rgb(0x4fd06a), FillAmount{FillAmount::FromLeft, 0.7f}));
            painter.Draw(creatures_[side], Rect{x + 10, 1790, 90, 90});
            // The twelve numbers are split between the sides, 0 to 5 and 6 to 11. Each stands 40
            // further right and 60 lower than the one before.
            for (int i = 0; i < 6; ++i)
                painter.Draw(numbers_[size_t(side * 6 + i)],
                             Affine::Moved({x + 110 + 40 * float(i), 1820 - 60 * float(i)}));
        }
    }

    // Draws everything that shines: rays behind the praise, a halo around each matching block, sparks, and flying orbs.
    void Lights(Painter& painter, float time) const {
        // The square is centred on the origin before it is turned and moved, so it turns around
        // its own middle.
        const auto shine = [&](const Sprite& sprite, Vec2 at, float size, float angle, Color color) {
            Paint paint(color, true);
            paint.between_pixels = true;
            painter.Draw(sprite, Rect{-size / 2, -size / 2, size, size}, Affine::Moved(at) * Affine::Rotated(angle),
                         paint);
        };
        shine(rays_, {540, 860}, 1100, time * 20, {1, 0.8f, 0.4f, 0.35f});
        // Seven halos lie on the second row of blocks and five on the third: block centres there
        // are at 298 and 432, the halos at 300 and 434.
        for (int i = 0; i < 12; ++i)
            shine(halo_, {140 + 134 * float(i % 7), 300 + 134 * float(i / 7)}, 300 + 60 * std::sin(time * 5 + float(i)),
                  0, {0.5f, 1, 0.4f, 0.6f});
        for (int i = 0; i < 120; ++i) {
            // Each spark has its own fixed phase and direction and starts again from the centre
            // once per second. At age 0.5 it is 250 away, 28 wide and half transparent.
            const float age = Wrap(time + HashNoise(i), 1), way = HashNoise(i, 1) * 6.28f;
            shine(halo_, {540 + std::cos(way) * age * 500, 800 + std::sin(way) * age * 500}, 40 * (1 - age) + 8, 0,
                  {1, 0.9f, 0.6f, 1 - age});
        }
        // The orbs follow each other a tenth of a cycle apart, each rising from 900 to 1100 and
        // starting over.
        for (int i = 0; i < 5; ++i)
            shine(halo_, {300 + 20 * float(i), 900 + 200 * Wrap(time + 0.1f * float(i), 1)}, 220, 0,
                  {1, 0.4f, 0.3f, 0.8f});
    }

    const Sprite stage_ = Sprite::Parse("painted:bench/stage"), halo_ = Sprite::Parse("painted:bench/halo");
    const Sprite rays_ = Sprite::Parse("painted:bench/rays");
    const Sprite creatures_[2] = {Sprite::Parse("emoji:🐉 outline:#1a0a33,5 hue:60 pivot:0.5,0"),
                                  Sprite::Parse("emoji:🐢 outline:#1a0a33,5 pivot:0.5,0")};
    // The circle itself is fully transparent, so that only its shadow is visible.
    const Sprite shadow_ = Sprite::Parse("circle:#00000000 shadow:#00000080,30,0");
    const Sprite frame_ = Sprite::Parse("round:44 #24357a..#131b46 border:#6f8fdc,6 glow:#ffd66b,60");
    const Sprite lane_ = Sprite::Parse("round:24 #ffffff10");
    const Sprite panel_ = Sprite::Parse(
        "round:36 #2a3d86..#151d50 border:#7d9be6..#3d559f,4 "
        "shadow:#00000080,16,6");
    // White, so that the colour given in Panels decides how the bar looks.
    const Sprite bar_ = Sprite::Parse("round:17 #ffffff");
    std::vector<Sprite> blocks_;
    TextLayout title_, numbers_[12];
};

// Draws at the width given by the argument, in 16:9: 540 makes 540 by 960, 1080 makes 1080 by
// 1920.
void BusyBattle(benchmark::State& state) {
    const auto painter = Painter::Offscreen(int(state.range(0)), int(state.range(0)) * 16 / 9);
    const Battle battle;
    float time = 0;
    const auto draw = [&] {
        painter->Begin();
        // Time advances by a fixed step and not by the clock, so a slow machine draws the same
        // series of frames as a fast one.
        battle.Draw(*painter, time += 1.0f / 60);
        painter->End();
    };
    // One second of frames is drawn before measuring, so that work needed only for the first
    // frames isn't counted.
    for (int i = 0; i < 60; ++i) draw();
    for (auto _ : state) draw();
    // If PICTURES names a folder, the last frame is saved there for a look at what was measured.
    // This comes after the loop and costs no measured time.
    if (const char* folder = std::getenv("PICTURES"))
        painter->SavePng(std::string(folder) + "/battle_" + std::to_string(state.range(0)) + ".png");
}
// Counts the processor time of the whole process, so work done on other threads is included.
BENCHMARK(BusyBattle)->Arg(540)->Arg(1080)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace
