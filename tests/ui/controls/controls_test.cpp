// Small controls, and components that fit the user interface to the screen.
#include "engine/platform/device.h"
#include "engine/ui/input.h"
#include "engine/ui/ui_test.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "ui/controls/hold_button.h"
#include "ui/controls/screen_fitting.h"
#include "ui/controls/small_controls.h"
#include "ui/controls/tag_buttons.h"

using namespace game;
namespace Loop = engine::Loop;
namespace Input = engine::Input;
using engine::Object;

namespace {

// Plays the server's part and answers each request for the time at once. The large offset keeps
// the server's time clearly apart from the device's clock.
struct TimeServer final : ListenerHandlerComponent<IMessageHandler<MTime, MsgSender::Client>> {
    engine::Routine Handle(MTime::CMsg) override {
        Dispatcher::Send(MTime::SMsg{.CurrentTime = engine::Clock::RealNow() + 6e10});
        co_return;
    }
};

class ControlsTest : public UiTest {
protected:
    engine::SubscriptionOwner owner;
};

}  // namespace

TEST_F(ControlsTest, AHeldButtonClicksFasterAndFaster) {
    // The server must exist before the clock initialises, or a request for the time would find
    // nobody to answer it.
    Object::Create("Server")->Add<TimeServer>();
    auto* clock = TimerManager::InternalManager::Instance();
    clock->Start(clock->Initialise());
    // While it is held, this button clicks after half a second, then faster and faster, up to ten times a second.
    auto* button = Panel("More", canvas, {}, {200, 200})->Add<HoldButton>();
    int clicks = 0;
    button->Clicked.Add(&owner, [&] { ++clicks; });

    // The count starts at zero for each hold and includes the frames after the release, so a
    // button that went on clicking would be noticed.
    const auto hold = [&](int frames) {
        clicks = 0;
        Input::Press({540, 960});
        Loop::RunFrames(frames);
        Input::Release({540, 960});
        Loop::RunFrames(30);
        return clicks;
    };
    // Nine frames end before the first repeat at half a second, so the single click comes from
    // lifting the finger.
    EXPECT_EQ(hold(9), 1) << "a tap must count as one click";
    EXPECT_EQ(hold(33), 3) << "clicks after 0.5 and 0.9 seconds, and when the finger is lifted";
    EXPECT_GT(hold(90), 10);
}

TEST_F(ControlsTest, ExactlyOneTagButtonIsSelected) {
    auto* group = Object::Create("Tags")->Add<TagButtonGroup>();
    for (int i = 0; i < 3; ++i) {
        auto* tag = Object::Create("Tag")->Add<TagButton>();
        tag->id = i;
        group->items.emplace_back(tag);
    }
    // Must be set before the first step, in which the group marks this button as selected.
    group->currentItem = group->items[0];
    Loop::Step();
    const auto tag = [&](size_t i) { return dynamic_cast<TagButton*>(group->items[i].Get()); };
    EXPECT_TRUE(tag(0)->isSelected);

    std::string tapped;
    // The group reports the tap, and this handler makes the switch. Tapping the selected button
    // again isn't reported at all.
    group->onClickHandler.Add(&owner, [&](int id) {
        tapped += std::to_string(id);
        group->SwitchButton(id);
    });
    tag(2)->OnClick();
    EXPECT_EQ(tapped, "2");
    EXPECT_EQ(group->currentItem, group->items[2]);
    EXPECT_FALSE(tag(0)->isSelected);
    tapped.clear();
    tag(2)->OnClick();
    EXPECT_EQ(tapped, "");
}

TEST_F(ControlsTest, TheInterfaceFitsTheSafeAreaAndTheShapeOfTheScreen) {
    engine::SetScreen({1080, 2340}, 100);
    // The safe area leaves out 117 of 2340 pixels at each end, so the anchors are 117 / 2340 =
    // 0.05 and 2223 / 2340 = 0.95.
    engine::Device().safe_area = {0, 117, 1080, 2106};
    auto* scaler = Object::Create("Safe")->Add<SafeZoneRectScaler>();
    scaler->SafeRect = Box("Zone", canvas);
    scaler->ManualStart();
    EXPECT_FLOAT_EQ(scaler->SafeRect->AnchorMin().y, 0.05f);
    EXPECT_FLOAT_EQ(scaler->SafeRect->AnchorMax().y, 0.95f);
    // The tall screen shrinks the zone to about 0.918. The much wider shape of 1600 by 1920 must
    // not enlarge it beyond 1.
    scaler->SetAspectScale(1440, 2960);
    EXPECT_NEAR(scaler->SafeRect->GetObject()->LocalScale().x, 0.918f, 0.001f);
    scaler->SetAspectScale(1600, 1920);
    EXPECT_EQ(scaler->SafeRect->GetObject()->LocalScale().x, 1);

    // The component chooses a fit as soon as it is added, here Height for 1080 by 2340. A later
    // factor of 0.75 changes it to Width.
    auto* fit = canvas->Add<CanvasScalerEx>();
    EXPECT_EQ(canvas->Get<engine::Canvas>()->ScreenFit(), engine::Canvas::Fit::Height);
    fit->SetNewScaleFactor(0.75f);
    EXPECT_EQ(canvas->Get<engine::Canvas>()->ScreenFit(), engine::Canvas::Fit::Width);
}

TEST_F(ControlsTest, ASliderReportsDrags) {
    auto* rail = Panel("Rail", canvas, {}, {600, 100})->Add<CustomSlider>();
    std::string events;
    rail->OnBeginDragEvent.Add(&owner, [&](const engine::PointerEventData&) { events += "b"; });
    rail->OnDragEvent.Add(&owner, [&](const engine::PointerEventData&) { events += "d"; });
    rail->OnEndDragEvent.Add(&owner, [&](const engine::PointerEventData&) { events += "e"; });
    // Press, move and release each get a frame of their own, so that they arrive as separate
    // events. Only the first and last event are checked, since the number of drags between them
    // doesn't matter.
    Input::Press({540, 960});
    Loop::Step();
    Input::Move({600, 960});
    Loop::Step();
    Input::Release({600, 960});
    Loop::Step();
    EXPECT_EQ(events.front(), 'b');
    EXPECT_EQ(events.back(), 'e');
}
