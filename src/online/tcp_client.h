#pragma once
// Asks the studio's look-up server once for the server and port to play on. The build settings name the look-up server;
// if they don't, this does nothing. At present, the game doesn't use the answer.

#include "core/base/singleton.h"

namespace game {

class TCPClient final : public MonoSingleton<TCPClient> {
public:
    std::string ConnectionDomain;  // empty until there is a reply
    int ConnectionPort = 0;

    engine::Async<void> LookUp(std::string server, int port);

    void OnStart() override;

    DESCRIBE(TCPClient)
};

}  // namespace game
