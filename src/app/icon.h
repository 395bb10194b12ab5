#pragma once
// The picture of the game in the window's corner and in the task bar: the first companion, before the lake at dusk.

#include "engine/draw/workshop.h"

struct SDL_Window;

namespace app {

engine::Workshop::Order PaintIcon();  // beside the game: the first picture doesn't wait for it
void SetIcon(SDL_Window* window, const engine::Bitmap& icon);

}  // namespace app
