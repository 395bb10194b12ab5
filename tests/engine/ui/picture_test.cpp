// A screen with every widget, painted off screen. Set UI_PICTURE=file.png to look at it.

#include <chrono>
#include <cstdlib>
#include <new>

#include "engine/ui/dropdown.h"
#include "engine/ui/finger.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "ui_test.h"

using namespace engine;

// Counts the calls of the operator new below. The default array form forwards to it, so arrays are
// counted too.
static size_t allocations = 0;
// Replaces the global operator, so a test also sees allocations made inside the engine calls. It
// can't use new itself, hence malloc.
void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// The memory comes from malloc, so both forms of delete must hand it to free. The compiler may
// pick the form with the size when it knows the type.
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

// Build makes the whole screen out of small helpers: Put places a rectangle, and Picture, Words
// and Gold add what is seen on it. A test calls Build itself, so that it can set rows first. Until
// then view is null.
class PictureTest : public UiTest {
protected:
    // Along an axis that the dock stretches, size is added to the parent's size. With Dock::Fill,
    // {} covers the parent and {-48, 0} is 48 units narrower.
    static RectTransform* Put(const char* name, Object* parent, Dock dock, Vec2 position, Vec2 size) {
        RectTransform* rect = Box(name, parent);
        rect->SetDocked(dock);
        rect->SetAnchoredPosition(position);
        rect->SetSizeDelta(size);
        return rect;
    }
    static Image* Picture(RectTransform* rect, const char* sprite) {
        auto* image = rect->GetObject()->Add<Image>();
        image->SetSprite(Sprite::Parse(sprite));
        return image;
    }
    static Text* Words(RectTransform* rect, const char* words, float size, Color color = {1, 1, 1}) {
        auto* text = rect->GetObject()->Add<Text>();
        text->SetContent(words);
        text->SetFontSize(size);
        text->SetColor(color);
        text->SetBold(true);
        text->SetAlignmentX(AlignX::Center);
        text->SetAlignmentY(AlignY::Middle);
        return text;
    }
    // The name serves as the object's name and as the label, so a test finds the button by the
    // word on it. The disabled sprite is for buttons that aren't interactable, such as Locked.
    static Button* Gold(const char* name, Object* parent, Dock dock, Vec2 position, Vec2 size) {
        RectTransform* rect = Put(name, parent, dock, position, size);
        Picture(rect, "round:32 #ffd873..#eda92f border:#fff0c0,3 shadow:#00000070,16,8");
        Words(Put("Label", rect->GetObject(), Dock::Fill, {}, {}), name, 44, dark);
        auto* button = rect->GetObject()->Add<Button>();
        button->SetDisabledSprite(Sprite::Parse("round:32 #8a96bd..#6a76a0 border:#a5b0d2,3 shadow:#00000050,12,6"));
        return button;
    }

    void Build() {
        Object* ground = Put("Ground", canvas, Dock::Fill, {}, {})->GetObject();
        Picture(RectTransform::Of(ground), "gradient:#1a2f63..#0b1330");
        Words(Put("Title", ground, Dock::Top, {0, -60}, {900, 90}), "Widgets", 72);

        Object* panel = Put("Panel", ground, Dock::Top, {0, -190}, {980, 860})->GetObject();
        Picture(RectTransform::Of(panel), "round:40 #24407f..#1a2d5e border:#3d5ca6,3 shadow:#00000080,28,12");
        Gold("Play", panel, Dock::Top, {0, -50}, {560, 120});
        Gold("Locked", panel, Dock::Top, {-150, -210}, {260, 100})->SetInteractable(false);
        Gold("Held", panel, Dock::Top, {150, -210}, {260, 100});

        Object* track = Put("Volume", panel, Dock::Top, {0, -380}, {700, 28})->GetObject();
        Picture(RectTransform::Of(track), "round:14 #0d1836");
        auto* slider = track->Add<Slider>();
        RectTransform* fill = Put("Fill", track, Dock::Fill, {}, {});
        Picture(fill, "round:14 #ffd873..#eda92f");
        // The handle stretches with the track, so its 36 is added to the track's 28 units and
        // makes it 64 high.
        RectTransform* handle = Put("Handle", track, Dock::Fill, {}, {64, 36});
        Picture(handle, "circle:#ffffff shadow:#00000080,10,4");
        slider->SetFillRect(fill);
        slider->SetHandle(handle);
        slider->SetValue(0.6f);

        Object* tabs = Put("Tabs", panel, Dock::Top, {0, -470}, {700, 90})->GetObject();
        auto* row = tabs->Add<HorizontalLayoutGroup>();
        row->SetSpacing(20);
        row->SetExpandsWidth(true);
        row->SetExpandsHeight(true);
        auto* group = tabs->Add<ToggleGroup>();
        for (const char* name : {"Fire", "Water", "Earth"}) {
            RectTransform* tab = Put(name, tabs, Dock::Center, {}, {100, 90});
            Picture(tab, "round:24 #14234b border:#3d5ca6,3");
            auto* toggle = tab->GetObject()->Add<Toggle>();
            RectTransform* mark = Put("Mark", tab->GetObject(), Dock::Fill, {}, {});
            Picture(mark, "round:24 #3f66c4..#2f4f9f border:#ffd873,4");
            toggle->SetMark(mark->GetObject());
            toggle->SetGroup(group);
            Words(Put("Label", tab->GetObject(), Dock::Fill, {}, {}), name, 36);
        }
        tabs->Child("Water")->Get<Toggle>()->SetIsOn(true);
        Object* field = Put("Name", panel, Dock::Top, {-180, -590}, {340, 90})->GetObject();
        Picture(RectTransform::Of(field), "round:20 #0d1836 border:#3d5ca6,3");
        auto* input = field->Add<InputField>();
        RectTransform* typed = Put("Typed", field, Dock::Fill, {}, {-48, 0});
        Words(typed, "", 36)->SetAlignmentX(AlignX::Left);
        input->SetLabel(typed->GetObject()->Get<Text>());
        RectTransform* caret = Put("Caret", typed->GetObject(), Dock::Left, {}, {4, 50});
        Picture(caret, "round:2 #ffd873");
        input->SetCaret(caret);
        input->SetQuietly("Avery ");
        input->TakeFocus();

        Object* choice = Put("Language", panel, Dock::Top, {180, -590}, {340, 90})->GetObject();
        Picture(RectTransform::Of(choice), "round:20 #2f4f9f..#25407f border:#5a7ac4,3");
        auto* dropdown = choice->Add<Dropdown>();
        RectTransform* chosen = Put("Chosen", choice, Dock::Fill, {}, {-48, 0});
        Words(chosen, "", 36)->SetAlignmentX(AlignX::Left);
        dropdown->SetLabel(chosen->GetObject()->Get<Text>());
        dropdown->SetOptions({{"English", {}}, {"Deutsch", {}}, {"Français", {}}, {"日本語", {}}});

        Words(Put("Note", panel, Dock::Bottom, {0, 30}, {860, 130}),
              "A <color=#ffd873>golden</color> word, <i>a slanted</i> one, and 🔥 💧 🌱 among the letters.", 36,
              {0.78f, 0.85f, 1})
            ->SetBold(false);

        Object* list = Put("List", ground, Dock::BottomEdge, {0, 60}, {-100, 760})->GetObject();
        Picture(RectTransform::Of(list), "round:40 #101b3f border:#2c447f,3");
        // The mask sits on a window 20 units inside the frame, so rows are cut off there and don't
        // cover the list's border. That is why the view is given its own viewport below.
        RectTransform* window = Put("Window", list, Dock::Fill, {}, {-40, -40});
        window->GetObject()->Add<Mask>();
        // The height starts at 0 and is set by the fitter: 12 rows of 150 with 11 gaps of 16 give
        // 1976 units, against a window 720 high.
        RectTransform* content = Put("Content", window->GetObject(), Dock::TopEdge, {}, {0, 0});
        auto* column = content->GetObject()->Add<VerticalLayoutGroup>();
        column->SetSpacing(16);
        column->SetExpandsWidth(true);
        content->GetObject()->Add<SizeFitter>()->SetVertical(SizeFitter::Fit::Preferred);
        for (int i = 0; i < rows; ++i) AddRow(content->GetObject(), i);
        view = list->Add<ScrollView>();
        view->SetContent(content);
        view->SetOwnViewport(window);
        view->SetHorizontal(false);
    }

    void AddRow(Object* content, int index) {
        const char* faces[] = {"emoji:🐉", "emoji:🦊", "emoji:🐢", "emoji:🦉", "emoji:🐙"};
        RectTransform* row = Put("Row", content, Dock::Center, {}, {100, 150});
        row->GetObject()->Add<LayoutElement>()->SetPreferredHeight(150);
        Picture(row, "round:28 #223a78..#1b2f63");
        Picture(Put("Face", row->GetObject(), Dock::Left, {30, 0}, {100, 100}), faces[index % 5]);
        // The string is a temporary that lives until Words returns. Names count from 1, so index 0
        // is Creature 1.
        Text* name = Words(Put("Name", row->GetObject(), Dock::LeftEdge, {160, 0}, {400, 0}),
                           ("Creature " + std::to_string(index + 1)).c_str(), 40);
        name->SetAlignmentX(AlignX::Left);
        Gold("Use", row->GetObject(), Dock::Right, {-30, 0}, {180, 90});
    }

    static constexpr Color dark{0.16f, 0.1f, 0.02f};
    // Must be set before Build, which makes the rows.
    int rows = 12;
    ScrollView* view = nullptr;
};

}  // namespace

TEST_F(PictureTest, AllWidgetsArePainted) {
    Build();
    Loop::RunFrames(2);
    const auto corners = RectTransform::Of(Object::Find("Held"))->WorldCorners();
    // Corners 0 and 2 are opposite, so half their sum is the middle of the button. The finger
    // isn't lifted, so Held is painted while it is pressed.
    Input::Press((corners[0].XY() + corners[2].XY()) / 2);
    Loop::RunFrames(6);
    auto painter = Painter::Offscreen(1080, 1920);
    painter->Begin();
    Canvas::DrawAll(*painter);
    painter->End();
    const Bitmap picture = painter->Read();
    if (const char* path = std::getenv("UI_PICTURE")) painter->SavePng(path);
    const auto at = [&](int x, int y) { return picture.At(x, y); };
    // Play covers x 260 to 820 and y 240 to 360 from the top, so this pixel is on the button but
    // clear of its centred label. The pixel at 60, 60 is on the dark ground outside the panel.
    EXPECT_GT(at(300, 300).r, 0.8f) << "the gold of the button";
    EXPECT_LT(at(60, 60).r, 0.2f);

    // No frame runs between opening and painting, so the open list must be paintable at once. This
    // second picture is painted but not checked.
    Object::Find("Language")->Get<Dropdown>()->Open();
    painter->Begin();
    Canvas::DrawAll(*painter);
    painter->End();
    if (const char* path = std::getenv("UI_PICTURE")) painter->SavePng(std::string(path) + ".open.png");
}

TEST_F(PictureTest, AThousandRowsScrollSmoothly) {
    rows = 1000;
    Build();
    auto painter = Painter::Offscreen(1080, 1920);
    const auto frame = [&] {
        Loop::Step(1.0 / 60);
        painter->Begin();
        Canvas::DrawAll(*painter);
        painter->End();
    };
    // A few frames let layout and the first painting settle before the counting.
    for (int i = 0; i < 3; ++i) frame();
    allocations = 0;
    // These frames run without painting, so the check covers the loop alone.
    Loop::RunFrames(10);
    EXPECT_EQ(allocations, 0) << "in an idle frame";

    using Time = std::chrono::steady_clock;
    // Records the mean time of a call in milliseconds. No time is compared with a limit, so a slow
    // machine can't fail the test.
    const auto measure = [](const char* what, int times, auto call) {
        const auto start = Time::now();
        for (int i = 0; i < times; ++i) call();
        const double each = std::chrono::duration<double, std::milli>(Time::now() - start).count() / times;
        RecordProperty(what, std::to_string(each));
        if (std::getenv("UI_PICTURE")) std::printf("%s: %.3f ms\n", what, each);
        return each;
    };
    measure("idle", 100, [] { Loop::Step(); });
    measure("draw", 20, frame);
    view->SetVelocity({0, 3000});
    measure("scroll", 20, frame);
    // Row 500 lies about 500 * 166 = 83000 units down, so this measures a change to a row far out
    // of sight.
    Text* name = view->Content()->GetObject()->Children()[500]->Child("Name")->Get<Text>();
    // The counter goes on into the next measurement, so each value differs from the one before:
    // texts 1 to 50, then spacings 51 to 55. A repeated value might cost nothing and spoil the
    // measurement.
    int change = 0;
    measure("one row changes", 50, [&] {
        name->SetContent("Creature " + std::to_string(++change));
        Loop::Step();
    });
    measure("all rows anew", 5, [&] {
        view->Content()->GetObject()->Get<VerticalLayoutGroup>()->SetSpacing(float(++change));
        Loop::Step();
    });
    measure("tap", 50, [&] {
        // Input counts y from the bottom, so this point is in the list, which spans 60 to 820, and
        // not on the Play button.
        Input::Press({540, 300});
        Input::Release({540, 300});
        Loop::Step();
    });
}
