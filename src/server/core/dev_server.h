#pragma once
// The game's server. It runs in the same process as the client, and enforces the rules. The DevServer<Feature> classes
// answer the requests that the client sends through the Dispatcher: see request_handler.h. They read and change the
// player's records with player_records.h.

#include <optional>

#include "core/base/singleton.h"
#include "core/messages/error_type.h"
#include "engine/core/task.h"

namespace game {

class DevServer final : public MonoSingleton<DevServer> {
public:
    engine::Routine Initialise();  // loads settings and tables, and creates the handlers
    bool Initialised = false;
    static void TouchSingletons();  // creates the handlers

    std::string ClientUserId;  // the user who logged in last

    // Tells the client that a request can't be served, which ends the game. `messageID` is the type of the request.
    static void SendDBAccessError(ErrorType error, const std::string& messageID = "undefined");

    // Replace all records of the player, or only those of one type, with those of a new player.
    static engine::Async<void> ResetUser(std::string userID);
    static engine::Async<void> ResetDataForType(std::string userID, std::string type);

    // ---- Calls of cloud functions: cloud_requests.cpp ----
    // They return the function's answer, or nullopt if that is no text. If all attempts to call the function fail, the
    // game ends; only feedback and reports are dropped instead.

    using Answer = engine::Async<std::optional<std::string>>;
    static Answer SendPvPPlayerRequest(std::string userID, int rounds);  // opponents for the arena
    static Answer SendReportProfaneNameRequest(std::string userID, std::string profaneName);
    static Answer SendFindRegionRequest(std::string userID);                   // a country, such as "DE"; can be empty
    static Answer SendUpdateTopPlayersLeaderboardRequest(std::string userID);  // call it after a battle in the arena
    static Answer SendSeasonalLeaderboardRequest(std::string userID);
    static Answer SendGlobalLeaderboardRequest(std::string userID);
    static Answer SendRegionalLeaderboardRequest(std::string userID);
    static Answer SendResetUserLeaderboardRanksRequest(std::string userID);
    static Answer SendUserFeedback(std::string userID, std::string compiledMessage);
    static Answer ResetUserToDefault(std::string userID);  // gives the player the records of a new player

    // These add invented players to a leaderboard.
    static constexpr int TotalFakePlayersToCreate = 100;
    static Answer SendSeasonFakeLeaderboardRequest(std::string userID);
    static Answer SendGlobalFakeLeaderboardRequest(std::string userID);
    static Answer SendRegionFakeLeaderboardRequest(std::string userID);

    DESCRIBE(DevServer)
};

}  // namespace game
