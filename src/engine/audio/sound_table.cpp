/*
 * Keeps every loaded sound as a merged JSON description and turns it into a playable clip when it
 * is first asked for. LoadSounds fills the entries and rules; the tables are read in the order in
 * which the folder lists them, and "like" only finds entries that are stored by then. A lookup
 * tries the entries first, then the rules, and stores what a rule yields as a new entry. MakeClip
 * checks the score of an entry and wraps its rendering in a function for the clip to call later.
 * The result stays in the entry, even if it is null.
 */
#include "engine/audio/sound_table.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <utility>

#include "engine/audio/audio.h"
#include "engine/audio/render.h"
#include "engine/audio/sound_cache.h"
#include "engine/audio/sound_clip.h"
#include "engine/base/disk_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

constexpr std::string_view kFolder = "sounds/", kInstruments = "sounds/instruments.json",
                           kGroups = "sounds/groups.json";

// The description is complete after loading: defaults or the sound named by "like" are already
// merged with the entry's own changes. If that other sound is replaced later, this one keeps what
// it copied.
struct Entry {
    Json description;
    std::string like;                             // the sound to which it applies changes
    std::vector<std::string> problems;            // found while loading the table
    std::shared_ptr<SoundClip> clip;              // created on the first request; a recording is read with the table
    bool is_made = false;                         // also true after a failure, so that it is logged only once
    std::shared_ptr<std::set<std::string>> told;  // problems already logged for other sounds of the same rule
};

// A rule like "cry_{size}_{mood}", which defines sounds by the words in their names.
struct Rule {
    std::vector<std::string> name;  // "cry", "{size}", "{mood}"
    Entry usual;

    // "{size}" gives "size". A fixed word like "cry" gives "", which the callers take to mean that
    // the word must stand in the name as it is.
    static std::string PartOf(const std::string& word) {
        return word.starts_with('{') && word.ends_with('}') ? word.substr(1, word.size() - 2) : "";
    }
};

// Replaced as a whole by LoadInstruments, never changed in place, because clips made earlier still
// hold the old object for their rendering.
std::shared_ptr<const Instruments> instruments = std::make_shared<Instruments>();
uint64_t instruments_hash = 0;
OrderedMap<std::string, Entry> entries;
std::vector<Rule> rules;

// Returns the rule's description of the sound with that name, or null if the name doesn't match the rule.
Json Apply(const Rule& rule, std::string_view name) {
    // The number of words must agree, so "cry_very_small_glad" has four and can't match
    // "cry_{size}_{mood}".
    const std::vector<std::string> words = Split(name, '_');
    if (words.size() != rule.name.size()) return nullptr;
    Json description = rule.usual.description;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string part = Rule::PartOf(rule.name[i]);
        if (part.empty() && rule.name[i] != words[i]) return nullptr;
        if (part.empty()) continue;
        // Read from the rule, not from the copy, which loses its lists one by one and is changed
        // along the way.
        const Json& choices = rule.usual.description[part];
        const auto choice = choices.find(words[i]);
        if (choice == choices.end()) return nullptr;
        description.erase(part);
        // The words apply their changes from left to right. A word whose value is null is allowed,
        // but changes nothing.
        if (!choice->is_null()) ChangeScore(description, *choice);
    }
    return description;
}

std::shared_ptr<SoundClip> MakeClip(const std::string& name, const Entry& entry) {
    // If loading found problems, the description isn't read at all; the score only carries those
    // problems on.
    const Score score =
        entry.problems.empty() ? ReadScore(entry.description, "Sound " + name) : Score{.problems = entry.problems};
    std::vector<std::string> problems = ScoreProblems(score, *instruments);
    // A sound usually inherits the faults of the one it is like, so a single message pointing
    // there replaces them. A sound may be like an earlier one of its own name, which it has
    // replaced; then its own problems are kept.
    if (!problems.empty() && !entry.like.empty() && entry.like != name && !FindSound(entry.like))
        problems = {"is like " + entry.like + ", which can't be played"};
    // Sounds of one rule share "told", so a problem is logged for the first of them only. Entries
    // without it log everything.
    for (const std::string& problem : problems)
        if (!entry.told || entry.told->insert(problem).second) LogError("Sound " + name + ": " + problem);
    if (!problems.empty()) return nullptr;
    // A loop without a twin starts a family under its own name, which its twins can refer to.
    // Other sounds without a twin get "".
    const std::string family = score.twin.empty() && score.loop ? name : score.twin;
    // The function may run long after this call, so it owns copies of all it needs. The
    // instruments have to be named in the capture: [=] doesn't copy variables of a namespace, and
    // a later load would then change what is rendered under the old hash.
    return std::make_shared<SoundClip>(
        name, ScoreLength(score, *instruments),
        [=, content_hash = HashOf(entry.description.dump(), instruments_hash), instruments = instruments] {
            return SoundCache::Get(name, content_hash, [&] { return Render(score, *instruments); });
        },
        family);
}

// Reads a recording at once, because its folder may not exist later.
std::shared_ptr<SoundClip> ReadRecording(const Folder& folder, const std::string& name, const std::string& path) {
    const FileContent file = folder.Read(path);
    // WavClip logs its own error, so only a failed read needs a message here.
    if (file) return WavClip(name, file.bytes);
    LogError("Sound " + name + ": " + file.text);
    return nullptr;
}

// Returns a name that occurs twice in one object, or "". The second one would change the first unnoticed.
std::string NameGivenTwice(const Json& written) {
    // One set for each object, so the same name may occur again at another depth or in a
    // neighbouring object. For arrays, items() gives the indices, which never repeat, so they are
    // only searched further.
    std::set<std::string> names;
    if (!written.is_structured()) return "";
    for (const auto& [name, value] : written.items()) {
        if (!names.insert(name).second) return name;
        if (const std::string twice = NameGivenTwice(value); !twice.empty()) return twice;
    }
    return "";
}

// Returns false for a rule that doesn't define any sound.
bool AddEntry(const Folder& folder, const std::string& name, const Json& own, const Json& usual) {
    // Starts with the defaults of the table. "like" replaces them altogether, since the other
    // sound has brought its own.
    Entry entry{.description = usual};
    if (const auto like = own.find("like"); like != own.end()) {
        entry.like = like->is_string() ? like->get<std::string>() : like->dump();
        const Entry* earlier = entries.Find(entry.like);
        entry.description = earlier ? earlier->description : Json::object();
        // Emptying entry.like keeps MakeClip from replacing this problem with one about the other
        // sound.
        if (!earlier)
            entry.problems.push_back("is like \"" + std::exchange(entry.like, "") +
                                     "\", which isn't defined before it");
    }
    if (const std::string twice = NameGivenTwice(own); !twice.empty())
        entry.problems.push_back("has \"" + twice + "\" twice");
    // Needs the description as it was before the changes, so it comes before ChangeScore. It is
    // skipped after other problems, as the description may then be just an empty object.
    if (entry.problems.empty()) entry.problems = FindUselessRemovals(own, entry.description);
    ChangeScore(entry.description, own);
    entry.description.erase("like");
    if (name.find('{') != name.npos) {
        for (const std::string& word : Split(name, '_')) {
            const std::string part = Rule::PartOf(word);
            const Json choices = entry.description.value(part, Json());
            // The list may also come from the defaults, as they are merged by now. It must not be
            // empty, because AddNames divides by its size.
            if (part.empty() || (choices.is_object() && !choices.empty())) continue;
            LogError("Sound " + name + ": has no list of the words that can replace {" + part + "}");
            return false;
        }
        entry.told = std::make_shared<std::set<std::string>>();
        rules.insert(rules.begin(), {Split(name, '_'), std::move(entry)});  // the newest has priority
        return true;
    }
    // "file" can be inherited through "like" too. is_made is set even if reading fails, so
    // FindSound never tries to make a score from this entry.
    if (const auto file = entry.description.find("file"); file != entry.description.end()) {
        entry.clip = ReadRecording(folder, name, file->is_string() ? file->get<std::string>() : "");
        entry.is_made = true;
    }
    entries[name] = std::move(entry);
    return true;
}

using Places = std::map<std::string, std::string>;  // the table that defines each sound, by the sound's name

bool LoadTable(const Folder& folder, const std::string& path, Places& places) {
    const std::unique_ptr<Json> table = ParseAsset(folder.Read(path).bytes, path);
    if (!table) return false;
    // All entries are checked before the first is added, so a table with a wrong one adds nothing.
    for (const auto& [name, own] : table->items())
        if (!table->is_object() || !own.is_object()) return LogError(path + ": expected an object for " + name), false;
    // Looked up before the loop, so the defaults apply wherever "*" stands in the table.
    const Json usual = table->value("*", Json::object());
    bool good = true;
    for (const auto& [name, own] : table->items()) {
        if (name == "*") continue;
        const auto [known, is_new] = places.try_emplace(name, path);
        // The first definition stays when a name comes again during the same LoadSounds. Loading
        // goes on after an error, so that one run reports them all.
        good &= is_new && AddEntry(folder, name, own, usual);
        if (!is_new) LogError("Sound " + name + ": is in " + known->second + " already, and again in " + path);
    }
    return good;
}

bool LoadInstruments(const Folder& folder) {
    const FileContent file = folder.Read(kInstruments);
    if (!file) return true;  // keeps the instruments that were loaded before
    std::shared_ptr<Instruments> loaded = FromAsset<Instruments>(file.bytes, kInstruments);
    if (!loaded) return false;
    // Instruments from earlier folders are carried over, so that the sounds loaded with them can
    // still be played.
    for (const auto& [name, instrument] : *instruments) loaded->TryAdd(name, instrument);
    instruments = std::move(loaded);
    // Continues from the previous hash, because the result depends on the earlier files as well.
    instruments_hash = HashOf(file.bytes, instruments_hash);
    return true;
}

Entry* FindEntry(const std::string& name) {
    Entry* entry = entries.Find(name);
    for (size_t i = 0; !entry && i < rules.size(); ++i) {
        Json description = Apply(rules[i], name);
        if (description.is_null()) continue;
        // The copy also takes over the rule's problems, its "like" and the shared "told". Once
        // stored, the entry is found directly and the rule isn't applied again.
        entry = &(entries[name] = rules[i].usual);
        entry->description = std::move(description);
    }
    return entry;
}

// Adds names of sounds that the rule defines: just enough for each of its words to occur.
void AddNames(const Rule& rule, std::vector<std::string>& names) {
    // The longest list decides the number of names, and shorter ones start over. Lists of 2 and 3
    // words give three names, the third with the first word of the shorter list.
    size_t count = 1;
    for (const std::string& word : rule.name)
        if (const std::string part = Rule::PartOf(word); !part.empty())
            count = std::max(count, rule.usual.description[part].size());
    for (size_t i = 0; i < count; ++i) {
        std::vector<std::string> words = rule.name;
        for (std::string& word : words) {
            const std::string part = Rule::PartOf(word);
            if (part.empty()) continue;
            const Json& choices = rule.usual.description[part];
            word = std::next(choices.begin(), long(i % choices.size())).key();
        }
        names.push_back(Join(words, "_"));
    }
}

}  // namespace

bool LoadSounds(const Folder& folder) {
    bool good = LoadInstruments(folder);
    if (const FileContent groups = folder.Read(kGroups)) good &= Audio::LoadGroups(groups.bytes, kGroups);
    Places places;
    for (const std::string& path : folder.List(kFolder))
        if (path.ends_with(".json") && path != kInstruments && path != kGroups) good &= LoadTable(folder, path, places);
    return good;
}

std::shared_ptr<SoundClip> FindSound(std::string_view name) {
    const std::string key(name);
    Entry* entry = FindEntry(key);
    if (!entry) return nullptr;
    // is_made is set before MakeClip runs, because MakeClip can call FindSound for the sound in
    // "like". After several loads two sounds can be like each other; the second visit then returns
    // null instead of going round forever.
    if (!std::exchange(entry->is_made, true)) entry->clip = MakeClip(key, *entry);
    return entry->clip;
}

bool HasSound(std::string_view name) {
    return FindEntry(std::string(name));
}

std::optional<WrittenSound> FindWrittenSound(std::string_view name) {
    // FindSound has already stored the entry if a rule defines it, so a plain search is enough
    // here.
    const Entry* entry = FindSound(name) ? entries.Find(std::string(name)) : nullptr;
    if (!entry || entry->description.contains("file")) return {};
    return WrittenSound{ReadScore(entry->description, "Sound " + std::string(name)), instruments};
}

std::vector<std::string> SoundNames() {
    std::vector<std::string> names;
    for (const auto& [name, entry] : entries) names.push_back(name);
    for (const Rule& rule : rules) AddNames(rule, names);
    std::ranges::sort(names);
    // Sounds of a rule that were already requested are entries too, so they can appear twice. Only
    // neighbours are compared, hence the sorting.
    names.erase(std::ranges::unique(names).begin(), names.end());
    return names;
}

}  // namespace engine
