#pragma once
// What is rolled once a day is the same for everybody, however often it is rolled: its seed is the date.

#include "engine/base/date.h"

namespace game {

inline int DateSeed(engine::DateTime date) {
    const auto ticks = std::uint64_t(date.Date().ticks);
    return int(std::uint32_t(ticks) ^ std::uint32_t(ticks >> 32 & 0x3fff'ffff));
}

}  // namespace game
