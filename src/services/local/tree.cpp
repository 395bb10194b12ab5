#include "services/local/tree.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <span>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/platform/main_queue.h"
#include "services/local/database.h"

namespace services::tree {
namespace {

constexpr const char* kFile = "cloud.db";
constexpr const char* kLastStart = "cloud.last_start.db";  // as it was then
constexpr const char* kDamaged = "cloud.damaged.db";       // kept for whoever can still read it
constexpr const char* kIsOlderCopy = "is_older_copy/";     // a row, until somebody has been told

// One row for each single value, under its path with a "/" at the end. So all that lies below a path is one range of
// rows, and a write costs as much as it changes. Whoever kills the program loses nothing with these settings; a power
// cut may cost the last seconds.
constexpr const char* kSetup =
    "PRAGMA journal_mode = WAL;"
    "PRAGMA synchronous = NORMAL;"
    "CREATE TABLE IF NOT EXISTS leaf (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID;";

std::unique_ptr<Database> OpenSound() {
    auto database = std::make_unique<Database>(kFile, kSetup);
    const auto faults = database->Run("PRAGMA quick_check(1)");
    if (faults.empty() || faults[0].first != "ok") throw DamagedFile(std::string(kFile) + " is damaged");
    return database;
}

// A power cut can also leave an empty file.
bool HasContent(const char* file) {
    std::error_code error;
    const auto size = std::filesystem::file_size(engine::PlayerData().PathOf(file), error);
    return !error && size > 0;
}

void Copy(const char* from, const char* to) {
    const engine::FileContent file = engine::PlayerData().Read(from);
    const engine::FileStatus status = file ? engine::PlayerData().WriteCopy(to, file.bytes) : engine::FileStatus(file);
    if (!status) engine::LogWarning(status.text);
}

// A bad disk or a power cut must not lock the player out for good: he goes on from his last start. Killed on the way,
// this begins again.
void GoBackToLastStart(const std::string& reason) {
    engine::Folder& data = engine::PlayerData();
    const engine::FileContent last = data.Read(kLastStart), damaged = data.Read(kFile);
    if (!last) throw ServiceError(last.text);
    // Going back once more would cost the file that is kept.
    if (damaged.bytes == last.bytes) throw ServiceError(reason + ", and so is that of the last start");
    const bool is_there = !damaged.bytes.empty();
    engine::LogError(reason + ". The game goes on from the last start" +
                     (is_there ? std::string(". What is left of it is in ") + kDamaged : ""));
    if (is_there) Copy(kFile, kDamaged);
    for (const char* rest : {"-wal", "-shm"})  // they belong to the damaged file
        if (const auto status = data.Delete(std::string(kFile) + rest); !status) throw ServiceError(status.text);
    if (const auto status = data.Write(kFile, last.bytes); !status) throw ServiceError(status.text);
}

void KeepCopy(Database& database) {
    if (engine::PlayerData().Root().empty()) return;
    try {
        database.Run("PRAGMA wal_checkpoint(TRUNCATE)");  // now all is in the one file
        Copy(kFile, kLastStart);
    } catch (const ServiceError& error) {
        engine::LogWarning(error.what());  // the copy of the start before is still there
    }
}

std::unique_ptr<Database> OpenFile() {
    std::unique_ptr<Database> database;
    try {
        // Opened, it would pass for a new one.
        if (!HasContent(kFile) && HasContent(kLastStart)) throw DamagedFile(std::string(kFile) + " is gone");
        database = OpenSound();
    } catch (const DamagedFile& damage) {
        if (!HasContent(kLastStart)) throw;
        GoBackToLastStart(damage.what());
        database = OpenSound();
        database->Run("INSERT OR REPLACE INTO leaf VALUES (?, 'true')", {kIsOlderCopy});
    }
    KeepCopy(*database);
    return database;
}

Database& File() {
    static std::unique_ptr<Database> database;
    static int opened = -1;
    if (opened != engine::PlayerDataOpened()) {
        database = nullptr;
        database = OpenFile();
        opened = engine::PlayerDataOpened();
    }
    return *database;
}

// ---- Paths ----

// As it stands in the file. A missing part, such as the id of nobody, must not turn one player's path into that of all.
std::string Place(const std::string& path) {
    std::string place = path.ends_with('/') ? path : path + '/';
    if (place.starts_with('/') || engine::Contains(place, "//")) throw ServiceError("There is no such path: " + path);
    return place;
}

// ---- Reading ----

std::vector<Database::Row> ReadLeaves(const std::string& place) {
    std::string end = place;
    end.back() = '/' + 1;
    return File().Run("SELECT path, value FROM leaf WHERE path >= ? AND path < ? ORDER BY path", {place, end});
}

using Leaves = std::span<const Database::Row>;  // sorted by path

struct Child {
    std::string_view name;
    std::optional<int64_t> number;  // that the name is
    Leaves leaves;

    // Whole numbers first, by value, then texts.
    bool operator<(const Child& other) const {
        if (number && other.number) return *number < *other.number;
        return number || other.number ? number.has_value() : name < other.name;
    }
};

std::optional<int64_t> NumberIn(std::string_view name) {
    if (name.empty() || name[0] > '9') return std::nullopt;
    const std::optional<int64_t> number = engine::ParseNumber<int64_t>(name);
    return number && engine::ToText(*number) == name ? number : std::nullopt;
}

// The library takes its time for each text, and most are whole numbers. Discarded when it is none.
Json ReadValue(const std::string& text) {
    const std::optional<int64_t> number = NumberIn(text);
    if (!number) return Json::parse(text, nullptr, false);
    return *number < 0 ? Json(*number) : Json(uint64_t(*number));
}

// Of leaves that share the first `depth` letters of their paths.
std::vector<Child> ChildrenOf(Leaves leaves, size_t depth) {
    std::vector<Child> children;
    while (!leaves.empty()) {
        const std::string_view path = leaves.front().first;
        const std::string_view name = path.substr(depth, path.find('/', depth) - depth);
        const std::string_view start = path.substr(0, depth + name.size() + 1);
        size_t count = 1;
        while (count < leaves.size() && leaves[count].first.starts_with(start)) ++count;
        children.push_back({name, NumberIn(name), leaves.first(count)});
        leaves = leaves.subspan(count);
    }
    std::sort(children.begin(), children.end());
    return children;
}

Json Build(Leaves leaves, size_t depth) {
    const auto& [path, text] = leaves.front();
    if (path.size() <= depth) {
        Json value = ReadValue(text);
        if (leaves.size() == 1 && !value.is_discarded()) return value;
        throw ServiceError(std::string(kFile) + " is damaged at " + path);
    }
    const std::vector<Child> children = ChildrenOf(leaves, depth);
    Json::object_t object;
    object.reserve(children.size());  // when it grows, it copies whole branches
    for (const Child& child : children)
        object.emplace_back(std::string(child.name), Build(child.leaves, depth + child.name.size() + 1));
    return object;
}

std::optional<Json> Read(const std::string& place) {
    const std::vector<Database::Row> leaves = ReadLeaves(place);
    if (leaves.empty()) return std::nullopt;
    return Build(leaves, place.size());
}

// ---- Writing ----

using Values = std::map<std::string, std::string>;  // by path

void AddLeaves(Values& leaves, const std::string& place, const Json& value) {
    bool has_children = false;
    if (value.is_object()) {
        for (const auto& [key, child] : value.items()) {
            if (child.is_null()) continue;
            if (key.empty() || engine::Contains(key, "/")) throw ServiceError("There is no such path: " + place + key);
            AddLeaves(leaves, place + key + '/', child);
            has_children = true;
        }
    }
    // One broken letter in a name must not keep a player from saving.
    if (!has_children) leaves[place] = value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

// What lies on the way to a new value must be an object. Anything else would be lost.
void MakeWay(const std::string& place) {
    for (size_t end = place.find('/'); end + 1 < place.size(); end = place.find('/', end + 1)) {
        const std::string parent = place.substr(0, end + 1);
        const auto leaf = File().Run("SELECT value FROM leaf WHERE path = ?", {parent});
        if (leaf.empty()) continue;
        if (leaf[0].first != "{}") throw ServiceError(parent + " is a single value, so it has no " + place);
        File().Run("DELETE FROM leaf WHERE path = ?", {parent});
    }
}

// Records are mostly saved whole, with one or two new values in them. Only these are written.
void Replace(const std::string& place, const Json& value) {
    Values leaves;
    if (!value.is_null()) {
        MakeWay(place);
        AddLeaves(leaves, place, value);
    }
    for (const auto& [path, text] : ReadLeaves(place)) {
        const auto leaf = leaves.find(path);
        if (leaf == leaves.end())
            File().Run("DELETE FROM leaf WHERE path = ?", {path});
        else if (leaf->second == text)
            leaves.erase(leaf);
    }
    for (const auto& [path, text] : leaves) File().Run("INSERT OR REPLACE INTO leaf VALUES (?, ?)", {path, text});
}

// ---- News ----

struct Watcher {
    std::string place;
    std::shared_ptr<bool> listening;
    std::function<void(const News&)> call;
    std::optional<Json> told;
    bool is_new = true;
    bool is_waiting = false;  // for the next frame
};

std::vector<std::shared_ptr<Watcher>> watchers;

void Tell(Watcher& watcher) {
    watcher.is_waiting = false;
    if (!*watcher.listening) return;
    std::optional<Json> now = Read(watcher.place);
    if (!std::exchange(watcher.is_new, false) && now == watcher.told) return;
    const std::optional<Json> before = std::exchange(watcher.told, now);
    watcher.call({before, now, *watcher.listening});
}

void TellSoon(const std::shared_ptr<Watcher>& watcher) {
    if (std::exchange(watcher->is_waiting, true)) return;
    engine::PostToMain([watcher] { Tell(*watcher); });
}

void HasChanged(const std::string& place) {
    std::erase_if(watchers, [](const auto& watcher) { return !*watcher->listening; });
    for (const auto& watcher : watchers)
        if (place.starts_with(watcher->place) || watcher->place.starts_with(place)) TellSoon(watcher);
}

using Changes = std::vector<std::pair<std::string, const Json*>>;  // by place

// All or nothing.
void Write(const Changes& changes) {
    Transaction transaction(File());
    for (const auto& [place, value] : changes) Replace(place, *value);
    transaction.Commit();
    for (const auto& [place, value] : changes) HasChanged(place);
}

}  // namespace

void Open() {
    File();
}

bool TakeNewsOfOlderCopy() {
    const bool is_news = !ReadLeaves(kIsOlderCopy).empty();
    if (is_news) File().Run("DELETE FROM leaf WHERE path = ?", {kIsOlderCopy});
    return is_news;
}

std::optional<Json> Get(const std::string& path) {
    return Read(Place(path));
}

void Set(const std::string& path, const Json& value) {
    Write({{Place(path), &value}});
}

void Update(const std::string& path, const Json& children) {
    const std::string place = Place(path);
    if (children.is_null()) return;
    if (!children.is_object()) throw ServiceError("An update of " + place + " must name its children");
    Changes changes;
    for (const auto& [key, value] : children.get_ref<const Json::object_t&>()) {
        if (key.empty()) throw ServiceError("An update of " + place + " has a child without a name");
        changes.emplace_back(Place(place + key), &value);
    }
    Write(changes);
}

Subscription Watch(const std::string& path, std::function<void(const News&)> call) {
    const auto listening = std::make_shared<bool>(true);
    watchers.push_back(std::make_shared<Watcher>(Place(path), listening, std::move(call)));
    TellSoon(watchers.back());
    return Subscription(listening);
}

}  // namespace services::tree
