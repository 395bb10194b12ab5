#pragma once
// Like src/precompiled.h, but for the tests.

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "precompiled.h"
