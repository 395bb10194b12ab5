#pragma once
// How much memory the device has. This determines which screens stay loaded, and how much is loaded in advance.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(DeviceMemoryLevel, Invalid = -1, VeryLow, Low, Medium, High, VeryHigh)

}  // namespace game
