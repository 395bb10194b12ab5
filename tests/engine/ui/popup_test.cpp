/*
 * Checks a pop-up from opening to closing, what taps do meanwhile, and how text shrinks to fit its
 * box. The pop-up tests copy a small sheet with a panel, open it by code or through a button, run
 * frames until the motion is over, and then look at alpha, active objects and counters raised by
 * callbacks. Two of them set the global double tap time and put it back to 0 when they end. The
 * last two tests need only a text in a box.
 */
#include "engine/ui/popup.h"

#include "engine/anim/motion.h"
#include "engine/data/formats.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/clear_of.h"
#include "engine/ui/text.h"
#include "ui_test.h"

using namespace engine;

class PopupTest : public UiTest {
protected:
    // The copy starts inactive, so the pop-up is closed until a test opens it. Its root fills the
    // canvas and also catches taps beside the panel.
    Popup* Make() {
        const Object* original = Template::Make("Sheet", R"({
            "rect": "Fill", "Graphic": {}, "active": false, "Popup": "Panel",
            "children": [{ "name": "Panel", "rect": { "size": [600, 400] }, "Graphic": {} }]
        })",
                                                "popup_test");
        return Copy(original, canvas)->Get<Popup>();
    }
    SubscriptionOwner owner;
};

TEST_F(PopupTest, APopupOpensWithItsObjectAndReportsWhenItHasClosed) {
    Popup* popup = Make();
    int closed = 0;
    popup->Closed.Add(&owner, [&] { ++closed; });
    popup->GetObject()->SetActive(true);
    Loop::RunFrames(2);
    EXPECT_LT(popup->GetObject()->PoseAlpha(), 0.5f);
    Clock::SetScale(0);  // the pop-up also finishes opening in a paused game
    Loop::RunFrames(40);
    EXPECT_EQ(popup->GetObject()->PoseAlpha(), 1);

    popup->Close();
    // The second call must change nothing: Closed is expected to report once for both.
    popup->Close();
    Loop::RunFrames(2);
    // The object stays active while the closing motion plays; the end of the motion switches it
    // off.
    EXPECT_TRUE(popup->GetObject()->ActiveSelf());
    Loop::RunFrames(40);
    EXPECT_FALSE(popup->GetObject()->ActiveSelf());
    EXPECT_EQ(closed, 1);

    popup->Open();
    Loop::RunFrames(40);
    EXPECT_TRUE(popup->GetObject()->Child("Panel")->ActiveInHierarchy());
}

TEST_F(PopupTest, APopupCanBeReopenedWhileItIsClosing) {
    Popup* popup = Make();
    int closed = 0;
    popup->Closed.Add(&owner, [&] { ++closed; });
    popup->Open();
    Loop::RunFrames(40);
    popup->Close();
    Loop::RunFrames(2);
    popup->Open();
    Loop::RunFrames(40);
    EXPECT_TRUE(popup->GetObject()->Child("Panel")->ActiveInHierarchy());
    EXPECT_FALSE(popup->IsClosing());
    EXPECT_EQ(closed, 0);
}

TEST_F(PopupTest, AClosingPopupTakesNoTapsAndCoversWhatIsBelow) {
    int above = 0, below = 0;
    const auto add_button = [&](Object* parent, int& taps) {
        // The lambda refers to the caller's counter, not to the parameter, so it stays valid after
        // add_button returns.
        Panel("Button", parent)->Add<Button>()->Clicked.Add(&owner, [&taps] { ++taps; });
    };
    // Both buttons lie at the middle of the screen. This one is made before the pop-up and
    // therefore lies below it.
    add_button(canvas, below);
    Popup* popup = Make();
    add_button(popup->GetObject()->Child("Panel"), above);
    const auto tap = [] {
        Input::Press({540, 960});
        Input::Release({540, 960});
        Loop::RunFrames(1);
    };
    popup->Open();
    Loop::RunFrames(40);
    tap();
    EXPECT_EQ(above, 1);

    Input::Press({540, 960});
    Loop::RunFrames(1);
    popup->Close();
    // The press began while the pop-up was open, but the release comes after Close, so it must not
    // count as a click.
    Input::Release({540, 960});
    Loop::RunFrames(1);
    tap();
    EXPECT_EQ(above, 1);
    EXPECT_EQ(below, 0);

    popup->Open();  // the closing pop-up opens again
    tap();
    EXPECT_EQ(above, 2);
    Motion::Leave(popup->GetObject()->Child("Panel"));
    tap();
    EXPECT_EQ(above, 2);
}

TEST_F(PopupTest, TappingAgainAndAgainAtOnePlaceAgreesToNothing) {
    struct Restored {
        ~Restored() { Input::double_tap_time = 0; }
    } restored;
    Input::double_tap_time = 0.4;
    int agreed = 0;
    Popup* popup = Make();
    Panel("Ask", canvas)->Add<Button>()->Clicked.Add(&owner, [popup] { popup->Open(); });
    // Ask was made after the pop-up and would lie over it; a high index moves the pop-up to the
    // front.
    popup->GetObject()->SetSiblingIndex(10);
    Object* panel = popup->GetObject()->Child("Panel");
    // While the panel is centred, the buttons span y 910 to 1010 and 800 to 900. A finger at 960
    // would hit the first, and moving the panel up by 110 would only bring the second under it.
    for (const float height : {0.0f, -110.0f}) {
        Object* yes = Panel("Yes", panel, {0, height}, {200, 100});
        yes->Add<ClearOfFinger>();
        yes->Add<Button>()->Clicked.Add(&owner, [&agreed] { ++agreed; });
    }
    const auto tap = [](Vec2 at) {
        Input::Press(at);
        Input::Release(at);
        Loop::RunFrames(60);
    };
    for (int i = 0; i < 5; ++i) tap({540, 960});
    EXPECT_TRUE(popup->IsActiveAndEnabled());
    EXPECT_EQ(agreed, 0);
    // The button is looked up where it is now, which shows that it still works after making room
    // for the finger.
    tap(RectTransform::Of(panel->Child("Yes"))->ScreenPoint({}));
    EXPECT_EQ(agreed, 1);
    popup->Close();
    Loop::RunFrames(60);
    popup->Open();  // by code, not by a tap
    Loop::RunFrames(60);
    EXPECT_EQ(panel->LocalPosition().y, 0);
}

TEST_F(PopupTest, PriceButtonsAvoidTheFingerButStayOnTheScreen) {
    struct Restored {
        ~Restored() { Input::double_tap_time = 0; }
    } restored;
    Input::double_tap_time = 0.4;
    Popup* popup = Make();
    // Covers the whole screen, so a tap at each tested height opens the pop-up.
    Panel("Ask", canvas, {}, {1080, 1920})->Add<Button>()->Clicked.Add(&owner, [popup] { popup->Open(); });
    popup->GetObject()->SetSiblingIndex(10);
    RectTransform* panel = RectTransform::Of(popup->GetObject()->Child("Panel"));
    std::vector<RectTransform*> shelf;
    for (int row = 0; row < 3; ++row) {
        shelf.push_back(Box("Price", panel->GetObject(), {}, {500, 90}));
        shelf.back()->GetObject()->Add<ClearOfFinger>();
    }
    const auto expect_on_screen = [&](const std::string& when) {
        for (const RectTransform* price : shelf) {
            const Vec2 middle = price->ScreenPoint({});
            // A price is 90 high, so a middle at least 45 from both edges keeps all of it on the
            // screen.
            EXPECT_TRUE(middle.y >= 45 && middle.y <= 1875) << when << ": a price is off the screen, at " << middle.y;
        }
    };
    for (const float height : {300.0f, 900.0f, 1700.0f})
        for (float finger = 60; finger < 1900; finger += 60) {
            panel->SetSizeDelta({600, height});
            // With a height of 300 the prices lie at -100, 0 and 100; with 900 at -400, -100 and
            // 200. The lowest ends 5 units above the panel's lower edge.
            for (size_t row = 0; row < shelf.size(); ++row)
                shelf[row]->SetAnchoredPosition({0, 50 - height / 2 + float(row) * height / 3});
            Input::Press({540, finger});
            Input::Release({540, finger});
            Loop::RunFrames(30);
            const std::string when = "finger at " + std::to_string(finger) + ", panel of " + std::to_string(height);
            expect_on_screen(when);
            for (const RectTransform* price : shelf)
                EXPECT_GT(std::abs(price->ScreenPoint({}).y - finger), 45)
                    << when << ": another tap at the same place would buy something";
            panel->SetSizeDelta({600, 1800});  // its content has grown
            Loop::RunFrames(2);
            expect_on_screen(when + " that grows");
            popup->Close();
            Loop::RunFrames(60);
        }
}

TEST_F(UiTest, ATextThatIsMuchTooLongShrinksToTwoThirds) {
    auto* text = Box("Name", canvas, {}, {200, 60})->GetObject()->Add<Text>();
    text->SetFontSize(50);
    text->SetWraps(false);
    text->SetContent("Streichholzschachtel");
    const float full = text->PreferredSize().x;
    EXPECT_GT(full, 320);
    text->SetShrinks(true);
    // Two thirds of a width over 320 is still more than the 200 of the box, so the text stops
    // shrinking before it fits.
    EXPECT_LT(text->PreferredSize().x, full * 0.7f) << "the text shrinks to two thirds";
    text->SetContent("Owl");
    EXPECT_EQ(text->Layout().Style().size, 50);
}

TEST_F(UiTest, AWordThatIsSlightlyTooLongGetsSmallerAndIsntBroken) {
    auto* text = Box("Name", canvas, {}, {1000, 200})->GetObject()->Add<Text>();
    text->SetWraps(true);
    text->SetShrinks(true);
    text->SetContent("Owl");
    const float line = text->Measure(Axis::Vertical).preferred;
    text->SetContent("Lampensteine");
    for (const float missing : {0.5f, 5.f, 40.f}) {
        // The box is 1000 wide again at this point, so PreferredSize gives the full width. Without
        // the reset at the end of the round, the next one would measure a word that has already
        // shrunk.
        text->GetRect()->SetSizeDelta({text->PreferredSize().x - missing, 200});
        EXPECT_EQ(text->Layout().LineCount(), 1) << missing;
        EXPECT_LE(text->Measure(Axis::Vertical).preferred, line) << missing;
        text->GetRect()->SetSizeDelta({1000, 200});
    }
}
