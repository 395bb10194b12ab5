/*
 * Plays animation clips, written as JSON in the tests, on a small scene and checks which methods
 * they call and how they change objects. A test usually passes its clips to Use, which stores them
 * under the name "test" and gives them to a new Animator; then Banner::Show plays "show", or the
 * test starts a state itself. The called methods append to the shared list `heard`, so its order
 * is the order of the calls. The tests move time on themselves, by frames or by steps of a given
 * length.
 */
#include "engine/anim/animator.h"

#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/files.h"

using namespace engine;

namespace {

std::vector<std::string> heard;  // the calls of the clips, and what the tests add

// A screen that waits for the calls of its animation.
class Banner : public Component {
public:
    Ref<Animator> animator;
    // Set by Show and cleared by OnShown alone: if that call got lost, the screen would wait
    // forever.
    bool showing = false;

    void Show() {
        showing = true;
        Play(animator, "show", this);
    }
    void OnHalf() { heard.push_back("half"); }
    void OnShown() {
        heard.push_back("shown");
        showing = false;
    }
    void Say(std::string text) { heard.push_back(text); }
    void HideSelf() { GetObject()->SetActive(false); }
    void DestroySelf() { GetObject()->Destroy(); }
    void Again() { Get<Animator>()->Play("show"); }

    static inline const Expects<Banner> expects{{"show", {"OnHalf", "OnShown"}}};
    DESCRIBE(Banner, method(OnHalf, OnShown, Say, HideSelf, DestroySelf, Again))
};

class Curtain : public Component {
public:
    void OnFallen() { heard.push_back("fallen"); }
    static inline const Expects<Curtain> expects{{"fall", {"OnFallen"}}};
    DESCRIBE(Curtain, method(OnFallen))
};

class Label : public Component {
public:
    float size = 20;
    int lines = 1;
    Color color{1, 1, 1, 0.8f};
    std::string text;
    DESCRIBE(Label, fields(size, lines, color, text))
};

// Notes each state that is entered or left. On exit, StateName still gives the state being left,
// so a change from Idle to show is heard as "-Idle", "+show".
class Witness : public StateHook {
public:
    void OnStateEnter(Animator& animator) override { heard.push_back("+" + animator.StateName()); }
    void OnStateExit(Animator& animator) override { heard.push_back("-" + animator.StateName()); }
    DESCRIBE(Witness, base(StateHook))
};

REGISTER(Banner, Curtain, Label, Witness)

class AnimatorTest : public EngineTest {
protected:
    // Some tests call this again for each of their cases, to get a new object and an empty list.
    // It also takes back the hurry that a test has set.
    void SetUp() override {
        EngineTest::SetUp();
        heard.clear();
        Animated::SetHurry(Animated::Hurry::Nothing);
        object = Object::Create("Panel");
        banner = object->Add<Banner>();
    }
    // Adds another Animator with each call, so call it once per object. The clips must be defined
    // before SetClips asks for them by name. The first clip starts without a trigger.
    void Use(std::string_view clips) {
        ClipSet::Define("test", clips);
        animator = object->Add<Animator>();
        animator->SetClips("test");
        banner->animator = animator;
    }
    using Heard = std::vector<std::string>;

    Object* object;
    Banner* banner;
    // Null until Use sets it. SetUp doesn't clear it, so after a repeated SetUp it must not be
    // used before the next Use.
    Animator* animator = nullptr;
};

// The calls never come within Show, but in later frames.
TEST_F(AnimatorTest, ExpectedCallsComeInOrderEvenWithoutAnAnimation) {
    struct Case {
        const char* missing;
        std::function<void()> prepare;
    };
    // The lambdas capture `this` rather than the object, so they work on the one that SetUp has
    // just made for their case.
    const Case cases[] = {
        {"no animator", [] {}},
        {"no clips", [this] { banner->animator = object->Add<Animator>(); }},
        {"no such clip", [this] { Use(R"({"clips": {"Idle": {}}})"); }},
        {"a clip that lacks the calls", [this] { Use(R"({"clips": {"Idle": {}, "show": {"length": 0.5}}})"); }},
        {"an animator that is switched off",
         [this] { Use(R"({"clips": {"show": {}}})"), animator->SetEnabled(false); }},
        {"an animator on a hidden object",
         [this] { banner->animator = Object::CreateInactive("Hidden")->Add<Animator>(); }},
        {"everything is hidden", [this] { object->SetActive(false); }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.missing);
        SetUp();
        each.prepare();
        banner->Show();
        EXPECT_EQ(heard, Heard());
        ASSERT_TRUE(Loop::RunUntil([&] { return !banner->showing; }, 30));
        // More frames run after the screen is done, to show that no call comes a second time, for
        // example from the half-second clip that lacks them.
        Loop::RunFrames(30);
        EXPECT_EQ(heard, (Heard{"half", "shown"}));
    }
}

TEST_F(AnimatorTest, StandInsForMissingClipsPlayOneAfterAnother) {
    banner->Show();
    Play(nullptr, "fall", object->Add<Curtain>());
    Loop::RunFrames(30);
    EXPECT_EQ(heard, (Heard{"half", "shown", "fallen"}));
}

TEST_F(AnimatorTest, OneCallReachesAllComponentsThatExpectIt) {
    // Show is not called on this second banner. It hears the calls because it sits on the same
    // object, and both banners get one call before the next is made.
    object->Add<Banner>();
    banner->Show();
    Loop::RunFrames(30);
    EXPECT_EQ(heard, (Heard{"half", "half", "shown", "shown"}));
}

TEST_F(AnimatorTest, ALongFrameMakesAllCallsInOrderBeforeTheEnd) {
    // The events are out of order on purpose: they must come by time, at 0.2, 0.5 and, for the one
    // without a time, at the end of the clip.
    Use(R"({"clips": {"Idle": {}, "show": {"length": 1, "then": "Idle", "events": [
        "OnShown", {"at": 0.5, "call": "OnHalf"}, {"at": 0.2, "call": "Say", "with": "early"}]}}})");
    struct Waiter {
        // Takes the Async by value, so that it lives in the coroutine for as long as that waits.
        static Routine Wait(Async<void> ended) {
            co_await ended;
            heard.push_back("ended");
        }
    };
    banner->Start(Waiter::Wait(Play(animator, "show", banner)));
    Loop::Step();
    EXPECT_TRUE(animator->IsIn("show"));
    EXPECT_EQ(heard, Heard());
    // This single step jumps far past the end of the one-second clip. All three calls must still
    // come before the waiting routine resumes.
    Loop::Step(5);
    EXPECT_EQ(heard, (Heard{"early", "half", "shown", "ended"}));
    EXPECT_TRUE(animator->IsIn("Idle"));
}

TEST_F(AnimatorTest, HurriedAnimationsEndWithinAFrame) {
    Use(R"({"clips": {"Idle": {}, "show": {"length": 60, "events": [{"at": 30, "call": "OnHalf"}, "OnShown"]}}})");
    Animated::SetHurry(Animated::Hurry::Everything);
    banner->Show();
    Loop::RunFrames(2);
    EXPECT_FALSE(banner->showing);
    // With StandIns, the hurry applies to clips that are missing, so the animator is taken away
    // before the second Show.
    Animated::SetHurry(Animated::Hurry::StandIns);
    banner->animator = nullptr;
    banner->Show();
    Loop::RunFrames(2);
    EXPECT_FALSE(banner->showing);
    EXPECT_EQ(heard, (Heard{"half", "shown", "half", "shown"}));
}

TEST_F(AnimatorTest, ACalledMethodMayHideOrDestroyItsObjectOrRestartTheClip) {
    for (const std::string method : {"HideSelf", "DestroySelf", "Again"}) {
        SCOPED_TRACE(method);
        // The previous round may have destroyed the object, so each method needs a new one.
        SetUp();
        Use(R"({"clips": {"Idle": {}, "show": {"length": 0.1, "events": [{"at": 0, "call": ")" + method +
            R"("}, {"at": 0.1, "call": "Say", "with": "late"}]}}})");
        const Async<void> ended = animator->Trigger("show");
        // For "Again", getting past this line is itself a result: a clip that restarts itself at
        // its first instant must not loop forever within a frame.
        Loop::RunFrames(2);
        EXPECT_EQ(heard, Heard());
        // A clip that keeps restarting has no end to wait for, so the checks below are for the
        // hidden and the destroyed object, where "late" must not be heard.
        if (method == "Again") continue;
        EXPECT_TRUE(ended.IsDone());  // code that awaits the clip resumes
        Loop::RunFrames(10);
        EXPECT_EQ(heard, Heard());
    }
}

TEST_F(AnimatorTest, TransitionsFollowTheirConditions) {
    Use(R"({"clips": {"Idle": {}, "Pulse": {}, "Low": {}, "Gone": {}, "Flash": {"length": 0.1}},
        "transitions": [
            {"from": "Idle", "to": "Pulse", "when": ["near"]},
            {"from": "Pulse", "to": "Idle", "when": ["!near"]},
            {"to": "Low", "when": ["health < 0.2"]},
            {"from": "Low", "to": "Gone", "when": ["leave"]}]})");
    // A value that was not set counts as 0, which would meet "health < 0.2" at once and lead to
    // Low. It must be set before the first frame.
    animator->SetFloat("health", 1);
    // Runs two frames, enough for two transitions in a row.
    const auto state = [&] {
        Loop::RunFrames(2);
        return animator->StateName();
    };
    EXPECT_EQ(state(), "Idle");
    animator->SetBool("near", true);
    EXPECT_EQ(state(), "Pulse");
    animator->SetBool("near", false);
    EXPECT_EQ(state(), "Idle");
    animator->Trigger("leave");
    EXPECT_EQ(state(), "Idle");  // the trigger stays set until its transition is possible
    animator->Trigger("Flash");
    EXPECT_EQ(state(), "Flash");  // without a transition, a trigger starts the state of its name
    animator->SetFloat("health", 0.1f);
    // Low has no "from", so it can be reached from Flash. There the trigger "leave", still set
    // from before, leads on to Gone in the second frame.
    EXPECT_EQ(state(), "Gone");
    const Async<void> overtaken = animator->Play("Flash");
    animator->Play("Low");
    EXPECT_TRUE(overtaken.IsDone());
    EXPECT_EQ(state(), "Low");
    animator->Reset();
    // Asked without running a frame: Reset has put health back to 0, so the next frames could lead
    // to Low.
    EXPECT_EQ(animator->StateName(), "Idle");
    EXPECT_EQ(animator->GetFloat("health"), 0);
}

TEST_F(AnimatorTest, HooksAlsoRunForStandIns) {
    object->Add<Witness>();
    banner->animator = object->Add<Animator>();
    // Lets the animator enter Idle before Show, so that "+Idle" is heard first. It has no clips,
    // yet its states change as if "show" existed.
    Loop::Step();
    banner->Show();
    Loop::RunFrames(20);
    EXPECT_EQ(heard, (Heard{"+Idle", "-Idle", "+show", "half", "shown", "-show", "+Idle"}));
}

TEST_F(AnimatorTest, HidingTheObjectResetsItsAnimationAndDisablingTheAnimatorPausesIt) {
    Use(R"({"clips": {"Idle": {}, "show": {"length": 1, "moves": [{"move": "x", "to": 100, "for": 1, "ease": "Linear"}]}}})");
    animator->Trigger("show");
    // This frame starts the clip and doesn't count towards its time, so the next half second gives
    // exactly 50.
    Loop::Step();
    Loop::Step(0.5);
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 50);
    animator->SetEnabled(false);
    Loop::Step(0.2);
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 50);
    animator->SetEnabled(true);
    // The 0.2 seconds while the animator was off don't count: 0.5 + 0.25 gives 75.
    Loop::Step(0.25);
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 75);
    // Hiding takes effect at once, without a frame: the state is Idle again, and the move is gone
    // from the position.
    object->SetActive(false);
    EXPECT_EQ(animator->StateName(), "Idle");
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 0);
}

TEST_F(AnimatorTest, RealTimeAnimationsRunWhileTheGameIsPaused) {
    Use(R"({"clips": {"Idle": {}, "show": {"length": 0.1, "events": ["OnHalf", "OnShown"]}}})");
    Clock::SetScale(0);
    animator->Trigger("show");
    Loop::RunFrames(20);
    EXPECT_EQ(heard, Heard());
    // Switched while the clip is under way at a clock scale of 0; the clip goes on from there.
    animator->real_time = true;
    Loop::RunFrames(20);
    EXPECT_EQ(heard, (Heard{"half", "shown"}));
}

// ---- What clips change ----

TEST_F(AnimatorTest, MovesAddToValuesThatOtherCodeMayChangeMeanwhile) {
    auto* label = object->Add<Label>();
    Object* star = Object::Create("Star", object);
    object->SetLocalScale({2, 2, 1});
    // A move with just "from" ends at the object's own value, and one with just "to" begins there.
    // After half a second, x is 50, doubled by the object's scale to 100; the scale is 0.5 * 2 =
    // 1; the size is half way from 20 to 40. Text can't be blended, so it changes at its key.
    Use(R"({"clips": {"show": {"length": 1, "moves": [
        {"move": "x", "from": 100, "for": 1, "ease": "Linear"},
        {"move": "scale", "from": 0, "for": 1, "ease": "Linear"},
        {"move": "alpha", "from": 0, "for": 1, "ease": "Linear"},
        {"move": "Label.size", "to": 40, "for": 1, "ease": "Linear"},
        {"move": "Label.text", "keys": [[0, "ready"], [0.6, "go"]]},
        {"move": "active", "of": "Star", "keys": [[0, false], [0.6, true, "Step"]]}]}}})");
    EXPECT_FLOAT_EQ(object->WorldMatrix().right.x, 0);  // the clip acts even before its first frame
    Loop::Step(0.5);
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 100);  // a move is scaled with its object
    EXPECT_FLOAT_EQ(object->WorldMatrix().right.x, 1);
    EXPECT_FLOAT_EQ(object->PoseAlpha(), 0.5f) << "a clip's alpha belongs to the pose, which children inherit";
    EXPECT_FLOAT_EQ(label->size, 30);
    EXPECT_EQ(label->text, "ready");
    EXPECT_FALSE(star->ActiveSelf());
    // Other code moves the object in the middle of the clip. At the end the move adds 0, so the
    // new position must come out unchanged.
    object->SetLocalPosition({1000, 0, 0});
    Loop::Step(0.5);
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 1000);
    EXPECT_FLOAT_EQ(object->PoseAlpha(), 1);
    EXPECT_FLOAT_EQ(label->color.a, 0.8f) << "a clip's alpha must not change the label's own";
    EXPECT_EQ(label->text, "go");
    EXPECT_TRUE(star->ActiveSelf());
}

TEST_F(AnimatorTest, AnAnimatedObjectStaysInPlaceWhenItsParentChanges) {
    Use(R"({"clips": {"show": {"moves": [{"move": "x", "is": 100}]}}})");
    Loop::Step();
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 100);
    Object* parent = Object::Create("Parent");
    parent->SetLocalPosition({7, 0, 0});
    object->SetParent(parent);
    // The local position leaves out the 100 that the clip adds: 7 from the parent, -7 here and 100
    // from the clip make 100 again.
    EXPECT_FLOAT_EQ(object->LocalPosition().x, -7);
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.x, 100);
}

TEST_F(AnimatorTest, EasesMayOvershoot) {
    Use(R"({"clips": {"show": {"moves": [{"move": "y", "to": 100, "for": 1, "ease": "OutBack"}]}}})");
    float highest = 0;
    // Forty frames last longer than the one-second move, so the loop sees both the peak, about a
    // tenth beyond the goal, and the return to exactly 100.
    for (int frame = 0; frame < 40; ++frame) {
        Loop::Step();
        highest = std::max(highest, object->WorldMatrix().origin.y);
    }
    EXPECT_NEAR(highest, 110, 1);
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.y, 100);
}

TEST_F(AnimatorTest, ClipsCanUseOtherClips) {
    Use(R"({"clips": {
        "jump": {"moves": [{"move": "y", "keys": [[0, 0], [1, 10, "Linear"]]}], "events": ["OnHalf"]},
        "show": {"moves": [{"use": "jump", "at": 1, "for": 2, "by": 3}, {"use": "jump", "of": "Star"}]}}})");
    Object* star = Object::Create("Star", object);
    const Clip* clip = ClipSet::Load("test")->Find("show");
    // The first use starts at 1 and is stretched to 2 seconds, so it ends at 3. Each use also
    // brings the event of "jump", which makes two.
    EXPECT_FLOAT_EQ(clip->length, 3);
    EXPECT_EQ(clip->events.size(), 2u);
    ClipPlayback pose;
    pose.Begin(*object, clip);
    pose.Show(2, 2);
    // At time 2 the stretched jump is half done: 0.5 * 10, times 3 for "by", is 15. The star's own
    // jump ended at time 1 and holds 10; its local matrix leaves out the parent's 15.
    EXPECT_FLOAT_EQ(object->WorldMatrix().origin.y, 15);
    EXPECT_FLOAT_EQ(star->LocalMatrix().origin.y, 10);
}

TEST_F(AnimatorTest, EveryFaultOfAFileIsLogged) {
    // Must exist before Use, since faults can be reported as soon as the clips are loaded.
    LogCapture log;
    Use(R"({"clips": {"Idle": {"moves": ["no-such", {"move": "sideways"}, {"move": "x", "of": "Nobody", "form": 3}],
        "events": ["NoMethod"]}}})");
    Loop::RunFrames(15);
    for (const char* part : {"no-such", "sideways", "Nobody", "form", "NoMethod"}) EXPECT_TRUE(log.Has(part)) << part;
}

TEST_F(AnimatorTest, AllAnimationFilesLoadWithoutWarnings) {
    ASSERT_TRUE(OpenPackage(ASSETS_FOLDER));
    LogCapture log;
    for (const std::string& file : Package().List("animations"))
        EXPECT_TRUE(ClipSet::Load(file.substr(11, file.size() - 16))) << file;
    EXPECT_EQ(log.Lines().size(), 0u);
}

TEST_F(AnimatorTest, CallsThatNoClipMakesAreListed) {
    Use(R"({"clips": {"Idle": {}, "show": {"length": 1, "then": "rest", "events": ["OnHalf"]}, "rest": {}}})");
    // The calls are looked up without playing anything, so the object may be hidden. Neither
    // "show" nor the "rest" after it calls OnShown, while OnHalf is found.
    object->SetActive(false);
    const std::vector<std::string> missing = FindMissingCalls();
    ASSERT_EQ(missing.size(), 1u);
    EXPECT_NE(missing[0].find("OnShown"), std::string::npos);
}

TEST_F(AnimatorTest, TweensEndWithExactlyOne) {
    std::vector<float> steps;
    banner->Start(Tween(0.1f, Ease::OutBack, [&](float t) { steps.push_back(t); }));
    EXPECT_EQ(steps, std::vector<float>{0});
    Loop::RunFrames(10);
    // The 0 comes at once from Start, then three frames cover the 0.1 seconds. The last value must
    // be 1 itself, although OutBack overshoots on the way.
    EXPECT_EQ(steps.size(), 4u);
    EXPECT_EQ(steps.back(), 1);
}

TEST_F(AnimatorTest, AFileCanBuildOnAnotherAndAnAnimatorCanStartWithAnyClip) {
    // Must be defined before Use, whose clips build on it through "like".
    ClipSet::Define("model", R"({"skins": {"BASE": ""}, "clips": {
        "Idle": {"moves": [{"move": "x", "is": 1}]}, "show": {"length": 2}}})");
    Use(R"({"like": "model", "clips": {"show": {"moves": [{"move": "x", "is": 7}]}, "more": {"moves": ["model/Idle"]}}})");
    const std::shared_ptr<const ClipSet> clips = ClipSet::Load("test");
    // Idle and "show" come from the model and "more" is added; the file's own "show" replaces the
    // model's instead of counting twice. Idle stays in front, so the animator starts with it and x
    // is 1.
    ASSERT_EQ(clips->clips.Size(), 3u);
    EXPECT_EQ(clips->clips.At(0).first, "Idle");
    EXPECT_TRUE(clips->skins.Contains("BASE"));
    EXPECT_EQ(object->WorldMatrix().origin.x, 1);

    // Created inactive so that `first` is set before the animator starts. It then begins with
    // "show", and x = 7 proves that the file's own version is used.
    Object* other = Object::CreateInactive("Other");
    auto* second = other->Add<Animator>();
    second->first = "show";
    second->SetClips("test");
    other->SetActive(true);
    EXPECT_EQ(second->StateName(), "show");
    EXPECT_EQ(other->WorldMatrix().origin.x, 7);
}

}  // namespace
