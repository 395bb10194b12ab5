#pragma once
// How the rules find records: those of the player, and those of the catalogue.

#include <memory>
#include <stdexcept>
#include <vector>

#include "content/catalogue/content_layer.h"
#include "engine/base/text.h"

namespace game {

class UserData;

namespace UtilityMethods {

std::shared_ptr<UserData> User();  // the player's main record; null before it is loaded
unsigned ActiveSeasonalEvent();    // the one in which the player is, by PID; 0 for none

// For content that has to be there. Throws std::out_of_range when it isn't.
template <class T>
const T& Record(unsigned pid) {
    if (const T* record = ContentLayer::GetDataObject<T>(pid)) return *record;
    throw std::out_of_range("There is no " + std::string(engine::TypeOf<T>().Name()) + " " + engine::ToText(pid));
}

// The first of its table for which the test holds; null when there is none.
template <class T, class Test>
const T* FirstRecord(Test test) {
    for (const auto& [pid, record] : ContentLayer::GetTableContents<T>())
        if (test(*record)) return record;
    return nullptr;
}

// From a list that has something for the numbers from one to another, in bands: the band of a number, else the last
// one. Throws std::out_of_range when there is none.
template <class Band>
const Band& BandOf(const std::vector<Band>& bands, int number, int Band::*from, int Band::*to) {
    for (const Band& band : bands)
        if (band.*from <= number && number <= band.*to) return band;
    return bands.at(bands.size() - 1);
}

}  // namespace UtilityMethods
}  // namespace game
