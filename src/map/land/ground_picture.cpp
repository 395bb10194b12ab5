/*
 * Turns a plan of the land into a bitmap in which every row can be painted on its own. Paint
 * builds a Grid first, which samples the plan at coarse corners and adds slope, shade and light to
 * them. Then each pixel interpolates its Corner from the grid, picks its fine bumps from a shared
 * Texture, and Brush blends both into a colour that Pixel packs. The grid must be complete before
 * the rows start, because they read it from several threads. Strips 480 units apart differ by
 * whole cells, so their corners coincide where they overlap.
 */
#include "map/land/ground_picture.h"

#include <array>

#include "engine/base/noise.h"
#include "engine/base/thread_pool.h"
#include "engine/draw/outlines.h"
#include "engine/draw/painting.h"

namespace game::GroundPicture {

using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Vec2;
using engine::outlines::Ease;

namespace {

constexpr float kCell = 8;  // cell size of the grid on which the land is sampled; values in between are interpolated
// 2300 / 8 is 287.5, so this gives 289 columns. The last pixel lies in column 287 and also reads
// column 288, which is why two are added.
constexpr int kColumns = int(kWidth / kCell) + 2;
constexpr int kWidthPixels = int(kWidth * kPixels), kHeightPixels = int((kLength + 2 * kMargin) * kPixels);
constexpr float kLeft = -kWidth / 2;

// ---- Details that are too fine for the grid: four kinds of bumps, which repeat every kSize pixels ----

class Texture {
public:
    // Must stay a power of two, since At() wraps coordinates with a bit mask. That also works for
    // negative rows: -1 becomes 511.
    static constexpr int kSize = 512;
    struct Bumps {
        float grain, speck, stone, wave;
    };

    Texture() {
        for (int y = 0; y < kSize; ++y)
            for (int x = 0; x < kSize; ++x) {
                // Bends the waves so that they don't form straight columns. The warp itself
                // repeats every kSize pixels, so the bent waves still have no seam.
                const float warp = 3 * Repeating(x, y, {4, 8}, 12);
                bumps_[size_t(y * kSize + x)] = {Repeating(x, y, {128, 96}, 3), Repeating(x, y, {256, 244}, 9),
                                                 Repeating(x, y, {62, 84}, 44), Repeating(x, y, {10, 62}, 13, warp)};
            }
    }
    const Bumps& At(int x, int y) const { return bumps_[size_t((y & (kSize - 1)) * kSize + (x & (kSize - 1)))]; }

private:
    struct Count {
        int x, y;
    };
    // Returns noise that repeats without a seam, with `count` bumps across and up.
    static float Repeating(int x, int y, Count count, int seed, float shift = 0) {
        // With 128 bumps across, x = 511 gives 127.75. Its right neighbour is bump 128 % 128 = 0,
        // the one at x = 0, so the edges join. A negative shift would break this, as % keeps the
        // sign.
        const float across = float(x * count.x) / kSize + shift, up = float(y * count.y) / kSize;
        const float left = std::floor(across), low = std::floor(up);
        const auto at = [&](int i, int j) {
            return HashNoise((int(left) + i) % count.x, (int(low) + j) % count.y, seed);
        };
        const auto ease = [](float t) { return t * t * (3 - 2 * t); };
        const float u = ease(across - left), v = ease(up - low);
        return engine::LerpUnclamped(engine::LerpUnclamped(at(0, 0), at(1, 0), u),
                                     engine::LerpUnclamped(at(0, 1), at(1, 1), u), v);
    }

    std::vector<Bumps> bumps_{size_t(kSize) * kSize};
};

// ---- The land at the corners of the grid ----

enum Value { Height, Way, Along, Meadow, Moss, Slope, Shade, Light, ValueCount };
using Corner = std::array<float, ValueCount>;

class Grid {
public:
    Grid(const LandPlan& plan, float low, float length) : low_(low - kBorder * kCell) {
        // A strip of 512 units gets 64 + 2 + 4 = 70 rows. Line() starts at row 2 and reads up to
        // row 66, so it stays below the two top rows, which get no slope.
        rows_ = int(length / kCell) + 2 + 2 * kBorder;
        corners_.resize(size_t(rows_) * kColumns);
        engine::ThreadPool::ParallelFor(rows_, [&](int row) { Look(plan, row); }, engine::ThreadPool::Priority::Later);
        // The light comes from the upper left. Slope is positive where the ground faces the light.
        for (int row = 0; row + kBorder < rows_; ++row)
            for (int i = kBorder; i < kColumns; ++i)
                At(i, row)[Slope] = (At(i, row)[Height] - At(i - kBorder, row + kBorder)[Height]) * 2.3f;
        for (const LandPlan::Patch& patch : plan.shades) Add(patch, Shade);
        for (const LandPlan::Patch& patch : plan.lights) Add(patch, Light);
    }

    // Interpolates a line of the land between two rows.
    void Line(float y, std::array<Corner, kColumns>& line) {
        // Has to be at least 0, because int() rounds towards zero. The border below `low` ensures
        // that for the rows of a picture.
        const float at = (y - low_) / kCell;
        const int row = int(at);
        for (int i = 0; i < kColumns; ++i) {
            const Corner &below = At(i, row), &above = At(i, row + 1);
            for (size_t k = 0; k < ValueCount; ++k)
                line[size_t(i)][k] = engine::LerpUnclamped(below[k], above[k], at - float(row));
        }
    }

private:
    static constexpr int kBorder = 2;
    Corner& At(int column, int row) { return corners_[size_t(row) * kColumns + size_t(column)]; }
    Vec2 Place(int column, int row) const { return {kLeft + float(column) * kCell, low_ + float(row) * kCell}; }

    void Look(const LandPlan& plan, int row) {
        for (int i = 0; i < kColumns; ++i) {
            const Vec2 place = Place(i, row);
            const LandPlan::Spot spot = plan.At(place);
            const float fields = engine::CloudNoise(place.x / 210, place.y / 210, 21, 3);
            const float patches = engine::CloudNoise(place.x / 60, place.y / 46, 24, 3);
            // The values follow the order of the enum, and those not listed here, from Slope on,
            // become 0. High patches favour meadow and low ones favour moss, so the two rarely
            // mix.
            At(i, row) = {spot.height, spot.way, spot.along, Ease(0.38f, 0.66f, fields * 0.6f + patches * 0.4f),
                          Ease(0.52f, 0.34f, patches) * 0.55f};
        }
    }

    void Add(const LandPlan::Patch& patch, Value value) {
        // Gives the first corner at or after `from`. A patch without any reach yields an empty
        // range, so the divisions below never see a zero.
        const auto index = [](float from, float to) { return int(std::ceil((from - to) / kCell)); };
        for (int row = std::max(index(patch.at.y - patch.reach.y, low_), 0);
             row < std::min(index(patch.at.y + patch.reach.y, low_), rows_); ++row)
            for (int i = std::max(index(patch.at.x - patch.reach.x, kLeft), 0);
                 i < std::min(index(patch.at.x + patch.reach.x, kLeft), kColumns); ++i) {
                const Vec2 from = Place(i, row) - patch.at;
                const Vec2 part{from.x / patch.reach.x, from.y / patch.reach.y};
                // Falls smoothly from 1 in the middle to 0 at the rim of the ellipse. Halfway out,
                // near is 0.75 and the corner gets 0.84 of the amount. Overlapping patches add up.
                const float near = 1 - Dot(part, part);
                if (near > 0) At(i, row)[value] += patch.amount * near * near * (3 - 2 * near);
            }
    }

    float low_;
    int rows_;
    std::vector<Corner> corners_;
};

// ---- Colours ----

class Brush {
public:
    explicit Brush(const LandColors& colors) : colors_(colors) {}

    Color At(const Corner& land, const Texture::Bumps& bumps, Vec2 place) const {
        Color color = land[Height] < 0 ? Water(land, bumps) : Ground(land, bumps, place);
        // Beyond this distance neither the earth nor the shadow of the planks, which ends at 52,
        // would change the colour.
        if (land[Way] < 56) color = OnWay(color, land, bumps, place);
        // Overlapping shades can exceed 1, so they are capped: at least 47 % of the brightness
        // remains. Lamps come afterwards, so they also brighten shaded ground, and reddish ground
        // the most.
        color = Times(color, 1 - 0.62f * std::min(land[Shade], 0.85f));
        return Lit(color, colors_.lamp, 0.42f * land[Light] * (0.35f + color.r));
    }

private:
    Color Water(const Corner& land, const Texture::Bumps& bumps) const {
        const float depth = -land[Height], deep = Ease(0, 0.4f, depth);
        Color color = Lerp(colors_.shallow, colors_.deep, deep);
        color = Lit(color, colors_.rim, 0.13f * Ease(0.58f, 0.95f, bumps.wave) * (0.4f + deep));
        color = Lerp(color, colors_.haze, 0.16f + 0.14f * land[Meadow]);
        // A thin second line of foam, off the shore. With a grain of 0.5 it peaks at a depth of
        // 0.12, and 0.012 to either side it has half its strength.
        const float line = (depth - 0.105f - 0.03f * bumps.grain) / 0.012f;
        const float foam = std::max(Ease(0.045f, 0.012f, depth), 0.6f / (1 + line * line * line * line));
        return Lerp(color, Lerp(colors_.rim, Color(), 0.5f), foam * 0.55f);
    }

    Color Ground(const Corner& land, const Texture::Bumps& bumps, Vec2 place) const {
        Color color = Lerp(Lerp(colors_.grass, colors_.meadow, land[Meadow]), colors_.moss, land[Moss]);
        if (colors_.cobbles > 0) color = Times(color, engine::LerpUnclamped(1.0f, Cobbles(place, 26), colors_.cobbles));
        const float slope = std::clamp(land[Slope], -0.3f, 0.3f);
        color = Times(color, 0.94f + slope + 0.2f * (bumps.grain - 0.5f) + 0.12f * (bumps.speck - 0.5f));
        color = Lit(color, colors_.rim, std::max(slope, 0.0f) * 0.45f);
        const float shore = Ease(0.10f, 0.045f, land[Height] + 0.03f * (bumps.grain - 0.5f));
        color = Lerp(color, Times(colors_.sand, 0.92f + 0.14f * bumps.speck), shore);
        // Comes after the sand, so that the sand is darkened too where it touches the water.
        return Times(color, 1 - 0.35f * Ease(0.02f, 0, land[Height]));
    }

    // Earth on land, planks over water.
    Color OnWay(Color color, const Corner& land, const Texture::Bumps& bumps, Vec2 place) const {
        const float away = land[Way];
        // The limit is slightly above the water, so bridges begin on the low shore rather than at
        // its very edge.
        if (land[Height] < 0.035f) return Planks(color, land, bumps);
        const float wide = 33 + 9 * (bumps.stone - 0.5f);
        Color earth = Times(Lerp(colors_.way, colors_.way_dark, 0.5f * land[Moss] + 0.3f * bumps.stone),
                            0.95f + 0.18f * (bumps.speck - 0.5f));
        if (colors_.cobbles > 0)
            earth = Times(earth, engine::LerpUnclamped(1.0f, Cobbles(place, 15), std::min(2 * colors_.cobbles, 1.0f)));
        else if (bumps.stone > 0.74f)
            earth = Times(earth, 1.12f);
        // The earth darkens towards its rim before it fades into the ground. With medium bumps,
        // wide is 33: the earth is plain up to 24, darkest at 35 and gone at 38.
        earth = Lerp(colors_.way_dark, earth, Ease(wide + 2, wide - 9, away));
        return Lerp(color, earth, Ease(wide + 5 + 8 * (bumps.grain - 0.5f), wide - 1, away) * 0.96f);
    }

    Color Planks(Color color, const Corner& land, const Texture::Bumps& bumps) const {
        const float away = land[Way];
        if (away > 36) color = Times(color, 0.62f + 0.38f * Ease(38, 52, away));  // the shadow of the planks
        // Each plank takes 17 units of the way. At 40 units, along is 2.35: plank 2, at 0.35 of
        // its width, past the dark gap and the bright edge.
        const float along = land[Along] / 17, within = along - std::floor(along);
        const int plank = int(along);
        // Every plank has its own length, between 32 and 38 from the middle. Past its end, the
        // colour from below shows.
        if (away > 32 + 6 * HashNoise(plank, 1, 5)) return color;
        color = Times(Lerp(colors_.way, colors_.way_dark, 0.2f + 0.45f * HashNoise(plank, 2, 5)),
                      0.92f + 0.16f * bumps.grain);
        color = Times(color, within < 0.16f ? 0.45f : within < 0.3f ? 1.16f : 1.0f);
        return away > 25 && away < 28 ? Times(color, 0.72f) : color;
    }

    // Returns the brightness of a pavement with stones of that size.
    static float Cobbles(Vec2 place, float size) {
        // Stones of size 26 are 26 units wide but only about 19 high. They are placed in land
        // units, so the pattern continues across strips and grows with the scale.
        const float down = place.y / size * 1.35f, row = std::floor(down);
        // Odd rows move by half a stone, and each row by a random bit more, so that the joints
        // don't line up.
        const float across = place.x / size + 0.5f * HashNoise(int(row), 7) + (int(row) & 1 ? 0.5f : 0.0f);
        const float column = std::floor(across);
        const Vec2 from{across - column - 0.5f, down - row - 0.5f};
        const float edge = std::max(std::abs(from.x), std::abs(from.y));
        const float stone = 0.86f + 0.26f * HashNoise(int(column), int(row), 8) - 0.12f * from.y;
        return engine::LerpUnclamped(stone, 0.55f, Ease(0.4f, 0.49f, edge));
    }

    // Only a reference, so the colours must outlive the brush.
    const LandColors& colors_;
};

uint32_t Pixel(Color color, float dither) {
    // The conversion cuts off fractions, so the dither decides which way a value goes: 100.4
    // becomes 101 with 0.7 but 100 with 0.3. This breaks up bands in soft gradients. Clamping
    // keeps a channel from spilling into the next.
    const auto byte = [dither](float value) { return uint32_t(std::clamp(value * 255 + dither, 0.0f, 255.0f)); };
    return 0xff000000u | byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
}

}  // namespace

Vec2 Size() {
    return {float(kWidthPixels), float(kHeightPixels)};
}

engine::Bitmap Paint(const LandPlan& plan, const LandColors& colors, float near) {
    return Paint(plan, colors, near - kMargin, kHeightPixels, kPixels);
}

engine::Bitmap Paint(const LandPlan& plan, const LandColors& colors, float low, int rows, float pixels) {
    // Built once, by the first call, and only read afterwards, so that concurrent calls can share
    // it.
    static const Texture texture;
    Grid grid(plan, low, float(rows) / pixels);
    const Brush brush(colors);
    engine::Bitmap picture(int(std::lround(kWidth * pixels)), rows);
    // The next strip begins 480 units later, thus 360 rows further in the texture, and its bumps
    // match those in the overlap. Bumps are counted in pixels, so they don't grow with the scale.
    const int first_row = int(std::lround((low + kMargin) * pixels));  // of the texture, which continues upwards
    engine::ThreadPool::ParallelFor(
        rows,
        [&](int row) {
            // Row 0 of the bitmap is the top, but y grows upwards.
            const int up = rows - 1 - row;
            const float y = low + (float(up) + 0.5f) / pixels;
            std::array<Corner, kColumns> line;
            grid.Line(y, line);
            for (int x = 0; x < picture.width; ++x) {
                const float at = (float(x) + 0.5f) / pixels / kCell;
                const auto column = size_t(at);
                Corner land;
                for (size_t k = 0; k < ValueCount; ++k)
                    land[k] = engine::LerpUnclamped(line[column][k], line[column + 1][k], at - float(column));
                const Texture::Bumps& bumps = texture.At(x, first_row + up);
                picture.Row(row)[x] = Pixel(brush.At(land, bumps, {kLeft + at * kCell, y}), bumps.speck * 0.9f);
            }
        },
        engine::ThreadPool::Priority::Later);
    return picture;
}

}  // namespace game::GroundPicture
