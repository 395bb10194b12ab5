// Uses the gallery as a player does: it is loaded from its files, and taps take the same way as those of the mouse.

#include "app/gallery.h"
#include "allocations.h"

#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/ui/event_system.h"
#include "engine/ui/finger.h"
#include "engine/view/view.h"

using namespace engine;

namespace {

class GalleryTest : public EngineTest {
protected:
    // The package must be open before the scene is loaded from it. Loading is asynchronous, so the
    // loop has to run until it is done. A warning or an error in the log counts as a failure even
    // if the scene appears.
    void SetUp() override {
        EngineTest::SetUp();
        ASSERT_TRUE(OpenPackage(ASSETS_FOLDER));
        SetScreen({1080, 1920}, 400);
        EventSystem::Make();
        const Async<Scene*> scene = Scene::Load("gallery");
        ASSERT_TRUE(Loop::RunUntil([&] { return scene.IsDone(); }));
        EXPECT_EQ(log.Count(LogLevel::Warning) + log.Count(LogLevel::Error), 0);
    }
    LogCapture log;
};

}  // namespace

TEST_F(GalleryTest, PopupListAndStageReactToTaps) {
    EXPECT_EQ(Object::Find("Notice"), nullptr);
    // The condition itself taps, and is tried again until a tap is taken or the limit of 60 is
    // reached.
    ASSERT_TRUE(Loop::RunUntil([] { return Finger::Tap("Open"); }, 60));
    EXPECT_TRUE(Loop::RunUntil([] { return Finger::CanTap(Object::Find("Confirm")); }, 60));
    EXPECT_FALSE(Finger::Tap("Quiet")) << "the popup must cover the button";
    Finger::Tap("Confirm");
    EXPECT_TRUE(Loop::RunUntil([] { return !Object::Find("Notice"); }, 60));

    Finger::Tap("List page");
    ASSERT_TRUE(Loop::RunUntil([] { return Object::Find("Row 2"); }, 60));
    EXPECT_EQ(Object::Find("Row 100"), nullptr) << "rows are only created when they become visible";
    Loop::RunFrames(60);
    const Text* count = Object::Find("Purse")->Child("Label")->Get<Text>();
    // The tap goes to the button inside this row, since a search by the name "Action" alone could
    // find that of another row.
    Finger::Tap(Object::Find("Row 2")->Child("Action"));
    EXPECT_TRUE(Loop::RunUntil([&] { return count->Content() == "12"; }, 120)) << "coins: " << count->Content();

    // The animation of the attack decides when the blow lands.
    Finger::Tap("Stage page");
    ASSERT_TRUE(Loop::RunUntil([] { return Finger::Tap("Fox"); }, 60));
    const Text* blow = Object::Find("Blow")->Get<Text>();
    EXPECT_TRUE(Loop::RunUntil([&] { return !blow->Content().empty(); }, 60));
}

TEST_F(GalleryTest, PictureShowsButtonAndBackground) {
    Loop::RunFrames(60);
    const Bitmap picture = View::Picture();
    const RectTransform* button = RectTransform::Of(Object::Find("Open"));
    const Rect area = button->Area();
    // Screen points count y from the bottom and the picture counts its rows from the top, hence
    // 1920 minus y below. A point at y = 1500 is in row 420.
    const Vec2 edge = button->ScreenPoint({area.Center().x, area.Top() - 12});  // above the label of the button
    EXPECT_GT(picture.At(int(edge.x), 1920 - int(edge.y)).r, 0.8f) << "the button must be golden";
    // Row 1900 of 1920 is near the bottom, at the left edge.
    EXPECT_LT(picture.At(10, 1900).r, 0.2f) << "the background must be dark";
}

TEST_F(GalleryTest, AnIdleFrameAllocatesNothing) {
    // The first 100 frames let one-time work, such as filling buffers, finish. The counter is
    // reset only afterwards, so it covers just the second 100 frames, and only those allocations
    // made on this thread.
    Loop::RunFrames(100);
    allocations = 0;
    Loop::RunFrames(100);
    EXPECT_EQ(allocations, 0);
}
