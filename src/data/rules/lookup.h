#pragma once
// Functions that find records of the player and of the catalogue.

#include <memory>
#include <stdexcept>
#include <vector>

#include "content/catalogue/content_layer.h"
#include "engine/base/text.h"

namespace game {

class UserData;

namespace UtilityMethods {

std::shared_ptr<UserData> User();  // the player's main record; null before it is loaded
unsigned ActiveSeasonalEvent();    // PID of the one that the player takes part in; 0: none

// Returns content that must exist. Throws std::out_of_range if it doesn't.
template <class T>
const T& Record(unsigned pid) {
    if (const T* record = ContentLayer::GetDataObject<T>(pid)) return *record;
    throw std::out_of_range("There is no " + std::string(engine::TypeOf<T>().Name()) + " " + engine::ToText(pid));
}

// Returns the first record of its table that passes the test; null if there is none.
template <class T, class Test>
const T* FirstRecord(Test test) {
    for (const auto& [pid, record] : ContentLayer::GetTableContents<T>())
        if (test(*record)) return record;
    return nullptr;
}

// Returns the band (a range from `from` to `to`) that a number belongs to, or else the last one. Throws
// std::out_of_range if there are no bands.
template <class Band>
const Band& BandOf(const std::vector<Band>& bands, int number, int Band::* from, int Band::* to) {
    for (const Band& band : bands)
        if (band.*from <= number && number <= band.*to) return band;
    return bands.at(bands.size() - 1);
}

}  // namespace UtilityMethods
}  // namespace game
