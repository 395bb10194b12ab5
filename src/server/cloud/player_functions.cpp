// Cloud functions about new players, feedback and the houses. They run in the same process: see services/backend.h.

#include <nlohmann/json.hpp>

#include "data/records/user_data.h"
#include "data/storage/remote_data_saver.h"
#include "engine/base/date.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"
#include "server/cloud/factions.h"
#include "server/cloud/new_player_record.h"
#include "services/backend.h"

using engine::Async;
using engine::Json;
using services::RecordStore;

namespace game {

// A missing file and one that can't be parsed both give null, so callers can't tell them apart.
Json NewPlayerRecord(std::string_view type) {
    const std::string file = "new_player/" + std::string(type) + ".json";
    const engine::FileContent content = engine::Package().Read(file);
    const auto record = content ? engine::ParseAsset(content.bytes, file) : nullptr;
    return record ? *record : Json();
}

namespace {

// ---- A new player ----

// Replaces all records of the caller with those of a new player.
Async<Json> ResetUser(std::string caller, Json arguments) {
    // The whole set is put together before anything is written. If the check of the user record
    // below throws, the player still has the old records.
    Json save = Json::object();
    for (const std::string_view type : RemoteDataSaver::StoredTypes())
        save[RemoteDataSaver::PathOf(type)] = NewPlayerRecord(type);
    Json& user = save.at(RemoteDataSaver::PathOf<UserData>());
    if (!user.is_object()) throw services::ServiceError("new_player/UserData.json is missing or damaged");
    // The time is stored in milliseconds since the Unix epoch, hence the factor of 1000.
    user["_saveCreationTime"] = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() * 1000;
    co_await RecordStore::Of(arguments.at("env").get<std::string>()).Update("", save);
    co_return nullptr;
}

// ---- Feedback and reports from players ----

Async<Json> Keep(std::string folder, std::string caller, Json letter) {
    // With the time first, from year to millisecond, letters sort by age. The caller's ID keeps
    // letters apart that two players send in the same millisecond.
    const std::string time = engine::FormatDate(engine::UtcNow(), "yyyy-MM-dd HH:mm:ss fff");
    co_await RecordStore::Of("letters").Set(folder + "/" + time + " " + caller, std::move(letter));
    co_return "received";
}
Async<Json> TakeFeedback(std::string caller, Json arguments) {
    return Keep("feedback", std::move(caller), arguments.at("userMessage"));
}
Async<Json> TakeReport(std::string caller, Json arguments) {
    return Keep("names", std::move(caller), arguments.at("profaneName"));
}

// ---- The houses, which all players share ----

Async<Json> Add(std::string environment, std::string path, int amount) {
    // Held until the function ends, because the count is read and then written. UpdateFactions
    // takes the same lock for these records.
    const std::shared_ptr<void> turn = co_await cloud::LockFactions();
    RecordStore& records = RecordStore::Of(environment);
    const std::optional<Json> before = co_await records.Get(path);
    co_await records.Set(path, cloud::CountOf(before.value_or(0)) + amount);
    co_return nullptr;
}

services::backend::Function AddMember(std::string environment) {
    return [=](std::string, Json arguments) {
        return Add(environment, "factions/members/" + arguments.at("fid").get<std::string>(), 1);
    };
}
// `total` is what this player has contributed in the season so far. If the same report comes twice, because a reply was
// lost or the game was killed, the second one adds nothing.
Async<Json> TakePoints(std::string environment, std::string caller, Json arguments) {
    // The lock must cover both reads and the update, or two reports could start from the same
    // count.
    const std::shared_ptr<void> turn = co_await cloud::LockFactions();
    RecordStore& records = RecordStore::Of(environment);
    const std::string season = arguments.at("season").get<std::string>();
    const int amount = arguments.at("in").get<int>(), total = arguments.at("total").get<int>();
    const std::string faction = "factions/seasons/" + season + "/" + arguments.at("fid").get<std::string>(),
                      giver = "factions/givers/" + season + "/" + caller;
    // Without a record of this giver, everything before this report counts as known. With a total
    // of 50 and an amount of 10, known is 40 and the house gets 10. If the next report to arrive
    // has a total of 75, the house gets 25, whatever its amount says, so a lost report is made up
    // for.
    const int known = cloud::CountOf((co_await records.Get(giver)).value_or(total - amount));
    if (total <= known) co_return nullptr;
    const int points = cloud::CountOf((co_await records.Get(faction)).value_or(0));
    // Both values go into one update. If the house got its points without the giver's new total
    // being stored, a repeated report would add them again.
    co_await records.Update("", {{faction, points + total - known}, {giver, total}});
    co_return nullptr;
}

services::backend::Function AddReputation(std::string environment) {
    return [=](std::string caller, Json arguments) {
        return TakePoints(environment, std::move(caller), std::move(arguments));
    };
}

// The functions are registered while the program initialises its static objects, so nothing has to
// call this. For the houses, the environment is fixed by the function's name: addFactionMemberQA
// always writes to "QA". ResetUser takes it from its arguments instead.
const bool served = [] {
    using services::backend::Serve;
    Serve("resetUserSaveVersion20", ResetUser);
    Serve("sendUserFeedback", TakeFeedback);
    Serve("reportProfaneName", TakeReport);
    for (const auto& [players, environment] : {std::pair("Live", "LIVE"), {"QA", "QA"}, {"Dev", "DEV"}}) {
        Serve(std::string("addFactionMember") + players, AddMember(environment));
        Serve(std::string("addFactionReputation") + players, AddReputation(environment));
    }
    return true;
}();

}  // namespace
}  // namespace game
