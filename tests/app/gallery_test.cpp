// The gallery as a player uses it: from its files, through the same door as the mouse.

#include "app/gallery.h"

#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/files.h"
#include "engine/ui/event_system.h"
#include "engine/ui/finger.h"

using namespace engine;

TEST(Gallery, EverythingInItWorks) {
    Loop::Restart();
    ASSERT_TRUE(OpenPackage(ASSETS_FOLDER));
    EventSystem::Make();
    LogCapture log;
    const Async<Scene*> scene = Scene::Load("gallery");
    ASSERT_TRUE(Loop::RunUntil([&] { return scene.IsDone(); }));
    EXPECT_EQ(log.Count(LogLevel::Warning) + log.Count(LogLevel::Error), 0);
    EXPECT_NE(Object::Find("Row 100"), nullptr);

    // A blow lands because the animation says so.
    const Text* blow = Object::Find("Blow")->Get<Text>();
    Finger::Tap("Fox");
    EXPECT_TRUE(Loop::RunUntil([&] { return !blow->Content().empty(); }, 60));

    const Text* count = Object::Find("Count")->Get<Text>();
    Finger::Tap(Object::Find("Row 2")->Child("Action"));
    EXPECT_TRUE(Loop::RunUntil([&] { return count->Content() == "12"; }, 120)) << "coins: " << count->Content();

    EXPECT_EQ(Object::Find("Popup"), nullptr);
    Finger::Tap("Open");
    EXPECT_TRUE(Loop::RunUntil([] { return Finger::CanTap(Object::Find("Confirm")); }, 60));
    EXPECT_FALSE(Finger::Tap("Fox")) << "the pop-up covers it";
    Finger::Tap("Confirm");
    EXPECT_TRUE(Loop::RunUntil([] { return !Object::Find("Popup"); }, 60));
    Loop::Restart();
}
