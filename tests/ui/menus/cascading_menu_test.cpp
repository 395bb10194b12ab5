/*
 * Drives a cascading menu by sending clicks to named entries and checks what is then shown. A
 * copied screen holds the button with its nested entries, a panel prefab and a blocker, and the
 * generator turns these into open panels. Lookup by name serves as the test for visibility,
 * because a hidden object isn't found. Each tap also runs some frames, so the checks see the menu
 * after it has opened or closed.
 */
#include "engine/core/engine_test.h"
#include "engine/scene/template.h"
#include "ui/menus/cascading_menu_generator.h"

using namespace game;
using engine::Object;
namespace Loop = engine::Loop;

// A menu with three entries. "More" has a submenu with two.
class CascadingMenuTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        const Object* original = engine::Template::Define("menu_test", R"({
            "name": "Screen", "Canvas": {}, "Graphic": {},
            "CascadingMenuGenerator": { "BaseMenuButton": "Menu", "MenuPrefab": "Panel", "Blocker": "Blocker" },
            "children": [
                { "name": "Blocker", "active": false, "rect": "Fill" },
                { "name": "Panel", "active": false, "rect": { "size": [100, 20] }, "Graphic": {}, "Mask": {}, "CascadingMenu": {} },
                { "name": "Menu", "rect": { "size": [100, 100] }, "Image": {}, "Button": {}, "children": [
                    { "name": "Bag", "rect": { "size": [200, 40] }, "Image": {}, "Button": {} },
                    { "name": "Letters", "rect": { "size": [180, 40] }, "Image": {}, "Button": {} },
                    { "name": "More", "rect": { "size": [200, 60] }, "Image": {}, "Button": {}, "children": [
                        { "name": "Credits", "rect": { "size": [200, 40] }, "Image": {}, "Button": {} },
                        { "name": "Help", "rect": { "size": [200, 40] }, "Image": {}, "Button": {} }] }] }
            ] })");
        screen = engine::Copy(original);
        Loop::Step();
    }
    static Object* Find(const char* name) { return Object::Find(name); }
    // The click goes straight to the object's handler, without a hit test, so the blocker can't
    // catch it. A failed ASSERT only leaves this helper; the calling test goes on.
    static void Tap(const char* name) {
        ASSERT_TRUE(Find(name)) << name;
        const engine::PointerEventData event;
        engine::Tell<engine::IClickHandler>(Find(name), &engine::IClickHandler::OnClick, event);
        Loop::RunFrames(12);
    }
    Object* screen;
};

TEST_F(CascadingMenuTest, ATapOpensTheMenuAndATapOnAnEntryClosesIt) {
    EXPECT_FALSE(Find("Bag"));
    Tap("Menu");
    ASSERT_TRUE(Find("Bag"));
    CascadingMenu* panel = Find("Bag")->Parent()->Get<CascadingMenu>();
    EXPECT_TRUE(panel->IsOpen);
    // The width is that of the widest entry plus a border, 200 + 28. The height is that of all
    // entries plus a border, 40 + 40 + 60 + 48 = 188.
    EXPECT_EQ(panel->Get<engine::RectTransform>()->Size(), (engine::Vec2{228, 188}));
    EXPECT_EQ(Find("Letters")->Get<engine::RectTransform>()->AnchoredPosition().y, -64);
    // Entries follow each other without a gap: from the centre of Letters to that of More it is 40
    // / 2 + 60 / 2 = 50, and -64 - 50 = -114.
    EXPECT_EQ(Find("More")->Get<engine::RectTransform>()->AnchoredPosition().y, -114);
    EXPECT_TRUE(Find("Blocker"));
    EXPECT_FALSE(Find("Menu")->Get<engine::Image>()->Enabled());

    Tap("Bag");
    EXPECT_FALSE(Find("Bag"));
    EXPECT_FALSE(Find("Blocker"));
    EXPECT_TRUE(Find("Menu")->Get<engine::Image>()->Enabled());
}

TEST_F(CascadingMenuTest, HidingTheScreenClosesAnOpenMenu) {
    Tap("Menu");
    ASSERT_TRUE(Find("Blocker"));
    // Keeps the pointer while the blocker is visible, as a lookup by name finds nothing once it is
    // hidden.
    Object* blocker = Find("Blocker");
    screen->SetActive(false);
    Loop::RunFrames(2);
    EXPECT_FALSE(blocker->ActiveSelf());
    screen->SetActive(true);
    Loop::RunFrames(2);
    EXPECT_FALSE(Find("Bag"));
    EXPECT_TRUE(Find("Menu")->Get<engine::Image>()->Enabled());
    // Hiding must also reset the state of the menu; if it still counted as open, this tap wouldn't
    // show the entries again.
    Tap("Menu");
    EXPECT_TRUE(Find("Bag"));
}

TEST_F(CascadingMenuTest, ATapBesideASubmenuOnlyClosesTheSubmenu) {
    Tap("Menu");
    Tap("More");
    ASSERT_TRUE(Find("Help"));
    EXPECT_FALSE(Find("Bag")->Get<engine::Button>()->Interactable());
    // Bag isn't interactable while the submenu is open, so this tap closes the submenu instead of
    // choosing Bag, and the first panel stays.
    Tap("Bag");
    EXPECT_FALSE(Find("Help"));
    EXPECT_TRUE(Find("Bag")->Get<engine::Button>()->Interactable());
    Tap("More");
    ASSERT_TRUE(Find("Help"));
    Tap("More");
    EXPECT_FALSE(Find("Help"));
    Tap("More");
    // Choosing an entry of the submenu closes the whole chain, so the entries of the first panel
    // disappear as well.
    Tap("Help");
    EXPECT_FALSE(Find("Bag"));
}
