/*
 * Checks helpers that work on engine objects: localising the texts below an object, freezing 2D
 * rotation, scrolling a list to an item and converting between pixels and world units. Each test
 * builds a small object tree by hand, calls the helper on its root or component and reads the
 * result back from the components.
 */
#include "content/util/object_extensions.h"

#include "content/localisation/localisation_manager.h"
#include "content/localisation/text_localiser.h"
#include "engine/core/engine_test.h"
#include "engine/physics/rigid_body.h"
#include "engine/platform/device.h"
#include "engine/ui/text.h"

using namespace game;
using namespace game::ExtensionMethods;
using engine::Object;
using engine::RectTransform;

class ObjectExtensionsTest : public EngineTest {};

TEST_F(ObjectExtensionsTest, TextsOfANewScreenAreLocalisedOnce) {
    Object* screen = Object::Create("Screen");
    // The text is on an inactive object, so LocaliseAllTexts has to search inactive children too.
    Object* hidden = Object::CreateInactive("Hidden", screen);
    hidden->Add<RectTransform>();
    auto* text = hidden->Add<engine::Text>();
    text->SetContent("as designed");
    auto* localiser = hidden->Add<TextLocaliser>();
    localiser->localisedID = "LOC_TITLE";
    LocaliseAllTexts(screen);
    EXPECT_EQ(text->Content(), "as designed");  // an unknown id changes nothing
    // The failed first call must leave the localiser able to try again, now that its id exists.
    LocalisationManager::Instance()->CachedData["LOC_TITLE"].ENGLISH = "Hello";
    LocaliseAllTexts(screen);
    EXPECT_EQ(text->Content(), "Hello");
    // After a success the localiser is marked and switches itself off, so it doesn't do the work
    // again.
    EXPECT_TRUE(localiser->Initialised);
    EXPECT_FALSE(localiser->Enabled());
}

TEST_F(ObjectExtensionsTest, FreezingRotationAffectsOnlyTheObjectAndItsChildren) {
    Object* claw = Object::Create("Claw");
    auto* finger = Object::Create("Finger", claw)->Add<engine::RigidBody2D>();
    auto* other = Object::Create("Other")->Add<engine::RigidBody2D>();
    Freeze2DRotationRecursively(claw, true);
    // A null object is accepted and nothing happens.
    Freeze2DRotationRecursively(nullptr, true);
    EXPECT_TRUE(finger->FreezesRotation());
    EXPECT_FALSE(other->FreezesRotation());
}

TEST_F(ObjectExtensionsTest, AListSnapsToAnItemAlongItsOwnAxis) {
    Object* list = Object::Create("List");
    list->Add<RectTransform>();
    auto* scroll = list->Add<engine::ScrollView>();
    auto* content = Object::Create("Content", list)->Add<RectTransform>();
    content->SetSize({1000, 1000});
    auto* item = Object::Create("Item", content->GetObject())->Add<RectTransform>();
    item->SetAnchoredPosition({-200, 150});
    scroll->SetContent(content);

    SnapTo(scroll, item);  // if the list can scroll both ways, this scrolls it only horizontally
    // The content moves opposite to the item's position: x becomes -(-200) = 200, and y stays 0.
    EXPECT_EQ(content->AnchoredPosition(), engine::Vec2(200, 0));
    scroll->SetHorizontal(false);
    // With horizontal scrolling off, y becomes -150 plus the offset 10, so -140, while x keeps the
    // 200 of the first call.
    SnapTo(scroll, item, {0, 10});
    EXPECT_EQ(content->AnchoredPosition(), engine::Vec2(200, -140));
}

TEST_F(ObjectExtensionsTest, APixelIsLargerInTheDistance) {
    engine::SetScreen({1080, 1920}, 400);
    auto* camera = Object::Create("Camera")->Add<engine::Camera>();
    camera->SetOrthographic(false);
    camera->SetFieldOfView(90);
    // At 90 degrees the visible height is twice the distance. At distance 1 that is 2 units on
    // 1920 pixels, so 960 pixels per unit; at distance 2 it is 4 units, so a pixel covers twice as
    // much.
    EXPECT_FLOAT_EQ(PixelsPerUnit(*camera, 1), 960);
    EXPECT_FLOAT_EQ(WorldUnitsPerPixel(*camera, 2), 2.0f / 960);
}
