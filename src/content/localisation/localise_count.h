#pragma once
// Texts about a number of things, with a form for one and a form for several. The number is {0}:
//
//   "LOC_NEC_GEMS": { "en": "[plural|one gem|{0} gems]" }            LocaliseCount("LOC_NEC_GEMS", price)

#include "content/localisation/localise.h"

namespace game {

std::string LocaliseForm(const std::string& id, int count);  // only chooses the form, and leaves {0} in the text
std::string WriteCount(int count);                           // "1,500"
std::string WriteAmount(int count);                          // "x1,500", for labels beside a picture
std::string WriteShortly(int count);                         // "1,500", but "12.3K" from five digits on

template <class... Args>
std::string LocaliseCount(const std::string& id, int count, const Args&... args) {
    return StringUtil::BuildStringFormat(LocaliseForm(id, count), WriteCount(count), args...);
}

}  // namespace game
