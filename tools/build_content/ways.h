#pragma once
// The ways on the map: every battle and every chapter must open sooner or later.

#include <cstdint>
#include <string>
#include <vector>

namespace builder {

struct Place {
    std::string file, row;  // for messages
    int64_t number = 0;
    int64_t chapter = 0;    // that it lies in
    std::string opened_by;  // "12&13|20": battles to be won, all of one set
};

// Reports places that open nothing but themselves, or wait for battles that can't be reached.
void CheckWays(const std::vector<Place>& battles, const std::vector<Place>& chapters);

}  // namespace builder
