#pragma once
// The wheel over the scene: lists and pages take it themselves (IScrollHandler), this is for what lies below them all.

#include "engine/core/event.h"

namespace engine {

Event<float>& WheelOverScene();  // its steps; above 0 away from the player

}  // namespace engine
