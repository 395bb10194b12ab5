// Special scroll views: menus of panels, elements that stay visible, and drags that are passed on.
#include "engine/scene/template.h"
#include "engine/ui/input.h"
#include "engine/ui/layout.h"
#include "engine/ui/ui_test.h"
#include "ui/scroll/anchored_scroll_rect.h"
#include "ui/scroll/scroll_rect_drags.h"
#include "ui/scroll/scroll_rect_menu.h"

using namespace game;
namespace Loop = engine::Loop;
namespace Input = engine::Input;
using engine::Object;
using engine::Vec2;

class ScrollRectsTest : public UiTest {
protected:
    // The copy bears the last part of the template's name, so a path such as "/anchored" inside
    // the text only works if it matches `name`.
    Object* Make(const std::string& name, const std::string& text) {
        engine::Template::Define("test/" + name, text);
        Object* made = engine::Copy(engine::Template::Load("test/" + name), canvas);
        Loop::RunFrames(2);
        return made;
    }
    static void Drag(Vec2 way, int steps = 10) {
        const Vec2 from{540, 960};
        Input::Press(from);
        Loop::Step();
        for (int i = 1; i <= steps; ++i) {
            Input::Move(from + way * (float(i) / float(steps)));
            Loop::Step();
        }
        // The finger rests before it is lifted, so the release adds no momentum and the distances
        // below are exact.
        Loop::RunFrames(30);
        Input::Release(from + way);
        Loop::Step();
    }
    engine::SubscriptionOwner owner;
};

TEST_F(ScrollRectsTest, TheMenuStopsAtWholePanels) {
    auto* menu = Make("panels", R"({
        "rect": {"size": [1000, 800]}, "Graphic": {},
        "ScrollRectMenu": {"content": "Row", "vertical": false, "layoutGroup": "Row", "masterPanelWidth": 1000},
        "children": [{"name": "Row", "rect": {"dock": "LeftEdge", "size": [3000, 0]}, "HorizontalLayoutGroup": {}, "children": [
            {"LayoutElement": {"width": 1000}, "rect": {}}, {"LayoutElement": {"width": 1000}, "rect": {}},
            {"LayoutElement": {"width": 1000}, "rect": {}}]}]})")
                     ->Get<ScrollRectMenu>();
    std::string requested;
    // Records each request with the number that was asked for, whether it came from a button, a
    // drag or a call.
    menu->RegisterPanelIndexDelegate([&](int panel) { requested += std::to_string(panel) + " "; });
    menu->Initialise();
    const auto place = [&] {
        Loop::RunFrames(40);
        return menu->Content()->AnchoredPosition().x;
    };
    menu->MenuBarButtonClicked(1);
    menu->MenuBarButtonClicked(2);  // ignored: the menu is already moving
    // Panel n rests at -1000 * n, so this is panel 1; the request for panel 2 has been dropped and
    // isn't made up for later.
    EXPECT_NEAR(place(), -1000, 1);
    // 300 of 1000 units is too short, and the menu returns to its panel. The 600 units of the next
    // drag are enough to go on.
    Drag({-300, 0});
    EXPECT_NEAR(place(), -1000, 1);
    Drag({-600, 0});
    EXPECT_NEAR(place(), -2000, 1);
    menu->MoveToPanel(7, true);
    // The first 1 comes from the button, the second from the short drag that went back to panel 1,
    // and the 2 from the long drag. The 7 is reported although there are only panels 0 to 2, but
    // the current panel stays 2.
    EXPECT_EQ(requested, "1 1 2 7 ");
    EXPECT_EQ(menu->RefreshCurrentPanelId(), 2);
    menu->MoveToPanel(0, false);
    // Going inactive cuts the move off. The menu must then no longer count as moving, or it would
    // ignore the next request like the second button above.
    menu->GetObject()->SetActive(false);  // in the middle of the move
    menu->GetObject()->SetActive(true);
    menu->MoveToPanel(1, false);
    EXPECT_NEAR(place(), -1000, 1);
}

TEST_F(ScrollRectsTest, AnchoredElementsStayVisible) {
    Object* made = Make("anchored", R"({
        "rect": {"size": [1000, 800]}, "Graphic": {}, "AnchoredScrollRect": {"content": "Content", "horizontal": false},
        "children": [
            {"name": "Content", "rect": {"dock": "TopEdge", "size": [0, 3000]}, "children": [{
                "name": "Place", "rect": {"dock": "TopEdge", "position": [0, -300], "size": [0, 90]},
                "ScrollViewAnchor": {"ParentScrollRect": "/anchored", "AnchoredObjectTransform": "/anchored/Filter",
                    "UpperConstrainedAnchoredPosition": [0, -20, 0], "LowerConstrainedAnchoredPosition": [0, -700, 0]}}]},
            {"name": "Filter", "rect": {"dock": "TopEdge", "size": [0, 50]}}]})");
    auto* scroll = made->Get<AnchoredScrollRect>();
    const auto* filter = made->Child("Filter")->Get<engine::RectTransform>();
    // Scrolls the content and returns where the filter has come to rest.
    const auto at = [&](float scrolled) {
        scroll->Content()->SetAnchoredPosition({0, scrolled});
        Loop::RunFrames(2);
        return filter->AnchoredPosition().y;
    };
    // The filter is 50 units high in the template; it has taken over the height of its place in
    // the content.
    EXPECT_EQ(filter->Size().y, 90);
    EXPECT_EQ(at(0), -300);
    EXPECT_EQ(at(100), -200);
    // The filter moves with its place, -300 + 100 = -200, until it meets the upper limit: -300 +
    // 1000 = 700 is held at -20.
    EXPECT_EQ(at(1000), -20);
    scroll->ResetScrollRect();
    EXPECT_EQ(filter->AnchoredPosition().y, -300);

    scroll->Content()->SetSize(engine::Axis::Vertical, 300);
    scroll->CalculateContentBounds();
    // A content of 300 units is shorter than the view, so it is stretched to the 800 units of the
    // view, and clamping leaves it no way to move.
    EXPECT_EQ(scroll->Content()->Size().y, 800);
    EXPECT_EQ(scroll->MovementType(), engine::ScrollView::Movement::Clamped);
}

TEST_F(ScrollRectsTest, DragsAcrossAnInnerListMoveTheOuterOne) {
    // The inner list covers the first 1000 units of the outer one, so both drags begin on the
    // inner list, and their main direction decides which of the two moves.
    Object* outer = Make("embedded", R"({
        "rect": {"size": [1000, 800]}, "Graphic": {}, "ScrollView": {"content": "Wide", "vertical": false},
        "children": [{"name": "Wide", "rect": {"dock": "LeftEdge", "size": [3000, 0]}, "children": [{
            "name": "Inner", "rect": {"dock": "Left", "size": [1000, 800]}, "Graphic": {},
            "ScrollRectEmbedded": {"content": "High", "horizontal": false},
            "children": [{"name": "High", "rect": {"dock": "TopEdge", "size": [0, 3000]}}]}]}]})");
    const auto* wide = outer->Get<engine::ScrollView>()->Content().Get();
    const auto* high = outer->GetInChildren<ScrollRectEmbedded>()->Content().Get();
    Drag({-300, 40});  // the first tenth of the distance only shows that this is a drag
    // The first step of 30 units is used up, which leaves 300 - 30 = 270. The 40 units of upward
    // movement are dropped altogether instead of being shared out.
    EXPECT_NEAR(wide->AnchoredPosition().x, -270, 1);
    EXPECT_EQ(high->AnchoredPosition().y, 0);
    Drag({40, 300});
    EXPECT_NEAR(high->AnchoredPosition().y, 270, 1);
    EXPECT_NEAR(wide->AnchoredPosition().x, -270, 1);
}

TEST_F(ScrollRectsTest, AWrappedListIgnoresSidewaysDrags) {
    auto* list = Make("wrapped", R"({
        "rect": {"size": [1000, 800]}, "Graphic": {}, "ScrollRectWrapper": {"content": "High"},
        "children": [{"name": "High", "rect": {"dock": "TopEdge", "size": [0, 3000]}}]})")
                     ->Get<ScrollRectWrapper>();
    std::string events;
    list->ScrollRectBeginDragEvent.Add(&owner, [&] { events += "begin "; });
    list->ScrollRectEndDragEvent.Add(&owner, [&] { events += "end "; });
    Drag({-300, 30});
    EXPECT_EQ(events, "");
    Loop::RunFrames(5);
    // Starts with an empty record, whatever the frames after the sideways drag may have reported.
    events.clear();
    Drag({30, 300});
    // The end isn't reported with the release but some frames later, so only the beginning is on
    // record here.
    EXPECT_EQ(events, "begin ");
    Loop::RunFrames(5);
    EXPECT_EQ(events, "begin end ");
    EXPECT_NEAR(list->Content()->AnchoredPosition().y, 270, 1);

    events.clear();
    Drag({0, 100});
    Drag({0, 100});  // before the end of the first drag was reported
    // The second drag brings the outstanding end forward, so that begin and end always alternate;
    // its own end is still to come.
    EXPECT_EQ(events, "begin end begin ");
    // These steps are only 10 units long, and two of them pass before the list follows. Each drag
    // therefore moves it by 100 - 20 = 80, from 270 to 430.
    EXPECT_NEAR(list->Content()->AnchoredPosition().y, 270 + 2 * 80, 2);
}
