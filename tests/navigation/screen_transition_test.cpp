/*
 * Copies of the curtain are run through their intro and outro, to check when the game takes input
 * and which picture is shown. The intro closes the curtain and blocks input, and the outro opens
 * it and gives input back. Both are tasks whose handles turn false when they end, so the tests
 * wait on the handles. The global event system shows whether input is blocked.
 */
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "engine/scene/template.h"
#include "navigation/transition_mask_controller.h"
#include "state_test.h"

namespace {

class ScreenTransitionTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    }
    static bool TakesInput() { return EventSystemSingleton::Instance()->GlobalEventSystem->Enabled(); }
};

}  // namespace

TEST_F(ScreenTransitionTest, InputIsBlockedWhileTheCurtainIsClosed) {
    engine::Ref<Object> curtain = engine::Copy(engine::Template::Load("screen_transition"));
    auto* transition = ScreenTransition::Instance();
    ASSERT_EQ(transition, curtain->Get<ScreenTransition>());
    engine::TaskHandle intro = transition->Start(transition->StartIntro());
    EXPECT_FALSE(TakesInput());
    EXPECT_FALSE(transition->Start(transition->StartIntro()));  // the intro doesn't start twice
    engine::Clock::SetScale(0);                                 // the curtain also closes in a paused game
    ASSERT_TRUE(RunUntil([&] { return !intro; }, 60));
    EXPECT_TRUE(transition->IsTransitionActive());
    // A mask scale of 0 means that no hole is left in the curtain.
    EXPECT_EQ(curtain->Get<TransitionMaskController>()->MaskScale(), 0);

    engine::TaskHandle outro = transition->Start(transition->StartOutro());
    ASSERT_TRUE(RunUntil([&] { return !outro; }, 60));
    EXPECT_FALSE(transition->IsTransitionActive());
    EXPECT_TRUE(TakesInput());
}

TEST_F(ScreenTransitionTest, CurtainClosesCompletelyBeforeItOpens) {
    engine::Copy(engine::Template::Load("screen_transition"));
    auto* transition = ScreenTransition::Instance();
    const engine::TaskHandle intro = transition->Start(transition->StartIntro());
    // One frame lets the intro begin but not finish, so the outro is asked for while the curtain
    // is still closing. It has to wait its turn.
    Step();
    const engine::TaskHandle outro = transition->Start(transition->StartOutro());
    ASSERT_TRUE(RunUntil([&] { return !intro; }, 60));
    EXPECT_TRUE(transition->IsTransitionActive());
    ASSERT_TRUE(RunUntil([&] { return !outro; }, 60));
    EXPECT_TRUE(TakesInput());
}

TEST_F(ScreenTransitionTest, CurtainShowsAnEggUntilThePlayerHasACreature) {
    Object* curtain = engine::Copy(engine::Template::Load("screen_transition"));
    // Each call runs a whole closing and opening, so the picture is chosen again from the data of
    // that moment.
    const auto shown = [&] {
        auto* transition = curtain->Get<ScreenTransition>();
        transition->Start(transition->StartIntro());
        RunUntil([&] { return !transition->Intro(); });
        transition->Start(transition->StartOutro());
        RunUntil([&] { return !transition->IsTransitionActive(); });
        return curtain->Child("Picture/Creature")->ActiveSelf() ? "creature" : "egg";
    };
    DataLayer::Instance()->UserGameData = std::make_shared<UserData>();
    DataLayer::Instance()->UserGameData->starter_pid = 2;
    EXPECT_STREQ(shown(), "egg");  // the player's records aren't loaded yet
    // A starter is set already, but it counts only once this flag says that the records are
    // loaded.
    DataLayer::UserDataInitialised = true;
    EXPECT_STREQ(shown(), "creature");
    DataLayer::Instance()->UserGameData->starter_pid = -1;
    EXPECT_STREQ(shown(), "egg");
}

TEST_F(ScreenTransitionTest, DestroyedCurtainReleasesWaitingTasksAndInput) {
    ScreenTransition* transition = ScreenTransition::Instance();
    struct Host : engine::Component {};
    Host* host = Object::Create("Host")->Add<Host>();
    // The task runs on another object, so it doesn't end merely because its own host is destroyed.
    // The curtain must release it.
    engine::TaskHandle waiting = host->Start(transition->StartIntro());
    EXPECT_FALSE(TakesInput());
    transition->GetObject()->Destroy();
    engine::Loop::RunFrames(2);
    EXPECT_FALSE(waiting);
    EXPECT_TRUE(TakesInput());
}
