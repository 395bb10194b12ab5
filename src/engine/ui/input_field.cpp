/*
 * Edits a UTF-8 string, with the caret and the other end of the selection kept as byte offsets
 * into it. Typing and deleting go through Replace(), which changes the text, collapses the
 * selection with GoTo() and then raises Changed. GoTo() ends in Show(), which brings label,
 * placeholder, caret and mark up to date. Taps and drags come in the other direction, from a point
 * on the screen through PlaceUnder() to an offset. Both directions measure with PointOf(), which
 * needs a label, so callers check for one first.
 */
#include "engine/ui/input_field.h"

#include <algorithm>
#include <limits>

#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/ui/event_system.h"

namespace engine {

namespace {

// Continuation bytes in UTF-8 have the form 10xxxxxx. In "é" (0xc3 0xa9), the second byte gives
// 0x80 here, but the first gives 0xc0 and so begins a character.
bool ContinuesCharacter(char byte) {
    return (uint8_t(byte) & 0xc0) == 0x80;
}

}  // namespace

// Setting the same text again raises nothing and leaves caret and selection alone, so a listener
// of Changed may write the text back without a loop.
void InputField::SetContent(const std::string& content) {
    if (content == content_) return;
    SetQuietly(content);
    Changed.Raise(content_);
}

// The new text may be shorter, so both offsets move to its end; the old ones could lie beyond it.
void InputField::SetQuietly(const std::string& content) {
    content_ = content;
    GoTo(content_.size());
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

void InputField::SetMark(Ref<RectTransform> mark) {
    mark_ = mark;
    Show();
}

void InputField::SetWraps(bool wraps) {
    wraps_ = wraps;
    Show();
}

void InputField::TakeFocus() {
    if (EventSystem* events = EventSystem::Current()) events->SetFocus(GetObject());
}

// In "aé", going back from 3 skips the byte at 2 and stops at 1. At 0 it stays there, so Backspace
// gets an empty range, which Replace() ignores.
size_t InputField::Before(size_t place) const {
    while (place > 0 && ContinuesCharacter(content_[--place])) continue;
    return place;
}

size_t InputField::After(size_t place) const {
    if (place < content_.size()) ++place;
    while (place < content_.size() && ContinuesCharacter(content_[place])) ++place;
    return place;
}

// Measures the text up to a place. A "|" is appended, because spaces at the end of a line wouldn't count. If the text
// wraps, it is measured to the end of the word and back to the place: only the whole word decides which line it is on.
Vec2 InputField::PointOf(size_t place) const {
    TextStyle style = label_->Style();
    style.markup = false;
    style.wrap = wraps_;
    style.align_x = AlignX::Left;
    const Rect area = label_->GetRect()->Area();
    const auto end_of = [&](const std::string& text, Vec2 box) {
        TextLayout layout;
        layout.Set(text + "|", style, box);
        return layout.Pieces().empty() ? Vec2{} : layout.Pieces().back().at;
    };
    // If each letter is 10 wide and "cdef" in "ab cdef" wraps to the second line, the place before
    // "ef" is found as 40 to the end of the word minus 20 for the rest: 20 on that line. At a
    // space the rest is empty and nothing is taken off.
    const size_t word_end = wraps_ ? std::min(content_.find(' ', place), content_.size()) : place;
    const Vec2 end = end_of(content_.substr(0, word_end), {wraps_ ? area.width : TextLayout::kFree, area.height});
    const Vec2 rest = end_of(content_.substr(place, word_end - place), {TextLayout::kFree, area.height});
    const Vec2 nothing = end_of("", {TextLayout::kFree, area.height});
    float before = 0;  // where the text begins, if it isn't aligned to the left
    if (const AlignX align = label_->AlignmentX(); !wraps_ && align != AlignX::Left) {
        // A text 60 wide in an area of 200 begins at 140 if aligned right, and at 70 if centred.
        before = area.width - end_of(content_, {TextLayout::kFree, area.height}).x + nothing.x;
        if (align == AlignX::Center) before /= 2;
    }
    return {area.x + before + end.x - rest.x + nothing.x, area.y + end.y};
}

// Tries each place where a character begins, and the end of the text. The end is tested before
// stepping on, because After() stays there and the loop would never finish. In a tie the earlier
// place wins.
size_t InputField::PlaceUnder(Vec2 finger) const {
    finger = label_->GetRect()->LocalPoint(finger);
    const float line = label_->FontSize();
    size_t found = 0;
    Vec2 nearest{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()};
    for (size_t place = 0, last = content_.size();; place = After(place)) {
        const Vec2 point = PointOf(place);
        // Players aim at the middle of a letter, which is a little above the base line.
        Vec2 away{std::abs(finger.x - point.x), std::abs(finger.y - point.y - 0.3f * line)};
        // Within half a line the height no longer matters, and the nearest place sideways wins.
        // With a font size of 40, a finger 30 above the base line is 18 away from the aimed
        // height, less than 20, so it is on this line.
        if (!wraps_ || away.y < line / 2) away.y = 0;
        if (away.y < nearest.y || (away.y == nearest.y && away.x < nearest.x)) {
            nearest = away;
            found = place;
        }
        if (place == last) return found;
    }
}

void InputField::GoTo(size_t place) {
    place_ = mark_from_ = place;
    Show();
}

void InputField::MarkAll() {
    mark_from_ = 0;
    place_ = content_.size();
    Show();
}

// Moves the caret to the finger. A second quick tap at the same place selects the whole text.
void InputField::OnClick(const PointerEventData& event) {
    constexpr double kSecondTap = 0.5;
    if (!IsInteractable() || !label_ || event.dragging) return;
    if (!has_focus_) OnFocusChanged(true);  // the field was disabled when it got the keyboard
    // The place is compared with the present caret, which MarkAll() puts at the end. So a third
    // quick tap in the middle of the text clears the selection again.
    const bool is_quick = Clock::RealNow() - std::exchange(tapped_at_, Clock::RealNow()) < kSecondTap;
    const size_t place = PlaceUnder(event.position);
    if (is_quick && place == place_)
        MarkAll();
    else
        GoTo(place);
}

// The selection starts where the finger went down, not where the drag was noticed. OnDrag() then
// moves only place_, and mark_from_ holds the other end.
void InputField::OnBeginDrag(const PointerEventData& event) {
    if (has_focus_ && label_) GoTo(PlaceUnder(event.press_position));
}

void InputField::OnDrag(const PointerEventData& event) {
    if (!has_focus_ || !label_) return;
    place_ = PlaceUnder(event.position);
    Show();
}

void InputField::OnKey(int key) {
    switch (Input::Key(key)) {
        case Input::Key::Backspace:
            return IsMarked() ? Replace(MarkStart(), MarkEnd(), "") : Replace(Before(place_), place_, "");
        case Input::Key::Delete:
            return IsMarked() ? Replace(MarkStart(), MarkEnd(), "") : Replace(place_, After(place_), "");
        case Input::Key::Left:
            // With a selection, Left and Right go to its start or end instead of moving by a
            // character.
            return GoTo(IsMarked() ? MarkStart() : Before(place_));
        case Input::Key::Right:
            return GoTo(IsMarked() ? MarkEnd() : After(place_));
        case Input::Key::Home:
            return GoTo(0);
        case Input::Key::End:
            return GoTo(content_.size());
        case Input::Key::MarkAll:
            return MarkAll();
        case Input::Key::Return:
        case Input::Key::Escape:
            // The Escape that is queued below is handled after the focus is gone, so WentDown()
            // reports it to the page.
            if (EventSystem* events = EventSystem::Current()) events->SetFocus(nullptr);
            // If nothing was typed, the same press also closes the page.
            if (Input::Key(key) == Input::Key::Escape && content_.empty()) Input::KeyDown(Input::Key::Escape);
            return;
        default:
            return;
    }
}

void InputField::OnText(const std::string& text) {
    std::string typed = text;  // pasted text may contain line breaks, which are removed
    // Without the cast, the bytes of "é" would be negative where char is signed, and would be
    // removed as well.
    std::erase_if(typed, [](char byte) { return uint8_t(byte) < 0x20 || byte == 0x7f; });
    const std::string marked = content_.substr(MarkStart(), MarkEnd() - MarkStart());
    // Selected characters don't count, because they are about to be replaced: with a limit of 10
    // and 8 characters, 3 of them selected, 5 more fit. If nothing fits, the selection stays as it
    // is.
    const size_t present = ToCharacters(content_).size() - ToCharacters(marked).size();
    if (limit_ > 0) typed = ToUtf8(ToCharacters(typed).substr(0, size_t(std::max(limit_ - int(present), 0))));
    if (!typed.empty()) Replace(MarkStart(), MarkEnd(), typed);
}

void InputField::Replace(size_t from, size_t to, const std::string& text) {
    if (!IsInteractable() || (from == to && text.empty())) return;
    std::string changed = content_;
    changed.replace(from, to - from, text);
    content_ = std::move(changed);
    GoTo(from + text.size());
    // Raised last, so that listeners find text, caret and label already up to date.
    Changed.Raise(content_);
}

void InputField::OnFocusChanged(bool has_focus) {
    // A disabled field doesn't take the keyboard, and Ended isn't raised for a field that never
    // had it.
    const bool had_focus = std::exchange(has_focus_, has_focus && IsInteractable());
    GoTo(place_);
    if (had_focus && !has_focus) Ended.Raise(content_);
}

void InputField::OnEnable() {
    Control::OnEnable();
    Show();
}

void InputField::OnDisable() {
    Control::OnDisable();
    // Cleared before the focus is given up, so an OnFocusChanged(false) that follows doesn't raise
    // Ended.
    has_focus_ = false;
    EventSystem* events = EventSystem::Current();
    if (events && events->Focus() == GetObject()) events->SetFocus(nullptr);
}

// A field that gets the keyboard while its page opens has no size yet, so the caret isn't in its place.
void InputField::OnRectChanged() {
    if (has_focus_) Show();
}

void InputField::Show() {
    blinks_since_ = Clock::RealNow();
    if (placeholder_) placeholder_->SetActive(content_.empty() && (wraps_ || !has_focus_));
    if (!label_) return;
    TextStyle style = label_->Style();
    style.markup = false;
    label_->SetStyle(style);
    // The label gets its text and style before PointOf() measures for the mark and the caret.
    label_->SetContent(content_);
    label_->SetWraps(wraps_);
    ShowMark();
    if (caret_) caret_->GetObject()->SetActive(has_focus_);
    if (!caret_ || !has_focus_) return;
    const Rect area = label_->GetRect()->Area();
    const Vec2 point = PointOf(place_);
    caret_->SetDocked(Dock::Left);
    caret_->SetAnchoredPosition({point.x - area.x, wraps_ ? point.y + 0.3f * label_->FontSize() - area.Center().y : 0});
}

void InputField::ShowMark() {
    if (!mark_) return;
    mark_->GetObject()->SetActive(has_focus_ && IsMarked());
    if (!has_focus_ || !IsMarked()) return;
    const Rect area = label_->GetRect()->Area();
    const float line = 1.25f * label_->FontSize();
    Vec2 from = PointOf(MarkStart()), to = PointOf(MarkEnd());
    if (from.y != to.y) {  // several lines are selected: covers them in full width
        from.x = area.x;
        to.x = area.Right();
    }
    const float middle = wraps_ ? (from.y + to.y) / 2 + 0.3f * label_->FontSize() - area.Center().y : 0;
    mark_->SetDocked(Dock::Left);
    mark_->SetAnchoredPosition({from.x - area.x, middle});
    // The first line has the larger y: base lines at 100 and 60 with a line of 40 give a height of
    // 80.
    mark_->SetSize({to.x - from.x, from.y - to.y + line});
}

void InputField::Update() {
    Control::Update();
    if (!has_focus_ || !caret_) return;
    const double age = Clock::RealNow() - blinks_since_;
    // Shown for the first 0.6 of each second: at an age of 2.3 it is visible, at 2.7 hidden.
    // Show() restarts the age, so the caret stays visible while the player types.
    caret_->GetObject()->SetActive(age - std::floor(age) < 0.6);
}

}  // namespace engine
