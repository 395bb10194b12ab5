// Cheats that store copies of all records in the cloud under a name, and restore them later.

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "online/exponential_fall_off.h"
#include "online/server_connector.h"
#include "server/cheats/dev_server_cheats.h"
#include "server/core/dev_server.h"
#include "start/fablecrest_orvane_accounts.h"

using engine::Async;

namespace game {
namespace {

using Accounts = FablecrestOrvaneAccounts;

// Without a save name, saveId is left out altogether; the request for the list of saves uses this.
engine::Json RequestArguments(const std::string& user, const std::string& save = {}) {
    engine::Json arguments = {{"userId", user}, {"env", engine::EnumName(ServerConnector::Env())}};
    if (!save.empty()) arguments["saveId"] = save;
    return arguments;
}

// Returns an empty text if the accounts haven't started yet, or if the answer isn't a text.
Async<std::string> Call(std::string name, CloudFunction function, engine::Json arguments) {
    // The empty text works as a failure for the callers: IsTrue turns it into false, and a list of
    // saves comes out empty.
    if (!function) co_return "";
    // The lambda captures the function and the arguments by value, so each attempt sends the same
    // request and none depends on the parameters of this coroutine.
    const engine::Json answer =
        co_await ExponentialFallOff([=] { return function.CallAsync(arguments); },
                                    {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = name});
    co_return answer.is_string() ? answer.get<std::string>() : "";
}

// Accepts any capitalisation, such as "True". Every other text counts as a failure, including the
// empty one from Call.
bool IsTrue(const std::string& answer) {
    return engine::ToLower(answer) == "true";
}

// The AsyncSend methods below use TypedInstance() without a check, so each handler has to await
// this before it calls one of them.
Async<void> WaitForAccounts() {
    co_await engine::Until([] { return Accounts::TypedInstance() != nullptr; });
}

}  // namespace

// The callback runs once, after the answer has arrived and before this coroutine ends. A caller
// that awaits the coroutine can therefore read the result straight afterwards.
Async<void> DevServerCheats::AsyncSendCacheCurrentSave(std::string userID, std::string saveID,
                                                       std::function<void(bool)> cacheSaveCallback) {
    cacheSaveCallback(
        IsTrue(co_await Call("AsyncSendCacheCurrentSave", Accounts::TypedInstance()->GetCacheUserSaveFunction(),
                             RequestArguments(userID, saveID))));
}
// Passes the answer on as one unparsed text, unlike the other three requests, which reduce theirs
// to true or false.
Async<void> DevServerCheats::AsyncSendGetCachedSaveList(std::string userID,
                                                        std::function<void(std::string)> saveListCallback) {
    saveListCallback(co_await Call("AsyncSendGetCachedSaveList", Accounts::TypedInstance()->GetCachedSaveListFunction(),
                                   RequestArguments(userID)));
}
// Only asks the cloud to restore the save. Keeping the records in memory from being stored over it
// is up to the caller, as Serve for MCheatLoadCachedSave does.
Async<void> DevServerCheats::AsyncSendLoadCachedSave(std::string userID, std::string saveID,
                                                     std::function<void(bool)> loadSaveCallback) {
    loadSaveCallback(
        IsTrue(co_await Call("AsyncSendLoadCachedSave", Accounts::TypedInstance()->GetLoadCachedSaveFunction(),
                             RequestArguments(userID, saveID))));
}
Async<void> DevServerCheats::AsyncSendDeleteCachedSave(std::string userID, std::string saveID,
                                                       std::function<void(bool)> saveDeleteCallback) {
    saveDeleteCallback(
        IsTrue(co_await Call("AsyncSendDeleteCachedSave", Accounts::TypedInstance()->GetDeleteCachedSaveFunction(),
                             RequestArguments(userID, saveID))));
}

CheatReply<MCheatCacheCurrentSave> DevServerCheats::Serve(MCheatCacheCurrentSave::CMsg request, PlayerRecords player) {
    MCheatCacheCurrentSave::SMsg reply;
    co_await WaitForAccounts();
    // The lambda refers to the local `reply`. That works because the call is awaited, so this
    // frame outlives the callback.
    co_await AsyncSendCacheCurrentSave(player.UserID(), request.SaveId, [&](bool done) { reply.Success = done; });
    co_return reply;
}

CheatReply<MCheatGetCachedSaveList> DevServerCheats::Serve(MCheatGetCachedSaveList::CMsg request,
                                                           PlayerRecords player) {
    // The filter is only sent back with the reply. It isn't part of the cloud request and isn't
    // applied to the names here.
    MCheatGetCachedSaveList::SMsg reply{.Filter = request.Filter};
    co_await WaitForAccounts();
    co_await AsyncSendGetCachedSaveList(player.UserID(),
                                        [&](std::string names) { reply.SaveNameList = std::move(names); });
    co_return reply;
}

// The records in memory belong to the previous save, and must not overwrite the loaded one. So nothing is stored until
// the game has reloaded.
CheatReply<MCheatLoadCachedSave> DevServerCheats::Serve(MCheatLoadCachedSave::CMsg request, PlayerRecords player) {
    MCheatLoadCachedSave::SMsg reply;
    co_await WaitForAccounts();
    // Must be set before the request, because records could otherwise be stored while the cloud is
    // restoring the save.
    OrvaneAccounts::ProhibitDataPersistance = true;
    co_await AsyncSendLoadCachedSave(player.UserID(), request.SaveId, [&](bool done) { reply.Success = done; });
    // If loading failed, the records in memory are still the valid ones, so storing is allowed
    // again. After a success the flag stays set.
    OrvaneAccounts::ProhibitDataPersistance = reply.Success;
    co_return reply;
}

CheatReply<MCheatDeleteCachedSave> DevServerCheats::Serve(MCheatDeleteCachedSave::CMsg request, PlayerRecords player) {
    MCheatDeleteCachedSave::SMsg reply;
    co_await WaitForAccounts();
    // Stays false in the reply unless the cloud answers "true", so an unexpected answer is
    // reported as a failure.
    co_await AsyncSendDeleteCachedSave(player.UserID(), request.SaveId, [&](bool done) { reply.Success = done; });
    co_return reply;
}

CheatReply<MPvPFindRegion> DevServerCheats::Serve(MPvPFindRegion::CMsg, PlayerRecords player) {
    // A missing answer and an empty region are treated alike: both end in the error below.
    const std::string region = (co_await DevServer::SendFindRegionRequest(player.UserID())).value_or("");
    if (!region.empty()) {
        DeveloperMode::Tell("The player's region is " + region + ".");  // the console covers the pop-up
        co_return MPvPFindRegion::SMsg{.CountryCode = region};
    }
    engine::LogError("failed to find Region !! ");
    DeveloperMode::Tell("The player's region can't be found.");
    // There is no region to put into a reply, so none is returned; the player is told by the
    // message above.
    co_return std::nullopt;
}

}  // namespace game
