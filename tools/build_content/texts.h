#pragma once
// Publishes the texts of the game. The sources have one line for a text in all its languages:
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

    // Reads texts/*.json. Each text needs every language that the game offers, with the same placeholders, and mark-up
    // that the game understands.
    Texts(Sources& sources, const Json& client_config, const std::unordered_set<std::string>& pictures);

    // Adds a text from another file. `first` and `then` are the tags of a conversation before and after its words, the
    // same in every language.
    void Add(const std::string& file, const std::string& topic, const std::string& id, const Json& words,
             const std::string& first, const std::string& then);

    const std::unordered_set<std::string>& Ids() const { return ids_; }
    // Returns why a TextLocaliser, which fills in no values, can't show this text; empty if it can.
    std::string FaultOnScreen(const std::string& id) const;

    // The texts of start.json come with the game. Those of chapter_N.json are loaded with that chapter (see talks.h),
    // all others when the game starts.
    void Publish(Publication& publication) const;

private:
    void Read(const std::string& file, const std::string& start, const Json& texts, Json& entries);
    void Check(const std::string& file, const std::string& id, const Json& languages);
    Json Entry(size_t number, const std::string& id, const Json& words, const std::string& first = "",
               const std::string& then = "") const;

    const std::unordered_set<std::string>& pictures_;
    std::vector<std::string> languages_;                 // that players can choose: "en", "de"
    std::unordered_set<std::string> ids_, with_values_;  // those in with_values_ have placeholders such as "{0}"
    engine::OrderedMap<std::string, Json> files_;        // by topic
};

}  // namespace builder
