#include "services/local/tree.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <span>
#include <vector>

#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/platform/main_queue.h"
#include "services/local/records_file.h"

namespace services::tree {
namespace {

// ---- Paths ----

// Returns the path as it is stored, with a "/" at the end. Throws for "user_data//": that path lacks the player's id,
// and must not mean all players.
std::string StoredPath(const std::string& path) {
    std::string place = path.ends_with('/') ? path : path + '/';
    if (place.starts_with('/') || engine::Contains(place, "//")) throw ServiceError("There is no such path: " + path);
    return place;
}

// ---- Reading ----

using Leaves = std::span<const Database::Row>;  // sorted by path

struct Child {
    std::string_view name;
    std::optional<int64_t> number;  // the value of the name, if it is a whole number
    Leaves leaves;

    // Sorts whole numbers first, by value, then texts.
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

// Most values are whole numbers, for which the JSON library is slow. Returns a discarded value for invalid JSON.
Json ReadValue(const std::string& text) {
    const std::optional<int64_t> number = NumberIn(text);
    if (!number) {
        const std::unique_ptr<Json> value = engine::ParseJson(text, "a record");
        return value ? std::move(*value) : Json(Json::value_t::discarded);
    }
    return *number < 0 ? Json(*number) : Json(uint64_t(*number));
}

// Groups leaves by the next part of their paths. The first `depth` letters are the same for all of them.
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

[[noreturn]] void ReportDamage(std::string_view path) {
    records_file::MarkDamaged();
    throw ServiceError("The records are damaged at " + std::string(path));
}

Json Build(Leaves leaves, size_t depth) {
    const auto& [path, text] = leaves.front();
    if (path.size() <= depth) {
        Json value = ReadValue(text);
        if (leaves.size() == 1 && !value.is_discarded()) return value;
        ReportDamage(path);
    }
    const std::vector<Child> children = ChildrenOf(leaves, depth);
    Json::object_t object;
    object.reserve(children.size());  // otherwise it copies whole branches when it grows
    for (const Child& child : children)
        object.emplace_back(std::string(child.name), Build(child.leaves, depth + child.name.size() + 1));
    return object;
}

std::optional<Json> Read(const std::string& place) {
    const std::vector<Database::Row> leaves = records_file::Open().Below(place);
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
    if (has_children) return;
    // All members of an object without children are null, and left out. Invalid letters, for example in a name, are
    // replaced. They must not keep a player from saving.
    leaves[place] = value.is_object() ? "{}" : value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

// Throws if a parent of a new value isn't an object: that parent would be lost.
void MakeWay(const std::string& place, ChecksummedFile::Change& change) {
    for (size_t end = place.find('/'); end + 1 < place.size(); end = place.find('/', end + 1)) {
        const std::string parent = place.substr(0, end + 1);
        const std::optional<std::string> leaf = records_file::Open().At(parent);
        if (!leaf) continue;
        if (leaf != "{}") throw ServiceError(parent + " is a single value, so it has no " + place);
        change.Remove(parent);
    }
}

// Writes only the values that have changed: callers mostly save whole records, with one or two new values in them.
void Replace(const std::string& place, const Json& value, ChecksummedFile::Change& change) {
    Values leaves;
    if (!value.is_null()) {
        MakeWay(place, change);
        AddLeaves(leaves, place, value);
    }
    for (const auto& [path, text] : records_file::Open().Below(place)) {
        const auto leaf = leaves.find(path);
        if (leaf == leaves.end())
            change.Remove(path);
        else if (leaf->second == text)
            leaves.erase(leaf);
    }
    for (const auto& [path, text] : leaves) change.Put(path, text);
}

// ---- Callbacks after changes ----

struct Watcher {
    std::string place;
    std::shared_ptr<bool> listening;
    std::function<void(const News&)> call;
    std::optional<Json> told;
    bool is_new = true;
    bool is_waiting = false;  // a callback in the next frame is pending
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

// Makes all changes, or none.
void Write(const Changes& changes) {
    ChecksummedFile::Change change(records_file::Open());
    for (const auto& [place, value] : changes) Replace(place, *value, change);
    change.Commit();
    for (const auto& [place, value] : changes) HasChanged(place);
}

}  // namespace

std::optional<Json> Get(const std::string& path) {
    return Read(StoredPath(path));
}

void Set(const std::string& path, const Json& value) {
    Write({{StoredPath(path), &value}});
}

void Update(const std::string& path, const Json& children) {
    const std::string place = StoredPath(path);
    if (children.is_null()) return;
    if (!children.is_object()) throw ServiceError("An update of " + place + " must name its children");
    Changes changes;
    for (const auto& [key, value] : children.get_ref<const Json::object_t&>()) {
        if (key.empty()) throw ServiceError("An update of " + place + " has a child without a name");
        changes.emplace_back(StoredPath(place + key), &value);
    }
    Write(changes);
}

Subscription Watch(const std::string& path, std::function<void(const News&)> call) {
    const auto listening = std::make_shared<bool>(true);
    watchers.push_back(std::make_shared<Watcher>(StoredPath(path), listening, std::move(call)));
    TellSoon(watchers.back());
    return Subscription(listening);
}

}  // namespace services::tree
