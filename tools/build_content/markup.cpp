/*
 * Checks a text in one pass from left to right and returns the first fault that it meets. Each tag
 * is tried on the engine's own parser, so that the check and the display agree on what is a tag.
 * Sprites are then looked up among the pictures, while other tags must close in the reverse order
 * of their opening.
 */
#include "markup.h"

#include <vector>

#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "engine/draw/markup.h"

namespace builder {
namespace {

// Returns the name in "<color=#ffe08a>" or "</color>".
std::string NameOf(std::string_view tag) {
    // "<#ffe08a>" has no name of its own; it counts as color, so "</color>" closes it.
    if (tag.starts_with("<#")) return "color";
    const size_t begin = tag.starts_with("</") ? 2 : 1;
    return std::string(tag.substr(begin, tag.find_first_of("= >", begin) - begin));
}

}  // namespace

std::string FaultInMarkup(const std::string& text, const std::unordered_set<std::string>& pictures) {
    static const std::vector<std::string_view> kNames = {"b",    "i",     "u",           "color",
                                                         "size", "align", "line-height", "sprite"};
    std::vector<std::string> open;
    for (size_t at = 0; (at = text.find('<', at)) != text.npos;) {
        const char next = at + 1 < text.size() ? text[at + 1] : ' ';
        const bool is_tag = next == '/' || next == '#' || (next >= 'a' && next <= 'z') || (next >= 'A' && next <= 'Z');
        if (!is_tag) {  // "1 < 2"
            ++at;
            continue;
        }
        const size_t end = text.find_first_of("<>", at + 1);
        // Another "<" before the next ">" means that the tag was never finished, as in "<b <i>".
        if (end == text.npos || text[end] == '<') return "\"" + text.substr(at, 12) + "\" lacks its \">\"";
        const std::string tag = text.substr(at, end + 1 - at), name = NameOf(tag);
        at = end + 1;

        // The game shows a tag as text if it doesn't understand it.
        const std::vector<engine::TextRun> runs = engine::ParseMarkup(tag + "x", {});
        // The added "x" shows whether that happened: after a tag that is understood, the last run
        // is just "x"; otherwise it isn't, because the tag's own characters are part of the text.
        if (runs.empty() || runs.back().text != "x")
            return "there is no mark-up " + tag + engine::DidYouMean(name, kNames);
        if (name == "sprite") {
            const std::string& sign = runs.front().sprite;
            const std::string picture = engine::Contains(sign, "/") ? sign : "text/" + sign;
            if (!pictures.contains(picture))
                return "there is no picture \"" + picture + "\"" + engine::DidYouMean(picture, pictures);
        } else if (!tag.starts_with("</")) {
            open.push_back(name);
        } else if (open.empty() || open.back() != name) {
            // "<b><i></b>" ends here, because i is the last open tag.
            return tag + " closes nothing that is open there";
        } else {
            open.pop_back();
        }
    }
    return open.empty() ? "" : "<" + open.back() + "> is never closed";
}

}  // namespace builder
