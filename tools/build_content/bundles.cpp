/*
 * Packs each folder in bundles/ into one file, lists those files with their hashes and
 * dependencies, and checks that names in the JSON files refer to something that exists.
 * Pictures(), Assets(), Objects() and Bodies() gather the known names from the game's folder and
 * the bundles. CheckObjects() and CheckPainted() look names up in such sets, so the pictures and
 * bodies must be gathered before these checks run. ForTexts() walks the JSON for the two checks
 * that go by member. Faults go to Report() with a path and, where known, a place, and the loops
 * then go on, so one run can show many faults.
 */
#include "bundles.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>
#include <ranges>
#include <set>

#include "bodies/body.h"
#include "content/bundles/bundle_cache.h"
#include "content/localisation/text_localiser.h"
#include "engine/base/contains.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/draw/sprite.h"
#include "engine/scene/asset_check.h"
#include "engine/scene/atlas.h"
#include "engine/scene/bundle.h"
#include "things/thing.h"

namespace builder {
namespace {

struct Packed {
    // `file` holds the packed bytes themselves, not a path.
    std::string name, file;
    std::vector<std::string> marks;  // texts by which other files refer to its contents
};

// Returns texts by which other files refer to what is in this folder: "icons/" begins the names of pictures in the
// atlas icons, and "template:card" or "template": "card" names a template.
std::vector<std::string> MarksOf(const engine::Folder& folder) {
    std::vector<std::string> marks;
    for (const std::string& path : folder.List()) {
        // Without a slash, find() gives npos and the sum wraps to 0, so the name then starts at
        // the beginning. "templates/arena/badges.json" gives "arena/badges": folders below the
        // first stay in the name.
        const size_t start = path.find('/') + 1;
        const std::string name = path.substr(start, path.rfind('.') - start);
        if (path.starts_with("atlases/")) marks.push_back(name + "/");
        if (!path.starts_with("templates/")) continue;
        // The closing quote ends the name, so the mark for "card" doesn't match a reference to
        // "card_big".
        marks.push_back("template:" + name + "\"");
        marks.push_back("\"template\": \"" + name + "\"");
    }
    return marks;
}

// Calls `step` for all texts in a file, with the object or picture and the member to which each belongs.
using TextStep = std::function<void(const std::string& place, const std::string& member, const std::string& text)>;
// The place is the "name" of the nearest object around the text that has one. Until a name is
// found, the key in the outermost object stands in: in {"Shop": {"icon": "a"}} the text "a" has
// the place "Shop" and the member "icon". Elements of an array keep the member that holds the
// array, as their own keys are only indices. Numbers, booleans and nulls are skipped.
void ForTexts(const Json& value, const std::string& place, const std::string& member, const TextStep& step) {
    if (value.is_string()) return step(place, member, value.get<std::string>());
    const bool has_name = value.is_object() && value.contains("name") && value["name"].is_string();
    const std::string own = has_name ? value["name"].get<std::string>() : place;
    for (const auto& [key, part] : value.items())
        if (part.is_structured() || part.is_string())
            ForTexts(part, own.empty() && value.is_object() ? key : own, value.is_array() ? member : key, step);
}

}  // namespace

void PublishBundles(const engine::Folder& sources, Publication& publication) {
    std::set<std::string> names;
    for (const std::string& path : sources.List("bundles")) {
        const std::vector<std::string> parts = engine::Split(path, '/');
        // A path is split as bundles, NAME, file, so fewer than three parts means that the file
        // lies directly in bundles/.
        if (parts.size() < 3) Report(path, "", "this file doesn't belong to a bundle; move it to bundles/NAME/");
        if (path.ends_with(".json") && !engine::ParseAsset(sources.Read(path).bytes, path))
            Report(path, "", "this isn't valid JSON, see above");
        // The set keeps one entry for each bundle however many files it has, and sorts them, so
        // the published list has the same order on each run.
        names.insert(parts[1]);
    }

    // All bundles are packed before the list is made, because finding the dependencies of one
    // needs the marks of all the others.
    std::vector<Packed> bundles;
    for (const std::string& name : names) {
        const engine::Folder folder(sources.PathOf("bundles/" + name), true);
        bundles.push_back({engine::ToLower(name) + "_bundle", engine::PackFolder(folder), MarksOf(folder)});
    }

    Json list = Json::array();
    for (const Packed& bundle : bundles) {
        // NameHash depends only on the name, and the file is published under it. Hash depends on
        // the bytes, so it changes when the contents do.
        game::AssetBundleInfo info{
            .Name = bundle.name, .NameHash = engine::Md5(bundle.name), .Hash = engine::Md5(bundle.file)};
        // This searches the packed bytes, so it relies on PackFolder() leaving the texts readable
        // in them. If a bundle has atlases/icons.json, each other bundle whose bytes contain
        // "icons/" depends on it. Only direct dependencies are listed, not those of the
        // dependencies.
        for (const Packed& other : bundles) {
            const auto is_named = [&](const std::string& mark) { return engine::Contains(bundle.file, mark); };
            // A bundle usually contains its own marks too, so it must be left out or it would
            // depend on itself.
            if (&other != &bundle && std::ranges::any_of(other.marks, is_named))
                info.Dependencies.push_back(engine::Md5(other.name));
        }
        publication.AddBundle(info.NameHash, bundle.file);
        list.push_back(*engine::ParseJson(engine::ToJson(info)));
    }
    publication.AddText("config/bundles/android/assetbundle_info.json", {{"DataList", list}});
}

// Names have the form "icons/egg": the atlas file without its folder and extension, then the
// picture.
std::unordered_set<std::string> Pictures(const engine::Folder& sources, const engine::Folder& game) {
    std::unordered_set<std::string> pictures;
    const auto read = [&](const engine::Folder& folder, const std::string& path) {
        const auto sprites =
            engine::FromAsset<engine::OrderedMap<std::string, std::string>>(folder.Read(path).bytes, path);
        if (!sprites) return Report(path, "", "an atlas must have a text for each picture");
        // The part before "atlases/" is empty for the game's own atlases and "bundles/Arena/" for
        // one in that bundle, so files are looked up next to the atlas first.
        const std::string bundle = path.substr(0, path.rfind("atlases/"));
        for (const auto& [name, look] : *sprites) {
            // The name is added before its look is checked, so a picture with a faulty look is
            // reported here and CheckObjects() doesn't report it again as missing.
            pictures.insert(std::filesystem::path(path).stem().string() + "/" + name);
            // The file name runs from after "file:" to the first space: "file:a/b.png 0 0" gives
            // "a/b.png". Without a space the count is huge and substr() takes the rest.
            const std::string file = look.starts_with("file:") ? look.substr(5, look.find(' ') - 5) : "";
            const bool is_there = file.empty() ? bool(engine::Sprite::Parse(look))  // Parse() logs what is wrong
                                               : folder.Exists(bundle + file) || game.Exists(file);
            if (!is_there) Report(path, name, "this picture can't be shown");
        }
    };
    for (const std::string& path : game.List("atlases")) read(game, path);
    for (const std::string& path : sources.List("bundles"))
        if (engine::Contains(path, "/atlases/") && path.ends_with(".json")) read(sources, path);
    return pictures;
}

// Holds paths without ".json", as well as the folder of each bundle. Files in a bundle are added
// as if they lay in the game's folder, without the bundle's own path.
std::unordered_set<std::string> Assets(const engine::Folder& sources, const engine::Folder& game) {
    std::unordered_set<std::string> assets;
    const auto add = [&](const std::string& path) {  // "templates/arena/badges.json"
        if (path.ends_with(".json")) assets.insert(path.substr(0, path.size() - 5));
    };
    for (const char* folder : {"templates", "scenes"})
        for (const std::string& path : game.List(folder)) add(path);
    for (const std::string& path : sources.List("bundles")) {
        // sizeof counts the terminating zero, so it is 8, the length of "bundles/", and the search
        // begins at the bundle's name. "bundles/Arena/templates/card.json" adds "bundles/Arena"
        // and "templates/card".
        const size_t end = path.find('/', sizeof "bundles");
        assets.insert(path.substr(0, end));
        if (end != path.npos) add(path.substr(end + 1));
    }
    return assets;
}

// Collects names by searching the raw text instead of parsing it, so it depends on the files
// having exactly one space after the colon.
std::unordered_set<std::string> Objects(const engine::Folder& sources, const engine::Folder& game) {
    std::unordered_set<std::string> objects;
    const auto read = [&](const engine::Folder& folder, const std::string& path) {
        // There is no opening quote, so that a key such as "panel.name" matches as well.
        constexpr std::string_view kStart = "name\": \"";  // the member "name", or a path that ends with it
        const std::string text = path.ends_with(".json") ? folder.Read(path).bytes : "";
        for (size_t at = text.find(kStart); at != text.npos; at = text.find(kStart, at)) {
            at += kStart.size();
            objects.insert(text.substr(at, text.find('"', at) - at));
        }
    };
    for (const char* folder : {"templates", "scenes"})
        for (const std::string& path : game.List(folder)) read(game, path);
    for (const std::string& path : sources.List("bundles")) read(sources, path);
    return objects;
}

// Accepts a known name, or one of the listed beginnings followed by digits. "Battle12" is cut at 6
// to "Battle" and passes, while plain "Battle" has no digits and must be among the objects.
bool IsObject(const std::unordered_set<std::string>& objects, const std::string& name) {
    static const std::unordered_set<std::string> numbered = {
        "Column", "LeftTabButton", "TeamPanelButton", "Battle", "Consumable_", "GachaPanel_", "PanelButton_"};
    const size_t number = name.find_last_not_of("0123456789") + 1;
    return objects.contains(name) || (number < name.size() && numbered.contains(name.substr(0, number)));
}

// A creature has a body if it is painted in code or if its row has a "Body" that isn't empty.
std::unordered_set<std::string> Bodies(const Table& monsters) {
    const std::vector<std::string> painted = bodies::AllCreatures();
    std::unordered_set<std::string> bodies(painted.begin(), painted.end());
    for (const Row& monster : monsters.rows)
        if (!monster.value.value("Body", "").empty()) bodies.insert(monster.name);
    return bodies;
}

void CheckObjects(const engine::Folder& sources, const Texts& texts, const std::unordered_set<std::string>& pictures) {
    // Without this, directory_iterator would throw if there is no bundles folder.
    if (sources.List("bundles").empty()) return;
    // An empty result means no fault. Objects without a localiser, or with an empty text ID, pass.
    const engine::ObjectCheck has_text = [&](const engine::Object& object) -> std::string {
        const auto* localiser = object.Get<game::TextLocaliser>();
        return localiser && !localiser->localisedID.empty() ? texts.FaultOnScreen(localiser->localisedID) : "";
    };
    std::map<std::string, std::shared_ptr<engine::Bundle>> bundles;  // all open at once: some use others
    for (const auto& folder : std::filesystem::directory_iterator(sources.PathOf("bundles")))
        bundles[folder.path().filename().string()] = engine::Bundle::Open(folder);
    // Shared by all bundles, so a picture that several of them lack is reported once, for the
    // first in order of name.
    std::set<std::string> missing;
    for (const auto& [name, bundle] : bundles) {
        // The log already has these faults.
        CountReports(int(engine::CheckObjects(bundle->Files(), {has_text}).size()));
        for (const std::string& picture : engine::MissingSprites())
            if (!pictures.contains(picture) && missing.insert(picture).second)
                Report("bundles/" + name, "",
                       "there is no picture \"" + picture + "\"" + engine::DidYouMean(picture, pictures));
    }
}

// Both folders are checked by member, but with opposite rules: the game's files may name a row,
// which must be in the right table, while bundles must have the number already. Numbers aren't
// texts, so ForTexts() passes over them.
void CheckRowNames(const engine::Folder& sources, const engine::Folder& game, const Sources& rows) {
    // All members of the type RowNumber, and the files with the rows that each can name.
    static const std::unordered_map<std::string_view, std::string_view> kTables = {
        {"ContentPID", "shop/"},
        {"PossiblePIDs", "shop/"},
        {"SubCurrencyID", "items/eggs_and_tickets.json"},
        {"PID", "items/"},
        {"DraftPIDs", "drafts/drafts.json"}};
    // Calls `check(place, table, name)` for each name of a row in a file.
    const auto for_names = [](const engine::Folder& folder, const std::string& path, const auto& check) {
        // Files from List() exist, but currency_icons.json is added to the list by hand and may be
        // absent.
        if (!path.ends_with(".json") || !folder.Exists(path)) return;
        const auto asset = engine::ParseAsset(folder.Read(path).bytes, path);
        if (!asset) return;
        ForTexts(*asset, "", "", [&](const std::string& place, const std::string& member, const std::string& text) {
            // Only the part after the last dot counts, so "Offer.ContentPID" is looked up as
            // "ContentPID". Without a dot, npos + 1 is 0 and the whole member is used.
            const auto table = kTables.find(std::string_view(member).substr(member.rfind('.') + 1));
            if (table != kTables.end()) check(place + "." + member, std::string(table->second), text);
        });
    };
    std::vector<std::string> files = {"currency_icons.json"};
    for (const char* folder : {"scenes", "templates"})
        for (const std::string& path : game.List(folder)) files.push_back(path);
    for (const std::string& path : files)
        for_names(game, path, [&](const std::string& place, const std::string& table, const std::string& name) {
            // The table is only the beginning of a path: "shop/" accepts a row from any file in
            // that folder, "items/eggs_and_tickets.json" just from that one.
            if (!rows.ThingWith(rows.NumberOf(name)).starts_with(table))
                Report("assets/" + path, place,
                       "assets/content/" + table + " has no row \"" + name + "\"" +
                           engine::DidYouMean(name, std::views::keys(rows.Numbers())));
        });
    for (const std::string& path : sources.List("bundles"))
        for_names(sources, path, [&](const std::string& place, const std::string&, const std::string& name) {
            Report(path, place, "a bundle needs the number of the row \"" + name + "\", not its name");
        });
}

void CheckPainted(const engine::Folder& sources, const engine::Folder& game,
                  const std::unordered_set<std::string>& bodies) {
    // Each thing is known by three names: its own, and with "_up" or "_down" after it.
    std::unordered_set<std::string> painted;
    for (const std::string& thing : things::AllThings())
        for (const char* arrow : {"", "_up", "_down"}) painted.insert(thing + arrow);
    struct Kind {
        std::string_view start;
        // A reference, so the sets must outlive the table. Both do: one is a parameter and the
        // other a local declared before it.
        const std::unordered_set<std::string>& known;
        const char* fault;
    };
    const Kind kinds[] = {{"painted:tile,", bodies, "has no body"},    {"painted:body,", bodies, "has no body"},
                          {"painted:bust,", bodies, "has no body"},    {"painted:face,", bodies, "has no body"},
                          {"painted:speaker,", bodies, "has no body"}, {"painted:thing,", painted, "isn't painted"}};
    const auto check = [&](const std::string& path, const std::string& place, const std::string& member,
                           const std::string& text) {
        // These members name a creature, unless their text is a picture.
        const bool is_figure = (member == "creature" || member.ends_with("Figure.creature")) && !text.empty() &&
                               text.find_first_of(":/") == text.npos;
        // A bare creature name gets the beginning of a body, so the loop below checks it like a
        // full look. A text with ":" or "/" is already a look or a picture and stays as it is.
        const std::string look = is_figure ? "painted:body," + text : text;
        for (const Kind& kind : kinds) {
            if (!look.starts_with(kind.start)) continue;
            const size_t start = kind.start.size();
            // The name ends at the first "+", comma or space: "painted:tile,dragon+gold" is
            // checked as "dragon". Without any of these it runs to the end of the text.
            const std::string name = look.substr(start, look.find_first_of("+, ", start) - start);
            if (!kind.known.contains(name))
                Report(path, place, "\"" + name + "\" " + kind.fault + engine::DidYouMean(name, kind.known));
        }
    };
    const auto read = [&](const engine::Folder& folder, const std::string& path) {
        if (!path.ends_with(".json")) return;
        const auto asset = engine::ParseAsset(folder.Read(path).bytes, path);
        if (asset)
            ForTexts(*asset, "", "", [&](const std::string& place, const std::string& member, const std::string& text) {
                check(path, place, member, text);
            });
    };
    for (const char* folder : {"animations", "atlases", "scenes", "templates"})
        for (const std::string& path : game.List(folder)) read(game, path);
    for (const std::string& path : sources.List("bundles")) read(sources, path);
}

}  // namespace builder
