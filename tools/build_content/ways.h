#pragma once
// Checks that every battle and every chapter on the map can be opened.

#include <cstdint>
#include <string>
#include <vector>

namespace builder {

struct Place {
    std::string file, row;  // for messages
    int64_t number = 0;
    int64_t chapter = 0;    // the chapter to which it belongs
    std::string opened_by;  // "12&13|20": battles to be won, all of one set
};

// Reports places that only they themselves would open, or that wait for battles that can't be reached.
void CheckWays(const std::vector<Place>& battles, const std::vector<Place>& chapters);

}  // namespace builder
