#include "engine/ui/text.h"

#include <cmath>
#include <limits>

namespace engine {

void Text::SetContent(std::string content) {
    if (content == content_) return;
    content_ = std::move(content);
    MarkForLayout();
}

void Text::SetStyle(const TextStyle& style) {
    if (style == style_) return;
    style_ = style;
    MarkForLayout();
}

const TextLayout& Text::Layout() const {
    // Mark-up has the last word on colours. Transparency comes when it is painted: fading sets no text anew.
    style_.color = Color().WithAlpha(1);
    layout_.Set(content_, style_, GetRect()->Size());
    return layout_;
}

LayoutSize Text::Measure(Axis axis) {
    if (axis == Axis::Horizontal) return {-1, std::ceil(Layout().PreferredSize().x), -1};
    return {-1, std::ceil(Layout().PreferredSize(GetRect()->Size().x).y), -1};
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
