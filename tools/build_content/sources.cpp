/*
 * Reads the JSON files of the content and hands out their rows ready for use. The constructor
 * works in stages: it reads and checks the files, expands the named tables with defaults and
 * {braces}, numbers their rows, and only then replaces each @name by a number, since it can refer
 * to a later table. Other files are expanded when Rows() or Tables() asks for them. Find() notes
 * each file that is asked for, which ReportUnused() and ReportMissing() rely on. Faults go through
 * Report(), whose counter shows whether a step has failed.
 */
#include "sources.h"

#include <algorithm>
#include <cctype>
#include <ranges>

#include "content/types/object_type.h"
#include "engine/base/cipher.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/spelling.h"
#include "engine/data/formats.h"

namespace builder {
namespace {

// Isn't reset, so code that wants to know whether its own step failed compares the count before
// and after.
int reports = 0;

// Lives as long as the program, so references to defaults can point to it.
const Json kNoDefaults = Json::object();

bool IsNameCharacter(char c) {
    // isalnum() is undefined for negative values, which a plain char can have outside ASCII.
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

std::string TextOf(const Json& value) {
    // dump() would put quotes around a string.
    return value.is_string() ? value.get<std::string>() : value.dump();
}

// Returns a signed number, which IsFilledIn() recognises: numbers from the source are unsigned unless negative.
Json FilledIn(int64_t number) {
    return number;
}

// Replaces {braces} in every text below `value`. If a text is only "{Member}", it becomes the member's value, which can
// also be a number or a list.
void FillIn(Json& value, const std::function<const Json*(const std::string&)>& find) {
    if (value.is_structured()) {
        for (Json& item : value) FillIn(item, find);
        return;
    }
    if (!value.is_string()) return;
    std::string text = value.get<std::string>();
    size_t from = 0;
    while ((from = text.find('{', from)) != std::string::npos) {
        const size_t end = text.find('}', from);
        if (end == std::string::npos) break;
        const Json* found = find(text.substr(from + 1, end - from - 1));
        // `find` has reported the name. The text stays as written, even where earlier braces had
        // been replaced.
        if (!found) return;
        // The text is a single {name}, so the value keeps its type: "{Power}" becomes the number
        // 12, not the text "12".
        if (from == 0 && end + 1 == text.size()) {
            // The signed number marks the value as filled in, so CheckKinds() accepts it where the
            // class has a text.
            value = found->is_number_unsigned() ? FilledIn(found->get<int64_t>()) : Json(*found);
            return;
        }
        const std::string filled = TextOf(*found);
        text.replace(from, end + 1 - from, filled);
        // Goes on after the inserted text, so braces in it aren't filled in and can't cause an
        // endless loop. For a first row "newt", "sfx_{name}_{row}" becomes "sfx_newt_{row}"; the
        // search resumes at 8 and ends with "sfx_newt_1".
        from += filled.size();
    }
    value = text;
}

// Reports members that are written twice, as the game would ignore one of them; null, because code that checks for a
// member would take it for a value; and defaults that aren't written like a row.
void CheckWriting(const Json& value, const std::string& file, const std::string& place) {
    if (value.is_null()) return Report(file, place, "leave this out instead of writing null");
    if (!value.is_structured()) return;
    std::unordered_set<std::string_view> names;
    for (const auto& [key, member] : value.items()) {
        const std::string here = place.empty() ? key : place + "." + key;
        // The keys of a list are its positions, which can't repeat, so only objects are tested.
        if (value.is_object() && !names.insert(key).second) Report(file, here, "this is written twice");
        if (key == "*" && !member.is_object())
            Report(file, here, "the defaults of all rows must be an object, like a row");
        CheckWriting(member, file, here);
    }
}

// An unknown word gives an empty text, by which InPlainWords() sees that it can't translate a
// message.
std::string_view NameOfKind(std::string_view kind) {
    static const std::unordered_map<std::string_view, std::string_view> kNames = {
        {"string", "a text"}, {"number", "a number"},  {"boolean", "true or false"},
        {"array", "a list"},  {"object", "an object"}, {"null", "nothing"}};
    const auto name = kNames.find(kind);
    return name == kNames.end() ? "" : name->second;
}

// Turns "[json.exception.type_error.302] type must be string, but is number" and "... cannot use value() with array"
// into words for the people who write the content.
std::string InPlainWords(std::string_view problem) {
    constexpr std::string_view kTypeProblem = "type must be ";
    // In the first example this leaves "type must be string, but is number". The last word is what
    // was found, the one before the comma what was wanted, so the result is "expected a text,
    // found a number".
    if (const size_t id = problem.find("] "); id != problem.npos) problem.remove_prefix(id + 2);
    const std::string_view found = NameOfKind(problem.substr(problem.rfind(' ') + 1));
    if (found.empty()) return std::string(problem);
    // The other message comes from value(), which works only on objects.
    const std::string_view wanted = problem.starts_with(kTypeProblem)
                                        ? problem.substr(kTypeProblem.size(), problem.find(',') - kTypeProblem.size())
                                        : "object";
    return "expected " + std::string(NameOfKind(wanted)) + ", found " + std::string(found);
}

}  // namespace

// The library counts unsigned numbers as integers too, hence both tests. A 5 from a source is
// unsigned and gives false, a 5 from FilledIn() gives true, and -5 gives false wherever it comes
// from.
bool IsFilledIn(const Json& value) {
    return value.is_number_integer() && !value.is_number_unsigned() && value >= 0;
}

void Report(std::string_view file, std::string_view place, std::string_view problem) {
    ++reports;
    std::string line(file);
    if (!place.empty()) line.append(": ").append(place);
    engine::Log(engine::LogLevel::Error, "Content", line.append(": ").append(problem));
}

int ReportCount() {
    return reports;
}
// Takes in faults counted elsewhere, as by the reader in WriteAs(), so that ForRows() notices them
// too.
void CountReports(int more) {
    reports += more;
}

// Only exceptions of the JSON library become reports; others reach the caller. The rest of the
// failed step is skipped.
void Try(std::string_view file, std::string_view place, const std::function<void()>& step) {
    try {
        step();
    } catch (const Json::exception& error) {
        Report(file, place, InPlainWords(error.what()));
    }
}

void ForRows(const Table& table, const std::function<void(const Row& row)>& step) {
    int faulty = 0;
    for (const Row& row : table.rows) {
        const int reports_before = ReportCount();
        Try(table.file, table.PlaceOf(row), [&] { step(row); });
        // A row counts once, however many reports it caused, and the third faulty row ends the
        // loop. A mistake in defaults that all rows share thus doesn't flood the log.
        if (ReportCount() != reports_before && ++faulty == 3) return;
    }
}

Sources::Sources(const engine::Folder& folder, const std::vector<Named>& named) {
    const int reports_before = ReportCount();
    for (const std::string& file : folder.List()) {
        if (!file.ends_with(".json") || file.starts_with("bundles/")) continue;
        const engine::FileContent content = folder.Read(file);
        const bool is_empty = content && content.bytes.empty();
        // An empty file is kept from the parser, as it gets a report of its own.
        const auto json = content && !is_empty ? engine::ParseAsset(content.bytes, file) : nullptr;
        if (json) {
            CheckWriting(*json, file, "");
            files_[file] = std::move(*json);
        } else {
            Report(file, "",
                   is_empty ? "this file is empty. A file without any content has at least {}"
                   : content
                       ? "this isn't valid JSON. Just before the place named above, a comma, a quote or a bracket is "
                         "missing, or there is one too many"
                       : content.text);
        }
    }
    // After a fault in any file, no table is expanded.
    if (ReportCount() != reports_before) return;
    for (const auto& [file, family] : named) {
        const Json* rows = Find(file);
        if (!rows) continue;
        if (!rows->is_object()) {
            Report(file, "", "a table must be an object that has each row under its name");
            continue;
        }
        Table table = Expand(file, "", *rows, rows->contains("*") ? (*rows)["*"] : kNoDefaults);
        GiveNumbers(table, family);
        tables_[file] = std::move(table);
    }
    // Otherwise references to rows that are missing now would be reported, too.
    if (ReportCount() != reports_before) return;
    for (const auto& [file, family] : named)
        if (const auto table = tables_.find(file); table != tables_.end())
            for (Row& row : table->second.rows) Resolve(row.value, file, row.name);
}

// Even a file that doesn't exist is noted as used; this is how ReportMissing() learns of it.
const Json* Sources::Find(const std::string& file) {
    used_.insert(file);
    return files_.Find(file);
}

// `table_name` is empty if the file itself is the table, and otherwise names one of several tables
// in it.
Table Sources::Expand(const std::string& file, const std::string& table_name, const Json& rows, const Json& defaults) {
    Table table{file, table_name.empty() ? file : table_name, {}};
    const std::string start = table_name.empty() ? "" : table_name + ".";
    int number = 0;
    for (const auto& [name, members] : rows.items()) {
        if (name == "*") continue;
        if (!members.is_object()) {
            // In a file with several tables, such a value belongs to the table as a whole and is
            // kept without a report.
            if (table_name.empty()) Report(file, name, "a row must be an object");
            table.members[name] = members;
            continue;
        }
        Json row = defaults;
        // A member replaces its default entirely: {"x": 3} over {"x": 1, "y": 2} leaves no y.
        for (const auto& [key, value] : members.items()) row[key] = value;
        // The list is evaluated from left to right, so the first row has 1 as row and 0 as row0.
        const Json known = {{"name", name}, {"row", ++number}, {"row0", number - 1}};
        // Lookups read this copy, so the order of members doesn't matter and the pointers stay
        // valid while `row` changes. A value taken from here isn't filled in further.
        const Json before = row;
        for (const auto& [key, value] : before.items()) {
            FillIn(row[key], [&](const std::string& wanted) -> const Json* {
                if (known.contains(wanted)) return &known[wanted];
                if (before.contains(wanted)) return &before[wanted];
                Report(file, start + name + "." + key, "the row has no \"" + wanted + "\" to fill in");
                return nullptr;
            });
        }
        // Members with # only supply values, as "#Base" does for "{#Base}", so they go once
        // everything is filled in. Looping over the copy allows erasing from the row.
        for (const auto& [key, value] : before.items())
            if (key.starts_with('#')) row.erase(key);
        table.rows.push_back({name, std::move(row)});
    }
    return table;
}

void Sources::GiveNumbers(Table& table, const std::string& family) {
    for (Row& row : table.rows) {
        // A written PID is kept. Otherwise the number comes from the name alone, so it survives
        // moving the row, but not renaming it.
        if (!row.value.contains("PID")) {
            // In all families but "content", the game reads PIDs as signed numbers.
            const uint32_t hash = engine::Fnv1a32(row.name);
            // Clearing the highest bit makes the number fit a signed one: 0x80000005 becomes 5.
            Json numbered = {{"PID", family == "content" ? hash : hash & 0x7FFFFFFF}};
            numbered.update(row.value);
            row.value = std::move(numbered);
        }
        const Json& id = row.value["PID"];
        // The type is tested first, as get() would throw for a text.
        if (!id.is_number_integer() || id.get<int64_t>() < 0 || id.get<int64_t>() > 0xFFFFFFFF) {
            Report(table.name, row.name + ".PID", "expected a whole number, found " + id.dump());
            continue;
        }
        const int64_t number = id.get<int64_t>();
        const std::string here = table.name + ": " + row.name;
        // A number must be unique within its family, across all tables of it; different families
        // can share one.
        const auto [owner, is_new] = owners_.emplace(family + " " + std::to_string(number), here);
        if (!is_new) Report(table.name, row.name + ".PID", id.dump() + " belongs to " + owner->second + " already");
        // Names must be unique across all families, since @name doesn't tell which one is meant.
        const auto [known, is_first] = numbers_.emplace(row.name, number);
        if (!is_first)
            Report(table.name, row.name, "another row has the same name, so references to it would be ambiguous");
    }
}

// Knows just the tables named in the constructor, whose rows have a PID; for other files the
// answer is false.
bool Sources::HasRow(std::string_view file, int64_t number) const {
    const auto table = tables_.find(std::string(file));
    return table != tables_.end() &&
           std::ranges::any_of(table->second.rows, [&](const Row& row) { return row.value["PID"] == number; });
}

// Looks only in the family "content", and returns a place such as "creatures.json: newt", or an
// empty text.
std::string Sources::ThingWith(int64_t number) const {
    const auto owner = owners_.find("content " + std::to_string(number));
    return owner == owners_.end() ? "" : owner->second;
}

int64_t Sources::NumberOf(std::string_view name) const {
    const auto found = numbers_.find(std::string(name));
    // A row wins over an object type of the same name. PIDs aren't negative, so -1 can stand for
    // an unknown name.
    if (found != numbers_.end()) return found->second;
    const int kind = game::ZXObjectType::FromString(name);
    return kind != game::ZXObjectType::Invalid ? kind : -1;
}

void Sources::Resolve(Json& value, const std::string& file, const std::string& place) const {
    if (value.is_object()) {
        for (const auto& [key, member] : value.items()) Resolve(member, file, place.empty() ? key : place + "." + key);
    } else if (value.is_array()) {
        for (size_t i = 0; i < value.size(); ++i) Resolve(value[i], file, place + "[" + std::to_string(i) + "]");
    } else if (value.is_string()) {
        std::string text = value.get<std::string>();
        // If newt has the PID 12, "@newt" becomes a number and "1,@newt" the text "1,12". The
        // search can resume at the same position, as digits contain no @.
        for (size_t at = 0; (at = text.find('@', at)) != std::string::npos;) {
            size_t end = at + 1;
            while (end < text.size() && IsNameCharacter(text[end])) ++end;
            const std::string name = text.substr(at + 1, end - at - 1);
            const int64_t number = NumberOf(name);
            if (number < 0) {
                value = nullptr;  // prevents further reports about this name
                return Report(
                    file, place,
                    "there is no row \"" + name + "\"" + engine::DidYouMean(name, std::views::keys(numbers_)));
            }
            if (at == 0 && end == text.size()) {
                value = FilledIn(number);
                return;
            }
            text.replace(at, end - at, std::to_string(number));
        }
        value = text;
    }
}

Table Sources::Rows(const std::string& file) {
    // Named tables were finished by the constructor. Other files are expanded anew at each call,
    // and their rows aren't given a PID.
    if (const auto named = tables_.find(file); named != tables_.end()) return named->second;
    const Json* rows = Find(file);
    if (!rows) return {file, {}};
    Table table = Expand(file, "", *rows, rows->contains("*") ? (*rows)["*"] : kNoDefaults);
    for (Row& row : table.rows) Resolve(row.value, file, row.name);
    return table;
}

std::vector<Table> Sources::Tables(const std::string& file) {
    std::vector<Table> tables;
    const Json* groups = Find(file);
    if (!groups) return tables;
    for (const auto& [name, rows] : groups->items()) {
        if (name == "*") continue;
        // A table's own defaults replace those of the file; the two aren't merged.
        const Json& defaults = rows.contains("*") ? rows["*"] : groups->contains("*") ? (*groups)["*"] : kNoDefaults;
        Table table = Expand(file, name, rows, defaults);
        for (Row& row : table.rows) Resolve(row.value, file, name + "." + row.name);
        tables.push_back(std::move(table));
    }
    return tables;
}

std::unordered_set<std::string> Sources::TableNames(const std::string& file) {
    std::unordered_set<std::string> names;
    // A missing file gives null, which has no items, so the set stays empty.
    const Json tables = Verbatim(file);
    for (const auto& [name, rows] : tables.items())
        if (name != "*") names.insert(name);
    return names;
}

Json Sources::Verbatim(const std::string& file) {
    const Json* found = Find(file);
    return found ? *found : Json();
}

// Replaces each @name, but leaves defaults and {braces} as they are written.
Json Sources::Whole(const std::string& file) {
    Json value = Verbatim(file);
    Resolve(value, file, "");
    return value;
}

std::vector<std::string> Sources::Files(std::string_view folder) const {
    std::vector<std::string> files;
    // The slash keeps "map" from matching "maps/a.json". Being listed doesn't count as being used.
    const std::string start = std::string(folder) + "/";
    for (const auto& [file, json] : files_)
        if (file.starts_with(start)) files.push_back(file);
    return files;
}

// Has to run after everything is published, or files that are yet to be read would be reported.
void Sources::ReportUnused() const {
    for (const auto& [file, json] : files_)
        if (!used_.contains(file)) Report(file, "", "the game doesn't use this file");
}

void Sources::ReportMissing(std::span<const std::string_view> unwritten) const {
    for (const std::string& file : used_)
        if (!files_.Find(file) && !engine::Contains(unwritten, file))
            Report(file, "",
                   "this file is missing. If the game should do without it, add it to kUnwrittenFiles in "
                   "tools/build_content/catalogue.cpp");
}

}  // namespace builder
