/*
 * Turns each record of the client and its counterpart on the server into flat JSON, and lists the
 * fields that differ as readable lines. kRecords holds pointers to members of DataLayer; the type
 * of each pointer selects the overload of Compare that fetches a single record or a whole list
 * from the server. Both end in the field-by-field Compare, which is the one place where
 * differences are judged. CompareRecords waits for the client's lists first, then joins the
 * results in the order of kRecords.
 */
#include "devtools/record_check.h"

#include <cmath>
#include <nlohmann/json.hpp>
#include <tuple>

#include "data/layer/data_layer.h"
#include "data/records/monster_init_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_message.h"
#include "data/records/user_pvp_data.h"
#include "server/core/player_records.h"
#include "start/fablecrest_orvane_accounts.h"

namespace game {
namespace {

constexpr double kTimeTolerance = 900;  // seconds

// Returns whether a difference is expected. The chosen team and the items that are packed by default are known to the
// client only. The server also lacks the arena's avatar and teams until the client has sent them.
bool IsExpected(const std::string& path, const engine::Json& known) {
    return path == "/_active_team" || path.starts_with("/_equippedConsumables") ||
           ((path == "/_avatar" || path == "/_teams") && known == "");
}

// Client and server each store when something ends, as a float. After a lost connection, these times differ by minutes.
bool IsSame(const engine::Json& here, const engine::Json& there) {
    // The type on the client's side decides: a float may be off by less than the tolerance, so
    // 1000.0 matches 1600 but not 1900. Integers, strings and flags have to be equal.
    if (here.is_number_float() && there.is_number())
        return std::abs(here.get<double>() - there.get<double>()) < kTimeTolerance;
    return here == there;
}

using Differences = std::vector<std::string>;

// Compares field by field. A record that is missing on one side has no fields there.
template <class T>
void Compare(const T* client, const T* server, const std::string& name, Differences& differences) {
    // Flattening gives one entry for each leaf, with its whole path as the key, such as
    // "/_equippedConsumables/0". That is why IsExpected can match a nested field by the beginning
    // of its path.
    const auto fields_of = [](const T* record) {
        return record ? engine::Json::parse(engine::ToJson(*record)).flatten() : engine::Json::object();
    };
    const engine::Json here = fields_of(client), there = fields_of(server);
    for (const auto& [path, value] : here.items()) {
        // A path that the server lacks reads as null, so it is reported as "null on the server",
        // unless the client's value is null too.
        const engine::Json known = there.value(path, engine::Json());
        if (!IsExpected(path, known) && !IsSame(value, known))
            differences.push_back(name + path + ": " + value.dump() + " in the game, " + known.dump() +
                                  " on the server");
    }
    // Only paths that the client lacks are left for this pass; a field present on both sides was
    // judged above and must not be listed twice.
    for (const auto& [path, value] : there.items())
        if (!IsExpected(path, value) && !here.contains(path))
            differences.push_back(name + path + ": " + value.dump() + " only on the server");
}

// For a member that holds one record. The server's handle is taken by value, so the coroutine has
// its own copy while it is suspended.
template <class T>
engine::Async<Differences> Compare(PlayerRecords server, std::shared_ptr<T> DataLayer::* record) {
    const std::shared_ptr<T> known = co_await server.FindData<T>();
    Differences differences;
    Compare((DataLayer::Instance()->*record).get(), known.get(), std::string(engine::TypeOf<T>().Name()), differences);
    co_return differences;
}

template <class K, class T>
engine::Async<Differences> Compare(PlayerRecords server, ObservableDictionary<K, T> DataLayer::* list) {
    // Pairs the client's record (first) with the server's (second) by database key. A key known to
    // one side only leaves a null pointer on the other, which the field-by-field Compare accepts.
    // The pointers don't own anything: "known" has to outlive the comparison, and nothing may be
    // awaited between collecting the client's pointers and using them.
    std::map<std::string, std::pair<const T*, const T*>> pairs;
    const auto known = co_await server.LoadData<T>();
    for (const auto& record : known->DataList) pairs[record->DBKey()].second = record.get();
    for (const auto& [id, record] : DataLayer::Instance()->*list) pairs[record->DBKey()].first = record.get();
    Differences differences;
    for (const auto& [key, pair] : pairs)
        Compare(pair.first, pair.second, std::string(engine::TypeOf<T>().Name()) + " " + key, differences);
    co_return differences;
}

template <class... T>
bool AreLoaded() {
    return (DataLayer::Instance()->DataLoadFinished<T>() && ...);
}

// All stored records of a player, except the receipts of the device's store: only the server knows these.
constexpr std::tuple kRecords{
    &DataLayer::UserGameData,     &DataLayer::UserCurrencyData,       &DataLayer::UserKeyData,
    &DataLayer::UserBoosterData,  &DataLayer::UserChallengeEventData, &DataLayer::UserDailySubscriptionData,
    &DataLayer::PvPData,          &DataLayer::PlayerMonsterInitData,  &DataLayer::PlayerAchievements,
    &DataLayer::PlayerQuests,     &DataLayer::PlayerDrafts,           &DataLayer::PlayerIncubators,
    &DataLayer::PlayerGenerators, &DataLayer::PendingRewards,         &DataLayer::Messages,
    &DataLayer::PAUConversionData};

// Only the type of the argument matters, so names can be had before there is a DataLayer instance.
template <class T>
std::string_view NameOf(std::shared_ptr<T> DataLayer::*) {
    return engine::TypeOf<T>().Name();
}
template <class K, class T>
std::string_view NameOf(ObservableDictionary<K, T> DataLayer::*) {
    return engine::TypeOf<T>().Name();
}

}  // namespace

std::vector<std::string_view> ComparedTypes() {
    return std::apply([](auto... record) { return std::vector{NameOf(record)...}; }, kRecords);
}

engine::Async<Differences> CompareRecords() {
    // A list that is still loading would look like records that exist only on the server.
    co_await engine::Until(
        AreLoaded<MonsterInitData, PlayerAchievementData, PlayerQuestData, PlayerTBDraftData, PlayerIncubatorData,
                  PlayerGeneratorData, PendingRewardsData, UserMessage, PlayerPAUConversionData>);
    const PlayerRecords server(OrvaneAccounts::UserID());
    // All comparisons are created before the first is awaited. Awaiting them in turn keeps the
    // report in the order of kRecords, whichever finishes first.
    const auto comparisons =
        std::apply([&](auto... record) { return std::vector{Compare(server, record)...}; }, kRecords);
    Differences all;
    for (const auto& comparison : comparisons) {
        const Differences differences = co_await comparison;
        all.insert(all.end(), differences.begin(), differences.end());
    }
    // Comes after the last co_await, as the comparisons read through copies of this handle.
    server.Rollback();
    co_return all;
}

}  // namespace game
