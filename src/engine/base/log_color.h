#pragma once
// Colours of the log: in a terminal, the name of each channel is written in its own colour.

#include <string_view>

#include "engine/base/math.h"

namespace engine {

void SetLogColor(std::string_view channel, Color color);

}  // namespace engine
