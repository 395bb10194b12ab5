#pragma once
// Checks that every battle and every chapter on the map can be opened.

#include <cstdint>
#include <string>
#include <vector>

namespace builder {

struct Place {
    std::string file, row;  // for messages
    int64_t number = 0;
    int64_t chapter = 0;    // the chapter of a battle; -1 for chapters
    std::string opened_by;  // "12&13|20": the player must win 12 and 13, or 20
};

// Reports places that can't be opened because they wait for themselves, for each other, or for a missing battle.
void CheckWays(const std::vector<Place>& battles, const std::vector<Place>& chapters);

}  // namespace builder
