// A long column with tabs for its sections, and rows that fade out.
#include "engine/anim/animator.h"
#include "engine/scene/template.h"
#include "engine/ui/rearrange.h"
#include "engine/ui/section_tabs.h"
#include "engine/ui/slider.h"
#include "ui_test.h"

using namespace engine;

// Three sections are stacked with gaps of 20: Today from 0 to 800, Boxes from 820 to 1620, Eggs
// from 1640 to 1940. The window is 1000 high, so the list scrolls by at most 940.
class SectionsTest : public UiTest {
protected:
    void SetUp() override {
        UiTest::SetUp();
        market = Copy(Template::Define("tests/market", R"({
            "name": "Market", "rect": "Fill",
            "children": [
                {
                    "name": "Tabs", "rect": { "dock": "TopEdge", "size": [0, 100] }, "ToggleGroup": {},
                    "SectionTabs": { "scroll": "/Market/Goods", "sections": ["/Market/Goods/Things/Today", "/Market/Goods/Things/Boxes", "/Market/Goods/Things/Eggs"] },
                    "children": [{ "name": "1", "Graphic": {}, "Toggle": { "on": true } }, { "name": "2", "Graphic": {}, "Toggle": {} }, { "name": "3", "Graphic": {}, "Toggle": {} }]
                },
                {
                    "name": "Goods", "rect": { "size": [1000, 1000] }, "Graphic": {}, "ScrollView": { "content": "Things", "horizontal": false },
                    "children": [{
                        "name": "Things", "rect": "TopEdge", "VerticalLayoutGroup": { "spacing": 20 }, "SizeFitter": { "vertical": "Preferred" },
                        "children": [
                            { "name": "Today", "rect": { "size": [900, 800] } }, { "name": "Boxes", "rect": { "size": [900, 800] } }, { "name": "Eggs", "rect": { "size": [900, 300] } }
                        ]
                    }]
                }
            ]})"),
                      canvas);
        scroll = market->Child("Goods")->Get<ScrollView>();
        tabs = market->Child("Tabs")->Get<ToggleGroup>();
        // A few frames let the column be laid out before a test measures it.
        Loop::RunFrames(3);
    }
    Object* Part(const char* name) { return market->Child("Goods/Things")->Child(name); }
    // The content moves up as the list scrolls down, so this grows from 0 at the top.
    float Scrolled() const { return scroll->Content()->AnchoredPosition().y; }

    Object* market = nullptr;
    ScrollView* scroll = nullptr;
    ToggleGroup* tabs = nullptr;
};

TEST_F(SectionsTest, TabsScrollToTheirSectionAndFollowTheScrolling) {
    EXPECT_EQ(Scrolled(), 0) << "the tab that is on at first doesn't scroll the list";
    tabs->Choose(1);
    Loop::RunFrames(5);
    EXPECT_GT(Scrolled(), 0);
    EXPECT_LT(Scrolled(), 700) << "the list scrolls gradually";
    Loop::RunFrames(40);
    // A section that is scrolled to stops 26 units below the top of the window.
    EXPECT_FLOAT_EQ(Scrolled(), 820 - 26);
    for (const auto& [place, tab] : {std::pair(400.0f, 0), {700.0f, 1}, {900.0f, 1}}) {
        // The normalized position is 1 at the top and 0 at the end, so 700 becomes 1 - 700 / 940,
        // about 0.26.
        scroll->SetNormalizedPosition({0, 1 - place / 940});
        Loop::RunFrames(2);
        EXPECT_EQ(tabs->Choice(), tab) << "after scrolling to " << place << ", this section fills most of the window";
    }
    tabs->Choose(2);
    Loop::RunFrames(40);
    // Eggs would need 1640 - 26 = 1614, beyond the limit of 940. Boxes still shows 680 units there
    // and Eggs 300, yet the tab of Eggs must stay on.
    EXPECT_FLOAT_EQ(Scrolled(), 1940 - 1000) << "the list scrolls only to the end of its content";
    EXPECT_EQ(tabs->Choice(), 2);

    Input::Wheel({540, 960}, {0, 50});
    Loop::RunFrames(60);
    EXPECT_EQ(tabs->Choice(), 0);
    tabs->Choose(2);
    Loop::RunFrames(2);
    scroll->StopMovement();  // as if the player had stopped the list half-way
    Loop::RunFrames(2);
    // The list had hardly left the top, so the tab goes back to the section in sight.
    EXPECT_EQ(tabs->Choice(), 0);
    Input::Wheel({540, 960}, {0, -50});
    Loop::RunFrames(60);
    EXPECT_EQ(tabs->Choice(), 2);
}

TEST_F(SectionsTest, AListOpensAtAChildEvenIfOthersAreAddedInTheSameFrame) {
    scroll->ScrollTo(Part("Boxes"));
    EXPECT_FLOAT_EQ(Scrolled(), 820 - 26);
    Box("First", Part("Today")->Parent(), {}, {900, 500})->GetObject()->SetSiblingIndex(0);  // later in the same frame
    Loop::Step();
    // The new row and its gap push Boxes down by 500 + 20. The list follows the child it was sent
    // to, not the offset found at first; 1314 is still within the new limit of 1460.
    EXPECT_FLOAT_EQ(Scrolled(), 820 + 520 - 26);
    Loop::RunFrames(10);
    EXPECT_FLOAT_EQ(Scrolled(), 820 + 520 - 26);
}

TEST_F(SectionsTest, ARowThatLeavesFadesAndTheOthersCloseTheGap) {
    const Object* below = Part("Boxes");
    const auto place = [&] { return below->WorldMatrix().origin.y; };
    const float before = place();
    FadeOutRow(Part("Today"));
    Loop::RunFrames(3);
    EXPECT_LT(Part("Today")->PoseAlpha(), 1);
    // The row first fades in place; the gap closes later.
    EXPECT_EQ(place(), before);
    float step = 0, last = before;
    for (int frame = 0; frame < 60; ++frame) {
        Loop::Step();
        // Keeps the largest move within one frame, which tells a smooth closing of the 820 units
        // from a jump.
        step = std::max(step, std::abs(place() - last));
        last = place();
    }
    EXPECT_FLOAT_EQ(place(), before + 820);
    EXPECT_LT(step, 200) << "the rows below never jump";
    EXPECT_FALSE(Part("Today")->ActiveSelf());
    EXPECT_EQ(Part("Today")->PoseAlpha(), 1) << "the row is opaque when it is shown again";
}

TEST_F(SectionsTest, AClipMovesASlider) {
    Object* bar = Panel("Bar", canvas);
    auto* slider = bar->Add<Slider>();
    slider->SetFillRect(Box("Fill", bar));
    ClipSet::Define(
        "tests/filling",
        R"({"clips": {"fill": {"moves": [{"move": "Slider.value", "from": 0, "to": 1, "for": 1, "ease": "Linear"}]}}})");
    auto* animator = bar->Add<Animator>();
    animator->SetClips("tests/filling");
    Loop::Step(0.5);
    // Half of a linear second gives the value 0.5, and the slider puts the right anchor of its
    // fill there. The test never starts the clip: setting the clips is enough.
    EXPECT_NEAR(slider->FillRect()->AnchorMax().x, 0.5f, 0.05f);
}
