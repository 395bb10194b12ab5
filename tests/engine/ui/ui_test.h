/*
 * Gives each interface test its own canvas and event system, and two ways to put boxes on the
 * canvas. SetUp runs the engine's set-up first and fixes the screen size before it makes the event
 * system and the canvas. Box makes a bare rectangle, and Panel adds the graphic that lets it take
 * taps.
 */
#pragma once
// For tests of the interface: a canvas of 1080 x 1920 units on a screen of as many pixels, and an event system.

#include "engine/core/engine_test.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout_groups.h"

class UiTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        engine::SetScreen({1080, 1920}, 100);
        events = engine::EventSystem::Make();
        canvas = engine::Object::Create("Canvas");
        canvas->Add<engine::Canvas>();
    }
    void TearDown() override {
        // The gate is static, so one that a test has set must not stay for the next.
        engine::EventSystem::SetGate({});
        EngineTest::TearDown();
    }

    static engine::RectTransform* Box(const char* name, engine::Object* parent, engine::Vec2 position = {},
                                      engine::Vec2 size = {100, 100}) {
        auto* rect = engine::Object::Create(name, parent)->Add<engine::RectTransform>();
        rect->SetAnchoredPosition(position);
        rect->SetSizeDelta(size);
        return rect;
    }
    // A box that takes taps.
    static engine::Object* Panel(const char* name, engine::Object* parent, engine::Vec2 position = {},
                                 engine::Vec2 size = {100, 100}) {
        engine::Object* object = Box(name, parent, position, size)->GetObject();
        object->Add<engine::Graphic>();
        return object;
    }

    engine::EventSystem* events = nullptr;
    engine::Object* canvas = nullptr;
};
