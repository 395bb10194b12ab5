/*
 * Checks where rectangles end up under anchors, canvas scaling, layout groups, size fitters and a
 * camera. The tests build a small tree under a shared canvas, change something, and compare the
 * outcome with numbers worked out by hand. Changes to anchors, offsets or a parent's size show up
 * at once, whereas the results of layout groups and fitters are read after an update such as
 * Canvas::UpdateAll, Layout::Update, Layout::RebuildNow or a step of the loop. Positions passed to
 * Expect count downwards from the parent's upper left corner, while the engine's own coordinates
 * have y going up.
 */
#include "engine/ui/clear_of.h"
#include "ui_test.h"

using namespace engine;

namespace engine {
// GoogleTest finds PrintTo through the namespace of its argument, so both overloads have to sit in
// engine beside the vectors. Elsewhere a failed EXPECT_EQ would not use them.
void PrintTo(const Vec2& v, std::ostream* out) {
    *out << "(" << v.x << ", " << v.y << ")";
}
void PrintTo(const Vec3& v, std::ostream* out) {
    *out << "(" << v.x << ", " << v.y << ", " << v.z << ")";
}
}  // namespace engine

namespace {

class LayoutTest : public UiTest {
protected:
    // Returns the rectangle as seen from its parent's upper left corner. Here y grows downwards.
    static Rect Seen(const RectTransform* rect) {
        // Area() is measured from a rectangle's own pivot, and the local position leads from the
        // parent's pivot to the child's, so both pivots have to be taken out. For the first bar
        // below, the pivot lies at (200, 180) in a parent whose top is 200. Its own area starts at
        // x = -180 and has its top at 0, which gives x = 200 - 180 - 0 = 20 and y = 200 - 180 - 0
        // = 20.
        const Rect parent = rect->Parent()->Area(), own = rect->Area();
        const Vec3 at = rect->GetObject()->LocalPosition();
        return {at.x + own.x - parent.x, parent.Top() - at.y - own.Top(), own.width, own.height};
    }
    static void Expect(const RectTransform* rect, Rect expected) {
        const Rect seen = Seen(rect);
        // The name and the numbers are streamed because EXPECT_TRUE alone would only report that
        // the comparison was false.
        EXPECT_TRUE(seen == expected) << rect->Name() << ": " << seen.x << " " << seen.y << " " << seen.width << " "
                                      << seen.height;
    }
    // Makes a box with a LayoutElement that states its wishes per axis. The three numbers are
    // minimum, preferred and flexible size, and -1 leaves one of them unstated.
    static RectTransform* Wanting(const char* name, Object* parent, LayoutSize width, LayoutSize height) {
        RectTransform* rect = Box(name, parent);
        auto* element = rect->GetObject()->Add<LayoutElement>();
        element->SetWidth(width);
        element->SetHeight(height);
        return rect;
    }
};

}  // namespace

TEST_F(LayoutTest, RectanglesFollowTheirParents) {
    RectTransform* parent = Box("Parent", canvas, {}, {400, 200});
    parent->SetPivot({0, 0});
    RectTransform* bar = Box("Bar", parent->GetObject());
    bar->SetAnchors({0, 1}, {1, 1});
    bar->SetPivot({0.5f, 1});
    bar->SetAnchoredPosition({0, -20});
    // On a stretched axis the size delta is added to the distance between the anchors, so the
    // width is 400 - 40 = 360. Vertically both anchors are at the top edge, and 60 is the height
    // itself.
    bar->SetSizeDelta({-40, 60});
    Expect(bar, {20, 20, 360, 60});
    // Offsets run from the anchors to the corners: the lower left corner is 20 right of and 20 +
    // 60 = 80 below the upper left anchor.
    EXPECT_EQ(bar->OffsetMin(), (Vec2{20, -80}));
    EXPECT_EQ(bar->OffsetMax(), (Vec2{-20, -20}));

    parent->SetSizeDelta({600, 300});  // the bar follows at once
    Expect(bar, {20, 20, 560, 60});
    EXPECT_EQ(bar->AnchoredPosition(), (Vec2{0, -20}));

    // Other code may move the object. The rectangle accepts the new position.
    const Vec3 here = bar->GetObject()->LocalPosition();
    bar->GetObject()->SetLocalPosition(here + Vec3(5, -5));
    EXPECT_EQ(bar->AnchoredPosition(), (Vec2{5, -25}));
    parent->SetSizeDelta({400, 200});
    Expect(bar, {25, 25, 360, 60});

    bar->SetOffsets({10, -50}, {-10, 0});
    Expect(bar, {10, 0, 380, 50});
    // SetSize takes the final size whatever the anchors are, unlike SetSizeDelta.
    bar->SetSize({100, 40});
    EXPECT_EQ(bar->Size(), (Vec2{100, 40}));
    // Docking to Fill also has to replace the size set just before, as the bar then covers the
    // full 400 by 200. The position is cleared separately.
    bar->SetDocked(Dock::Fill);
    bar->SetAnchoredPosition({});
    Expect(bar, {0, 0, 400, 200});
    EXPECT_EQ(bar->Docked(), Dock::Fill);
}

TEST_F(LayoutTest, CornersStartAtTheBottomLeftAndGoRound) {
    RectTransform* box = Box("Box", canvas, {100, 0}, {200, 100});
    const auto corners = box->WorldCorners();
    EXPECT_EQ(corners[0], Vec3(540, 910));
    EXPECT_EQ(corners[1], Vec3(540, 1010));
    EXPECT_EQ(corners[2], Vec3(740, 1010));
    EXPECT_EQ(corners[3], Vec3(740, 910));
}

TEST_F(LayoutTest, ANewParentKeepsThePlaceInTheWorldOrTheAnchoredPosition) {
    RectTransform* small = Box("Small", canvas, {}, {200, 200});
    RectTransform* large = Box("Large", canvas, {}, {600, 600});
    RectTransform* box = Box("Box", small->GetObject(), {10, 10}, {50, 50});
    box->SetAnchors({0, 0}, {0, 0});
    const Vec3 world = box->GetObject()->Position();

    box->GetObject()->SetParent(large->GetObject(), Keep::World);
    EXPECT_EQ(box->GetObject()->Position(), world);
    // The box is 10 from the lower left corner of Small, thus 90 left of and below the common
    // centre. The corner of Large is 300 away from that centre, so the anchored position becomes
    // 300 - 90 = 210.
    EXPECT_EQ(box->AnchoredPosition(), (Vec2{210, 210}));
    box->SetAnchoredPosition({10, 10});
    box->GetObject()->SetParent(small->GetObject(), Keep::Local);
    EXPECT_EQ(box->AnchoredPosition(), (Vec2{10, 10}));
    // Back in Small with the same anchored position, the box must be exactly where it began.
    EXPECT_EQ(box->GetObject()->Position(), world);
}

TEST_F(LayoutTest, ACanvasIsScaledToCoverEveryScreen) {
    // The expected sizes follow from a reference size of 1080 by 1920. Inside takes the smaller of
    // the two ratios: 2160 by 1920 gives min(2, 1) = 1, and the canvas grows wider instead of
    // being cut off. Width and Height use one ratio only, so the other side may drop below the
    // reference, as 1920 / 2 = 960 does.
    struct {
        Vec2 screen;
        Canvas::Fit fit;
        float scale;
        Vec2 size;
    } cases[] = {
        {{1080, 1920}, Canvas::Fit::Inside, 1, {1080, 1920}}, {{540, 960}, Canvas::Fit::Inside, 0.5f, {1080, 1920}},
        {{1080, 2340}, Canvas::Fit::Inside, 1, {1080, 2340}}, {{2160, 1920}, Canvas::Fit::Inside, 1, {2160, 1920}},
        {{2160, 1920}, Canvas::Fit::Width, 2, {1080, 960}},   {{540, 1920}, Canvas::Fit::Height, 1, {540, 1920}}};
    for (const auto& c : cases) {
        SetScreen(c.screen, 100);
        canvas->Get<Canvas>()->SetScreenFit(c.fit);
        Canvas::UpdateAll();
        EXPECT_EQ(canvas->Get<Canvas>()->ScaleFactor(), c.scale);
        EXPECT_EQ(RectTransform::Of(canvas)->Size(), c.size);
        // Whatever the scale, the upper right corner in the world matches the screen's size in
        // pixels.
        EXPECT_EQ(RectTransform::Of(canvas)->WorldCorners()[2], Vec3(c.screen));
    }
}

TEST_F(LayoutTest, AColumnGivesItsChildrenTheSizesThatTheyWant) {
    RectTransform* column = Box("Column", canvas, {}, {300, 500});
    auto* group = column->GetObject()->Add<VerticalLayoutGroup>();
    // The order is left, right, top, bottom, which leaves 300 - 10 - 20 = 270 for the width of the
    // children.
    group->SetPadding({10, 20, 30, 40});
    group->SetSpacing(5);
    RectTransform* title = Wanting("Title", column->GetObject(), {-1, 1000, -1}, {-1, 50, -1});
    RectTransform* icon = Box("Icon", column->GetObject(), {}, {64, 64});
    RectTransform* rest = Wanting("Rest", column->GetObject(), {-1, -1, 1}, {-1, 10, 1});
    Canvas::UpdateAll();
    Expect(title, {10, 30, 270, 50});  // no wider than there is room
    Expect(icon, {10, 85, 64, 64});    // doesn't want any size, and keeps its own
    // Rest starts at 30 + 50 + 5 + 64 + 5 = 154 and, being the only flexible child, takes
    // everything down to the lower padding: 500 - 40 - 154 = 306.
    Expect(rest, {10, 154, 270, 306});

    // An inactive child gives up its spacing as well as its height, so Rest moves up by 64 + 5 =
    // 69.
    icon->GetObject()->SetActive(false);
    Canvas::UpdateAll();
    Expect(rest, {10, 85, 270, 375});

    // With too little room, each child loses the same share of what it wants beyond its minimum.
    title->GetObject()->Get<LayoutElement>()->SetHeight({20, 120, -1});
    rest->GetObject()->Get<LayoutElement>()->SetHeight({20, 220, -1});
    // This leaves 190 for the two children. Their minimums use 40, and the remaining 150 is half
    // of the 100 + 200 they want beyond that. Title gets 20 + 50 = 70 and Rest 20 + 100 = 120.
    column->SetSizeDelta({300, 30 + 40 + 5 + 190});
    Canvas::UpdateAll();
    Expect(title, {10, 30, 270, 70});
    Expect(rest, {10, 105, 270, 120});
}

TEST_F(LayoutTest, ATitleEndsBeforeTheButtonInTheCorner) {
    RectTransform* window = Box("Window", canvas, {}, {900, 500});
    auto* column = window->GetObject()->Add<VerticalLayoutGroup>();
    column->SetPadding({40, 40, 40, 40});
    column->SetExpandsWidth(true);
    RectTransform* title = Wanting("Title", window->GetObject(), {}, {80, 80});
    RectTransform* close = Wanting("Close", window->GetObject(), {}, {});
    // Without this the column would stack the button below the title instead of leaving it in its
    // corner.
    close->GetObject()->Get<LayoutElement>()->SetIgnoresLayout(true);
    close->SetDocked(Dock::TopRight);
    close->SetSize({100, 100});
    title->GetObject()->Add<ClearOf>()->SetOther(close->GetObject());
    Layout::Update();
    // The column alone would put the title from 40 to 860. The button starts at 800, so the title
    // ends at 780, with a gap of 20, and loses the same 80 on its left to stay centred.
    Expect(title, {120, 40, 660, 80});
    // A second pass must start from the column's result, not from the narrowed title, or the title
    // would shrink with every rebuild.
    Layout::RebuildNow(title);
    Expect(title, {120, 40, 660, 80});

    window->SetSizeDelta({700, 500});
    Layout::Update();
    Expect(title, {120, 40, 460, 80});
    close->GetObject()->SetActive(false);
    Layout::Update();
    Expect(title, {40, 40, 620, 80});
}

TEST_F(LayoutTest, ASizeFitterFollowsTheSizeOfItsContent) {
    RectTransform* content = Box("Content", canvas, {}, {300, 0});
    content->GetObject()->Add<VerticalLayoutGroup>()->SetSpacing(10);
    content->GetObject()->Add<SizeFitter>()->SetVertical(SizeFitter::Fit::Preferred);
    for (int i = 0; i < 3; ++i) {
        RectTransform* row = Box("Row", content->GetObject());
        row->GetObject()->Add<HorizontalLayoutGroup>()->SetAlignment(Align::MiddleRight);
        Wanting("Cell", row->GetObject(), {-1, 40, -1}, {-1, 30, -1});
    }
    Layout::RebuildNow(content);
    // Three rows of 30 and two gaps of 10 make 110. The rows have no LayoutElement, so their
    // height comes from their own groups, which pass on what the cells want.
    EXPECT_EQ(content->Size(), (Vec2{300, 110}));
    content->GetObject()->Children()[1]->Destroy();
    Canvas::UpdateAll();
    EXPECT_EQ(content->Size(), (Vec2{300, 70}));

    // A change of a single cell deep inside also changes the size.
    Object* cell = content->GetObject()->Children()[0]->Child("Cell");
    cell->Get<LayoutElement>()->SetPreferredHeight(100);
    Canvas::UpdateAll();
    EXPECT_EQ(content->Size(), (Vec2{300, 140}));

    auto* fitter = content->GetObject()->Get<SizeFitter>();
    fitter->SetHorizontal(SizeFitter::Fit::Preferred);
    // The limit only caps the preferred width of 40: 50 changes nothing, 25 cuts it.
    for (const auto& [limit, width] : {std::pair{50.0f, 40.0f}, {25.0f, 25.0f}}) {
        fitter->SetMaxWidth(limit);
        Canvas::UpdateAll();
        EXPECT_EQ(content->Size(), (Vec2{width, 140}));
    }
}

TEST_F(LayoutTest, GridsBreakIntoRows) {
    RectTransform* grid = Box("Grid", canvas, {}, {350, 400});
    auto* group = grid->GetObject()->Add<GridLayoutGroup>();
    group->SetSpacing({10, 20});
    RectTransform* cells[5];
    for (auto& cell : cells) cell = Box("Cell", grid->GetObject());
    Canvas::UpdateAll();
    // Three cells of 100 with gaps of 10 need 320 of the 350, and a fourth would need 430, so the
    // fourth cell opens the second row at y = 100 + 20.
    Expect(cells[2], {220, 0, 100, 100});
    Expect(cells[3], {0, 120, 100, 100});

    group->SetConstraint(GridLayoutGroup::Limit::Columns);
    group->SetConstraintCount(2);
    group->SetAlignment(Align::LowerCenter);
    group->SetCellSize({50, 50});
    Canvas::UpdateAll();
    // Three rows take 3 * 50 + 2 * 20 = 190 and start at 400 - 190 = 210, which puts the second
    // row at 280. A full row is 110 wide and starts at (350 - 110) / 2 = 120.
    Expect(cells[2], {120, 280, 50, 50});
    Expect(cells[4], {150, 350, 50, 50});  // alone in the last row
}

TEST_F(LayoutTest, AComponentMayChangeTheLayoutWhenItsSizeHasChanged) {
    // Changes a child's wish from within the callback for its own new size, so layout is requested
    // again while the frame is being worked on. The label is used without a check and has to be
    // set before the column is resized.
    struct Follower : UiComponent {
        void AfterLayout() override { ++calls; }
        void OnRectChanged() override { label->Get<LayoutElement>()->SetPreferredHeight(GetRect()->Size().y / 2); }
        int calls = 0;
        Object* label = nullptr;
    };
    RectTransform* column = Box("Column", canvas, {}, {100, 400});
    column->GetObject()->Add<VerticalLayoutGroup>();
    RectTransform* first = Wanting("First", column->GetObject(), {-1, 10, -1}, {-1, 0, 1});
    RectTransform* second = Wanting("Second", column->GetObject(), {-1, 10, -1}, {-1, 0, -1});
    auto* follower = column->GetObject()->Add<Follower>();
    follower->label = second->GetObject();
    column->SetSizeDelta({100, 600});
    // One step has to be enough for both: Second wants 600 / 2 = 300, and the flexible First takes
    // the other 300.
    Loop::Step();
    EXPECT_EQ(second->Size().y, 300);
    EXPECT_EQ(first->Size().y, 300);
    const int calls = follower->calls;
    EXPECT_GT(calls, 0);
    Loop::RunFrames(5);
    EXPECT_EQ(follower->calls, calls) << "a frame without changes lays nothing out";
}

TEST_F(LayoutTest, ACanvasLooksTheSameWithACamera) {
    Object* eye = Object::Create("Eye");
    eye->SetPosition({10, 20, -30});
    // The camera is moved and turned so that the canvas can only match the screen by following it.
    eye->SetRotation(Quaternion::Euler({10, 30, 0}));
    auto* camera = eye->Add<Camera>();
    RectTransform* box = Box("Box", canvas, {100, 50}, {200, 100});
    Panel("Button", box->GetObject());
    const auto near = [](Vec2 a, Vec2 b) { return Length(a - b) < 0.1f; };
    for (bool orthographic : {true, false}) {
        camera->SetOrthographic(orthographic);
        canvas->Get<Canvas>()->SetWorldCamera(camera);
        Canvas::UpdateAll();
        EXPECT_TRUE(near(box->ScreenPoint({0, 0}), {640, 1010}));
        EXPECT_TRUE(near(box->LocalPoint({640, 1060}), {0, 50}));
        const Vec3 corner = camera->WorldToScreen(box->WorldCorners()[2]);
        EXPECT_TRUE(near(corner.XY(), {740, 1060})) << corner.x << " " << corner.y;
        // The canvas stands 100 in front of the camera, in both projections.
        EXPECT_NEAR(corner.z, 100, 0.01f);
        EXPECT_TRUE(near(camera->WorldToScreen(camera->ScreenToWorld({300, 400, 7})).XY(), {300, 400}));
        EXPECT_TRUE(near(camera->WorldToScreen(camera->ScreenRay({300, 400}).At(9)).XY(), {300, 400}));
        events->Move({640, 1010});
        EXPECT_TRUE(events->IsPointerOverUi());
        // The box's upper edge is at 1060 on the screen, so this point is 10 above it.
        events->Move({640, 1070});
        EXPECT_FALSE(events->IsPointerOverUi());
    }
    // Without a camera the canvas returns to its place in the world, with its centre at half the
    // screen's size.
    canvas->Get<Canvas>()->SetWorldCamera(nullptr);
    EXPECT_EQ(canvas->Position(), Vec3(540, 960));
}
