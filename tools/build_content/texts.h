#pragma once
// Everything that players read. The sources have one line for a text in all its languages:
//
//   "LOC_APP_TITLE": { "en": "Duskmere", "de": "Duskmere" }
//
// and may group them: "mint_tea" holding "name" and "info" makes "mint_tea_name" and "mint_tea_info".

#include <string>
#include <string_view>
#include <unordered_set>

#include "publication.h"
#include "sources.h"

namespace builder {

class Texts {
public:
    static bool IsLanguage(std::string_view code);  // "en"

    // Reads texts/*.json. Each must have every language that the game offers, with the same places for values, and
    // mark-up that the game understands.
    Texts(Sources& sources, const Json& client_config, const std::unordered_set<std::string>& pictures);

    // One more, from another file. Before and after its words come tags of a talk, the same in every language.
    void Add(const std::string& file, const std::string& topic, const std::string& id, const Json& words,
             const std::string& first, const std::string& then);

    const std::unordered_set<std::string>& Ids() const { return ids_; }
    // What speaks against this text where it is shown as it stands, by a TextLocaliser. Empty: nothing.
    std::string FaultOnScreen(const std::string& id) const;

    // start.json comes with the game. chapter_N.json is loaded with that chapter, all others from the start.
    void Publish(Publication& publication) const;

private:
    void Read(const std::string& file, const std::string& start, const Json& texts, Json& entries);
    void Check(const std::string& file, const std::string& id, const Json& languages);
    Json Entry(size_t number, const std::string& id, const Json& words, const std::string& first = "",
               const std::string& then = "") const;

    const std::unordered_set<std::string>& pictures_;
    std::vector<std::string> languages_;                 // that players can choose: "en", "de"
    std::unordered_set<std::string> ids_, with_values_;  // the latter have places for some, as "{0}"
    engine::OrderedMap<std::string, Json> files_;        // by topic
};

}  // namespace builder
