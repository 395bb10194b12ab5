#pragma once
// Marks the body of an operation whose turn has not come. It stands first there and names what is missing: that is
// logged once when the operation is reached, and then the least honest behaviour follows.

#include <atomic>
#include <string>

#include "engine/base/log.h"

#define NOT_BUILT(what)                                                                                    \
    do {                                                                                                   \
        static std::atomic_flag told;                                                                      \
        if (!told.test_and_set())                                                                          \
            ::engine::Log(::engine::LogLevel::Warning, "NotBuilt", std::string(__func__) + ": " + (what)); \
    } while (false)
