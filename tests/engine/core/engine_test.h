#pragma once
// Fixture that starts each test with a fresh engine, whose frames the test runs itself.

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/core/scene.h"

class EngineTest : public testing::Test {
protected:
    void SetUp() override { engine::Loop::Restart(); }
    void TearDown() override { engine::Loop::Restart(); }
};
