#pragma once
// The mark-up in the game's texts: what it means is in src/engine/draw/markup.h.

#include <string>
#include <unordered_set>

namespace builder {

// What is wrong with the mark-up of a text: a tag that nobody knows or that stays open, a colour or a sign that doesn't
// exist. Empty when all is well. Signs are pictures of the atlas "text", unless they say another one.
std::string FaultInMarkup(const std::string& text, const std::unordered_set<std::string>& pictures);

}  // namespace builder
