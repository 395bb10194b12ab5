#include "engine/ui/text.h"

#include <cmath>
#include <limits>

#include "engine/ui/text_styles.h"

namespace engine {
namespace {

constexpr float kMinScale = 0.66f, kScaleStep = 0.95f;  // of a text that shrinks until it fits

}  // namespace

void Text::SetContent(std::string content) {
    if (content == content_) return;
    content_ = std::move(content);
    Changed();
}

const TextStyle& Text::Style() const {
    style_.color = Color();
    return style_;
}

void Text::SetStyle(const TextStyle& style) {
    SetColor(style.color);
    if (style == Style()) return;
    style_ = style;
    Changed();
}

void Text::SetStyleName(const std::string& name) {
    style_name_ = name;
    const NamedTextStyle* named = FindTextStyle(name);
    if (!named) return;
    TextStyle style = named->Style();
    style.align_x = style_.align_x;
    style.align_y = named->align_y;
    style.italic = style_.italic;
    SetStyle(style);
    SetShrinks(named->shrinks);
}

void Text::SetShrinks(bool shrinks) {
    if (shrinks == shrinks_) return;
    shrinks_ = shrinks;
    Changed();
}

const TextLayout& Text::Layout() const {
    // The layout holds the colours, because mark-up may change them. Alpha is only applied when the text is painted:
    // otherwise a fade would lay the text out again in each frame.
    style_.color = Color().WithAlpha(1);
    const Vec2 box = GetRect()->Size();
    if (!shrinks_) {
        layout_.Set(content_, style_, box);
    } else if (box != fitted_box_) {
        Fit(box);
    } else {
        SetScaled(fitted_scale_, box);
    }
    return layout_;
}

void Text::SetScaled(float scale, Vec2 box) const {
    TextStyle style = style_;
    style.size *= scale;
    layout_.Set(content_, style, box);
}

void Text::Fit(Vec2 box) const {
    constexpr float kTolerance = 1;
    const auto fits = [&] {
        if (!style_.wrap) return layout_.PreferredSize().x <= box.x + kTolerance;
        const Vec2 size = layout_.PreferredSize(box.x);
        // The width has no tolerance: a word that is a little too wide would be broken.
        return size.x <= box.x && size.y <= box.y + kTolerance;
    };
    fitted_box_ = box;
    fitted_scale_ = 1;
    SetScaled(fitted_scale_, box);
    while (!fits() && fitted_scale_ > kMinScale) SetScaled(fitted_scale_ *= kScaleStep, box);
}

void Text::Changed() {
    fitted_box_ = {-1, -1};
    MarkForLayout();
}

LayoutSize Text::Measure(Axis axis) {
    // The text wants its full size, even if it shrinks to fit its current box.
    style_.color = Color().WithAlpha(1);
    const Vec2 box = GetRect()->Size();
    layout_.Set(content_, style_, box);
    if (axis == Axis::Horizontal) return {-1, std::ceil(layout_.PreferredSize().x), -1};
    // One exception: a word that is too long for its line makes the text smaller, and doesn't need a second line.
    if (shrinks_ && style_.wrap && box.x > 0)
        for (float scale = 1; layout_.PreferredSize(box.x).x > box.x && scale > kMinScale;)
            SetScaled(scale *= kScaleStep, box);
    return {-1, std::ceil(layout_.PreferredSize(box.x).y), -1};
}

void Text::Draw(Painter& painter, const Affine& place, engine::Color tint) {
    tint.a *= Color().a;
    if (content_.empty() || tint.a <= 0) return;
    const Rect area = GetRect()->Area();
    const int visible = visible_ < 0 ? std::numeric_limits<int>::max() : visible_;
    std::vector<LetterPose> letters;
    for (int i = 0; letters_ && i < CharacterCount(); ++i) letters.push_back(letters_(i));
    painter.Draw(Layout(), place * Affine::Moved({area.x, area.y}), tint, visible, letters);
}

}  // namespace engine
