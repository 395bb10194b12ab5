/*
 * Keeps named copies of a player's records and can write them back, list them or delete them.
 * Saves lie in a store of their own under environment, caller and name, while the live records are
 * in the store that the "env" argument names. Keep reads the live records type by type into one
 * object, with the type as key, and BringBack turns these keys into record paths again. Except for
 * List, the functions answer with the text "true" or "false".
 */
#include "server/cloud/cached_saves.h"

#include <nlohmann/json.hpp>

#include "data/storage/remote_data_saver.h"
#include "engine/base/text.h"
#include "services/backend.h"

using engine::Async;
using engine::Json;
using services::RecordStore;

namespace game::cloud {
namespace {

RecordStore& Saves() {
    return RecordStore::Of("cached_saves");
}
RecordStore& Players(const Json& arguments) {
    return RecordStore::Of(arguments.at("env").get<std::string>());
}

std::string FolderOf(const std::string& caller, const Json& arguments) {
    return arguments.at("env").get<std::string>() + "/" + caller;
}
// Returns the path of a save, or an empty text if its name isn't valid.
std::string PathOfSave(const std::string& caller, const Json& arguments) {
    // A missing name counts as empty and is refused. A slash would put the save one level deeper,
    // where List wouldn't show its full name.
    const std::string name = arguments.value("saveId", "");
    const bool is_name = !engine::Trim(name).empty() && name.find('/') == std::string::npos;
    return is_name ? FolderOf(caller, arguments) + "/" + name : "";
}

Async<Json> Keep(std::string caller, Json arguments) {
    const std::string place = PathOfSave(caller, arguments);
    if (place.empty()) co_return "false";
    Json save = Json::object();
    for (const std::string_view type : RemoteDataSaver::StoredTypes())
        if (auto record = co_await Players(arguments).Get(RemoteDataSaver::PathOf(type)))
            save[std::string(type)] = std::move(*record);
    // A save of the same name is replaced.
    co_await Saves().Set(place, std::move(save));
    co_return "true";
}

// Replaces all records of the player with those in a save.
Async<Json> BringBack(std::string caller, Json arguments) {
    const std::string place = PathOfSave(caller, arguments);
    const std::optional<Json> save = place.empty() ? std::nullopt : co_await Saves().Get(place);
    if (!save) co_return "false";
    Json records = Json::object();
    // Types that the save lacks are set to null instead of being skipped. Otherwise records that
    // the player got after saving would stay among the older ones.
    for (const std::string_view type : RemoteDataSaver::StoredTypes())
        records[RemoteDataSaver::PathOf(type)] = save->value(std::string(type), Json());
    co_await Players(arguments).Update("", std::move(records));
    co_return "true";
}

Async<Json> Drop(std::string caller, Json arguments) {
    const std::string place = PathOfSave(caller, arguments);
    // The save is looked up first so that an unknown name gets "false".
    if (place.empty() || !co_await Saves().Get(place)) co_return "false";
    co_await Saves().Remove(place);
    co_return "true";
}

// Returns the names of the saves, one per line.
Async<Json> List(std::string caller, Json arguments) {
    // The folder is read as one object whose keys are the names of the saves.
    const std::optional<Json> saves = co_await Saves().Get(FolderOf(caller, arguments));
    std::string names;
    if (saves)
        for (const auto& [name, save] : saves->items()) names += (names.empty() ? "" : "\n") + name;
    co_return names;
}

}  // namespace

void ServeCachedSaves() {
    using services::backend::Serve;
    Serve("cacheUserSave", Keep);
    Serve("loadCachedSave", BringBack);
    Serve("deleteCachedSave", Drop);
    Serve("getCachedSaveList", List);
}

}  // namespace game::cloud
