#pragma once
// Marks the body of an operation whose turn has not come: it logs once when reached, then the least honest
// behaviour follows. `bool Shop::IsOpen() { NOT_BUILT("opening hours"); return false; }`

#include <atomic>
#include <string>

#include "engine/base/log.h"

#define NOT_BUILT(what)                                                                                    \
    do {                                                                                                   \
        static std::atomic_flag told;                                                                      \
        if (!told.test_and_set())                                                                          \
            ::engine::Log(::engine::LogLevel::Warning, "NotBuilt", std::string(__func__) + ": " + (what)); \
    } while (false)
