#pragma once
// The seed for random choices that must be the same for all players, and stay the same all day.

#include "engine/base/date.h"

namespace game {

inline int DateSeed(engine::DateTime date) {
    const auto ticks = std::uint64_t(date.Date().ticks);
    return int(std::uint32_t(ticks) ^ std::uint32_t(ticks >> 32 & 0x3fff'ffff));
}

}  // namespace game
