#pragma once
// The readable content under assets/content, as the game's designers write it:
//
//   {
//       "*": { "RarityString": "Common", "InterfaceName": "{name}_name" },     what all rows say unless they say it
//       "mint_tea": { "PurchaseCostValue": 150 },                              a row, by its name
//       "tea_party": { "Rewards": "Consumable,3,@mint_tea" }                   "@" and a name: that row's number
//   }
//
// In braces stands the row's name, its number in the file ({row}, from 1, or {row0}), or any of its own members.
// Members whose names begin with "#" are only there to be filled in.
// A row without a PID gets one made of its name, so new rows need no number, and names stay as they are.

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
void CountReports(int more);  // faults that somebody else has logged

// One step of the work. When it meets a value of another kind than it needs, that is reported, and the work goes on.
void Try(std::string_view file, std::string_view place, const std::function<void()>& step);

struct Row {
    std::string name;
    Json value;
};

struct Table {
    std::string file;
    std::string name;  // the file's, or its own when the file holds several
    std::vector<Row> rows;
    Json members = Json::object();  // what it says beside the rows

    std::string PlaceOf(const Row& row) const { return name == file ? row.name : name + "." + row.name; }
};

// One row after the other. Stops after a few faulty ones: a slip in the defaults of a file is in all its rows.
void ForRows(const Table& table, const std::function<void(const Row& row)>& step);

// Whether this number took the place of a text in the source, as that of "@mint_tea" and "{row}". The game wants some
// of these as numbers, and others as texts.
bool IsFilledIn(const Json& value);

class Sources {
public:
    // The rows of the named files can be referred to. Those of one family share their numbers: no two have the same.
    struct Named {
        std::string file;
        std::string family;
    };
    Sources(const engine::Folder& folder, const std::vector<Named>& named);

    // Empty when there is no such file: nobody has filled it yet.
    Table Rows(const std::string& file);
    // A file of several tables, by their names. Its defaults are for the rows of all tables that have none of their
    // own.
    std::vector<Table> Tables(const std::string& file);
    std::unordered_set<std::string> TableNames(const std::string& file);
    // A file as it stands, but for references. Null when there is none.
    Json Whole(const std::string& file);
    Json Verbatim(const std::string& file);  // where "@" is nothing but a character

    std::vector<std::string> Files(std::string_view folder) const;  // "texts" gives "texts/items.json" and so on
    void ReportUnused() const;                                      // files that nobody has asked for

    int64_t NumberOf(std::string_view name) const;             // -1 when there is no such row
    bool HasRow(std::string_view file, int64_t number) const;  // of a named file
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
