#pragma once
// Returns the text with an id in the player's language, with its {0}, {1} ... filled in:
//
//   label->SetContent(Localise("LOC_EXT_SAVE_LEVEL", level));
//
// If there is no text, this returns "#id#", which makes the mistake visible. Fixed texts of a screen need no code: see
// text_localiser.h.

#include <string>

#include "core/text/string_util.h"

namespace game {

std::string Localise(const std::string& id);
std::string LocaliseOr(const std::string& id, const std::string& other = "");  // returns `other` if there is no text

template <class... Args>
std::string Localise(const std::string& id, const Args&... args) {
    return StringUtil::BuildStringFormat(Localise(id), args...);
}

}  // namespace game
