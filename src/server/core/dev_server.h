#pragma once
// The game's server. It runs inside the game, and decides: what the client asks through the Dispatcher is answered by
// the DevServer<Feature> classes. How they do that is in request_handler.h, how they read and change the player's
// records in player_records.h.

#include <optional>

#include "core/base/singleton.h"
#include "core/messages/error_type.h"
#include "engine/core/task.h"

namespace game {

class DevServer final : public MonoSingleton<DevServer> {
public:
    engine::Routine Initialise();  // its settings and tables are there, and all handlers listen
    bool Initialised = false;
    static void TouchSingletons();  // makes the handlers

    std::string ClientUserId;  // who has logged in last

    // Tells the client that a request, named by its type, can't be served. That ends the game.
    static void SendDBAccessError(ErrorType error, const std::string& messageID = "undefined");

    // For developers: as if he had never played, or only as far as one type of records goes.
    static engine::Async<void> ResetUser(std::string userID);
    static engine::Async<void> ResetDataForType(std::string userID, std::string type);

    // ---- Work that is done in the cloud, for it concerns all players: cloud_requests.cpp ----
    // They give what the cloud answers; none when that is no text. One that can't be reached ends the game, but a letter
    // or a report may be lost.

    using Answer = engine::Async<std::optional<std::string>>;
    static Answer SendPvPPlayerRequest(std::string userID, int rounds);  // opponents for the arena
    static Answer SendReportProfaneNameRequest(std::string userID, std::string profaneName);
    static Answer SendFindRegionRequest(std::string userID);                   // "DE"
    static Answer SendUpdateTopPlayersLeaderboardRequest(std::string userID);  // after a battle in the arena
    static Answer SendSeasonalLeaderboardRequest(std::string userID);
    static Answer SendGlobalLeaderboardRequest(std::string userID);
    static Answer SendRegionalLeaderboardRequest(std::string userID);
    static Answer SendResetUserLeaderboardRanksRequest(std::string userID);
    static Answer SendUserFeedback(std::string userID, std::string compiledMessage);
    static Answer ResetUserToDefault(std::string userID);  // he has what a new player has

    // Made-up players, for boards where nobody is yet.
    static constexpr int TotalFakePlayersToCreate = 100;
    static Answer SendSeasonFakeLeaderboardRequest(std::string userID);
    static Answer SendGlobalFakeLeaderboardRequest(std::string userID);
    static Answer SendRegionFakeLeaderboardRequest(std::string userID);

    DESCRIBE(DevServer)
};

}  // namespace game
