#pragma once
// A text about so many of something, with words for one and for several. The count is its {0}:
//
//   "LOC_NEC_GEMS": { "en": "[plural|one gem|{0} gems]" }            LocaliseCount("LOC_NEC_GEMS", price)

#include "content/localisation/localise.h"

namespace game {

std::string LocaliseForm(const std::string& id, int count);  // its places still to be filled in

template <class... Args>
std::string LocaliseCount(const std::string& id, int count, const Args&... args) {
    return StringUtil::BuildStringFormat(LocaliseForm(id, count), count, args...);
}

}  // namespace game
