#pragma once
// The mouse wheel over the scene. Lists and pages take the wheel themselves (IScrollHandler); this is raised where no
// element lies under the pointer.

#include "engine/core/event.h"

namespace engine {

Event<float>& WheelOverScene();  // steps; positive: turned away from the player

}  // namespace engine
