// Paints the game's icon for desktop menus: build/paint_icon 256 FILE.png
#include <cstdio>

#include "bodies/icon.h"
#include "engine/base/text.h"

int main(int count, char** words) {
    const int pixels = count == 3 ? engine::ParseNumber<int>(words[1]).value_or(0) : 0;
    if (pixels <= 0) {
        std::fprintf(stderr, "Usage: paint_icon PIXELS FILE.png\n");
        return 2;
    }
    return engine::SavePng(bodies::PaintIcon(pixels), words[2]) ? 0 : 1;
}
