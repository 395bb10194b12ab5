#pragma once
// Finds the name that was probably meant, for messages about names that don't exist.

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Returns the word that differs from `written` by the fewest typing errors: letters that are missing, added, wrong or
// swapped. Ignores case, but skips `written` itself. Empty if no word is close enough.
std::string_view NearestWord(std::string_view written, std::span<const std::string_view> words);

// Returns "; did you mean \"color\"?" for the end of a message, or an empty text if no word is close enough.
std::string DidYouMean(std::string_view written, std::span<const std::string_view> words);
template <class Texts>
std::string DidYouMean(std::string_view written, const Texts& texts) {
    const std::vector<std::string_view> words(texts.begin(), texts.end());
    return DidYouMean(written, std::span<const std::string_view>(words));
}

}  // namespace engine
