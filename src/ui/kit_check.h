#pragma once
// For the asset check: returns a complaint if an object doesn't use the text styles or surfaces of the UI kit,
// otherwise an empty string. See assets/templates/ui/README.md.

#include <string>

#include "engine/core/object.h"

namespace game {

std::string FindOwnLook(const engine::Object& object);

}  // namespace game
