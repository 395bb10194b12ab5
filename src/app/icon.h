#pragma once
// The icon of the game in the window and in the task bar: a creature in front of the lake at dusk.

#include "engine/draw/paint_queue.h"

struct SDL_Window;

namespace app {

engine::PaintQueue::Job PaintIcon();  // on another thread: the first frame doesn't wait for it
void SetIcon(SDL_Window* window, const engine::Bitmap& icon);

}  // namespace app
