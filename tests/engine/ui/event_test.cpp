/*
 * Checks which objects receive presses, clicks, drags and gestures, in which order, and which taps
 * are refused because the player can't have meant them. Small components write each event with the
 * name of their object into one global string, and a helper runs a frame and takes that string, so
 * an expectation covers the events of one frame. Input is queued and takes effect with the next
 * frame. Many tests switch on a double tap time for their own duration, because it is zero
 * otherwise. The gesture tests add recognizers to the same scene, and the last part works with a
 * finger that programs control by name.
 */
#include "engine/anim/motion.h"
#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/finger.h"
#include "engine/ui/gesture.h"
#include "engine/ui/tap_to_hurry.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "ui_test.h"

using namespace engine;

namespace {

std::string story;

// Has no drag handler, so the drag events of a touch that begins here go to the Dragger on the
// list above it.
struct Pushable : Component, IPressHandler, IClickHandler, IHoverHandler {
    void Say(const char* what) { story += Name() + what + " "; }
    void OnPress(const PointerEventData&) override { Say(":press"); }
    void OnRelease(const PointerEventData&) override { Say(":release"); }
    void OnClick(const PointerEventData&) override { Say(":click"); }
    void OnEnter(const PointerEventData&) override { Say(":enter"); }
    void OnExit(const PointerEventData&) override { Say(":exit"); }
};

struct Dragger : Component, IDragHandler {
    void OnPrepareDrag(const PointerEventData&) override { story += Name() + ":prepare "; }
    void OnBeginDrag(const PointerEventData&) override { story += Name() + ":begin "; }
    void OnDrag(const PointerEventData& event) override {
        // Writes the horizontal part alone, so a vertical drag appears as "drag0".
        story += Name() + ":drag" + std::to_string(int(event.delta.x)) + " ";
    }
    void OnEndDrag(const PointerEventData& event) override {
        story += Name() + ":end ";
        thrown = event.velocity;
    }
    Vec2 thrown;
};

class EventTest : public UiTest {
protected:
    void SetUp() override {
        UiTest::SetUp();
        story.clear();
        // The list covers 140 to 940 in x and 560 to 1360 in y. Play and Quit lie in it at x = 440
        // and 640, and on_list is a place above both.
        list = Panel("List", canvas, {}, {800, 800});
        list->Add<Dragger>();
        play = Panel("Play", list, {-100, 0});
        play->Add<Pushable>();
        // A touch in the middle of Play hits this label first and has to be passed on to its
        // parent.
        Panel("Label", play, {}, {50, 50});
        Panel("Quit", list, {100, 0})->Add<Pushable>();
    }
    static constexpr Vec2 on_play{440, 960}, on_quit{640, 960}, on_list{540, 1200};

    std::string Frame() {
        // Takes the string and leaves it empty, so the next expectation starts from nothing.
        Loop::Step();
        return std::exchange(story, "");
    }
    std::string Tap(Vec2 at) {
        Input::Press(at);
        Input::Release(at);
        return Frame();
    }

    Object* list = nullptr;
    Object* play = nullptr;
};

// Sets the double tap time to 0.4 seconds for the life of the object. The other tests tap without
// pauses and depend on the 0 that the destructor puts back, even after a failed assertion.
struct AsInWindow {
    AsInWindow() { Input::double_tap_time = 0.4; }
    ~AsInWindow() { Input::double_tap_time = 0; }
};

}  // namespace

TEST_F(EventTest, AClickComesWhenTheButtonIsReleasedWhereItWasPressed) {
    // The list gets its prepare event during the press, before anyone knows whether a drag will
    // follow.
    EXPECT_EQ(Tap(on_play), "Play:enter Play:press List:prepare Play:release Play:click ");
    Input::Press(on_play);
    Frame();
    Input::Release({440, 945});  // still over the button
    EXPECT_EQ(Frame(), "Play:release Play:click ");
    Input::Press(on_play);
    Frame();
    // The way from Play to Quit is 200 long and would begin a drag. With this threshold it stays a
    // press, so the missing click is due to the other place.
    events->SetDragThreshold(1000);
    Input::Release(on_quit);
    EXPECT_EQ(Frame(), "Play:exit Quit:enter Play:release ");
}

TEST_F(EventTest, ADoubleTapDoesntReachWhatItsFirstHalfHasOpenedOrUncovered) {
    const AsInWindow as_in_window;
    Tap(on_play);
    // The pointer never left the button, so there is no second enter.
    EXPECT_EQ(Tap(on_play), "Play:press List:prepare Play:release Play:click ") << "the same button gets both taps";
    EXPECT_NE(Tap(on_quit).find("Quit:click"), std::string::npos)
        << "a tap at another place isn't part of the double tap";

    Panel("Over", canvas, {}, {800, 800})->Add<Pushable>();  // as if the first tap had opened it
    // The new panel lies under the pointer and notices it, but the press is withheld.
    EXPECT_EQ(Tap(on_quit), "Quit:exit Over:enter ");
    // A frame lasts 1/30 second here, so this is a full second and the double tap time is over.
    Loop::RunFrames(30);
    EXPECT_EQ(Tap(on_quit), "Over:press Over:release Over:click ");

    Object::Find("Over")->Destroy();  // as if the first tap had closed it
    int taps = 0;
    TapGesture below;
    // Adds 1 for a completed tap and 0 for any other change of state.
    below.Changed.Add(&below, [&](const Gesture& tap) { taps += tap.State() == GestureState::Ended; });
    below.BindTo(list);
    Gestures::Add(below);
    // Comes right after the tap on Over, within the 0.4 seconds.
    Tap(on_quit);
    EXPECT_EQ(taps, 0) << "the tap was meant for the panel that has just closed";
    Loop::RunFrames(30);
    Tap(on_quit);
    EXPECT_EQ(taps, 1);
}

// A button appears in different ways while a finger taps at its place. Times are in seconds since it appeared.
TEST_F(EventTest, ATapOnlyCountsForAButtonThatThePlayerCanHaveSeen) {
    const AsInWindow as_in_window;
    // Stands at the same place as Quit and above it, so a tap at on_quit hits this button.
    Object* price = Panel("Price", canvas, {100, 0});
    price->Add<Button>();
    auto* mark = price->Add<Deliberate>();
    auto* group = price->Add<CanvasGroup>();
    auto* words = Box("Words", price)->GetObject()->Add<Text>();
    words->SetTakesTaps(false);
    price->Get<Button>()->SetCaption(words);
    Object* cover = Panel("Cover", canvas, {100, 0});
    // A later sibling lies on top, so the active cover takes the taps away from the price.
    cover->Add<Button>();
    cover->SetActive(false);
    const auto move = [&](float height) { RectTransform::Of(price)->SetAnchoredPosition({100, height}); };
    // With false, show() brings about the state before the change, and with true it makes the
    // button appear. RenewAll() has no state before, so its false does nothing.
    const struct {
        const char* change;
        std::function<void(bool)> show;
    } ways[] = {{"it becomes active", [&](bool on) { price->SetActive(on); }},
                {"it fades in", [&](bool on) { group->SetAlpha(on ? 1 : 0); }},
                {"it slides under the finger", [&](bool on) { move(on ? 0 : 300); }},
                {"its words change", [&](bool on) { words->SetContent(on ? "Buy" : "Look"); }},
                {"RenewAll() is called", [&](bool on) { on ? Deliberate::RenewAll(canvas) : void(); }},
                {"its cover disappears", [&](bool on) { cover->SetActive(!on); }}};
    // Two examples: after {0.1, 0.4} the last tap counts, as the player had 0.4 seconds to see the
    // button. In "taps by habit" the tap at 1.6 continues a beat of 0.5 seconds that began before
    // the button was there, so it counts if the button is free but not if it is costly. A pause of
    // 0.7 seconds before the last tap makes it count for both.
    const struct {
        const char* habit;
        std::vector<double> taps;  // their times; the last tap is judged
        // Whether that tap counts on a button that costs nothing, and on one that may cost something.
        bool counts_if_free, counts_if_costly;
    } players[] = {{"taps before they can have seen it", {0.1}, false, false},
                   {"taps once", {0.3}, true, true},
                   {"tries again", {0.1, 0.4}, true, true},
                   {"taps calmly", {-0.5, 0.3}, true, true},
                   {"taps twice", {-0.1, 0.1}, false, false},
                   {"taps twice, slowly", {-0.05, 0.35}, false, false},
                   {"keeps tapping", {-0.3, 0.1, 0.4, 0.7}, false, false},
                   {"keeps tapping, and means it", {-0.3, 0.1, 0.4, 0.7, 0.9}, true, true},
                   {"keeps tapping fast, and means it", {-0.1, 0.05, 0.2, 0.35, 0.5, 0.65, 0.85}, true, true},
                   {"taps by habit", {-0.9, -0.4, 0.1, 0.6, 1.1, 1.6}, true, false},
                   {"taps by habit, calmly", {-1.4, -0.6, 0.3}, true, false},
                   {"taps by habit, and stops", {-0.9, -0.4, 0.1, 0.6, 1.3}, true, true}};
    const auto expect = [&](const std::string& situation, const std::vector<double>& taps,
                            const std::function<void(bool)>& show, bool counts) {
        show(false);
        int clicks = 0, before = 0;
        // The listener refers to the local counter, so its subscription has to end with this call.
        const SubscriptionOwner owner;
        price->Get<Button>()->Clicked.Add(&owner, [&] { ++clicks; });
        // Two seconds leave room for the earliest tap at -1.4 and separate it from the taps of the
        // situation before.
        const double appears = Clock::RealNow() + 2;
        const auto wait = [&](double until) {
            while (Clock::RealNow() < appears + until) Loop::Step();
        };
        bool is_there = false;
        for (const double at : taps) {
            // Shows the button once, at time 0, before the first tap that comes later. Taps with
            // negative times hit the place while the button isn't there yet.
            if (at > 0 && !std::exchange(is_there, true)) wait(0), show(true);
            wait(at);
            // Is overwritten at each tap, so the comparison below judges the last one alone.
            before = clicks;
            Tap(on_quit);
        }
        EXPECT_EQ(clicks > before, counts) << situation;
        // A refused tap must not look like a broken button: it has to nod.
        if (!counts) EXPECT_TRUE(Motion::IsMoving(price, "nod")) << situation;
    };
    // Six changes, twelve players and two kinds of button make 144 situations.
    for (const auto& [change, show] : ways)
        for (const auto& [habit, taps, counts_if_free, counts_if_costly] : players)
            for (const bool costs : {false, true}) {
                mark->guards = costs ? Deliberate::Guard::Owned : Deliberate::Guard::Nothing;
                const std::string button = costs ? "a costly button: " : "a free button: ";
                expect(button + change + ", and the player " + habit, taps, show,
                       costs ? counts_if_costly : counts_if_free);
            }
}

// While a button pulses, its edge moves to and fro below a finger that stays in place.
TEST_F(EventTest, APulsingButtonTakesTapsAtItsEdge) {
    const AsInWindow as_in_window;
    constexpr Vec2 kHalfSize{200, 75};
    // The first entry is the centre, and the others are the four sides.
    for (const Vec2 edge : {Vec2{0, 0}, {-1, 0}, {1, 0}, {0, 1}, {0, -1}})
        for (const float inside : {2.0f, -2.0f}) {
            Object* button = Panel("Late", canvas, {}, kHalfSize * 2);
            button->Add<Button>();
            button->Add<Deliberate>()->guards = Deliberate::Guard::Nothing;
            button->SetActive(false);
            bool is_clicked = false;
            const SubscriptionOwner owner;
            button->Get<Button>()->Clicked.Add(&owner, [&] { is_clicked = true; });
            // For the right side and inside = 2 the finger is at x = 540 + 198 = 738. With -2 it
            // is at 742, outside the button at rest, whose edge is at 740, but inside it at its
            // largest, when the edge is at 750.
            const Vec2 finger = Vec2{540, 960} + edge * (kHalfSize - Vec2{inside, inside});
            Loop::RunFrames(90);
            // The first two taps hit the empty place. The button appears just before the third, to
            // a player who is already tapping.
            for (int tap = 0; tap < 8; ++tap) {
                if (tap == 2) {
                    button->SetActive(true);
                    Motion::Repeat(button, "pulse", 0.4f, [](float way) {
                        // The sine makes the button grow by up to 5 percent, 10 units on each side
                        // and 3.75 above and below.
                        const float size = 1 + 0.05f * std::sin(way * kPi);
                        return Pose{.scale = {size, size}};
                    });
                }
                Tap(finger);
                Loop::RunFrames(15);
            }
            EXPECT_TRUE(is_clicked) << edge.x << " " << edge.y << ", " << inside << " pixels inside the edge";
            button->Destroy();
        }
}

TEST_F(EventTest, TapsCountWhenThePlayerKeepsTappingTheSameButton) {
    const AsInWindow as_in_window;
    for (const auto guards : {Deliberate::Guard::Nothing, Deliberate::Guard::Owned}) {
        play->Add<Deliberate>()->guards = guards;
        Loop::RunFrames(120);
        for (int tap = 0; tap < 5; ++tap) {
            // The second tap follows 0.3 seconds after the first and could be the other half of a
            // double click, so the guarded button leaves it out. From the third tap on the player
            // clearly means it.
            const bool may_be_half_a_click = tap == 1 && guards == Deliberate::Guard::Owned;
            EXPECT_EQ(Tap(on_play).find("Play:click") == std::string::npos, may_be_half_a_click) << tap;
            Loop::RunFrames(8);
        }
        // The next round adds a component with another guard, so this one has to go first.
        play->Get<Deliberate>()->Destroy();
    }
    Object* page = nullptr;
    for (int number = 0; number < 5; ++number) {  // each page has an arrow of its own at the same place
        if (page) page->Destroy();
        page = Panel("Page", canvas);
        Panel("Next", page, {100, 0})->Add<Pushable>();
        // The taps follow each other within the double tap time and still count, although the
        // button is a new object each time. The panel Over in the double tap test got none.
        EXPECT_NE(Tap(on_quit).find("Next:click"), std::string::npos) << number;
        Loop::RunFrames(8);
    }
}

TEST_F(EventTest, TapsStillCountWhenAPriceRisesButNotWhenTheWordsChange) {
    const AsInWindow as_in_window;
    Object* feed = Panel("Feed", canvas, {100, 0});
    auto* button = feed->Add<Button>();
    feed->Add<Deliberate>();
    auto* words = Box("Words", feed)->GetObject()->Add<Text>();
    words->SetTakesTaps(false);
    button->SetCaption(words);
    std::string bought;
    button->Clicked.Add(button, [&] { bought += words->Content() + " "; });
    // Changes the words after the tap, so the listener still reads the old ones, and waits about
    // half a second.
    const auto tap = [&](const char* next) {
        Tap(on_quit);
        words->SetContent(next);
        Loop::RunFrames(15);
    };
    words->SetContent("9");
    Loop::RunFrames(60);
    // The first tap buys at "9" and then shows "10", and so on up to "1,200". The fourth one
    // brings "Leave", and the remaining four taps hit the new words and must buy nothing.
    for (const char* next : {"10", "1,100", "1,200", "Leave", "Leave", "Leave", "Leave", "Leave"}) tap(next);
    EXPECT_EQ(std::exchange(bought, ""), "9 10 1,100 1,200 ");
    // Doubles the pause to about a second, which is enough for the new words to count as seen.
    Loop::RunFrames(15);
    tap("Leave");
    EXPECT_EQ(bought, "Leave ") << "after a pause, the button with the new words takes taps";
}

TEST_F(EventTest, AButtonThatChangesDuringThePressIsntClicked) {
    const AsInWindow as_in_window;
    play->Add<Deliberate>();
    for (const bool changes : {false, true}) {
        Loop::RunFrames(60);
        Input::Press(on_play);
        Frame();
        // Press and release are at the same place, so the change in between is all that can
        // prevent the click.
        if (changes) Deliberate::RenewAll(play);
        Input::Release(on_play);
        EXPECT_EQ(Frame().find("Play:click") == std::string::npos, changes);
    }
}

TEST_F(EventTest, AClickThatOnlyGivesTheWindowTheFocusBuysNothing) {
    const AsInWindow as_in_window;
    auto* mark = play->Add<Deliberate>();
    for (const auto guards : {Deliberate::Guard::Nothing, Deliberate::Guard::Owned}) {
        mark->guards = guards;
        // The click that brings the window back may do something harmless, but it must not spend
        // what the player owns.
        const bool counts = guards == Deliberate::Guard::Nothing;
        const auto clicks = [&] { return Tap(on_play).find("Play:click") != std::string::npos; };
        Loop::RunFrames(60);
        Input::NoteWindowReturn();
        Frame();
        EXPECT_EQ(clicks(), counts);
        // With the frame of the click this makes 0.3 seconds, within the double tap time.
        Loop::RunFrames(8);
        EXPECT_EQ(clicks(), counts) << "this may be the second half of the click that gave the window the focus";
        Loop::RunFrames(9);
        EXPECT_TRUE(clicks()) << "the third click must count";

        Loop::RunFrames(60);
        Input::NoteWindowReturn();
        // 0.3 seconds after the return the click is no longer taken for its cause.
        Loop::RunFrames(9);
        EXPECT_TRUE(clicks()) << "the click must count if the window already had the focus";

        Loop::RunFrames(60);
        Input::Press(on_play);
        Input::NoteWindowReturn();  // some desktops report the focus only after the press
        Frame();
        // The long hold must not help: the press is what gave the window the focus.
        Loop::RunFrames(30);
        Input::Release(on_play);
        EXPECT_EQ(Frame().find("Play:click") != std::string::npos, counts);
    }
}

TEST_F(EventTest, AKeyPressEndsADoubleClick) {
    const AsInWindow as_in_window;
    Tap(on_play);
    Tap(on_play);
    EXPECT_TRUE(Input::MayEndDoubleClick());
    Input::KeyDown(Input::Key::Escape);
    Frame();
    // The key shows that the player has done something else since the tap, so the next tap starts
    // anew.
    EXPECT_FALSE(Input::MayEndDoubleClick());
}

TEST_F(EventTest, QuickTapsToggleASwitchOnlyOnce) {
    const AsInWindow as_in_window;
    const auto* toggle = Panel("Switch", canvas, {100, 0})->Add<Toggle>();
    for (const bool on : {true, false}) {
        Loop::RunFrames(30);
        // The four taps are 0.3 seconds apart. The first one changes the switch, and the others
        // must not change it back, although it has no Deliberate.
        for (int tap = 0; tap < 4; ++tap) {
            Tap(on_quit);
            Loop::RunFrames(8);
            EXPECT_EQ(toggle->IsOn(), on);
        }
    }
}

TEST_F(EventTest, ASecondTapOnTheNeighbouringButtonCounts) {
    const AsInWindow as_in_window;
    // The distances are in inches, as a finger would measure them. The buttons are 0.18 inches
    // wide with their centres 0.2 apart, so two taps on neighbours are almost at the same place
    // and have to be told apart by the button they hit.
    const float inch = Device().pixels_per_inch;
    const Vec2 beside = on_play + Vec2{0.2f * inch, 0};
    play->Add<Deliberate>();
    RectTransform::Of(play)->SetSize({0.18f * inch, 100});
    Object* next = Panel("Next", list, {-100 + 0.2f * inch, 0}, {0.18f * inch, 100});
    next->Add<Pushable>();
    next->Add<Deliberate>();
    Loop::RunFrames(60);
    Tap(on_play);
    Loop::RunFrames(10);
    EXPECT_NE(Tap(beside).find("Next:click"), std::string::npos) << "both buttons were on screen before the first tap";
    EXPECT_NE(Tap(on_play).find("Play:click"), std::string::npos);

    next->SetActive(false);
    Loop::RunFrames(60);
    Tap(on_play);
    next->SetActive(true);
    // The button has been there for about 0.2 seconds, too short to have been seen.
    Loop::RunFrames(5);
    EXPECT_EQ(Tap(beside).find("Next:click"), std::string::npos) << "the neighbouring button has only just appeared";
}

TEST_F(EventTest, ADragCanBeginOnAButtonThatRefusesTaps) {
    const AsInWindow as_in_window;
    play->Add<Deliberate>();
    for (int flick = 0; flick < 3; ++flick) {
        // Makes the button count as new just before the press, so that it refuses a tap. The list
        // must still be able to take over the touch.
        Deliberate::RenewAll(play);
        Input::Press(on_play);
        Frame();
        Input::Move(on_play + Vec2{0, 60});
        EXPECT_NE(Frame().find("List:drag"), std::string::npos);
        Input::Release(on_play + Vec2{0, 60});
        EXPECT_NE(Frame().find("List:end"), std::string::npos);
    }
}

TEST_F(EventTest, ADragEndsWithTheSpeedOfTheRelease) {
    for (const bool rests : {false, true}) {
        Input::Press(on_list);
        // 30 units in 1/30 second would be 900 per second. The tolerance accepts 500 to 900, so a
        // smoothed speed passes.
        for (int i = 1; i <= 5; ++i) {
            Frame();
            Input::Move(on_list + Vec2{0, 30} * float(i));
        }
        // The finger stays down without moving, and the earlier speed has to be forgotten by the
        // release.
        if (rests) Loop::RunFrames(6);
        Frame();
        Input::Release(on_list + Vec2{0, 150});
        Frame();
        EXPECT_NEAR(list->Get<Dragger>()->thrown.y, rests ? 0 : 700, 200);
    }
}

namespace {
Routine Show() {
    // The waits add up to 300 seconds, so within this test the sequence can end only by being
    // hurried. One tap has to get past all three of them.
    for (int i = 0; i < 3; ++i) co_await Seconds(100);
}
}  // namespace

TEST_F(EventTest, ATapOnTheBackgroundEndsASequenceEarly) {
    auto* ground = list->Add<TapToHurry>();
    const Sequence show = ground->Run(ground, Show());
    Tap(on_play);  // a tap on a button doesn't count as one on the background
    Loop::RunFrames(5);
    EXPECT_TRUE(show);
    Tap(on_list);
    Loop::RunFrames(5);
    EXPECT_FALSE(show);
}

TEST_F(EventTest, ADragThatBeginsOnAButtonMovesTheListAroundIt) {
    Input::Press(on_play);
    Frame();
    Input::Move(on_play + Vec2{10, 0});
    EXPECT_EQ(Frame(), "") << "a movement below the threshold must not begin a drag";
    Input::Move(on_play + Vec2{25, 0});
    // The press is given up without a click once the threshold is passed. The first step counts
    // from the last position, 25 - 10 = 15, not from the place of the press.
    EXPECT_EQ(Frame(), "Play:release List:begin List:drag15 ");
    Input::Move(on_play + Vec2{30, 0});
    EXPECT_EQ(Frame(), "List:drag5 ");
    Input::Release(on_play);
    // The finger is back over the button, but the drag has taken the touch and no click follows.
    EXPECT_EQ(Frame(), "List:end ");
}

TEST_F(EventTest, TheGateIsAskedOnceForEachPressAndClick) {
    std::string asked;
    std::string refused;
    bool drags = true;
    // The first function decides about presses and clicks for an object, the second whether drags
    // may move.
    EventSystem::SetGate({[&](Object* object) {
                              asked += object->Name() + " ";
                              return object->Name() != refused;
                          },
                          [&] { return drags; }});
    refused = "Play";
    // Hovering and the preparation of a drag don't depend on the gate.
    EXPECT_EQ(Tap(on_play), "Play:enter List:prepare ");
    // The gate is asked about the button, not about its label. It refuses the press, so no click follows.
    EXPECT_EQ(std::exchange(asked, ""), "Play ");

    refused = "";
    Input::Press(on_quit);
    Frame();
    refused = "Quit";
    Input::Release(on_quit);
    // The press was allowed and has to be closed by a release, even though the click is refused.
    EXPECT_EQ(Frame(), "Quit:release ");
    EXPECT_EQ(std::exchange(asked, ""), "Quit Quit ");

    Tap(on_list);
    EXPECT_EQ(std::exchange(asked, ""), "List ") << "the gate must also be asked for a panel that isn't a button";

    drags = false;
    Input::Press(on_list);
    Input::Move(on_play);
    // The finger has gone far beyond the threshold, but no drag begins while the gate forbids it.
    EXPECT_EQ(Frame(), "List:prepare Play:enter ");
    drags = true;
    Input::Move(on_play + Vec2{5, 0});
    // The way that was covered while drags were forbidden is dropped. The drag starts with the
    // last 5 units.
    EXPECT_EQ(Frame(), "List:begin List:drag5 ");
    drags = false;
    Input::Move(on_play + Vec2{9, 0});
    Input::Release(on_play);
    EXPECT_EQ(Frame(), "List:end ") << "a drag always ends";
}

TEST_F(EventTest, ElementsGetNoEventsWhileTheEventSystemIsDisabled) {
    Input::Press(on_play);
    Frame();
    events->SetEnabled(false);
    // Both events come from SetEnabled() itself, without a frame in between, so no element stays
    // pressed.
    EXPECT_EQ(std::exchange(story, ""), "Play:release Play:exit ") << "a press ends when the event system is disabled";
    EXPECT_EQ(EventSystem::Current(), nullptr);
    // Lifts the finger while nobody listens, so that the next tap begins with a new press.
    Input::Release(on_play);
    EXPECT_EQ(Tap(on_play), "");
    events->SetEnabled(true);
    EXPECT_EQ(Tap(on_play), "Play:enter Play:press List:prepare Play:release Play:click ");
    Clock::SetScale(0);
    EXPECT_EQ(Tap(on_play), "Play:press List:prepare Play:release Play:click ") << "taps work in a paused game, too";
}

TEST_F(EventTest, MasksGroupsAndOrderDecideWhatIsTouched) {
    const auto top = [](Vec2 at) {
        // Moves the pointer directly, so the answer is there without running a frame.
        EventSystem::Current()->Move(at);
        return EventSystem::Current()->IsPointerOverUi();
    };
    Object* window = Panel("Window", canvas, {0, 600}, {200, 200});
    window->Add<Mask>();
    // Reaches from x = 40 to 1040, but the mask leaves 440 to 640 of it. At x = 800 the finger is
    // inside the element and outside the mask.
    Panel("Wide", window, {}, {1000, 50});
    EXPECT_TRUE(top({540, 1560}));
    EXPECT_FALSE(top({800, 1560})) << "an element must not be touched outside its mask";

    Object* curtain = Panel("Curtain", canvas, {}, {1080, 1920});
    EXPECT_EQ(Tap(on_play), "");
    auto* group = curtain->Add<CanvasGroup>();
    group->SetBlocksTaps(false);
    EXPECT_NE(Tap(on_play), "");
    group->SetBlocksTaps(true);
    // The first sibling lies below the others, so the curtain no longer covers the list.
    curtain->SetSiblingIndex(0);
    EXPECT_NE(Tap(on_play), "");

    // Its parent is at the very back now, so what brings the sheet to the front is the order of
    // its own canvas.
    Object* pop_up = Object::Create("PopUp", curtain);
    pop_up->Add<Canvas>()->SetHasOwnOrder(true);
    pop_up->Get<Canvas>()->SetSortingOrder(5);
    Panel("Sheet", pop_up, {}, {1080, 1920});
    EXPECT_EQ(Tap(on_play), "Play:exit ") << "a canvas with a higher order covers later objects, too";
    pop_up->Get<Canvas>()->SetHitTesting(false);
    EXPECT_NE(Tap(on_play), "");
}

TEST_F(EventTest, ACanvasAdaptsToANewParent) {
    Object* branch = Box("Branch", nullptr)->GetObject();
    Object* inner = Object::Create("Inner", branch);
    inner->Add<Canvas>();
    // Inner has no canvas above it and is listed on its own. Once Branch is moved below the other
    // canvas, it becomes part of that one.
    EXPECT_EQ(Canvas::InOrder().size(), 2);
    branch->SetParent(canvas, Keep::Local);
    EXPECT_EQ(Canvas::InOrder().size(), 1);

    Object* shelf = Object::Create("Shelf");
    shelf->SetPosition({100, 0, 0});
    canvas->SetParent(shelf, Keep::Local);
    Loop::Step();
    // The parent's offset of 100 must be cancelled, or the UI would no longer match the screen.
    EXPECT_EQ(RectTransform::Of(canvas)->WorldCorners()[0], Vec3())
        << "a canvas covers the screen, whatever its parent is";
}

TEST_F(EventTest, AClickHandlerMayDestroyItsOwnParent) {
    struct Last : Component, IClickHandler {
        // Destroys the list with both buttons while the click is still being delivered. The event
        // system must not use the object afterwards.
        void OnClick(const PointerEventData&) override { GetObject()->Parent()->Destroy(); }
    };
    play->Add<Last>();
    EXPECT_EQ(Tap(on_play), "Play:enter Play:press List:prepare Play:release Play:click ");
    EXPECT_EQ(Tap(on_play), "");
}

TEST_F(EventTest, KeysAreDownForOneFrame) {
    Input::KeyDown(Input::Key::Escape);
    Frame();
    EXPECT_TRUE(Input::WentDown(Input::Key::Escape));
    Frame();
    // The key was never released, so this is about the moment of going down, not about being held.
    EXPECT_FALSE(Input::WentDown(Input::Key::Escape));
}

// ---- Gestures ----

namespace {

struct Watcher : Component {
    void Watch(Gesture& gesture, std::string name) {
        // The name is captured by value because the listener outlives this call. The component is
        // the owner of the subscription.
        gesture.Changed.Add(this, [name](const Gesture& now) {
            // The state is used as an index, so the words have to keep the order of GestureState.
            const char* states[] = {"possible", "began", "moves", "ended", "failed"};
            story += name + ":" + states[int(now.State())] + " ";
        });
        Gestures::Add(gesture);
    }
};

class GestureTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        watcher = Object::Create("Watcher")->Add<Watcher>();
        watcher->Watch(tap, "tap");
        watcher->Watch(pan, "pan");
    }
    void TearDown() override {
        // The hook belongs to no object and would still be in force in the next test.
        Gestures::SetCaptureHook({});
        EventTest::TearDown();
    }
    // The list ends at y = 1360, so no element is here.
    static constexpr Vec2 outside{540, 1700};
    TapGesture tap;
    PanGesture pan{0.35f};
    Watcher* watcher = nullptr;
};

}  // namespace

TEST_F(GestureTest, UnboundTapsAndPansWorkWhereNoElementIs) {
    tap.time_limit = 0.5f;
    // Both gestures watch the same touch. The release completes the tap, and the pan fails because
    // the finger didn't move.
    EXPECT_EQ(Tap(outside), "tap:possible pan:possible tap:ended pan:failed ");
    EXPECT_EQ(Tap(on_list), "List:prepare ") << "an element on top keeps the touch";

    Input::Press(outside);
    Frame();
    Input::Move(outside + Vec2{0, 30});
    // 30 units are too far for a tap but not yet enough for a pan, which is still waiting. At 40
    // it begins.
    EXPECT_EQ(Frame(), "tap:failed ");
    Input::Move(outside + Vec2{0, 40});
    EXPECT_EQ(Frame(), "pan:began ");
    Input::Move(outside + Vec2{0, 60});
    EXPECT_EQ(Frame(), "pan:moves ");
    EXPECT_EQ(pan.Delta(), (Vec2{0, 20}));
    // 20 units in a frame of 1/30 second.
    EXPECT_NEAR(pan.Velocity().y, 600, 1);
    Input::Release(outside + Vec2{0, 80});
    EXPECT_EQ(Frame(), "pan:ended ");
    EXPECT_NEAR(pan.Velocity().y, 600, 20);

    Input::Press(outside);
    Frame();
    // Two thirds of a second, more than the limit of 0.5 that is set above.
    Loop::RunFrames(20);
    EXPECT_EQ(Frame(), "tap:failed ") << "the press exceeds the time limit";
    Gestures::Remove(tap);
    Input::Release(outside);
    EXPECT_EQ(Frame(), "pan:failed ");
}

TEST_F(GestureTest, ATapGestureAsksTheGateForItsObject) {
    TapGesture column;
    column.BindTo(list);
    watcher->Watch(column, "column");
    std::string asked;
    bool permit = true;
    EventSystem::SetGate({[&](Object* object) {
                              asked += object->Name() + " ";
                              return permit;
                          },
                          {}});
    EXPECT_EQ(Tap(on_list), "List:prepare column:possible column:ended ");
    // A permitted tap asks twice. After a refusal there is no second question, and the gesture
    // never becomes possible.
    EXPECT_EQ(std::exchange(asked, ""), "List List ");
    permit = false;
    EXPECT_EQ(Tap(on_list), "List:prepare ");
    EXPECT_EQ(std::exchange(asked, ""), "List ");
}

TEST_F(GestureTest, TheCaptureHookGivesATouchToOneObject) {
    TapGesture on_button, on_panel;
    on_button.BindTo(play);
    on_panel.BindTo(list);
    watcher->Watch(on_button, "button");
    watcher->Watch(on_panel, "panel");
    // Without a hook the gestures on the button and on the panel around it both get the touch.
    EXPECT_EQ(Tap(on_play),
              "Play:enter Play:press List:prepare button:possible panel:possible Play:release Play:click "
              "button:ended panel:ended ");
    // Returns true for the button and no opinion for any other object. That is enough to shut out
    // the panel's gesture, while the ordinary events stay as they were.
    Gestures::SetCaptureHook([&](Object* object) { return object == play ? std::optional(true) : std::nullopt; });
    EXPECT_EQ(Tap(on_play), "Play:press List:prepare button:possible Play:release Play:click button:ended ");
}

TEST_F(GestureTest, SceneObjectsCanBeTappedWhereNoElementCoversThem) {
    Object* node = Object::Create("Node7");
    // Tells which scene object is at a place. It would also answer for on_list, where y is 1200,
    // but the list covers the node there and has to win.
    Gestures::AddPicker(watcher, [&](Vec2 at) { return at.y > 1000 ? node : nullptr; });
    TapGesture on_node;
    on_node.BindTo(node);
    watcher->Watch(on_node, "node");
    EXPECT_EQ(Tap(on_list), "List:prepare ");
    EXPECT_EQ(Tap(outside), "tap:possible pan:possible node:possible tap:ended pan:failed node:ended ");
    Gestures::SetCaptureHook([&](Object* object) { return object == node ? std::optional(true) : std::nullopt; });
    // The unbound tap and pan are shut out as well once the node claims the touch.
    EXPECT_EQ(Tap(outside), "node:possible node:ended ");
}

TEST_F(GestureTest, FingerMovementsAndSwipesAreReportedEverywhere) {
    std::string heard;
    Gestures::FingerDragged().Add(watcher, [&](const Gestures::Finger& finger) {
        heard += finger.started_over_ui ? "ui" : "free";
        heard += finger.is_over_ui ? ">ui " : ">free ";
    });
    Gestures::FingerLifted().Add(watcher, [&](const Gestures::Finger&) { heard += "up "; });
    Gestures::Swiped().Add(watcher, [&](Vec2 way) { heard += "swipe" + std::to_string(int(way.x)); });
    // Everything happens in one frame, so the movement is fast enough for a swipe. Its way goes
    // from the press to the release: 100 to the left, although the finger passed over the list.
    Input::Press(outside);
    Input::Move(on_list);
    Input::Release(outside + Vec2{-100, 0});
    Frame();
    EXPECT_EQ(std::exchange(heard, ""), "free>ui up swipe-100");
    Input::Press(on_list);
    Input::WaitFrame();
    Input::Move(outside);
    // Keeps the finger down for two thirds of a second before it is lifted.
    Loop::RunFrames(20);
    Input::Release(outside);
    Frame();
    EXPECT_EQ(heard, "ui>free up ") << "the finger was too slow for a swipe";
}

TEST_F(GestureTest, AReleaseNamesThePressedElementEvenIfItsClickHidesIt) {
    // The offset is the way from on_list to outside plus the 240 from the centre to on_list, which
    // puts the door exactly at outside.
    Object* door = Panel("Door", canvas, outside - on_list + Vec2{0, 240});
    door->Add<Button>()->Clicked.Add(watcher, [door] { door->SetActive(false); });
    const Object* pressed = nullptr;
    // The click comes first and hides the door. The finger must still name it, or a listener would
    // take the tap for one beside all elements.
    Gestures::FingerLifted().Add(watcher, [&](const Gestures::Finger& finger) { pressed = finger.pressed; });
    Tap(outside);
    EXPECT_FALSE(door->ActiveSelf());
    EXPECT_EQ(pressed, door);
}

TEST_F(GestureTest, ATapFailsIfItsObjectWasHiddenMeanwhile) {
    TapGesture column;
    column.BindTo(list);
    watcher->Watch(column, "column");
    Input::Press(on_list);
    Frame();
    list->SetActive(false);
    Input::Release(on_list);
    EXPECT_EQ(Frame(), "column:failed ");
    list->SetActive(true);
    Input::Press(on_list);
    Frame();
    // A disabled event system must end the gesture in the same way as a hidden object.
    events->SetEnabled(false);
    Input::Release(on_list);
    EXPECT_EQ(Frame(), "column:failed ");
}

TEST_F(EventTest, AReloadForgetsTheFingerThatIsDown) {
    Input::Press(on_list);
    // Press and move fall into one frame and begin a drag of the list, which the reload
    // interrupts.
    Input::Move(on_play);
    Frame();
    Loop::ResetForReload();
    Input::Release(on_play);
    Frame();
    // The frames before have thrown their events away, so "List:end" belongs to this tap: the old
    // drag is closed before the new press. Play gets no enter because the pointer was already over
    // it.
    EXPECT_EQ(Tap(on_play), "List:end Play:press List:prepare Play:release Play:click ");
    EXPECT_EQ(events->Dragged(), nullptr);
}

// ---- Fingers of programs ----

TEST_F(EventTest, ObjectsAreTappedByNameAsSoonAsTheyCanBe) {
    EXPECT_TRUE(Finger::Tap("Play"));
    EXPECT_EQ(Frame(), "Play:enter Play:press List:prepare Play:release Play:click ");
    EXPECT_FALSE(Finger::Tap("Nobody"));
    // It shares its name with the real button, which TapWhenPossible() below has to find all the
    // same.
    Panel("Play", canvas, {0, 5000})->SetSiblingIndex(0);  // off the screen
    EXPECT_TRUE(Finger::Drag("List", {0, 100}, 2));
    Loop::RunFrames(2);
    // The finger goes 100 upwards in two steps, and a vertical step is written as 0.
    EXPECT_EQ(Frame(), "Play:exit List:prepare List:begin List:drag0 List:drag0 List:end ");

    Object* menu = Panel("Menu", canvas, {0, 5000});
    menu->Add<Button>();
    EXPECT_FALSE(Finger::CanTap(menu));
    // Its centre is at y = 960 + 5000 - 4500 = 1460, on the screen and above the list. A tap there
    // reaches the menu through its child.
    Panel("Sign", menu, {0, -4500});  // the only part of the menu button that is on screen
    // Play and Quit can be tapped too, but they have no Button and aren't offered as choices.
    EXPECT_EQ(Finger::Choices(), std::vector{menu});

    Object* curtain = Panel("Curtain", canvas, {}, {1080, 1920});
    EXPECT_FALSE(Finger::CanTap(play));
    Finger::TapWhenPossible("Quit");
    Finger::TapWhenPossible("Play");
    Loop::RunFrames(5);
    // The curtain blocks both requests, and they wait in the order in which they were made.
    EXPECT_EQ(Finger::WaitsFor(), "Quit");
    EXPECT_EQ(std::exchange(story, ""), "");
    curtain->Destroy();
    Loop::RunFrames(5);
    EXPECT_EQ(Finger::WaitsFor(), "");
    EXPECT_NE(story.find("Quit:click"), std::string::npos);
    // Quit was asked for first, so Play may be clicked only after it.
    EXPECT_GT(story.find("Play:click"), story.find("Quit:click"));
}
