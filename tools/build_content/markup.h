#pragma once
// Checks the mark-up in the game's texts. src/engine/draw/markup.h explains it.

#include <string>
#include <unordered_set>

namespace builder {

// Returns what is wrong with the mark-up of a text: a tag that is unknown or stays open, or a colour or sprite that
// doesn't exist. Empty if nothing is. Sprites are pictures of the atlas "text", unless they name another atlas.
std::string FaultInMarkup(const std::string& text, const std::unordered_set<std::string>& pictures);

}  // namespace builder
