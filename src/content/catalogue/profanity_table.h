#pragma once
// Keeps bad words out of the names that all players see, even if they are written with digits, dots or doubled letters.

#include <map>
#include <string>
#include <vector>

#include "core/base/singleton.h"

namespace game {

class ProfanityTable final : public MonoSingleton<ProfanityTable> {
public:
    bool IsWordProfane(const std::string& input);

    void Initialise();  // optional: the first check calls it, too
    bool IsLoaded = false;
    std::vector<std::string> SourceProfanityList;  // bad words, in lower case
    std::vector<std::string> WhiteList;            // whole names that are allowed whatever they contain

    DESCRIBE(ProfanityTable)

private:
    void LoadProfanityTables();
    bool ContainsProfanity(const std::u32string& text) const;
    bool RecursiveCheck(const std::u32string& input) const;

    // The bad words as a tree of letters, so the time for a check doesn't depend on the number of words.
    struct Letter {
        std::map<char32_t, size_t> next;
        bool ends_word = false;
    };
    std::vector<Letter> words_;
};

}  // namespace game
