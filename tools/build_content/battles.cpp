#include "battles.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "catalogue.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/opponent_collector_config.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "ways.h"

namespace builder {
namespace {

constexpr Shape kBattle = Of<game::BattleTableEntry>(), kBattleGroup = Of<game::BattleTableGroup>(),
                kNode = Of<game::NodeDataTableEntry>();

constexpr int kTiers = 3;
constexpr const char* kTierNames[kTiers] = {"Normal", "Hard", "Extreme"};

// Members with one value per difficulty. A single value in the source applies to all difficulties.
constexpr const char* kPerTier[] = {"DangerZoneMultipliers", "FirstTimeRewards",     "SecondaryRewards",
                                    "CommonRewards",         "CollectionConfigs",    "MinimumMedalQualitys",
                                    "MonsterTokens",         "ExcludedDifficulties", "EnemyStrength",
                                    "EnemyHealth",           "AICollectionLevel"};

constexpr int kByElement = 3;  // at this ai_tagging_level, unhurt enemies tag, too, for a better element

bool IsMainBattle(const Json& battle) {
    const std::string type = battle.value("BattleType", "Normal");
    return type == "Normal" || type == "MiniBoss" || type == "Boss";
}

// Members that a battle has only in the sources. Some of them become part of its rounds or its map node.
constexpr std::string_view kOwnMembers[] = {"Levels", "Company", "DoEnemyCollection", "Node", "FriendlingTable"};

struct Enemy {
    std::string monster;
    int extra_levels = 0;
};

// Reads "dawdle+2". If no number follows the plus, the whole text counts as the name, and is reported as unknown later.
Enemy ParseEnemy(const std::string& text) {
    const std::vector<std::string> parts = engine::Split(text, '+');
    const auto levels = parts.size() == 2 ? engine::ParseNumber<int>(parts[1]) : std::nullopt;
    return levels ? Enemy{parts[0], *levels} : Enemy{text};
}

class BattleWriter {
public:
    BattleWriter(const Sources& sources, const Ratings& ratings) : sources_(sources), ratings_(ratings) {}

    Json Write(const Row& row, const Chapter& chapter, const std::string& file, int index, int64_t next) {
        Json battle = row.value;
        const std::string place = row.name;
        for (const auto& [member, value] : battle.items())
            if (!engine::TypeOf<game::BattleTableEntry>().FindField(member) && !engine::Contains(kOwnMembers, member))
                Report(file, place + "." + member,
                       "a battle has no such member" + engine::DidYouMean(member, std::span(kOwnMembers)));
        Json levels = battle.value("Levels", Json::array());
        if (levels.size() != kTiers || !std::ranges::all_of(levels, &Json::is_number_integer)) {
            Report(file, place + ".Levels", "expected a level for each of the three difficulties");
            levels = Json::array({1, 1, 1});
        }
        for (const char* member : kPerTier) {
            if (!battle.contains(member)) continue;
            Json& value = battle[member];
            if (!value.is_array()) value = Json::array({value, value, value});
            if (value.size() == kTiers) continue;
            Report(file, place + "." + member, "expected one value, or one for each of the three difficulties");
            battle.erase(member);
        }
        battle["EntryName"] = row.name;
        battle["Chapter"] = chapter.index;
        battle["Index"] = index;
        battle["NextBattleID"] = next;
        WriteRounds(battle, levels, file, place);
        for (const std::string_view member : kOwnMembers) battle.erase(std::string(member));
        return battle;
    }

private:
    // How strong all enemies of a battle are together.
    struct Strength {
        int sums[kTiers] = {}, count = 0;  // sums of their ratings at each difficulty; their number
        bool have_answers = false;         // a round mixes fire, earth or water, so switching helps its enemies
    };

    void WriteRounds(Json& battle, const Json& levels, const std::string& file, const std::string& place) {
        Json rounds = Json::array();
        Strength strength;
        for (const Json& source : battle.value("Rounds", Json::array())) {
            const std::string here = place + ".Rounds[" + std::to_string(rounds.size()) + "]";
            // A round is a list of enemies, or an object that lists them as "Monsters".
            Json round = source.is_object() ? source : Json::object();
            const Json enemies = source.is_object() ? source.value("Monsters", Json::array()) : source;
            round.erase("Monsters");
            if (!round.contains("DoEnemyCollection")) {
                const Json plays = battle.value("DoEnemyCollection", Json(false));
                round["DoEnemyCollection"] = plays.is_array() && !plays.empty() ? plays[0] : plays;
                if (plays.is_array()) round["DoEnemyCollectionByTier"] = plays;
            }
            round["PID"] = rounds.size();
            round["BattlePID"] = battle["PID"];
            round["MonstersInternal"] = WriteEnemies(enemies, levels, strength, file, here);
            rounds.push_back(std::move(round));
        }
        if (!strength.count) Report(file, place + ".Rounds", "this battle has no enemies");
        battle["Rounds"] = rounds;
        // A team's rating is the average of its three places, where an empty one counts as 0. At hard and extreme
        // difficulty, players are expected to have a full team.
        const int company = std::clamp(battle.value("Company", 3), 1, 3);
        const auto shares = battle.value("EnemyStrength", std::vector<float>());
        for (int tier = 0; tier < kTiers; ++tier) {
            const int team_size = tier == 0 ? company : 3;
            const float share = game::ForTier(shares, tier, 1.0f);
            const int rating =
                strength.count
                    ? engine::FloorToInt(float(strength.sums[tier] * team_size) * share / float(strength.count * 3))
                    : 1;
            battle["Ratings"].push_back(rating);
            // A team whose rating is within a fifth of `fair` is a fair match.
            const float enemies_each = float(strength.count) / float(team_size);
            const int fair = std::max(
                1, engine::RoundToInt(float(rating) * Hardness(battle, tier, enemies_each, strength.have_answers)));
            battle["Strengths"].push_back(fair);
            battle["MinRatings"].push_back(fair * 4 / 5);
            battle["MaxRatings"].push_back(fair * 6 / 5);
        }
    }

    // Returns the rating that a team needs to win six of ten fights with Hand::Simple, as a multiple of the enemies'
    // rating. `enemies_each` is the number of enemies for each creature of the team. The numbers below were measured
    // with teams of all strengths: see balance.md.
    static float Hardness(const Json& battle, int tier, float enemies_each, bool have_answers) {
        const float health = game::ForTier(battle.value("EnemyHealth", std::vector<float>()), tier, 1.0f);
        // Enemies that owe their rating to EnemyStrength are easier than those that owe it to their levels.
        const float share = game::ForTier(battle.value("EnemyStrength", std::vector<float>()), tier, 1.0f);
        float hardness = 0.72f * std::pow(health * enemies_each, 0.3f) * std::pow(share, -0.25f);
        const Json plays = battle.value("DoEnemyCollection", Json(false));
        if (plays == true || (plays.is_array() && plays.size() == kTiers && plays[size_t(tier)] == true)) {
            const int skill = game::ForTier(battle.value("AICollectionLevel", std::vector<int>()), tier, 0);
            using Level = game::OpponentCollectorConfig;
            hardness *= skill == Level::Sharp ? 1.45f : skill == Level::Thirsty ? 1.4f : 1.2f;
        }
        hardness *= 0.93f + 0.07f * float(battle["Rounds"].size());  // the enemies usually begin each further round
        if (battle.value("ai_tagging_level", 0) == kByElement) hardness *= have_answers ? 1.26f : 1.05f;
        return hardness;
    }

    // Returns a list of enemies for each difficulty.
    Json WriteEnemies(const Json& enemies, const Json& levels, Strength& strength, const std::string& file,
                      const std::string& place) {
        Json by_tier = Json::array({Json::array(), Json::array(), Json::array()});
        if (enemies.empty() || enemies.size() > 3) Report(file, place, "a round has one to three enemies");
        std::set<std::string> elements;
        for (const Json& text : enemies) {
            const Enemy enemy = ParseEnemy(text.is_string() ? text.get<std::string>() : text.dump());
            if (const std::string element = ratings_.ElementOf(enemy.monster);
                element == "Fire" || element == "Earth" || element == "Water")
                elements.insert(element);
            if (!ratings_.Of(enemy.monster, 1))
                Report(file, place,
                       "there is no creature \"" + enemy.monster + "\"" +
                           engine::DidYouMean(enemy.monster, ratings_.Monsters()));
            for (int tier = 0; tier < kTiers; ++tier) {
                const int level = levels[size_t(tier)].get<int>() + enemy.extra_levels;
                by_tier[size_t(tier)].push_back({{"PID", sources_.NumberOf(enemy.monster)}, {"Level", level}});
                strength.sums[tier] += ratings_.Of(enemy.monster, level);
            }
            ++strength.count;
        }
        strength.have_answers |= elements.size() > 1;
        return by_tier;
    }

    const Sources& sources_;
    const Ratings& ratings_;
};

Json Group(const Chapter& chapter, const std::string& name) {
    Json group = {{"GroupName", name},
                  {"TableFiles", Json::array()},
                  {"PIDs", Json::array()},
                  {"LoadOnStart", false},
                  {"Chapter", chapter.index},
                  {"BossBattlePIDs", Json::array()},
                  {"MiniBossBattlePIDs", Json::array()},
                  {"SideBattlePIDs", Json::array()},
                  {"SingleCompleteBattlePIDs", Json::array()},
                  {"ExcludedBattleTiers", Json::object()}};
    for (const Row& row : chapter.battles.rows) {
        const Json& id = row.value["PID"];
        const std::string type = row.value.value("BattleType", "Normal");
        group["PIDs"].push_back(id);
        if (type == "Boss") group["BossBattlePIDs"].push_back(id);
        if (type == "MiniBoss") group["MiniBossBattlePIDs"].push_back(id);
        if (!IsMainBattle(row.value)) group["SideBattlePIDs"].push_back(id);
        if (row.value.value("SingleComplete", false)) group["SingleCompleteBattlePIDs"].push_back(id);
        if (row.value.contains("ExcludedDifficulties"))
            group["ExcludedBattleTiers"][id.dump()] = row.value["ExcludedDifficulties"];
    }
    return group;
}

// Returns the map node of a battle, which has the same number. It opens when the previous main battle is won, unless
// the source says otherwise.
Json Node(const Row& row, const Chapter& chapter, const Json& previous) {
    const Json& battle = row.value;
    Json node = {{"PID", battle["PID"]},
                 {"Act", battle.value("Act", 0)},
                 {"Chapter", chapter.index},
                 {"BattlePID", battle["PID"]},
                 {"Type", battle.value("BattleType", "Normal")},
                 {"FriendlingTable", battle.value("FriendlingTable", "")},
                 {"UnlockNodeSet", previous.is_null() ? "" : previous.dump()}};
    // Without a NodeName, the game refers to the battle by its number.
    if (!IsMainBattle(battle)) node["NodeName"] = NameOfBattle(battle, chapter.index);
    const Json more = battle.value("Node", Json::object());
    for (const auto& [key, value] : more.items())
        node[key] = key == "UnlockNodeSet" && value.is_number() ? Json(value.dump()) : value;
    return node;
}

// The PIDs of creatures, each with the PID of the mana stone for its element.
using StonesOfMonsters = std::map<int64_t, int64_t>;

StonesOfMonsters FindStones(Sources& sources) {
    std::map<std::string, int64_t> by_element;
    for (const Row& stone : sources.Rows("items/mana_stones.json").rows)
        by_element[stone.value.value("Type", "")] = stone.value.value("PID", int64_t(0));
    StonesOfMonsters stones;
    for (const Row& monster : sources.Rows("creatures.json").rows)
        stones[monster.value.value("PID", int64_t(0))] = by_element[monster.value.value("ElementType", "")];
    return stones;
}

// Returns the PID of a battle's main mana stone, that of the most common element among its enemies; 0 if there is none.
int64_t StoneOf(const Json& battle, size_t tier, const StonesOfMonsters& stones) {
    engine::OrderedMap<int64_t, int> counts;
    for (const Json& round : battle["Rounds"])
        for (const Json& enemy : round["MonstersInternal"][tier])
            if (const auto found = stones.find(enemy["PID"].get<int64_t>()); found != stones.end())
                ++counts[found->second];
    return counts.Empty() ? 0
                          : (*std::ranges::max_element(counts, {}, [](const auto& kind) { return kind.second; })).first;
}

// Adds the battle's node to the places where its tokens and its main mana stone can be won, for each difficulty.
void AddResources(Json& places, const Json& battle, const Json& node, const StonesOfMonsters& stones) {
    const auto add = [&](const Json& resource, size_t tier) {
        Json& place = places[resource.dump()];
        place["ResourcePID"] = resource;
        place["NodeIDsByBattleTier"][kTierNames[tier]].push_back(
            {{"NodePID", node["PID"]},
             {"NodeDisplayName",
              node.value("NodeName", "LOC_BATTLE_SELECT_NODE_NUMBER<" + std::to_string(node["PID"].get<int>() + 1))},
             {"BattlePID", battle["PID"]}});
    };
    for (size_t tier = 0; tier < kTiers; ++tier) {
        if (battle.contains("MonsterTokens")) add(battle["MonsterTokens"][tier], tier);
        const int64_t stone = battle.contains("CommonRewards") ? StoneOf(battle, tier, stones) : 0;
        if (stone != 0) add(stone, tier);
    }
}

// Checks that the map has the chapter, and the part of it to which each battle belongs.
void CheckPlaces(const Chapter& chapter, const Table& map) {
    const std::string& file = chapter.battles.name;
    const auto on_map =
        std::ranges::find_if(map.rows, [&](const Row& row) { return row.value["PID"] == chapter.index; });
    if (on_map == map.rows.end())
        return Report(file, "", map.name + " has no chapter with the PID " + std::to_string(chapter.index));
    const Json parts = on_map->value.value("Subchapters", Json(""));  // a number if there is only one
    const size_t count =
        parts.is_string() ? engine::Split(parts.get<std::string>(), ',', engine::Empty::Drop).size() : 1;
    ForRows(chapter.battles, [&](const Row& row) {
        const Json part = row.value.value("Node", Json::object()).value("Subsection", Json(0));
        if (!part.is_number_integer() || part < 1 || part > count)
            Report(file, row.name + ".Node.Subsection",
                   "expected a part of the chapter, 1 to " + std::to_string(count) + ", found " + part.dump());
    });
}

// Returns the main battles in order. After a victory, the game looks for the battle with the next higher number, and
// finds it even if up to three numbers are missing.
std::vector<int64_t> MainBattles(const std::vector<Chapter>& chapters) {
    std::vector<int64_t> battles;
    for (const Chapter& chapter : chapters) {
        for (const Row& row : chapter.battles.rows) {
            if (!IsMainBattle(row.value)) continue;
            const int64_t number = row.value["PID"].get<int64_t>(),
                          last = battles.empty() ? number - 1 : battles.back();
            if (number > last && number <= last + 4) {
                battles.push_back(number);
            } else {
                Report(chapter.battles.name, row.name + ".PID",
                       "the battles of the main path must be numbered in order: expected " + std::to_string(last + 1));
            }
        }
    }
    return battles;
}

// Returns the 3 of "battles/chapter_3.json".
std::optional<int> ChapterOf(std::string_view file) {
    constexpr std::string_view kStart = "battles/chapter_", kEnd = ".json";
    if (!file.starts_with(kStart)) return std::nullopt;
    file.remove_prefix(kStart.size());
    file.remove_suffix(kEnd.size());
    return engine::ParseNumber<int>(file);
}

}  // namespace

std::string NameOfBattle(const Json& battle, int chapter) {
    return "A" + engine::ToText(battle.value("Act", 0)) + "_C" + engine::ToText(chapter) + "_N" + battle["PID"].dump();
}

std::vector<Chapter> Chapters(Sources& sources) {
    std::vector<Chapter> chapters;
    for (const std::string& file : sources.Files("battles")) {
        if (const auto index = ChapterOf(file)) {
            chapters.push_back({*index, sources.Rows(file)});
        } else {
            Report(file, "", "battles belong in a file battles/chapter_N.json, where N is the PID of their chapter");
        }
    }
    std::ranges::sort(chapters, {}, &Chapter::index);
    return chapters;
}

void CheckKinds(const std::vector<Chapter>& chapters) {
    for (const Chapter& chapter : chapters)
        ForRows(chapter.battles, [&](const Row& row) {
            const std::string place = chapter.battles.file + ": " + row.name;
            // Leaves out Rounds, which are written in another form, and members that name rows of other tables, which
            // rules.cpp checks.
            Json battle = Json::object();
            for (const auto& [member, value] : row.value.items())
                if (member != "Rounds" && member != "MonsterTokens" && member != "CollectionConfigs" &&
                    engine::TypeOf<game::BattleTableEntry>().FindField(member))
                    battle[member] =
                        value.is_array() || !engine::Contains(kPerTier, member) ? value : Json::array({value});
            kBattle(battle, place, true);
            kNode(row.value.value("Node", Json::object()), place + ".Node", false);
        });
}

void PublishBattles(const std::vector<Chapter>& chapters, Sources& sources, const Ratings& ratings,
                    Publication& publication) {
    const std::vector<int64_t> main_battles = MainBattles(chapters);
    const auto next_of = [&](const Json& battle) -> int64_t {
        const auto found = std::ranges::find(main_battles, battle["PID"].get<int64_t>());
        return found == main_battles.end() || found + 1 == main_battles.end() ? -1 : found[1];
    };

    const Table map = sources.Rows("map/chapters.json");
    for (const Chapter& chapter : chapters) CheckPlaces(chapter, map);

    BattleWriter writer(sources, ratings);
    Json groups = Json::object(), pages = Json::array(), resource_places = Json::object(), previous;
    const StonesOfMonsters stones = FindStones(sources);
    std::vector<Place> places;
    const int reports_before = ReportCount();
    for (const Chapter& chapter : chapters) {
        const std::string folder = "chapter_" + std::to_string(chapter.index);
        const std::string group_name = "_Chapter" + std::to_string(chapter.index);
        Json group = Group(chapter, group_name);
        Json nodes = Json::array();
        ForRows(chapter.battles, [&](const Row& row) {
            const std::string place = chapter.battles.name + ": " + row.name;
            const Json battle = writer.Write(row, chapter, chapter.battles.name, int(nodes.size()), next_of(row.value));
            const std::string path = "battles/" + folder + "/" + engine::ToLower(row.name) + ".bde.encrypted";
            group["TableFiles"].push_back(path);
            publication.AddBinary(path, kBattle(battle, place, true));
            const Json node = Node(row, chapter, previous);
            nodes.push_back(kNode(node, place, false));
            places.push_back(
                {chapter.battles.name, row.name + ".Node", node["PID"], chapter.index, node["UnlockNodeSet"]});
            AddResources(resource_places, battle, nodes.back(), stones);
            if (IsMainBattle(row.value)) previous = row.value["PID"];
        });
        const std::string page = "config/nodes/nodes_" + folder + ".json";
        pages.push_back({{"Filename", page}, {"PIDs", group["PIDs"]}});
        publication.AddText(page, {{"DataList", nodes}});
        groups[group_name] = kBattleGroup(group, chapter.battles.name, true);
    }
    std::vector<Place> chapter_places;
    for (const Row& row : map.rows) {
        const Json opened_by = row.value.value("UnlockNodeSet", Json(""));  // a single battle is a number
        chapter_places.push_back({map.name, row.name, row.value["PID"], -1,
                                  opened_by.is_string() ? opened_by.get<std::string>() : opened_by.dump()});
    }
    if (ReportCount() == reports_before) CheckWays(places, chapter_places);

    publication.AddMap("battles/battles.manifest.encrypted", groups);
    publication.AddText("config/nodes/nodes.manifest", {{"DataList", pages}});
    for (Json& place : resource_places) place = kResourcePlace(place, "battles", true);
    publication.AddMap("config/node_resources.bson.encrypted", resource_places);
}

}  // namespace builder
