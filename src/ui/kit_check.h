#pragma once
// For the asset check: the line for an object that brings a look of its own, where the kit of the screens has one. See
// assets/templates/ui/README.md.

#include <string>

#include "engine/core/object.h"

namespace game {

std::string FindOwnLook(const engine::Object& object);

}  // namespace game
