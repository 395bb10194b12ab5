#include "engine/ui/input_field.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/ui/event_system.h"

namespace engine {

namespace {

bool ContinuesCharacter(char byte) {
    return (uint8_t(byte) & 0xc0) == 0x80;
}

}  // namespace

void InputField::SetContent(const std::string& content) {
    if (content == content_) return;
    SetQuietly(content);
    Changed.Raise(content_);
}

void InputField::SetQuietly(const std::string& content) {
    content_ = content;
    place_ = content_.size();
    Show();
}

void InputField::SetLabel(Ref<Text> label) {
    label_ = label;
    Show();
}

void InputField::SetPlaceholder(Ref<Object> placeholder) {
    placeholder_ = placeholder;
    Show();
}

void InputField::SetCaret(Ref<RectTransform> caret) {
    caret_ = caret;
    Show();
}

void InputField::TakeFocus() {
    if (EventSystem* events = EventSystem::Current()) events->SetFocus(GetObject());
}

size_t InputField::Before(size_t place) const {
    while (place > 0 && ContinuesCharacter(content_[--place])) continue;
    return place;
}

size_t InputField::After(size_t place) const {
    if (place < content_.size()) ++place;
    while (place < content_.size() && ContinuesCharacter(content_[place])) ++place;
    return place;
}

// A bar at the end keeps the spaces before it from being dropped as the end of a line.
float InputField::WidthUpTo(size_t place) const {
    TextStyle style = label_->Style();
    style.markup = style.wrap = false;
    TextLayout measure;
    measure.Set("|", style);
    const float bar = measure.PreferredSize().x;
    measure.Set(content_.substr(0, place) + "|", style);
    return measure.PreferredSize().x - bar;
}

// The caret goes where the finger came down.
void InputField::OnClick(const PointerEventData& event) {
    if (!IsInteractable() || !label_) return;
    if (!has_focus_) OnFocusChanged(true);  // it was locked when it got the keyboard
    const float x = label_->GetRect()->LocalPoint(event.position).x - label_->GetRect()->Area().x;
    place_ = 0;
    while (place_ < content_.size() && (WidthUpTo(place_) + WidthUpTo(After(place_))) / 2 < x) place_ = After(place_);
    Show();
}

void InputField::OnKey(int key) {
    switch (Input::Key(key)) {
        case Input::Key::Backspace:
            return Replace(Before(place_), place_, "");
        case Input::Key::Delete:
            return Replace(place_, After(place_), "");
        case Input::Key::Left:
            place_ = Before(place_);
            return Show();
        case Input::Key::Right:
            place_ = After(place_);
            return Show();
        case Input::Key::Home:
            place_ = 0;
            return Show();
        case Input::Key::End:
            place_ = content_.size();
            return Show();
        case Input::Key::Return:
        case Input::Key::Escape:
            if (EventSystem* events = EventSystem::Current()) events->SetFocus(nullptr);
            return;
        default:
            return;
    }
}

void InputField::OnText(const std::string& text) {
    std::string typed = text;  // a pasted text may have several lines
    std::erase_if(typed, [](char byte) { return uint8_t(byte) < 0x20 || byte == 0x7f; });
    const size_t present = ToCharacters(content_).size();
    if (limit_ > 0) typed = ToUtf8(ToCharacters(typed).substr(0, size_t(std::max(limit_ - int(present), 0))));
    Replace(place_, place_, typed);
}

void InputField::Replace(size_t from, size_t to, const std::string& text) {
    if (!IsInteractable() || (from == to && text.empty())) return;
    std::string changed = content_;
    changed.replace(from, to - from, text);
    content_ = std::move(changed);
    place_ = from + text.size();
    Show();
    Changed.Raise(content_);
}

void InputField::OnFocusChanged(bool has_it) {
    const bool had_it = std::exchange(has_focus_, has_it && IsInteractable());
    Show();
    if (had_it && !has_it) Ended.Raise(content_);
}

void InputField::OnEnable() {
    Control::OnEnable();
    Show();
}

void InputField::OnDisable() {
    Control::OnDisable();
    has_focus_ = false;
    EventSystem* events = EventSystem::Current();
    if (events && events->Focus() == GetObject()) events->SetFocus(nullptr);
}

void InputField::Show() {
    blinks_since_ = Clock::RealNow();
    if (placeholder_) placeholder_->SetActive(content_.empty() && !has_focus_);
    if (!label_) return;
    label_->SetContent(Verbatim(content_));
    label_->SetWraps(false);
    if (caret_) caret_->GetObject()->SetActive(has_focus_);
    if (!caret_ || !has_focus_) return;
    caret_->SetDocked(Dock::Left);
    caret_->SetAnchoredPosition({WidthUpTo(place_), 0});
}

void InputField::Update() {
    Control::Update();
    if (!has_focus_ || !caret_) return;
    const double age = Clock::RealNow() - blinks_since_;
    caret_->GetObject()->SetActive(age - std::floor(age) < 0.6);
}

}  // namespace engine
