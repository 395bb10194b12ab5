/*
 * Collects the texts of the game by topic, checks them and publishes one table for each topic. The
 * constructor chooses the languages and reads the files in "texts"; Add() brings in lines of
 * conversations later, and Publish() writes what has been collected so far, so it has to come
 * last. Both sources pass through Check() and Entry(), which rely on the chosen languages. The ids
 * are shared by all topics, so a text can't have the id of another one elsewhere.
 */
#include "texts.h"

#include <algorithm>
#include <regex>

#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "markup.h"
#include "tutorial/dialogue/statement_action_base.h"
#include "tutorial/dialogue/statement_tags.h"

namespace builder {
namespace {

// A language has three spellings: `code` in the sources, `name` in the client's configuration, and
// `column` in the published tables.
struct Language {
    std::string_view code, name, column;
};
constexpr Language kLanguages[] = {{"en", "English", "ENGLISH"}, {"de", "German", "GERMAN"},
                                   {"es", "Spanish", "SPANISH"}, {"fr", "French", "FRENCH"},
                                   {"it", "Italian", "ITALIAN"}, {"pt", "PortugueseBr", "PORTUGUESE_BR"}};

const Language* FindLanguage(std::string_view code) {
    const auto* found = std::ranges::find(kLanguages, code, &Language::code);
    return found == std::end(kLanguages) ? nullptr : found;
}

// Returns placeholders such as "{0}" and "[player]", sorted. Leaves out those with a bar, such as "[plural|...]", since
// plural forms differ between languages.
std::vector<std::string> Places(const std::string& text) {
    // "[player] has [plural|one gem|{0} gems]" gives "[player]" and "{0}": the bar rules out the
    // outer brackets, but the search goes on inside them. Sorting lets translations change the
    // order. Repeated places stay in the list, so their number must agree, too.
    static const std::regex place(R"(\{[^}]*\}|\[[^\]|]*\])");
    std::vector<std::string> places;
    for (std::sregex_iterator found(text.begin(), text.end(), place), end; found != end; ++found)
        places.push_back(found->str());
    std::ranges::sort(places);
    return places;
}

// Returns whether each bar in a text with brackets has a meaning to the game: in "[plural|one gem|{0} gems]", if these
// are the first brackets, or in a name such as "[team|2]". Players would read anything else as it stands.
bool HasValidBars(const std::string& text) {
    if (text.find_first_of("[]") == text.npos) return true;
    // Each pattern removes what is valid, and a bar that is left over is a fault. The plural must
    // go first: if "[team|2]" were removed from "[team|2] [plural|a|b]" before it, the plural
    // would wrongly seem to be in the first brackets.
    static const std::regex plural(R"(^[^\[|]*\[plural\|[^|\]]*\|[^|\]]*\])"),
        name(R"(\[(mid|midHatched|tid|team)\|[^\]]*\])");
    return !engine::Contains(std::regex_replace(std::regex_replace(text, plural, ""), name, ""), "|");
}

constexpr size_t kRoomForLine = 100;  // characters that fit into the smallest speech bubble, which is used in battles

// Replaces "<g=Hüter|Hüterin>" with the longer of its texts, and removes all other tags of conversations.
std::string WithoutTalkTags(const std::string& text) {
    std::string plain;
    for (const std::string_view piece : game::CutAtTags(text)) {
        // The longer form is kept so that the limit in Texts::Add() holds for either one. Lengths
        // are compared in bytes. A tag without exactly two forms adds nothing.
        if (piece.starts_with("<g=")) {
            const auto forms = game::ActionUtilities::ActionStringToList(piece);
            // Pieces that no list of tags knows stay in the text, so the checks that follow see
            // them.
            if (forms.size() == 2) plain += std::ranges::max(forms, {}, &std::string::size);
        } else if (piece != "</speed>" && !game::FindTag(game::GameTags(), piece) &&
                   !game::FindTag(game::BaseTags(), piece)) {
            plain += piece;
        }
    }
    return plain;
}

}  // namespace

bool Texts::IsLanguage(std::string_view code) {
    return FindLanguage(code);
}

// Keeps a reference to `pictures`, which must outlive this object. Languages have to be chosen
// before the first file is read, since Check() and Entry() use them.
Texts::Texts(Sources& sources, const Json& client_config, const std::unordered_set<std::string>& pictures)
    : pictures_(pictures) {
    for (const Json& language : client_config.value("SupportedLanguages", Json::array())) {
        const auto* found = std::ranges::find(kLanguages, language.value("Language", ""), &Language::name);
        if (found != std::end(kLanguages)) languages_.emplace_back(found->code);
    }
    // The list must not be empty: Check() takes its first language as the model for the others.
    // Names that kLanguages doesn't have were skipped above.
    if (languages_.empty()) languages_ = {"en"};
    for (const std::string& file : sources.Files("texts")) {
        const size_t slash = file.rfind('/') + 1;
        // For "texts/items.json" the name starts at 6 and has 16 - 6 - 5 = 5 characters: "items".
        Json& entries = files_[file.substr(slash, file.size() - slash - 5)] = Json::array();
        // Verbatim, because braces such as "{0}" belong to the text here and must not be replaced
        // as in other sources.
        Read(file, "", sources.Verbatim(file), entries);
    }
}

void Texts::Read(const std::string& file, const std::string& start, const Json& texts, Json& entries) {
    for (const auto& [key, value] : texts.items()) {
        const std::string id = start + key;
        // The test for an empty object has to come before begin() is read below.
        if (!value.is_object() || value.empty()) {
            Report(file, id, "expected { \"en\": ... }");
        } else if (value.begin()->is_object()) {
            // The first member alone decides whether this is a group or a text. Groups can be
            // nested, and each level adds its name and "_" to the ids.
            Read(file, id + "_", value, entries);
        } else {
            if (!ids_.insert(id).second) Report(file, id, "there is another text with this id");
            Check(file, id, value);
            // The number is the position in the topic, from 0.
            entries.push_back(Entry(entries.size(), id, value));
        }
    }
}

void Texts::Add(const std::string& file, const std::string& topic, const std::string& id, const Json& words,
                const std::string& first, const std::string& then) {
    if (!ids_.insert(id).second) Report(file, id, "there is another text with this id");
    // Only the checks use this copy. The published entry keeps the tags in its words, as the game
    // needs them.
    Json plain = words;  // as the player reads them
    for (Json& text : plain)
        if (text.is_string()) text = WithoutTalkTags(text.get<std::string>());
    Check(file, id, plain);
    // Counts characters, not bytes, so "ü" is one. Exactly 100 are accepted, 101 are not.
    for (const auto& [code, text] : plain.items())
        if (text.is_string() && engine::ToCharacters(text.get<std::string>()).size() > kRoomForLine)
            Report(file, id + "." + code,
                   "a line of a talk can have up to " + engine::ToText(kRoomForLine) + " characters: split it in two");
    // The topic may already have texts from a file. Numbers then continue: after 12 entries, the
    // next one gets 12, so they stay unique within the topic.
    Json& entries = files_[topic];
    if (entries.is_null()) entries = Json::array();
    entries.push_back(Entry(entries.size(), id, words, first, then));
}

// Knows only the texts read or added so far, so lines of conversations count once Add() has run.
std::string Texts::FaultOnScreen(const std::string& id) const {
    if (!ids_.contains(id)) return "there is no text \"" + id + "\"" + engine::DidYouMean(id, ids_);
    return with_values_.contains(id) ? "the text \"" + id + "\" has places for values, which nothing fills in here"
                                     : "";
}

// Returns a text in the languages that players can choose. Others are left out: the game uses the device's language as
// soon as one text has it, so all texts that aren't translated yet would be empty.
Json Texts::Entry(size_t number, const std::string& id, const Json& words, const std::string& first,
                  const std::string& then) const {
    Json entry = {{"PID", number}, {"ID", id}};
    // Skips a language that is missing or isn't a text, which Check() reports. The column is
    // always found, since languages_ holds only codes from kLanguages.
    for (const std::string& code : languages_)
        if (const auto text = words.find(code); text != words.end() && text->is_string())
            entry[std::string(FindLanguage(code)->column)] = first + text->get<std::string>() + then;
    return entry;
}

void Texts::Check(const std::string& file, const std::string& id, const Json& languages) {
    for (const auto& [code, text] : languages.items()) {
        if (!FindLanguage(code)) Report(file, id, "there is no language \"" + code + "\"");
        // Returns, since reading the value as a text would throw here and in the loops below.
        if (!text.is_string()) return Report(file, id + "." + code, "expected a text, found " + text.dump());
        if (text == "") Report(file, id + "." + code, "the text is empty");
        const std::string fault = FaultInMarkup(text.get<std::string>(), pictures_);
        if (!fault.empty()) Report(file, id + "." + code, fault);
        if (!HasValidBars(text.get<std::string>()))
            Report(file, id + "." + code,
                   "expected singular and plural as in \"[plural|one gem|{0} gems]\", once and in the first brackets");
    }
    // Has to return before the first language is looked up below: operator[] of a constant Json
    // must not be given a missing key.
    for (const std::string& code : languages_)
        if (!languages.contains(code)) return Report(file, id, "the text is missing in \"" + code + "\"");
    const std::vector<std::string> places = Places(languages[languages_[0]].get<std::string>());
    // Only braces count as places for values. A text with just "[player]" can still be shown by a
    // TextLocaliser.
    if (engine::Contains(languages[languages_[0]].get<std::string>(), "{")) with_values_.insert(id);
    // Compares all written languages with the first chosen one, including those that players can't
    // choose yet.
    for (const auto& [code, text] : languages.items())
        if (Places(text.get<std::string>()) != places)
            Report(file, id + "." + code, "the places for values differ from those in \"" + languages_[0] + "\"");
}

void Texts::Publish(Publication& publication) const {
    Json manifest = Json::array();
    for (const auto& [topic, entries] : files_) {
        const Json table = {{"DataList", entries}};
        // These texts are published under "package/" and left out of the manifest.
        if (topic == "start") {
            publication.AddPlain("package/client/localisation_data/loc_Initial.json", table);
            continue;
        }
        const std::string path = "client/localisation_data/loc_" + topic + ".json";
        // "chapter_3" becomes "Chapter3", the same group that conversations in chapter_3.json get.
        const bool of_chapter = topic.starts_with("chapter_");
        Json ids = Json::array();
        for (const Json& entry : entries) ids.push_back(entry["PID"]);
        manifest.push_back(
            {{"Filename", path}, {"Group", of_chapter ? "Chapter" + topic.substr(8) : "Persistent"}, {"PIDs", ids}});
        publication.AddText(path, table);
    }
    publication.AddText("client/localisation_data/localisation_data.manifest", {{"DataList", manifest}});
}

}  // namespace builder
