#pragma once
// Which elements lie under a point of the screen.

#include <vector>

#include "engine/core/object.h"

namespace engine {

// Topmost first. Masks, groups, switches of canvases and images, and holes in images are respected.
std::vector<Object*> ElementsAt(Vec2 screen_point);
Object* TopElementAt(Vec2 screen_point);

}  // namespace engine
