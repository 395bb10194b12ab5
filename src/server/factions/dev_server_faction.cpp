/*
 * Keeps each player's contribution in their UserData and passes it on to the cloud, which counts
 * for the whole house. New points enter the record as both added and unreported; after the push,
 * Report sends them and then lowers the unreported number in a fresh load of the record. Points
 * whose report never finished stay there until ReportWhatIsLeft sends them. Standings come the
 * other way: GetFactionData has the cloud update them, loads them and trims them to the latest
 * seasons.
 */
#include "server/factions/dev_server_faction.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "data/messages/events.h"
#include "data/records/user_data.h"
#include "data/storage/remote_data_saver.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"
#include "online/exponential_fall_off.h"
#include "server/cloud/factions.h"
#include "server/core/dev_server.h"
#include "start/fablecrest_orvane_accounts.h"

namespace game {

SERVER_CLASS(DevServerFaction)

namespace {

constexpr size_t kSeasons = 5;  // GetFactionData returns only the latest seasons; older ones are no longer rewarded

engine::Async<engine::Json> Load(std::string path) {
    const auto found = co_await ExponentialFallOff(
        [=] { return RemoteDataSaver::Instance()->LoadDataDictionary(path); },
        {.errorType = ErrorType::ServerBackendConnectionFailure, .callingFunctionName = "GetFactionData"});
    // A missing dictionary, or one that isn't an object, becomes {}, so callers can use contains()
    // and items() without a check.
    co_return found && found->is_object() ? *found : engine::Json::object();
}

// Reads counts by house, such as {"1126841000": 12}.
std::vector<PIDToCount> Counts(const engine::Json& counts) {
    std::vector<PIDToCount> factions;
    if (!counts.is_object()) return factions;
    for (const auto& [pid, count] : counts.items())
        if (const auto number = engine::ParseNumber<unsigned>(pid); number && count.is_number())
            factions.push_back({*number, count.get<int>()});
    return factions;
}

// Finds the player's entry for the season or adds one, so a first contribution needs no setup.
// Changes through the reference go straight into the record.
PlayerFactionData& Season(UserData& user, const std::string& id) {
    for (const auto& season : user.FactionPointsBySeason)
        if (season->Season == id) return *season;
    auto& season = *user.FactionPointsBySeason.emplace_back(NewRecord<PlayerFactionData>());
    season.Season = id;
    return season;
}

struct Contribution {
    std::string season;
    int total = 0, unreported = 0;
};

// Reports the player's contribution to the cloud. This includes the total, so a repeated report adds nothing.
engine::Async<void> Report(std::string userID, unsigned faction, Contribution added) {
    const CloudFunction add = FablecrestOrvaneAccounts::TypedInstance()->GetFactionAddPointsFunction();
    const engine::Json arguments = {
        {"fid", engine::ToText(faction)}, {"season", added.season}, {"in", added.unreported}, {"total", added.total}};
    co_await ExponentialFallOff(
        [=] { return add.CallAsync(arguments); },
        {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = "AsyncAddFactionPoints"});
    const PlayerRecords player(userID);
    const auto user = co_await player.LoadData<UserData>();
    PlayerFactionData& season = Season(*user, added.season);
    // The player may have earned more during the call. If 100 points are now added and 30
    // unreported, and this report covered a total of 80, then 100 - 80 leaves 20. Because of min,
    // a late reply for an older total can't raise the number again.
    season.PointsUnreported = std::min<int>(season.PointsUnreported, season.PointsAdded - added.total);
    co_await player.PushData();
}

// Takes its arguments by value because AddFactionReputation starts it without awaiting it, so
// references could outlive what they point to.
engine::Async<void> ReportAndTellPlayer(std::string userID, unsigned faction, Contribution added, int amount) {
    co_await Report(std::move(userID), faction, added);
    Dispatcher::Send(MFactionAddedUpdate::SMsg{.Amount = amount, .Season = added.season});
}

}  // namespace

engine::Async<std::shared_ptr<FactionData>> DevServerFaction::GetFactionData() {
    const std::string month = ContentFactionData::GetCurrentSeasonID();  // the month may end while this waits
    co_await ExponentialFallOff(
        [] { return cloud::UpdateFactions(); },
        {.errorType = ErrorType::ServerBackendConnectionFailure, .callingFunctionName = "UpdateFactions"});
    auto data = NewRecord<FactionData>();
    const engine::Json seasons = co_await Load("factions/seasons");
    // Without an entry for this month, the older seasons are left out too, so the reward check
    // finds none and marks none as claimed.
    if (seasons.contains(month))
        for (const auto& [id, points] : seasons.items()) data->Seasons.push_back({id, Counts(points)});
    data->Members = Counts(co_await Load("factions/members"));

    const auto start = [](const FactionSeason& season) {
        return ContentFactionData::GetSeasonStartTime(season.SeasonID);
    };
    std::erase_if(data->Seasons, [&](const FactionSeason& season) { return start(season) > TimerManager::UtcNow(); });
    // Sort by start time before cutting, or the wrong seasons would be dropped: as text,
    // "2021April" comes before "2021March". Future seasons are already gone, so they don't use up
    // places.
    std::ranges::stable_sort(data->Seasons, std::greater(), start);
    if (data->Seasons.size() > kSeasons) data->Seasons.resize(kSeasons);
    co_return data;
}

engine::Async<void> DevServerFaction::AddFactionMember(unsigned faction) {
    const CloudFunction add = FablecrestOrvaneAccounts::TypedInstance()->GetFactionAddMemberFunction();
    const engine::Json arguments = {{"fid", engine::ToText(faction)}};
    co_await ExponentialFallOff(
        [=] { return add.CallAsync(arguments); },
        {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = "AsyncAddFactionMember"});
}

engine::Async<void> DevServerFaction::AddFactionReputation(PlayerRecords player, int amount,
                                                           std::shared_ptr<FactionData> standings) {
    if (!standings) standings = co_await GetFactionData();
    const auto user = co_await player.LoadData<UserData>();
    const unsigned faction = user->faction;
    if (faction == 0) co_return;
    if (!ContentLayer::GetDataObject<ContentFactionData>(faction))
        co_return DevServer::SendDBAccessError(ErrorType::FactionInvalidFaction);
    const std::string season = ContentFactionData::GetCurrentSeasonID();
    amount = standings->CountFor(faction, amount);
    user->FactionTotalAdded += amount;
    PlayerFactionData& mine = Season(*user, season);
    mine.PointsAdded += amount;
    mine.PointsUnreported += amount;
    // Carries everything unreported, not just this amount: with 15 left from before and 10 new, it
    // reports 25.
    const Contribution added{.season = season, .total = mine.PointsAdded, .unreported = mine.PointsUnreported};
    // Must wait for the push, since Report calculates from the stored record. If that still had 90
    // points added and the total here was 100, PointsUnreported would become -10.
    player.AfterPush([=, id = player.UserID()] { ReportAndTellPlayer(id, faction, added, amount); });
}

engine::Async<void> DevServerFaction::ReportWhatIsLeft(std::string userID) {
    const PlayerRecords player(userID);
    const auto user = co_await player.LoadData<UserData>();
    const unsigned faction = user->faction;
    std::vector<Contribution> left;
    for (const auto& season : user->FactionPointsBySeason)
        if (faction != 0 && season->PointsUnreported > 0)
            left.push_back({season->Season, season->PointsAdded, season->PointsUnreported});
    // Report loads the same UserData through its own handle, so let go of it here first. The loop
    // needs only the copies in `left`; don't use `user` after this.
    player.Rollback();
    for (const Contribution& added : left) co_await Report(userID, faction, added);
}

}  // namespace game
