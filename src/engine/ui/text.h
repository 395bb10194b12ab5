#pragma once
// A text in a rectangle, with mark-up (see draw/markup.h). Names that players have chosen must go through
// Verbatim(name), so that nothing in them counts as mark-up.
//
//   text->SetContent("<b>Level up!</b>\nNow at level 12");
//   text->SetStyleName("Title");                                one of assets/text_styles.json

#include "engine/scene/sprite_field.h"
#include "engine/ui/graphic.h"

namespace engine {

class Text : public Graphic {
public:
    Text() { SetTakesTaps(false); }  // whatever lies below the text takes the taps

    const std::string& Content() const { return content_; }
    void SetContent(std::string content);

    // Takes size, weight, colours and so on from a style that all texts of that kind share. Values that are set later
    // override it. The horizontal alignment isn't part of a style.
    const std::string& StyleName() const { return style_name_; }
    void SetStyleName(const std::string& name);

    const TextStyle& Style() const;  // with the colour of this graphic
    void SetStyle(const TextStyle& style);
    float FontSize() const { return style_.size; }
    void SetFontSize(float size) { Set(&TextStyle::size, size); }
    bool Bold() const { return style_.bold; }
    void SetBold(bool bold) { Set(&TextStyle::bold, bold); }
    AlignX AlignmentX() const { return style_.align_x; }
    void SetAlignmentX(AlignX alignment) { Set(&TextStyle::align_x, alignment); }
    AlignY AlignmentY() const { return style_.align_y; }
    void SetAlignmentY(AlignY alignment) { Set(&TextStyle::align_y, alignment); }
    bool Wraps() const { return style_.wrap; }
    void SetWraps(bool wraps) { Set(&TextStyle::wrap, wraps); }
    bool Ellipsis() const { return style_.ellipsis; }  // cuts off what doesn't fit, and ends with dots
    void SetEllipsis(bool ellipsis) { Set(&TextStyle::ellipsis, ellipsis); }
    bool Shrinks() const { return shrinks_; }  // shrinks the text until it fits its box, down to about 2/3
    void SetShrinks(bool shrinks);
    float LineSpacing() const { return style_.line_spacing; }  // 1: the font's own
    void SetLineSpacing(float spacing) { Set(&TextStyle::line_spacing, spacing); }
    float OutlineWidth() const { return style_.outline_width; }
    void SetOutlineWidth(float width) { Set(&TextStyle::outline_width, width); }
    engine::Color OutlineColor() const { return style_.outline; }
    void SetOutlineColor(engine::Color color) { Set(&TextStyle::outline, color); }
    engine::Color UnderlayColor() const { return style_.underlay; }  // the shadow's
    void SetUnderlayColor(engine::Color color) { Set(&TextStyle::underlay, color); }

    // Characters as a reader counts them, without mark-up. Show fewer to type a text out; -1 shows all.
    int CharacterCount() const { return Layout().CharacterCount(); }
    int MaxVisibleCharacters() const { return visible_; }
    void SetMaxVisibleCharacters(int count) { visible_ = count; }

    // Animates single letters: `letters` returns the pose of the letter with that index. Null: no letter moves.
    void SetLetters(std::function<LetterPose(int letter)> letters) { letters_ = std::move(letters); }

    bool IsTruncated() const { return Layout().IsTruncated(); }
    // The size of the text in a box without limits; smaller if the text has been shrunk to fit its own box.
    Vec2 PreferredSize() const { return Layout().PreferredSize(); }
    Vec2 RenderedSize() const { return Layout().RenderedSize(); }
    const TextLayout& Layout() const;

    LayoutSize Measure(Axis axis) override;
    bool IgnoresLayout() const override { return content_.empty(); }
    void Draw(Painter& painter, const Affine& place, engine::Color tint) override;

private:
    template <class T>
    void Set(T TextStyle::* member, const T& value) {
        if (style_.*member == value) return;
        style_.*member = value;
        Changed();
    }
    void Changed();
    void Fit(Vec2 box) const;
    void SetScaled(float scale, Vec2 box) const;

    std::string content_, style_name_;
    mutable TextStyle style_;
    int visible_ = -1;
    bool shrinks_ = false;
    mutable Vec2 fitted_box_{-1, -1};  // the box for which fitted_scale_ holds
    mutable float fitted_scale_ = 1;
    mutable TextLayout layout_;
    std::function<LetterPose(int)> letters_;

    DESCRIBE(Text, base(Graphic), property(Content, "text"), property(StyleName, "style"), property(FontSize, "size"),
             property(Bold, "bold"), property(AlignmentX, "align"), property(AlignmentY, "align_y"),
             property(Wraps, "wraps"), property(Ellipsis, "ellipsis"), property(Shrinks, "shrinks"),
             property(LineSpacing, "line_spacing"), property(OutlineWidth, "outline"),
             property(OutlineColor, "outline_color"), property(UnderlayColor, "shadow_color"),
             property(MaxVisibleCharacters, "visible_characters"))
};

}  // namespace engine
