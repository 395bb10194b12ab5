#pragma once
// How much memory the device has. It decides which screens keep their content, and how much is loaded ahead.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(DeviceMemoryLevel, Invalid = -1, VeryLow, Low, Medium, High, VeryHigh)

}  // namespace game
