#pragma once
// Starts the game, and starts it afresh: the one component of the boot scene.

#include "engine/data/enums.h"

namespace game {

// How much memory the device has. It decides which screens keep their content.
DESCRIBED_ENUM(DeviceMemoryLevel, Invalid = -1, VeryLow, Low, Medium, High, VeryHigh)

class Kernel {
public:
    static DeviceMemoryLevel MemoryLevel() { return memory_level_; }
    static void SetMemoryLevel(DeviceMemoryLevel level) { memory_level_ = level; }

private:
    static inline DeviceMemoryLevel memory_level_ = DeviceMemoryLevel::Medium;
};

}  // namespace game
