/*
 * Plays clips from small JSON definitions on a Skeleton and checks what listeners and awaiting
 * coroutines notice, and in what order. A Fighter beside the skeleton writes starts, completions
 * and clip events into one list, where "+" marks a start and "-" an end, and the tests compare
 * that list after steps of chosen length. Starts and events show up during a loop step, not within
 * the call to Set. Other tests cover skins, mirroring, turning about the middle and the default
 * model.
 */
#include "engine/anim/skeleton.h"

#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/files.h"

using namespace engine;

namespace {

class Fighter : public Component {
public:
    std::vector<std::string> heard;

    // Subscribes to the Skeleton on the same object, which therefore has to be added first, as
    // SetUp does.
    void Awake() override {
        auto* skeleton = Get<Skeleton>();
        skeleton->event.Add(this, &Fighter::OnEvent);
        skeleton->started.Add(this, [this](std::string name) { heard.push_back("+" + name); });
        skeleton->completed.Add(this, [this](std::string name) { heard.push_back("-" + name); });
    }
    void OnEvent(ClipEvent event) {
        heard.push_back(event.call + " " + event.text + " " + std::to_string(event.number));
    }
    Routine Act(std::string animation) {
        co_await Get<Skeleton>()->Set(animation);
        heard.push_back("done");
    }
};

// The skeleton can't know this type, which exists just in this test, so a skin can reach the
// sprite only through the described fields.
class Picture : public Component {
public:
    Color color;
    std::string sprite;
    DESCRIBE(Picture, fields(color, sprite))
};
REGISTER(Picture)

class SkeletonTest : public EngineTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(OpenPackage(ASSETS_FOLDER));
        EngineTest::SetUp();
        Animated::SetHurry(Animated::Hurry::Nothing);
        // Attack has one event halfway and one exactly at its end; the last one has no number and
        // is logged with 0. The blends of 0.2 seconds limit how long a replaced clip can still
        // raise events.
        ClipSet::Define("fighter", R"({
            "skins": {"BASE": "", "SKIN1": "emoji:x"},
            "clips": {
                "idle": {"length": 1, "loop": true},
                "attack": {"length": 1, "blend": 0.2, "events": [
                    {"at": 0.5, "call": "hit", "text": "attack", "int": 2}, {"at": 1, "call": "hit", "text": "last"}]},
                "hit": {"length": 0.5, "blend": 0.2}}})");
        skeleton = Object::Create("Fighter")->Add<Skeleton>();
        skeleton->SetClips("fighter");
        fighter = skeleton->GetObject()->Add<Fighter>();
        picture = skeleton->GetObject()->Add<Picture>();
        Loop::Step();
        // Drops the entries from the start of idle, which plays without being asked.
        fighter->heard.clear();
    }
    using Heard = std::vector<std::string>;
    Skeleton* skeleton;
    Fighter* fighter;
    Picture* picture;
};

TEST_F(SkeletonTest, AwaitingCodeResumesAfterTheLastEvent) {
    fighter->Start(fighter->Act("attack"));
    skeleton->Queue("idle", true);
    EXPECT_EQ(skeleton->Playing(), "attack");
    EXPECT_EQ(fighter->heard, Heard());
    Loop::Step();
    Loop::Step(1);
    // One long step passes both events and the end. They must still come in clip order, and the
    // coroutine resumes after the next clip has started.
    EXPECT_EQ(fighter->heard, (Heard{"+attack", "hit attack 2", "hit last 0", "-attack", "+idle", "done"}));
    EXPECT_EQ(skeleton->Playing(), "idle");
}

TEST_F(SkeletonTest, AReplacedAnimationStillRaisesEventsDuringTheBlend) {
    fighter->Start(fighter->Act("attack"));
    Loop::Step();
    Loop::Step(0.45);
    // The attack is replaced at about 0.45, and its hit at 0.5 falls within the blend. The five
    // entries at the end are +attack, done, +hit, the hit event and -hit, so a replaced clip
    // doesn't report its completion.
    skeleton->Set("hit");
    EXPECT_EQ(fighter->heard, Heard{"+attack"});
    Loop::Step(0.1);  // Set was called between two frames, so the awaiting code only resumes now
    EXPECT_EQ(fighter->heard, (Heard{"+attack", "done", "+hit"}));
    Loop::Step(0.1);
    EXPECT_EQ(fighter->heard.back(), "hit attack 2");
    Loop::RunFrames(60);
    EXPECT_EQ(fighter->heard.size(), 5u);  // "hit last" is missing: the blend ended before it
    EXPECT_EQ(fighter->heard.back(), "-hit");
}

TEST_F(SkeletonTest, SkippedEventsArentRaised) {
    fighter->Start(fighter->Act("attack"));
    Loop::Step();
    skeleton->SkipPast("attack");
    // The skip moves the clip on to the event at 0.5, so 0.45 and then 0.05 more seconds reach the
    // end at 1.
    Loop::Step(0.45);
    EXPECT_EQ(fighter->heard, Heard{"+attack"});
    skeleton->SkipPast("attack");  // no effect: the event was already skipped
    Loop::Step(0.05);
    EXPECT_EQ(fighter->heard, (Heard{"+attack", "hit last 0", "-attack", "done"}));
}

TEST_F(SkeletonTest, AwaitingAnAnimationAlwaysEnds) {
    EXPECT_TRUE(skeleton->Set("no such animation").IsDone());
    EXPECT_EQ(skeleton->Playing(), "idle");
    const Async<void> cleared = skeleton->Set("attack"), queued = skeleton->Queue("hit");
    skeleton->Clear();
    EXPECT_TRUE(cleared.IsDone() && queued.IsDone());
    EXPECT_EQ(skeleton->Playing(), "");
    const Async<void> hidden = skeleton->Set("attack");
    skeleton->GetObject()->SetActive(false);
    // Hiding the object ends the wait within the call, and a clip set on a hidden object ends at
    // once, so awaiting code can't get stuck.
    EXPECT_TRUE(hidden.IsDone() && skeleton->Set("attack").IsDone());
    skeleton->GetObject()->SetActive(true);
    const Async<void> destroyed = skeleton->Set("attack");
    skeleton->GetObject()->Destroy();
    Loop::Step();
    EXPECT_TRUE(destroyed.IsDone());
}

TEST_F(SkeletonTest, RenamingAnEventAffectsOnlyOneSkeleton) {
    auto* other = Object::Create("Other")->Add<Skeleton>();
    other->SetClips("fighter");
    skeleton->RenameEvent("hit", "fx_bite");
    EXPECT_EQ(skeleton->EventNames(), Heard{"fx_bite"});
    EXPECT_EQ(other->EventNames(), Heard{"hit"});
    skeleton->Set("attack");
    Loop::Step();
    Loop::Step(0.6);
    EXPECT_EQ(fighter->heard.back(), "fx_bite attack 2");
}

TEST_F(SkeletonTest, SkinsSetTheSprite) {
    EXPECT_FALSE(skeleton->SetSkin("SKIN7"));
    EXPECT_TRUE(skeleton->SetSkin("SKIN1"));
    EXPECT_EQ(picture->sprite, "emoji:x");
    EXPECT_TRUE(skeleton->SetSkin(0));
    EXPECT_EQ(picture->sprite, "emoji:x");  // the base skin has no sprite, and keeps the current one
}

TEST_F(SkeletonTest, MirroringReversesMovesButKeepsTheFeetInPlace) {
    ClipSet::Define("mover", R"({"clips": {"idle": {"loop": true, "length": 1, "moves": [
        {"move": "x", "is": 0.5}, {"move": "scale", "is": 2}]}}})");
    skeleton->SetClips("mover");
    Object* object = skeleton->GetObject();
    object->SetLocalPosition({50, 0, 0});
    const Vec3 feet{0, skeleton->feet, 0};
    Loop::RunFrames(3);
    // The feet are at -64. A scale of 2 about the middle would put them at -128, so the scaling
    // has to keep them in place. The x move of 0.5 shifts the object by 64.
    EXPECT_EQ(object->WorldMatrix() * feet, Vec3(50 + 64, -64, 0));
    skeleton->SetMirrored(true);
    EXPECT_EQ(object->WorldMatrix() * feet, Vec3(50 - 64, -64, 0));
    skeleton->Clear();
    EXPECT_EQ(object->WorldMatrix() * feet, Vec3(50, -64, 0));
    skeleton->SetMirrored(false);
    EXPECT_EQ(object->LocalScale().x, 1);
}

TEST_F(SkeletonTest, ASpinningCreatureTurnsAboutItsMiddle) {
    ClipSet::Define("roller", R"({"clips": {"idle": {"length": 1, "moves": [{"move": "spin", "is": 90}]}}})");
    skeleton->SetClips("roller");
    Loop::RunFrames(3);
    const Matrix place = skeleton->GetObject()->WorldMatrix();
    EXPECT_LT(Distance(place * Vec3(), Vec3()), 0.01f) << "the middle must stay in place";
    EXPECT_LT(Distance(place * Vec3(0, skeleton->feet, 0), Vec3(64, 0, 0)), 0.01f) << "the feet must be at the side";
}

// "creature" replaces every model that has no clip file of its own.
TEST_F(SkeletonTest, TheDefaultModelHasAllAnimationsForABattle) {
    LogCapture log;
    skeleton->SetClips("a model that is missing");
    Loop::RunFrames(2);
    for (const char* name : {"idle", "wounded", "hop", "hit", "att_regular", "att_critical", "att_special", "going_ko",
                             "ko", "going_victorious", "victorious", "going_onscreen", "going_offscreen"})
        EXPECT_GT(skeleton->Length(name), 0) << name;
    // Counts the blows within 90 frames, or 3 seconds. A logged entry starts with the event's call
    // and then its text, which for these blows begins with the attack's name.
    const auto blows = [&](const std::string& attack) {
        fighter->heard.clear();
        skeleton->Set(attack);
        Loop::RunFrames(90);
        return std::ranges::count_if(fighter->heard,
                                     [&](const std::string& line) { return line.starts_with("hit " + attack); });
    };
    EXPECT_EQ(blows("att_regular"), 1);
    EXPECT_EQ(blows("att_critical"), 3);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);  // about the missing model
}

}  // namespace
