#pragma once
// For messages about names that don't exist: which one was probably meant.

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The word that takes the fewest slips of the pen (a letter missing, too many, wrong, or two swapped) to become what
// was written. Capitals don't count. Empty when all are too far from it.
std::string_view NearestWord(std::string_view written, std::span<const std::string_view> words);

// "; did you mean \"color\"?", to be put behind a message. Empty when nothing is near.
std::string DidYouMean(std::string_view written, std::span<const std::string_view> words);
template <class Texts>
std::string DidYouMean(std::string_view written, const Texts& texts) {
    const std::vector<std::string_view> words(texts.begin(), texts.end());
    return DidYouMean(written, std::span<const std::string_view>(words));
}

}  // namespace engine
