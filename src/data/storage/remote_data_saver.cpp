/*
 * Maps each stored type to a folder in the cloud database, and runs reads, writes and
 * subscriptions on the one store that Initialise selects. Initialise must come first, because
 * Database() throws until then. Writers that take a type build the path with PathOf, while
 * SaveChanges expects full paths; they all return early while ProhibitDataPersistance is set.
 * Subscriptions are held in two maps, keyed by listener type and path.
 */
#include "data/storage/remote_data_saver.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"

namespace game {

SYSTEM(RemoteDataSaver)

namespace {

struct Place {
    std::string_view type, folder;
};
// The type strings must equal the names that engine::TypeOf gives, because PathOf<T>() searches
// this table with them. Changing a folder would put the records already stored there out of reach.
constexpr Place kPlaces[] = {
    {"UserData", "user_data"},
    {"UserCurrencyData", "user_currency"},
    {"MonsterInitData", "user_monster_collection"},
    {"PendingTransactionConfirmation", "user_pending_transactions"},
    {"PlayerAchievementData", "user_achievements"},
    {"PendingRewardsData", "user_pending_rewards"},
    {"PlayerQuestData", "user_quests"},
    {"UserMessage", "user_messages"},
    {"PlayerIncubatorData", "user_incubators"},
    {"PlayerGeneratorData", "user_generators"},
    {"PlayerTBDraftData", "user_drafts"},
    {"PlayerPAUConversionData", "user_pau_conversion"},
    {"UserPvPData", "user_pvp_data"},
    {"UserBoosterData", "user_booster_data"},
    {"UserChallengeEventData", "user_challenge_event_data"},
    {"UserKeyData", "user_keys"},
    {"UserDailySubscriptionData", "user_daily_subscription"},
};

constexpr std::string_view kDebugEntry = "DebugEntry";  // developers have left such entries in some lists

}  // namespace

// Creating this exception already marks the database as damaged, whether or not it is caught.
// DefaultDatabase must be set by then; in LoadData it is, as the read before has gone through
// Database().
DamagedRecord::DamagedRecord(const std::string& what) : std::runtime_error(what + " can't be read") {
    RemoteDataSaver::Instance()->DefaultDatabase->MarkDamaged();
}

void RemoteDataSaver::Initialise() {
    DefaultDatabase = &services::RecordStore::Of(std::string(engine::EnumName(ServerConnector::Env())));
}

services::RecordStore& RemoteDataSaver::Database() const {
    if (!DefaultDatabase) throw std::logic_error("The database is used before the player has signed in");
    return *DefaultDatabase;
}

// The slash at the end lets callers append a further path directly: "user_keys/7/" and "a" give
// "user_keys/7/a". An unknown type throws, so nothing is written to a wrong folder.
std::string RemoteDataSaver::PathOf(std::string_view type) {
    const Place* place = std::ranges::find(kPlaces, type, &Place::type);
    if (place == std::end(kPlaces)) throw std::invalid_argument(std::string(type) + " has no place in the database");
    return std::string(place->folder) + "/" + OrvaneAccounts::UserID() + "/";
}

// The views point to string literals, so they stay valid after the call.
std::vector<std::string_view> RemoteDataSaver::StoredTypes() {
    std::vector<std::string_view> types;
    for (const Place& place : kPlaces) types.push_back(place.type);
    return types;
}

// ---- Writing ----

engine::Async<void> RemoteDataSaver::SaveData(std::string type, std::string jsonData, std::string additionalPath) {
    if (OrvaneAccounts::ProhibitDataPersistance) co_return;
    // Malformed text makes the parser throw before anything reaches the store.
    co_await Database().Set(PathOf(type) + additionalPath, engine::Json::parse(jsonData));
}
engine::Async<void> RemoteDataSaver::SaveListChanges(std::string type, engine::Json children,
                                                     std::string additionalPath) {
    if (OrvaneAccounts::ProhibitDataPersistance) co_return;
    co_await Database().Update(PathOf(type) + additionalPath, std::move(children));
}
engine::Async<void> RemoteDataSaver::ClearData(std::string type) {
    if (OrvaneAccounts::ProhibitDataPersistance) co_return;
    co_await Database().Remove(PathOf(type));
}
engine::Async<void> RemoteDataSaver::SaveChanges(engine::Json changesByPath) {
    if (OrvaneAccounts::ProhibitDataPersistance) co_return;
    // With an empty path, the keys of the changes count from the root of the database.
    co_await Database().Update("", std::move(changesByPath));
}

// ---- Reading ----

engine::Async<std::optional<engine::Json>> RemoteDataSaver::LoadDataDictionary(std::string path) {
    auto value = co_await Database().Get(path);
    if (!value) engine::LogDebug("snapshot null for path: " + path);
    co_return value;
}

engine::Async<std::optional<engine::Json>> RemoteDataSaver::LoadDataListDictionary(std::string path) {
    auto rows = co_await Database().Get(std::move(path));
    // The check is needed because erasing by key throws if the value isn't an object.
    if (rows && rows->is_object()) rows->erase(kDebugEntry);
    co_return rows;
}

engine::Async<std::string> RemoteDataSaver::LoadText(std::string path) {
    if (path.empty()) co_return "";  // an empty path would load the records of all players
    const auto value = co_await Database().Get(std::move(path));
    // A value that exists never dumps to empty text, so LoadData can take "" for a missing record.
    co_return value ? value->dump() : "";
}

void RemoteDataSaver::ForEachRow(const std::optional<engine::Json>& rows,
                                 const std::function<void(const std::string& key, const engine::Json& row)>& call) {
    // Missing rows, or a value that isn't an object, count as an empty list.
    if (!rows || !rows->is_object()) return;
    for (const auto& [key, row] : rows->items())
        if (key != kDebugEntry) call(key, row);
}

// ---- Listening to changes ----

void RemoteDataSaver::AddListener(const std::string& key, const std::string& path, Added call) {
    // The test comes before subscribing, so the first handler for a key stays in place.
    if (!RegisteredAdditionListeners.contains(key))
        RegisteredAdditionListeners[key] = Database().OnChildAdded(path, std::move(call));
}
// Changes have a map of their own, so one listener type can follow both additions and changes at
// the same path.
void RemoteDataSaver::AddListener(const std::string& key, const std::string& path, Changed call) {
    if (!RegisteredChangeListeners.contains(key))
        RegisteredChangeListeners[key] = Database().OnValueChanged(path, std::move(call));
}

}  // namespace game
