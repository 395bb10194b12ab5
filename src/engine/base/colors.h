#pragma once
// Colours as people write them: "#rgb", "#rgba", "#rrggbb", "#rrggbbaa", or a name like "orange".

#include <optional>
#include <string_view>

#include "engine/base/math.h"

namespace engine {

std::optional<Color> ParseColor(std::string_view text);

}  // namespace engine
