#include "ui/lakeland.h"

#include <cmath>

#include "engine/anim/particles.h"
#include "engine/base/random.h"
#include "engine/base/thread_pool.h"
#include "engine/draw/painter.h"
#include "engine/draw/painting.h"

namespace game {

using engine::Color;
using engine::Lerp;
using engine::Vec2;

REGISTER(Lakeland)

namespace {

constexpr int kWidth = 1080, kHeight = 1920;

// ---- Noise ----

float Hash(int x, int seed) {
    auto n = uint32_t(x) * 374761393u + uint32_t(seed) * 668265263u;
    n = (n ^ (n >> 13)) * 1274126177u;
    return float((n ^ (n >> 16)) & 0xffff) / 65535;
}

float Smooth(float t) {
    return t * t * (3 - 2 * t);
}

// Returns smooth noise from 0 to 1, with about one bump per unit.
float Waves(float x, int seed) {
    const float cell = std::floor(x);
    return Lerp(Hash(int(cell), seed), Hash(int(cell) + 1, seed), Smooth(x - cell));
}

// Returns noise with large bumps and smaller bumps on top of them.
float Ridge(float x, int seed) {
    float height = 0, part = 0.5f;
    for (int octave = 0; octave < 5; ++octave, x *= 2.1f, part /= 2.2f) height += part * Waves(x, seed + octave);
    return height;
}

// ---- Scenery. All positions, also x, are shares of the picture's height, so that circles are round ----

struct Key {
    float at;
    Color color;
};

Color Along(std::span<const Key> keys, float at) {
    for (size_t i = 1; i < keys.size(); ++i)
        if (at < keys[i].at)
            return Lerp(keys[i - 1].color, keys[i].color, (at - keys[i - 1].at) / (keys[i].at - keys[i - 1].at));
    return keys.back().color;
}

constexpr Color Rgb(int hex) {
    return {float(hex >> 16) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255};
}

constexpr Key kSky[] = {{0, Rgb(0xffb46a)},    {0.045f, Rgb(0xf58a62)}, {0.11f, Rgb(0xb85d80)}, {0.19f, Rgb(0x6a4791)},
                        {0.3f, Rgb(0x333a84)}, {0.42f, Rgb(0x1a2760)},  {0.53f, Rgb(0x0c1540)}};
constexpr Key kNightSky[] = {
    {0, Rgb(0x34417e)}, {0.08f, Rgb(0x222d66)}, {0.24f, Rgb(0x131b4a)}, {0.53f, Rgb(0x070b28)}};

// A range of hills. kRanges begins with the farthest.
struct Range {
    float base, height, frequency;
    int seed;
    Color color;
    float trees;  // height of the trees on the hills
};
constexpr Range kRanges[] = {
    {0.035f, 0.13f, 3.1f, 11, Rgb(0x8a5a94), 0},
    {0.018f, 0.105f, 4.3f, 23, Rgb(0x5d4686), 0},
    {0.004f, 0.075f, 5.9f, 37, Rgb(0x39366f), 0.008f},
    {-0.004f, 0.042f, 7.7f, 53, Rgb(0x1c2450), 0.017f},
};

// Returns the skyline of a row of firs of all sizes.
float Trees(float x, int seed) {
    float top = 0;
    for (const float width : {0.0065f, 0.0097f, 0.0151f}) {
        const float cell = std::floor(x / width);
        const float from_trunk = std::abs(x / width - cell - 0.5f) * 2;
        const float height = 0.3f + 0.7f * Hash(int(cell), seed + int(width * 10000));
        top = std::max(top, (1 - from_trunk) * height * (0.55f + width * 30));
    }
    return top;
}

// Returns the skyline of the grass on the near shore: blades that lean with the wind.
float Grass(float x, int seed) {
    float top = 0;
    for (const float width : {0.0041f, 0.0067f, 0.0113f}) {
        const float cell = std::floor(x / width);
        const float across = x / width - cell;
        const float lean = Hash(int(cell), seed + 5) * 0.8f + 0.1f;
        const float blade = across < lean ? across / lean : (1 - across) / (1 - lean);
        top = std::max(top, blade * blade * Hash(int(cell), seed + int(width * 10000)));
    }
    return top;
}

constexpr Vec2 kSun = {0.335f, 0.006f};  // it has just set behind the hills
constexpr Vec2 kMoon = {0.452f, 0.398f};

struct Lamp {
    float x, y, size;
};
constexpr Lamp kLamps[] = {{0.045f, 0.006f, 0.8f}, {0.083f, 0.010f, 1.2f}, {0.098f, 0.004f, 0.7f},
                           {0.126f, 0.007f, 1},    {0.232f, 0.003f, 0.7f}, {0.408f, 0.005f, 0.9f},
                           {0.452f, 0.009f, 1.3f}, {0.470f, 0.004f, 0.7f}, {0.506f, 0.006f, 1}};
constexpr Color kLampLight = {1, 0.78f, 0.42f};

Color Add(Color to, Color light, float amount) {
    return {to.r + light.r * amount, to.g + light.g * amount, to.b + light.b * amount};
}

// Wide pictures show more of the lake on both sides. Returns the first column of the part that all pictures show.
int Left(int width, int height) {
    return (width - height * kWidth / kHeight) / 2;
}

class Lake {
public:
    Lake(int width, int height, bool is_night)
        : width_(width), height_(height), shore_(int(float(height) * (1 - Lakeland::kShore))), is_night_(is_night) {
        for (const Range& range : kRanges) {
            std::vector<float>& line = lines_.emplace_back();
            for (int x = 0; x < width; ++x)
                line.push_back(range.base + range.height * Ridge(Place(x - left_) * range.frequency + 3, range.seed) +
                               range.trees * Trees(Place(x - left_), range.seed));
        }
    }

    engine::Bitmap Paint() {
        PaintLand();
        engine::Bitmap picture(width_, height_);
        const auto paint = [&](int row) {
            for (int x = 0; x < width_; ++x) {
                const Color color = row < shore_ ? land_[size_t(row * width_ + x)] : Water(x, row);
                picture.Row(row)[x] = Pixel(color, x, row);
            }
        };
        engine::ThreadPool::ParallelFor(height_, paint);
        return picture;
    }

private:
    float Place(int pixels) const { return float(pixels) / float(height_); }

    // ---- Everything above the water ----

    void PaintLand() {
        land_.resize(size_t(shore_) * size_t(width_));
        engine::ThreadPool::ParallelFor(shore_, [this](int row) {
            for (int x = 0; x < width_; ++x) land_[size_t(row * width_ + x)] = Land(x, Place(shore_ - row));
        });
        for (const Lamp& lamp : kLamps) Light(lamp);
    }

    // `y` is the height above the far shore.
    Color Land(int column, float y) const {
        const float x = Place(column - left_), sun_glow = SunGlow(x, y);
        Color color;
        size_t front = lines_.size();
        while (front > 0 && lines_[front - 1][size_t(column)] - y < 1 / float(height_)) --front;
        if (front == 0) color = Sky(x, y, sun_glow);
        const float haze = std::exp(-y * 38) * 0.55f;
        const Color mist = is_night_ ? Rgb(0x3d4c8c) : Rgb(0xd8826f);
        for (size_t i = front > 0 ? front - 1 : 0; i < lines_.size(); ++i) {
            const float inside = (lines_[i][size_t(column)] - y) * float(height_);  // in pixels
            if (inside <= 0) continue;
            // Mist lies in the valleys, and the last light comes through it.
            const Color range = is_night_ ? Lerp(kRanges[i].color, Rgb(0x101a48), 0.86f) : kRanges[i].color;
            const Color hill = Lerp(range, mist, haze * (1 - float(i) / 4));
            color = Lerp(color, Add(hill, Rgb(0xff9a50), sun_glow * 0.16f), std::min(inside, 1.0f));
        }
        return color;
    }

    float SunGlow(float x, float y) const {
        return is_night_ ? 0 : std::exp(-Length(Vec2{(x - kSun.x) * 0.75f, y - kSun.y}) * 9);
    }

    Color Sky(float x, float y, float sun_glow) const {
        // Thin clouds, lit from below.
        const float veil =
            Waves(x * 2.2f + y * 1.5f, 71) * (Waves(y * 26 + x * 1.3f, 83) + 0.5f * Waves(y * 57 + x * 2, 84));
        const float cloud = engine::Clamp01((veil - 0.35f) * 2) * std::exp(-std::abs(y - 0.16f) * 13);
        Color color = Along(is_night_ ? std::span<const Key>(kNightSky) : kSky, y + 0.012f * Waves(x * 3, 91));
        color = Add(color, Rgb(0xff9860), sun_glow * 0.5f);
        color = Lerp(color, is_night_ ? Rgb(0x2c3870) : Rgb(0xf59a86), cloud * 0.4f);

        const Vec2 from_moon = Vec2{x, y} - kMoon;
        const float distance = Length(from_moon);
        if (distance > 0.25f) return color;
        color = Add(color, Rgb(0xfff0c0), 0.3f * std::exp(-distance * 24));
        const auto disc = [&](float radius, float from) { return engine::Clamp01((radius - from) * float(height_)); };
        return Lerp(color, Rgb(0xfff3d0),
                    disc(0.0235f, distance) * (1 - disc(0.0205f, Length(from_moon - Vec2{0.0115f, 0.0065f}))));
    }

    // Adds a lamp on the far shore and its glow.
    void Light(const Lamp& lamp) {
        const int reach = int(0.03f * lamp.size * float(height_));
        const int x0 = left_ + int(lamp.x * float(height_)), y0 = shore_ - int(lamp.y * float(height_));
        for (int y = std::max(y0 - reach, 0); y < std::min(y0 + reach, shore_); ++y)
            for (int x = std::max(x0 - reach, 0); x < std::min(x0 + reach, width_); ++x) {
                const float distance = Length(Vec2{Place(x - x0), Place(y - y0)}) / lamp.size;
                const float glow = std::exp(-distance * distance * 600'000) * 1.5f + 0.24f * std::exp(-distance * 190);
                Color& color = land_[size_t(y * width_ + x)];
                color = Add(color, kLampLight, glow);
            }
    }

    // ---- The lake: a mirror image of the land, broken by ripples that grow towards the viewer ----

    Color Water(int column, int row) const {
        const float x = Place(column - left_), depth = Place(row - shore_) + 0.0003f;
        const float near = depth / Lakeland::kShore;
        const float rows = std::log(depth * 60 + 1) * 34;  // ripples look flatter far away
        const float ripple = Waves(rows + 2.5f * Waves(x * 5, 7), 3) - 0.5f;
        const float fine = Waves(rows * 2.7f + 3 * Waves(x * 9 + rows * 0.2f, 17), 5) - 0.5f;
        const float tilt = (ripple * 0.7f + fine * 0.5f) * (0.004f + 0.05f * near);
        const int seen_x = std::clamp(column + int(tilt * 0.6f * float(height_)), 0, width_ - 1);
        const int seen_y = int(std::abs(depth * 0.93f + tilt * 0.8f) * float(height_));
        const Color deep = Lerp(Rgb(0x1b2a63), Rgb(0x081030), near);
        Color color =
            Lerp(land_[size_t(std::max(shore_ - 1 - seen_y, 0) * width_ + seen_x)], deep, 0.3f + 0.55f * Smooth(near));

        // Light on the crests of the ripples: a glittering path towards the sun, and one below each lamp.
        const float crest = engine::Clamp01((ripple + fine * 0.8f) * 2.4f);
        const float road = is_night_ ? 0 : std::exp(-std::abs(x - kSun.x) / (0.023f + 0.07f * near));
        color = Add(color, Rgb(0xffa860), road * crest * 0.5f * (1 - near) * (1 - near * 0.5f));
        for (const Lamp& lamp : kLamps) {
            const float beside = std::abs(x - lamp.x + tilt * 0.25f) / (0.0022f + 0.012f * near);
            if (beside > 2.5f) continue;
            const float light = std::exp(-beside * beside - depth * 17 / lamp.size);
            color = Add(color, kLampLight, light * (0.3f + 0.6f * crest));
        }
        return Add(color, Rgb(0x8fa8ff), crest * 0.045f);
    }

    // Adds noise that is too weak to see. Without it, wide gradients would show steps.
    static uint32_t Pixel(Color color, int x, int row) {
        const float grain = Hash(x + row * 4099, 1);
        const auto byte = [&](float part) { return uint32_t(std::clamp(part * 255 + grain, 0.0f, 255.0f)); };
        return 0xff000000u | byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
    }

    int width_, height_, shore_;  // shore_ is the row of the far shore, counted from the top
    int left_ = Left(width_, height_);
    bool is_night_;
    std::vector<std::vector<float>> lines_;  // the skyline of each range
    std::vector<Color> land_;
};

void Mix(uint32_t& pixel, Color color, float part) {
    const auto mix = [&](int shift, float to) {
        return uint32_t(Lerp(float(pixel >> shift & 255), to * 255, part)) << shift;
    };
    pixel = 0xff000000u | mix(16, color.r) | mix(8, color.g) | mix(0, color.b);
}

// Adds the near shore, dark against the water.
void AddBank(engine::Bitmap& picture) {
    const auto height = float(picture.height);
    for (int x = 0; x < picture.width; ++x) {
        const float at = float(x - Left(picture.width, picture.height)) / height;
        const float ground = Lakeland::kBank + 0.016f * (Ridge(at * 5, 101) - 0.5f) - 0.022f * std::sin(at * 5.6f);
        const float top = (ground + 0.022f * Grass(at, 113)) * height;
        for (int row = int(height - top); row < picture.height; ++row) {
            const float up = height - float(row) - 1;
            const Color earth = Lerp(Rgb(0x060a1e), Rgb(0x131b45), up / height / ground);
            Mix(picture.Row(row)[x], earth, engine::Clamp01(top - up));
        }
    }
}

void AddStars(engine::Bitmap& picture, int count, float light) {
    engine::Random chance(7);
    for (int i = 0; i < count; ++i) {
        const int x = chance.Next(2, picture.width - 2);
        const float up = std::sqrt(chance.NextFloat(0, 1));  // puts more stars higher up
        const int y = int((1 - up) * 0.38f * float(picture.height)) + 2;
        const float bright = std::pow(chance.NextFloat(0, 1), 3.0f) * (0.25f + 0.75f * up) * light;
        const auto shine = [&](int dx, int dy, float part) {
            if (x + dx < 0 || x + dx >= picture.width || y + dy < 0) return;
            uint32_t& pixel = picture.Row(y + dy)[x + dx];
            for (const int shift : {0, 8, 16}) {
                const uint32_t value = std::min(255u, (pixel >> shift & 255) + uint32_t(bright * part * 235));
                pixel = (pixel & ~(255u << shift)) | value << shift;
            }
        };
        shine(0, 0, 1);
        for (const int side : {-1, 1}) shine(side, 0, 0.35f), shine(0, side, 0.35f);
        if (bright < 1) continue;  // only the night with very many stars has some that are bright enough for rays
        for (const int far : {-3, -2, 2, 3}) shine(far, 0, 0.5f / std::abs(far)), shine(0, far, 0.5f / std::abs(far));
    }
}

void PaintLakeland(engine::Painting& p, std::string_view hour) {
    const bool is_starry = hour == "stars";
    engine::Bitmap picture = Lake(p.Width(), p.Height(), is_starry || hour == "night").Paint();
    if (hour != "night") AddStars(picture, is_starry ? 2200 : 420, is_starry ? 2.2f : 1);
    AddBank(picture);
    p.Become(std::move(picture));
}

PAINTED({"lakeland", kWidth, kHeight, PaintLakeland}, {"wide_lakeland", 1920, 540, PaintLakeland})

}  // namespace

void Lakeland::Awake() {
    engine::Graphic::Awake();
    picture_ = engine::Sprite::Parse("painted:lakeland");
}

void Lakeland::OnStart() {
    for (engine::Particles* each : GetObject()->GetAllInChildren<engine::Particles>()) each->Play(false);
}

void Lakeland::Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) {
    // Covers the whole rectangle. If the proportions differ, the picture extends beyond it equally on both sides.
    const engine::Rect area = GetRect()->Area();
    const float scale = std::max(area.width / kWidth, area.height / kHeight);
    const Vec2 size{kWidth * scale, kHeight * scale}, corner = area.Center() - size / 2;
    painter.Draw(picture_, engine::Rect{corner.x, corner.y, size.x, size.y}, place, {Color() * tint});
}

}  // namespace game
