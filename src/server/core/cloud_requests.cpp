/*
 * Sends the server's requests to the cloud functions, and turns each answer into text or nullopt.
 * The public methods choose a function as a pointer to a getter of the accounts object, and hand
 * it to Ask, some of them through AskAbout or AddFakePlayers, which build the usual arguments. Ask
 * makes the call through ExponentialFallOff, which gets the request's name to report failures. No
 * state is kept between requests.
 */
#include <nlohmann/json.hpp>

#include "online/clock/timer_manager.h"
#include "online/exponential_fall_off.h"
#include "online/server_connector.h"
#include "server/core/dev_server.h"
#include "start/fablecrest_orvane_accounts.h"

namespace game {
namespace {

using Accounts = FablecrestOrvaneAccounts;
using GetFunction = CloudFunction (Accounts::*)() const;

// The environment is sent by its name, not by its number, so renaming a value of the enum changes
// what the cloud functions receive.
engine::Json Environment() {
    return engine::EnumName(ServerConnector::Env());
}

// Some cloud functions have one version for the live game and another for all other environments.
GetFunction ForPlayers(GetFunction live, GetFunction others) {
    // The test is for LIVE alone, so an environment that is added to the enum gets the functions
    // for the others until it is handled here.
    return ServerConnector::Env() == OrvaneEnvironment::LIVE ? live : others;
}

// This is a coroutine, so it takes its parameters by value: a reference could dangle once it is
// suspended. If `is_dispensable` is true, a request that finally fails is dropped instead of
// ending the game.
DevServer::Answer Ask(std::string name, GetFunction get, engine::Json arguments, bool is_dispensable = false) {
    const CloudFunction function = (Accounts::TypedInstance()->*get)();
    const engine::Json answer = co_await ExponentialFallOff(
        [=] { return function.CallAsync(arguments); },
        {.errorType = ErrorType::CloudFunctionCall, .callingFunctionName = name, .isOptional = is_dispensable});
    // An empty text is still an answer, and differs from nullopt. Null, numbers and objects become
    // nullopt.
    co_return answer.is_string() ? std::optional(answer.get<std::string>()) : std::nullopt;
}

// This isn't a coroutine: the arguments are built before it returns, so `userID` may be a
// reference.
DevServer::Answer AskAbout(std::string name, GetFunction get, const std::string& userID) {
    return Ask(std::move(name), get, {{"uid", userID}, {"env", Environment()}});
}

DevServer::Answer AddFakePlayers(std::string name, GetFunction get, const std::string& userID) {
    // The number of players is fixed at 100 per request. The requests for the three boards differ
    // in their function and name alone.
    return Ask(std::move(name), get,
               {{"uid", userID}, {"env", Environment()}, {"count", DevServer::TotalFakePlayersToCreate}});
}

}  // namespace

DevServer::Answer DevServer::SendPvPPlayerRequest(std::string userID, int rounds) {
    return Ask("SendPvPPlayerRequest", ForPlayers(&Accounts::GetPvPPlayerFunction, &Accounts::GetPvPPlayerDevFunction),
               {{"uid", userID}, {"env", Environment()}, {"rounds", rounds}});
}
DevServer::Answer DevServer::SendReportProfaneNameRequest(std::string userID, std::string profaneName) {
    // The time is taken once, when the request is built. If the call is repeated, the report keeps
    // the time at which it was made.
    return Ask(
        "SendReportProfaneNameRequest", &Accounts::GetReportProfaneNameFunction,
        {{"uid", userID}, {"profaneName", profaneName}, {"time", TimerManager::UtcNow().ticks}, {"env", Environment()}},
        true);
}
DevServer::Answer DevServer::SendUserFeedback(std::string userID, std::string compiledMessage) {
    // This function gets the user under the key "userId" instead of "uid", and no environment, so
    // AskAbout doesn't fit here.
    return Ask("AsyncSendUserFeedback", &Accounts::GetUserFeedbackFunction,
               {{"userId", userID}, {"userMessage", compiledMessage}}, true);
}
DevServer::Answer DevServer::SendFindRegionRequest(std::string userID) {
    return AskAbout("SendFindRegionRequest", &Accounts::GetRegionFunction, userID);
}
DevServer::Answer DevServer::ResetUserToDefault(std::string userID) {
    return AskAbout("ResetUserToDefault", &Accounts::GetResetUserFunction, userID);
}

// ---- Leaderboards ----

DevServer::Answer DevServer::SendUpdateTopPlayersLeaderboardRequest(std::string userID) {
    // There is one function for all environments here, so only the "env" argument tells it which
    // one is meant.
    return AskAbout("SendUpdateTopPlayersLeaderboardRequest", &Accounts::GetUpdateGlobalLeaderboardFunction, userID);
}
DevServer::Answer DevServer::SendSeasonalLeaderboardRequest(std::string userID) {
    return AskAbout("SendSeasonalLeaderboardRequest",
                    ForPlayers(&Accounts::GetSeasonalLeaderboardFunction, &Accounts::GetSeasonalLeaderboardDevFunction),
                    userID);
}
DevServer::Answer DevServer::SendGlobalLeaderboardRequest(std::string userID) {
    return AskAbout("SendGlobalLeaderboardRequest",
                    ForPlayers(&Accounts::GetGlobalLeaderboardFunction, &Accounts::GetGlobalLeaderboardDevFunction),
                    userID);
}
DevServer::Answer DevServer::SendRegionalLeaderboardRequest(std::string userID) {
    return AskAbout("SendRegionalLeaderboardRequest",
                    ForPlayers(&Accounts::GetRegionalLeaderboardFunction, &Accounts::GetRegionalLeaderboardDevFunction),
                    userID);
}
DevServer::Answer DevServer::SendResetUserLeaderboardRanksRequest(std::string userID) {
    return AskAbout("SendResetUserLeaderboardRanksRequest", &Accounts::GetResetUserLeaderboardRanksFunction, userID);
}
DevServer::Answer DevServer::SendSeasonFakeLeaderboardRequest(std::string userID) {
    return AddFakePlayers("SendSeasonFakeLeaderboardRequest", &Accounts::SetFakeSeasonLeaderboardFunction, userID);
}
DevServer::Answer DevServer::SendGlobalFakeLeaderboardRequest(std::string userID) {
    return AddFakePlayers("SendGlobalFakeLeaderboardRequest", &Accounts::SetFakeGlobalLeaderboardFunction, userID);
}
DevServer::Answer DevServer::SendRegionFakeLeaderboardRequest(std::string userID) {
    return AddFakePlayers("SendRegionFakeLeaderboardRequest", &Accounts::SetFakeRegionLeaderboardFunction, userID);
}

}  // namespace game
