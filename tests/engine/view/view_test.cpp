// Tests what is drawn, and in which order.

#include "engine/view/view.h"

#include <algorithm>

#include "engine/anim/particles.h"
#include "engine/base/colors.h"
#include "engine/core/engine_test.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/letters.h"
#include "engine/view/renderer.h"
#include "engine/view/still_background.h"

using namespace engine;

namespace {

// One unit of the world is ten pixels here, because the screen is 100 pixels wide and Eye shows 10
// units. A position x therefore lands on column 50 + 10 * x, which is where the columns in the
// tests come from.
class ViewTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        SetScreen({100, 100}, 100);
    }

    // Creates a camera that shows 10 x 10 units, with (0, 0) in the middle.
    static Camera* Eye(int order = 0) {
        auto* camera = Object::Create("Eye")->Add<Camera>();
        camera->GetObject()->SetPosition({0, 0, -10});
        camera->SetOrder(order);
        return camera;
    }
    // Without a parent, the square covers 4 x 4 units, so at x = 0 it reaches from column 30 to
    // 70. The sprite is white, so that the color alone decides what is seen. ParseColor must
    // understand the color, since its result is dereferenced at once.
    static SpriteRenderer* Square(const char* color, Vec3 position = {}, Object* parent = nullptr) {
        auto* square = Object::Create("Square", parent)->Add<SpriteRenderer>();
        square->GetObject()->SetLocalPosition(position);
        square->SetSprite(Sprite::Parse("gradient:#ffffff size:4x4"));
        square->SetColor(*ParseColor(color));
        return square;
    }
    // Names the channels that are brighter than half, so that tests don't depend on exact shades.
    // An empty result means black or something dark; alpha is ignored.
    static std::string ColorAt(int x, int y, const Camera* camera = nullptr) {
        const Color color = View::Picture(camera).At(x, y);
        return std::string(color.r > 0.5f ? "r" : "") + (color.g > 0.5f ? "g" : "") + (color.b > 0.5f ? "b" : "");
    }
};

}  // namespace

TEST_F(ViewTest, ObjectsAreSortedByLayerThenOrderThenDistance) {
    Eye();
    auto* red = Square("#ff0000", {0, 0, 5});
    // Green covers columns 40 to 80 and red 30 to 70, so both are at column 50 but only green is
    // at 78. From the camera at z = -10, red is 15 units away and green 19.
    auto* green = Square("#00ff00", {1, 0, 9});
    EXPECT_EQ(ColorAt(50, 50), "r") << "red is nearer";
    EXPECT_EQ(ColorAt(78, 50), "g");
    green->SetSortingOrder(1);
    EXPECT_EQ(ColorAt(50, 50), "g");
    red->SetSortingLayer("Layer1");
    EXPECT_EQ(ColorAt(50, 50), "r");
    red->SetEnabled(false);
    EXPECT_EQ(ColorAt(50, 50), "g");

    // The values are read, changed and set back as a whole, which keeps earlier overrides. A tint
    // multiplies: (0, 1, 0) times (1, 0, 1) is (0, 0, 0).
    MaterialValues values = green->Overrides();
    values.SetColor("_TintColor", {1, 0, 1});
    values.SetFloat("_Glow", 2);
    green->SetOverrides(values);
    EXPECT_EQ(ColorAt(50, 50), "") << "a violet tint must turn green into black";
    EXPECT_EQ(green->Overrides().GetFloat("_Glow"), 2);
    // The value was stored as a float, so a request for an int of the same name gets the fallback
    // 7, not a converted 2.
    EXPECT_EQ(green->Overrides().GetInt("_Glow", 7), 7);
}

TEST_F(ViewTest, AMaterialCanHaveALookupTableForItsColors) {
    Eye();
    auto* square = Square("#ffffff");
    square->SetMaterial("meadow");
    // The table has two steps per channel: the row stands for the incoming green, x % 2 for red
    // and x / 2 for blue. A table that changes nothing would write x % 2 to red, but this one
    // writes it to blue.
    Bitmap table(4, 2);  // swaps red and blue
    for (uint32_t x = 0; x < 4; ++x)
        for (uint32_t green : {0, 1})
            table.Row(int(green))[x] = 0xff000000 + x / 2 * 0xff0000 + green * 0xff00 + x % 2 * 0xff;
    MaterialValues::Shared("meadow").SetTexture("_LUT", Sprite::Of(table, "swapped"));
    Bitmap picture(4, 4);
    std::ranges::fill(picture.pixels, 0xffff8040u);
    // Orange is about (1, 0.5, 0.25). Green and blue lie between the two steps of the table, so
    // the result is right only if the lookup interpolates. Bitmaps and gradients must both pass
    // through the table.
    for (const Sprite& orange : {Sprite::Of(picture, "orange"), Sprite::Parse("gradient:#ff8040 size:4x4")}) {
        square->SetSprite(orange);
        const Color seen = View::Picture().At(50, 50);
        EXPECT_NEAR(seen.r, 0.25f, 0.01f) << orange.Name();
        EXPECT_NEAR(seen.g, 0.5f, 0.01f) << orange.Name();
        EXPECT_NEAR(seen.b, 1, 0.01f) << orange.Name();
    }
}

TEST_F(ViewTest, ASpriteWithAFocalPositionLagsBehindItsMovingRectangle) {
    Eye();
    Bitmap picture(40, 40);  // red on the left, green on the right
    for (size_t i = 0; i < picture.pixels.size(); ++i) picture.pixels[i] = i % 40 < 20 ? 0xffff0000u : 0xff00ff00u;
    auto* window = Square("#ffffff");
    window->SetSprite(Sprite::Of(picture, "view"));
    window->SetSize({4, 4});
    MaterialValues values;
    values.SetVector("_FocalPosition", {});
    window->SetOverrides(values);
    EXPECT_EQ(ColorAt(48, 50), "r");
    EXPECT_EQ(ColorAt(52, 50), "g");
    // The window now covers columns 50 to 90, with its middle at 70. The edge between red and
    // green would be at 70 if the picture moved along fully, and at 50 if it stayed behind; it
    // must lie between 64 and 68.
    window->GetObject()->SetPosition({2, 0, 0});
    EXPECT_EQ(ColorAt(64, 50), "r");
    EXPECT_EQ(ColorAt(68, 50), "g") << "left of the middle of the rectangle";
    EXPECT_EQ(ColorAt(92, 50), "") << "outside of the rectangle";
}

TEST_F(ViewTest, CamerasDrawTheirLayersInTheirOrder) {
    EXPECT_EQ(ColorAt(50, 50), "");
    Camera* first = Eye();
    Camera* second = Eye(1);
    first->SetLayers({1u << 0});
    second->SetLayers({1u << 5});
    Square("#ff0000")->GetObject()->SetLayer(5);
    // The sorting layer must not lift green above red. The squares are drawn by different cameras,
    // and the order of the cameras comes first.
    Square("#00ff00")->SetSortingLayer("Foreground");
    EXPECT_EQ(ColorAt(50, 50), "r") << "the second camera must draw in front of the first";
    EXPECT_EQ(ColorAt(50, 50, first), "g");
    second->SetEnabled(false);
    EXPECT_EQ(ColorAt(50, 50), "g");
}

TEST_F(ViewTest, RenderersAreSortedAmongTheCanvases) {
    // The reference size equals the screen, so one canvas unit is one pixel and the image covers
    // columns 40 to 60. The creature below covers the same columns: 4 units at scale 5.
    const auto sheet = [](const char* color, int order) {
        Object* object = Object::Create("Canvas");
        auto* canvas = object->Add<Canvas>();
        canvas->SetReferenceSize({100, 100});
        canvas->SetSortingOrder(order);
        auto* image = Object::Create("Image", object)->Add<Image>();
        image->GetRect()->SetSize({20, 20});
        image->SetSprite(Sprite::Parse("gradient:#ffffff"));
        image->SetColor(*ParseColor(color));
        return canvas;
    };
    Canvas* low = sheet("#ff0000", 0);
    Canvas* high = sheet("#0000ff", 2);
    auto* creature = Square("#00ff00", {}, low->GetObject());
    creature->GetObject()->SetLocalScale({5, 5, 1});
    EXPECT_EQ(ColorAt(50, 50), "b");
    high->GetObject()->SetActive(false);
    EXPECT_EQ(ColorAt(50, 50), "g") << "the creature must be in front of its own canvas";
    high->GetObject()->SetActive(true);
    // The order counts among all canvases, not just within the creature's own: 3 is above the 2 of
    // the blue canvas.
    creature->SetSortingOrder(3);
    EXPECT_EQ(ColorAt(50, 50), "g");

    Camera* eye = Eye();
    for (Canvas* canvas : {low, high}) canvas->SetWorldCamera(eye);
    EXPECT_EQ(ColorAt(50, 50), "g") << "canvases with a camera must have the same order";
    creature->SetSortingOrder(1);
    EXPECT_EQ(ColorAt(50, 50), "b");
    Square("#00ff00");
    high->GetObject()->SetActive(false);
    creature->GetObject()->SetActive(false);
    EXPECT_EQ(ColorAt(50, 50), "r") << "renderers in the world must be behind the canvases";
}

TEST_F(ViewTest, TheScreenIsCentredInAWiderWindow) {
    Eye();
    Square("#ff0000")->SetSize({100, 100});  // much larger than the screen
    // The screen takes up the middle 100 of the 300 columns, from 100 to 199. Columns 99 and 200
    // are its direct neighbours, and must keep the blue that Begin filled in.
    const auto window = Painter::Offscreen(300, 100);
    window->Begin(Color(0, 0, 1));
    View::Draw(*window);
    window->End();
    const Bitmap picture = window->Read();
    EXPECT_EQ(picture.At(99, 50), Color(0, 0, 1));
    EXPECT_EQ(picture.At(100, 50), Color(1, 0, 0));
    EXPECT_EQ(picture.At(200, 50), Color(0, 0, 1));
    EXPECT_EQ(window->View().Inverse() * Vec2(150, 50), Vec2(50, 50));
}

TEST_F(ViewTest, ParticlesAreDrawn) {
    Eye();
    Object* sparks = Object::Create("Sparks");
    auto* particles = sparks->Add<Particles>();
    particles->burst = 1;
    particles->launch = 0;
    particles->size_spread = 0;
    particles->color_at_end = {};
    particles->size_at_end = 1;
    auto* renderer = sparks->Add<ParticleRenderer>();
    renderer->sprite = Sprite::Parse("gradient:#ff0000 size:2x2");
    particles->Play();
    Loop::RunFrames(2);
    EXPECT_EQ(ColorAt(50, 50), "r");
    // No frame runs between these checks, so the difference comes from the drawing alone. The
    // particle's place is (0, 0): relative to the object that is now column 80, but in the world
    // it is still column 50.
    sparks->SetPosition({3, 0, 0});
    EXPECT_EQ(ColorAt(50, 50), "");
    particles->in_world = true;
    EXPECT_EQ(ColorAt(50, 50), "r");
}

// Later siblings cover renderers on a canvas, masks clip them, and groups fade them.
TEST_F(ViewTest, RenderersOnACanvasFollowItsHierarchy) {
    Object* canvas = Object::Create("Canvas");
    canvas->Add<Canvas>()->SetReferenceSize({50, 50});  // two pixels per unit
    Object* box = Object::Create("Box", canvas);
    box->Add<CanvasGroup>();
    // In pixels, the box covers columns 30 to 70 and the square 20 to 80. Column 25 is thus inside
    // the square but outside the box, where the mask must cut it off.
    box->Get<RectTransform>()->SetSize({20, 20});
    SpriteRenderer* square = Square("#ff0000", {}, box);
    square->SetSize({30, 30});
    EXPECT_EQ(ColorAt(25, 50), "r") << "the renderer's size must be in the units of the canvas";

    box->Add<Mask>();
    EXPECT_EQ(ColorAt(25, 50), "");
    EXPECT_EQ(ColorAt(50, 50), "r");
    square->SetSortingOrder(1);
    EXPECT_EQ(ColorAt(25, 50), "") << "the mask must also clip a renderer with an order of its own";
    // At 0.3, red stays below the threshold of ColorAt. This is checked with both orders, because
    // an order of its own must not free the square from the group's fading.
    box->Get<CanvasGroup>()->SetAlpha(0.3f);
    EXPECT_EQ(ColorAt(50, 50), "");
    square->SetSortingOrder(0);
    EXPECT_EQ(ColorAt(50, 50), "");
    box->Get<CanvasGroup>()->SetAlpha(1);

    auto* cover = Object::Create("Cover", canvas)->Add<Image>();
    cover->SetSprite(Sprite::Parse("gradient:#00ff00"));
    EXPECT_EQ(ColorAt(50, 50), "g") << "a later sibling must cover the renderer";
    square->SetSortingOrder(1);
    EXPECT_EQ(ColorAt(50, 50), "r");
}

TEST_F(ViewTest, AMovingObjectLeavesATrail) {
    Eye();
    Object* star = Object::Create("Star");
    auto* trail = star->Add<TrailRenderer>();
    trail->sprite = Sprite::Parse("gradient:#ff0000");
    Bitmap red(2, 2);
    std::ranges::fill(red.pixels, 0xffff0000);
    trail->sprite = Sprite::Of(red, "red");
    trail->life = 1;
    for (int frame = 0; frame < 10; ++frame) {
        // The star moves from x = -4 to -0.4, which is from column 10 to 46, and passes column 30
        // in the sixth frame. All ten frames take 0.2 seconds, so the trail's life of 1 isn't over
        // yet.
        star->SetPosition({float(frame) * 0.4f - 4, 0, 0});
        Loop::Step(0.02);
    }
    EXPECT_EQ(ColorAt(30, 50), "r");
    EXPECT_EQ(ColorAt(70, 50), "") << "there must be no trail ahead of the object";
    Loop::RunFrames(100);
    EXPECT_EQ(ColorAt(30, 50), "");
}

TEST_F(ViewTest, TheScreenBehindAPopupIsFrozen) {
    Eye();
    SpriteRenderer* below = Square("#ff0000");
    Object* popup = Object::Create("Popup");
    popup->Add<Canvas>();
    auto* still = popup->Add<StillBackground>();
    still->delay = 0.1f;
    const auto painter = Painter::Offscreen(100, 100);
    const auto color = [&] {
        painter->Begin();
        View::Draw(*painter);
        painter->End();
        const Color seen = painter->Read().At(50, 50);
        return std::string(seen.r > 0.5f ? "r" : "") + (seen.g > 0.5f ? "g" : "");
    };
    EXPECT_EQ(color(), "r");
    below->SetColor({0, 1, 0});
    EXPECT_EQ(color(), "g") << "the screen must not freeze before the delay";
    // The delay is over after these frames. The next check alone can't tell a frozen picture from
    // a live one, since both are green; the change to red after it can.
    Loop::RunFrames(20);
    EXPECT_EQ(color(), "g");
    below->SetColor({1, 0, 0});
    EXPECT_EQ(color(), "g");
    still->Refresh();
    EXPECT_EQ(color(), "r");
    Loop::RunFrames(20);
    EXPECT_EQ(color(), "r");
    below->SetColor({0, 1, 0});
    // At x = 20 the new square is far outside the camera's view. The picture can therefore turn
    // green only because it was taken again, not because of the square itself.
    Square("#000000", {20, 0, 0});
    EXPECT_EQ(color(), "g") << "a new object behind the pop-up must refresh the picture";
    popup->SetActive(false);
    below->SetColor({1, 0, 0});
    EXPECT_EQ(color(), "r");
}

TEST_F(ViewTest, ArrivingLettersEndAtTheirPlaces) {
    auto* canvas = Object::Create("Canvas")->Add<Canvas>();
    canvas->SetReferenceSize({100, 100});
    auto* text = Object::Create("Title", canvas->GetObject())->Add<Text>();
    text->GetRect()->SetSize(Vec2{100, 100});
    text->SetContent("VA");
    Loop::Step();
    const std::vector<uint32_t> at_rest = View::Picture().pixels;
    const Async<void> there = Letters::Arrive(text);
    const std::vector<uint32_t> at_first = View::Picture().pixels;
    EXPECT_TRUE(std::ranges::all_of(at_first, [&](uint32_t pixel) { return pixel == at_first[0]; }))
        << "the letters must be invisible at first";
    ASSERT_TRUE(Loop::RunUntil([&] { return there.IsDone(); }, 30));
    // Whole pictures are compared, so even a letter that stops slightly beside its place is
    // noticed. Many fonts move V and A closer together, and the letters must keep that distance
    // when they arrive.
    EXPECT_EQ(View::Picture().pixels, at_rest);
}
