#include "engine/draw/software_device.h"

#include <cmath>
#include <cstring>

namespace engine {
namespace {

// Two pixels at a time, sixteen bits for each of their colours.
using Bytes = uint8_t __attribute__((vector_size(8)));
using Words = uint16_t __attribute__((vector_size(16)));

Words Load(const uint32_t* pixels) {
    Bytes bytes;
    std::memcpy(&bytes, pixels, sizeof bytes);
    return __builtin_convertvector(bytes, Words);
}
Words Twice(uint32_t pixel) {
    const uint32_t both[2] = {pixel, pixel};
    return Load(both);
}
void Store(uint32_t* pixels, Words words) {
    const Bytes bytes = __builtin_convertvector(words, Bytes);
    std::memcpy(pixels, &bytes, sizeof bytes);
}
Words Multiply(Words a, Words b) {  // as parts of 255
    const Words product = a * b + 128;
    return (product + (product >> 8)) >> 8;
}
Words Over(Words top, Words ground) {
    const Words alpha = __builtin_shufflevector(top, top, 3, 3, 3, 3, 7, 7, 7, 7);
    return top + Multiply(ground, 255 - alpha);
}

constexpr uint32_t kWhite = 0xffffffff;

uint32_t Pack(SDL_Color c) {
    return uint32_t(c.a) << 24 | uint32_t(c.r) << 16 | uint32_t(c.g) << 8 | c.b;
}

// Light that is added can pass white: the sum must stop there. Only pieces drawn additively need this.
void AddRow(uint32_t* target, const uint32_t* source, int count, Words tint) {
    for (int i = 0; i < count; ++i) {
        if (!source[i]) continue;
        const Words light = Multiply(Twice(source[i]), tint) + Twice(target[i]);
        uint32_t both[2];
        Store(both, light > 255 ? Words{} + 255 : light);
        target[i] = both[0];
    }
}

// `tints` holds one tint for each pixel, or is null: then `tint` goes for all.
void BlendRow(uint32_t* target, const uint32_t* source, int count, uint32_t tint, const uint32_t* tints = nullptr) {
    const Words all = Twice(tint);
    if (!tints && tint >> 24 == 0) return AddRow(target, source, count, all);
    int i = 0;
    for (; i + 2 <= count; i += 2) {
        uint64_t both;
        std::memcpy(&both, source + i, sizeof both);
        if (both == 0) continue;
        Words top = Load(source + i);
        if (tints)
            top = Multiply(top, Load(tints + i));
        else if (tint != kWhite)
            top = Multiply(top, all);
        Store(target + i, Over(top, Load(target + i)));
    }
    if (i == count) return;
    uint32_t both[2];
    Store(both, Over(Multiply(Twice(source[i]), tints ? Twice(tints[i]) : all), Twice(target[i])));
    target[i] = both[0];
}

void FillRow(uint32_t* target, int count, uint32_t color) {
    if (color >> 24 == 255) return void(std::fill_n(target, count, color));
    const Words top = Twice(color);
    int i = 0;
    for (; i + 2 <= count; i += 2) Store(target + i, Over(top, Load(target + i)));
    if (i == count) return;
    uint32_t both[2];
    Store(both, Over(top, Twice(target[i])));
    target[i] = both[0];
}

// Walks over a texture in a straight line. Positions are counted in parts of a texel; texel centres lie at halves.
class Sampler {
public:
    Sampler(const Bitmap& picture, float u, float v, float du, float dv)
        : texels_(picture.pixels.data()),
          width_(picture.width),
          most_x_((width_ - 1) * kOne - 1),
          most_y_((picture.height - 1) * kOne - 1),
          x_(Parts(u - 0.5f)),
          y_(Parts(v - 0.5f)),
          dx_(Parts(du)),
          dy_(Parts(dv)),
          right_(Words{} + uint16_t(x_)),
          down_(Words{} + uint16_t(y_)) {}

    // `to` has room for an even number: two are stored at once, because two are read at once when the row is blended.
    void Row(int count, uint32_t* to) {
        const auto inside = [](int from, int step, int steps, int most) {
            const int64_t last = from + int64_t(step) * steps;
            return from >= 0 && from <= most && last >= 0 && last <= most;
        };
        if (inside(x_, dx_, count, most_x_) && inside(y_, dy_, count, most_y_)) {
            for (int i = 0; i < count; i += 2) {
                const Words first = Next(x_, y_), second = Next(x_, y_);
                Store(to + i, __builtin_shufflevector(first, second, 0, 1, 2, 3, 8, 9, 10, 11));
            }
            return;
        }
        for (int i = 0; i < count; ++i) {  // past an edge, its colour goes on
            const int x = std::clamp(x_, 0, most_x_), y = std::clamp(y_, 0, most_y_);
            right_ = Words{} + uint16_t(x);
            down_ = Words{} + uint16_t(y);
            uint32_t both[2];
            Store(both, Next(x, y));
            to[i] = both[0];
        }
    }

private:
    static constexpr int kOne = 65536;
    static int Parts(float texels) { return int(std::floor(texels * float(kOne) + 0.5f)); }

    // The four texels around the position, weighed, in the lower half; then a step on. The parts right of and below the
    // texel stand ready in every lane, and stepping wraps them round as it should.
    Words Next(int x, int y) {
        using Signed = int16_t __attribute__((vector_size(16)));
        const uint32_t* texel = texels_ + (y >> 16) * width_ + (x >> 16);
        const Signed above = Signed(Load(texel)), below = Signed(Load(texel + width_));
        const Signed column = above + ((below - above) * Signed(down_ >> 9) >> 7);
        const Signed other = __builtin_shufflevector(column, column, 4, 5, 6, 7, 4, 5, 6, 7);
        const Signed result = column + ((other - column) * Signed(right_ >> 9) >> 7);
        x_ += dx_;
        y_ += dy_;
        right_ += uint16_t(dx_);
        down_ += uint16_t(dy_);
        return Words(result);
    }

    const uint32_t* const texels_;
    const int width_, most_x_, most_y_;
    int x_, y_;
    const int dx_, dy_;
    Words right_, down_;
};

uint32_t Sample(const Bitmap& picture, float u, float v) {
    uint32_t pixels[2];
    Sampler(picture, u, v, 0, 0).Row(1, pixels);
    return pixels[0];
}

class SoftwareTexture final : public Texture {
public:
    SoftwareTexture(int width, int height) : Texture(width, height), bitmap(width, height) {}
    void Write(int x, int y, const Bitmap& part) override {
        for (int row = 0; row < part.height; ++row) std::copy_n(part.Row(row), part.width, bitmap.Row(y + row) + x);
    }
    Bitmap bitmap;
};

bool SameColor(SDL_Color a, SDL_Color b) {
    return Pack(a) == Pack(b);
}

// Corners come as bottom left, top left, top right, bottom right.
bool StandsUpright(const SDL_Vertex* v) {
    return v[0].position.x == v[1].position.x && v[2].position.x == v[3].position.x &&
           v[1].position.y == v[2].position.y && v[0].position.y == v[3].position.y &&
           v[0].tex_coord.x == v[1].tex_coord.x && v[2].tex_coord.x == v[3].tex_coord.x &&
           v[1].tex_coord.y == v[2].tex_coord.y && v[0].tex_coord.y == v[3].tex_coord.y &&
           v[0].position.x < v[3].position.x && v[1].position.y < v[0].position.y &&
           SameColor(v[0].color, v[3].color) && SameColor(v[1].color, v[2].color);
}

uint32_t Mixed(SDL_Color a, SDL_Color b, float t) {
    const auto mix = [t](uint8_t from, uint8_t to) {
        return uint32_t(std::clamp(float(from) + float(to - from) * t, 0.0f, 255.0f) + 0.5f);
    };
    return mix(a.a, b.a) << 24 | mix(a.r, b.r) << 16 | mix(a.g, b.g) << 8 | mix(a.b, b.b);
}

uint32_t Tinted(uint32_t pixel, uint32_t tint) {
    uint32_t both[2];
    Store(both, Multiply(Twice(pixel), Twice(tint)));
    return both[0];
}

int FirstCenter(float edge) {
    return int(std::ceil(edge - 0.5f));
}  // the first pixel whose centre lies past the edge

}  // namespace

void SoftwareDevice::Resize(int width, int height) {
    canvas_ = Bitmap(std::max(width, 1), std::max(height, 1));
    row_.resize(size_t(canvas_.width) + 1);
    tints_.resize(size_t(canvas_.width));
}

std::unique_ptr<Texture> SoftwareDevice::MakeTexture(int width, int height) {
    return std::make_unique<SoftwareTexture>(width, height);
}

void SoftwareDevice::Draw(const Texture& texture, std::span<const SDL_Vertex> pieces) {
    const Bitmap& picture = static_cast<const SoftwareTexture&>(texture).bitmap;
    for (size_t i = 0; i + 4 <= pieces.size(); i += 4) {
        const SDL_Vertex* v = &pieces[i];
        if (StandsUpright(v)) {
            DrawUpright(picture, v);
        } else {
            DrawTriangle(picture, v[0], v[1], v[2]);
            DrawTriangle(picture, v[0], v[2], v[3]);
        }
    }
}

void SoftwareDevice::DrawUpright(const Bitmap& picture, const SDL_Vertex* corners) {
    const SDL_Vertex &top_left = corners[1], &bottom_right = corners[3];
    const float left = top_left.position.x, top = top_left.position.y;
    const int x0 = std::max(FirstCenter(left), 0), x1 = std::min(FirstCenter(bottom_right.position.x), canvas_.width);
    const int y0 = std::max(FirstCenter(top), 0), y1 = std::min(FirstCenter(bottom_right.position.y), canvas_.height);
    const int count = x1 - x0;
    if (count <= 0 || y1 <= y0) return;

    const float tall = bottom_right.position.y - top;
    const float w = float(picture.width), h = float(picture.height);
    const float du = (bottom_right.tex_coord.x - top_left.tex_coord.x) * w / (bottom_right.position.x - left);
    const float dv = (bottom_right.tex_coord.y - top_left.tex_coord.y) * h / tall;
    const float u = top_left.tex_coord.x * w + (float(x0) + 0.5f - left) * du;

    constexpr float kNear = 1.0f / 64;
    const bool one_column = std::abs(du) * float(count) < kNear;
    const float column = u - 0.5f;
    const bool own_size = std::abs(du - 1) * float(count) < kNear && std::abs(column - std::round(column)) < kNear;
    const SDL_Color first = top_left.color, last = bottom_right.color;
    const bool plain = SameColor(first, last);
    uint32_t tint = Pack(first);

    for (int y = y0; y < y1; ++y) {
        const float down = float(y) + 0.5f - top, v = top_left.tex_coord.y * h + down * dv;
        if (!plain) tint = Mixed(first, last, down / tall);
        uint32_t* target = canvas_.Row(y) + x0;
        if (one_column && tint >> 24) {
            FillRow(target, count, Tinted(Sample(picture, u, v), tint));
            continue;
        }
        const float row = v - 0.5f;
        if (own_size && std::abs(row - std::round(row)) < kNear) {
            BlendRow(target, picture.Row(int(std::round(row))) + int(std::round(column)), count, tint);
            continue;
        }
        Sampler(picture, u, v, du, 0).Row(count, row_.data());
        BlendRow(target, row_.data(), count, tint);
    }
}

void SoftwareDevice::DrawTriangle(const Bitmap& picture, const SDL_Vertex& a, const SDL_Vertex& b,
                                  const SDL_Vertex& c) {
    const float abx = b.position.x - a.position.x, aby = b.position.y - a.position.y;
    const float acx = c.position.x - a.position.x, acy = c.position.y - a.position.y;
    const float area = abx * acy - aby * acx;
    if (std::abs(area) < 1e-6f) return;

    // How a value given at the corners changes from pixel to pixel.
    struct Slope {
        float at, dx, dy;
        float operator()(float x, float y) const { return at + x * dx + y * dy; }
    };
    const auto slope = [&](float at_a, float at_b, float at_c) -> Slope {
        const float ab = at_b - at_a, ac = at_c - at_a;
        const float dx = (ab * acy - ac * aby) / area, dy = (ac * abx - ab * acx) / area;
        return {at_a - a.position.x * dx - a.position.y * dy, dx, dy};
    };
    const float w = float(picture.width), h = float(picture.height);
    const Slope u = slope(a.tex_coord.x * w, b.tex_coord.x * w, c.tex_coord.x * w);
    const Slope v = slope(a.tex_coord.y * h, b.tex_coord.y * h, c.tex_coord.y * h);
    const bool plain = SameColor(a.color, b.color) && SameColor(a.color, c.color);
    const Slope red = slope(a.color.r, b.color.r, c.color.r), green = slope(a.color.g, b.color.g, c.color.g);
    const Slope blue = slope(a.color.b, b.color.b, c.color.b), alpha = slope(a.color.a, b.color.a, c.color.a);

    const auto [top, bottom] = std::minmax({a.position.y, b.position.y, c.position.y});
    const int y1 = std::min(FirstCenter(bottom), canvas_.height);
    for (int y = std::max(FirstCenter(top), 0); y < y1; ++y) {
        const float middle = float(y) + 0.5f;
        float left = 1e9f, right = -1e9f;
        const auto cross = [&](SDL_FPoint from, SDL_FPoint to) {
            if (from.y > to.y) std::swap(from, to);  // a shared edge gives both neighbours the same points
            if (middle < from.y || middle >= to.y) return;
            const float x = from.x + (to.x - from.x) * ((middle - from.y) / (to.y - from.y));
            left = std::min(left, x);
            right = std::max(right, x);
        };
        cross(a.position, b.position);
        cross(b.position, c.position);
        cross(c.position, a.position);
        const int x0 = std::max(FirstCenter(left), 0), x1 = std::min(FirstCenter(right), canvas_.width);
        if (x1 <= x0) continue;

        const float first = float(x0) + 0.5f;
        Sampler(picture, u(first, middle), v(first, middle), u.dx, v.dx).Row(x1 - x0, row_.data());
        for (int x = x0; x < x1 && !plain; ++x) {
            const float center = float(x) + 0.5f;
            const auto part = [&](const Slope& s) {
                return uint8_t(std::clamp(s(center, middle), 0.0f, 255.0f) + 0.5f);
            };
            tints_[size_t(x - x0)] = Pack({part(red), part(green), part(blue), part(alpha)});
        }
        BlendRow(canvas_.Row(y) + x0, row_.data(), x1 - x0, Pack(a.color), plain ? nullptr : tints_.data());
    }
}

std::unique_ptr<PixelDevice> MakeSoftwareDevice(int width, int height) {
    return std::make_unique<SoftwareDevice>(width, height);
}

}  // namespace engine
