/*
 * Converts the tables of drops in the sources to the layouts that the game reads, and checks their
 * rows. The publishers work alike: they read the tables of a source, build JSON from the rows,
 * pass it through a Shape and hand the result to the Publication. A fault doesn't stop the run.
 * Instead, loot and roll tables compare ReportCount() before and after their checks, so that
 * faulty content is left out while the rest is still examined. Circles are sought after a file's
 * last table, because references may point forward.
 */
#include "loot.h"

#include <functional>
#include <map>
#include <set>

#include "board/drop_collection_spawn_table.h"
#include "engine/base/contains.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "loot/roll_table.h"
#include "loot/rollable_table.h"
#include "shape.h"

namespace builder {
namespace {

// Each name gives a source, a folder and a map: "generator" reads loot/generator.json, puts its
// tables into rollabletables/generator/ and lists them there in generator.rtm.encrypted.
constexpr const char* kSets[] = {"battlerewards",  "egghatching",        "monthlybundles",   "generator",
                                 "objectives",     "tokenmonstersummon", "dailyspinrewards", "seasonalevent",
                                 "shopdailyitems", "gacharewards",       "teambuilding"};
constexpr Shape kTable = Of<std::shared_ptr<game::RollableTable>>(), kGroup = Of<game::RollableTableGroup>();

// A source whose tables become one published list; each entry of that list goes through the shape
// in entry.
struct RollTableFile {
    std::string_view path, source;
    Shape entry;
};
constexpr RollTableFile kRollTables[] = {
    {"roll/roll_table_monster_drop_collectables.json", "board/blocks.json", Of<game::RollTableObjectBaseData>()},
    {"roll/roll_table_sets.json", "loot/sets.json", Of<game::ZXRollTableMonsterObjectData>()},
    {"roll/roll_table_season_rewards.json", "loot/house_seasons.json", Of<game::ZXRollTableMonsterObjectData>()},
    {"roll/roll_table_team_building_rewards.json", "loot/drafts.json", Of<game::ZXRollTableMonsterObjectData>()},
    {"roll/roll_table_founder_rewards.json", "loot/founders.json", Of<game::ZXRollTableMonsterObjectData>()},
};

std::string SourceOf(const std::string& set) {
    return "loot/" + set + ".json";
}

constexpr const char* kFixedBlocks = "board/fixed_blocks.json";
constexpr Shape kRefill = Of<game::DropCollectionSpawnTableEntry>();

// ---- Checks ----

// Checks the blocks that one refill brings to one column: "Fire|Ice|Water".
void CheckBlocks(const std::string& cell, const std::string& place) {
    // Empty parts are dropped before this counts, so "|Ice" also begins with Ice and is reported,
    // while "Fire|Ice" passes.
    bool is_first = true;
    for (const std::string& block : engine::Split(cell, '|', engine::Empty::Drop)) {
        if (!engine::EnumOf<game::BlockType>().ValueOf(block))
            Report(kFixedBlocks, place, "there is no block \"" + block + "\"");
        if (is_first && block == "Ice") Report(kFixedBlocks, place, "\"Ice\" must follow the block that it encloses");
        is_first = false;
    }
}

// Each table with the tables to which it refers.
using Inside = std::map<std::string, std::vector<std::string>>;

// Searches in depth from each table. The set open has the tables on the current path, done those
// whose references were followed. If A refers to B and B to A, the second visit finds A in open: a
// circle. Two paths that merely meet at a table find it in done. The search ends at the first
// circle, so it doesn't matter that done then contains tables of that circle.
void CheckCircles(const std::string& file, const Inside& inside) {
    std::set<std::string> done, open;
    const std::function<bool(const std::string&)> leads_back = [&](const std::string& table) {
        if (done.contains(table)) return false;
        if (!open.insert(table).second) return true;
        const auto found = inside.find(table);
        const bool circle = found != inside.end() && std::ranges::any_of(found->second, leads_back);
        open.erase(table);
        done.insert(table);
        return circle;
    };
    for (const auto& [table, tables] : inside)
        if (leads_back(table)) return Report(file, table, "this table contains itself");
}

// Checks that something can be drawn from a table: an object with a weight, or one that always drops.
void CheckWeights(const std::string& file, const Table& table) {
    // If ForRows() reports a fault, the message at the end is held back. A table without rows
    // counts as empty, and a row without DropWeight weighs 1, as in LootTable().
    const int reports_before = ReportCount();
    bool is_empty = true;
    ForRows(table, [&](const Row& row) {
        is_empty &= !row.value.value("AlwaysDrop", false) && row.value.value("DropWeight", 1.0) <= 0;
    });
    if (is_empty && ReportCount() == reports_before) Report(file, table.name, "nothing can be drawn from this table");
}

// Only tables of the same file count, so a name that exists only in another file is reported as
// well.
void CheckReference(const std::string& file, const std::string& place, const std::string& name,
                    const std::vector<Table>& tables) {
    std::vector<std::string_view> known;
    for (const Table& table : tables) known.push_back(table.name);
    if (!engine::Contains(known, name))
        Report(file, place, "there is no table \"" + name + "\" in this file" + engine::DidYouMean(name, known));
}

// ---- Tables as the game reads them ----

Json LootTable(const Table& table) {
    // Objects that always drop add 0 to the total. With the weights 3 and 1 and one object that
    // always drops, TotalWeight is 4 and the percentages are 0.75, 0.25 and 1. If the total is 0,
    // weighted objects get 0, which avoids a division by zero.
    double total = 0;
    const auto weight = [](const Json& object) {
        return object.value("AlwaysDrop", false) ? 0.0 : object.value("DropWeight", 1.0);
    };
    for (const Row& row : table.rows) total += weight(row.value);
    Json json = {{"$type", table.members.contains("ChestPrefab") ? "RollableTableChest" : "RollableTable"}};
    // The table's own members come first, so that the name, total and objects set below win over
    // members with the same names.
    json.update(table.members);
    json["TableName"] = table.name;
    json["TotalWeight"] = total;
    json["Rollables"] = Json::array();
    for (const Row& row : table.rows) {
        Json object = row.value;
        // DropPercentage is the chance that screens show; 1 is certain.
        if (!object.contains("DropPercentage"))
            object["DropPercentage"] = object.value("AlwaysDrop", false) ? 1 : total > 0 ? weight(object) / total : 0;
        json["Rollables"].push_back(std::move(object));
    }
    return json;
}

// Returns the entries of all tables of a file.
Json RollTableEntries(Sources& sources, const std::string& source, Shape shape, const Names& names) {
    const std::vector<Table> tables = sources.Tables(source);
    Json entries = Json::array();
    Inside inside;
    for (const Table& table : tables) {
        // This count is taken once for the table, so after its first fault no more of its rows are
        // converted, although they are still checked.
        const int reports_before = ReportCount();
        CheckWeights(source, table);
        ForRows(table, [&](const Row& row) {
            const std::string place = table.PlaceOf(row);
            // The row is laid over these defaults, so a source can set DropEnabled to false for a
            // single entry.
            Json entry = {{"ParentTableID", table.name}, {"DropEnabled", true}};
            entry.update(row.value);
            if (!entry.contains("DropWeight") && !entry.value("AlwaysDrop", false)) entry["DropWeight"] = 1;
            // A source may give the ID as a number: 1204 becomes "1204". Otherwise, reading it as
            // text below would fail.
            if (entry.contains("ObjectID") && entry["ObjectID"].is_number())
                entry["ObjectID"] = entry["ObjectID"].dump();
            CheckMembers(entry, source, place, names);
            if (entry.value("ObjectType", "") == "Table") {
                CheckReference(source, place + ".ObjectID", entry.value("ObjectID", ""), tables);
                inside[table.name].push_back(entry.value("ObjectID", ""));
            }
            if (ReportCount() == reports_before) entries.push_back(shape(entry, source + ": " + place, false));
        });
    }
    CheckCircles(source, inside);
    return entries;
}

}  // namespace

// Each table without faults becomes a binary file of its own, and each set gets a map that lists
// its files. Names must be unique across the sets, but references and circles are checked within
// one set.
void PublishLoot(Sources& sources, const Names& names, Publication& publication) {
    // The file of each table, by the table's name. Names must be unique, because the game looks for them in all files.
    std::map<std::string, std::string> owners;
    for (const std::string set : kSets) {
        const std::string source = SourceOf(set), folder = "rollabletables/" + set + "/";
        const std::vector<Table> tables = sources.Tables(source);
        Json files = Json::array();
        Inside inside;
        for (const Table& table : tables) {
            const auto [owner, is_new] = owners.emplace(table.name, source);
            if (!is_new) Report(source, table.name, "there is another table with this name in " + owner->second);
            const int reports_before = ReportCount();
            CheckWeights(source, table);
            CheckMembers(table.members, source, table.name, names);
            ForRows(table, [&](const Row& row) {
                const std::string place = table.PlaceOf(row);
                CheckMembers(row.value, source, place, names);
                if (row.value.value("$type", "") != "TableReferenceRollableObject") return;
                const std::string inner = row.value.value("Value", "");
                CheckReference(source, place + ".Value", inner, tables);
                inside[table.name].push_back(inner);
            });
            // "Daily" and "daily" are different names above but get the same path here, which
            // Publication::Add() reports if both are published.
            const std::string path = folder + engine::ToLower(table.name) + ".bde.encrypted";
            files.push_back(path);
            if (ReportCount() == reports_before)  // otherwise the game's class would report the same faults
                publication.AddBinary(path, kTable(LootTable(table), source + ": " + table.name, true));
        }
        CheckCircles(source, inside);
        Json groups = Json::object();
        const Json all = {{"GroupName", "All"}, {"TableFiles", files}, {"LoadOnStart", true}};
        // A set without tables still publishes its map, just without a group.
        if (!files.empty()) groups["All"] = kGroup(all, source, true);
        publication.AddMap(folder + set + ".rtm.encrypted", groups);
    }
}

// A name used in two sets appears once, because merge() skips names that are already there;
// PublishLoot() reports such a pair.
std::unordered_set<std::string> LootTableNames(Sources& sources) {
    std::unordered_set<std::string> names;
    for (const std::string set : kSets) names.merge(sources.TableNames(SourceOf(set)));
    return names;
}

void PublishRollTables(Sources& sources, const Names& names, Publication& publication) {
    for (const RollTableFile& file : kRollTables)
        publication.AddText(std::string(file.path),
                            {{"DataList", RollTableEntries(sources, std::string(file.source), file.entry, names)}});

    // Filled along with the files, so the manifest can only be published after the loop.
    Json pages = Json::array();
    for (const std::string& source : sources.Files("friendlings")) {
        const std::string path = "roll/" + source;
        pages.push_back({{"Filename", path}, {"PIDs", Json::array()}});
        publication.AddText(
            path, {{"DataList", RollTableEntries(sources, source, Of<game::RollTableObjectBaseData>(), names)}});
    }
    publication.AddText("roll/friendlings/roll_table_friendlings.manifest", {{"DataList", pages}});
}

void PublishFixedBlocks(Sources& sources, Publication& publication) {
    const std::string folder = "config/fixed_drop_spawn_tables/";
    Json files = Json::array();
    for (const Table& table : sources.Tables(kFixedBlocks)) {
        Json refills = Json::array(), numbers = Json::array();
        ForRows(table, [&](const Row& row) {
            // The size before push_back() is the number of the new refill, so PID and Turn count
            // up from 0 in the order of the rows, and numbers repeats the PIDs for the manifest.
            Json refill = {{"PID", refills.size()}, {"Turn", refills.size()}};
            for (const auto& [member, value] : row.value.items())
                if (member != "Columns")
                    Report(kFixedBlocks, table.name + "." + row.name + "." + member,
                           "a refill can only have \"Columns\"");
            const Json columns = row.value.value("Columns", Json::array());
            for (size_t i = 0; i < columns.size(); ++i) {
                CheckBlocks(columns[i].get<std::string>(), table.name + "." + row.name);
                // Columns are a list in the source but separate members here, counted from 1:
                // ["Fire|Ice", "Water"] gives Column1 and Column2.
                refill["Column" + std::to_string(i + 1)] = columns[i];
            }
            numbers.push_back(refills.size());
            refills.push_back(kRefill(refill, table.name + "." + row.name, false));
        });
        const std::string path = folder + table.name + ".json";
        files.push_back({{"Filename", path}, {"Group", table.name}, {"PIDs", numbers}});
        publication.AddText(path, {{"DataList", refills}});
    }
    publication.AddText(folder + "fixed_drop_spawn_tables.manifest", {{"DataList", files}});
}

}  // namespace builder
