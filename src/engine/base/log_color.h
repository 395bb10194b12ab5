#pragma once
// Colours of the log: in a terminal, the name of a channel is written in the colour that it was given here, if any.

#include <string_view>

#include "engine/base/math.h"

namespace engine {

void SetLogColor(std::string_view channel, Color color);

}  // namespace engine
