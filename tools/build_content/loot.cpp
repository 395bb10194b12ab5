#include "loot.h"

#include "catalogue.h"
#include "engine/base/text.h"

namespace builder {
namespace {

constexpr const char* kSets[] = {"battlerewards",  "egghatching",        "monthlybundles",   "generator",
                                 "objectives",     "tokenmonstersummon", "dailyspinrewards", "seasonalevent",
                                 "shopdailyitems", "gacharewards",       "teambuilding"};

std::string SourceOf(const std::string& set) {
    return "loot/" + set + ".json";
}

Json LootTable(const Table& table) {
    double total = 0;
    const auto weight = [](const Json& object) {
        return object.value("AlwaysDrop", false) ? 0.0 : object.value("DropWeight", 1.0);
    };
    for (const Row& row : table.rows) total += weight(row.value);
    Json json = table.members;
    json["TableName"] = table.name;
    json["TotalWeight"] = total;
    json["Rollables"] = Json::array();
    for (const Row& row : table.rows) {
        Json object = row.value;
        // What screens show as its chance.
        if (!object.contains("DropPercentage"))
            object["DropPercentage"] = object.value("AlwaysDrop", false) ? 1 : total > 0 ? weight(object) / total : 0;
        json["Rollables"].push_back(std::move(object));
    }
    return json;
}

}  // namespace

void PublishLoot(Sources& sources, const Names& names, Publication& publication) {
    for (const std::string set : kSets) {
        const std::string folder = "rollabletables/" + set + "/";
        Json files = Json::array();
        for (const Table& table : sources.Tables(SourceOf(set))) {
            const std::string path = folder + engine::ToLower(table.name) + ".bde.encrypted";
            files.push_back(path);
            for (const Row& row : table.rows)
                CheckMembers(row.value, SourceOf(set), table.name + "." + row.name, names);
            Try(SourceOf(set), table.name, [&] {
                publication.AddBinary(path, kLootTable(LootTable(table), SourceOf(set) + ": " + table.name, true));
            });
        }
        Json groups = Json::object();
        const Json all = {{"GroupName", "All"}, {"TableFiles", files}, {"LoadOnStart", true}};
        if (!files.empty()) groups["All"] = kLootGroup(all, SourceOf(set), true);
        publication.AddMap(folder + set + ".rtm.encrypted", groups);
    }
}

std::unordered_set<std::string> LootTableNames(Sources& sources) {
    std::unordered_set<std::string> names;
    for (const std::string set : kSets) names.merge(sources.TableNames(SourceOf(set)));
    return names;
}

void PublishRollTable(Sources& sources, const std::string& source, const std::string& path, Publication& publication) {
    Json entries = Json::array();
    for (const Table& table : sources.Tables(source)) {
        for (const Row& row : table.rows) {
            Json entry = {{"ParentTableID", table.name}};
            entry.update(row.value);
            entries.push_back(kRollTableEntry(entry, source + ": " + table.name + "." + row.name, false));
        }
    }
    publication.AddText(path, {{"DataList", entries}});
}

}  // namespace builder
