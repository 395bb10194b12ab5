/*
 * Decides whether a name contains a bad word. The content tables are loaded once, and the bad
 * words are built into a tree of letters. IsWordProfane() then lowers the name, lets whitelisted
 * names pass, strips separators and hands the rest to RecursiveCheck(), which tries the spellings
 * that look-alikes can stand for and walks them through the tree. The tree must be built before a
 * search, because the search starts at its root without testing that there is one.
 */
#include "content/catalogue/profanity_table.h"

#include <algorithm>
#include <unordered_set>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/words.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"

namespace game {

SYSTEM(ProfanityTable)

namespace {

// Characters that are written in place of letters.
struct Replacement {
    std::u32string_view look_alike;
    std::vector<std::u32string_view> stands_for;
};
// Entries may overlap: "13" becomes "b" by its own entry, but also "ie" or "le" by those of "1"
// and "3". No entry may lead back to its own look-alike in a longer text, or RecursiveCheck()
// would never run out of new spellings.
const std::vector<Replacement> ReplacementTable = {
    {U"1", {U"i", U"l"}}, {U"12", {U"r"}},        {U"13", {U"b"}},      {U"18", {U"b"}},      {U"2", {U"z"}},
    {U"3", {U"e"}},       {U"4", {U"a", U"h"}},   {U"44", {U"m"}},      {U"5", {U"s"}},       {U"6", {U"g", U"b"}},
    {U"7", {U"j", U"t"}}, {U"8", {U"b", U"ate"}}, {U"9", {U"i", U"q"}}, {U"0", {U"o", U"q"}}, {U"vv", {U"w"}},
    {U"ph", {U"f"}},      {U"qw", {U"qu"}},       {U"kw", {U"qu"}},     {U"k", {U"c"}}};

// Shortens runs of one letter: "heeello" becomes "heello" with `most` 2.
std::u32string Collapse(const std::u32string& text, size_t most) {
    std::u32string collapsed;
    size_t run = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        run = i > 0 && text[i] == text[i - 1] ? run + 1 : 1;
        if (run <= most) collapsed += text[i];
    }
    return collapsed;
}

template <class T>
void AddWords(std::vector<std::string>& list) {
    for (const auto& [pid, record] : ContentLayer::GetTableContents<T>())
        if (!record->Word.empty()) list.push_back(record->Word);
}

}  // namespace

void ProfanityTable::Initialise() {
    // Loading appends to the public lists, so a second run would enter all words twice.
    if (!IsLoaded) LoadProfanityTables();
    IsLoaded = true;
}

void ProfanityTable::LoadProfanityTables() {
    AddWords<ContentProfanityData>(SourceProfanityList);
    AddWords<ContentAdditionalProfanityData>(SourceProfanityList);
    AddWords<ContentWhitelistProfanityData>(WhiteList);

    // Index 0 is the root. It exists even if there are no bad words.
    words_.assign(1, {});
    for (const std::string& word : SourceProfanityList) {
        size_t place = 0;
        for (const char32_t letter : engine::ToCharacters(word)) {
            // A new letter gets the index that emplace_back() is about to fill. The index is read
            // from `next` before that call, which may move the vector's elements. Words share
            // their beginnings: "ab" and "ac" use the same entry for "a", then one each for "b"
            // and "c".
            const auto [next, added] = words_[place].next.try_emplace(letter, words_.size());
            place = next->second;
            if (added) words_.emplace_back();
        }
        words_[place].ends_word = true;
    }
}

bool ProfanityTable::ContainsProfanity(const std::u32string& text) const {
    for (size_t start = 0; start < text.size(); ++start) {
        size_t place = 0;
        for (size_t i = start; i < text.size(); ++i) {
            const auto next = words_[place].next.find(text[i]);
            if (next == words_[place].next.end()) break;
            place = next->second;
            // The shortest bad word is enough, so longer ones with the same beginning needn't be
            // followed.
            if (words_[place].ends_word) return true;
        }
    }
    return false;
}

// Checks the spellings that the text can stand for. Most of them can be reached in many ways, but each is checked only
// once. Otherwise a name of twelve digits would take forever.
bool ProfanityTable::RecursiveCheck(const std::u32string& input) const {
    std::unordered_set<std::u32string> seen = {input};
    std::vector<std::u32string> open = {input};
    while (!open.empty()) {
        const std::u32string text = std::move(open.back());
        open.pop_back();
        if (ContainsProfanity(text)) return true;
        const bool has_doubles = std::ranges::adjacent_find(text) != text.end();
        // With 1, "heeello" is checked as "helo", with 2 as "heello", so bad words with and
        // without double letters are found. The shortened texts aren't searched for look-alikes,
        // as "44" would lose its meaning.
        if (has_doubles && (ContainsProfanity(Collapse(text, 1)) || ContainsProfanity(Collapse(text, 2)))) return true;
        for (const auto& [look_alike, stands_for] : ReplacementTable) {
            // Replaces just the first occurrence. Later ones follow when the variant is taken from
            // `open`: "11" gives "i1", which then gives "ii" and "il".
            const size_t place = text.find(look_alike);
            if (place == text.npos) continue;
            for (const std::u32string_view letters : stands_for) {
                std::u32string variant = text;
                variant.replace(place, look_alike.size(), letters);
                if (seen.insert(variant).second) open.push_back(std::move(variant));
            }
        }
    }
    return false;
}

bool ProfanityTable::IsWordProfane(const std::string& input) {
    Initialise();
    std::string text = engine::ToLower(input);
    // Compared before the separators are removed, so an entry must be in lower case and keep its
    // spaces and dots.
    if (engine::Contains(WhiteList, text)) return false;
    std::erase_if(text, [](char c) { return std::string_view(" ,.'-").find(c) != std::string_view::npos; });
    if (text.empty()) return false;
    // A listed word that itself contains a separator can't be found in the stripped text, so the
    // unchanged input is compared with the list, too.
    return RecursiveCheck(engine::ToCharacters(text)) || engine::Contains(SourceProfanityList, input);
}

}  // namespace game
