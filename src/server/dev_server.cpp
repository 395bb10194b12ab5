/*
 * Starts the server in a fixed order: both configurations are loaded, the singletons follow, and
 * only then is IsInitialised set.
 */
#include "server/dev_server.h"

#include "content/global.h"
#include "server/dev_server_time.h"
#include "server/new_player_server.h"

namespace game {

SYSTEM(DevServer)

engine::Routine DevServer::Initialise() {
    co_await Global::Instance()->LoadGConfig();
    co_await Global::Instance()->LoadSConfig();
    DevServerTime::ForceInitSingleton();
    NewPlayerServer::ForceInitSingleton();
    IsInitialised = true;
}

}  // namespace game
