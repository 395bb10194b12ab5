#include "devtools/record_check.h"

#include <cmath>
#include <map>
#include <nlohmann/json.hpp>

#include "data/layer/data_layer.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "persistence/fablecrest_orvane_accounts.h"
#include "server/core/player_records.h"

namespace game {
namespace {

constexpr double kApart = 900;  // seconds

// Which team is chosen stays with the game, and so does what everybody has packed before he packs something himself.
// Who has chosen neither a face nor a team for the arena has one there, too.
bool StaysWithGame(const std::string& path, const engine::Json& known) {
    return path == "/_active_team" || path.starts_with("/_equippedConsumables") ||
           ((path == "/_avatar" || path == "/_teams") && known == "");
}

// Client and server each note when something ends. After a lost connection that differs by minutes.
bool IsSame(const engine::Json& here, const engine::Json& there) {
    if (here.is_number_float() && there.is_number()) return std::abs(here.get<double>() - there.get<double>()) < kApart;
    return here == there;
}

using Differences = std::vector<std::string>;

template <class T>
engine::Async<Differences> Compare(PlayerRecords server, std::shared_ptr<T> record) {
    Differences differences;
    const std::shared_ptr<T> known_record = co_await server.FindData<T>();
    const engine::Json here = engine::Json::parse(engine::ToJson(*record)).flatten();
    const engine::Json there =
        known_record ? engine::Json::parse(engine::ToJson(*known_record)).flatten() : engine::Json::object();
    for (const auto& [path, value] : here.items()) {
        const engine::Json known = there.value(path, engine::Json());
        if (!StaysWithGame(path, known) && !IsSame(value, known))
            differences.push_back(path + ": " + value.dump() + " in his game, " + known.dump() + " on the server");
    }
    for (const auto& [path, value] : there.items())
        if (!StaysWithGame(path, value) && !here.contains(path))
            differences.push_back(path + ": " + value.dump() + " only on the server");
    co_return differences;
}

// Creature by creature, by the number that the server gave it.
engine::Async<Differences> CompareCreatures(PlayerRecords server) {
    std::map<int, std::string> here, there;
    for (const auto& one : (co_await server.LoadData<MonsterInitData>())->DataList)
        there[one->mid] = engine::ToJson(*one);
    for (const auto& [id, one] : DataLayer::Instance()->PlayerMonsterInitData) here[id] = engine::ToJson(*one);
    Differences differences;
    for (const auto& [id, creature] : here)
        if (there[id] != creature)
            differences.push_back("creature " + creature + " in his game, " + there[id] + " on the server");
    for (const auto& [id, creature] : there)
        if (!here.contains(id)) differences.push_back("creature " + creature + " only on the server");
    co_return differences;
}

}  // namespace

engine::Async<Differences> CompareRecords() {
    const DataLayer& data = *DataLayer::Instance();
    const PlayerRecords server(OrvaneAccounts::UserID());
    Differences all;
    for (const Differences& differences :
         {co_await Compare(server, data.UserGameData), co_await Compare(server, data.UserCurrencyData),
          co_await Compare(server, data.UserKeyData), co_await Compare(server, data.UserBoosterData),
          co_await Compare(server, data.PvPData), co_await CompareCreatures(server)})
        all.insert(all.end(), differences.begin(), differences.end());
    server.GiveUp();
    co_return all;
}

}  // namespace game
