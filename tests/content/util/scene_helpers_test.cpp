/*
 * Checks helpers that change a scene or read a timeline: emptying a layout, moving an object to
 * another scene, showing a number with digit images and finding clips that overlap. The object
 * tests compare the state of the tree before and after a call, while the timeline test builds its
 * tracks as plain data.
 */
#include "content/util/scene_helpers.h"

#include <algorithm>

#include "engine/core/engine_test.h"
#include "engine/ui/layout.h"

using namespace game;
using engine::Object;

class SceneHelpersTest : public EngineTest {};

TEST_F(SceneHelpersTest, ClearingALayoutKeepsChildrenWithALayoutElement) {
    Object* list = Object::Create("List");
    Object::Create("Card", list);
    Object* header = Object::Create("Header", list);
    header->Add<engine::RectTransform>();
    header->Add<engine::LayoutElement>();
    Object::Create("Card", list);
    UtilityMethods::ClearUILayout(list);
    // No frame passes between the call and this check, so the cards have to leave the list at
    // once.
    EXPECT_EQ(list->Children(), std::vector<Object*>{header});
}

TEST_F(SceneHelpersTest, ObjectsMoveOnlyToScenesThatAreLoaded) {
    // This source knows no scene but Root. Loading isn't finished when Load returns, so the loop
    // below runs until the scene can be found.
    engine::Scene::AddSource([](std::string_view name, engine::Scene&) { return name == "Root"; });
    engine::Scene::Load("Root");
    ASSERT_TRUE(engine::Loop::RunUntil([] { return engine::Scene::Find("Root") != nullptr; }));
    Object* object = Object::Create("Sounds");
    UtilityMethods::TransferObjectToScene(object, "Nowhere");
    // With an unknown target the object stays where it was.
    EXPECT_EQ(object->GetScene(), engine::Scene::Active());
    UtilityMethods::TransferObjectToScene(object, "Root");
    EXPECT_EQ(object->GetScene()->Name(), "Root");
}

TEST_F(SceneHelpersTest, NumberUsesOneImagePerDigit) {
    std::vector<engine::Ref<engine::Image>> images;
    for (int i = 0; i < 3; ++i) {
        Object* object = Object::Create("Digit");
        object->Add<engine::RectTransform>();
        images.emplace_back(object->Add<engine::Image>());
        // The images start hidden, so the count below shows which ones the helper has switched on.
        object->SetActive(false);
    }
    const auto shown = [&] {
        return std::ranges::count_if(images, [](auto& i) { return i->GetObject()->ActiveSelf(); });
    };
    // A negative number has no digits to show.
    UtilityMethods::ConvertNumberToSprites(-1, images);
    EXPECT_EQ(shown(), 0);
    // Two digits use the first two images, and the third stays hidden.
    UtilityMethods::ConvertNumberToSprites(42, images);
    EXPECT_EQ(shown(), 2);
    EXPECT_FALSE(images[2]->GetObject()->ActiveSelf());
    // Four digits meet three images: those three are shown, and the helper must not reach past the
    // end of the list.
    UtilityMethods::ConvertNumberToSprites(1234, images);
    EXPECT_EQ(shown(), 3);
}

TEST_F(SceneHelpersTest, ClipsThatWillNotPlayDontOverlapWithOthers) {
    // A component that can be bound to a track and asked whether it will play.
    struct Bar final : engine::Component, IOrvanePlayableBase {
        bool WillPlay() const override { return plays; }
        bool SkippingEnabled() const override { return true; }
        void SetSkippingEnabled(bool) override {}
        bool plays = true;
    };
    Bar* bar = Object::Create("Bar")->Add<Bar>();
    const auto overlaps = [&](engine::TimelineClip other) {
        // The clip under test lasts from 2 to 5, and the next clip on its own track starts exactly
        // at 5. The other clip is on a child track while the binding is on its parent, so the
        // search has to go into children and respect the parent's answer.
        const engine::Timeline timeline{
            {{.clips = {{2, 3}, {5, 1}}}, {.binding = bar, .children = {{.clips = {other}}}}}};
        return UtilityMethods::CheckForOverlappingTracks(timeline.tracks[0].clips[0], timeline);
    };
    // Each pair is start and duration. {0, 2.5} ends inside 2 to 5, {3, 1} lies within it and {0,
    // 9} encloses it; {5, 2} starts just as it ends.
    for (const auto& [other, expected] : {std::pair(engine::TimelineClip{0, 2}, false),  // they only touch
                                          {{0, 2.5}, true},
                                          {{3, 1}, true},
                                          {{0, 9}, true},
                                          {{5, 2}, false}})
        EXPECT_EQ(overlaps(other), expected) << other.start << " for " << other.duration;
    // The same clip {3, 1} overlapped above, so the changed answer of WillPlay() alone makes the
    // difference.
    bar->plays = false;
    EXPECT_FALSE(overlaps({3, 1}));
}
