/*
 * Reads and writes players' records in the record store. The writers that take a type get their
 * folder from PathOf, while LoadDataDictionary, SaveChanges and the listeners take paths from the
 * caller. Initialise has to run first: it sets DefaultDatabase, which reads, writes and new
 * listeners use without a test. Failures aren't caught here, so they reach whoever awaits the
 * call.
 */
#include "persistence/remote_data_saver.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "persistence/orvane_accounts.h"
#include "persistence/server_connector.h"

namespace game {

SYSTEM(RemoteDataSaver)

namespace {

struct Place {
    std::string_view type, folder;
};
// A new type of record needs a row here, or PathOf throws.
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

constexpr std::string_view kDebugEntry = "DebugEntry";  // left in some lists by hand

}  // namespace

void RemoteDataSaver::Initialise() {
    // The environment's name, such as "QA", picks the store.
    DefaultDatabase = &services::RecordStore::Of(std::string(engine::EnumName(ServerConnector::Env())));
}

std::string RemoteDataSaver::PathOf(std::string_view type) {
    const Place* place = std::ranges::find(kPlaces, type, &Place::type);
    if (place == std::end(kPlaces)) throw std::invalid_argument(std::string(type) + " has no place in the database");
    // UserID is read at the call, so the path belongs to whoever is signed in then; somebody has
    // to be.
    return std::string(place->folder) + "/" + OrvaneAccounts::UserID() + "/";
}

// ---- Writing ----

engine::Async<void> RemoteDataSaver::SaveData(std::string type, std::string jsonData) {
    // Both arguments are made before Set is called, so an unknown type or a text that isn't JSON
    // throws before anything is written.
    co_await DefaultDatabase->Set(PathOf(type), engine::Json::parse(jsonData));
}
engine::Async<void> RemoteDataSaver::SaveListChanges(std::string type, engine::Json children) {
    co_await DefaultDatabase->Update(PathOf(type), std::move(children));
}
engine::Async<void> RemoteDataSaver::ClearData(std::string type) {
    co_await DefaultDatabase->Remove(PathOf(type));
}
engine::Async<void> RemoteDataSaver::SaveChanges(engine::Json changesByPath) {
    co_await DefaultDatabase->Update("", std::move(changesByPath));
}

// ---- Reading ----

engine::Async<std::optional<engine::Json>> RemoteDataSaver::LoadDataDictionary(std::string path) {
    return DefaultDatabase->Get(std::move(path));
}

void RemoteDataSaver::ForEachRow(const std::optional<engine::Json>& rows,
                                 const std::function<void(const std::string& key, const engine::Json& row)>& call) {
    // No value and a value that isn't an object, such as an array, both count as an empty list.
    if (!rows || !rows->is_object()) return;
    for (const auto& [key, row] : rows->items())
        if (key != kDebugEntry) call(key, row);
}

void RemoteDataSaver::RegisterForDBAdditions(const std::string& listener, const std::string& path, Added call) {
    const std::string key = listener + path;
    // A second registration of the same pair is ignored together with its callback. Without the
    // test, the path would be subscribed again and the first subscription replaced.
    if (!RegisteredAdditionListeners.contains(key))
        RegisteredAdditionListeners[key] = DefaultDatabase->OnChildAdded(path, std::move(call));
}
void RemoteDataSaver::UnregisterForDBAdditions(const std::string& listener, const std::string& path) {
    // Needs the same listener and path as the registration. An unknown pair does nothing, and a
    // removed one can be registered anew.
    RegisteredAdditionListeners.erase(listener + path);
}

}  // namespace game
