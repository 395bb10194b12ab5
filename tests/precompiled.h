#pragma once
// As src/precompiled.h, for the tests.

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "precompiled.h"
