// Tests small parts of the start on their own.

#include "content/localisation/localisation_manager.h"
#include "engine/base/date.h"
#include "engine/core/engine_test.h"
#include "engine/scene/template.h"
#include "start/additional_content_popup.h"
#include "start/kernel.h"
#include "start/loading_bar.h"
#include "start/loading_screen.h"
#include "start/splash_screen.h"

using namespace game;
using engine::Object;

namespace {

// Creates an object from a description like those in scene files.
Object* Make(const char* text) {
    // The counter runs on through all tests, so each description is defined under a name of its
    // own, such as loading_test/1 and then loading_test/2.
    static int number = 0;
    return engine::Copy(engine::Template::Define("loading_test/" + std::to_string(++number), text));
}

// The child must exist and have a Text, as neither is checked.
std::string TextOf(const Object* object, const char* child) {
    return object->Child(child)->Get<engine::Text>()->Content();
}

}  // namespace

class LoadingTest : public EngineTest {};

TEST_F(LoadingTest, TheBarClimbsStepByStepAndNeverFalls) {
    const Object* object =
        Make(R"({"LoadingBar": {"ProgressText": "Percent"}, "children": [{"name": "Percent", "Text": {}}]})");
    auto* bar = object->Get<LoadingBar>();
    engine::Loop::Step();
    bar->SetProgress(0.03f, false);
    // The bar climbs by at most 0.9 per second, counted in physics steps. If a step lasted 0.02
    // seconds, that would be 0.018, shown as 1%.
    const float step = 0.9f * engine::Clock::PhysicsStep();
    engine::Loop::Step(0.5);  // a long frame adds no more than a short one
    EXPECT_FLOAT_EQ(bar->CurrentPercentage, step);
    EXPECT_EQ(TextOf(object, "Percent"), "1%");
    engine::Loop::RunFrames(2);
    EXPECT_FLOAT_EQ(bar->CurrentPercentage, 0.03f);

    // A target below the current value leaves the bar where it is.
    bar->SetProgress(0.01f, false);
    engine::Loop::Step();
    EXPECT_FLOAT_EQ(bar->CurrentPercentage, 0.03f);
    // With true, the bar reaches its target in one step instead of climbing. 99.9 percent is
    // rounded down, so 100% doesn't appear too early.
    bar->SetProgress(0.999f, true);
    engine::Loop::Step();
    EXPECT_EQ(TextOf(object, "Percent"), "99%");
}

TEST_F(LoadingTest, SomeDaysHaveTheirOwnBackground) {
    const engine::Sprite usual = engine::Sprite::Emoji("🌙"), snow = engine::Sprite::Emoji("❄️"),
                         eggs = engine::Sprite::Emoji("🥚");
    Object* object = Object::Create("Background");
    auto* background = object->Add<LoadingBackground>();
    background->BGImage = object->Add<engine::Image>();
    background->DefaultBG = usual;
    // The first two ranges overlap from 20 to 31 January, where the later entry wins. The third
    // has a beginning that can't be read and must never match.
    background->TimeBGDataList = {{snow, "2020-01-01T00:00:00Z", "2020-01-31T00:00:00Z"},
                                  {eggs, "2020-01-20T00:00:00Z", "2020-02-10T00:00:00Z"},
                                  {snow, "some day", "2040-01-01"}};
    const auto shown = [&](int month, int day) {
        // The device clock is replaced only while SetBackground reads it, so the fixed date
        // doesn't leak into later code.
        engine::SetDeviceClock([=] { return engine::DateTime::From(2020, month, day); });
        background->SetBackground();
        engine::SetDeviceClock({});
        return background->BGImage->Sprite();
    };
    EXPECT_EQ(shown(1, 1), usual);  // the range doesn't include its first moment
    EXPECT_EQ(shown(1, 2), snow);
    EXPECT_EQ(shown(1, 25), eggs);
    // 1 March is after both valid ranges but before 2040. If the unreadable beginning counted as
    // long ago, snow would be shown here.
    EXPECT_EQ(shown(3, 1), usual);
}

TEST_F(LoadingTest, AHintAppearsWhenTheTextsAreLoaded) {
    LocalisationManager& texts = *LocalisationManager::Instance();
    texts.CachedData["HINT_LOADING_1"].ENGLISH = "Eat something";
    const Object* object =
        Make(R"({"LoadingScreen": {"HintText": "Hint"}, "children": [{"name": "Hint", "Text": {}}]})");
    auto* screen = object->Get<LoadingScreen>();
    screen->Start(screen->ShowHintText());
    // The routine has already started, but it must wait for IsLoaded and show nothing until then,
    // although the text is already in CachedData.
    EXPECT_EQ(TextOf(object, "Hint"), "");
    texts.IsLoaded = true;
    engine::Loop::RunFrames(2);
    EXPECT_EQ(TextOf(object, "Hint"), "Eat something");
}

TEST_F(LoadingTest, TheSizeOfAdditionalContentIsRoundedUpToMegabytes) {
    LocalisationManager::Instance()->CachedData["LOC_ADDITIONAL_CONTENT_BODY"].ENGLISH = "{0} MB";
    const Object* object = Make(R"({"AdditionalContentPopup": {"Header": "Header", "Body": "Body"},
                                    "children": [{"name": "Header", "Text": {}}, {"name": "Body", "Text": {}}]})");
    auto* popup = object->Get<AdditionalContentPopup>();
    // A megabyte is 1,048,576 bytes here. One byte more already counts as 2 MB, while an exact
    // megabyte stays 1 and zero stays 0, so the rounding mustn't simply add one.
    for (const auto& [bytes, text] : {std::pair(1'048'577, "2 MB"), {1'048'576, "1 MB"}, {0, "0 MB"}}) {
        popup->Setup(bytes);
        EXPECT_EQ(TextOf(object, "Body"), text);
    }
}

TEST_F(LoadingTest, MemoryLevelChangesAtWholeGigabytes) {
    using enum DeviceMemoryLevel;
    // The lowest level includes its bound: 1024 is still VeryLow, and Low begins at 1025. The
    // other levels begin exactly at their whole gigabyte, so 2047 is Low and 2048 is Medium.
    for (const auto& [megabytes, level] : {std::pair(1024, VeryLow),
                                           {1025, Low},
                                           {2047, Low},
                                           {2048, Medium},
                                           {3072, High},
                                           {4095, High},
                                           {4096, VeryHigh}})
        EXPECT_EQ(Kernel::LevelOf(megabytes), level) << megabytes;
}
