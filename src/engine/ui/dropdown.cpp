/*
 * Keeps the index of the chosen option, shows that option on the control, and builds a list to
 * pick from when the control is tapped. Open() creates the list as new objects under the root
 * canvas, and Close() destroys them, so a closed dropdown has no rows to keep up to date. A tapped
 * row closes the list and hands its index to SetValue(), which raises Changed if the choice
 * differs. The shared open_ lets CloseOpenList() find the dropdown that was opened last.
 */
#include "engine/ui/dropdown.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/scroll_view.h"

namespace engine {

namespace {

constexpr float gap = 8;
constexpr int most_rows = 6;  // visible at once; the list scrolls to the others
constexpr int list_order = 30000;

RectTransform* Add(const char* name, Object* parent, Dock dock) {
    auto* rect = Object::Create(name, parent)->Add<RectTransform>();
    rect->SetDocked(dock);
    rect->SetSizeDelta({0, 0});
    return rect;
}

}  // namespace

void Dropdown::SetOptions(const std::vector<Option>& options) {
    // The rows of an open list carry indices into the old options.
    Close();
    options_ = options;
    // Fits the old index to the new options: with three left, 4 becomes 2, and Changed is raised.
    SetValue(value_);
    Show();
}

void Dropdown::SetValue(int value) {
    const int before = value_;
    SetQuietly(value);
    if (value_ != before) Changed.Raise(value_);
}

void Dropdown::SetQuietly(int value) {
    // Without options the upper limit would be -1, below the lower one, which clamp() doesn't
    // allow; the index is 0 then.
    value_ = std::clamp(value, 0, std::max(int(options_.size()) - 1, 0));
    Show();
}

void Dropdown::SetLabel(Ref<Text> label) {
    label_ = label;
    Show();
}

void Dropdown::SetPicture(Ref<Image> picture) {
    picture_ = picture;
    Show();
}

void Dropdown::Show() {
    // Checked here too, because Show() also runs after reading a file, where value_ hasn't passed
    // through SetQuietly(). As size_t, a negative index is out of range as well. Without a valid
    // option, label and picture are emptied.
    const Option chosen = size_t(value_) < options_.size() ? options_[size_t(value_)] : Option();
    if (label_) label_->SetContent(chosen.text);
    if (picture_) picture_->SetSprite(chosen.picture);
}

void Dropdown::OnEnable() {
    Control::OnEnable();
    Show();
}

void Dropdown::OnDisable() {
    Control::OnDisable();
    Close();
}

void Dropdown::OnClick(const PointerEventData& event) {
    if (!IsInteractable()) return;
    if (IsOpen())
        Close();
    else
        Open();
}

void Dropdown::Close() {
    if (list_) list_->Destroy();
    list_ = nullptr;
}

bool Dropdown::CloseOpenList() {
    // open_ keeps pointing to a dropdown after its list has closed, so IsOpen() has to decide.
    if (!open_ || !open_->IsOpen()) return false;
    open_->Close();
    return true;
}

void Dropdown::Open() {
    const Canvas* canvas = Canvas::Of(GetObject());
    if (IsOpen() || options_.empty() || !canvas) return;
    open_ = this;

    // An invisible curtain over the whole screen: a tap beside the list closes it.
    RectTransform* curtain = Add("DropdownList", canvas->Root()->GetObject(), Dock::Fill);
    list_ = curtain->GetObject();
    auto* order = list_->Add<Canvas>();
    order->SetHasOwnOrder(true);
    order->SetSortingLayer("Foreground");
    order->SetSortingOrder(list_order);
    list_->Add<Graphic>();
    auto* beside = list_->Add<Button>();
    // The list is a child of the curtain, and would shrink with it at a tap beside the list.
    beside->SetPressedScale(1);
    beside->Clicked.Add(this, &Dropdown::Close);

    // The list opens below the control, or above it if there is no room.
    const Rect own = GetRect()->Area();
    // One gap above each row and one below the last: three rows of 60 take 3 * 68 + 8 = 212, and
    // six or more take 416.
    const float height = float(std::min(int(options_.size()), most_rows)) * (own.height + gap) + gap;
    // Control and curtain have different parents, so the edges are converted by way of the screen.
    const Vec2 low = curtain->LocalPoint(GetRect()->ScreenPoint({own.x, own.y}));
    const Vec2 high = curtain->LocalPoint(GetRect()->ScreenPoint({own.x, own.Top()}));
    const bool below = low.y - gap - height >= curtain->Area().y;
    RectTransform* window = Add("Window", list_, Dock::Center);
    // The pivot lies on the edge next to the control, so the window extends away from it.
    window->SetPivot({0, below ? 1.0f : 0.0f});
    window->SetSizeDelta({own.width, height});
    // The window is docked to the curtain's centre, so its position is counted from there.
    window->SetAnchoredPosition((below ? low - Vec2{0, gap} : high + Vec2{0, gap}) - curtain->Area().Center());
    window->GetObject()->Add<Image>()->SetSprite(
        Sprite::Parse("round:24 #101b3f border:#3d5ca6,3 shadow:#000000a0,24,10"));

    RectTransform* view = Add("View", window->GetObject(), Dock::Fill);
    view->SetSizeDelta({-2 * gap, -2 * gap});
    view->GetObject()->Add<Mask>();
    RectTransform* content = Add("Content", view->GetObject(), Dock::TopEdge);
    auto* column = content->GetObject()->Add<VerticalLayoutGroup>();
    column->SetSpacing(gap);
    column->SetExpandsWidth(true);
    // Makes the content as tall as its rows, so that it can exceed the view and scroll.
    content->GetObject()->Add<SizeFitter>()->SetVertical(SizeFitter::Fit::Preferred);
    for (int i = 0; i < int(options_.size()); ++i) AddRow(content->GetObject(), i, own.height);
    auto* scroll = window->GetObject()->Add<ScrollView>();
    scroll->SetHorizontal(false);
    scroll->SetOwnViewport(view);
    scroll->SetContent(content);
}

void Dropdown::AddRow(Object* content, int index, float height) {
    const Option& option = options_[size_t(index)];
    Object* row = Add(("Item" + std::to_string(index)).c_str(), content, Dock::Center)->GetObject();
    row->Add<LayoutElement>()->SetPreferredHeight(height);
    const bool chosen = index == value_;
    row->Add<Image>()->SetSprite(Sprite::Parse(chosen ? "round:18 #3f66c4..#2f4f9f" : "round:18 #223a78..#1b2f63"));
    // Closing first means that listeners of Changed find the list already closed.
    row->Add<Button>()->Clicked.Add(this, [this, index] {
        Close();
        SetValue(index);
    });
    float left = 24;
    if (option.picture) {
        RectTransform* picture = Add("Picture", row, Dock::Left);
        picture->SetSizeDelta({height * 0.7f, height * 0.7f});
        picture->SetAnchoredPosition({left, 0});
        picture->GetObject()->Add<Image>()->SetSprite(option.picture);
        // With rows of 60, the picture is 42 wide and the words start at 24 + 42 + 16 = 82.
        left += height * 0.7f + 16;
    }
    RectTransform* words = Add("Label", row, Dock::Fill);
    words->SetOffsets({left, 0}, {-16, 0});
    auto* text = words->GetObject()->Add<Text>();
    if (label_) text->SetStyle(label_->Style());
    text->SetColor({1, 1, 1});
    text->SetAlignmentY(AlignY::Middle);
    text->SetContent(option.text);
}

}  // namespace engine
