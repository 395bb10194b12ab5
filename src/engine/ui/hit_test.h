#pragma once
// Which elements lie under a point of the screen.

#include <vector>

#include "engine/core/object.h"

namespace engine {

// Returns the elements that a tap at a point can reach, topmost first. Of several canvases, the last of
// Canvas::InOrder() counts as the topmost, even if their cameras differ. Leaves out what a mask hides, and what lets
// taps through: a canvas, a group or a graphic with that setting, and images where they are too transparent.
std::vector<Object*> ElementsAt(Vec2 screen_point);
Object* TopElementAt(Vec2 screen_point);

}  // namespace engine
