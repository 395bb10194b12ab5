#pragma once
// Keeps bad words out of the names that all players see, also when they are written with digits, dots or doubled
// letters.

#include <map>
#include <string>
#include <vector>

#include "core/base/singleton.h"

namespace game {

class ProfanityTable final : public MonoSingleton<ProfanityTable> {
public:
    bool IsWordProfane(const std::string& input);

    void Initialise();  // the first check does it, too
    bool IsLoaded = false;
    std::vector<std::string> SourceProfanityList;  // bad words, in lower case
    std::vector<std::string> WhiteList;            // whole names that are fine whatever they contain

    DESCRIBE(ProfanityTable)

private:
    void LoadProfanityTables();
    bool ContainsProfanity(const std::u32string& text) const;
    bool RecursiveCheck(const std::u32string& input) const;

    // The bad words as a tree of letters: a look into a text takes as long for a thousand words as for one.
    struct Letter {
        std::map<char32_t, size_t> next;
        bool ends_word = false;
    };
    std::vector<Letter> words_;
};

}  // namespace game
