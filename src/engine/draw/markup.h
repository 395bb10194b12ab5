#pragma once
// Mark-up in text: <b> <i> <u>, <color=#e8b64a> (also <#e8b64a>), <size=48> (also +8, -8, 80%), <align=center>,
// <line-height=120%> (or in units), <sprite=coin> (also name="coin" or a number). Closing tags may be missing.
// Everything else in angle brackets is text, and a backslash followed by n breaks the line.

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/text_style.h"

namespace engine {

// A stretch of text in one style.
struct TextRun {
    std::string text;
    std::string sprite;  // name of a sprite in the text; such a run has no text
    TextStyle style;
    bool underlined = false;
    float line_height = 0;  // in units; 0: the font's own
};

std::vector<TextRun> ParseMarkup(std::string_view text, const TextStyle& style);

// Escapes names and messages that players wrote, so that nothing in them counts as mark-up. Line breaks and other
// control characters become spaces.
std::string Verbatim(std::string_view text);

}  // namespace engine
