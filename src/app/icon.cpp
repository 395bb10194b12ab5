#include "app/icon.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "bodies/body.h"
#include "engine/draw/painting.h"

namespace app {
namespace {

using engine::Color;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;

constexpr int kSide = 128;

engine::Bitmap Picture() {
    constexpr float side = kSide;
    Painting ground(kSide, kSide);
    ground.Everywhere({Rgb(0x24357c), Rgb(0xd9795c)});
    ground.Shine({side * 0.52f, side * 0.84f}, side * 0.2f, Rgb(0xffe6a8));
    ground.Dab({side * 0.52f, side * 0.84f}, side * 0.08f, Rgb(0xfff3cf), 0.9f);
    ground.Box({0, 0, side, side * 0.26f}, {Rgb(0x3a4a94), Rgb(0x16224f)});
    if (const bodies::Recipe recipe = bodies::FindCreature("tindersnap")) {
        bodies::Body body;
        recipe(body);
        const bodies::Rect head = body.Parts()[size_t(body.Find("Head"))].area;
        const float scale = side * 0.98f / std::max(head.width, head.height);
        const Vec2 corner = Vec2{side / 2, side * 0.47f} - (head.Center() - Vec2{body.Area().x, body.Area().y}) * scale;
        ground.Put(body.PaintWhole(scale, bodies::Face::Glad), engine::Affine::Moved(corner));
    }
    const engine::Outline tile = [&](Vec2 at) {
        const Vec2 beyond{std::max(std::abs(at.x) - 0.56f, 0.0f), std::max(std::abs(at.y) - 0.56f, 0.0f)};
        return engine::Length(beyond) - 0.42f;
    };
    Painting icon(kSide, kSide);
    icon.Everywhere([&](Vec2 at) {
        const float edge = tile({at.x / side * 2 - 1, at.y / side * 2 - 1}) * side / 2;
        Color color = ground.At(int(at.x), int(at.y));
        if (edge > -side * 0.035f) color = engine::Lerp(color, Rgb(0xffc95a), engine::Clamp01(edge + side * 0.035f));
        color.a = engine::Clamp01(0.5f - edge);
        return color;
    });
    return icon.Finished();
}

}  // namespace

engine::Workshop::Order PaintIcon() {
    return engine::Workshop::Make(Picture, engine::Workshop::Haste::Later);
}

void SetIcon(SDL_Window* window, const engine::Bitmap& icon) {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, icon.width, icon.height, 32, SDL_PIXELFORMAT_ARGB8888);
    if (!surface) return;
    for (int y = 0; y < icon.height; ++y) {
        auto* row = reinterpret_cast<Uint32*>(static_cast<std::byte*>(surface->pixels) + y * surface->pitch);
        for (int x = 0; x < icon.width; ++x) {
            const Color color = icon.At(x, y);  // there it isn't multiplied by alpha
            const auto byte = [](float part) { return Uint32(std::lround(part * 255)); };
            row[x] = byte(color.a) << 24 | byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
        }
    }
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

}  // namespace app
