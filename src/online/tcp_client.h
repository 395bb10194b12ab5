#pragma once
// Asks the studio's look-up server, once, on which server and port to play. The build settings name it; without one
// nobody is asked.

#include "core/base/singleton.h"

namespace game {

class TCPClient final : public MonoSingleton<TCPClient> {
public:
    std::string ConnectionDomain;  // empty until there is an answer
    int ConnectionPort = 0;

    engine::Async<void> LookUp(std::string server, int port);

    void OnStart() override;

    DESCRIBE(TCPClient)
};

}  // namespace game
