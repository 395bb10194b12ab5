/*
 * Splits marked-up text into runs that each have one style. The parser walks through the text once
 * and keeps a list of the open tags. A tag that opens or closes only notes a change; the next
 * character then starts a new run, whose style is worked out afresh from the base style and the
 * open tags. Angle brackets that can't be read as a tag stay in the text. Verbatim() is the
 * counterpart for foreign text: it puts a word joiner after the characters that could begin
 * mark-up, and the parser takes it out again.
 */
#include "engine/draw/markup.h"

#include <algorithm>
#include <optional>

#include "engine/base/colors.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// A word joiner after "<" or "\" escapes that character.
constexpr std::string_view kAsItStands = "\u2060";

// Needs the same quote at both ends; a lone quote character is left alone.
std::string_view Unquoted(std::string_view text) {
    if (text.size() >= 2 && (text[0] == '"' || text[0] == '\'') && text.back() == text[0])
        return text.substr(1, text.size() - 2);
    return text;
}

// Reads "48", "+8", "-8" and "80%"; all but the first are relative to `around`.
std::optional<float> ReadLength(std::string_view text, float around) {
    // The plus is taken off, but the minus stays part of the number. With 48 around, "+8" gives
    // 56, "-8" gives 40 and "80%" gives 38.4.
    const bool relative = text.starts_with('+') || text.starts_with('-');
    const bool percent = text.ends_with('%');
    if (text.starts_with('+')) text.remove_prefix(1);
    if (percent) text.remove_suffix(1);
    const auto value = ParseNumber<float>(text);
    if (!value) return std::nullopt;
    if (percent) return around * *value / 100;
    return relative ? around + *value : *value;
}

// The open tags are views into the text given to Parse(), which must stay alive during the call.
// The runs are moved out at the end, so a parser serves for one text.
class Parser {
public:
    explicit Parser(const TextStyle& style) : base_{.style = style} {}

    std::vector<TextRun> Parse(std::string_view text) {
        for (size_t i = 0; i < text.size();) {
            if (text[i] == '\\' && i + 1 < text.size() && text[i + 1] == 'n') {
                Current().text += '\n';
                i += 2;
                continue;
            }
            const bool marked = text[i] == '<' || text[i] == '\\';
            // Keeps the character and drops the joiner. A joiner after a backslash also separates
            // it from a following "n", so the line break above doesn't match.
            if (marked && text.substr(i + 1).starts_with(kAsItStands)) {
                Current().text += text[i];
                i += 1 + kAsItStands.size();
                continue;
            }
            if (text[i] == '<') {
                const size_t end = text.find('>', i);
                // If this fails, just the "<" becomes text and reading goes on right after it. So
                // in "a < b <b>c" the second bracket still opens a tag.
                if (end != text.npos && Apply(text.substr(i + 1, end - i - 1))) {
                    i = end + 1;
                    continue;
                }
            }
            if (text[i] != '\r') Current().text += text[i];  // lines may end with "\r\n"
            ++i;
        }
        // A member isn't moved by a plain return, so without std::move the runs would be copied.
        return std::move(runs_);
    }

private:
    // An open tag, such as "size" with the value "48".
    struct Open {
        std::string_view name, value;
    };

    TextRun& Current() {
        // Runs begin only when something is put into them, so "<b><i>x" gives one run and not two
        // empty ones before it.
        if (changed_ || runs_.empty()) {
            TextRun run = base_;
            // The order matters, because relative values build on the tags before them:
            // "<size=48><size=50%>" gives 24.
            for (const Open& tag : open_) Change(run, tag);
            runs_.push_back(std::move(run));
            changed_ = false;
        }
        return runs_.back();
    }

    // Returns false if the text between the angle brackets isn't mark-up.
    bool Apply(std::string_view tag) {
        if (tag.starts_with('/')) return Close(tag.substr(1));
        if (tag.starts_with("sprite")) return AddSprite(tag.substr(6));
        Open open{tag, {}};
        if (const size_t equals = tag.find('='); equals != tag.npos)
            open = {tag.substr(0, equals), Unquoted(tag.substr(equals + 1))};
        else if (tag.starts_with('#'))
            open = {"color", tag};
        // Tries the tag on a copy, so that one with an unreadable value is never opened. Current()
        // works out the real style later.
        TextRun probe = base_;
        if (!Change(probe, open)) return false;
        open_.push_back(open);
        changed_ = true;
        return true;
    }

    bool Close(std::string_view name) {
        static constexpr std::string_view kNames[] = {"b", "i", "u", "color", "size", "align", "line-height"};
        // A known closing tag is swallowed even if nothing is open; an unknown one stays text.
        if (!engine::Contains(kNames, name)) return false;
        // Closes the tag of this name that was opened last. Others stay open, so tags may overlap:
        // after "<b><i></b>" the text is still italic.
        for (size_t i = open_.size(); i-- > 0;) {
            if (open_[i].name != name) continue;
            open_.erase(open_.begin() + long(i));
            changed_ = true;
            break;
        }
        return true;
    }

    static bool Change(TextRun& run, const Open& tag) {
        TextStyle& style = run.style;
        if (tag.name == "b" || tag.name == "i" || tag.name == "u") {
            if (!tag.value.empty()) return false;
            (tag.name == "b" ? style.bold : tag.name == "i" ? style.italic : run.underlined) = true;
            return true;
        }
        if (tag.name == "color") {
            const auto color = ParseColor(tag.value);
            if (color) style.color = *color;
            return color.has_value();
        }
        if (tag.name == "size") {
            const auto size = ReadLength(tag.value, style.size);
            if (size) style.size = std::clamp(*size, 1.0f, 1000.0f);
            return size.has_value();
        }
        if (tag.name == "line-height") {
            // Percentages refer to 1.2 times the size in force where the tag stands: at size 50,
            // "120%" gives 72. A size tag opened later doesn't change it.
            const auto height = ReadLength(tag.value, style.size * 1.2f);
            // Stays above 0, because 0 means the font's own height.
            if (height) run.line_height = std::max(*height, 0.01f);
            return height.has_value();
        }
        if (tag.name == "align") {
            if (tag.value == "left")
                style.align_x = AlignX::Left;
            else if (tag.value == "center")
                style.align_x = AlignX::Center;
            else if (tag.value == "right")
                style.align_x = AlignX::Right;
            else
                return false;
            return true;
        }
        return false;
    }

    // Reads `=coin`, `=3`, ` name="coin"`, ` index=3`, also `="sheet" name="coin"`: the last value names the sprite.
    bool AddSprite(std::string_view rest) {
        const size_t equals = rest.rfind('=');
        if (equals == rest.npos || (rest[0] != '=' && rest[0] != ' ')) return false;
        const std::string_view name = Unquoted(rest.substr(equals + 1));
        if (name.empty()) return false;
        // Set before and after: the first gives the sprite a run of its own, the second makes the
        // text behind it start another.
        changed_ = true;
        Current().sprite = name;
        changed_ = true;
        return true;
    }

    const TextRun base_;
    std::vector<Open> open_;
    std::vector<TextRun> runs_;
    bool changed_ = false;
};

}  // namespace

std::vector<TextRun> ParseMarkup(std::string_view text, const TextStyle& style) {
    if (!style.markup) return {TextRun{.text = std::string(text), .style = style}};
    return Parser(style).Parse(text);
}

std::string Verbatim(std::string_view text) {
    std::string result;
    for (const char c : text) {
        // Without the cast, bytes of UTF-8 characters could be negative where char is signed, and
        // would count as control characters.
        result += uint8_t(c) < ' ' ? ' ' : c;
        if (c == '<' || c == '\\') result += kAsItStands;
    }
    return result;
}

}  // namespace engine
