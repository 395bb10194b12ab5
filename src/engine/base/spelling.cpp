/*
 * Compares a misspelt name with the known ones and suggests the closest. NearestWord skips words
 * whose length alone rules them out and counts the slips in the others with EditDistance;
 * DidYouMean wraps the result for a message. Lengths are in bytes, so replacing "ä" by "a" counts
 * as two slips.
 */
#include "engine/base/spelling.h"

#include <algorithm>
#include <numeric>

namespace engine {
namespace {

char Lower(char c) {
    return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
}

size_t EditDistance(std::string_view a, std::string_view b) {
    // Three rows of the table of edit distances between all prefixes of a and b.
    std::vector<size_t> last(b.size() + 1), row(b.size() + 1), next(b.size() + 1);
    std::iota(row.begin(), row.end(), size_t(0));
    for (size_t i = 0; i < a.size(); ++i) {
        next[0] = i + 1;
        for (size_t j = 0; j < b.size(); ++j) {
            const bool same = Lower(a[i]) == Lower(b[j]);
            next[j + 1] = std::min({row[j + 1] + 1, next[j] + 1, row[j] + !same});
            // Swapped neighbours count as one slip, not two: "form" and "from" differ by 1.
            if (i > 0 && j > 0 && Lower(a[i]) == Lower(b[j - 1]) && Lower(a[i - 1]) == Lower(b[j]))
                next[j + 1] = std::min(next[j + 1], last[j - 1] + 1);
        }
        // Moves the rows on by one; `next` gets the oldest, which the next pass overwrites.
        last.swap(row);
        row.swap(next);
    }
    return row[b.size()];
}

}  // namespace

std::string_view NearestWord(std::string_view written, std::span<const std::string_view> words) {
    std::string_view nearest;
    size_t fewest = written.size() / 3 + 1;  // with more errors it counts as another word
    for (const std::string_view word : words) {
        const size_t difference = std::max(word.size(), written.size()) - std::min(word.size(), written.size());
        if (difference > fewest || word == written) continue;
        const size_t slips = EditDistance(written, word);
        // The limit itself (3 for six letters) is accepted only while nothing is found. Later ties
        // lose, so the earliest word wins.
        if (slips < fewest || (slips == fewest && nearest.empty())) {
            nearest = word;
            fewest = slips;
        }
    }
    return nearest;
}

std::string DidYouMean(std::string_view written, std::span<const std::string_view> words) {
    const std::string_view nearest = NearestWord(written, words);
    return nearest.empty() ? "" : "; did you mean \"" + std::string(nearest) + "\"?";
}

}  // namespace engine
