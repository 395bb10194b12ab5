#pragma once
// The text with some id in the player's language, its {0}, {1} ... filled in:
//
//   label->SetContent(Localise("LOC_EXT_SAVE_LEVEL", level));
//
// An id without a text shows as "#id#", so that somebody sees it. Fixed texts of a screen need no code: see
// text_localiser.h.

#include <string>

#include "core/text/string_util.h"

namespace game {

std::string Localise(const std::string& id);
std::string LocaliseOr(const std::string& id, const std::string& other = "");  // where there may be no such text

template <class... Args>
std::string Localise(const std::string& id, const Args&... args) {
    return StringUtil::BuildStringFormat(Localise(id), args...);
}

}  // namespace game
