// Puts pictures of the game's screens side by side, small enough for a page: OUT.jpg ONE.png TWO.png...

#include <SDL_image.h>

#include <algorithm>
#include <cstdio>

#include "engine/draw/bitmap.h"

// Scales the pictures to one size and sets them in a row on a plain ground, then writes that row
// as a JPEG. A picture that can't be loaded ends the run with 1 before anything is written; too
// few arguments give 2.
int main(int count, char** words) {
    constexpr int kWidth = 340, kHeight = 604, kGap = 12, kQuality = 84;
    constexpr uint32_t kGround = 0xff0d1530;
    if (count < 3) {
        const bool asks_for_help = count == 2 && words[1] == std::string_view("--help");
        std::fputs(
            "Puts pictures of the game's screens side by side, small enough for a page:\n"
            "build/side_by_side OUT.jpg ONE.png TWO.png...\n",
            asks_for_help ? stdout : stderr);
        return asks_for_help ? 0 : 2;
    }
    const int pictures = count - 2;
    // Each picture brings the gap on its left along, and one more closes the row: two pictures
    // need 2 * 352 + 12 = 716 by 628 pixels.
    engine::Bitmap sheet(pictures * (kWidth + kGap) + kGap, kHeight + 2 * kGap);
    sheet.pixels.assign(sheet.pixels.size(), kGround);
    for (int i = 0; i < pictures; ++i) {
        const engine::Bitmap whole = engine::LoadPicture(words[2 + i]);
        if (!whole) return 1;
        const engine::Bitmap picture = engine::Resized(whole, kWidth, kHeight);
        for (int y = 0; y < kHeight; ++y)
            std::copy_n(picture.Row(y), kWidth, sheet.Row(kGap + y) + kGap + i * (kWidth + kGap));
    }
    // The surface borrows the pixels of `sheet` without copying them, so `sheet` has to outlive
    // it.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(sheet.pixels.data(), sheet.width, sheet.height, 32,
                                                              sheet.width * 4, SDL_PIXELFORMAT_XRGB8888);
    const bool saved = surface && IMG_SaveJPG(surface, words[1], kQuality) == 0;
    if (!saved) std::fprintf(stderr, "%s can't be written: %s\n", words[1], SDL_GetError());
    SDL_FreeSurface(surface);
    return saved ? 0 : 1;
}
