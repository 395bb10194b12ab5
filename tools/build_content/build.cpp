#include "build.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "battles.h"
#include "bundles.h"
#include "catalogue.h"
#include "content/catalogue/factions.h"
#include "content/types/vocabulary.h"
#include "effects.h"
#include "engine/base/contains.h"
#include "engine/base/date.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/platform/device.h"
#include "frame/landing/landing_view.h"
#include "loot.h"
#include "meta/calendars/login_calendar_data_table.h"
#include "online/version_to_server.h"
#include "rules.h"
#include "sounds.h"
#include "talks.h"
#include "texts.h"

namespace builder {
namespace {

std::vector<Sources::Named> NamedFiles(const engine::Folder& folder) {
    std::vector<Sources::Named> files;
    for (const TableFile& table : TableFiles()) {
        // All tables of the game's catalogue share one range of numbers, because the game looks up some numbers in each
        // of them.
        const bool is_in_catalogue = table.path.starts_with("content/");
        if (table.numbered)
            files.push_back({std::string(table.source), is_in_catalogue ? "content" : std::string(table.path)});
    }
    for (const GroupedFile& table : GroupedFiles())
        files.push_back({std::string(table.source), std::string(table.path)});
    for (const std::string& file : folder.List("battles")) files.push_back({file, "battles"});
    return files;
}

void Publish(const std::string& path, Coding coding, const Json& content, Publication& publication) {
    if (coding == Coding::Text) {
        publication.AddText(path, content);
    } else {
        publication.AddBinary(path, content);
    }
}

// Reports values of a wrong type here, since the functions that read them later don't know their place in the source.
void CheckKinds(Sources& sources) {
    for (const TableFile& file : TableFiles())
        ForRows(sources.Rows(std::string(file.source)),
                [&](const Row& row) { file.row(row.value, std::string(file.source) + ": " + row.name, false); });
    for (const ObjectFile& file : ObjectFiles())
        if (const Json object = sources.Whole(std::string(file.source)); !object.is_null())
            file.shape(object, std::string(file.source), false);
    for (const GroupedFile& file : GroupedFiles())
        ForRows(sources.Rows(std::string(file.source)), [&](const Row& row) {
            const std::string place = std::string(file.source) + ": " + row.name;
            Json group = row.value;
            group.erase("Content");
            file.group(group, place, false);
            file.content(row.value.value("Content", Json::object()), place + ".Content", false);
        });
}

void PublishTables(Sources& sources, const Names& names, Publication& publication) {
    for (const TableFile& file : TableFiles()) {
        const std::string source(file.source);
        Json list = Json::array();
        ForRows(sources.Rows(source), [&](const Row& row) {
            CheckMembers(row.value, source, row.name, names);
            list.push_back(file.row(row.value, source + ": " + row.name, file.coding == Coding::Binary));
        });
        Publish(std::string(file.path), file.coding, file.coding == Coding::Text ? Json{{"DataList", list}} : list,
                publication);
    }
}

void PublishObjects(Sources& sources, const Names& names, Publication& publication) {
    for (const ObjectFile& file : ObjectFiles()) {
        const std::string source(file.source);
        Json object = sources.Whole(source);
        if (object.is_null()) object = *engine::ParseJson(file.empty);
        CheckMembers(object, source, "", names);
        Publish(std::string(file.path), file.coding, file.shape(object, source, file.coding == Coding::Binary),
                publication);
    }
}

// Returns the numbers by which the game finds a group. No two groups may share one.
Json NumbersOf(const GroupedFile& file, const Row& row, const Json& content, std::set<int64_t>& taken) {
    Json numbers = Json::array();
    if (file.items.empty()) {
        numbers.push_back(row.value.at("PID"));
    } else {
        for (const Json& item : content.value(file.items, Json::array())) numbers.push_back(item.at("PID"));
    }
    for (const Json& number : numbers)
        if (!taken.insert(number.get<int64_t>()).second)
            Report(file.source, row.name, "the number " + number.dump() + " is used twice");
    return numbers;
}

void PublishGroups(Sources& sources, const Names& names, Publication& publication) {
    for (const GroupedFile& file : GroupedFiles()) {
        const std::string source(file.source), folder(file.path.substr(0, file.path.find('/') + 1));
        std::set<int64_t> taken;
        Json groups = Json::object();
        ForRows(sources.Rows(source), [&](const Row& row) {
            CheckMembers(row.value, source, row.name, names);
            const std::string place = source + ": " + row.name,
                              path = folder + engine::ToLower(row.name) + ".bde.encrypted";
            Json content = row.value.value("Content", Json::object());
            content["EntryName"] = row.name;
            content["PID"] = row.value.at("PID");
            publication.AddBinary(path, file.content(content, place + ".Content", true));

            Json group = row.value;
            group.erase("Content");
            group["GroupName"] = row.name;
            group["TableFiles"] = Json::array({path});
            group["PIDs"] = NumbersOf(file, row, content, taken);
            groups[row.name] = file.group(group, place, true);
        });
        publication.AddMap(std::string(file.path), groups);
    }
}

// Checks the texts of creatures, of parts of chapters and of battles, whose IDs the game puts together.
void CheckMadeUpTexts(Sources& sources, const std::vector<Chapter>& chapters, const Texts& texts) {
    const auto check = [&](const Table& table, const char* member, const std::string& start, const std::string& end) {
        for (const Row& row : table.rows) {
            const Json& value = row.value.contains(member) ? row.value[member] : Json("");
            const std::string id = start + (value.is_string() ? value.get<std::string>() : value.dump()) + end;
            if (!texts.Ids().contains(id)) Report(table.name, row.name, "there is no text \"" + id + "\"");
        }
    };
    for (const char* text : {"_desc", "_special_name", "_special_info"})
        check(sources.Rows("creatures.json"), "MonsterID", "", text);
    check(sources.Rows("map/subchapters.json"), "PID", "A1_C", "");
    for (const Chapter& chapter : chapters)
        for (const Row& row : chapter.battles.rows)
            if (const std::string id = NameOfBattle(row.value, chapter.index); !texts.Ids().contains(id))
                Report(chapter.battles.name, row.name, "there is no text \"" + id + "\"");
}

// Checks names by which the game's code looks for rows. Such a row may be missing, but its name must not be misspelt.
void CheckAskedNames(Sources& sources) {
    struct Asked {
        const char *file, *member;  // an empty member stands for the name of the row or table
        std::vector<std::string> names;
        const char* list = "";  // the member that contains the rows; empty: the file itself
    };
    static const Asked kAskedNames[] = {
        {"characters.json", "InterfaceID", {"Jade", "Clay"}},  // the player, in conversations
        {"texts_in_pictures.json",
         "ImageID",
         {"lvl_num_0", "lvl_num_1", "lvl_num_2", "lvl_num_3", "lvl_num_4", "lvl_num_5", "lvl_num_6", "lvl_num_7",
          "lvl_num_8", "lvl_num_9"}},
        {"loot/dailyspinrewards.json", "", {"DailySpinIndex", "DailySpin", "_Daily_Spin_Tokens"}},
        {"loot/shopdailyitems.json", "", {"DailyItemsRoot", "ManaStonesDailyWeekdays", "ManaStonesDailyWeekend"}},
        {"loot/founders.json", "", {"PayingUser", "FreeUser"}},
        {"loot/house_seasons.json", "", {"SeasonRewardsDefault_Winner", "SeasonRewardsDefault_Loser"}},
        {"player/effects.json", "", {"ConsumableReward"}},
        {"player/cohorts.json", "Cohort", {"gachaad"}},
        {"player/cohorts.json", "Group", {"adafter"}},
        {"story/tutorials.json", "ID", {"arena_closed", "tutorial_push_notifications"}, "Tutorials"}};
    for (const Asked& asked : kAskedNames) {
        const std::string member = asked.member;
        Json table = sources.Verbatim(asked.file);
        if (*asked.list && table.is_object()) table = Json(table.value(asked.list, Json::array()));
        std::vector<std::pair<std::string, std::string>> others;  // places and names of rows that aren't in asked.names
        std::vector<std::string_view> missing(asked.names.begin(), asked.names.end());
        for (const auto& [row, value] : table.items()) {
            const std::string name = member.empty() ? row : value.is_object() ? value.value(member, "") : "";
            if (std::erase(missing, name) == 0) others.emplace_back(member.empty() ? row : row + "." + member, name);
        }
        for (const auto& [place, name] : others)
            if (const std::string meant = engine::DidYouMean(name, missing); !meant.empty())
                Report(asked.file, place, "the game never looks for \"" + name + "\"" + meant);
    }
}

// Checks that tutorials, battles and map nodes together start every conversation that exists, and none that is missing.
void CheckTalks(const Json& talks, const Json& tutorials, const std::vector<Chapter>& chapters) {
    std::set<std::string> ids, unheard;
    for (const Json& talk : talks.at("Dialogues")) ids.insert(talk.at("ID"));
    unheard = ids;
    const auto expect = [&](const std::string& id, const std::string& file, const std::string& place) {
        unheard.erase(id);
        if (!id.empty() && !ids.contains(id))
            Report(file, place, "there is no talk \"" + id + "\"" + engine::DidYouMean(id, ids));
    };
    const auto check = [&](const Table& battles, const Row& row, const Json& owner, const char* member) {
        expect(owner.value(member, ""), battles.name, row.name + "." + member);
    };
    if (tutorials.is_object())
        for (const Json& tutorial : tutorials.value("Tutorials", Json::array()))
            expect(tutorial.value("DialogueID", ""), "story/tutorials.json", tutorial.value("ID", "") + ".DialogueID");
    for (const Chapter& chapter : chapters)
        for (const Row& row : chapter.battles.rows) {
            check(chapter.battles, row, row.value, "dialogue_id");
            for (const char* member :
                 {"PreUnlockEventDialogueID", "PostUnlockEventDialogueID", "PostPassedEventDialogueID"})
                check(chapter.battles, row, row.value.value("Node", Json::object()), member);
        }
    for (const std::string& id : unheard) Report("talks", id, "no tutorial and no battle starts this talk");
}

// Collects the numbers in this member anywhere in a scene or template: "NodeID", or "Component.NodeID".
void FindNumbers(const Json& part, const std::string& member, std::set<int64_t>& numbers) {
    if (!part.is_structured()) return;
    for (const auto& [name, value] : part.items()) {
        if (value.is_number_integer() && (name == member || name.ends_with('.' + member)))
            numbers.insert(value.get<int64_t>());
        FindNumbers(value, member, numbers);
    }
}

// Collects the positions where side paths begin, and those of places from which a swipe can lead into a side path.
void FindForks(const Json& part, std::set<Json>& starts, std::set<Json>& forks) {
    if (part.is_object() && part.value("template", "") == "map/side_way")
        starts.insert(part.value("/children/0/position"_json_pointer, Json()));
    if (part.is_object() && part.contains("DirectionalPathSelector")) forks.insert(part.value("position", Json()));
    if (part.is_structured())
        for (const Json& inner : part) FindForks(inner, starts, forks);
}

// Checks that the scene with the land of each chapter exists, and has a node for each battle: otherwise players
// couldn't get there. The land is built along the path between its nodes, so there must be at least two.
void CheckLands(const engine::Folder& folder, const Table& map, const std::vector<Chapter>& chapters) {
    for (const Row& row : map.rows) {
        const std::string scene = row.value.value("SceneName", "");
        if (scene.empty()) continue;
        const std::string land = "bundles/" + row.value.value("BundleName", "") + "/scenes/" + scene + ".json";
        if (!folder.Exists(land)) {
            Report(map.name, row.name, "the scene with its land is missing: " + land);
            continue;
        }
        std::set<int64_t> places;
        std::set<Json> starts, forks;
        if (const auto parsed = engine::ParseAsset(folder.Read(land).bytes, land)) {
            FindNumbers(*parsed, "NodeID", places);
            FindForks(*parsed, starts, forks);
        }
        if (places.size() < 2) Report(map.name, row.name, "its land needs at least two nodes: " + land);
        for (const Json& start : starts)
            if (!forks.contains(start))
                Report(land, "map/side_way",
                       "no swipe leads to the side path that begins at " + engine::Replace(start.dump(), ",", ", ") +
                           ": the place there needs a \"DirectionalPathSelector\"");
        for (const Chapter& chapter : chapters)
            for (const Row& battle : chapter.battles.rows)
                if (row.value["PID"] == chapter.index && !places.contains(battle.value["PID"].get<int64_t>()))
                    Report(chapter.battles.name, battle.name, "this battle has no node in " + land);
    }
}

// Collects the numbers of the side battles that the world map marks, by part of the chapter. It shows only marks that
// are listed in SideNodes.
void FindMarks(const Json& part, std::map<Json, std::set<int64_t>>& numbers) {
    if (part.is_object() && part.contains("WorldMapSubsection")) {
        const Json& subsection = part["WorldMapSubsection"];
        const Json listed = subsection.value("SideNodes", Json::array());
        for (const Json& child : part.value("children", Json::array()))
            if (engine::Contains(listed, child.value("name", Json())))
                FindNumbers(child, "SideNodeID", numbers[subsection.value("SubsectionID", Json())]);
    }
    if (part.is_structured())
        for (const Json& inner : part) FindMarks(inner, numbers);
}

// Checks that the world map marks each side battle in the part of the chapter that counts its medals.
void CheckGreatMap(const engine::Folder& game, const Table& map, const std::vector<Chapter>& chapters) {
    for (const Row& row : map.rows) {
        const std::string part = "templates/" + row.value.value("WorldMapResourcePath", "") + ".json";
        if (!game.Exists(part)) continue;
        std::map<Json, std::set<int64_t>> marked;
        if (const auto parsed = engine::ParseAsset(game.Read(part).bytes, part)) FindMarks(*parsed, marked);
        for (const Chapter& chapter : chapters)
            for (const Row& battle : chapter.battles.rows) {
                const Json here = battle.value.value("Node", Json::object()).value("Subsection", Json());
                if (row.value["PID"] == chapter.index && battle.value.value("BattleType", "") == "Side" &&
                    !marked[here].contains(battle.value["PID"].get<int64_t>()))
                    Report(chapter.battles.name, battle.name,
                           "the world map doesn't show this battle in part " + here.dump() +
                               " of the chapter: assets/" + part +
                               " needs a \"world/aside\" for it there that is listed in SideNodes");
            }
    }
}

// Creatures and battles need small numbers: the player's record has a bit for each number up to the highest one.
void CheckSmallNumbers(const Table& table) {
    for (const Row& row : table.rows)
        if (row.value["PID"] > 9999)
            Report(table.name, row.name + ".PID", "write a PID up to 9999 here: the next one that is free");
}

// Checks that there is no gap between the trophies of one league and the next, and that each league has a picture, a
// badge, and a board that ranks its players at the end of a season.
void CheckLeagues(const Table& leagues, const Table& boards, const Names& names) {
    std::set<Json> ranked;
    for (const Row& board : boards.rows)
        for (const Json& category : board.value.value("Categories", Json::array())) ranked.insert(category);
    int64_t next = 0;
    for (const Row& row : leagues.rows) {
        const std::string name = row.value.value("LeagueName", "");
        if (!name.empty() && !names.pictures.contains("arena/" + name))
            Report(leagues.name, row.name, "there is no picture \"arena/" + name + "\"");
        if (!name.empty() && !names.objects.contains(name))
            Report(leagues.name, row.name, "assets/templates/arena/badges.json has no \"" + name + "\"");
        if (row.value.contains("LeagueCategory") && !ranked.contains(row.value["LeagueCategory"]))
            Report(leagues.name, row.name + ".LeagueCategory",
                   "no leaderboard in arena/season_rewards.json has this category");
        if (row.value.value("MinTrophies", int64_t{0}) != next)
            Report(leagues.name, row.name + ".MinTrophies",
                   "there must be no gap between two leagues: expected " + engine::ToText(next));
        next = row.value.value("MaxTrophies", int64_t{0}) + 1;
    }
}

// Returns all objects in a file of the game that have this member.
std::vector<Json> PartsWith(const char* member, const engine::Folder& game, const std::string& file) {
    std::vector<Json> parts;
    const std::function<void(const Json&)> look = [&](const Json& value) {
        if (value.is_object() && value.contains(member)) parts.push_back(value);
        if (value.is_structured())
            for (const Json& part : value) look(part);
    };
    if (!game.Exists(file)) return parts;
    if (const auto asset = engine::ParseAsset(game.Read(file).bytes, file)) look(*asset);
    return parts;
}

// Checks that the lists of items in currency_icons.json are complete. An item that is missing there would have neither
// a picture nor a name.
void CheckCurrencies(Sources& sources, const engine::Folder& game) {
    const std::string file = "currency_icons.json";
    std::map<std::string, std::vector<Json>> known;  // numbers, by kind; 0 stands for all that aren't listed
    for (const Json& kind : PartsWith("LootType", game, file))
        for (const Json& icon : kind.value("IconList", Json::array())) {
            Json number = icon.value("PID", Json(0));
            if (number.is_string()) number = sources.NumberOf(number.get<std::string>());
            known[kind["LootType"]].push_back(number);
        }

    constexpr const char* kEggsAndTickets = "items/eggs_and_tickets.json";
    struct Kind {
        const char *type, *table, *number;
        std::string_view only = "";  // rows of this SubCurrencyType
    };
    for (const Kind& kind : {Kind{"Consumable", "items/consumables.json", "PID"},
                             {"Rune", "items/runes.json", "PID"},
                             {"ManaStone", "items/mana_stones.json", "PID"},
                             {"Egg", kEggsAndTickets, "PID", "Egg"},
                             {"NewGachaTicket", kEggsAndTickets, "PID", "GachaTicket"},
                             {"Incubator", "items/incubators.json", "PID"},
                             {"Booster", "items/boosters.json", "PID"},
                             {"SeasonalSummon", "events/seasons.json", "SummonCurrencyIcon"},
                             {"SeasonalBoost", "events/seasons.json", "BoostCurrencyIcon"}}) {
        if (!known.contains(kind.type) || engine::Contains(known[kind.type], Json(0))) continue;
        const Table table = sources.Rows(kind.table);
        for (const Row& row : table.rows)
            if ((kind.only.empty() || row.value.value("SubCurrencyType", "") == kind.only) &&
                !engine::Contains(known[kind.type], row.value.value(kind.number, Json(0))))
                Report(kind.table, row.name + "." + kind.number,
                       "assets/" + file + " has no picture and no name for this " + kind.type);
    }
}

// Reports guests that hardly any player would see, because another one is there all the time. Only one guest of a file
// is shown at a time, usually until the end of the visit.
void CheckVisits(const Table& guests) {
    struct Visit {
        std::string guest;
        engine::DateTime from, until;
    };
    std::vector<Visit> visits;
    for (const Row& row : guests.rows) {
        const auto from = engine::ParseDate(row.value.value("AvailableFrom", ""), engine::Zone::Utc),
                   until = engine::ParseDate(row.value.value("AvailableUntil", ""), engine::Zone::Utc);
        const bool is_for_all = !row.value.contains("Conditional");
        if (from && until && is_for_all) visits.push_back({row.name, *from, *until});
    }
    std::ranges::stable_sort(visits, {}, &Visit::from);
    for (size_t i = 1; i < visits.size(); ++i)
        for (size_t before = 0; before < i; ++before)
            if (visits[before].until >= visits[i].until)
                Report(
                    guests.name, visits[i].guest + ".AvailableFrom",
                    "players would never see this guest, because " + visits[before].guest + " is there all the time");
}

// Checks that no guest costs less than nothing at the end of the visit.
void CheckDiscounts(const Table& guests) {
    for (const Row& row : guests.rows) {
        const int price = row.value.value("SummonCost", 0), discount = row.value.value("SeasonEndCostDiscont", 0);
        if (discount > price)
            Report(guests.name, row.name + ".SeasonEndCostDiscont",
                   engine::ToText(discount) + " is more than SummonCost, which is " + engine::ToText(price));
    }
}

// Checks names in the client's configuration that refer to something in the game itself: the areas of the news, the
// days of a month's calendar, and the clip of the window that asks for a rating.
void CheckPlacesOfClient(const Json& config, const engine::Folder& game) {
    const std::string file = "config/client.json";
    std::vector<std::string_view> areas = engine::EnumOf<game::PanelAreas>().Names();
    std::erase(areas, "Count");
    const Json news = config.value("LandingPanels", Json::object());
    for (const auto& [area, panels] : news.items())
        if (!engine::Contains(areas, area) && engine::ParseNumber<size_t>(area).value_or(areas.size()) >= areas.size())
            Report(file, "LandingPanels." + area,
                   "the news has no such area, only " + engine::Join(areas, ", ") + engine::DidYouMean(area, areas));

    constexpr int kDays = game::LoginCalendarDataTable::kDaysOfMonth;
    const Json days = config.value("/AutomaticContectData/Calendar/Days"_json_pointer, Json::object());
    for (const auto& [day, reward] : days.items())
        if (const int number = engine::ParseNumber<int>(day).value_or(0); number < 1 || number > kDays)
            Report(file, "AutomaticContectData.Calendar.Days." + day,
                   "a month's calendar has no such day, only 1 to " + engine::ToText(kDays));

    const std::vector<Json> question = PartsWith("clips", game, "animations/rate_app.json");
    const Json type = config.value("RateAppPopupType", Json::object());
    const std::string clip = type.value("Base", "");
    if (!question.empty() && !clip.empty() && !question[0]["clips"].contains(clip))
        Report(file, "RateAppPopupType.Base", "assets/animations/rate_app.json has no clip \"" + clip + "\"");
}

// If the condition of a pop-up tests a value that the pop-up itself stores for the player, checks that the pop-up can
// store the tested value. Otherwise a misspelt value would make the pop-up open again and again.
void CheckPopups(const Table& popups) {
    for (const Row& row : popups.rows) {
        std::map<std::string, std::set<std::string>> stored;  // by key
        const auto each = [&](std::string_view type, const auto& use) {
            const std::function<void(const Json&)> look = [&](const Json& value) {
                if (value.is_object() && value.value("$type", "") == type)
                    use(value.value("Key", ""), value.value("Value", ""));
                if (value.is_structured())
                    for (const Json& part : value) look(part);
            };
            look(row.value);
        };
        each("WriteGenericUserDataValue",
             [&](const std::string& key, const std::string& value) { stored[key].insert(value); });
        each("CompareGenericUserDataValueConditional", [&](const std::string& key, const std::string& value) {
            if (stored.contains(key) && !stored[key].contains(value))
                Report(popups.name, row.name + ".Conditional",
                       "the pop-up never sets \"" + key + "\" to \"" + value + "\"" +
                           engine::DidYouMean(value, stored[key]));
        });
    }
}

// Checks login calendars: the screen must have a sheet of their length, and each day needs a number of its own. To the
// game, 0 means no day.
void CheckSheets(const Table& sheets, const engine::Folder& game) {
    const std::vector<Json> shown = PartsWith("calendarLength", game, "templates/sheets/sheet.json");
    ForRows(sheets, [&](const Row& row) {
        const Json content = row.value.value("Content", Json::object());
        const std::string wanted = content.value("calendarLength", ""), mode = content.value("mode", "Standard");
        if (!shown.empty() && std::ranges::none_of(shown, [&](const Json& grid) {
                return grid["calendarLength"] == wanted && grid.value("calendarMode", "Standard") == mode;
            }))
            Report(sheets.name, row.name + ".Content.calendarLength",
                   "assets/templates/sheets/sheet.json has no \"" + mode + "\" sheet for \"" + wanted + "\" days");
        const Json days = row.value.value("Content", Json::object()).value("days", Json::array());
        std::set<int64_t> numbers;
        for (const Json& day : days)
            if (const int64_t number = day.value("PID", int64_t{0}); number == 0 || !numbers.insert(number).second)
                Report(sheets.name, row.name + ".Content.days", "each day needs a PID of its own, from 1");
        if (row.value.value("NumberOfDays", size_t{0}) != days.size())
            Report(sheets.name, row.name + ".NumberOfDays",
                   "expected " + engine::ToText(days.size()) + ", the number of days in Content");
        const std::string length = row.value.value("Content", Json::object()).value("calendarLength", "");
        const auto places = engine::ParseEnum<game::LoginCalendarConstants::Length>(length);
        if (places && size_t(*places) != days.size())
            Report(sheets.name, row.name + ".Content.calendarLength",
                   "\"" + length + "\" doesn't match the number of days, " + engine::ToText(days.size()));
    });
}

// Checks that each quest has a picture of what it counts. The quest for completing all others of a list has a picture
// of the list's author instead.
void CheckQuests(const Table& lists, const Names& names) {
    const auto expect = [&](const Row& row, const char* kind, const std::string& name, const auto& known) {
        if (!known.contains(name))
            Report(lists.name, row.name, std::string("there is no ") + kind + " \"" + name + "\"");
    };
    for (const Row& row : lists.rows)
        for (const Json& quest : row.value.value("Content", Json::object()).value("objectives", Json::array())) {
            const std::string counted = quest.value("QuestType", ""), words = quest.value("DescriptionLoc", "");
            const bool is_last = counted == "Completion";
            if (is_last) expect(row, "text", words + "_from", names.texts);
            if (!counted.empty()) expect(row, "picture", "errands/" + (is_last ? words : counted), names.pictures);
        }
}

// Checks that each achievement has a picture of what it counts, such as "DestroyBlocks_Fire".
void CheckAchievements(const Table& achievements, const Names& names) {
    for (const Row& row : achievements.rows) {
        const std::string counted = row.value.value("Stat", ""), details = row.value.value("Parameters", "");
        const size_t kind = details.find('|');
        const std::string picture = counted + (kind == details.npos ? "" : "_" + details.substr(kind + 1));
        if (!counted.empty() && !names.pictures.contains("errands/" + picture))
            Report(achievements.name, row.name, "there is no picture \"errands/" + picture + "\"");
    }
}

// Checks the names of the houses' reward tables. "SeasonRewards2027May_Winner" replaces the usual table in that month.
void CheckFactionSeasons(Sources& sources) {
    const std::string file = "loot/house_seasons.json", start = "SeasonRewards";
    for (const std::string& table : sources.TableNames(file)) {
        if (!table.starts_with(start)) continue;
        const size_t end = std::min(table.find('_'), table.size());
        const std::string season = table.substr(start.size(), end - start.size()), place = table.substr(end);
        const engine::DateTime month = game::ContentFactionData::GetSeasonStartTime(season);
        const bool is_month = season == engine::ToText(month.Year()) + std::string(engine::MonthName(month.Month()));
        if ((season != "Default" && !is_month) || (place != "_Winner" && place != "_Loser"))
            Report(file, table,
                   "no season of the houses uses this name; expected for example \"SeasonRewards2027May_Winner\"");
    }
}

// Checks that new players begin with records of the latest version. Otherwise their second start would upgrade these.
void CheckNewPlayer(const Json& versions, const engine::Folder& game) {
    for (const Json& player : PartsWith("_save", game, "new_player/UserData.json"))
        if (!versions.empty() && versions.back().value("SaveVersion", 1) != player["_save"])
            Report("config/versions.json", "SaveVersion",
                   "\"_save\" in assets/new_player/UserData.json must be the same number");
}

// Returns where the version that is built looks for its content.
std::string BucketName(const Json& versions) {
    const std::string file = "config/versions.json", &version = engine::Device().app_version;
    if (!versions.is_array() || versions.empty()) {
        Report(file, "", "it must list at least one version");
        return "content";
    }
    for (const Json& row : versions)
        if (row.value("Version", "") == version) return row.value("GCBucket", "content");
    const Json& last = versions.back();
    Report(file, "",
           "version " + version + " of the game has no row, so it wouldn't start. Add this one: " +
               engine::Replace(last.dump(), last.value("Version", ""), version));
    return "content";
}

void Prepare(const engine::Folder& folder, Parts parts, Sources& sources, const Json& versions,
             Publication& publication) {
    const int reports_before = ReportCount();
    CheckKinds(sources);
    const std::vector<Chapter> chapters = Chapters(sources);
    CheckKinds(chapters);
    if (ReportCount() != reports_before) return;
    const engine::Folder game(folder.Root().parent_path(), true);
    const auto pictures = Pictures(folder, game);
    Texts texts(sources, sources.Whole("config/client.json"), pictures);
    const auto objects = Objects(folder, game);
    const Json talks = Talks(sources, texts, game, objects);
    publication.AddText("client/dialogue.json", talks);
    Names names{sources,
                texts.Ids(),
                LootTableNames(sources),
                sources.TableNames("board/blocks.json"),
                sources.TableNames("board/fixed_blocks.json"),
                {},
                pictures,
                Assets(folder, game),
                objects,
                Bodies(sources.Rows("creatures.json")),
                {}};
    for (const Row& row : sources.Rows("characters.json").rows)
        names.speakers.insert(row.value.value("InterfaceID", ""));
    for (const std::string& file : sources.Files("friendlings")) names.friendlings.merge(sources.TableNames(file));

    CheckSmallNumbers(sources.Rows("creatures.json"));
    if (parts != Parts::Content) CheckObjects(folder, texts, pictures);
    CheckPainted(folder, game, names.bodies);
    CheckRowNames(folder, game, sources);
    publication.AddPlain("package/row_numbers.json", sources.Numbers());
    CheckAskedNames(sources);
    CheckFactionSeasons(sources);
    CheckLeagues(sources.Rows("arena/leagues.json"), sources.Rows("arena/season_rewards.json"), names);
    CheckAchievements(sources.Rows("player/achievements.json"), names);
    CheckSheets(sources.Rows("calendars.json"), game);
    CheckCurrencies(sources, game);
    CheckVisits(sources.Rows("events/seasons.json"));
    CheckVisits(sources.Rows("events/challenges.json"));
    CheckDiscounts(sources.Rows("events/seasons.json"));
    CheckPlacesOfClient(sources.Whole("config/client.json"), game);
    CheckNewPlayer(versions, game);
    CheckPopups(sources.Rows("events/popups.json"));
    CheckQuests(sources.Rows("quests.json"), names);
    CheckMadeUpTexts(sources, chapters, texts);
    CheckTalks(talks, sources.Whole("story/tutorials.json"), chapters);
    CheckLands(folder, sources.Rows("map/chapters.json"), chapters);
    CheckGreatMap(game, sources.Rows("map/chapters.json"), chapters);
    for (const Chapter& chapter : chapters) CheckSmallNumbers(chapter.battles);
    PublishTables(sources, names, publication);
    PublishObjects(sources, names, publication);
    PublishGroups(sources, names, publication);
    const int reports_before_battles = ReportCount();
    for (const Chapter& chapter : chapters)
        ForRows(chapter.battles,
                [&](const Row& row) { CheckMembers(row.value, chapter.battles.name, row.name, names); });
    const Ratings ratings(sources.Rows("creatures.json"), sources.Whole("config/creature_upgrades.json"));
    // Only if there were no faults: PublishBattles() would report them again for each difficulty.
    if (ReportCount() == reports_before_battles) PublishBattles(chapters, sources, ratings, publication);
    PublishEffects(sources, names, publication);
    PublishLoot(sources, names, publication);
    PublishRollTables(sources, names, publication);
    PublishFixedBlocks(sources, publication);
    PublishSounds(sources, game, publication);
    publication.AddText("config/challenges/battle_challenges.manifest",
                        {{"DataList", {{{"Filename", "config/challenges/battle_challenges.json"}}}}});
    for (const std::string_view path : EmptyLists())
        publication.AddText(std::string(path), {{"DataList", Json::array()}});
    texts.Publish(publication);
    PublishBundles(folder, publication);
    publication.AddPlain("universal/version_to_server.json", {{"VersionToServerData", versions}});
    sources.ReportUnused();
    if (parts == Parts::Game) sources.ReportMissing(Unwritten());
}

}  // namespace

std::optional<Publication::Result> Build(const engine::Folder& folder, const Keys& keys, engine::Folder& output,
                                         Parts parts) {
    const int reports_before = ReportCount();
    Sources sources(folder, NamedFiles(folder));
    if (ReportCount() != reports_before) return std::nullopt;  // these faults would cause most of the others
    const Json versions = sources.Whole("config/versions.json");
    Of<std::vector<game::VersionToServerEntry>>()(versions, "config/versions.json", false);  // only checks the file
    if (ReportCount() != reports_before) return std::nullopt;
    Publication publication(keys, BucketName(versions));
    Try("content", "", [&] { Prepare(folder, parts, sources, versions, publication); });
    if (ReportCount() != reports_before) return std::nullopt;
    const Publication::Result result = publication.Write(output);
    return ReportCount() == reports_before ? std::optional(result) : std::nullopt;
}

}  // namespace builder
