#pragma once
// The game's server. It runs inside the game, and decides: what the client asks through the Dispatcher is answered by
// the DevServer<Feature> classes. How they do that is in request_handler.h, how they read and change the player's
// records in player_records.h.

#include "core/base/singleton.h"
#include "data/messages/error_type.h"

namespace game {

class DevServer final : public MonoSingleton<DevServer> {
public:
    engine::Routine Initialise();  // its settings and tables are there, and all handlers listen
    bool Initialised = false;
    static void TouchSingletons();  // makes the handlers

    std::string ClientUserId;  // who has logged in last

    // Tells the client that a request, named by its type, can't be served. That ends the game.
    static void SendDBAccessError(ErrorType error, const std::string& messageID = "undefined");

    DESCRIBE(DevServer)
};

// These three watch for news from outside; a game that starts afresh ends that.
class DevServerDevPendingRewards {
public:
    static void Cleanup() {}
};
class DevServerDevMessages {
public:
    static void Cleanup() {}
};
class DevServerLeaderboardData {
public:
    static void Cleanup() {}
};

}  // namespace game
