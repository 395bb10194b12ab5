/*
 * Paints the icon as a background job, and copies a finished bitmap into a surface that SDL takes
 * as the window's icon.
 */
#include "app/icon.h"

#include <SDL.h>

#include <cmath>

#include "bodies/icon.h"

namespace app {

engine::PaintQueue::Job PaintIcon() {
    constexpr int kPixels = 128;
    return engine::PaintQueue::Make([] { return bodies::PaintIcon(kPixels); }, engine::PaintQueue::Priority::Later);
}

void SetIcon(SDL_Window* window, const engine::Bitmap& icon) {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, icon.width, icon.height, 32, SDL_PIXELFORMAT_ARGB8888);
    if (!surface) return;
    for (int y = 0; y < icon.height; ++y) {
        // The pitch is in bytes and may exceed the width times four, so rows are found by bytes,
        // not pixels.
        auto* row = reinterpret_cast<Uint32*>(static_cast<std::byte*>(surface->pixels) + y * surface->pitch);
        for (int x = 0; x < icon.width; ++x) {
            const engine::Color color = icon.At(x, y);  // not premultiplied by alpha
            const auto byte = [](float part) { return Uint32(std::lround(part * 255)); };
            // Parts must lie within 0 and 1, or they spill into neighbouring bytes. Opaque red
            // becomes 0xFFFF0000.
            row[x] = byte(color.a) << 24 | byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
        }
    }
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

}  // namespace app
