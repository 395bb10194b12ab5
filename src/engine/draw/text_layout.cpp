#include "engine/draw/text_layout.h"

#include <algorithm>

#include "engine/base/text.h"

namespace engine {
namespace {

constexpr float kSpriteHeight = 1.1f, kSpriteDrop = 0.2f;  // in ems
constexpr char32_t kSoftHyphen = 0xad;                     // where a word may be split that is too long for its line
constexpr float kWidthTolerance = 0.01f;                   // units; sums of widths are not exact

// Made on first use: other files set it before main(), when the globals of this file may not exist yet.
std::function<Sprite(const std::string&)>& SpriteFinder() {
    static auto* find = new std::function<Sprite(const std::string&)>;
    return *find;
}

// Lines may end between any two Chinese or Japanese characters, but not before a comma or a full stop.
bool IsIdeograph(char32_t c) {
    return c >= 0x2e80 && c <= 0x9fff && !(c >= 0x3001 && c <= 0x3002);
}

bool MayBreakAfter(char32_t c, char32_t next) {
    if (c == ' ' || c == '\t' || c == 0x200b || c == 0x3000) return next != ' ';
    if (c == '-' || c == 0x2013 || c == 0x2014) return next != ' ' && !(next >= '0' && next <= '9');
    return IsIdeograph(next) && c >= 0x2e80;
}

// Returns whether a sentence ends here. A full stop may also end an abbreviation or a number: "z. B.", "the 12. of".
bool EndsSentence(std::string_view words) {
    for (const std::string_view quote : {"\"", "”", "“", "’", "»", "«", ")"})
        if (words.ends_with(quote)) words.remove_suffix(quote.size());
    if (words.ends_with('!') || words.ends_with('?') || words.ends_with("…")) return true;
    if (!words.ends_with('.') || words.size() < 3) return false;
    const char last = words[words.size() - 2], before = words[words.size() - 3];
    return !(last >= '0' && last <= '9') && before != ' ' && before != '.';
}

}  // namespace

void TextLayout::SetSprites(std::function<Sprite(const std::string&)> find) {
    SpriteFinder() = std::move(find);
}

void TextLayout::Set(std::string_view text, const TextStyle& style, Vec2 box) {
    const bool arrived = std::ranges::any_of(missing_, [&](uint16_t run) { return bool(sprites_[run]); });
    const bool same_text = set_ && !arrived && text == text_ && style == style_;
    if (same_text && box == box_) return;
    box_ = box;
    if (!same_text) {
        text_ = text;
        style_ = style;
        set_ = true;
        Shape();
    }
    lines_ = Break(style_.wrap ? box_.x : kFree);
    // Looks for better line breaks in short paragraphs, but not in what the player is typing, which has no mark-up:
    // there, words mustn't jump from line to line.
    constexpr size_t kMaxBalancedLines = 4;
    for (size_t i = 0, next = 0; style_.wrap && style_.markup && i < lines_.size(); i = next) {
        for (next = i + 1; next < lines_.size() && !atoms_[lines_[next].first - 1].ends_line;) ++next;
        if (next - i < 2 || next - i > kMaxBalancedLines) continue;
        const size_t begin = lines_[i].first, end = lines_[next - 1].end;
        std::vector<Line> paragraph(lines_.begin() + long(i), lines_.begin() + long(next));
        const auto breaks_word = [&](const Line& line) {  // also at a soft hyphen
            return line.end < end && !atoms_[line.end - 1].may_break_after;
        };
        // A paragraph of two lines should break after a sentence, unless one line would be less than half of the other.
        float shorter = 0;
        for (size_t at = begin + 1; at < end && paragraph.size() == 2; ++at) {
            const Atom& space = atoms_[at - 1];
            if (!space.space || !EndsSentence(std::string_view(runs_[space.run].text).substr(0, space.shaped.byte)))
                continue;
            const Line first = Measured(begin, at), second = Measured(at, end);
            const auto [least, most] = std::minmax(first.width, second.width);
            if (most > box_.x + kWidthTolerance || least < most / 2 || least < shorter) continue;
            shorter = least;
            paragraph = {first, second};
        }
        // Otherwise, the last line shouldn't be a single word. Each step makes the box narrower, so that the longest
        // line gives a word to the next one, as long as that needs no more lines and splits no word. This ends when
        // the last line fills a third of the box; for centred text, when the lines are about equally long.
        while (shorter == 0 && (style_.align_x == AlignX::Center || paragraph.back().width < box_.x / 3)) {
            std::vector<Line> narrower = Break(SizeOf(paragraph).x - 2 * kWidthTolerance, begin, end);
            if (narrower.size() > paragraph.size() || SizeOf(narrower).x >= SizeOf(paragraph).x ||
                std::ranges::any_of(narrower, breaks_word))
                break;
            paragraph = std::move(narrower);
        }
        std::ranges::move(paragraph, lines_.begin() + long(i));
    }
    truncated_ = false;
    if (style_.ellipsis) Cut(lines_);
    Place();
}

void TextLayout::Shape() {
    runs_ = ParseMarkup(text_, style_);
    sprites_.assign(runs_.size(), {});
    missing_.clear();
    atoms_.clear();
    characters_ = 0;
    preferred_width_ = -1;
    for (size_t i = 0; i < runs_.size(); ++i) {
        const TextRun& run = runs_[i];
        if (run.sprite.empty()) {
            AddText(uint16_t(i));
        } else if (SpriteFinder() && (sprites_[i] = SpriteFinder()(run.sprite))) {
            const Vec2 size = sprites_[i].Size();
            atoms_.push_back({.run = uint16_t(i),
                              .character = characters_++,
                              .advance = run.style.size * kSpriteHeight * size.x / size.y,
                              .may_break_after = true});
        } else {
            missing_.push_back(uint16_t(i));
        }
    }
}

void TextLayout::AddText(uint16_t index) {
    const TextRun& run = runs_[index];
    std::string_view rest = run.text;
    std::vector<ShapedGlyph> glyphs;
    while (true) {
        const size_t end = std::min(rest.find('\n'), rest.size());
        const std::string_view line = rest.substr(0, end);
        glyphs.clear();
        Fonts::Instance().Shape(line, run.style.bold, glyphs);
        for (size_t i = 0; i < glyphs.size(); ++i) {
            const bool first = i == 0 || glyphs[i].byte != glyphs[i - 1].byte;
            size_t at = glyphs[i].byte;
            const char32_t c = NextCharacter(line, at);
            // The character that follows the whole cluster decides whether the line may end here.
            const size_t next = i + 1 < glyphs.size() ? glyphs[i + 1].byte : line.size();
            size_t after = next;
            const char32_t follower = next < line.size() ? NextCharacter(line, after) : 0;
            const bool may_part = at < line.size() && NextCharacter(line, at) == kSoftHyphen;
            if (c == kSoftHyphen) continue;
            atoms_.push_back({.shaped = glyphs[i],
                              .run = index,
                              .character = first ? characters_++ : characters_ - 1,
                              .advance = glyphs[i].advance * run.style.size,
                              .space = c == ' ' || c == '\t' || c == 0xa0 || c == 0x3000,
                              .may_break_after = next != glyphs[i].byte && MayBreakAfter(c, follower),
                              .soft_hyphen = may_part,
                              .first_of_character = first});
            atoms_.back().shaped.byte += uint32_t(line.data() - run.text.data());
        }
        if (end == rest.size()) return;
        atoms_.push_back({.run = index, .character = characters_++, .space = true, .ends_line = true});
        rest.remove_prefix(end + 1);
    }
}

// Returns a sign that isn't part of the text, but stands at the end of a line. Its width is 0 if there are no fonts.
TextLayout::Atom TextLayout::Sign(std::string_view sign, uint16_t run, int character) const {
    const TextStyle& style = runs_[run].style;
    std::vector<ShapedGlyph> glyphs;
    Fonts::Instance().Shape(sign, style.bold, glyphs);
    if (glyphs.empty()) return {.run = run, .character = character};
    return {.shaped = glyphs[0], .run = run, .character = character, .advance = glyphs[0].advance * style.size};
}

TextLayout::Line TextLayout::Measured(size_t first, size_t end) const {
    Line line{first, end};
    float width = 0, size = 0, step = 0;
    for (size_t i = first; i < end; ++i) {
        const TextRun& run = runs_[atoms_[i].run];
        width += atoms_[i].advance;
        if (!atoms_[i].space) line.width = width;
        size = std::max(size, run.style.size);
        step = std::max(step, run.line_height);
    }
    if (first < end && end < atoms_.size() && atoms_[end - 1].soft_hyphen) {
        line.sign = Hyphen(atoms_[end - 1]);
        line.has_sign = true;
        line.width = width + line.sign.advance;
    }
    if (first == end) size = atoms_.empty() ? style_.size : runs_[atoms_.back().run].style.size;
    line.ascent = size * Fonts::kAscent;
    line.descent = size * Fonts::kDescent;
    line.step = step > 0 ? step : size * Fonts::kLine * style_.line_spacing;
    return line;
}

std::vector<TextLayout::Line> TextLayout::Break(float width, size_t first, size_t stop) const {
    std::vector<Line> lines;
    size_t last_break = first, last_hyphen = first;
    float used = 0;
    for (size_t i = first; i < std::min(stop, atoms_.size()); ++i) {
        const Atom& atom = atoms_[i];
        if (atom.ends_line) {
            lines.push_back(Measured(first, i + 1));
            first = last_break = i + 1;
            used = 0;
            continue;
        }
        used += atom.advance;
        if (used > width + kWidthTolerance && !atom.space && i > first) {
            size_t end = last_break;
            if (end <= first) end = last_hyphen;  // the word is longer than the line
            if (end <= first) {
                end = i;
                while (end > first + 1 && !atoms_[end].first_of_character) --end;
            }
            lines.push_back(Measured(first, end));
            first = last_break = end;
            used = 0;
            for (size_t j = first; j <= i; ++j) used += atoms_[j].advance;
        }
        if (atom.may_break_after) last_break = i + 1;
        if (atom.soft_hyphen && used + Hyphen(atom).advance <= width + kWidthTolerance) last_hyphen = i + 1;
    }
    if (first < stop) lines.push_back(Measured(first, std::min(stop, atoms_.size())));
    return lines;
}

Vec2 TextLayout::SizeOf(const std::vector<Line>& lines) {
    Vec2 size;
    for (const Line& line : lines) {
        size.x = std::max(size.x, line.width);
        size.y += line.step;
    }
    if (!lines.empty()) size.y += lines.front().ascent - lines.front().step + lines.back().descent;
    return size;
}

Vec2 TextLayout::PreferredSize(float width) const {
    if (width != preferred_width_) {
        preferred_ = SizeOf(Break(style_.wrap ? width : kFree));
        // A word that is longer than its line would be split, so the width is at least that of the longest word.
        float word = 0;
        for (const Atom& atom : atoms_) {
            if (!atom.space) preferred_.x = std::max(preferred_.x, word += atom.advance);
            if (atom.soft_hyphen && width < kFree) preferred_.x = std::max(preferred_.x, word + Hyphen(atom).advance);
            if (atom.space || atom.may_break_after || atom.soft_hyphen) word = 0;
        }
        preferred_width_ = width;
    }
    return preferred_;
}

void TextLayout::Cut(std::vector<Line>& lines) {
    bool cut = false;
    while (lines.size() > 1 && SizeOf(lines).y > box_.y + kWidthTolerance) {
        lines.pop_back();
        cut = true;
    }
    for (Line& line : lines) {
        const bool is_last = &line == &lines.back();
        if (!(is_last && cut) && line.width <= box_.x + kWidthTolerance) continue;
        truncated_ = true;

        const uint16_t run = line.end > line.first ? atoms_[line.end - 1].run : 0;
        const Atom dots = Sign("…", run, characters_ - 1);
        if (dots.advance == 0) continue;
        size_t end = line.end;
        float width = 0;
        for (size_t i = line.first; i < end; ++i) width += atoms_[i].advance;
        while (end > line.first && (atoms_[end - 1].space || width + dots.advance > box_.x + kWidthTolerance))
            width -= atoms_[--end].advance;
        line.end = end;
        line.width = width + dots.advance;
        line.sign = dots;
        line.has_sign = true;
    }
}

void TextLayout::Place() {
    pieces_.clear();
    rendered_ = SizeOf(lines_);
    const bool wide = box_.x < kFree, high = box_.y < kFree;
    const float spare = (high ? box_.y : 0) - rendered_.y;
    float y = high ? box_.y : 0;
    if (style_.align_y != AlignY::Top) y -= style_.align_y == AlignY::Middle ? spare / 2 : spare;

    std::vector<const Atom*> order;
    for (const Line& line : lines_) {
        y -= &line == &lines_.front() ? line.ascent : line.step;
        order.clear();
        for (size_t i = line.first; i < line.end; ++i) order.push_back(&atoms_[i]);
        if (line.has_sign) order.push_back(&line.sign);

        // Reverses stretches of right-to-left words, with the spaces between them.
        for (size_t i = 0; i < order.size(); ++i) {
            if (!order[i]->shaped.right_to_left) continue;
            size_t end = i + 1;
            for (size_t j = end; j < order.size() && (order[j]->space || order[j]->shaped.right_to_left); ++j)
                if (order[j]->shaped.right_to_left) end = j + 1;
            std::reverse(order.begin() + long(i), order.begin() + long(end));
            i = end;
        }

        const AlignX align = order.empty() ? style_.align_x : runs_[order.front()->run].style.align_x;
        float x = align == AlignX::Left ? 0 : (wide ? box_.x : 0) - line.width;
        if (align == AlignX::Center) x /= 2;
        for (const Atom* atom : order) {
            const TextRun& run = runs_[atom->run];
            const float size = run.style.size;
            if (!atom->ends_line && (!atom->space || run.underlined)) {
                Vec2 at = Vec2{x, y} + atom->shaped.offset * size;
                if (!run.sprite.empty()) at.y -= kSpriteDrop * size;
                pieces_.push_back({at, atom->advance, atom->shaped.glyph, atom->shaped.face, atom->run, atom->character,
                                   atom->space});
            }
            x += atom->advance;
        }
    }
}

bool TextLayout::ChangesSize(float scale, uint64_t frame) const {
    const bool grows = drawn_in_ + 1 >= frame && drawn_scale_ != 0 && std::abs(drawn_scale_ - scale) > 1e-4f * scale;
    drawn_scale_ = scale;
    drawn_in_ = frame;
    return grows;
}

}  // namespace engine
