#pragma once
// A text about so many of something, with words for one and for several. The count is its {0}:
//
//   "LOC_NEC_GEMS": { "en": "[plural|one gem|{0} gems]" }            LocaliseCount("LOC_NEC_GEMS", price)

#include "content/localisation/localise.h"

namespace game {

std::string LocaliseForm(const std::string& id, int count);  // its places still to be filled in
std::string WriteCount(int count);                           // "1,500"
std::string WriteAmount(int count);                          // "x1,500": so many of what it stands beside
std::string WriteShortly(int count);                         // "1,500", and from five digits on "12.3K"

template <class... Args>
std::string LocaliseCount(const std::string& id, int count, const Args&... args) {
    return StringUtil::BuildStringFormat(LocaliseForm(id, count), WriteCount(count), args...);
}

}  // namespace game
