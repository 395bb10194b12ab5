#pragma once
// The game's server. It runs inside the game and answers what the client asks through the Dispatcher; its handlers are
// the DevServer<Feature> classes.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class DevServer final : public MonoSingleton<DevServer> {
public:
    engine::Routine Initialise();  // makes all handlers
    bool IsInitialised = false;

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
