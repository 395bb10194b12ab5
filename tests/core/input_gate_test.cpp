/*
 * Checks the gate that decides which objects may receive input. LimitInput sets the permitted
 * names and an optional `hurry` callback, PermitInput and PermitDrag consult them, and AllowInput
 * ends the limit. The limit is shared state of the one gate instance, so within a test each call
 * builds on those before it.
 */
#include "core/input_gate.h"

#include "engine/ui/button.h"
#include "engine/ui/ui_test.h"

using namespace game;

using Objects = std::vector<engine::Object*>;

class InputGateTest : public UiTest {
protected:
    void SetUp() override {
        UiTest::SetUp();
        events->GetObject()->Add<InputModule>();
        // Creates the gate, since without an instance nothing is permitted, as the last test
        // shows.
        EventSystemSingleton::Instance();
    }
    static bool Permits(std::string_view name) { return EventSystemSingleton::PermitInput(name); }
};

TEST_F(InputGateTest, LimitAllowsNamedObjectsAndThoseThatAreAlwaysAllowed) {
    EXPECT_TRUE(Permits("Shop"));
    EventSystemSingleton::LimitInput({"Battle"});
    EXPECT_TRUE(Permits("Battle"));
    EXPECT_FALSE(Permits("battle"));
    EXPECT_FALSE(Permits("Shop"));
    // This name and the empty one pass although the limit doesn't list them.
    EXPECT_TRUE(Permits("SystemMessageOK"));
    EXPECT_TRUE(Permits(""));
    EXPECT_FALSE(EventSystemSingleton::PermitDrag());
    // An empty list isn't the absence of a limit: it replaces the former names, so Battle is
    // refused as well.
    EventSystemSingleton::LimitInput({});
    EXPECT_FALSE(Permits("Battle"));
    EventSystemSingleton::AllowInput();
    EXPECT_TRUE(Permits("Shop"));
    EXPECT_TRUE(EventSystemSingleton::PermitDrag());
}

TEST_F(InputGateTest, TapOutsideTheLimitCallsHurry) {
    int hurried = 0;
    EventSystemSingleton::LimitInput({"Battle"}, [&] { ++hurried; });  // a callback that doesn't end the limit
    EXPECT_TRUE(Permits("Battle"));
    EXPECT_EQ(hurried, 0) << "the tap was allowed, so nothing had to hurry";
    EXPECT_FALSE(Permits("Shop"));
    EXPECT_EQ(hurried, 1);

    // The refused tap calls `hurry`, which ends the limit here, and the name is then judged again.
    // That is why the same tap still passes.
    EventSystemSingleton::LimitInput({}, &EventSystemSingleton::AllowInput);
    EXPECT_TRUE(Permits("Shop")) << "a tap that ends the limit counts";
    EventSystemSingleton::LimitInput({}, &EventSystemSingleton::AllowInput);
    // Asking about a drag calls `hurry` too, so the limit has ended before the answer is given.
    EXPECT_TRUE(EventSystemSingleton::PermitDrag());
    // A new limit without a callback also drops the callback of the previous one.
    EventSystemSingleton::LimitInput({});
    EXPECT_FALSE(Permits("Shop")) << "without `hurry` a tap can't end the limit";
}

TEST_F(InputGateTest, OnePermittedObjectOfSeveralIsEnough) {
    engine::Object* shop = Panel("Shop", canvas);
    engine::Object* battle = Panel("Battle", canvas);
    EventSystemSingleton::LimitInput({"Battle"});
    EXPECT_TRUE(EventSystemSingleton::PermitInput(Objects{shop, battle}));
    // A null entry is tolerated but doesn't count as permitted, whereas the empty list below
    // passes.
    EXPECT_FALSE(EventSystemSingleton::PermitInput(Objects{shop, nullptr}));
    EXPECT_TRUE(EventSystemSingleton::PermitInput(Objects()));
}

TEST_F(InputGateTest, WhileTheEventSystemIsOffNothingIsPermitted) {
    events->SetEnabled(false);
    // InputBlocker passes once the event system is on, but a switched-off event system comes
    // before any name.
    EXPECT_FALSE(Permits("InputBlocker"));
    EXPECT_FALSE(Permits(""));
    EXPECT_FALSE(EventSystemSingleton::PermitInput(Objects()));
    events->SetEnabled(true);
    EXPECT_TRUE(Permits("InputBlocker"));
}

TEST_F(InputGateTest, ButtonIsTappedOnlyIfPermittedFromPressToRelease) {
    int taps = 0;
    auto* button = Panel("Shop", canvas)->Add<engine::Button>();
    button->Clicked.Add(button, [&] { ++taps; });
    const engine::Vec2 middle{540, 960};
    // Runs `meanwhile` between press and release, then returns the number of taps and sets it back
    // to 0 for the next case.
    const auto tap = [&](auto meanwhile) {
        engine::Loop::Step();
        events->Press(middle);
        meanwhile();
        events->Release(middle);
        return std::exchange(taps, 0);
    };
    EXPECT_EQ(tap([] {}), 1);
    // The press is permitted but the release isn't. The limit stays in force afterwards, so in the
    // next case the press is refused, and lifting the limit before the release comes too late.
    EXPECT_EQ(tap([] { EventSystemSingleton::LimitInput({}); }), 0);
    EXPECT_EQ(tap([] { EventSystemSingleton::AllowInput(); }), 0);
    EXPECT_EQ(tap([] {}), 1);
}

TEST_F(InputGateTest, WithoutTheGateNothingIsPermitted) {
    EventSystemSingleton::Instance()->ClearInstance();
    // Setting a limit must not create the gate again, and without it even the names that otherwise
    // pass are refused.
    EventSystemSingleton::LimitInput({});
    EXPECT_TRUE(EventSystemSingleton::IsNull());
    EXPECT_FALSE(Permits("InputBlocker"));
    EXPECT_FALSE(EventSystemSingleton::PermitDrag());
}
