#pragma once
// Checks the mark-up in the game's texts. src/engine/draw/markup.h explains it.

#include <string>
#include <unordered_set>

namespace builder {

// Returns the first fault in the mark-up of a text, such as a tag that is unknown or stays open, or a sprite that
// doesn't exist; empty if there is none. Sprites are pictures of the atlas "text", unless they name another atlas.
std::string FaultInMarkup(const std::string& text, const std::unordered_set<std::string>& pictures);

}  // namespace builder
