/*
 * Drives the UI controls through simulated input and checks what the player would see and what
 * listeners hear. A test builds a control on the canvas, queues presses, moves, wheel turns or
 * keys with Input, and runs frames so that they take effect. Listeners append to one string, so a
 * single comparison shows the number, order and values of the events. The scrolling tests extend
 * the fixture with a list of known size, so that positions can be worked out by hand.
 */
#include "engine/ui/dropdown.h"
#include "engine/ui/finger.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "ui_test.h"

using namespace engine;

namespace {

class ControlTest : public UiTest {
protected:
    // Press and release are both queued before the step, so the whole tap falls into one frame.
    static void Tap(Vec2 at) {
        Input::Press(at);
        Input::Release(at);
        Loop::Step();
    }
    // A panel that is made without an offset lies here, so a tap at this point hits it.
    static constexpr Vec2 center{540, 960};
    SubscriptionOwner owner;
    std::string heard;
};

}  // namespace

TEST_F(ControlTest, AListenerMayRemoveAllListenersDuringTheClick) {
    auto* button = Panel("Play", canvas)->Add<Button>();
    button->Clicked.Add(&owner, [&] {
        heard += "1";
        // The running closure still reads its captures after this call, so the event must not
        // destroy it before it returns. The second listener still hears the current click, and the
        // new one hears the next: first "12", then "123".
        button->Clicked.RemoveAll();
        button->Clicked.Add(&owner, [&] { heard += "3"; });
    });
    button->Clicked.Add(&owner, [&] { heard += "2"; });
    Tap(center);
    EXPECT_EQ(heard, "12");
    Tap(center);
    EXPECT_EQ(heard, "123");
}

TEST_F(ControlTest, ButtonsCanBeDisabledAloneOrWithTheirGroup) {
    auto* button = Panel("Play", canvas)->Add<Button>();
    button->Clicked.Add(&owner, [&] { heard += "!"; });
    // The group sits on the canvas, so it disables the button without touching the button's own
    // flag.
    auto* group = canvas->Add<CanvasGroup>();
    group->SetInteractable(false);
    Tap(center);
    EXPECT_EQ(heard, "");
    EXPECT_EQ(button->GetState(), Control::State::Disabled);
    group->SetInteractable(true);
    button->SetInteractable(false);
    Tap(center);
    EXPECT_EQ(heard, "");
    button->Click();
    EXPECT_EQ(heard, "!") << "code can click a disabled button";
}

TEST_F(ControlTest, APressedButtonShrinksAndSpringsBack) {
    auto* button = Panel("Play", canvas)->Add<Button>();
    const RectTransform* rect = RectTransform::Of(button->GetObject());
    Input::Press(center);
    Loop::RunFrames(10);
    EXPECT_NEAR(rect->DrawnScale(), button->PressedScale(), 0.01f);
    EXPECT_EQ(button->Target()->StateColor(), button->PressedColor());
    Input::Release(center);
    Clock::SetScale(0);  // the button also springs back in a paused game
    Loop::RunFrames(30);
    EXPECT_EQ(rect->DrawnScale(), 1);
    // The pointer still rests on the button after the release, so it goes to the hovered colour.
    EXPECT_EQ(button->Target()->StateColor(), button->HoveredColor());
}

TEST_F(ControlTest, AButtonThatReappearsUnderTheFingerCanBePressed) {
    auto* button = Panel("Next", canvas)->Add<Button>();
    Tap(center);
    // The pointer doesn't move in between. The button has to forget its old state and still notice
    // the finger that is already there.
    button->GetObject()->SetActive(false);
    button->GetObject()->SetActive(true);
    Input::Press(center);
    Loop::Step();
    EXPECT_EQ(button->GetState(), Control::State::Pressed);
}

TEST_F(ControlTest, AToggleReportsRealChangesOnce) {
    auto* toggle = Panel("Sound", canvas)->Add<Toggle>();
    toggle->SetMark(Object::Create("Mark", toggle->GetObject()));
    // SetMark() applies the current state at once: the toggle is off, so the mark is hidden.
    EXPECT_FALSE(toggle->Mark()->ActiveSelf());
    toggle->Changed.Add(&owner, [&](bool on) { heard += on ? "on " : "off "; });
    toggle->SetIsOn(true);
    EXPECT_EQ(heard, "on ") << "the event comes at once";
    // Neither a repeated value nor a quiet change raises an event, but the mark follows the quiet
    // ones.
    toggle->SetIsOn(true);
    toggle->SetQuietly(false);
    toggle->SetQuietly(true);
    EXPECT_EQ(heard, "on ");
    EXPECT_TRUE(toggle->Mark()->ActiveSelf());
    Tap(center);
    EXPECT_EQ(heard, "on off ");
}

TEST_F(ControlTest, OnlyOneToggleOfAGroupIsOn) {
    auto* group = canvas->Add<ToggleGroup>();
    Toggle* toggles[3];
    for (int i = 0; i < 3; ++i) {
        // The tabs stand at x = -200, 0 and 200, so a tap in the centre hits toggles[1].
        toggles[i] = Panel("Tab", canvas, {float(i) * 200 - 200, 0})->Add<Toggle>();
        toggles[i]->SetGroup(group);
        toggles[i]->Changed.Add(&owner, [this, i](bool on) { heard += std::to_string(i) + (on ? "+ " : "- "); });
    }
    toggles[0]->SetIsOn(true);
    Tap(center);
    // The old toggle reports that it is off before the new one reports that it is on.
    EXPECT_EQ(heard, "0+ 0- 1+ ");
    EXPECT_EQ(group->On(), toggles[1]);
    Tap(center);
    EXPECT_EQ(group->On(), toggles[1]) << "a tap doesn't turn off the toggle that is on";
    group->SetAllowsNone(true);
    Tap(center);
    EXPECT_EQ(group->On(), nullptr);
    toggles[0]->SetIsOn(true);
    heard.clear();
    // This also turns off toggles[0], which must stay as silent as the toggle that was set.
    toggles[2]->SetQuietly(true);
    EXPECT_FALSE(toggles[0]->IsOn());
    EXPECT_EQ(heard, "") << "SetQuietly() raises no event on any toggle";
}

TEST_F(ControlTest, AToggleGroupReportsEachChoiceOnce) {
    auto* group = canvas->Add<ToggleGroup>();
    Box("Ground", canvas);  // isn't a toggle, so the group's indices leave it out
    for (int i = 0; i < 3; ++i) Panel("Tab", canvas, {float(i) * 200 - 200, 0})->Add<Toggle>();
    group->Chosen.Add(&owner, [this](int choice) { heard += std::to_string(choice) + " "; });
    // Makes index 0 the choice without an event, so the first number in the string comes from the
    // tap.
    group->ChooseQuietly(0);
    EXPECT_EQ(group->Choice(), 0);
    Tap(center);
    Tap(center);
    group->Choose(2);
    group->SetAllowsNone(true);
    group->On()->SetIsOn(false);
    // A change from one toggle to another is one event with the new index, without a -1 in
    // between. The second tap on the same tab adds nothing, and -1 means that none is on.
    EXPECT_EQ(heard, "1 2 -1 ");

    group->Choose(1);
    canvas->SetActive(false);
    heard.clear();
    canvas->SetActive(true);
    EXPECT_EQ(heard, "1 ") << "listeners hear the choice again when the screen reopens";
}

TEST_F(ControlTest, TheKnobOfASwitchSlidesAcross) {
    auto* toggle = Panel("Music", canvas, {}, {140, 70})->Add<Toggle>();
    RectTransform* knob = Box("Knob", toggle->GetObject(), {}, {60, 60});
    toggle->SetKnob(knob);
    const auto place = [&] { return knob->GetObject()->LocalPosition().x; };
    // The switch is 140 wide and spans -70 to 70, so -35 is the middle of its left half and 35
    // that of its right half.
    EXPECT_EQ(place(), -35);
    Tap(center);
    Loop::Step();
    // Two frames after the tap the knob must be on its way, neither still at the start nor already
    // at the end.
    EXPECT_GT(place(), -35);
    EXPECT_LT(place(), 35);
    Loop::RunFrames(10);
    EXPECT_EQ(place(), 35);
}

TEST_F(ControlTest, ASliderFollowsTheFinger) {
    Object* track = Panel("Volume", canvas, {}, {400, 40});
    auto* slider = track->Add<Slider>();
    slider->SetHandle(Box("Handle", track, {}, {40, 40}));
    slider->SetRange(0, 10);
    slider->SetWholeNumbers(true);
    slider->Changed.Add(&owner, [&](float value) { heard += std::to_string(int(value)) + " "; });
    Input::Press(center);
    // The move of 85 is about a fifth of the track, so the value rises from 5 to a little over 7
    // and is rounded to 7. The 300 upwards must not matter.
    Input::Move(center + Vec2{85, 300});
    // Puts the next move into a later frame, so that 7 is reported before 10.
    Input::WaitFrame();
    // This is far beyond the end of the track, and the value stops at the maximum.
    Input::Move(center + Vec2{900, 0});
    Input::Release(center + Vec2{900, 0});
    Loop::RunFrames(2);
    EXPECT_EQ(heard, "5 7 10 ");
    EXPECT_EQ(slider->Handle()->AnchorMin().x, 1);
    slider->SetValue(10);
    slider->SetQuietly(3);
    EXPECT_EQ(heard, "5 7 10 ");
    // NaN fails every comparison, so limiting the value to the range wouldn't catch it. The slider
    // has to ignore it and keep the 3.
    slider->SetValue(NAN);
    EXPECT_EQ(slider->Value(), 3);
}

// ---- Scrolling ----

namespace {

class ScrollTest : public ControlTest {
protected:
    void SetUp() override {
        ControlTest::SetUp();
        Object* object = Panel("List", canvas, {}, {400, 1000});
        view = object->Add<ScrollView>();
        content = Box("Content", object);
        content->SetAnchors({0, 1}, {1, 1});
        content->SetPivot({0.5f, 1});
        // The content is 3000 high in a view of 1000, which leaves 2000 to scroll. Place() is 0 at
        // the top and 2000 at the bottom, while the normalized position runs the other way, from 1
        // to 0.
        content->SetOffsets({0, -3000}, {0, 0});
        view->SetContent(content);
        view->SetHorizontal(false);
        view->Changed.Add(&owner, [this](Vec2 position) { ++changes, last = position; });
        // Lets the first layout and its reports pass, so that the count starts at 0.
        Loop::RunFrames(2);
        changes = 0;
    }
    float Place() const { return content->AnchoredPosition().y; }
    // Moves the finger in equal steps, one per frame, and leaves it down. The caller has to
    // release it.
    void Drag(Vec2 way, int frames) {
        Input::Press(center);
        for (int i = 1; i <= frames; ++i) {
            Input::WaitFrame();
            Input::Move(center + way * (float(i) / float(frames)));
        }
        // One frame for the press and one for each step.
        Loop::RunFrames(frames + 1);
    }

    ScrollView* view = nullptr;
    RectTransform* content = nullptr;
    int changes = 0;
    Vec2 last;
};

}  // namespace

TEST_F(ScrollTest, TheContentFollowsTheFingerAndGlidesOn) {
    Drag({50, 300}, 5);
    EXPECT_EQ(content->AnchoredPosition().x, 0);
    // Each step is 60 high. The first one is used up by the threshold, and the other four move the
    // content by 240.
    EXPECT_NEAR(Place(), 240, 1) << "the content moves once the finger has passed the drag threshold";
    EXPECT_GT(view->Velocity().y, 1000);
    Input::Release(center + Vec2{50, 300});
    Loop::RunFrames(10);
    const float gliding = Place();
    EXPECT_GT(gliding, 400);
    Loop::RunFrames(200);
    // The speed must become exactly zero, or the list would go on reporting tiny movements.
    EXPECT_EQ(view->Velocity(), (Vec2{}));
    const int reported = changes;
    Loop::RunFrames(10);
    EXPECT_EQ(changes, reported) << "nothing is reported while the content doesn't move";
    EXPECT_FLOAT_EQ(last.y, 1 - Place() / 2000);

    view->SetInertia(false);
    Drag({0, 100}, 5);
    Input::Release(center + Vec2{0, 100});
    // Without inertia the content has to stay where the finger left it.
    const float here = Place();
    Loop::RunFrames(10);
    EXPECT_EQ(Place(), here);
}

TEST_F(ScrollTest, ContentThatIsDraggedPastItsEndSpringsBack) {
    Drag({0, -600}, 5);
    // Without resistance the content would follow for several hundred units. Past its end it
    // yields less, and the normalized position exceeds 1.
    EXPECT_LT(Place(), -100);
    EXPECT_GT(Place(), -300);
    EXPECT_GT(last.y, 1);
    Input::Release(center + Vec2{0, -600});
    changes = 0;
    Loop::RunFrames(60);
    EXPECT_NEAR(Place(), 0, 0.01f);
    EXPECT_GT(changes, 3) << "the way back is reported, too";

    view->SetMovementType(ScrollView::Movement::Clamped);
    Drag({0, -600}, 5);
    // The finger is still down here, so the clamped content must not leave its end even during the
    // drag.
    EXPECT_NEAR(Place(), 0, 0.01f);
}

TEST_F(ScrollTest, CodeAndTheWheelScrollTheContent) {
    view->SetNormalizedPosition({0, 0});
    EXPECT_EQ(Place(), 2000);
    // The content moves at once, but the event comes with the next frame.
    Loop::Step();
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(last.y, 0);
    // Code moves the object past the view's back, from 2000 to 1500. The view has to notice it and
    // report 1 - 1500 / 2000 = 0.25.
    content->GetObject()->SetLocalPosition(content->GetObject()->LocalPosition() + Vec3(0, -500));
    Loop::Step();
    EXPECT_EQ(last.y, 0.25f);
    Input::Wheel(center, {0, 1});
    Loop::RunFrames(60);
    // One notch moves the content by 160, from 1500 to 1340.
    EXPECT_NEAR(Place(), 1340, 1);
    // Fifty notches would go far past the top, where the content has to stop.
    Input::Wheel(center, {0, 50});
    Loop::RunFrames(60);
    EXPECT_NEAR(Place(), 0, 0.01f);

    content->SetSizeDelta({0, 300});  // shorter than the viewport, so it stays at the top
    Drag({0, 300}, 5);
    Input::Release(center);
    Loop::RunFrames(60);
    EXPECT_NEAR(Place(), 0, 0.01f);
    EXPECT_EQ(last.y, 1);
}

TEST_F(ScrollTest, TheScrollbarShowsAndMovesTheContent) {
    Object* track = Panel("Bar", canvas, {300, 0}, {20, 1000});
    auto* bar = track->Add<Scrollbar>();
    bar->SetHandle(Box("Handle", track));
    bar->Handle()->Fill();
    view->SetVerticalBar(bar);
    view->SetNormalizedPosition({0, 0.5f});
    Loop::Step();
    // The view shows 1000 of 3000, so the handle takes a third of the track.
    EXPECT_NEAR(bar->Handle()->Size().y, 333.3f, 0.1f);
    Input::Press({840, 960});
    // The handle can travel 1000 - 333.3 = 666.7 and starts in the middle, so a drag of a third of
    // the track takes it exactly to the top.
    Input::Move({840, 960 + 1000.0f / 3});
    Input::Release({840, 960 + 1000.0f / 3});
    Loop::Step();
    EXPECT_NEAR(view->NormalizedPosition().y, 1, 0.001f);
}

// ---- Typing ----

TEST_F(ControlTest, ATapOnTheSecondLineMovesTheCaretThere) {
    Object* object = Panel("Letter", canvas, {}, {400, 200});
    auto* field = object->Add<InputField>();
    RectTransform* label = Box("Label", object);
    label->Fill();
    field->SetLabel(label->GetObject()->Add<Text>());
    field->Label()->SetAlignmentY(AlignY::Top);
    field->SetWraps(true);
    field->SetContent("one two three four five six seven eight nine ten");
    // If the text fitted on one line, the tap below would prove nothing.
    ASSERT_GT(field->Label()->Layout().LineCount(), 1);
    // Two units from the left edge, and one and a half font sizes below the top, which is within
    // the second line.
    Tap(center + Vec2{-198, 100 - 1.5f * field->Label()->FontSize()});
    Input::Text("#");
    Loop::Step();
    const size_t place = field->Content().find('#');
    EXPECT_GT(place, 10u);
    EXPECT_LT(place, 40u);
    // The line was broken after a space, so the caret at its start has a space before it.
    EXPECT_EQ(field->Content()[place - 1], ' ') << field->Content();
}

TEST_F(ControlTest, TheTappedFieldGetsWhatThePlayerTypes) {
    Object* object = Panel("Name", canvas, {}, {400, 80});
    auto* field = object->Add<InputField>();
    RectTransform* label = Box("Label", object);
    label->Fill();
    field->SetLabel(label->GetObject()->Add<Text>());
    field->SetPlaceholder(Object::Create("Hint", object));
    field->SetLimit(6);
    field->Changed.Add(&owner, [&](const std::string& text) { heard += text + " "; });
    field->Ended.Add(&owner, [&](const std::string& text) { heard += "(" + text + ")"; });
    // The field hasn't been tapped yet, so this character is lost.
    Input::Text("x");
    Tap(center);
    EXPECT_TRUE(field->HasFocus());
    // All keys wait for the one step below and must be handled in order. Left moves the caret
    // before "<", Backspace removes the whole "ë" although it takes two bytes, and "ab" makes five
    // characters. Of "cd" just "c" fits the limit of six.
    Input::Text("Zoë<");
    Input::KeyDown(Input::Key::Left);
    Input::KeyDown(Input::Key::Backspace);
    Input::Text("ab");
    Input::Text("cd");  // only one more character fits
    Input::KeyDown(Input::Key::Return);
    Loop::Step();
    EXPECT_EQ(heard, "Zoë< Zo< Zoab< Zoabc< (Zoabc<)");
    EXPECT_FALSE(Input::WasConfirmPressed()) << "the key was meant for the text field";
    Tap(center);
    for (const bool goes_back : {false, true}) {
        Input::KeyDown(Input::Key::Escape);
        Loop::Step();
        EXPECT_EQ(Input::WentDown(Input::Key::Escape), goes_back) << "the first Escape only ends typing";
    }
    EXPECT_EQ(field->Label()->CharacterCount(), 6) << "the label must show all that was typed";
    EXPECT_FALSE(field->Placeholder()->ActiveSelf());
    field->SetContent("a<b>c");
    EXPECT_EQ(field->Label()->CharacterCount(), 5) << "typed mark-up is plain text";
    // The Escape above took the focus, so the "y" must not arrive and the hint shows again.
    field->SetQuietly("");
    Input::Text("y");
    Loop::Step();
    EXPECT_EQ(field->Content(), "");
    EXPECT_TRUE(field->Placeholder()->ActiveSelf());
    Tap(center);
    Tap({5, 5});
    EXPECT_FALSE(field->HasFocus()) << "a tap elsewhere takes the keyboard from the field";

    Tap(center);
    object->SetActive(false);
    object->SetActive(true);
    Input::Text("z");
    Loop::Step();
    EXPECT_EQ(field->Content(), "") << "a field that was hidden has lost the keyboard";
    field->SetInteractable(false);
    // A tap on the disabled field must leave nothing behind that keeps the next tap from giving it
    // the focus.
    Tap(center);
    field->SetInteractable(true);
    Tap(center);
    EXPECT_TRUE(field->HasFocus());
}

TEST_F(ControlTest, TypingReplacesTheSelectedText) {
    Object* object = Panel("Name", canvas, {}, {400, 80});
    auto* field = object->Add<InputField>();
    RectTransform* label = Box("Label", object);
    label->Fill();
    field->SetLabel(label->GetObject()->Add<Text>());
    field->SetLimit(8);
    // Eight characters fill the limit, so new ones fit only if the selected text is removed first.
    field->SetContent("Player66");
    const auto type = [](const std::string& text) {
        Input::Text(text);
        Loop::Step();
    };
    Tap(center);
    Tap(center);
    type("Zoë");
    EXPECT_EQ(field->Content(), "Zoë") << "a second tap selects the whole text";
    Input::KeyDown(Input::Key::MarkAll);
    Input::KeyDown(Input::Key::Left);
    type("A");
    EXPECT_EQ(field->Content(), "AZoë") << "an arrow key clears the selection and keeps the text";
    Input::KeyDown(Input::Key::MarkAll);
    Input::KeyDown(Input::Key::Backspace);
    Loop::Step();
    EXPECT_EQ(field->Content(), "");

    field->SetContent("Jade");
    // The text is aligned to the left and ends before the centre. The press puts the caret behind
    // it, and the drag to the left edge passes over it.
    Input::Press(center);
    Input::Move(center - Vec2{190, 0});
    Input::Release(center - Vec2{190, 0});
    type("Cl");
    EXPECT_TRUE(field->Content().starts_with("Cl")) << "a drag selects the text that it passes: " << field->Content();
    // "ClJade" would have six bytes, so a shorter result proves that something was replaced.
    EXPECT_LT(field->Content().size(), 6u);

    field->Label()->SetAlignmentX(AlignX::Center);
    field->SetContent("Jade");
    Tap(center - Vec2{100, 0});
    type("1");
    Tap(center + Vec2{100, 0});
    type("2");
    EXPECT_EQ(field->Content(), "1Jade2") << "taps on both sides of a centred text put the caret at its ends";
}

TEST_F(ControlTest, ADropdownClosesWhenAnOptionIsTappedOrThePlaceBesideIt) {
    auto* choice = Panel("Language", canvas, {}, {400, 80})->Add<Dropdown>();
    choice->SetLabel(Box("Label", choice->GetObject())->GetObject()->Add<Text>());
    choice->SetOptions({{"English", {}}, {"Deutsch", {}}, {"Suomi", {}}});
    choice->Changed.Add(&owner, [&](int value) { heard += std::to_string(value); });
    Tap(center);
    EXPECT_TRUE(choice->IsOpen());
    // The items of the open list are numbered from 0, so this is "Suomi".
    EXPECT_TRUE(Finger::Tap("Item2"));
    Loop::Step();
    EXPECT_EQ(heard, "2");
    EXPECT_FALSE(choice->IsOpen());
    EXPECT_EQ(choice->Label()->Content(), "Suomi");
    Tap(center);
    Tap({20, 20});
    EXPECT_FALSE(choice->IsOpen()) << "a tap beside the list closes it";
    // There is no option 99, and the value remains 2.
    choice->SetValue(99);
    EXPECT_EQ(choice->Value(), 2);
}
