#pragma once
// The readable content under assets/content, as the game's designers write it:
//
//   {
//       "*": { "RarityString": "Common", "InterfaceName": "{name}_name" },     defaults for all rows
//       "mint_tea": { "PurchaseCostValue": 150 },                              a row, by its name
//       "tea_party": { "Rewards": "Consumable,3,@mint_tea" }                   "@" and a name: the number of that row
//   }
//
// Braces are replaced by the row's name, its number in the file ({row}, from 1, or {row0}), or any other of its
// members.
// Members whose names begin with "#" are only used for that.
// A row without a PID gets one that is calculated from its name. So new rows need no number, but names must not change.

#include <functional>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/data/reader.h"
#include "engine/platform/files.h"

namespace builder {

using engine::Json;

// Logs what is wrong, and where: "items/eggs.json: warm_egg.IncubationTime: ...". Nothing is published after that.
void Report(std::string_view file, std::string_view place, std::string_view problem);
int ReportCount();
void CountReports(int more);  // faults that other code has logged

// Runs one step of the work. If it meets a value of the wrong type, this is reported, and the caller continues.
void Try(std::string_view file, std::string_view place, const std::function<void()>& step);

struct Row {
    std::string name;
    Json value;
};

struct Table {
    std::string file;
    std::string name;  // the file's name, or the table's own if the file has several
    std::vector<Row> rows;
    Json members = Json::object();  // members that aren't rows

    std::string PlaceOf(const Row& row) const { return name == file ? row.name : name + "." + row.name; }
};

// Calls `step` for each row. Stops after three faulty ones: a mistake in the defaults of a file affects all its rows.
void ForRows(const Table& table, const std::function<void(const Row& row)>& step);

// Returns whether this number replaced a text in the source, such as "@mint_tea" or "{row}". It is accepted as a number
// and as a text, because the game needs some of these as numbers, others as texts.
bool IsFilledIn(const Json& value);

class Sources {
public:
    // Files whose rows others can refer to. No two rows of one family may have the same number.
    struct Named {
        std::string file;
        std::string family;
    };
    Sources(const engine::Folder& folder, const std::vector<Named>& named);

    // Returns an empty table if there is no such file: not all of them are written yet.
    Table Rows(const std::string& file);
    // Returns the tables of a file that has several. The file's defaults apply to all tables without defaults of their
    // own.
    std::vector<Table> Tables(const std::string& file);
    std::unordered_set<std::string> TableNames(const std::string& file);
    // Returns a file as it is written, but with references replaced; null if there is no such file.
    Json Whole(const std::string& file);
    Json Verbatim(const std::string& file);  // the same without replacing references

    std::vector<std::string> Files(std::string_view folder) const;  // "texts" gives "texts/items.json" and so on
    void ReportUnused() const;                                      // reports files that were never read

    int64_t NumberOf(std::string_view name) const;             // -1 when there is no such row
    bool HasRow(std::string_view file, int64_t number) const;  // only for named files
    std::string ThingWith(int64_t number) const;  // "file: row" in the family "content"; "" when there is none

private:
    const Json* Find(const std::string& file);
    static Table Expand(const std::string& file, const std::string& name, const Json& rows, const Json& defaults);
    void GiveNumbers(Table& table, const std::string& family);
    void Resolve(Json& value, const std::string& file, const std::string& place) const;

    engine::OrderedMap<std::string, Json> files_;
    std::unordered_map<std::string, Table> tables_;  // the named ones, with their numbers
    std::unordered_map<std::string, int64_t> numbers_;
    std::unordered_map<std::string, std::string> owners_;  // "family 17" to "file: row"
    std::unordered_set<std::string> used_;
};

}  // namespace builder
