#pragma once
// Which elements lie under a point of the screen.

#include <vector>

#include "engine/core/object.h"

namespace engine {

// Returns the elements at a point, topmost first. Masks and groups count, and so do the transparent parts of images and
// the switches that let taps through a canvas or a graphic.
std::vector<Object*> ElementsAt(Vec2 screen_point);
Object* TopElementAt(Vec2 screen_point);

}  // namespace engine
