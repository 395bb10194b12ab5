#pragma once
// The readable content under assets/content, as the game's designers write it:
//
//   {
//       "*": { "RarityString": "Common", "InterfaceName": "{name}_name" },     defaults for all rows
//       "mint_tea": { "PurchaseCostValue": 150 },                              a row, by its name
//       "tea_party": { "Rewards": "Consumable,3,@mint_tea" }                   "@" and a name: the number of that row
//   }
//
// Braces in a text are replaced by the row's name ({name}), its position in the table ({row}, from 1, or {row0}, from
// 0), or any other of its members. Members whose names begin with "#" are only used for that.
//
// The rows of most tables need a PID. If a row has none, its PID is calculated from its name, so this name must not
// change. Creatures, battles and chapters need small numbers, so they always have a written PID.

#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <span>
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

// Logs what is wrong, and where: "items/runes.json: herb_1.Type: ...". Build() then returns nothing.
void Report(std::string_view file, std::string_view place, std::string_view problem);
int ReportCount();
void CountReports(int more);  // faults that other code has logged

// Runs one step of the work. If a value that it reads is missing or has the wrong type, reports that and returns.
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

// Calls `step` for each row. Stops after three faulty rows, since a mistake in the defaults of a file affects all rows.
void ForRows(const Table& table, const std::function<void(const Row& row)>& step);

// Returns whether this number replaced a text in the source, such as "@mint_tea" or "{row}". Such a number is accepted
// where a text is expected, too: some members of the game's records hold numbers of rows as texts.
bool IsFilledIn(const Json& value);

class Sources {
public:
    // A file whose rows can be referred to as "@name". No two rows of one family may have the same number.
    struct Named {
        std::string file;
        std::string family;
    };
    Sources(const engine::Folder& folder, const std::vector<Named>& named);

    // Returns an empty table if there is no such file: some tables have no content yet.
    Table Rows(const std::string& file);
    // Returns the tables of a file that has several. The file's defaults apply to all tables without defaults of their
    // own.
    std::vector<Table> Tables(const std::string& file);
    std::unordered_set<std::string> TableNames(const std::string& file);
    // Returns a file as it is written, but with references replaced; null if there is no such file.
    Json Whole(const std::string& file);
    Json Verbatim(const std::string& file);  // a file exactly as it is written; references aren't replaced

    std::vector<std::string> Files(std::string_view folder) const;  // "texts" gives "texts/items.json" and so on
    void ReportUnused() const;                                      // reports files that nothing has asked for
    // Reports files that were asked for, but don't exist. Those in `unwritten` may be missing.
    void ReportMissing(std::span<const std::string_view> unwritten) const;

    const std::map<std::string, int64_t>& Numbers() const { return numbers_; }  // of all rows, by their names
    int64_t NumberOf(std::string_view name) const;  // of a row, or a kind of reward such as "HardCurrency"; -1: unknown
    bool HasRow(std::string_view file, int64_t number) const;  // always false if the file isn't a Named one
    std::string ThingWith(int64_t number) const;  // "file: row" in the family "content"; "" if there is none

private:
    const Json* Find(const std::string& file);
    static Table Expand(const std::string& file, const std::string& name, const Json& rows, const Json& defaults);
    void GiveNumbers(Table& table, const std::string& family);
    void Resolve(Json& value, const std::string& file, const std::string& place) const;

    engine::OrderedMap<std::string, Json> files_;
    std::unordered_map<std::string, Table> tables_;  // the tables of all Named files, with a PID in each row
    std::map<std::string, int64_t> numbers_;
    std::unordered_map<std::string, std::string> owners_;  // "family 17" to "file: row"
    std::unordered_set<std::string> used_;
};

}  // namespace builder
