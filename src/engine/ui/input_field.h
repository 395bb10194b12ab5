#pragma once
// A field in which the player types a line of text, or several if it wraps. It has the keyboard from a tap on it, or
// from TakeFocus(), until Return, Escape or a tap elsewhere. A drag or a quick second tap selects text, which the next
// typing replaces.

#include <algorithm>

#include "engine/ui/control.h"
#include "engine/ui/text.h"

namespace engine {

class InputField : public Control, public IClickHandler, public IDragHandler, public IKeyHandler {
public:
    ControlEvent<std::string> Changed;  // raised when the player edits the text, or SetContent() changes it
    ControlEvent<std::string> Ended;    // raised when the player has finished, by Return, Escape or a tap elsewhere

    const std::string& Content() const { return content_; }
    void SetContent(const std::string& content);
    void SetQuietly(const std::string& content);
    int Limit() const { return limit_; }  // in characters; 0: no limit
    void SetLimit(int characters) { limit_ = characters; }
    bool Wraps() const { return wraps_; }  // long text continues on the next line
    void SetWraps(bool wraps);

    Ref<Text> Label() const { return label_; }  // shows what was typed
    void SetLabel(Ref<Text> label);
    // Shown while the field is empty. In a single line, which may be centred, the caret would stand in the middle of
    // it, so there it is hidden while the field has the keyboard.
    Ref<Object> Placeholder() const { return placeholder_; }
    void SetPlaceholder(Ref<Object> placeholder);
    Ref<RectTransform> Caret() const { return caret_; }  // a thin bar inside the label
    void SetCaret(Ref<RectTransform> caret);

    Ref<RectTransform> Mark() const { return mark_; }  // covers the selected text, inside the label
    void SetMark(Ref<RectTransform> mark);

    bool HasFocus() const { return has_focus_; }
    void TakeFocus();

    void OnClick(const PointerEventData& event) override;
    void OnBeginDrag(const PointerEventData& event) override;
    void OnDrag(const PointerEventData& event) override;
    void OnEndDrag(const PointerEventData& event) override {}
    void OnKey(int key) override;
    void OnText(const std::string& text) override;
    void OnFocusChanged(bool has_focus) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override;
    void Update() override;

private:
    void Replace(size_t from, size_t to, const std::string& text);  // an edit by the player; `to` is exclusive
    void GoTo(size_t place);                                        // moves the caret and clears the selection
    void MarkAll();
    size_t MarkStart() const { return std::min(mark_from_, place_); }
    size_t MarkEnd() const { return std::max(mark_from_, place_); }
    bool IsMarked() const { return mark_from_ != place_; }
    size_t PlaceUnder(Vec2 finger) const;  // takes pixels of the screen
    size_t Before(size_t place) const;     // where the character before that place begins; places are in bytes
    size_t After(size_t place) const;
    Vec2 PointOf(size_t place) const;  // on the base line, in the label's space
    void Show();
    void ShowMark();

    Ref<Text> label_;
    Ref<Object> placeholder_;
    Ref<RectTransform> caret_, mark_;
    std::string content_;
    size_t place_ = 0, mark_from_ = 0;  // the caret, and the other end of the selection; in bytes
    double blinks_since_ = 0, tapped_at_ = -1;
    int limit_ = 0;
    bool has_focus_ = false, wraps_ = false;

    DESCRIBE(InputField, base(Control), property(Label, "label"), property(Placeholder, "placeholder"),
             property(Caret, "caret"), property(Mark, "mark"), property(Limit, "limit"), property(Wraps, "wraps"),
             stored(content_, "text"), stored(Changed, "changed"), stored(Ended, "ended"), after_read(Show))
};

}  // namespace engine
